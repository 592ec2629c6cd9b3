#include "platform/system/resources.h"

#include <algorithm>
#include <cstring>
#include <map>
#include <mutex>
#include <vector>

namespace {

// The tables of one kind that modules have added, the latest first.
template <class Entry>
class Tables {
public:
    void Add(HMODULE module, std::span<const Entry> table) {
        std::lock_guard guard(m_lock);
        std::vector<std::span<const Entry>>& tables = m_tables[module];
        std::erase_if(tables, [&](const auto& known) { return known.data() == table.data(); });
        tables.insert(tables.begin(), table);
    }
    template <class Predicate>
    const Entry* Find(HMODULE module, Predicate isWanted) {
        std::lock_guard guard(m_lock);
        const auto tables = m_tables.find(module);
        if (tables == m_tables.end()) return nullptr;
        for (const std::span<const Entry> table : tables->second)
            if (const auto found = std::ranges::find_if(table, isWanted); found != table.end())
                return &*found;
        return nullptr;
    }

private:
    std::mutex m_lock;
    std::map<HMODULE, std::vector<std::span<const Entry>>> m_tables;
};

struct Store {
    Tables<ResourceString> strings;
    Tables<ResourceData> data;
};

// Never destroyed: libraries may still look for texts while the process ends.
Store& TheStore() {
    static Store* store = new Store;
    return *store;
}

// The longest part of the text that fits and ends between two characters.
std::string_view CutAtCharacter(std::string_view utf8, std::size_t size) {
    if (utf8.size() <= size) return utf8;
    while (size > 0 && (utf8[size] & 0xC0) == 0x80) --size;
    return utf8.substr(0, size);
}

}  // namespace

void AddModuleResources(HMODULE module, std::span<const ResourceString> strings,
                        std::span<const ResourceData> data) {
    TheStore().strings.Add(module, strings);
    TheStore().data.Add(module, data);
}

int LoadStringA(HINSTANCE module, UINT id, LPSTR buffer, int size) {
    if (!buffer || size <= 0) return 0;
    buffer[0] = 0;
    const ResourceString* found =
        TheStore().strings.Find(module, [&](const ResourceString& string) { return string.id == id; });
    if (!found) {
        SetLastError(ERROR_RESOURCE_NAME_NOT_FOUND);
        return 0;
    }
    const std::string_view text = CutAtCharacter(found->text, static_cast<std::size_t>(size) - 1);
    std::memcpy(buffer, text.data(), text.size());
    buffer[text.size()] = 0;
    return static_cast<int>(text.size());
}

HRSRC FindResourceA(HMODULE module, LPCSTR name, LPCSTR type) {
    const ResourceData* found = TheStore().data.Find(module, [&](const ResourceData& resource) {
        return MAKEINTRESOURCEA(resource.id) == name && MAKEINTRESOURCEA(resource.type) == type;
    });
    if (!found) SetLastError(ERROR_RESOURCE_NAME_NOT_FOUND);
    return found;
}

DWORD SizeofResource(HMODULE, HRSRC resource) {
    return resource ? static_cast<DWORD>(resource->bytes.size()) : 0;
}

HGLOBAL LoadResource(HMODULE, HRSRC resource) {
    return resource ? const_cast<char*>(resource->bytes.data()) : nullptr;
}

void* LockResource(HGLOBAL data) {
    return data;
}
