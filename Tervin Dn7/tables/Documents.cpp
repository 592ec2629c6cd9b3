// The functions of the DTM and the documents that tell a frame what it serves.

#include "Tervin Dn7/tables/Tables.h"

namespace dn7 {
namespace {

// clang-format off
constexpr tables::Function kFunctions[] = {
    {2, 10, "OfflineParameter", "OfflineParameter Help", true, true},
    {3, 12, "OnlineParameter", "OnlineParameter Help", false, false},
};

// What the DTM serves, for frames of FDT 1.2. Placeholders: version, date, icon of the Dn7, icon of the Dv7.
constexpr std::string_view kInformation = R"(<?xml version="1.0"?>
<FDT xmlns="x-schema:DTMInformationSchema.xml" xmlns:fdt="x-schema:FDTDataTypesSchema.xml" xmlns:fdtappid="x-schema:FDTApplicationIdSchema.xml">
  <DtmInfo>
    <FDTVersion major="1" minor="2"/>
    <fdt:VersionInformation name="KEMRA DTM Collection" readAccess="1" writeAccess="0" vendor="KEMRA" version="%s" date="%s"/>
    <DtmDeviceTypes>
      <fdt:DtmDeviceType nodeId="ID_0" deviceTypeId="0" classificationId="pressure" readAccess="1" writeAccess="0">
        <fdt:VersionInformation name="TERVIN Dn7" readAccess="1" writeAccess="0" vendor="KEMRA" version="1.0.3" date="2018-12-05"/>
        <fdt:SupportedLanguages>
          <fdt:LanguageId languageId="1033"/>
        </fdt:SupportedLanguages>
        <fdt:BusCategories>
          <fdt:BusCategory busCategory="036D1498-387B-11D4-86E1-00E0987270B9" busCategoryName="HART">
            <fdt:CommunicationTypeEntry communicationType="required"/>
          </fdt:BusCategory>
        </fdt:BusCategories>
        <fdt:DeviceIcon path="%s"/>
      </fdt:DtmDeviceType>
      <fdt:DtmDeviceType nodeId="ID_1" deviceTypeId="1" classificationId="temperature" readAccess="1" writeAccess="0">
        <fdt:VersionInformation name="Dv7" readAccess="1" writeAccess="0" vendor="KEMRA" version="1.0.3" date="2018-12-12"/>
        <fdt:SupportedLanguages>
          <fdt:LanguageId languageId="1033"/>
        </fdt:SupportedLanguages>
        <fdt:BusCategories>
          <fdt:BusCategory busCategory="036D1498-387B-11D4-86E1-00E0987270B9" busCategoryName="HART">
            <fdt:CommunicationTypeEntry communicationType="required"/>
          </fdt:BusCategory>
        </fdt:BusCategories>
        <fdt:DeviceIcon path="%s"/>
      </fdt:DtmDeviceType>
    </DtmDeviceTypes>
  </DtmInfo>
</FDT>
)";

// The same for frames of FDT 1.2.1
constexpr std::string_view kInformation121 = R"(<?xml version="1.0"?>
<FDT xmlns="x-schema:DTMInformationSchema.xml" xmlns:fdt="x-schema:FDTDataTypesSchema.xml" xmlns:fdtappid="x-schema:FDTApplicationIdSchema.xml">
  <DtmInfo>
    <FDTVersion major="1" minor="2" release="1"/>
    <fdt:VersionInformation name="KEMRA DTM Collection" readAccess="1" writeAccess="0" vendor="KEMRA" version="%s" date="%s"/>
    <DtmDeviceTypes>
      <fdt:DtmDeviceType nodeId="ID_0" deviceTypeId="0" classificationId="pressure" dtmDevTypeID="2CCA88BF-9E9D-45CB-AD49-51F544744F91" dtmDevTypeIDVersion="1" readAccess="1" writeAccess="0">
        <fdt:VersionInformation name="TERVIN Dn7" readAccess="1" writeAccess="0" vendor="KEMRA" version="1.0.3" date="2018-12-05"/>
        <fdt:SupportedLanguages>
          <fdt:LanguageId languageId="1033"/>
        </fdt:SupportedLanguages>
        <fdt:BusCategories>
          <fdt:BusCategory busCategory="036D1498-387B-11D4-86E1-00E0987270B9" busCategoryName="HART">
            <fdt:CommunicationTypeEntry communicationType="required"/>
          </fdt:BusCategory>
        </fdt:BusCategories>
        <fdt:DeviceIcon path="%s"/>
        <fdt:DtmDocuments/>
        <fdt:DataSetFormats>
          <fdt:Current dataSetID="5A436B69-9E66-4C2B-80DB-013F77511492"/>
        </fdt:DataSetFormats>
      </fdt:DtmDeviceType>
      <fdt:DtmDeviceType nodeId="ID_1" deviceTypeId="1" classificationId="temperature" dtmDevTypeID="EF911146-9D40-4CE9-AF87-A6926EEDBBED" dtmDevTypeIDVersion="1" readAccess="1" writeAccess="0">
        <fdt:VersionInformation name="Dv7" readAccess="1" writeAccess="0" vendor="KEMRA" version="1.0.3" date="2018-12-05"/>
        <fdt:SupportedLanguages>
          <fdt:LanguageId languageId="1033"/>
        </fdt:SupportedLanguages>
        <fdt:BusCategories>
          <fdt:BusCategory busCategory="036D1498-387B-11D4-86E1-00E0987270B9" busCategoryName="HART">
            <fdt:CommunicationTypeEntry communicationType="required"/>
          </fdt:BusCategory>
        </fdt:BusCategories>
        <fdt:DeviceIcon path="%s"/>
        <fdt:DtmDocuments/>
        <fdt:DataSetFormats>
          <fdt:Current dataSetID="5A436B69-9E66-4C2B-80DB-013F77511492"/>
        </fdt:DataSetFormats>
      </fdt:DtmDeviceType>
    </DtmDeviceTypes>
  </DtmInfo>
</FDT>
)";

