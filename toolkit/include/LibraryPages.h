#pragma once

// The pages of a library, made from its list of page entries.
//
//     static const LibraryPages pages(dn7::Profile(), dn7::PageClasses());
//
// in one source file of the library gives it a class for each entry, with registration, dialog and texts.

#include <deque>
#include <string>
#include <vector>

#include "platform/com/module.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/PageTables.h"

// A page as a library has it, with the library's changes made. Lives as long as the library.
struct PageModel {
    PageModel(const DtmProfile& profile, const pages::PageEntry& entry);
    PageModel(const PageModel&) = delete;
    PageModel& operator=(const PageModel&) = delete;

    // Its id in the device description, also the code of its online action; 0: none.
    DWORD Menu() const;

    const DtmProfile& profile;
    const pages::PageEntry& entry;
    const pages::PageDef& page;
    const pages::PageChanges& changes;
    CLSID classId;
    IID interfaceId;
    std::string progId;       // with the library's prefix
    std::string description;  // of the class, also its name in the translation file
    std::string helpText, documentationText;

    std::vector<DWORD> dynamic, cyclic;
    std::vector<pages::ParamRow> params;
    std::vector<pages::ControlName> names;
    std::vector<pages::ButtonRow> buttons;
    std::vector<pages::ControlRow> rows;
    std::vector<DialogItem> items;
    DialogTemplate dialog;
};

class LibraryPages {
public:
    // Profile and entries must outlive the library's last use.
    LibraryPages(const DtmProfile& profile, std::span<const pages::PageEntry> entries);
    LibraryPages(const LibraryPages&) = delete;
    LibraryPages& operator=(const LibraryPages&) = delete;

private:
    std::deque<PageModel> m_models;
    std::deque<CComClassFactory> m_factories;
    std::vector<DialogTemplate> m_dialogs;
    std::vector<ResourceString> m_texts;
};

// Everything that is wrong with the pages, one line a fault: class ids and dialogs that occur twice, controls
// that the dialog does not have or has twice, parameters of the cyclic update without a row.
std::vector<std::string> FaultsOf(const DtmProfile& profile, std::span<const pages::PageEntry> entries);
