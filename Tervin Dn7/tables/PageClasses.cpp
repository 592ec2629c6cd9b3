/*
 * Lists the page classes of the device and adapts shared pages to the two transmitters. An entry
 * joins a page of the family with two identifiers, a menu name, its number in the control and,
 * where needed, the address of a PageChanges constant. Such a constant can replace the rows of the
 * dialog, extend the parameters, name values for cyclic reading or supply another class for the
 * page. Conditions inside the rows and curves choose between Dn7 and Dv7, so one entry serves
 * both. The entries point into the constants above them, which therefore must stay at namespace
 * scope. PageClasses() hands out the finished list.
 */
#include "Tervin Dn7/pages/CommandPages.h"
#include "Tervin Dn7/pages/MergedStatus.h"
#include "Tervin Dn7/pages/RangePage.h"
#include "Tervin Dn7/tables/Dn7Tables.h"
#include "Tervin Dn7/tables/Tables.h"
#include "family/pages/BarPage.h"
#include "family/pages/Curves.h"
#include "family/pages/ManualPage.h"
#include "family/pages/Pages.h"
#include "family/pages/Rows.h"

namespace dn7 {
namespace {

using pages::Always, pages::ChoiceRow, pages::ControlRow, pages::If, pages::PageChanges, pages::PointerGroup,
    pages::ValueRow, pages::ParamRow;
using namespace ids;

// clang-format off

// --- A Dv7 does not measure pressures; its temperatures take their place
constexpr ControlRow unitRows[] = {
    If(Dn7, ChoiceRow(10, 4062, "pressureUnits", 4061)),
    If(Always, ChoiceRow(30, 4066, "temperatureUnits", 4065)),
};
// Belongs to page 3, which is menu entry 9. On a Dv7 the row at 10 drops out and the temperature
// row at 30 remains. The menu entry makes the same split in its reads: 151 with "01" and "04" for
// a Dn7, with "0A" otherwise. Whoever changes the condition of a row should keep the reads in
// step, or the page shows a unit that was not read when it opened.
constexpr PageChanges units{.dialog = unitRows};

// For devices other than a Dn7, kDecimals in Pages.cpp ties the measured numbers to
// temperature_decimal_point. The row that remains on a Dv7 therefore also governs the parameters
// that hold pressures on a Dn7.
constexpr ControlRow decimalRows[] = {
    If(Dn7, ValueRow(10, 4302, "process_decimal_point", 4301)),
    If(Always, ValueRow(30, 4308, "temperature_decimal_point", 4314)),
};
// Belongs to page 4, menu entry 10. That entry reads command 163 without a condition, so both
// devices fill their rows from the same answer.
constexpr PageChanges decimals{.dialog = decimalRows};

// Replaces the class of page 9 and nothing else; rows and parameters are not named here. The
// constant holds just the address of the maker, so no page object comes into being while the table
// is set up.
constexpr PageChanges range{.create = &OwnClass<RangePage>};

// The units of the local display are parameters of their own: varLCD_pressunit has the id 218,
// whereas pressureUnits on the units page has 286. The two pages look alike but must not share
// their rows.
constexpr ControlRow displayUnitRows[] = {
    If(Dn7, ChoiceRow(10, 4663, "varLCD_pressunit", 4662)),
    If(Always, ChoiceRow(30, 4667, "varLCD_tempunit", 4666)),
};
// Belongs to page 25, menu entry 31, whose reads of command 154 follow the same split: "01" and
// "04" for a Dn7, "0A" otherwise.
constexpr PageChanges displayUnits{.dialog = displayUnitRows};

// The last argument of a group names a method from kMethods in Methods.cpp, and the spelling has
// to agree with it. The name temperature_pointer_reset stands there twice, with request data 10
// for a Dv7 and 4 for the rest. That is why a single temperature group without a condition is
// enough here, although the two devices reset different variables.
constexpr ControlRow pointerRows[] = {
    If(Dn7, PointerGroup(10, 6, "Pressure", pages::pressurePointers, "druckwert_min", "druckwert_max",
                         "pressure_pointer_reset")),
    If(Always, PointerGroup(260, 6, "Temperature", pages::temperaturePointers, "temperature_min",
                            "temperature_max", "temperature_pointer_reset")),
};
// Belongs to page 36, menu entry 42. On a Dv7 the group at 10 is left out and the one at 260 keeps
// its place. The menu entry reads command 132 with "01" and "04" for a Dn7 and with "0A"
// otherwise, which matches the groups shown.
constexpr PageChanges pointers{.dialog = pointerRows};

// The limits of its sensor stand where a Dn7 has those of the pressure.
constexpr ParamRow sensorLimits[] = {pages::FamilyParams, {pressureLSL}, {pressureUSL}};
// A row ties a limit to one end of a bar, and the optional third value restricts it to certain
// variants. The ends of the first bar occur twice under opposite conditions, so one source applies
// at a time: on a Dv7 firstBarMinimum comes from pressureLSL, otherwise from temperatureLSL. If
// the conditions overlapped, two limits would claim the same end. The ends of the second bar carry
// no condition and hold for both devices.
constexpr BarEnd temperatureBars[] = {
    {temperatureLSL, firstBarMinimum, NotDv7.variants},
    {temperatureUSL, firstBarMaximum, NotDv7.variants},
    {pressureLSL, firstBarMinimum, Dv7.variants},
    {pressureUSL, firstBarMaximum, Dv7.variants},
    {atcTemperatureLSL, secondBarMinimum},
    {atcTemperatureUSL, secondBarMaximum},
};
// The bars above need pressureLSL and pressureUSL on a Dv7, hence the added parameters;
// FamilyParams stays at the head of that list. The array of bars is a template argument, so the
// page gets a class of its own with the rows built in. This works because the array is a constant
// with static storage; a local array could not be passed this way.
constexpr PageChanges temperatures{.params = sensorLimits, .create = &OwnClass<BarPageOf<temperatureBars>>};

// The first two curves exclude each other by variant, so a device draws one of them beside the ATC
// curve. They differ in the limits they are given: a Dv7 has those of its sensor in pressureLSL
// and pressureUSL. The choice must agree with temperatureBars, or bar and chart of the same
// temperature would use different limits.
constexpr Curve temperatureCurves[] = {
    pages::TemperatureCurve(temperatureLSL, temperatureUSL, NotDv7.variants),
    pages::TemperatureCurve(pressureLSL, pressureUSL, Dv7.variants),
    pages::atcTemperatureCurve,
};
// Belongs to page 35, menu entry 41. It shares sensorLimits with the bar page, because its Dv7
// curve refers to the same two parameters. Taking a limit out of that list affects both pages.
constexpr PageChanges temperatureChart{
    .params = sensorLimits, .create = &OwnClass<ChartPageOf<temperatureCurves>>};

// --- Picture and manual
constexpr ControlRow Picture(int control) {
    // Makes a row of a single static control that shows a bitmap. Windows fits a control with
    // SS_BITMAP to the size of its picture, so 15 by 13 is just a starting size. The function is
    // constexpr so that the rows below remain compile-time constants.
    return pages::Row({{"Static", control, "", WS_VISIBLE | SS_BITMAP, 0, 0, 15, 13}});
}
// The conditions are opposites, so the dialog holds one of the two controls: 6154 for a Dn7, 6875
// for anything else. Both sit at the same position, and with overlapping conditions one would
// cover the other.
constexpr ControlRow pictureRows[] = {If(Dn7, Picture(6154)), If(NotDn7, Picture(6875))};
// Belongs to page 0, the page named empty, which is menu entry 6 and reads nothing from the
// device.
constexpr PageChanges picture{.dialog = pictureRows};

// A row holds the variants it applies to and two file names, the second being the one that ends in
// _EN. The conditions Dn7 and NotDn7 complement each other, so a device that is not a Dn7 gets the
// second row. The names must match the files as delivered, including the double underscore in the
// second row.
constexpr Manual manuals[] = {
    {Dn7.variants, "BA_080_Dn7xxx_TERVIN_Dn7.pdf", "BA_080_Dn7xxx_TERVIN_Dn7_EN.pdf"},
    {NotDn7.variants, "BA_085_Dv7730__Corvalt.pdf", "BA_085_Dv7730__Corvalt_EN.pdf"},
};
// Belongs to page 57, the last one with a number and menu entry 63. The rows enter the class as a
// template argument, in the same way as the bars and curves above.
constexpr PageChanges manual{.create = &OwnClass<ManualPageOf<manuals>>};

// --- Status
constexpr ParamRow statusParams[] = {pages::FamilyParams, {device_specific_status_3}};
// Belongs to page 47. The added parameter device_specific_status_3 is a bit field that
// Parameters.cpp declares with the texts of ConnectionStatus. Without it in this list, the page
// would lack those bits among its parameters.
constexpr PageChanges status{.params = statusParams, .create = &OwnClass<MergedStatus>};
// The error memory has a parameter of its own for the same group of bits:
// device_specific_status2_8, also declared with ConnectionStatus. The stored and the current state
// must not be exchanged between the two lists.
constexpr ParamRow errorMemoryParams[] = {pages::FamilyParams, {device_specific_status2_8}};
// Belongs to page 48. It uses the same class as the page of the current status, so the two differ
// here through their parameters alone. A change to MergedStatus reaches both pages.
constexpr PageChanges errorMemory{.params = errorMemoryParams, .create = &OwnClass<MergedStatus>};

// --- Pages that command the device in their own way
constexpr PageChanges trim{.create = &OwnClass<VariableTrim>};
// Belongs to page 49, the simulation of the pressure, which the menu offers to a Dn7. It keeps the
// parameters of the family, unlike the temperature simulation below, which uses the same class.
constexpr PageChanges simulation{.create = &OwnClass<VariableSimulation>};
// A Dv7 refuses to tell the value of a pressure alone.
constexpr ParamRow temperatureSimulationParams[] = {pages::FamilyParams, {refresh_measured_values}};
// Belongs to page 50, menu entry 56, offered to a Dv7. The parameter refresh_measured_values
// appears twice on purpose: in the parameters it belongs to the page, and in the cyclic list it is
// read again and again while the page is open. Any change in VariableSimulation has to work with
// this list as well as with that of the pressure page.
constexpr PageChanges temperatureSimulation{.params = temperatureSimulationParams,
                                            .cyclic = {refresh_measured_values},
                                            .create = &OwnClass<VariableSimulation>};
// Belongs to page 45. The page is named transmitter_loop_test, but its menu entry 51 reads
// "Current trim". The constant trim, in contrast, serves the four pages 41 to 44: the lower and
// upper trim of pressure and of temperature.
constexpr PageChanges currentTrim{.create = &OwnClass<CurrentTrim>};

// --- The list
constexpr pages::PageEntry kPageClasses[] = {
    {&pages::empty, "886A4799-6493-43B5-A0C8-50FE3BCF005A",
     "71F3EF4C-D4E7-4066-A2A3-E124CEC72C62", "menu_s_empty", 0, &picture},
    {&pages::ident_info, "18D8326D-8E1B-41F7-83BF-87A81B2BC9B1",
     "DB1320BB-3A4B-4D07-AEC4-BC369D141EB7", "menu_s_ident_info", 1},
    {&pages::ident_device, "C6764A52-C687-4F19-B711-A8D02127FF86",
     "0BFC44C5-F384-432A-94E0-0E0AE6BA2B40", "menu_s_ident_de001", 2},
    {&pages::ident_messung, "F060E498-B531-4A08-ACC7-3C55B8A4FDD1",
     "79CFCFA9-8607-4E97-A08A-1F4573459CB3", "menu_s_ident_me002", 3, &units},
    {&pages::ident_anzeigeoberflaeche, "543BF19C-4AB5-4BDF-AAEB-9446A70C4019",
     "03F0FB41-E476-4D25-9405-6FB221AF2470", "menu_s_ident_an018", 4, &decimals},
    {&pages::ident_kennlinie, "AAE69669-42DE-4764-BE75-00558F639501",
     "4B847125-C8CE-4908-9AB8-78B41F19A9C9", "menu_s_ident_ke007", 5},
    {&pages::ident_druckmessung_1, "9C3EC541-0AA5-4611-A3A0-48718F9B18C9",
     "C14F6E50-B626-4CEB-9E4C-31BEF2AB346B", "menu_s_ident_dr003", 6},
    {&pages::ident_Temperaturmessung, "7652BE3C-FCF8-44A6-90B0-F87C973FE1B8",
     "89BEF1C3-57CA-405C-9B37-A0591A353F13", "menu_s_ident_te003", 7},
    {&pages::ident_nennbereich, "6CC52492-8C9D-4E85-8CB1-D07AC6286A9F",
     "ECD2A10E-06D5-42FF-8DC4-BAFC57C1FC1A", "menu_s_ident_ne004", 8},
    {&pages::ident_messbereich, "449E8B48-2538-45EF-82A2-6E7A7557517A",
     "45C6C7CA-89C8-4464-8EC5-76AEE7894B6F", "menu_s_ident_me005", 9, &range},
    {&pages::ident_kennlinie_pressure, "27E847E7-BD77-4EE5-9FC9-0B0B8274BC58",
     "266713DC-9D5B-4D70-8F60-2BF34F44C542", "menu_s_ident_ke007_press", 10},
    {&pages::output_table, "3FDA6A06-F8E2-4B03-B5D3-8C13E3D6AB1F",
     "79119F41-0469-4853-8B13-64B6F606D4B5", "menu_s_output_t008", 11},
    {&pages::output_table_pressure, "303603A2-CC31-40BC-9FE6-AA9B0E59211F",
     "BE1E5A9A-D966-4F62-AA54-711DB87683E9", "menu_s_output_t008_press", 12},
    {&pages::ident_druckmessung_2, "7551E392-0886-46A0-AD28-220F6DF228CD",
     "88126671-93E7-4013-8417-C43EF6F295A4", "menu_s_ident_dr00B", 13},
    {&pages::ident_Temperaturabgleich, "A2100B01-52FB-4057-894D-1168FF6FDEDA",
     "B3C9BC51-F204-4CF9-AF2B-DEB4DB3DBAAB", "menu_s_ident_te00B", 14},
    {&pages::ident_minmax_height, "5D227664-ED10-46E7-927B-57C545308F9B",
     "74974148-371F-4F10-9589-C64CE6FA5855", "menu_s_ident_mi00F", 15},
    {&pages::ident_minmax_volume, "5B8B6B0B-CF62-4C28-BE8D-E1F58C10C142",
     "217F270A-36EF-4B8A-8791-D0CCBCB57425", "menu_s_ident_mi010", 16},
    {&pages::ident_minmax_weight, "BC13E42A-0583-4084-B72C-F66E43509C88",
     "72D3887F-B0A8-45A7-A9E6-F2989EA9B2B9", "menu_s_ident_mi011", 17},
    {&pages::ident_minmax_druck, "43D36704-4182-4862-86E2-E30819E1EDB7",
     "C227249B-0729-4402-8FDA-EE8500BB267C", "menu_s_ident_mi00D", 18},
    {&pages::ident_minmax_temp, "352F0C55-9F04-4E77-B81F-B700D91ED52C",
     "2C4C1743-2D0E-45FC-9214-6B1918801000", "menu_s_ident_mi00E", 19},
    {&pages::ident_minmax_atcTemperature, "2CA86C49-BB5E-447F-BEE7-6CC9BF09F7B7",
     "05162A81-BFE9-4126-89C6-21EB6E322EE3", "menu_s_ident_mi013", 20},
    {&pages::ident_betriebsstunde, "CE0DEBF1-5A6A-4AF0-9763-8B16804EEB93",
     "986B23CD-0720-4440-B542-CBF72321E9CD", "menu_s_ident_be00F", 21},
    {&pages::ident_wartung, "8F042CC8-15CF-4955-B97A-46A3805F838C",
     "6D5DADB2-2C01-4C3C-B5DB-509937936291", "menu_s_ident_wa010", 22},
    {&pages::ident_kommunikation, "FEAFAB78-089C-41FF-A39C-6F004F8434E4",
     "FC5927E8-99C4-4297-9A6C-56ED839BD1B8", "menu_s_ident_ko011", 23},
    {&pages::ident_anzeigemodul, "1B567C66-D14A-4C50-BC09-5C4E3BD34201",
     "8E610441-8207-422B-BB15-C50C43E92453", "menu_s_ident_an012", 24},
    {&pages::ident_anzeigeeinheiten, "E79B93B2-E7BD-42A7-9C09-05F5090CD2C0",
     "3EEED72C-3CC6-4135-A629-FFD30EFC00DF", "menu_s_ident_an013", 25, &displayUnits},
    {&pages::ident_darstellung, "9FCB5FFD-AFD2-45A0-A246-D8090DD9C64B",
     "483B4328-F010-443F-9FDB-1A2B290DAE88", "menu_s_ident_da013", 26},
    {&pages::ident_LCDmodul, "5CD46CCE-1402-470E-A5D2-7FCE2318C442",
     "67BDA5CC-E165-4E20-BB78-58FCFD5678B7", "menu_s_ident_LC015", 27},
    {&pages::ident_CPUmodul, "4EDE56A9-22A3-4F04-A76B-92013369B470",
     "BE9A987C-D710-4C0D-826F-F82248414018", "menu_s_ident_CP016", 28},
    {&pages::ident_Sensormodul, "BCE1564F-FF7E-4ADC-A9BF-97428BF878F7",
     "2C38BBBE-3DD6-41F8-9A09-5B3EB64C8C74", "menu_s_ident_Se017", 29},
    {&pages::value_display, "DD36B67E-05B3-4D84-A96D-683922259633",
     "E02277DA-CA3B-43DD-B75A-F16BC2DB6E89", "menu_s_val_display", 30},
    {&pages::pressure_display_2, "7679955A-DE31-44ED-942B-9FAAE5B07F85",
     "04829FF3-49BA-4AF3-8BF9-94D63035AEE6", "menu_s_pressure02E", 31},
    {&pages::temperature_display, "3F9E5CDF-843C-4ED0-A7D3-C8E0F9FB0B6D",
     "F7929EE4-4B5B-404B-A1EB-E580D0AAB085", "menu_s_temp_display", 32, &temperatures},
    {&pages::yt, "DF379A11-8556-44A0-934C-73432DECB1B3",
     "3FB033B2-2F4E-4CF1-8702-C03A1463FBC2", "menu_s_yt", 33},
    {&pages::yt_pressure, "0C1584FF-3D81-420E-8C6E-71B60FB397FD",
     "9ACA4414-B3E7-4E0F-B23E-48D704401E92", "menu_s_yt_pressure", 34},
    {&pages::yt_temperature, "58F8DE1C-4488-4BEF-AF8D-B19E424993FA",
     "53277099-40E9-49B5-9573-4C7F3BBF73C5", "menu_s_yt_temperature", 35, &temperatureChart},
    {&pages::pressure_pointer, "EC9BD222-D670-489C-A967-9E5768B313F8",
     "D6C35BA2-59EC-479B-BFD1-0625CFEA1BE2", "menu_s_pressure031", 36, &pointers},
    {&pages::Device_NodeAddress, "39542002-51DB-40F4-B40E-1CCA889D0D41",
     "D10CD1AA-2E6B-47A5-A774-C88800237993", "menu_s_Device_N01A", 37},
    {&pages::Device_request_respose, "B28EE68E-6703-4F02-8A19-8182D08AE3FE",
     "9ADA1BB4-BD0F-4AF2-84FD-614C44823330", "menu_s_Device_r01C", 38},
    {&pages::Device_Nullpunkt, "CADAFD53-02F1-4EB5-940B-20402BA9A924",
     "60F772A5-D1D8-4D3F-BC65-88908FF51F75", "menu_s_Device_N01F", 39},
    {&pages::Device_Lage, "1163F9BC-219F-4598-A545-07BA6650E1C0",
     "94E5A58C-AB3C-49DA-A5A3-700C0903E6E7", "menu_s_Device_Lage", 40},
    {&pages::Device_untererAbgleich, "FBA2A284-85AD-4370-BB89-07D5EDD0807C",
     "D94CB576-A6BA-4581-9502-606771629EFC", "menu_s_Device_u021", 41, &trim},
    {&pages::Device_obererAbgleich, "5768E78E-4152-4F3B-858B-05AFBE7D68AC",
     "594C9D16-AE31-47EE-87F4-218D4C8E8294", "menu_s_Device_o022", 42, &trim},
    {&pages::Device_untererAbgleich_temp, "2C5EB16B-C5AA-46F2-BF7A-4884A2C7BAB1",
     "B74BA2C8-9B29-4851-A109-9B9148D4C68B", "menu_s_Device_tu21", 43, &trim},
    {&pages::Device_obererAbgleich_temp, "F92F374C-1F7C-448F-A669-D943D6EC683F",
     "BD46BE6E-F3A5-4B8B-998E-A41D3CFBB91B", "menu_s_Device_t022", 44, &trim},
    {&pages::transmitter_loop_test, "228B539F-A033-4D38-AC1D-06174F52A197",
     "BDCA2160-E822-4607-9D4F-0C5F67008ED9", "menu_s_transmit023", 45, &currentTrim},
    {&pages::device_reset, "42233BB8-3C8D-49EF-9B5D-985B06152973",
     "AD9456BF-EA86-4E0C-A1A0-E2FD2700013C", "menu_s_device_r025", 46},
    {&pages::geraetezustand, "64AA4149-9079-4F46-A7F8-E9C73856399F",
     "DD9AA189-0BDB-4895-A0C9-4A0290BFFCFC", "Vi20130416zizu.menu_s_geraetez035", 47, &status},
    {&pages::fehlerspeicher, "875530C3-02DD-4B54-98DD-0CA425A45622",
     "CFEF2171-2822-4145-8FCF-5ABB1AE1EF46", "Vi20130416zizu.menu_s_fehlersp037", 48, &errorMemory},
    {&pages::drucksimulation, "D9D5B799-5486-4BC7-8130-1EE392227EF0",
     "B6EE96A2-D078-476E-936E-163D042647B2", "menu_s_drucksim027", 49, &simulation},
    {&pages::temperatursimulation, "EEEEEDC6-D452-44B6-AC5F-D63603E6246F",
     "FEFC625C-4CA6-4E72-A71A-AE0333780D34", "menu_s_tempsim027", 50, &temperatureSimulation},
    {&pages::simulation_height, "14222445-3276-43C2-B4D1-58E354368C12",
     "B9BF4AF9-94AA-49D1-A6E4-22AC155B9233", "menu_s_sim_height", 51},
    {&pages::simulation_volume, "F456C37C-0F3B-420C-A2D2-477E26673E6E",
     "5A8FA933-9F8F-45B9-B52A-9DA6F67EFEC0", "menu_s_sim_volume", 52},
    {&pages::simulation_weight, "A42D5FF9-D3C7-424F-AB27-9C80F4348F38",
     "3EE99E98-A28E-4D65-AC7F-5C0232FBD22D", "menu_s_sim_weight", 53},
    {&pages::stromsimulation, "44938817-ADE0-4944-B490-78F77C023ECB",
     "139E90ED-8379-44B9-BBAB-41C6B1EF7839", "menu_s_stromsim029", 54},
    {&pages::wartungstimer, "1756DCE1-DF8A-46D9-8ADF-790765127D66",
     "D930177D-AF0D-487D-B821-2A99EEA7C32F", "menu_s_wartungs02B", 55},
    {&pages::Squawk, "BFB4B999-BE56-431B-9C40-F84428381561",
     "BE809945-310D-4080-9C6F-8BF7FA8B0E64", "menu_s_Squawk", 56},
    {&pages::ident_handbuch, "0B080117-D7E8-4333-A74F-FBA8FFCE8475",
     "4C626E5C-9E44-485D-852C-CE0DB834880A", "menu_s_ident_ha007_press", 57, &manual},

    // Never shown
    {&pages::Device_Druckabgleich, "4D9F5391-F6F8-414A-A571-68B71CF0635C",
     "02C85C60-7572-4679-A641-9371CD653267", "menu_s_Device_D01E"},
    {&pages::Device_Kommunikation, "3E2D5DE2-57A0-42F5-8380-C371C204603B",
     "C62B8019-304A-441D-ACD2-DB92B8A703AE", "menu_s_Device_K019"},
    {&pages::diagnosis, "E7E985DC-9932-415F-9FA3-D8FA18F85977",
     "D499C238-A1FF-4F74-9523-D211249B9ECF", "menu_s_diagnosis"},
    {&pages::display, "D51C65C2-DACA-4691-925A-B58F4AD8DF41",
     "51F1BA72-2FBC-4C46-9D91-B6E24C87FCA5", "menu_s_display"},
    {&pages::ident, "FAE640BB-A9F9-4C9A-B3AA-74F8FDD8155E",
     "79C8F57E-5C07-4F1E-A9C9-A6D32A49CBB4", "menu_s_ident"},
    {&pages::ident_abgleich, "ABEDA750-7FF3-468C-939C-E2E3749430C6",
     "5014F096-9D7B-4CFD-8DD9-B8D77CDD54D1", "menu_s_ident_ab00A"},
    {&pages::ident_diagnose, "1099AFA3-9B3F-4635-BB2E-059AC2EF174C",
     "267C47FC-D8B9-4A6F-BE91-40C51F54F4BB", "menu_s_ident_di00C"},
    {&pages::ident_minmax_staticPressure, "361A9DEF-7F4F-4E64-99F0-D1F5E6126410",
     "43309217-2DB0-4D95-9A9F-8088AF1DAE92", "menu_s_ident_mi012"},
    {&pages::ident_modulinfo, "68C67AEC-19EA-4DE4-A38F-832140A4D888",
     "BA5DFEB3-FBB0-4D8C-9B5A-E047ECF3B48C", "menu_s_ident_mo014"},
    {&pages::ident_stromausgang, "C6CD5E25-E4B9-4F05-909F-775974799292",
     "DE8FA4F3-1A4B-4DB9-98C8-7438F9B8BD21", "menu_s_ident_st006"},
    {&pages::indicators, "8652D61E-9B5E-43FD-AA65-E9060BB5E42E",
     "95CDCDE9-BC1D-43DB-AE25-2036F4213BC8", "menu_s_indicators"},
    {&pages::messbereich_begin, "D0CC57DA-8757-4DA7-9586-2AEF37703271",
     "CAF36725-732D-4FB6-BD18-26406D95D817", "menu_s_mess_begin"},
    {&pages::messbereich_end, "A4D4A682-89CE-4A92-95B4-37A974874BA8",
     "FB989479-4618-44E1-86D1-40A224068985", "menu_s_mess_end"},
    {&pages::method_drucksimulation, "02286B78-A3D3-4E23-8B1A-35708828CC2F",
     "36D714DF-F680-4918-9DEF-627734C75965", "menu_s_method_d035"},
    {&pages::method_stromsimulation, "DCCA3DAE-A6F3-47FA-88D3-54BBA6E71218",
     "A7B99780-6DA7-4C5E-B238-D2EE06CFEA9F", "menu_s_method_s036"},
    {&pages::method_wartungstimer, "42EA3A28-FF01-4A25-8418-9781554374B9",
     "3E035CED-A424-4AB4-9559-6CDB9B27CC28", "menu_s_method_w038"},
    {&pages::output_alarm, "6ADF9B77-3844-4ED2-903D-2C4C341C9E92",
     "3FF124AC-83C5-4FE9-BF31-3AE199B5921B", "menu_s_output_a009"},
    {&pages::pressure_display_1, "EC1A5E3F-EF67-4A4F-8E98-124AB8EEC765",
     "67360ED3-2455-46C5-A4C4-3B399B8010E3", "menu_s_pressure02C"},
    {&pages::sens_temp_pointer, "D31433DB-A172-4F8F-A1E7-EA0EB29F1F27",
     "D58B456A-0332-40A0-9C09-A1186AA840F6", "menu_s_sens_tem033"},
};
// clang-format on

}  // namespace

// Returns a view of the constant list without copying it, so the result may be kept and read from
// any thread. The numbers 0 to 57 line up with the menu entries 6 to 63, the distance being
// firstPage in Dn7Tables.cpp. Page 9, for example, is the measuring range, which stands in the
// menu as 15. Inserting a page in the middle therefore means renumbering here and in kMenu
// together.
std::span<const pages::PageEntry> PageClasses() {
    // The entries under "Never shown" have neither a number nor changes. They must stay behind the
    // numbered ones, because the position of an entry in the first part equals its number.
    return kPageClasses;
}

}  // namespace dn7
