#pragma once

// The documents that tell a frame which device types a DTM serves, and how these identify themselves on the
// bus, made of one row a device type.

#include <string>

#include "platform/platform.h"

namespace family {

struct DeviceType {
    const char* classification;
    const char* name;
    const char* version;
    const char* date;
    const char* id;  // GUID without braces
    int hartType;
    // What frames of FDT 1.2 are told otherwise: another date, no number
    const char* earlierDate = nullptr;
    bool earlierNumber = true;
};

// Lives as long as the library. The documents have places to fill: the version and date of the DTM, and the
// icon of each device type.
class DeviceTypeDocuments {
public:
    explicit DeviceTypeDocuments(std::span<const DeviceType> types,
                                 const char* collection = "KEMRA DTM Collection",
                                 const char* vendor = "KEMRA");
    DeviceTypeDocuments(const DeviceTypeDocuments&) = delete;

    std::span<const ResourceData> All() const { return m_resources; }

private:
    std::string m_texts[3];
    ResourceData m_resources[3];
};

}  // namespace family
