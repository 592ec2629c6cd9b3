#pragma once

// What the library of a DTM needs beside its classes, to be used in one of its source files.

#include "toolkit/include/LibraryPages.h"

// A DTM, for devices, that speak HART.
inline constexpr GUID kDtmCategories[] = {MakeGuid("036D1490-387B-11D4-86E1-00E0987270B9"),
                                          MakeGuid("036D1491-387B-11D4-86E1-00E0987270B9"),
                                          MakeGuid("036D1498-387B-11D4-86E1-00E0987270B9")};

// Tells frames that their catalogue of DTMs is out of date: for ClassInfo::updateRegistry of the DTM's class.
// Always S_OK.
HRESULT AnnounceDtmChange(BOOL registering);

// The same for a DTM of tables. A library whose tables have a fault is not registered; the debug output names
// all of them.
HRESULT RegisterTables(BOOL registering, const DtmProfile& profile,
                       std::span<const pages::PageEntry> entries);

inline std::span<const pages::PageEntry> NoPages() {
    return {};
}
template <const DtmProfile& (*profile)(), std::span<const pages::PageEntry> (*entries)() = &NoPages>
HRESULT RegisterTables(BOOL registering) {
    return RegisterTables(registering, profile(), entries());
}

// The pictures that tell how values and pages are.
std::span<const ResourceData> StatusPictures();

// The library's string table, its documents and the pictures above, from its start on.
class LibraryResources {
public:
    LibraryResources(std::span<const ResourceString> texts, std::span<const ResourceData> documents);
};
