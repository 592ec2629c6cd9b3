// The device types that the DTM serves.

#include "Tervin Dn7/tables/Tables.h"
#include "family/DeviceTypes.h"

namespace dn7 {
namespace {

// clang-format off
constexpr family::DeviceType kDeviceTypes[] = {
    {"pressure", "TERVIN Dn7", "1.0.3", "2018-12-05", "2CCA88BF-9E9D-45CB-AD49-51F544744F91", 32746},
    {"temperature", "Dv7", "1.0.3", "2018-12-05", "EF911146-9D40-4CE9-AF87-A6926EEDBBED", 32745,
     "2018-12-12"},
};
// clang-format on

}  // namespace

std::span<const ResourceData> Documents() {
    static const family::DeviceTypeDocuments documents(kDeviceTypes);
    return documents.All();
}

}  // namespace dn7
