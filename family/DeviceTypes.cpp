/*
 * Builds three XML documents as strings from one table of device types: the type list for FDT 1.2,
 * the same list for FDT 1.2.1, and the templates by which the types are identified on the HART
 * bus. The constructor makes them all at once and pairs each with a resource number. A type's
 * position in the table is its number in the documents, so reordering the rows renumbers the
 * types.
 */
#include "family/DeviceTypes.h"

namespace family {
namespace {

// A macro, because the raw strings below join it to their neighbours as adjacent literals, which a
// constant could not do. It has no braces; Identification adds them where busProtocolId needs
// them.
#define HART_PROTOCOL "036D1498-387B-11D4-86E1-00E0987270B9"

// Puts a blank in front, so that calls can be chained directly after an element name. The value
// goes in unescaped and must already be valid inside a quoted XML attribute.
std::string Attribute(const char* name, const std::string& value) {
    return std::string(" ") + name + "=\"" + value + '"';
}

std::string VersionInformation(const char* name, const char* vendor, const char* version, const char* date) {
    return "<fdt:VersionInformation" + Attribute("name", name) + " readAccess=\"1\" writeAccess=\"0\"" +
           Attribute("vendor", vendor) + Attribute("version", version) + Attribute("date", date) + "/>\n";
}

// Index 3 gives nodeId "ID_3" and deviceTypeId "3".
std::string Number(size_t index) {
    return Attribute("nodeId", "ID_" + std::to_string(index)) +
           Attribute("deviceTypeId", std::to_string(index));
}

// clang-format off
std::string Information(std::span<const DeviceType> types, const char* collection, const char* vendor, bool fdt121) {
    // The text keeps its %s places in a fixed order: version, date, then one icon path for each
    // type. With two types that makes four.
    std::string text = R"(<?xml version="1.0"?>
<FDT xmlns="x-schema:DTMInformationSchema.xml" xmlns:fdt="x-schema:FDTDataTypesSchema.xml" xmlns:fdtappid="x-schema:FDTApplicationIdSchema.xml">
  <DtmInfo>
    <FDTVersion major="1" minor="2")" + std::string(fdt121 ? " release=\"1\"" : "") + R"(/>
    )" + VersionInformation(collection, vendor, "%s", "%s") + R"(    <DtmDeviceTypes>
)";
    for (const DeviceType& type : types) {
        const char* date = !fdt121 && type.earlierDate ? type.earlierDate : type.date;
        text += "      <fdt:DtmDeviceType";
        // The index comes from the address of the row, so the loop variable must stay a reference.
        // A row left without a number in the 1.2 document still counts for those after it.
        if (fdt121 || type.earlierNumber) text += Number(static_cast<size_t>(&type - types.data()));
        text += Attribute("classificationId", type.classification);
        if (fdt121) text += Attribute("dtmDevTypeID", type.id) + " dtmDevTypeIDVersion=\"1\"";
        text += " readAccess=\"1\" writeAccess=\"0\">\n        " +
                VersionInformation(type.name, vendor, type.version, date) +
                R"(        <fdt:SupportedLanguages>
          <fdt:LanguageId languageId="1033"/>
        </fdt:SupportedLanguages>
        <fdt:BusCategories>
          <fdt:BusCategory busCategory=")" HART_PROTOCOL R"(" busCategoryName="HART">
            <fdt:CommunicationTypeEntry communicationType="required"/>
          </fdt:BusCategory>
        </fdt:BusCategories>
        <fdt:DeviceIcon path="%s"/>
)";
        if (fdt121) text += R"(        <fdt:DtmDocuments/>
        <fdt:DataSetFormats>
          <fdt:Current dataSetID="5A436B69-9E66-4C2B-80DB-013F77511492"/>
        </fdt:DataSetFormats>
)";
        text += "      </fdt:DtmDeviceType>\n";
    }
    return text + R"(    </DtmDeviceTypes>
  </DtmInfo>
</FDT>
)";
}

// Uses the same "ID_" and index as Number, so each template matches its entry in the type list.
// Only this id and the HART device type differ between templates.
std::string Identification(std::span<const DeviceType> types) {
    std::string text = "<?xml version=\"1.0\"?>\n<qo_FdtDevTypeIdentTemplates>\n";
    for (size_t i = 0; i < types.size(); ++i) {
        text += "  <qo_FdtDevTypeIdentTemplate" + Attribute("devTypeId", "ID_" + std::to_string(i)) +
                R"( busProtocolId="{)" HART_PROTOCOL R"(}">
    <FDT xmlns="x-schema:FDTHARTDeviceTypeIdentSchema.xml" xmlns:ident="x-schema:DTMIdentSchema.xml" xmlns:fdt="x-schema:FDTDataTypesSchema.xml" xmlns:hartident="x-schema:FDTHARTIdentSchema.xml">
      <DeviceIdentifications fdt:busCategory=")" HART_PROTOCOL R"(">
        <DeviceIdentification hartident:idDTMSupportLevel="specificSupport">
          <IdBusProtocol hartident:busProtocol="HART"/>
          <IdBusProtocolVersion hartident:universalCommandRevisionLevel="7"/>
          <IdManufacturer hartident:manufacturerIdentificationCode="127"/>
          <IdTypeID)" + Attribute("hartident:deviceTypeID", std::to_string(types[i].hartType)) + R"(/>
          <IdSoftwareRevision hartident:softwareRevision="0"/>
          <IdHardwareRevision hartident:hardwareRevision="0"/>
          <DeviceCommandRevisionLevel hartident:deviceCommandRevisionLevel="1"/>
          <DeviceFlag hartident:deviceFlag="0"/>
        </DeviceIdentification>
      </DeviceIdentifications>
    </FDT>
  </qo_FdtDevTypeIdentTemplate>
)";
    }
    return text + "</qo_FdtDevTypeIdentTemplates>\n";
}
// clang-format on

}  // namespace

// The texts must stay declared before the resources, because members are initialised in that order
// and the resources are made from the finished strings. The rows and names are needed only during
// construction.
DeviceTypeDocuments::DeviceTypeDocuments(std::span<const DeviceType> types, const char* collection,
                                         const char* vendor)
    : m_texts{Information(types, collection, vendor, false), Information(types, collection, vendor, true),
              Identification(types)},
      m_resources{{RT_HTML, 2010, m_texts[0]}, {RT_HTML, 2011, m_texts[1]}, {RT_HTML, 2012, m_texts[2]}} {}

}  // namespace family
