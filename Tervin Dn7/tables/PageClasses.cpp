// The classes of the pages: first those of the parameterization control in their order, then those that are only
// registered.

#include "Tervin Dn7/tables/Tables.h"
#include "family/pages/Pages.h"

namespace dn7 {
namespace {

// clang-format off
constexpr pages::PageEntry kPageClasses[] = {
    {&pages::ident_info, "18D8326D-8E1B-41F7-83BF-87A81B2BC9B1",
     "DB1320BB-3A4B-4D07-AEC4-BC369D141EB7", "menu_s_ident_info", 1},
    {&pages::ident_device, "C6764A52-C687-4F19-B711-A8D02127FF86",
     "0BFC44C5-F384-432A-94E0-0E0AE6BA2B40", "menu_s_ident_de001", 2},

    // Never shown
    {&pages::Device_Druckabgleich, "4D9F5391-F6F8-414A-A571-68B71CF0635C",
     "02C85C60-7572-4679-A641-9371CD653267", "menu_s_Device_D01E"},
    {&pages::display, "D51C65C2-DACA-4691-925A-B58F4AD8DF41",
     "51F1BA72-2FBC-4C46-9D91-B6E24C87FCA5", "menu_s_display"},
    {&pages::ident, "FAE640BB-A9F9-4C9A-B3AA-74F8FDD8155E",
     "79C8F57E-5C07-4F1E-A9C9-A6D32A49CBB4", "menu_s_ident"},
    {&pages::ident_abgleich, "ABEDA750-7FF3-468C-939C-E2E3749430C6",
     "5014F096-9D7B-4CFD-8DD9-B8D77CDD54D1", "menu_s_ident_ab00A"},
    {&pages::ident_diagnose, "1099AFA3-9B3F-4635-BB2E-059AC2EF174C",
     "267C47FC-D8B9-4A6F-BE91-40C51F54F4BB", "menu_s_ident_di00C"},
    {&pages::ident_modulinfo, "68C67AEC-19EA-4DE4-A38F-832140A4D888",
     "BA5DFEB3-FBB0-4D8C-9B5A-E047ECF3B48C", "menu_s_ident_mo014"},
    {&pages::ident_stromausgang, "C6CD5E25-E4B9-4F05-909F-775974799292",
     "DE8FA4F3-1A4B-4DB9-98C8-7438F9B8BD21", "menu_s_ident_st006"},
    {&pages::indicators, "8652D61E-9B5E-43FD-AA65-E9060BB5E42E",
     "95CDCDE9-BC1D-43DB-AE25-2036F4213BC8", "menu_s_indicators"},
};
// clang-format on

}  // namespace

std::span<const pages::PageEntry> PageClasses() {
    return kPageClasses;
}

}  // namespace dn7
