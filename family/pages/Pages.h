#pragma once

// The pages that the transmitters share. Each is named like its class, without "Cmenu_s_".

#include "toolkit/include/PageTables.h"

namespace pages {

// identification.cpp
extern const PageDef ident_info, ident_device, empty, ident_handbuch, ident, ident_abgleich, ident_diagnose,
    ident_modulinfo, ident_stromausgang, display, indicators, Device_Druckabgleich;

// measurement.cpp
extern const PageDef ident_messung, ident_druckmessung_1, ident_Temperaturmessung, ident_nennbereich,
    ident_messbereich, ident_druckmessung_2, ident_Temperaturabgleich, messbereich_begin, messbereich_end;

// output.cpp
extern const PageDef ident_kennlinie, ident_kennlinie_pressure, output_table, output_table_pressure,
    output_alarm;

// modules.cpp
extern const PageDef ident_anzeigeoberflaeche, ident_anzeigemodul, ident_anzeigeeinheiten, ident_darstellung,
    ident_LCDmodul, ident_CPUmodul, ident_Sensormodul;

// communication.cpp
extern const PageDef ident_kommunikation, Device_Kommunikation, Device_NodeAddress, Device_request_respose;

// service.cpp
extern const PageDef geraetezustand, fehlerspeicher, diagnosis, device_reset, Squawk, ident_betriebsstunde,
    ident_wartung, wartungstimer, method_wartungstimer;

// extremes.cpp
extern const PageDef ident_minmax_druck, ident_minmax_temp, ident_minmax_height, ident_minmax_volume,
    ident_minmax_weight, ident_minmax_atcTemperature, ident_minmax_staticPressure, pressure_pointer,
    sens_temp_pointer;

// trims.cpp
extern const PageDef Device_Nullpunkt, Device_Lage, Device_untererAbgleich, Device_untererAbgleich_temp,
    Device_obererAbgleich, Device_obererAbgleich_temp, transmitter_loop_test;

// values.cpp
extern const PageDef pressure_display_2, temperature_display, value_display, pressure_display_1, yt,
    yt_pressure, yt_temperature;

// simulation.cpp
extern const PageDef drucksimulation, temperatursimulation, simulation_height, simulation_volume,
    simulation_weight, stromsimulation, method_stromsimulation, method_drucksimulation;

}  // namespace pages
