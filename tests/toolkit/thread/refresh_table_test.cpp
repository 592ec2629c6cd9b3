#include "toolkit/thread/RefreshTable.h"

#include <gmock/gmock.h>

using testing::ElementsAre;
using testing::IsEmpty;

TEST(RefreshTable, ReadsEachValueAtItsInterval) {
    RefreshTable table;
    table.Add(2, 300);
    table.Add(1, 200);
    EXPECT_THAT(table.Tick(199), IsEmpty());
    EXPECT_THAT(table.Tick(1), ElementsAre(1));
    EXPECT_THAT(table.Tick(100), ElementsAre(2));
    EXPECT_THAT(table.Tick(1000), ElementsAre(1, 2));
}

TEST(RefreshTable, ShortestIntervalCounts) {
    RefreshTable table;
    table.Add(1, 1000);
    table.Add(1, 500);
    EXPECT_TRUE(table.Change(1, 2000));
    EXPECT_THAT(table.Tick(500), ElementsAre(1));
    EXPECT_TRUE(table.Change(1, 100));
    EXPECT_THAT(table.Tick(100), ElementsAre(1));
    EXPECT_FALSE(table.Change(2, 100));
}

TEST(RefreshTable, ValueStaysWhileSomebodyWantsIt) {
    RefreshTable table;
    table.Add(1, 100);
    table.Add(1, 100);
    EXPECT_TRUE(table.Remove(1));
    EXPECT_TRUE(table.Contains(1));
    EXPECT_TRUE(table.Remove(1));
    EXPECT_FALSE(table.Contains(1));
    EXPECT_FALSE(table.Remove(1));
    table.Answered(1);
    table.Requested(1, true);
    EXPECT_THAT(table.Tick(1000), IsEmpty());
}

TEST(RefreshTable, WaitsForTheAnswerButNotForGood) {
    RefreshTable table;
    table.Add(1, 100);
    table.Tick(100);
    table.Requested(1, true);
    EXPECT_THAT(table.Tick(300), IsEmpty());
    table.Answered(1);
    EXPECT_THAT(table.Tick(1), ElementsAre(1));  // long due

    table.Requested(1, true);
    EXPECT_THAT(table.Tick(4999), IsEmpty());
    EXPECT_THAT(table.Tick(1), ElementsAre(1));  // the answer was lost

    table.Requested(1, false);  // its answer is reported to nobody
    EXPECT_THAT(table.Tick(60000), IsEmpty());
}
