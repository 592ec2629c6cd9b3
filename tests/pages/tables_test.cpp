// Whether the rows of the pages fit together, and what a library can make of them.

#include <gmock/gmock.h>

#include "Tervin Dn7/Profile.h"
#include "Tervin Dn7/tables/Dn7Tables.h"
#include "toolkit/include/LibraryPages.h"
#include "toolkit/include/PageControls.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Feeds page tables to PageModel and FaultsOf and compares the parameter ids, control ids and
// fault texts that come out. The small base page below is overlaid with a PageChanges of the
// test's own where a library's part is checked, so the expected numbers come from both.
constexpr char kId[] = "18D8326D-8E1B-41F7-83BF-87A81B2BC9B1";

// The first number decides the order from top to bottom; 2 and 4 are the controls that kParams
// refers to.
constexpr pages::ControlRow kRows[] = {pages::ValueRow(10, 1, "a", 2), pages::ValueRow(30, 3, "b", 4)};
constexpr pages::ParamRow kParams[] = {{100, 2}, {200, 4}};
constexpr pages::PageDef kPage{.word = "page",
                               .script = 5,
                               .titleId = 1,
                               .title = "",
                               .width = 300,
                               .height = 100,
                               .dialog = kRows,
                               .params = kParams};

}  // namespace

TEST(PageTables, OfTheDn7AreSound) {
    EXPECT_THAT(FaultsOf(dn7::Profile(), dn7::PageClasses()), IsEmpty());
}

TEST(PageTables, TakeTheRowsOfALibrary) {
    static constexpr pages::ControlRow rows[] = {pages::ValueRow(50, 5, "c", 6), pages::FamilyRows};
    static constexpr pages::ParamRow params[] = {{300, 6}, {200, 4}};
    static constexpr pages::PageChanges changes{.dialog = rows, .params = params};
    // The library's params replace those of the page, so 100 is gone. In the dialog FamilyRows
    // stands for kRows, and position wins over list order: 10 gives 1 and 2, 30 gives 3 and 4, 50
    // gives 5 and 6.
    const PageModel model(dn7::Profile(), {&kPage, kId, kId, "page", 0, &changes});
    std::vector<DWORD> ids;
    for (const pages::ParamRow& row : model.params) ids.push_back(row.id);
    std::vector<int> controls;
    for (const DialogItem& item : model.items) controls.push_back(item.id);
    EXPECT_THAT(ids, ElementsAre(300, 200));
    EXPECT_THAT(controls, ElementsAre(1, 2, 3, 4, 5, 6)) << "from top to bottom";
    EXPECT_EQ(model.progId, "TervinDn7DTM.page");
}

TEST(PageTables, TellWhatDoesNotFit) {
    // Without FamilyRows the row at 30 drops out, while the params stay those of kPage: {200, 4}
    // is left without its control.
    static constexpr pages::ControlRow rows[] = {pages::ValueRow(10, 1, "a", 2)};
    static constexpr pages::PageChanges changes{.dialog = rows, .cyclic = {7}};
    const pages::PageEntry entries[] = {{&kPage, kId, kId, "page", 0, &changes}};
    EXPECT_THAT(FaultsOf(dn7::Profile(), entries),
                ElementsAre("TervinDn7DTM.page: the dialog lacks 4 of a parameter",
                            "TervinDn7DTM.page: reads 7 in a cycle, but has no row for it"));
}
