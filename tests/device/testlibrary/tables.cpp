/*
 * Describes a flow meter in constant tables and hands them out as one description and one profile.
 * The tables refer to each other by number: an upload request names a command, the command names
 * the parameters its bytes fill, and conditions and side effects name parameters in turn. A number
 * changed in one table has to be changed wherever another one uses it.
 */
#include "tests/device/testlibrary/MeterDtm.h"

namespace {

using namespace tables;

constexpr When OfMeter{FirstVariant};
// Besides the variant this asks for METER_HAS_SENSOR to be 1, a byte that command 200 reads, so
// the condition depends on the setup having been read.
constexpr When WithSensor{FirstVariant, {{METER_HAS_SENSOR, {1}}}};

// clang-format off
constexpr Parameter kParameters[] = {
    // What every DTM has
    {1, "Tag", VT_BSTR, BaseValue, {.value = "FT 1"}},
    {2, "Label", VT_BSTR, Setting | Internal | Transient},
    {10, "OnlineHolds", VT_UI4, OwnState},
    {11, "UploadRuns", VT_UI1, OwnState},
    {12, "DownloadRuns", VT_UI1, OwnState},
    {13, "Connection", VT_BSTR, OwnState},
    {120, "UseLongRequest", VT_BOOL, BaseValue},
    {121, "PollAddress", VT_UI1, BaseValue, {.limits = {0, 255}}},
    {122, "Address1", VT_UI1, BaseValue, {.count = 5}},
    {128, "DeviceStatus", VT_UI2, BaseValue | Transient},
    {749, "device_status", VT_UI1, Readable},
    {814, "response_code", VT_UI1, Readable | Internal},
    {821, "device_id", VT_UI4, Readable},

    {METER_MAKER, "Maker", VT_UI2, Readable},
    {METER_TYPE, "Type", VT_UI2, Readable},
    {METER_HAS_SENSOR, "HasSensor", VT_UI1, Readable},
    {METER_FACTOR, "Factor", VT_R4, Setting | Internal, {.start = 1.5}},
    {METER_SENT_FACTOR, "SentFactor", VT_R4, Writable | Transient},
    {METER_DAMPING, "Damping", VT_UI1, Setting, {.limits = {0, 60}, .start = 5}},
    {METER_TOTAL, "Total", VT_UI4, Readable},
    {METER_FLOW, "Flow", VT_UI1, Readable | Transient},
    {METER_TEMPERATURE, "Temperature", VT_UI1, Readable | Transient},

    {METER_IDENTITY, "Identity", ByteArray, ReadCommand},
    {METER_READ_SETUP, "ReadSetup", ByteArray, ReadCommand},
    {METER_WRITE_SETUP, "WriteSetup", ByteArray, tables::WriteCommand},
    {METER_READ_VALUE, "ReadValue", ByteArray, ReadCommand},
    {METER_VALUE_REQUEST, "ValueRequest", VT_BSTR, OwnState},
    {METER_READ_TOTAL, "ReadTotal", ByteArray, ReadCommand},
    {METER_RESET_TOTAL, "ResetTotal", ByteArray, tables::WriteCommand},
};
// A field gives its offset, its size in bytes and its parameter: of the 22 bytes of command 0 the
// type takes 1 and 2, device_id 9 to 11 and the maker 17 and 18. Command 202 has two meanings for
// its byte 1: the text in METER_VALUE_REQUEST chooses, "01" for the flow and "02" for the
// temperature.
constexpr Command kCommands[] = {
    {0, Read, METER_IDENTITY, 22, {}, {{1, 2, {METER_TYPE}}, {9, 3, {821}}, {17, 2, {METER_MAKER}}}},
    {200, Read, METER_READ_SETUP, 2, {}, {{0, 1, {METER_HAS_SENSOR}}, {1, 1, {METER_DAMPING}}}},
    {201, Write, METER_WRITE_SETUP, 0, {.length = 1}, {{0, 1, {METER_DAMPING}}}},
    {202, Read, METER_READ_VALUE, 2, {.request = METER_VALUE_REQUEST}, {{1, 1, {METER_FLOW, METER_TEMPERATURE}}},
     {{"01", {METER_FLOW}, {.refresh = METER_LIVE}}, {"02", {METER_TEMPERATURE}}}},
    {203, Read, METER_READ_TOTAL, 4, {}, {{0, 4, {METER_TOTAL}}}},
    {204, Write, METER_RESET_TOTAL, 0, {.length = 4}, {{0, 4, {METER_SENT_FACTOR}}}},
};
// Command 204 sends METER_SENT_FACTOR, so the setting METER_FACTOR, which starts at 1.5, is copied
// there before the write.
constexpr SideEffect kSideEffects[] = {
    {METER_RESET_TOTAL, ACTION_BEFORE_WRITE, Effect::Copy, METER_SENT_FACTOR, METER_FACTOR}};

// The setup comes before the total. Download has no counterpart to 203, because the total is
// readable but not a setting.
constexpr Request kUpload[] = {{200, nullptr, OfMeter}, {203}};
constexpr Request kDownload[] = {{201, nullptr, OfMeter}};
// Who subscribes to METER_LIVE gets the flow through request "01"; request "02" goes out under
// WithSensor, so a meter without the sensor is not asked for a temperature.
constexpr Refresh kRefreshes[] = {{METER_LIVE, {{202, "01", OfMeter}, {202, "02", WithSensor}}}};

// Command 204 resets, then 203 reads the total again so that METER_TOTAL does not keep its old
// count. The 2 and 3 are ids in kTexts.
constexpr Method kMethods[] = {{"reset", {}, {{204}}, {{203}}, 2, 3}};

constexpr ResourceString kTexts[] = {
    {1, "This is no flow meter."}, {2, "The total begins anew."}, {3, "The total goes on."}};

// The two %s take the version and the date, in this order.
constexpr std::string_view kInformation = R"(<?xml version="1.0"?>
<FDT xmlns="x-schema:DTMInformationSchema.xml" xmlns:fdt="x-schema:FDTDataTypesSchema.xml">
  <DtmInfo>
    <FDTVersion major="1" minor="2"/>
    <fdt:VersionInformation name="Meter DTM" vendor="Test" version="%s" date="%s"/>
    <DtmDeviceTypes>
      <fdt:DtmDeviceType nodeId="ID_0" deviceTypeId="0">
        <fdt:VersionInformation name="Meter" vendor="Test" version="1.0" date="2020-01-01"/>
        <fdt:SupportedLanguages><fdt:LanguageId languageId="1033"/></fdt:SupportedLanguages>
      </fdt:DtmDeviceType>
    </DtmDeviceTypes>
  </DtmInfo>
</FDT>
)";
constexpr ResourceData kDocuments[] = {{RT_HTML, 2010, kInformation}, {RT_HTML, 2011, kInformation}};

