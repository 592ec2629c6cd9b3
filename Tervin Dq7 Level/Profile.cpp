/*
 * Puts together the one profile by which the shared toolkit classes act as this library. It joins
 * the texts and file names given here with the class ids of Profile.h, the channels of the family
 * and the device description of the level tables. The thread, the window, the device class and the
 * registration all get it through Profile(), so a change here reaches each of them.
 */
#include "Tervin Dq7 Level/Profile.h"

#include "Tervin Dq7 Level/interfaces.h"
#include "Tervin Dq7 Level/tables/LevelTables.h"
#include "family/Tables.h"

namespace level {
namespace {

// clang-format off
constexpr const char* kStartBanner[] = {
    "***************************************",
    "**                                   **",
    "**  TERVIN Dq7 Level DTM is started\t\t **",
    "**                                   **",
    "***************************************",
    "",
};
constexpr const char* kStopBanner[] = {
    "",
    "***************************************",
    "**                                   **",
    "**  TERVIN Dq7 Level DTM is stopped  **",
    "**                                   **",
    "***************************************",
    "",
};
// clang-format on

constexpr const char* kDeviceIcons[] = {"device.ico", "device.ico"};

}  // namespace

// The profile is built on the first call, not at load time. That lets static objects in other
// sources, such as the page classes in Tervin_Dq7_Level.cpp, ask for it whatever order the sources
// are initialised in.
const DtmProfile& Profile() {
    // The channels are fetched while the profile is built, but Description is stored as a function
    // and runs when someone calls it. The controlProgId is the name under which
    // OnlineParameterize.cpp registers the window, with the version suffix .1, so the two must
    // change together.
    static const DtmProfile profile{
        .product = "TERVIN DQ7 LEVEL DTM",
        .startBanner = kStartBanner,
        .stopBanner = kStopBanner,
        .version = "2.0.3",
        .versionDate = "2019-10-25",
        .deviceIcons = kDeviceIcons,

        .registryKey = "Software\\KEMRA\\TervinDq7LevelDTM",
        .logFile = "TervinDq7_Level_DTM_Log.txt",
        .translationFile = "TervinDq7_Level_Translation.xml",

        .dtmClass = CLSID_Tervin_Dq7_Level,
        .threadClass = CLSID_DtmThread,
        .connectionClass = CLSID_MyConnection,
        .channelClass = CLSID_HartProcessChannel,
        .controlProgId = "TervinDq7LvlDTM.OnlineParameterize.1",
        .controlInterface = __uuidof(IOnlineParameterize),
        .deviceInterface = __uuidof(ITervin_Dq7_Level),
        .protocolId = u"036D1498-387B-11D4-86E1-00E0987270B9",

        .channels = family::Channels(),
        .channelVersion = {u"ProcessChannel", u"KEMRA", u"2013-02-19", 1, 0},
        .device = &Description,
    };
    return profile;
}

}  // namespace level
