/*
 * Holds constant tables that pair a number with a text, so that raw transmitter values can be
 * shown as words and a chosen word can be turned back into a number. Nothing runs here; the tables
 * are inline constexpr, so all including files share one object per table. Some tables are plain
 * enumerations, where one value picks one text, while others list single bits, where several texts
 * can apply to one value. Nothing in a table marks which kind it is, so the code that uses it must
 * know. Unit codes depend on the quantity measured, and three large unit tables are templates
 * because the spelling of one unit varies.
 */
#pragma once

// Enumerations that several device types share: the code tables of HART and those of the transmitters' common
// firmware. Values are what the device sends, texts what the user reads.

#include "toolkit/include/DeviceTables.h"

namespace tables {

// clang-format off
inline constexpr Choices DeviceKinds = {{0, "Pressure transmitter"}};
inline constexpr Choices CommentTexts = {{0, "DTM Parameter"}};
// Same pairs as OnOff, in the opposite order. The position of an entry is not its value in many of
// these tables, so a lookup has to compare values and not use the number as an index.
inline constexpr Choices OffOn = {{0, "off"}, {1, "on"}};
// Begins like OffOn but adds two further states, so a value of 2 or 3 has a text here and none in
// OffOn.
inline constexpr Choices OffsetStates = {{0, "off"}, {1, "on"}, {2, "set"}, {3, "Reset"}};
// The numbers are codes with gaps, not positions or limits: 5 stands for -1000..16000 mbar, and 4
// and 6 have no entry. Two codes can share an upper limit and differ in the lower one, as 3
// (-1000..4000) and 19 (0..4000) do.
inline constexpr Choices SensorRanges = {
    {1, "-400..400 mbar"}, {2, "-1000..1000 mbar"}, {3, "-1000..4000 mbar"}, {5, "-1000..16000 mbar"},
    {7, "-1000..40000 mbar"}, {8, "-1000..100000 mbar"}, {10, "-1000..400000 mbar"},
    {11, "-1000..600000 mbar"}, {19, "0..4000 mbar"}, {21, "0..16000 mbar"}};
inline constexpr Choices MeasurementTypes = {
    {0, "Pressure (GP)"}, {1, "Absolute pressure"}, {2, "Differential pressure"}, {3, "Level"}};
// Lists 1 before 0, and 1 means yes. ClearAnswers has the opposite meaning, so the two cannot
// replace each other.
inline constexpr Choices YesNo = {{1, "yes"}, {0, "no"}};
inline constexpr Choices OnOff = {{1, "on"}, {0, "off"}};
// The same four codes as TemperatureUnitCodes, here with the unit signs instead of the symbolic
// names. A change to a code must be made in both.
inline constexpr Choices TemperatureUnits = {{32, "°C"}, {33, "°F"}, {34, "°R"}, {35, "K"}};
// For 0 to 4 the value is the number of digits after the point, out of five: 2 gives XXX.XX. 255
// lies outside that scale and stands for automatic, so it must not be used as a digit count.
inline constexpr Choices DisplayDecimals = {
    {0, "XXXXX"}, {1, "XXXX.X"}, {2, "XXX.XX"}, {3, "XX.XXX"}, {4, "X.XXXX"}, {255, "auto"}};
// The entries are not sorted by value, and 0, the empty line, comes last. Code that takes the
// first entry as a default would therefore get 10, the fill height, and not 0.
inline constexpr Choices FourthDisplayLine = {
    {10, "Fill height"}, {9, "Volume"}, {8, "Weight"}, {1, "Pressure"}, {11, "Static Pressure"},
    {2, "Current in %"}, {3, "Current in mA"}, {4, "Sensor Temperature"}, {15, "ATC Temperature"},
    {14, "Density"}, {5, "Device ID"}, {6, "HART-TAG"}, {7, "HART-Descriptor"}, {0, "<empty>"}};
// Both 0 and 2 read "on", so the text alone does not tell which value the device sent. The number
// has to be kept if it is to be written back unchanged. Note also that 0 means off in OffOn but on
// here.
inline constexpr Choices TimerStates = {{0, "on"}, {1, "off"}, {2, "on"}};
inline constexpr Choices MaintenanceUnits = {{52, "Days"}};
inline constexpr Choices DeviceNumbers = {{0, "Ordernumber"}, {1, "Device ID"}, {2, "Serial number"}};
inline constexpr Choices SensorRates = {{1, "20 Hz"}, {2, "100 Hz"}};
// 1 is the low alarm current and 0 the high one. AlarmSelectionCodes uses the same two numbers in
// the same sense, and adds codes that have no text here.
inline constexpr Choices AlarmCurrents = {{1, "low (<3.6 mA)"}, {0, "high (>21.0 mA)"}};
// The values combine like two bits, 1 for the minimum and 2 for the maximum, so 3 = 1 + 2 clears
// both. The number is repeated in the text of 1 to 3, so value and text must be changed together.
inline constexpr Choices PointerResetModes = {
    {0, "no reset"}, {1, "1 - clear min"}, {2, "2 - clear max"}, {3, "3 - clear min and max"}};
inline constexpr Choices PressureFamily = {{5, "pressure_family"}};
// Four states numbered 0 to 3, which fit in two bits. A quality that arrives packed with other
// fields has to be shifted down to that range before it is looked up. The same goes for
// LimitStates.
inline constexpr Choices ValueQualities = {
    {0, "bad"}, {1, "poor_accuracy"}, {2, "manual_fixed"}, {3, "good"}};
// 3 is the combination of 1 (low) and 2 (high): a value limited on both sides cannot move, hence
// "constant".
inline constexpr Choices LimitStates = {
    {0, "not_limited"}, {1, "low_limited"}, {2, "high_limited"}, {3, "constant"}};
inline constexpr Choices FamilyStatus = {{8, "more_device_family_status_available"}};
// 3 = 1 + 2, both points. There is no entry for 0, so a device without trim points finds no text
// here; TrimSupport has the same three values and an entry for 0.
inline constexpr Choices TrimPoints = {
    {1, "lower_trim_point_supported"}, {2, "upper_trim_point_supported"},
    {3, "lower_and_upper_trim_point_supported"}};
inline constexpr Choices VariableModes = {{0, "normal_device_variable"}, {1, "fix_value"}};
inline constexpr Choices PhFamily = {{8, "ph_family"}};
// Repeats the single entry 81 that TrendClasses also holds, for a variable that can have no other
// class.
inline constexpr Choices AnalyticalClass = {{81, "analytical_classification"}};
inline constexpr Choices TemperatureFamily = {{4, "temperature_family"}};
inline constexpr Choices TemperatureUnitCodes = {{32, "degC"}, {33, "degF"}, {34, "degR"}, {35, "Kelvin"}};
// Codes from 170 up to 190 are reused between quantities. 170 is beer_bbl_s here, beer_bbl in
// VolumeUnitCodes, mg_l in DensityUnitCodes and mega_ohm in ResistanceUnitCodes. Such a code has a
// meaning only together with the quantity, so the table must be picked by quantity first and the
// code looked up second.
inline constexpr Choices VolumeFlowUnitCodes = {
    {15, "CuFt_min"}, {16, "gal_min"}, {17, "l_min"}, {18, "ImpGal_min"}, {19, "CuMtr_hr"}, {22, "gal_s"},
    {23, "MillionGal_day"}, {24, "l_s"}, {25, "MilL_day"}, {26, "CuFt_s"}, {27, "CuFt_day"}, {28, "CuMtr_s"},
    {29, "CuMtr_day"}, {30, "ImpGal_hr"}, {31, "ImpGal_day"}, {121, "normal_cubic_meter_per_hour"},
    {122, "normal_liter_per_hour"}, {123, "standard_cubic_feet_per_minute"}, {130, "CuFt_hr"},
    {131, "CuMtr_min"}, {132, "bbl_s"}, {133, "bbl_min"}, {134, "bbl_hr"}, {135, "bbl_day"}, {136, "gal_hr"},
    {137, "ImpGal_s"}, {138, "l_hr"}, {170, "beer_bbl_s"}, {171, "beer_bbl_min"}, {172, "beer_bbl_hour"},
    {173, "beer_bbl_day"}, {174, "normal_liter_per_day"}, {175, "normal_liter_per_min"},
    {176, "normal_liter_per_s"}, {177, "standard_liter_per_day"}, {178, "standard_liter_per_hour"},
    {179, "standard_liter_per_min"}, {180, "standard_liter_per_s"}, {181, "normal_cubic_meter_per_day"},
    {182, "normal_cubic_meter_per_min"}, {183, "normal_cubic_meter_per_s"},
    {184, "standard_cubic_feet_per_day"}, {185, "standard_cubic_feet_per_hour"},
    {186, "standard_cubic_feet_per_s"}, {187, "standard_cubic_meter_per_day"},
    {188, "standard_cubic_meter_per_hour"}, {189, "standard_cubic_meter_per_min"},
    {190, "standard_cubic_meter_per_s"}, {235, "gallons_per_day"}};
inline constexpr Choices VelocityUnitCodes = {
    {20, "ft_s"}, {21, "mtr_s"}, {114, "in_s"}, {115, "in_min"}, {116, "ft_min"}, {120, "mtr_hr"}};
// 170 to 172 belong to the range that other quantities reuse; the rest of the codes, 236 included,
// have the same text in UnitCodes.
inline constexpr Choices VolumeUnitCodes = {
    {40, "gal"}, {41, "liter"}, {42, "ImpGal"}, {43, "CuMtr"}, {46, "bbl"}, {110, "bush"}, {111, "CuYd"},
    {112, "CuFt"}, {113, "CuIn"}, {124, "bbl_liq"}, {166, "normal_cubic_meter"}, {167, "normal_liter"},
    {168, "standard_cubic_feet"}, {170, "beer_bbl"}, {171, "standard_liter"}, {172, "standard_cubic_meter"},
    {236, "hecto_liter"}};
inline constexpr Choices LengthUnitCodes = {
    {44, "ft"}, {45, "meter"}, {47, "in"}, {48, "cm"}, {49, "mm"}, {151, "Ftin16"}};
// Seconds come first although their code, 51, is higher than the 50 of minutes. ErrorTimeUnits has
// the same four pairs, starting with minutes.
inline constexpr Choices TimeUnitCodes = {{51, "sec"}, {50, "min"}, {52, "hr"}, {53, "day"}};
inline constexpr Choices MassUnitCodes = {
    {60, "gram"}, {61, "kg"}, {62, "MetTon"}, {63, "lb"}, {64, "ShTon"}, {65, "LTon"}, {125, "ounce"}};
inline constexpr Choices MassFlowUnitCodes = {
    {70, "g_s"}, {71, "g_min"}, {72, "g_hr"}, {73, "kg_s"}, {74, "kg_min"}, {75, "kg_hr"}, {76, "kg_day"},
    {77, "MetTon_min"}, {78, "MetTon_hr"}, {79, "MetTon_day"}, {80, "lb_s"}, {81, "lb_min"}, {82, "lb_hr"},
    {83, "lb_day"}, {84, "ShTon_min"}, {85, "ShTon_hr"}, {86, "ShTon_day"}, {87, "LTon_hr"},
    {88, "LTon_day"}};
// The run from 90 to 104 leaves out 101, which is degBrix and stands in ConcentrationUnitCodes.
// 170 means mg_l only when the quantity is known to be density.
inline constexpr Choices DensityUnitCodes = {
    {90, "SGU"}, {91, "g_CuCm"}, {92, "kg_CuMtr"}, {93, "lb_gal"}, {94, "lb_CuFt"}, {95, "g_ml"},
    {96, "kg_l"}, {97, "g_l"}, {98, "lb_CuIn"}, {99, "ShTon_CuYd"}, {100, "degTwad"}, {102, "degBaum_hv"},
    {103, "degBaum_lt"}, {104, "degAPI"}, {146, "ug_l"}, {147, "ug_m3"}, {148, "percent_consistency"},
    {170, "mg_l"}};
inline constexpr Choices ViscosityUnitCodes = {{54, "centi_stokes"}, {55, "cpoise"}};
inline constexpr Choices AngularVelocityUnitCodes = {{117, "deg_s"}, {118, "rev_s"}, {119, "rpm"}};
// The energy codes are scattered, and their neighbours belong to other quantities: 127 is a power
// unit while 126 and 128 are energy units. A range check on the code therefore cannot replace the
// lookup.
inline constexpr Choices EnergyUnitCodes = {
    {69, "newton_meter"}, {89, "deka_therm"}, {126, "foot_pound_force"}, {128, "kilo_watt_hour"},
    {162, "mega_calorie"}, {164, "mega_joule"}, {165, "british_thermal_unit"}};
inline constexpr Choices ForceUnitCodes = {{68, "newton"}};
inline constexpr Choices PowerUnitCodes = {
    {127, "kilo_watt"}, {129, "horsepower"}, {140, "mega_calorie_per_hour"}, {141, "mega_joule_per_hour"},
    {142, "british_thermal_unit_per_hour"}};
inline constexpr Choices FrequencyUnitCodes = {{38, "Hz"}};
inline constexpr Choices AnalyticalUnitCodes = {
    {57, "Percent"}, {59, "pH"}, {150, "percent_StmQual"}, {160, "Percent_plato"}, {161, "percent_lel"}};
inline constexpr Choices CapacitanceUnitCodes = {{153, "pico_farads"}};
inline constexpr Choices VoltageUnitCodes = {{36, "mV"}, {58, "v"}};
inline constexpr Choices CurrentUnitCodes = {{39, "mA"}};
// 37 and 163 can also be found in UnitCodes, but 170 to 173 cannot, because those numbers mean
// something else for other quantities.
inline constexpr Choices ResistanceUnitCodes = {
    {37, "Ohm"}, {163, "kOhm"}, {170, "mega_ohm"}, {171, "OhmCm"}, {172, "kOhmCm"}, {173, "mega_ohmCm"}};
inline constexpr Choices AngleUnitCodes = {{143, "degrees"}, {144, "radian"}};
inline constexpr Choices ConductanceUnitCodes = {{56, "uMho"}, {66, "mSiemen_cm"}, {67, "uSiemen_cm"}};
inline constexpr Choices VolumePerVolumeUnitCodes = {{149, "volume_percent"}, {154, "ml_l"}, {155, "ul_l"}};
inline constexpr Choices VolumePerMassUnitCodes = {{107, "degBall"}, {152, "CuFt_lb"}};
inline constexpr Choices ConcentrationUnitCodes = {
    {101, "degBrix"}, {105, "Percent_sol_wt"}, {106, "Percent_sol_vol"}, {108, "proof_vol"},
    {109, "proof_mass"}, {139, "parts_per_million"}, {169, "ppb"}, {170, "ppth"}};
// All three codes lie in the reused range, so an acceleration unit has no text in UnitCodes or
// TriggerUnitCodes and can be resolved only here.
inline constexpr Choices AccelerationUnitCodes = {{170, "g"}, {171, "ft_Sqs"}, {172, "m_Sqs"}};
// On is 4, not 1. In PressureTransferFunctions 4 is the table function and 1 is root extraction,
// so writing a plain boolean 1 would not select what "on" means here.
inline constexpr Choices TransferFunctionCodes = {{0, "off"}, {4, "on"}};
// The numbering has gaps, such as 29 and 238, and a value in a gap finds no text. The last four
// entries, 250 to 253, name no material but say why there is none, or that it is a special one.
// The same four codes close AlarmSelectionCodes and UnitCodes.
inline constexpr Choices MaterialCodes = {
    {0, "carbon_steel"}, {1, "stainless_steel_304"}, {2, "stainless_steel_316"}, {3, "hastelloy_c"},
    {4, "monel"}, {5, "tantalum"}, {6, "titanium"}, {7, "pt_ir"}, {8, "alloy_20"}, {9, "co_cr_ni"},
    {10, "ptfe"}, {11, "vito"}, {12, "buna_n"}, {13, "ethyl_prop"}, {14, "urethane"}, {15, "gold_monel"},
    {16, "tefzel"}, {17, "ryton"}, {18, "ceramic"}, {19, "stainless_steel_316l_sup"}, {20, "pvc"},
    {21, "nitrile_rubber"}, {22, "kalrez"}, {23, "inconel"}, {24, "kynar"}, {25, "aluminium"}, {26, "nickel"},
    {27, "fep"}, {28, "stainless_steel_316_ti"}, {30, "hastelloy_c276"}, {31, "klinger_c4401"},
    {32, "thermotork"}, {33, "grafoil"}, {34, "ptfe_coated_316l_sst"}, {35, "gold_plated_hastelloy_c276"},
    {36, "ptfe_glass"}, {37, "ptfe_graphite"}, {38, "aflas"}, {234, "PTFE_hastelloy"},
    {235, "stainless_steel_CF_8M"}, {236, "hastelloy_sst"}, {237, "gold_plated_sst"}, {239, "monel_400"},
    {250, "not_used"}, {251, "none"}, {252, "unknown"}, {253, "special"}};
inline constexpr Choices AlarmSelectionCodes = {
    {0, "high"}, {1, "low"}, {239, "hold_last_output_value"}, {250, "not_used"}, {251, "none"},
    {252, "unknown"}, {253, "special"}};
// 3 = 1 + 2, both data link layers. The four codes from 250 share the text "reserved", so that
// text does not lead back to one value. BurstModes covers 0 to 3 with other wording and has no
// reserved entries.
inline constexpr Choices BurstModeCodes = {
    {0, "off"}, {1, "Enable on token-passing data link layer only"},
    {2, "Enable on TDMA data link layer only"}, {3, "Enable on both TDMA and token-passing data link layer"},
    {250, "reserved"}, {251, "reserved"}, {252, "reserved"}, {253, "reserved"}};
inline constexpr Choices PhysicalSignals = {
    {0, "bell_202_current"}, {1, "bell_202_voltage"}, {2, "rs_485"}, {3, "rs_232"}, {4, "Wireless"},
    {6, "special"}};
// Each value is a single bit and several may be set: 65 = 64 + 1 is a PSK capable device with
// multiple sensors. Looking up 65 as a whole finds nothing, so the bits have to be tested one by
// one. 16 and 32 have no text.
inline constexpr Choices DeviceFlags = {
    {1, "Multisens_Dev"}, {2, "EEPROM_Ctrl"}, {4, "protocol_bridge_device"},
    {8, "IEEE 802.15.4 2.4GHz DSSS with O-QPSK Modulation"}, {64, "psk_capable_device"},
    {128, "psk_loop_current_disabled"}};
inline constexpr Choices OperatingModeCodes = {
    {0, "reserved"}, {250, "reserved"}, {251, "reserved"}, {252, "reserved"}, {253, "reserved"}};
// Counts from 0, so the primary output is 0 and the quinary one is 4.
inline constexpr Choices AnalogOutputs = {
    {0, "Primary"}, {1, "Secondary"}, {2, "Tertiary"}, {3, "Quaternary"}, {4, "Quinary"}};
inline constexpr Choices LoopCurrentModes = {{1, "proportional"}, {0, "constant"}};
inline constexpr Choices ExtendedStatusCodes = {
    {1, "maintenance_required"}, {2, "device_variable_alert"}, {4, "Critical Power Failure"}};
// An enumeration, unlike LockStates, which lists bits. A 3 means "Lock all" here, but in
// LockStates it is 1 + 2, a device that is locked permanently.
inline constexpr Choices LockCodes = {
    {0, "unlock"}, {1, "temporary_lock"}, {2, "permanent_lock"}, {3, "Lock all"}};
// TrimPoints with an entry for 0 added, so the absence of trim points can be shown as well.
inline constexpr Choices TrimSupport = {
    {0, "Trim not supported"}, {1, "lower_trim_point_supported"}, {2, "upper_trim_point_supported"},
    {3, "lower_and_upper_trim_point_supported"}};
inline constexpr Choices CaptureModes = {
    {0, "disabled_capture"}, {1, "enabled_capture_from_specified_field_device"},
    {2, "enabled_capture_from_back_messages"}};
inline constexpr Choices PhysicalLayers = {{0, "asynchronous_fsk"}, {1, "synchronous_psk"}};
// Single bits that describe one lock together: 7 = 1 + 2 + 4 is a device locked, permanently, by
// the primary master.
inline constexpr Choices LockStates = {
    {1, "device_is_locked"}, {2, "lock_is_permanent"}, {4, "locked_by_primary_master"},
    {8, "Configuration cannot be changed"}, {16, "Locked by gateway"}};
inline constexpr Choices AnalogChannelKinds = {{0, "Analog Input Channel"}, {1, "Analog Output Channel"}};
// One bit per analog channel, beginning with the secondary one. The primary channel is missing
// because its saturation is bit 4 of DeviceStatusBits. FixedChannels uses the same bit positions,
// and there the primary channel is bit 8 of DeviceStatusBits.
inline constexpr Choices SaturatedChannels = {
    {1, "Secondary Analog Channel Saturated"}, {2, "Tertiary Analog Channel Saturated"},
    {4, "Quaternary Analog Channel Saturated"}, {8, "Quinary Analog Channel Saturated"}};
inline constexpr Choices FixedChannels = {
    {1, "Secondary Analog Channel Fixed"}, {2, "Tertiary Analog Channel Fixed"},
    {4, "Quaternary Analog Channel Fixed"}, {8, "Quinary Analog Channel Fixed"}};
// Single bits, so 20 = 16 + 4 reports both a voltage out of range and a volatile memory error. 128
// has no text. The tables StandardStatus1 to StandardStatus3 are read in the same way, and in the
// last of them the bit 2 has no text.
inline constexpr Choices StandardStatus0 = {
    {1, "Simulation active"}, {2, "Non-Volatile memory failure"}, {4, "Volatile memory error"},
    {8, "Watchdog reset executed"}, {16, "Voltage conditions out of range"},
    {32, "Environmental conditions out of range"}, {64, "Electronic failure"}};
inline constexpr Choices StandardStatus1 = {{1, "reserved"}};
inline constexpr Choices StandardStatus2 = {{1, "Subdevice list changed"}, {2, "Duplicate master detected"}};
inline constexpr Choices StandardStatus3 = {
    {1, "Capacity Denied"}, {4, "Bandwidth allocation pending"}, {8, "Block transfer pending"}};
inline constexpr Choices BurstTriggers = {
    {0, "Continuous"}, {1, "Window"}, {2, "Rising"}, {3, "Falling"}, {4, "On-change"}};
// The codes 246 to 249 stand for a role, not for a fixed measurement: which quantity the primary
// variable is has to be found elsewhere.
inline constexpr Choices DeviceVariableCodes = {
    {243, "Battery life"}, {244, "Percent range"}, {245, "Loop current"}, {246, "Primary variable"},
    {247, "Secondary variable"}, {248, "Tertiary variable"}, {249, "Quaternary variable"}};
// 3 = 1 + 2, both data link layers, the same scheme as in BurstModeCodes.
inline constexpr Choices EventNotifications = {
    {0, "Off"}, {1, "Enable event notification on token-passing data link layer"},
    {2, "Enable event notification on TDMA data link layer"},
    {3, "Enable event notification on TDMA and token-passing data link layer"}};
// Single bits, so several events can be pending at once: 5 = 4 + 1 is a changed configuration
// together with more status available.
inline constexpr Choices EventStates = {
    {1, "Configuration changed event pending"}, {2, "Device status event pending"},
    {4, "More status available event pending"}};
// A plain enumeration although it runs from 0 to 3: average trending (3) is not the sum of single
// point (1) and filtered (2).
inline constexpr Choices TrendControls = {
    {0, "Disable"}, {1, "Enable single data point trending"}, {2, "Enable filtered trending"},
    {3, "Enable average trending"}};
inline constexpr Choices TimeSetCodes = {{0, "Read receive time"}, {1, "Write date and time"}};
inline constexpr Choices ClockFlags = {{1, "Non-Volatile Clock"}, {2, "Clock Uninitialized"}};
inline constexpr Choices PowerSources = {
    {0, "Line Power"}, {1, "Battery Power"}, {2, "Recharg.B./Power Sc."}};
inline constexpr Choices WirelessModes = {
    {0, "Idle"}, {1, "Active search"}, {2, "Negotiating"}, {3, "Quarantined"}, {4, "Operational"},
    {5, "Suspended"}, {6, "Deep sleep"}};
// Single bits that can add up as joining proceeds: 7 = 1 + 2 + 4 is a signal found and identified
// with the time synchronized. The highest bit is 1024, so the value needs at least 11 bits; cut to
// one byte it would lose "Network Joined" and everything after it.
inline constexpr Choices JoinProcessStates = {
    {1, "Wireless Signal Found"}, {2, "Wireless Signal Identified"}, {4, "Wireless Time Synchronized"},
    {8, "WirelessHart Signal Identified"}, {16, "Network Admission Requested"}, {32, "Join Retrying"},
    {64, "Join Failed"}, {128, "Network Security Clearance Granted"}, {256, "Network Joined"},
    {512, "Network Bandwidth Requested"}, {1024, "Join Complete"}};
inline constexpr Choices SiControls = {{0, "None"}, {1, "SI Only"}};
inline constexpr Choices NetworkAccessModes = {
    {0, "Open - accept all devices"}, {1, "Use Whitelist for access"}, {2, "Use Blacklist"},
    {3, "Use Whitelist and Blacklist"}, {4, "Lockdown - disable join links"}};
// 129 to 131 are the profiles 1 to 3 plus 128, the wireless forms. The rule ends there: 4 is an
// I/O system, but 132 = 128 + 4 is a gateway. The wireless text can thus not be derived from the
// wired one.
inline constexpr Choices DeviceProfiles = {
    {1, "Process automation device"}, {2, "Discrete device"}, {3, "Hybrid:Process automation+discrete"},
    {4, "I/O System"}, {129, "WirelessHART Process automation device"}, {130, "WirelessHART Discrete device"},
    {131, "WirelessHART Process automation+discrete"}, {132, "WirelessHART Gateway"},
    {140, "WirelessHART Access point"}, {141, "WirelessHART Process adapter"},
    {142, "WirelessHART Discrete adapter"}, {144, "WirelessHART enabled handheld/portable maintenance tool"}};
inline constexpr Choices JoinModes = {
    {0, "Don't attempt to join"}, {1, "Join now"}, {2, "Attempt to join immediately on powerup or reset"}};
// Each value is the two-letter country code read as a 16-bit number, first letter in the high
// byte. For DE that is 68 * 256 + 69 = 17477. A further country follows the same rule, and swapped
// bytes would match no entry.
inline constexpr Choices Countries = {
    {21843, "US"}, {19024, "JP"}, {17477, "DE"}, {18002, "FR"}, {17747, "ES"}, {21077, "RU"}, {17230, "CN"}};
inline constexpr Choices DevicePowerStates = {
    {0, "Nominal"}, {1, "Low"}, {2, "Critically Low"}, {3, "Recharging - Low"}, {4, "Recharging - High"}};
inline constexpr Choices MasterCodes = {{0, "Secondary"}, {1, "Primary"}};
// Single bits of one byte, all eight in use: 48 = 32 + 16 is a cold start with more status
// available.
inline constexpr Choices DeviceStatusBits = {
    {1, "PV_out_of_limits"}, {2, "Non_PV_out_of_limits"}, {4, "PV Analog Channel Saturated"},
    {8, "PV Analog Channel Fixed"}, {16, "more_status_available"}, {32, "cold_start"},
    {64, "configuration_changed"}, {128, "device_malfunction"}};
inline constexpr Choices Manufacturers = {{127, "KEMRA"}};
inline constexpr Choices ReservedMode = {{0, "reserved"}};
// Single bits, but not all of them are faults: 128 reports active write protection and 1 a
// simulated value. A test for nonzero is therefore not a test for a defect.
inline constexpr Choices ElectronicsStatus = {
    {1, "Simulation or substitute value"}, {2, "Program memory defective"}, {4, "RAM memory defective"},
    {8, "Device reset by watchdog (CPU module)"}, {16, "Low voltage"},
    {32, "Electronic temperature too high or too low"}, {64, "Electronics defective"},
    {128, "Write protection is active"}};
inline constexpr Choices BurstModes = {
    {0, "off"}, {1, "Wired HART Enabled"}, {2, "Wireless HART Enabled"},
    {3, "Both Wired and WirelessHart Enabled"}};
inline constexpr Choices UndefinedMode = {{1, "Not Defined"}};
// The pairs of MasterCodes in the opposite order.
inline constexpr Choices MasterModes = {{1, "Primary"}, {0, "Secondary"}};
// Without gaps from 64 to 91, plus 0 for a variable that has no class. The unit tables above
// follow these quantities, so the class tells which of them explains a reused unit code such as
// 170.
inline constexpr Choices TrendClasses = {
    {0, "device_variable_not_classified"}, {64, "temperature_classification"},
    {65, "pressure_classification"}, {66, "volumetric_flow_classification"}, {67, "velocity_classification"},
    {68, "volume_classification"}, {69, "length_classification"}, {70, "time_classification"},
    {71, "mass_classification"}, {72, "mass_flow_classification"}, {73, "mass_per_volume_classification"},
    {74, "viscosity_classification"}, {75, "angular_velocity_classification"}, {76, "area_classification"},
    {77, "energy_work_classification"}, {78, "force_classification"}, {79, "power_classification"},
    {80, "frequency_classification"}, {81, "analytical_classification"}, {82, "capacitance_classification"},
    {83, "emf_classification"}, {84, "current_classification"}, {85, "resistance_classification"},
    {86, "angle_classification"}, {87, "conductance_classification"},
    {88, "volume_per_volume_classification"}, {89, "volume_per_mass_classification"},
    {90, "concentration_classification"}, {91, "valve_actuator_classification"}};
// An enumeration, not bits: 6 is a code of its own and not 2 + 4. CommunicationErrors, in
// contrast, lists bits. HART sends both kinds in the same reply byte and sets the top bit for a
// communication error, so that bit decides which table applies: 136 = 128 + 8 is a longitudinal
// parity error. The 128 itself has no text and must be masked off for a comparison by equality.
inline constexpr Choices ResponseCodes = {
    {0, "success"}, {2, "invalid_selection"}, {3, "passed_parameter_too_large"},
    {4, "passed_parameter_too_small"}, {5, "too_few_data_bytes_recieved"}, {6, "xmtr_specific_command_error"},
    {7, "in_write_protect_mode"}, {16, "access_restricted"}, {32, "busy"}, {33, "delayed_response_initiated"},
    {34, "delayed_response_running"}, {35, "delayed_response_dead"}, {36, "delayed_response_conflict"},
    {64, "Command_not_implemented"}};
inline constexpr Choices CommunicationErrors = {
    {2, "buffer_overflow"}, {8, "longitudinal_parity_error"}, {16, "framing_error"}, {32, "overrun_error"},
    {64, "vertical_parity_error"}};
// The same two conditions as in TemperatureLimitStatus, six bits higher: 64 and 128 here are 1 and
// 2 there. The table has to match the form in which the value arrives, shifted or not.
inline constexpr Choices TemperatureStatus = {
    {64, "Temperature limits exceeded"}, {128, "ATC sensor defect"}};
inline constexpr Choices ConfigurationStatus = {
    {1, "Output value volume/weight without table"}, {2, "Configuration exceeds nominal range"}};
inline constexpr Choices TemperatureLimitStatus = {
    {1, "Temperature limits violation"}, {2, "ATC-sensor defect"}};
// The digit at the end of each text is the bit position counted from 1, so 8, the fourth bit, is
// fld_dev_stat4_4. FieldStatus5 and ConnectionStatus are built in the same way.
inline constexpr Choices FieldStatus4 = {
    {1, "fld_dev_stat4_1"}, {2, "fld_dev_stat4_2"}, {4, "fld_dev_stat4_3"}, {8, "fld_dev_stat4_4"},
    {16, "fld_dev_stat4_5"}, {32, "fld_dev_stat4_6"}, {64, "fld_dev_stat4_7"}, {128, "fld_dev_stat4_8"}};
inline constexpr Choices FieldStatus5 = {
    {1, "fld_dev_stat5_1"}, {2, "fld_dev_stat5_2"}, {4, "fld_dev_stat5_3"}, {8, "fld_dev_stat5_4"},
    {16, "fld_dev_stat5_5"}, {32, "fld_dev_stat5_6"}, {64, "fld_dev_stat5_7"}, {128, "fld_dev_stat5_8"}};
inline constexpr Choices LoopFlags = {{1, "Analog Output Channel"}};
// The codes are sparse, and 240 needs the full unsigned byte: read as a signed one it would be -16
// and match nothing.
inline constexpr Choices PressureTransferFunctions = {
    {0, "linear"}, {1, "root extraction"}, {4, "table"}, {240, "inverse"}};
// Single bits, not listed in order of value. 4 has no text.
inline constexpr Choices ConditionStatus = {
    {16, "Out of specifikation"}, {32, "Function control"}, {1, "Maintenance requirements"},
    {8, "Failure / error"}, {2, "Pressure / temperature limits hurt"}};
// Goes past one byte: the low eight bits carry the conditions of ElectronicsStatus, and 2048 and
// 4096 carry the two of ConfigurationStatus. 4224 = 4096 + 128 is a parametrization beyond the
// nominal range on a write-protected device.
inline constexpr Choices ProtectionStatus = {
    {128, "Writeprotection is active"}, {64, "Electronics defect"},
    {32, "Electronic temperature too high or too low"}, {16, "Low voltage"},
    {8, "Device restart by watchdog (CPU module)"}, {4, "RAM memory fail"}, {2, "Program memory fail"},
    {1, "Simulation or substitute value"}, {4096, "Parametrization exceeds nominal range"},
    {2048, "Measurand volume/weight without table"}};
// The bits of ElectronicsStatus with the same texts, listed from the highest bit down. A reworded
// text has to be changed in both.
inline constexpr Choices StoredElectronicsStatus = {
    {128, "Write protection is active"}, {64, "Electronics defective"},
    {32, "Electronic temperature too high or too low"}, {16, "Low voltage"},
    {8, "Device reset by watchdog (CPU module)"}, {4, "RAM memory defective"},
    {2, "Program memory defective"}, {1, "Simulation or substitute value"}};
inline constexpr Choices ErrorTimeUnits = {{50, "min"}, {51, "sec"}, {52, "hr"}, {53, "day"}};
// 0 is yes and 1 is no, the reverse of YesNo.
inline constexpr Choices ClearAnswers = {{0, "yes"}, {1, "no"}};
// Short unit signs for codes that LengthUnitCodes names otherwise, such as m for meter. 246, the
// yard, is not in LengthUnitCodes, so a height in yards gets its text only from here. As a device
// variable code the same number is the primary variable.
inline constexpr Choices HeightUnits = {
    {49, "mm"}, {48, "cm"}, {45, "m"}, {44, "ft"}, {47, "in"}, {246, "yd"}};
inline constexpr Choices VolumeUnits = {
    {41, "l"}, {236, "hl"}, {43, "m3"}, {113, "cuin"}, {112, "cft"}, {111, "cyd"}, {40, "gal"}};
inline constexpr Choices WeightUnits = {{60, "g"}, {61, "kg"}, {62, "t"}, {63, "lb"}};
// 247, t/m3, is missing from DensityUnitCodes and UnitCodes, so this table cannot be replaced by
// either of them.
inline constexpr Choices DensityUnits = {
    {91, "g/cm3"}, {92, "kg/m3"}, {96, "kg/l"}, {247, "t/m3"}, {98, "lb/in3"}, {94, "lb/ft3"}};
// The seven pairs of VolumeUnits in another order.
inline constexpr Choices VolumePointerUnits = {
    {40, "gal"}, {41, "l"}, {236, "hl"}, {43, "m3"}, {111, "cyd"}, {112, "cft"}, {113, "cuin"}};
// An enumeration, so 3 is one error of its own and not a sum of bits. Its limit of two points
// agrees with the smallest entry of PressurePointCounts. 1 has no text.
inline constexpr Choices TableErrors = {
    {0, "Table without errors."}, {2, "Volume values not in order!"}, {3, "Table has less than 2 points!"},
    {4, "Volume values shifted (see manual)!"}};

// Of both Dq7; the Dn7 writes one unit otherwise.
inline constexpr char kTorr[] = "torr";
// The parameter is the text for code 13. A string literal cannot be a template argument, so the
// text must be a named array with static storage, as kTorr is; a device type with another spelling
// passes its own array and shares all other entries. The units are grouped by quantity and not
// sorted by code. 170 to 190 are left out, because those numbers have no single meaning across
// quantities.
template <const char* torr>
inline constexpr Choices UnitCodesWith = {
    {32, "degC"}, {33, "degF"}, {34, "degR"}, {35, "Kelvin"}, {1, "InH2O"}, {2, "InHg"}, {3, "FtH2O"},
    {4, "mmH2O"}, {5, "mmHg"}, {6, "psi"}, {7, "bar"}, {8, "mbar"}, {9, "g_SqCm"}, {10, "kg_SqCm"},
    {11, "PA"}, {12, "kPA"}, {13, torr}, {14, "ATM"}, {237, "mega_pascals"}, {15, "CuFt_min"},
    {16, "gal_min"}, {17, "l_min"}, {18, "ImpGal_min"}, {19, "CuMtr_hr"}, {22, "gal_s"},
    {23, "MillionGal_day"}, {24, "l_s"}, {25, "MilL_day"}, {26, "CuFt_s"}, {27, "CuFt_day"}, {28, "CuMtr_s"},
    {29, "CuMtr_day"}, {30, "ImpGal_hr"}, {31, "ImpGal_day"}, {121, "normal_cubic_meter_per_hour"},
    {122, "normal_liter_per_hour"}, {123, "standard_cubic_feet_per_minute"}, {130, "CuFt_hr"},
    {131, "CuMtr_min"}, {132, "bbl_s"}, {133, "bbl_min"}, {134, "bbl_hr"}, {135, "bbl_day"}, {136, "gal_hr"},
    {137, "ImpGal_s"}, {138, "l_hr"}, {235, "gallons_per_day"}, {20, "ft_s"}, {21, "mtr_s"}, {114, "in_s"},
    {115, "in_min"}, {116, "ft_min"}, {120, "mtr_hr"}, {40, "gal"}, {41, "liter"}, {42, "ImpGal"},
    {43, "CuMtr"}, {46, "bbl"}, {110, "bush"}, {111, "CuYd"}, {112, "CuFt"}, {113, "CuIn"}, {124, "bbl_liq"},
    {166, "normal_cubic_meter"}, {167, "normal_liter"}, {168, "standard_cubic_feet"}, {236, "hecto_liter"},
    {44, "ft"}, {45, "meter"}, {47, "in"}, {48, "cm"}, {49, "mm"}, {50, "min"}, {51, "sec"}, {52, "hr"},
    {53, "day"}, {60, "gram"}, {61, "kg"}, {62, "MetTon"}, {63, "lb"}, {64, "ShTon"}, {65, "LTon"},
    {125, "ounce"}, {70, "g_s"}, {71, "g_min"}, {72, "g_hr"}, {73, "kg_s"}, {74, "kg_min"}, {75, "kg_hr"},
    {76, "kg_day"}, {77, "MetTon_min"}, {78, "MetTon_hr"}, {79, "MetTon_day"}, {80, "lb_s"}, {81, "lb_min"},
    {82, "lb_hr"}, {83, "lb_day"}, {84, "ShTon_min"}, {85, "ShTon_hr"}, {86, "ShTon_day"}, {87, "LTon_hr"},
    {88, "LTon_day"}, {90, "SGU"}, {91, "g_CuCm"}, {92, "kg_CuMtr"}, {93, "lb_gal"}, {94, "lb_CuFt"},
    {95, "g_ml"}, {96, "kg_l"}, {97, "g_l"}, {98, "lb_CuIn"}, {99, "ShTon_CuYd"}, {100, "degTwad"},
    {102, "degBaum_hv"}, {103, "degBaum_lt"}, {104, "degAPI"}, {146, "ug_l"}, {147, "ug_m3"},
    {54, "centi_stokes"}, {55, "cpoise"}, {36, "mV"}, {58, "v"}, {39, "mA"}, {37, "Ohm"}, {163, "kOhm"},
    {69, "newton_meter"}, {89, "deka_therm"}, {126, "foot_pound_force"}, {128, "kilo_watt_hour"},
    {162, "mega_calorie"}, {164, "mega_joule"}, {165, "british_thermal_unit"}, {127, "kilo_watt"},
    {129, "horsepower"}, {140, "mega_calorie_per_hour"}, {141, "mega_joule_per_hour"},
    {142, "british_thermal_unit_per_hour"}, {117, "deg_s"}, {118, "rev_s"}, {119, "rpm"}, {38, "Hz"},
    {56, "uMho"}, {57, "Percent"}, {59, "pH"}, {66, "mSiemen_cm"}, {67, "uSiemen_cm"}, {68, "newton"},
    {101, "degBrix"}, {105, "Percent_sol_wt"}, {106, "Percent_sol_vol"}, {107, "degBall"}, {108, "proof_vol"},
    {109, "proof_mass"}, {139, "parts_per_million"}, {143, "degrees"}, {144, "radian"},
    {148, "percent_consistency"}, {149, "volume_percent"}, {150, "percent_StmQual"}, {151, "Ftin16"},
    {152, "CuFt_lb"}, {153, "pico_farads"}, {154, "ml_l"}, {155, "ul_l"}, {160, "Percent_plato"},
    {161, "percent_lel"}, {169, "ppb"}, {250, "not_used"}, {251, "none"}, {252, "unknown"}, {253, "special"}};
// The table with the usual spelling, for device types that need no other.
inline constexpr Choices UnitCodes = UnitCodesWith<kTorr>;
// Beyond 1 to 14 and 237, this table has codes from 170 to 179 that UnitCodesWith lacks. They are
// unambiguous here because the quantity is known to be pressure: 170 is a water column and not a
// flow or a resistance. 171 has no entry.
template <const char* torr>
inline constexpr Choices PressureUnitCodesWith = {
    {1, "InH2O"}, {2, "InHg"}, {3, "FtH2O"}, {4, "mmH2O"}, {5, "mmHg"}, {6, "psi"}, {7, "bar"}, {8, "mbar"},
    {9, "g_SqCm"}, {10, "kg_SqCm"}, {11, "PA"}, {12, "kPA"}, {13, torr}, {14, "ATM"},
    {170, "cm_H20_4_degrees_C"}, {172, "cm_Hg_0_degrees_C"}, {173, "lb_SqFt"}, {174, "hPa"},
    {175, "lb_SqIn_abs"}, {176, "kg_Sqm"}, {177, "ft_H20_4_degrees_C"}, {178, "ft_H2O_60_degrees_F"},
    {179, "m_Hg_0_degrees_C"}, {237, "mega_pascals"}};
inline constexpr Choices PressureUnitCodes = PressureUnitCodesWith<kTorr>;
// Close to UnitCodesWith but sorted by code, and not the same set: 124 is followed by 130, so 125,
// the ounce, has a text there and none here. Entries added to one do not appear in the other, so
// both need the change.
template <const char* torr>
inline constexpr Choices TriggerUnitCodesWith = {
    {1, "InH2O"}, {2, "InHg"}, {3, "FtH2O"}, {4, "mmH2O"}, {5, "mmHg"}, {6, "psi"}, {7, "bar"}, {8, "mbar"},
    {9, "g_SqCm"}, {10, "kg_SqCm"}, {11, "PA"}, {12, "kPA"}, {13, torr}, {14, "ATM"}, {15, "CuFt_min"},
    {16, "gal_min"}, {17, "l_min"}, {18, "ImpGal_min"}, {19, "CuMtr_hr"}, {20, "ft_s"}, {21, "mtr_s"},
    {22, "gal_s"}, {23, "MillionGal_day"}, {24, "l_s"}, {25, "MilL_day"}, {26, "CuFt_s"}, {27, "CuFt_day"},
    {28, "CuMtr_s"}, {29, "CuMtr_day"}, {30, "ImpGal_hr"}, {31, "ImpGal_day"}, {32, "degC"}, {33, "degF"},
    {34, "degR"}, {35, "Kelvin"}, {36, "mV"}, {37, "Ohm"}, {38, "Hz"}, {39, "mA"}, {40, "gal"}, {41, "liter"},
    {42, "ImpGal"}, {43, "CuMtr"}, {44, "ft"}, {45, "meter"}, {46, "bbl"}, {47, "in"}, {48, "cm"}, {49, "mm"},
    {50, "min"}, {51, "sec"}, {52, "hr"}, {53, "day"}, {54, "centi_stokes"}, {55, "cpoise"}, {56, "uMho"},
    {57, "Percent"}, {58, "v"}, {59, "pH"}, {60, "gram"}, {61, "kg"}, {62, "MetTon"}, {63, "lb"},
    {64, "ShTon"}, {65, "LTon"}, {66, "mSiemen_cm"}, {67, "uSiemen_cm"}, {68, "newton"}, {69, "newton_meter"},
    {70, "g_s"}, {71, "g_min"}, {72, "g_hr"}, {73, "kg_s"}, {74, "kg_min"}, {75, "kg_hr"}, {76, "kg_day"},
    {77, "MetTon_min"}, {78, "MetTon_hr"}, {79, "MetTon_day"}, {80, "lb_s"}, {81, "lb_min"}, {82, "lb_hr"},
    {83, "lb_day"}, {84, "ShTon_min"}, {85, "ShTon_hr"}, {86, "ShTon_day"}, {87, "LTon_hr"}, {88, "LTon_day"},
    {89, "deka_therm"}, {90, "SGU"}, {91, "g_CuCm"}, {92, "kg_CuMtr"}, {93, "lb_gal"}, {94, "lb_CuFt"},
    {95, "g_ml"}, {96, "kg_l"}, {97, "g_l"}, {98, "lb_CuIn"}, {99, "ShTon_CuYd"}, {100, "degTwad"},
    {101, "degBrix"}, {102, "degBaum_hv"}, {103, "degBaum_lt"}, {104, "degAPI"}, {105, "Percent_sol_wt"},
    {106, "Percent_sol_vol"}, {107, "degBall"}, {108, "proof_vol"}, {109, "proof_mass"}, {110, "bush"},
    {111, "CuYd"}, {112, "CuFt"}, {113, "CuIn"}, {114, "in_s"}, {115, "in_min"}, {116, "ft_min"},
    {117, "deg_s"}, {118, "rev_s"}, {119, "rpm"}, {120, "mtr_hr"}, {121, "normal_cubic_meter_per_hour"},
    {122, "normal_liter_per_hour"}, {123, "standard_cubic_feet_per_minute"}, {124, "bbl_liq"},
    {130, "CuFt_hr"}, {131, "CuMtr_min"}, {132, "bbl_s"}, {133, "bbl_min"}, {134, "bbl_hr"}, {135, "bbl_day"},
    {136, "gal_hr"}, {137, "ImpGal_s"}, {138, "l_hr"}, {139, "parts_per_million"},
    {140, "mega_calorie_per_hour"}, {141, "mega_joule_per_hour"}, {142, "british_thermal_unit_per_hour"},
    {143, "degrees"}, {144, "radian"}, {146, "ug_l"}, {147, "ug_m3"}, {148, "percent_consistency"},
    {149, "volume_percent"}, {150, "percent_StmQual"}, {151, "Ftin16"}, {152, "CuFt_lb"},
    {153, "pico_farads"}, {154, "ml_l"}, {155, "ul_l"}, {160, "Percent_plato"}, {161, "percent_lel"},
    {162, "mega_calorie"}, {163, "kOhm"}, {164, "mega_joule"}, {165, "british_thermal_unit"},
    {166, "normal_cubic_meter"}, {167, "normal_liter"}, {168, "standard_cubic_feet"}, {169, "ppb"},
    {235, "gallons_per_day"}, {236, "hecto_liter"}, {237, "mega_pascals"}, {250, "not_used"}, {251, "none"},
    {252, "unknown"}, {253, "special"}};
inline constexpr Choices TriggerUnitCodes = TriggerUnitCodesWith<kTorr>;
inline constexpr Choices ConnectionStatus = {
    {1, "fld_dev_stat3_1"}, {2, "fld_dev_stat3_2"}, {4, "fld_dev_stat3_3"}, {8, "fld_dev_stat3_4"},
    {16, "fld_dev_stat3_5"}, {32, "fld_dev_stat3_6"}, {64, "fld_dev_stat3_7"}, {128, "fld_dev_stat3_8"}};
// Value and text are the same number, from 2 to 64. A count outside that range has no entry and so
// cannot be chosen or shown through this table.
inline constexpr Choices PressurePointCounts = {
    {2, "2"}, {3, "3"}, {4, "4"}, {5, "5"}, {6, "6"}, {7, "7"}, {8, "8"}, {9, "9"}, {10, "10"}, {11, "11"},
    {12, "12"}, {13, "13"}, {14, "14"}, {15, "15"}, {16, "16"}, {17, "17"}, {18, "18"}, {19, "19"},
    {20, "20"}, {21, "21"}, {22, "22"}, {23, "23"}, {24, "24"}, {25, "25"}, {26, "26"}, {27, "27"},
    {28, "28"}, {29, "29"}, {30, "30"}, {31, "31"}, {32, "32"}, {33, "33"}, {34, "34"}, {35, "35"},
    {36, "36"}, {37, "37"}, {38, "38"}, {39, "39"}, {40, "40"}, {41, "41"}, {42, "42"}, {43, "43"},
    {44, "44"}, {45, "45"}, {46, "46"}, {47, "47"}, {48, "48"}, {49, "49"}, {50, "50"}, {51, "51"},
    {52, "52"}, {53, "53"}, {54, "54"}, {55, "55"}, {56, "56"}, {57, "57"}, {58, "58"}, {59, "59"},
    {60, "60"}, {61, "61"}, {62, "62"}, {63, "63"}, {64, "64"}};
// clang-format on

}  // namespace tables
