// The device types that the DTM serves.

#include "Tervin Dq7 Level/tables/Tables.h"
#include "family/DeviceTypes.h"

namespace level {
namespace {

// clang-format off
constexpr family::DeviceType kDeviceTypes[] = {
    {"level", "TERVIN Dq7 LEVEL", "2.0.5", "2017-08-18", "08A3306D-009E-4111-87B3-C5AAB8C4DBB1", 235},
    {"pressure", "TERVIN Dq7", "2.0.5", "2017-11-07", "0D4F51CC-7200-4257-8AF9-67BE504826EA", 236, nullptr,
     false},
};
// clang-format on

}  // namespace

std::span<const ResourceData> Documents() {
    static const family::DeviceTypeDocuments documents(kDeviceTypes);
    return documents.All();
}

}  // namespace level
