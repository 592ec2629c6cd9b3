// The device type that the DTM serves.

#include "Tervin Dq7 DTM/tables/Tables.h"
#include "family/DeviceTypes.h"

namespace dq7 {
namespace {

// clang-format off
constexpr family::DeviceType kDeviceTypes[] = {
    {"pressure", "Tervin Dq7", "1.0.9", "2014-01-10", "08A3306D-009E-4111-87B3-C5AAB8C4DBB1", 236, nullptr,
     false},
};
// clang-format on

}  // namespace

std::span<const ResourceData> Documents() {
    static const family::DeviceTypeDocuments documents(kDeviceTypes, "Tervin Dq7 DTM", "Kemra");
    return documents.All();
}

}  // namespace dq7
