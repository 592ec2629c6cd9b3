#pragma once

// What this library has otherwise on the pages of the family; each has the page's name.

#include "toolkit/include/PageTables.h"

namespace dq7::changes {

// SettingsPages.cpp
extern const pages::PageChanges ident_device, ident_druckmessung_1, ident_nennbereich, ident_messbereich,
    ident_kennlinie, output_table, ident_anzeigeoberflaeche, ident_anzeigemodul, ident_darstellung,
    ident_LCDmodul;

// ValuePages.cpp
extern const pages::PageChanges pressure_display_2, yt, pressure_pointer, sens_temp_pointer;

// ServicePages.cpp
extern const pages::PageChanges Device_Lage, geraetezustand, fehlerspeicher;

}  // namespace dq7::changes
