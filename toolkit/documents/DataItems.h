#pragma once

// Documents of the data access: what both sources of CqoFDT_DataAccessImpl need.

#include <string>

#include "platform/platform.h"

// The items in the frame's requests
inline constexpr char16_t kSelections[] = u"//DtmItemSelection";
inline constexpr char16_t kItems[] = u"//DtmItem";

// In place of a value
inline constexpr char16_t kInvalidValue[] =
    u"\t<ItemError>\n\t\t<ItemErrorDescription itemErrorDescription=\"invalidValue\"/>\n\t</ItemError>\n";
inline constexpr char16_t kNoLock[] =
    u"\t<ItemError>\n\t\t<ItemErrorDescription itemErrorDescription=\"noLock\"/>\n\t</ItemError>\n";
inline constexpr char16_t kBusy[] =
    u"\t<ItemError>\n\t\t<fdt:CommunicationError communicationError=\"busy\" tag=\"0\"/>\n\t</ItemError>\n";
inline constexpr char16_t kNoConnection[] =
    u"\t<ItemError>\n\t\t<fdt:CommunicationError communicationError=\"noConnection\" tag=\"0\"/>\n"
    u"\t</ItemError>\n";

// The element with the value; the error for one that FDT has no type for.
std::u16string ItemContent(const VARIANT& value);
