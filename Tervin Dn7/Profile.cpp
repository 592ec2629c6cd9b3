/*
 * Collects in one object what the toolkit needs to know about this library: texts, file names,
 * class and interface ids, channels and the device description. The object is built when Profile()
 * is first called and is then shared by the DTM, its thread, its pages and the registration. The
 * banners and icon names are constants of this file, so they outlive each user of the profile.
 */
#include "Tervin Dn7/Profile.h"

#include "Tervin Dn7/interfaces.h"
#include "Tervin Dn7/tables/Dn7Tables.h"
#include "family/Tables.h"

namespace dn7 {
namespace {

// clang-format off
constexpr const char* kStartBanner[] = {
    "***************************************",
    "**                                   **",
    "**  TERVIN Dn7 DTM is started\t\t **",
    "**                                   **",
    "***************************************",
    "",
};
constexpr const char* kStopBanner[] = {
    "",
    "***************************************",
    "**                                   **",
    "**  TERVIN Dn7 DTM is stopped  **",
    "**                                   **",
    "***************************************",
    "",
};
// clang-format on

constexpr const char* kDeviceIcons[] = {"device.ico", "Dv7_Icon.ico"};

}  // namespace

// Returns the same object on each call. Callers may keep the reference for as long as the library
// is loaded.
const DtmProfile& Profile() {
    // A static local is initialised once, even if several threads arrive together. The designated
    // initialisers must follow the order in which DtmProfile declares its members, or the code
    // won't compile. controlProgId is the progId that OnlineParameterize.cpp registers plus the
    // version suffix .1, so the two texts must change together. controlInterface is the id with
    // which CurrentTrim asks the page site for the control.
    static const DtmProfile profile{
        .product = "TERVIN DN7 DTM",
        .startBanner = kStartBanner,
        .stopBanner = kStopBanner,
        .version = "1.0.1",
        .versionDate = "2019-05-24",
        .deviceIcons = kDeviceIcons,

        .registryKey = "Software\\KEMRA\\Tervin Dn7/Dv7 DTM",
        .logFile = "Tervin_Dn7_Dv7_DTM_Log.txt",
        .translationFile = "Tervin_Dn7_Dv7_Translation.xml",

        .dtmClass = CLSID_Tervin_Dn7,
        .threadClass = CLSID_DtmThread,
        .connectionClass = CLSID_MyConnection,
        .channelClass = CLSID_HartProcessChannel,
        .controlProgId = "TervinDn7DTM.OnlineParameterize.1",
        .controlInterface = __uuidof(IOnlineParameterize),
        .deviceInterface = __uuidof(ITervin_Dn7),
        .protocolId = u"036D1498-387B-11D4-86E1-00E0987270B9",

        .channels = family::Channels(),
        .channelVersion = {u"ProcessChannel", u"KEMRA", u"2013-02-19", 1, 0},
        .device = &Description,
    };
    return profile;
}

}  // namespace dn7
