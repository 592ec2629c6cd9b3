// The classes of a library's pages.

#include "toolkit/include/DevicePage.h"
#include "toolkit/include/LibraryPages.h"

namespace {

// Of the pages that have a prefix of their own
constexpr GUID kToolkitTypeLibrary = MakeGuid("159D82EC-CD57-4612-BC1A-52EEC3F5BAB6");

HRESULT CreatePage(const PageModel& model, IUnknown* outer, REFIID iid, void** out) {
    if (!out) return E_POINTER;
    *out = nullptr;
    if (outer) return CLASS_E_NOAGGREGATION;
    return Guarded([&]() -> HRESULT {
        const auto create = model.changes.create ? model.changes.create : model.page.create;
        const CComPtr<DevicePage> page(create ? create() : OwnClass<DevicePage>());
        if (!page) return E_OUTOFMEMORY;
        page->Use(model);
        return page->QueryInterface(iid, out);
    });
}

UINT BitmapOf(const pages::PageDef& page) {
    if (page.bitmapId < 0) return 0;
    return page.bitmapId ? static_cast<UINT>(page.bitmapId) : page.script - 1;
}

}  // namespace

LibraryPages::LibraryPages(const DtmProfile& profile, std::span<const pages::PageEntry> entries) {
    for (const pages::PageEntry& entry : entries) {
        const PageModel& model = m_models.emplace_back(profile, entry);
        const pages::PageDef& page = model.page;
        m_dialogs.push_back(model.dialog);
        m_texts.push_back({page.titleId, entry.Title()});
        m_texts.push_back({page.titleId + 1, model.helpText});
        m_texts.push_back({page.titleId + 2, model.documentationText});
        const bool hasOwnPrefix = std::string_view(entry.progId).find('.') != std::string_view::npos;
        CComClassFactory& factory = m_factories.emplace_back(
            [&model](IUnknown* outer, REFIID iid, void** out) { return CreatePage(model, outer, iid, out); },
            moduleLocks);
        ThisModule().Add({model.classId,
                          {.progId = model.progId.c_str(),
                           .description = model.description.c_str(),
                           .toolboxBitmap = BitmapOf(page),
                           .typeLibrary = hasOwnPrefix ? &kToolkitTypeLibrary : nullptr},
                          &factory});
    }
    const HMODULE module = ModuleFromAddress(&moduleLocks);
    AddModuleDialogs(module, m_dialogs);
    AddModuleResources(module, m_texts, {});
}
