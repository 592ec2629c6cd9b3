#pragma once

// The DTM of the test library: two device types with a handful of parameters. Frames find it through the
// class registry; tests that want to see inside derive from it.

#include "toolkit/include/TableDevice.h"

inline constexpr CLSID CLSID_TestDtm = MakeGuid("7A1C0B8E-53D4-4C77-9A60-1B7D5E2F9C01");
inline constexpr CLSID CLSID_TestThread = MakeGuid("7A1C0B8E-53D4-4C77-9A60-1B7D5E2F9C02");
inline constexpr CLSID CLSID_TestConnection = MakeGuid("7A1C0B8E-53D4-4C77-9A60-1B7D5E2F9C03");
inline constexpr CLSID CLSID_TestChannel = MakeGuid("7A1C0B8E-53D4-4C77-9A60-1B7D5E2F9C04");

struct ITestDtm : IDtmDevice {};
DECLARE_UUID(ITestDtm, "7A1C0B8E-53D4-4C77-9A60-1B7D5E2F9C05");

// Its parameters, beside those that every DTM has
enum TestParameter : DWORD {
    TEST_TAG = 1,
    TEST_HOLDS = 10,     // who needs the device online
    TEST_RANGE = 100,    // 0 to 10, stored
    TEST_COMMENT = 101,  // stored
    TEST_ADDRESS = 121,  // observers may not change it
    TEST_READING = 102,  // not stored
    TEST_MODE = 103,     // off, on, automatic
    TEST_LIVE = 104,     // read with command 131 and the data "07"
    TEST_COMMAND = 105,  // stands for command 131
    TEST_REQUEST = 106,  // its data
    TEST_REFRESH = 107,  // what pages subscribe to for TEST_LIVE; no parameter
};

const DtmProfile& TestProfile();
const ParamDictionary& TestDictionary();
extern const std::span<const ResourceString> kTestTexts;
extern const std::span<const ResourceData> kTestDocuments;

class TestDtm : public TableDevice, public CComCoClass<TestDtm, &CLSID_TestDtm> {
public:
    TestDtm() : TableDevice(TestProfile()) {}

protected:
    const ParamDictionary& Dictionary(LONG) override { return TestDictionary(); }
};
