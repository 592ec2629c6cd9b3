// The functions of the DTMs, and what their printed documentation begins with.

#include "family/Tables.h"

namespace family {
namespace {

// clang-format off
constexpr tables::Function kFunctions[] = {
    {2, 10, "OfflineParameter", "OfflineParameter Help", true, true},
    {3, 12, "OnlineParameter", "OnlineParameter Help", false, false},
};

// How the printed documentation begins. Frames know it by what it says of the family's first device.
constexpr std::string_view kDocumentation =
    "<?xml version=\"1.0\"?> <FDT \txmlns=\"x-schema:DTMDocumentationSchema.xml\" "
    "\txmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\" "
    "\txmlns:dtmi=\"x-schema:DTMInformationSchema.xml\" \ttitle=\"Documentation\" "
    "\tfdt:classificationId=\"pressure\" fdt:manufacturerId=\"127\" \tfdt:deviceTypeId=\"236\" "
    "\tdtmi:deviceTypeInformation=\"Special Information concerning the type\" "
    "\tfdt:descriptor=\"Documentation of %s\" fdt:date=\"%s\"> "
    "\t<fdt:VersionInformation name=\"%s\" vendor=\"KEMRA\" version=\"%s\" date=\"%s\" descriptor=\"%s\"/> "
    "\t<DocumentVariables fdt:name=\"%s\"> \t\t\t<GraphicReference title=\"Tervin Dq7\" path=\"%s\"/> ";
// clang-format on

}  // namespace

std::span<const tables::Function> Functions() {
    return kFunctions;
}

std::string_view Documentation() {
    return kDocumentation;
}

}  // namespace family
