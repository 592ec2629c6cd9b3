/*
 * Keeps item texts in UTF-16 and converts them from and to the UTF-8 of the callers, so lengths
 * are counted in bytes of UTF-8.
 */
#include "platform/window/controls/list_items.h"

#include <cstring>

#include "platform/system/text.h"

int ListItems::Add(LPCSTR utf8) {
    m_items.push_back({ToUtf16(utf8 ? utf8 : "")});
    return Count() - 1;
}

int ListItems::Find(LONG after, LPCSTR utf8, bool whole) const {
    const std::u16string text = ToUtf16(utf8 ? utf8 : "");
    // With three items and `after` 1 the order is 2, 0, 1, so the item at `after` comes last. An
    // empty list skips the loop, and with it the division by zero.
    const int start = Has(after) ? after + 1 : 0;
    for (int i = 0; i < Count(); ++i) {
        const int index = (start + i) % Count();
        const std::u16string_view item = At(index).text;
        if (EqualIgnoringCase(whole ? item : item.substr(0, text.size()), text)) return index;
    }
    return -1;
}

LRESULT ListItems::CopyText(LONG index, LPSTR buffer) const {
    if (!Has(index) || !buffer) return -1;
    const std::string text = ToUtf8(At(index).text);
    std::memcpy(buffer, text.c_str(), text.size() + 1);
    return static_cast<LRESULT>(text.size());
}

LRESULT ListItems::TextLength(LONG index) const {
    return Has(index) ? static_cast<LRESULT>(ToUtf8(At(index).text).size()) : -1;
}
