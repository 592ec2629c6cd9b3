#pragma once

// The pages that the transmitters share. Each is named like its class, without "Cmenu_s_".

#include "toolkit/include/PageTables.h"

namespace pages {

// identification.cpp
extern const PageDef ident_info, ident_device;
extern const PageDef ident, ident_abgleich, ident_diagnose, ident_modulinfo, ident_stromausgang, display,
    indicators, Device_Druckabgleich;

}  // namespace pages
