/*
 * Builds the one constant record that tells the shared toolkit code what is particular to this
 * DTM: names, version, registry key, files, class ids and channels. Profile() makes it at the
 * first call and hands out a reference to the same object from then on.
 */
#include "Tervin Dq7 DTM/Profile.h"

#include "Tervin Dq7 DTM/interfaces.h"
#include "Tervin Dq7 DTM/tables/Dq7Tables.h"
#include "family/Tables.h"

namespace dq7 {
namespace {

// clang-format off
constexpr const char* kStartBanner[] = {
    "*********************************",
    "**                             **",
    "**  Tervin Dq7 DTM is started  **",
    "**                             **",
    "*********************************",
    "",
};
constexpr const char* kStopBanner[] = {
    "",
    "*********************************",
    "**                             **",
    "**  Tervin Dq7 DTM is stopped  **",
    "**                             **",
    "*********************************",
    "",
};
// clang-format on

constexpr const char* kDeviceIcons[] = {"device.ico"};

}  // namespace

const DtmProfile& Profile() {
    // A local static is made once, even when threads meet here, and on demand, so globals of other
    // source files may call Profile() in their constructors. The fields must be named in the order
    // in which DtmProfile declares them. The device field takes the address of Description and not
    // its result, so the device tables are not built by this entry.
    static const DtmProfile profile{
        .product = "Tervin Dq7 DTM",
        .startBanner = kStartBanner,
        .stopBanner = kStopBanner,
        .version = "1.0.2",
        .versionDate = "2014-09-23",
        .deviceIcons = kDeviceIcons,

        .registryKey = "Software\\Kemra\\TervinDq7DTM",
        .logFile = "TervinDq7_DTM_Log.txt",
        .translationFile = "TervinDq7_Translation.xml",

        .dtmClass = CLSID_Tervin_Dq7,
        .threadClass = CLSID_DtmThread,
        .connectionClass = CLSID_MyConnection,
        .channelClass = CLSID_HartProcessChannel,
        .controlProgId = "TervinDq7DTM.OnlineParameterize.1",
        .controlInterface = __uuidof(IOnlineParameterize),
        .deviceInterface = __uuidof(ITervin_Dq7),
        .protocolId = u"036D1498-387B-11D4-86E1-00E0987270B9",

        .channels = family::Channels(),
        .channelVersion = {u"ProcessChannel", u"KEMRA", u"2013-02-19", 1, 0},
        .device = &Description,
    };
    return profile;
}

}  // namespace dq7
