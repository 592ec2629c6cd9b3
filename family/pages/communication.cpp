// HART communication.

#include "family/pages/DeviceNumber.h"
#include "family/pages/Pages.h"
#include "family/pages/Rows.h"

namespace pages {

using namespace ids;

// clang-format off

// --- Revisions and settings
constexpr ControlRow ident_kommunikationRows[] = {
    ValueRow(10, 4172, "universal_revision", 4171),
    ValueRow(30, 4176, "transmitter_revision", 4175),
    ValueRow(50, 4180, "polling_address", 4179),
    ValueRow(70, 4184, "loop_current_mode", 4183),
    ValueRow(90, 4188, "stromMultidrop", 4187, 4189),
    ValueRow(110, 4192, "response_preambles", 4191),
};
constexpr ParamRow ident_kommunikationParams[] = {
    {universal_revision, 4171, "%d"},
    {transmitter_revision, 4175, "%d"},
    {polling_address, 4179, "%d", {.access = Access::ReadOnly}},
    {loop_current_mode, 4183, "", {.access = Access::ReadOnly}},
    {stromMultidrop, 4187, "%.3f", {.access = Access::ReadOnly, .unit = 4189}},
    {response_preambles, 4191, "%d", {.access = Access::ReadOnly}},
};
constexpr ControlName ident_kommunikationNames[] = {
    {4172, "IDC_STATIC_MENU_S_IDENT_KOMMUNIKATION_UNIVERSAL_REVISION"},
    {4176, "IDC_STATIC_MENU_S_IDENT_KOMMUNIKATION_TRANSMITTER_REVISION"},
    {4180, "IDC_STATIC_MENU_S_IDENT_KOMMUNIKATION_POLLING_ADDRESS"},
    {4184, "IDC_STATIC_MENU_S_IDENT_KOMMUNIKATION_LOOP_CURRENT_MODE"},
    {4188, "IDC_STATIC_MENU_S_IDENT_KOMMUNIKATION_STROMMULTIDROP"},
    {4192, "IDC_STATIC_MENU_S_IDENT_KOMMUNIKATION_RESPONSE_PREAMBLES"},
};
constexpr PageDef ident_kommunikation{
    .word = "menu_s_ident_kommunikation", .script = 395, .titleId = 391, .title = "Communikation",
    .width = 322, .height = 160, .dialog = ident_kommunikationRows,
    .params = ident_kommunikationParams, .names = ident_kommunikationNames,
};

// --- Heading, never shown
constexpr PageDef Device_Kommunikation{
    .word = "menu_s_Device_Kommunikation", .script = 475, .titleId = 471, .title = "HART Communication",
    .width = 280, .height = 160,
};

// --- A new address
constexpr ControlRow Device_NodeAddressRows[] = {
    Row({Text(6005,
              "Bitte die Pollingadresse und den Modus für den Stomausgang eingeben. Der Modus kann konstant "
              "(d.h. der Strom ist fest auf 4 mA) oder Proportional (d.h. er folgt dem Druck) eingestellt werden.",
              20, 10, 210, 44)}),
    ValueRow(62, 4310, "polling_address", 4309),
    ChoiceRow(82, 4314, "loop_current_mode", 4313),
    CommandRow(106, 4317, "polling_address_set", 210),
};
constexpr ParamRow Device_NodeAddressParams[] = {
    {polling_address, 4309, "%d", {.access = Access::CommandInput}},
    {loop_current_mode, 4313, "", {.access = Access::CommandInput}},
};
constexpr ControlName Device_NodeAddressNames[] = {
    {6005, "IDC_STATIC_MENU_S_DEVICE_NODEADDRESS_GROUP_TXT"},
    {4310, "IDC_STATIC_MENU_S_DEVICE_NODEADDRESS_POLLING_ADDRESS"},
    {4314, "IDC_STATIC_MENU_S_DEVICE_NODEADDRESS_LOOP_CURRENT_MODE"},
    {4317, "IDC_MENU_S_DEVICE_NODEADDRESSPOLLING_ADDRESS_SET"},
};
constexpr ButtonRow Device_NodeAddressButtons[] = {{4317}};
constexpr PageDef Device_NodeAddress{
    .word = "menu_s_Device_NodeAddress", .script = 485, .titleId = 481, .title = "Address transfer",
    .width = 250, .height = 147, .dialog = Device_NodeAddressRows,
    .params = Device_NodeAddressParams, .names = Device_NodeAddressNames,
    .buttons = Device_NodeAddressButtons,
    .create = &OwnClass<AddressPage>,
};

// --- Preambles
constexpr ControlRow Device_request_resposeRows[] = {
    Row({Text(6006, "Bitte geben Sie hier die Anzahl der Präambeln ein, die das Feldgerät ausgeben soll.",
              20, 10, 210, 26)}),
    ValueRow(44, 4321, "request_preambles", 4320),
    ValueRow(64, 4325, "response_preambles", 4324),
    CommandRow(88, 4328, "response_preambles_set", 210),
};
constexpr ParamRow Device_request_resposeParams[] = {
    {request_preambles, 4320, "%d"},
    {response_preambles, 4324, "%d", {.access = Access::CommandInput}},
};
constexpr ControlName Device_request_resposeNames[] = {
    {6006, "IDC_STATIC_MENU_S_DEVICE_REQUEST_RESPOSE_GROUP_TXT"},
    {4321, "IDC_STATIC_MENU_S_DEVICE_REQUEST_RESPOSE_REQUEST_PREAMBLES"},
    {4325, "IDC_STATIC_MENU_S_DEVICE_REQUEST_RESPOSE_RESPONSE_PREAMBLES"},
    {4328, "IDC_MENU_S_DEVICE_REQUEST_RESPOSERESPONSE_PREAMBLES_SET"},
};
constexpr ButtonRow Device_request_resposeButtons[] = {{4328}};
constexpr PageDef Device_request_respose{
    .word = "menu_s_Device_request_respose", .script = 495, .titleId = 491,
    .title = "Request/Response Preambles",
    .width = 250, .height = 127, .dialog = Device_request_resposeRows,
    .params = Device_request_resposeParams, .names = Device_request_resposeNames,
    .buttons = Device_request_resposeButtons,
    .create = &OwnClass<PreamblesPage>,
};

// clang-format on

}  // namespace pages
