// Who the device is, its picture and manual; and the headings, which have no content and are never shown.

#include "family/pages/Pages.h"
#include "family/pages/PicturePage.h"
#include "family/pages/Rows.h"

namespace pages {

using namespace ids;

// clang-format off

// --- Tag, texts and date that the plant gives the device
constexpr ControlRow ident_infoRows[] = {
    ValueRow(10, 4006, "tag", 4005),
    ValueRow(30, 4010, "longTag", 4009),
    ValueRow(50, 4014, "descriptor", 4013),
    ValueRow(70, 4018, "message", 4017),
    ValueRow(90, 4022, "date", 4021),
    ValueRow(110, 4026, "final_assembly_number", 4025),
};
constexpr ParamRow ident_infoParams[] = {
    {tag, 4005, "%s"},
    {longTag, 4009, "%s"},
    {descriptor, 4013, "%s"},
    {message, 4017, "%s"},
    {date, 4021},
    {final_assembly_number, 4025, "%d"},
};
constexpr ControlName ident_infoNames[] = {
    {4006, "IDC_STATIC_MENU_S_IDENT_INFO_TAG"},
    {4010, "IDC_STATIC_MENU_S_IDENT_INFO_LONGTAG"},
    {4014, "IDC_STATIC_MENU_S_IDENT_INFO_DESCRIPTOR"},
    {4018, "IDC_STATIC_MENU_S_IDENT_INFO_MESSAGE"},
    {4022, "IDC_STATIC_MENU_S_IDENT_INFO_DATE"},
    {4026, "IDC_STATIC_MENU_S_IDENT_INFO_FINAL_ASSEMBLY_NUMBER"},
};
constexpr PageDef ident_info{
    .word = "menu_s_ident_info", .script = 225, .titleId = 221, .title = "Identification",
    .width = 322, .height = 137, .dialog = ident_infoRows,
    .params = ident_infoParams, .names = ident_infoNames,
};

// --- What the manufacturer gave it
constexpr ControlRow ident_deviceRows[] = {
    ValueRow(10, 4032, "manufacturer_id", 4031),
    ValueRow(30, 4036, "device_type", 4035),
    ValueRow(50, 4040, "Auftragsnummer", 4039),
    ValueRow(70, 4044, "descriptor_ID", 4043),
    ValueRow(90, 4048, "device_Seriennummer", 4047),
    ValueRow(110, 4052, "config_change_counter", 4051),
};
constexpr ParamRow ident_deviceParams[] = {
    {manufacturer_id, 4031},
    {device_type, 4035},
    {Auftragsnummer, 4039, "%s"},
    {descriptor_ID, 4043, "%s"},
    {device_Seriennummer, 4047, "%s"},
    {config_change_counter, 4051, "%d"},
};
constexpr ControlName ident_deviceNames[] = {
    {4032, "IDC_STATIC_MENU_S_IDENT_DEVICE_MANUFACTURER_ID"},
    {4036, "IDC_STATIC_MENU_S_IDENT_DEVICE_DEVICE_TYPE"},
    {4040, "IDC_STATIC_MENU_S_IDENT_DEVICE_AUFTRAGSNUMMER"},
    {4044, "IDC_STATIC_MENU_S_IDENT_DEVICE_DESCRIPTOR_ID"},
    {4048, "IDC_STATIC_MENU_S_IDENT_DEVICE_DEVICE_SERIENNUMMER"},
    {4052, "IDC_STATIC_MENU_S_IDENT_DEVICE_CONFIG_CHANGE_COUNTER"},
    {4056, "IDC_STATIC_MENU_S_IDENT_DEVICE_WRITE_PROTECT"},
};
constexpr PageDef ident_device{
    .word = "menu_s_ident_device", .script = 235, .titleId = 231, .title = "Device",
    .width = 322, .height = 180, .dialog = ident_deviceRows,
    .params = ident_deviceParams, .names = ident_deviceNames,
};

// --- Picture of the device; the translation file names it
constexpr ControlRow emptyRows[] = {
    Row({{"Static", 6154, "", WS_VISIBLE | SS_BITMAP, 0, 0, 15, 13}}),
    Row({{"Static", 6875, "", WS_VISIBLE | SS_BITMAP, 0, 0, 15, 13}}),
};
constexpr ControlName emptyNames[] = {{6154, "IDC_DeviceImage"}, {6875, "IDC_DeviceImage_Dv7"}};
constexpr PageDef empty{
    .word = "menu_s_empty", .script = 860, .titleId = 856, .title = "menu_s_empty",
    .description = "menu_s_empty Class",
    .width = 17, .height = 14, .dialog = emptyRows, .bitmapId = -1, .names = emptyNames,
    .create = &OwnClass<PicturePage>,
};

// --- Manual; the page itself stays empty
constexpr PageDef ident_handbuch{
    .word = "menu_s_ident_handbuch", .script = 6258, .titleId = 291, .title = "Characteristic curve",
    .width = 322, .height = 85, .dialogId = 6257, .bitmapId = 294,
};

// --- Headings
constexpr PageDef Heading(const char* word, UINT script, const char* title) {
    return {.word = word, .script = script, .titleId = script - 4, .title = title, .width = 280, .height = 160};
}

constexpr PageDef ident = Heading("menu_s_ident", 215, "Info / Device");
constexpr PageDef ident_abgleich = Heading("menu_s_ident_abgleich", 325, "Matching");
constexpr PageDef ident_diagnose = Heading("menu_s_ident_diagnose", 345, "Diagnose");
constexpr PageDef ident_modulinfo = Heading("menu_s_ident_modulinfo", 425, "Modul information");
constexpr PageDef ident_stromausgang = Heading("menu_s_ident_stromausgang", 285, "Current output");
constexpr PageDef display = Heading("menu_s_display", 615, "Display");
constexpr PageDef indicators = Heading("menu_s_indicators", 665, "Min/max pointer ");
constexpr PageDef Device_Druckabgleich = Heading("menu_s_Device_Druckabgleich", 505, "Press zero trim");

// clang-format on

}  // namespace pages
