#pragma once

// What this library has otherwise on the pages of the family; each has the page's name.

#include "toolkit/include/PageTables.h"

namespace level::changes {

// SettingsPages.cpp
extern const pages::PageChanges ident_device, ident_messung, ident_anzeigeoberflaeche, ident_druckmessung_1,
    ident_kennlinie_pressure, output_table_pressure, ident_messbereich, ident_anzeigeeinheiten,
    ident_darstellung, ident_LCDmodul;

// ValuePages.cpp
extern const pages::PageChanges pressure_display_2, temperature_display, yt_pressure, yt_temperature,
    pressure_pointer;

// ServicePages.cpp
extern const pages::PageChanges ident_handbuch, Device_Lage, geraetezustand, fehlerspeicher, drucksimulation;

}  // namespace level::changes
