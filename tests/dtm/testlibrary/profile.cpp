// What the test library is made of.

#include "platform/com/marshal.h"
#include "tests/dtm/testlibrary/TestDtm.h"
#include "toolkit/include/DeviceDictionary.h"

// ITestDtm declares no methods itself; the two named here are inherited from IDtmDevice.
MARSHAL_INTERFACE(ITestDtm, &ITestDtm::CheckDevice, &ITestDtm::StartOnlineParamAction);

namespace {

using namespace tables;

// clang-format off
constexpr Choices Modes = {{0, "off"}, {1, "on"}, {2, "automatic"}};

// Commands refer to these rows by id, so an id used in kCommands needs its row here. TEST_REFRESH
// is the exception: it serves as a mere signal and has no row.
constexpr Parameter kParameters[] = {
    {TEST_TAG, "Tag", VT_BSTR, BaseValue, {.value = "PT 1"}},
    {2, "Label", VT_BSTR, Setting | Internal | Transient},
    {TEST_HOLDS, "OnlineHolds", VT_UI4, OwnState},
    {TEST_RANGE, "Range", VT_R4, Setting | Transferred, {.limits = {0, 10}, .start = 5, .items = 2}},
    {TEST_COMMENT, "Comment", VT_BSTR, Setting, {.items = 1}},
    {TEST_READING, "Reading", VT_R4, Readable | Transient},
    {TEST_MODE, "Mode", VT_UI1, Setting, {.choices = Modes}},
    {TEST_ADDRESS, "PollAddress", VT_UI1, BaseValue, {.limits = {0, 255}}},
    {120, "UseLongRequest", VT_BOOL, BaseValue},
    {122, "ManufacturerId", VT_UI1, BaseValue},
    {123, "DeviceTypeId", VT_UI1, BaseValue},
    {124, "Address1", VT_UI1, BaseValue, {.count = 3}},
    {900, "Variant", VT_BSTR, OwnState},
    {TEST_LIVE, "Live", VT_UI1, Readable | Transient},
    {TEST_COMMAND, "command_131", ByteArray, ReadCommand},
    {TEST_REQUEST, "command_131_request_data", VT_BSTR, OwnState},
};
// Command 131 takes its request from TEST_REQUEST and is itself addressed as TEST_COMMAND. A
// subscription to TEST_REFRESH therefore ends as a read of 105 with the data "07", which brings
// TEST_LIVE.
constexpr Command kCommands[] = {
    {130, Read, 0, 0, {.dataBytes = 4}, {{0, 4, {TEST_RANGE}}}},
    {131, Read, TEST_COMMAND, 2, {.request = TEST_REQUEST}, {{1, 1, {TEST_LIVE}}},
     {{"07", {TEST_LIVE}, {.refresh = TEST_REFRESH}}}},
};
// clang-format on
constexpr ResourceString kTexts[] = {{1, "A text of the library"}};

// The text starts right behind the parenthesis because an XML declaration must be the very first
// thing in a document. Three places are open as %s, in the order version, date and icon path, all
// before the second device type.
constexpr std::string_view kInformation = R"(<?xml version="1.0"?>
<FDT xmlns="x-schema:DTMInformationSchema.xml" xmlns:fdt="x-schema:FDTDataTypesSchema.xml">
  <DtmInfo>
    <FDTVersion major="1" minor="2"/>
    <fdt:VersionInformation name="Test DTM" vendor="Test" version="%s" date="%s"/>
    <DtmDeviceTypes>
      <fdt:DtmDeviceType nodeId="ID_0" deviceTypeId="0">
        <fdt:VersionInformation name="First" vendor="Test" version="1.0" date="2020-01-01"/>
        <fdt:SupportedLanguages><fdt:LanguageId languageId="1033"/></fdt:SupportedLanguages>
        <fdt:DeviceIcon path="%s"/>
      </fdt:DtmDeviceType>
      <fdt:DtmDeviceType nodeId="ID_1" deviceTypeId="1">
        <fdt:VersionInformation name="&quot;Second&quot;" vendor="Test" version="1.0" date="2020-01-01"/>
        <fdt:SupportedLanguages><fdt:LanguageId languageId="1033"/></fdt:SupportedLanguages>
        <fdt:DeviceIcon path=" "/>
      </fdt:DtmDeviceType>
    </DtmDeviceTypes>
  </DtmInfo>
</FDT>
)";
// ID_0 is the nodeId of the first device type above, and the protocol is the one in TestProfile,
// there written without braces.
constexpr std::string_view kIdentification =
    "<qo_FdtDevTypeIdentTemplates><qo_FdtDevTypeIdentTemplate devTypeId=\"ID_0\" "
    "busProtocolId=\"{036D1498-387B-11D4-86E1-00E0987270B9}\"><Identity/></qo_FdtDevTypeIdentTemplate>"
    "</qo_FdtDevTypeIdentTemplates>";
constexpr ResourceData kDocuments[] = {
    {RT_HTML, 2010, kInformation}, {RT_HTML, 2011, kInformation}, {RT_HTML, 2012, kIdentification}};

// Both statics are built at the first call, the tables before the description made from them, and
// then live until the program ends. The value 900 has to match the row "Variant" in kParameters.
const DeviceDescription& Description() {
    static const DeviceTables all{
        .parameters = kParameters, .commands = kCommands, .variantParameter = 900, .texts = kTexts};
    static const DeviceDescription description(all);
    return description;
}

}  // namespace

const DtmProfile& TestProfile() {
    // The arrays are static so that they live as long as the profile built from them. The icon
    // name contains an ampersand, which XML does not accept unescaped in an attribute such as the
    // icon path.
    static constexpr const char* kIcons[] = {"first & only.ico"};
    static constexpr ChannelDefinition kChannels[] = {{u"Value", nullptr, nullptr}};
    // The profile gets the address of Description, not its result, so filling it in does not build
    // the description.
    static const DtmProfile profile{
        .product = "TEST DTM",
        .version = "1.0",
        .versionDate = "2020-01-01",
        .deviceIcons = kIcons,
        .registryKey = "Software\\Test DTM",
        .logFile = "TestDtm.txt",
        .translationFile = "TestDtmTranslation.xml",
        .dtmClass = CLSID_TestDtm,
        .threadClass = CLSID_TestThread,
        .connectionClass = CLSID_TestConnection,
        .channelClass = CLSID_TestChannel,
        .controlProgId = "TestDtm.Control.1",
        .deviceInterface = __uuidof(ITestDtm),
        .protocolId = u"036D1498-387B-11D4-86E1-00E0987270B9",
        .channels = kChannels,
        .channelVersion = {u"Value", u"Test", u"2020-01-01", 1, 0},
        .device = &Description,
    };
    return profile;
}

const ParamDictionary& TestDictionary() {
    // Made once, from the same description that the profile points to, so ids and types agree in
    // both.
    static const ParamDictionary dictionary = BuildParameterDictionary(Description(), {});
    return dictionary;
}

// The tables sit in the unnamed namespace and cannot be named elsewhere. These two spans are the
// way to them: their extern declarations in TestDtm.h give the constants external linkage.
constinit const std::span<const ResourceString> kTestTexts = kTexts;
constinit const std::span<const ResourceData> kTestDocuments = kDocuments;
