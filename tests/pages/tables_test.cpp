// Whether the rows of the pages fit together, and what a library can make of them.

#include <gmock/gmock.h>

#include "Tervin Dn7/Profile.h"
#include "Tervin Dn7/tables/Dn7Tables.h"
#include "toolkit/include/LibraryPages.h"
#include "toolkit/include/PageControls.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr char kId[] = "18D8326D-8E1B-41F7-83BF-87A81B2BC9B1";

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

std::vector<std::string> FaultsWith(std::span<const pages::Change> changes) {
    const pages::PageEntry entries[] = {{&kPage, kId, kId, "page", 0, changes}};
    return FaultsOf(dn7::Profile(), entries);
}

}  // namespace

TEST(PageTables, OfTheDn7AreSound) {
    EXPECT_THAT(FaultsOf(dn7::Profile(), dn7::PageClasses()), IsEmpty());
}

TEST(PageTables, TakeTheChangesOfALibrary) {
    const pages::Change changes[] = {
        {.what = pages::Change::DropParam, .target = 100},
        {.what = pages::Change::DropRow, .target = 2},
        {.what = pages::Change::AddParamAfter, .target = 200, .param = {300, 6}},
        {.what = pages::Change::AddRowAfter, .target = 4, .row = pages::ValueRow(50, 5, "c", 6)},
        {.what = pages::Change::ReplaceParam, .param = {200, 4, "%.1f"}},
    };
    const pages::PageEntry entry{&kPage, kId, kId, "page", 0, changes, 310};
    const PageModel model(dn7::Profile(), entry);
    std::vector<DWORD> ids;
    for (const pages::ParamRow& row : model.params) ids.push_back(row.id);
    std::vector<int> controls;
    for (const DialogItem& item : model.items) controls.push_back(item.id);
    EXPECT_THAT(ids, ElementsAre(200, 300));
    EXPECT_STREQ(model.params[0].format, "%.1f");
    EXPECT_THAT(controls, ElementsAre(3, 4, 5, 6));
    EXPECT_EQ(model.dialog.width, 310);
    EXPECT_EQ(model.progId, "TervinDn7DTM.page");
    EXPECT_THAT(FaultsWith(changes), IsEmpty());
}

TEST(PageTables, TellWhatDoesNotFit) {
    const pages::Change lost[] = {{.what = pages::Change::DropParam, .target = 7},
                                  {.what = pages::Change::DropRow, .target = 4}};
    EXPECT_THAT(FaultsWith(lost), ElementsAre("TervinDn7DTM.page: change 1 does not find its target",
                                              "TervinDn7DTM.page: the dialog lacks 4 of a parameter"));
}