// The identity is compared with what command 0 reads: maker 42 and type 7 make it this meter. Text
// 1 of kTexts is for a device that answers otherwise.
constexpr Variant kVariants[] = {
    {.text = "Meter", .identity = {{METER_MAKER, {42}}, {METER_TYPE, {7}}}, .wrongDeviceText = 1}};
// clang-format on

}  // namespace

const DeviceDescription& MeterDescription() {
    static const DeviceTables all{
        .parameters = kParameters,
        .sideEffects = kSideEffects,
        .commands = kCommands,
        .upload = kUpload,
        .download = kDownload,
        .refreshes = kRefreshes,
        .variants = kVariants,
        .methods = kMethods,
        .texts = kTexts,
        .documents = kDocuments,
        .transfersReadIdentity = true,
    };
    // The library's static resources call this function during start-up. Function statics are
    // built on the first call, so it does not matter which source file is initialised first.
    static const DeviceDescription description(all);
    return description;
}

const DtmProfile& MeterProfile() {
    // The description is given as a function, so making the profile does not build the tables.
    static const DtmProfile profile{
        .product = "METER DTM",
        .version = "1.0",
        .versionDate = "2020-01-01",
        .registryKey = "Software\\Meter DTM",
        .logFile = "MeterDtm.txt",
        .translationFile = "None.xml",
        .dtmClass = CLSID_MeterDtm,
        .threadClass = CLSID_MeterThread,
        .connectionClass = CLSID_MeterConnection,
        .channelClass = CLSID_MeterChannel,
        .controlProgId = "MeterDtm.Control.1",
        .deviceInterface = __uuidof(IMeterDtm),
        .protocolId = u"036D1498-387B-11D4-86E1-00E0987270B9",
        .channelVersion = {u"Value", u"Test", u"2020-01-01", 1, 0},
        .device = &MeterDescription,
    };
    return profile;
}
