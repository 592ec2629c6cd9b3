#include "platform/system/resources.h"

#include <algorithm>
#include <cstring>
#include <map>
#include <mutex>

namespace {

struct ModuleResources {
    std::span<const ResourceString> strings;
    std::span<const ResourceData> data;
};

struct Store {
    std::mutex lock;
    std::map<HMODULE, ModuleResources> modules;
};

// Never destroyed: libraries may still look for texts while the process ends.
Store& TheStore() {
    static Store* store = new Store;
    return *store;
}

ModuleResources ResourcesOf(HMODULE module) {
    Store& store = TheStore();
    std::lock_guard guard(store.lock);
    const auto found = store.modules.find(module);
    return found == store.modules.end() ? ModuleResources{} : found->second;
}

// The longest part of the text that fits and ends between two characters.
std::string_view CutAtCharacter(std::string_view utf8, std::size_t size) {
    if (utf8.size() <= size) return utf8;
    while (size > 0 && (utf8[size] & 0xC0) == 0x80) --size;
    return utf8.substr(0, size);
}

}  // namespace

void SetModuleResources(HMODULE module, std::span<const ResourceString> strings,
                        std::span<const ResourceData> data) {
    Store& store = TheStore();
    std::lock_guard guard(store.lock);
    store.modules[module] = {strings, data};
}

int LoadStringA(HINSTANCE module, UINT id, LPSTR buffer, int size) {
    if (!buffer || size <= 0) return 0;
    buffer[0] = 0;
    const auto strings = ResourcesOf(module).strings;
    const auto found = std::ranges::find(strings, id, &ResourceString::id);
    if (found == strings.end()) {
        SetLastError(ERROR_RESOURCE_NAME_NOT_FOUND);
        return 0;
    }
    const std::string_view text = CutAtCharacter(found->text, static_cast<std::size_t>(size) - 1);
    std::memcpy(buffer, text.data(), text.size());
    buffer[text.size()] = 0;
    return static_cast<int>(text.size());
}

HRSRC FindResourceA(HMODULE module, LPCSTR name, LPCSTR type) {
    const auto data = ResourcesOf(module).data;
    const auto found = std::ranges::find_if(data, [&](const ResourceData& resource) {
        return MAKEINTRESOURCEA(resource.id) == name && MAKEINTRESOURCEA(resource.type) == type;
    });
    if (found != data.end()) return &*found;
    SetLastError(ERROR_RESOURCE_NAME_NOT_FOUND);
    return nullptr;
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
