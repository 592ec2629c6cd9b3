// Whether the rows of the pages fit together and their controls stand well.

#include <gmock/gmock.h>

#include "Tervin Dq7 Level/Profile.h"
#include "Tervin Dq7 Level/tables/LevelTables.h"
#include "tests/dialog_checks.h"
#include "tests/toolkit/fixtures/TranslationChecks.h"

using testing::IsEmpty;

TEST(LevelPages, AreSound) {
    // The check returns a list of faults instead of a flag, so a failure prints what is wrong.
    EXPECT_THAT(FaultsOf(level::Profile(), level::PageClasses()), IsEmpty());
    EXPECT_THAT(FindMisplacedControls(level::Profile(), level::PageClasses()), IsEmpty());
}

TEST(LevelPages, AreTranslated) {
    CoInitialize(nullptr);
    {
        // The inner block ends the life of the file before CoUninitialize, so nothing it holds
        // outlives COM.
        const TranslationFile file(LIBRARY_FOLDER "/TervinDq7_Level_Translation.xml");
        EXPECT_THAT(FindUntranslatedChoices(file, level::Description()), IsEmpty());
    }
    CoUninitialize();
}
