#pragma once

// Values and texts that never change once they are made, so that copies share them. A copy costs a counted
// reference, on any thread. Hundreds of DTM objects hold the same definitions this way, and a record can be
// copied out before a call that may change the collection.
//
// They read like the value itself:
//
//     if (info.m_vUnit->vt == VT_BSTR) Show(info.m_vUnit->bstrVal);
//     info.m_vValue = CComVariant(5.0f);    // replaces it; other holders keep theirs

#include <memory>

#include "platform/platform.h"

class SharedValue {
public:
    SharedValue() = default;  // VT_EMPTY
    SharedValue(const VARIANT& value) : SharedValue(CComVariant(value)) {}
    SharedValue(CComVariant&& value) {
        if (value.vt != VT_EMPTY) m_value = std::make_shared<const CComVariant>(std::move(value));
    }

    operator const CComVariant&() const { return *Get(); }
    const CComVariant* operator->() const { return Get(); }
    const CComVariant* Get() const {
        static const CComVariant empty;
        return m_value ? m_value.get() : &empty;
    }

private:
    std::shared_ptr<const CComVariant> m_value;
};

class SharedText {
public:
    SharedText() = default;  // null
    SharedText(const OLECHAR* text) : SharedText(CComBSTR(text)) {}
    SharedText(const CComBSTR& text) : SharedText(CComBSTR(text)) {}
    SharedText(CComBSTR&& text) {
        if (text.m_str) m_text = std::make_shared<const CComBSTR>(std::move(text));
    }

    operator BSTR() const { return Get().m_str; }  // borrowed, and not to be written to
    std::u16string_view View() const { return Get().View(); }
    const CComBSTR& Get() const {
        static const CComBSTR null;
        return m_text ? *m_text : null;
    }

private:
    std::shared_ptr<const CComBSTR> m_text;
};
