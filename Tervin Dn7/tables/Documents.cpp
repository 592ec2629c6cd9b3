// The functions of the DTM and its device types.

#include "Tervin Dn7/tables/Tables.h"
#include "family/DeviceTypes.h"

namespace dn7 {
namespace {

// clang-format off
constexpr tables::Function kFunctions[] = {
    {2, 10, "OfflineParameter", "OfflineParameter Help", true, true},
    {3, 12, "OnlineParameter", "OnlineParameter Help", false, false},
};

constexpr family::DeviceType kDeviceTypes[] = {
    {"pressure", "TERVIN Dn7", "1.0.3", "2018-12-05", "2CCA88BF-9E9D-45CB-AD49-51F544744F91", 32746},
    {"temperature", "Dv7", "1.0.3", "2018-12-05", "EF911146-9D40-4CE9-AF87-A6926EEDBBED", 32745, "2018-12-12"},
};

// How the printed documentation begins: with the names of the family's first device, in all its DTMs.
constexpr std::string_view kDocumentation =
    "<?xml version=\"1.0\"?> <FDT \txmlns=\"x-schema:DTMDocumentationSchema.xml\" "
    "\txmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\" "
    "\txmlns:dtmi=\"x-schema:DTMInformationSchema.xml\" \ttitle=\"Documentation\" "
    "\tfdt:classificationId=\"pressure\" fdt:manufacturerId=\"127\" \tfdt:deviceTypeId=\"236\" "
    "\tdtmi:deviceTypeInformation=\"Special Information concerning the type\" "
    "\tfdt:descriptor=\"Documentation of Tervin Dq7\" fdt:date=\"%s\"> "
    "\t<fdt:VersionInformation name=\"Tervin Dq7\" vendor=\"KEMRA\" version=\"%s\" date=\"%s\" descriptor=\"%s\"/> "
    "\t<DocumentVariables fdt:name=\"%s\"> \t\t\t<GraphicReference title=\"Tervin Dq7\" path=\"%s\"/> ";
// clang-format on

}  // namespace

std::span<const tables::Function> Functions() {
    return kFunctions;
}

std::span<const ResourceData> Documents() {
    static const family::DeviceTypeDocuments documents(kDeviceTypes);
    return documents.All();
}

std::string_view Documentation() {
    return kDocumentation;
}

}  // namespace dn7
