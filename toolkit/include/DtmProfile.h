#pragma once

// What is constant in one library: its names, ids, files and tables. The toolkit knows no device; all that
// makes a library this library stands in the one record of this type that it defines.

#include <span>
#include <string>

#include "platform/platform.h"

class DeviceDescription;
struct DtmProfile;

// A process value that every instance offers the frame from the start.
struct ChannelDefinition {
    const char16_t* name;
    const char16_t* document;     // its first description
    const char16_t* information;  // a ChannelInformation element
};

// What the channels' documents say of their type.
struct ChannelVersion {
    const char16_t* name;
    const char16_t* vendor;
    const char16_t* date;
    int major;
    int minor;
};

// A text below the key "Files" of the product's settings; empty when there is none.
std::string ReadFileSetting(const DtmProfile& profile, const char* name);
// Whether the key is there at all: the installation makes it.
bool HasFileSettings(const DtmProfile& profile);
// Where documents find a picture of the product; a blank when the settings name no folder.
std::u16string GetPicturePath(const DtmProfile& profile, const char* file);

struct DtmProfile {
    // Stands before the log's lines in the debugger output, for example "TERVIN DN7 DTM".
    const char* product;
    // The log's lines when an object is created and when it ends.
    std::span<const char* const> startBanner;
    std::span<const char* const> stopBanner;

    // What the information document says of the DTM itself, and the picture of each device type in it: file
    // names in the folder that the registry names.
    const char* version;
    const char* versionDate;
    std::span<const char* const> deviceIcons;

    // Registry key below HKEY_LOCAL_MACHINE with the product's settings.
    const char* registryKey;
    const char* logFile;
    const char* translationFile;

    CLSID dtmClass;
    CLSID threadClass;
    CLSID connectionClass;
    CLSID channelClass;

    // The control that shows the library's pages, and its IOnlineParameterizeControl, which has an id of its
    // own in each library.
    const char* controlProgId;
    IID controlInterface;

    // The DTM object's IDtmDevice, which has an id of its own in each library.
    IID deviceInterface;

    // Protocol that the device speaks, as a GUID text without braces.
    const char16_t* protocolId;

    std::span<const ChannelDefinition> channels;
    ChannelVersion channelVersion;

    // The devices that the library serves, as tables.
    const DeviceDescription& (*device)();
};