// How the device types identify themselves on the bus
constexpr std::string_view kIdentification = R"(<?xml version="1.0"?>
<qo_FdtDevTypeIdentTemplates>
  <qo_FdtDevTypeIdentTemplate devTypeId="ID_0" busProtocolId="{036D1498-387B-11D4-86E1-00E0987270B9}">
    <FDT xmlns="x-schema:FDTHARTDeviceTypeIdentSchema.xml" xmlns:ident="x-schema:DTMIdentSchema.xml" xmlns:fdt="x-schema:FDTDataTypesSchema.xml" xmlns:hartident="x-schema:FDTHARTIdentSchema.xml">
      <DeviceIdentifications fdt:busCategory="036D1498-387B-11D4-86E1-00E0987270B9">
        <DeviceIdentification hartident:idDTMSupportLevel="specificSupport">
          <IdBusProtocol hartident:busProtocol="HART"/>
          <IdBusProtocolVersion hartident:universalCommandRevisionLevel="7"/>
          <IdManufacturer hartident:manufacturerIdentificationCode="127"/>
          <IdTypeID hartident:deviceTypeID="32746"/>
          <IdSoftwareRevision hartident:softwareRevision="0"/>
          <IdHardwareRevision hartident:hardwareRevision="0"/>
          <DeviceCommandRevisionLevel hartident:deviceCommandRevisionLevel="1"/>
          <DeviceFlag hartident:deviceFlag="0"/>
        </DeviceIdentification>
      </DeviceIdentifications>
    </FDT>
  </qo_FdtDevTypeIdentTemplate>
  <qo_FdtDevTypeIdentTemplate devTypeId="ID_1" busProtocolId="{036D1498-387B-11D4-86E1-00E0987270B9}">
    <FDT xmlns="x-schema:FDTHARTDeviceTypeIdentSchema.xml" xmlns:ident="x-schema:DTMIdentSchema.xml" xmlns:fdt="x-schema:FDTDataTypesSchema.xml" xmlns:hartident="x-schema:FDTHARTIdentSchema.xml">
      <DeviceIdentifications fdt:busCategory="036D1498-387B-11D4-86E1-00E0987270B9">
        <DeviceIdentification hartident:idDTMSupportLevel="specificSupport">
          <IdBusProtocol hartident:busProtocol="HART"/>
          <IdBusProtocolVersion hartident:universalCommandRevisionLevel="7"/>
          <IdManufacturer hartident:manufacturerIdentificationCode="127"/>
          <IdTypeID hartident:deviceTypeID="32745"/>
          <IdSoftwareRevision hartident:softwareRevision="0"/>
          <IdHardwareRevision hartident:hardwareRevision="0"/>
          <DeviceCommandRevisionLevel hartident:deviceCommandRevisionLevel="1"/>
          <DeviceFlag hartident:deviceFlag="0"/>
        </DeviceIdentification>
      </DeviceIdentifications>
    </FDT>
  </qo_FdtDevTypeIdentTemplate>
</qo_FdtDevTypeIdentTemplates>
)";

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

constexpr ResourceData kDocuments[] = {
    {RT_HTML, 2010, kInformation},
    {RT_HTML, 2011, kInformation121},
    {RT_HTML, 2012, kIdentification},
};
// clang-format on

}  // namespace

std::span<const tables::Function> Functions() {
    return kFunctions;
}

std::span<const ResourceData> Documents() {
    return kDocuments;
}

std::string_view Documentation() {
    return kDocumentation;
}

}  // namespace dn7
