#pragma once

// Any of the devices in a frame with habits of its own: each test runs for every device type.
//
//     TEST_P(Habits, ...) { Connect(); ... }
//
// The switches stand in ScriptedFrame.h and ScriptedChannel.h.

#include "tests/toolkit/fixtures/TransmitterTest.h"

struct DeviceType {
    const char* transmitter;
    const char* library;
    const char16_t* progId;
    int place;            // in the library's list of device types
    const char* control;  // the class of its user interface
};
inline void PrintTo(const DeviceType& type, std::ostream* out) {
    *out << type.transmitter;
}
inline constexpr DeviceType kDeviceTypes[] = {
    {"Dn7", "TervinDn7DTM.so", u"TervinDn7DTM.Tervin_Dn7", 0, "C2691FCE-8D39-4942-9616-A750435F265E"},
    {"Dv7", "TervinDn7DTM.so", u"TervinDn7DTM.Tervin_Dn7", 1, "C2691FCE-8D39-4942-9616-A750435F265E"},
    {"Dq7-Level", "TervinDq7LvlDTM.so", u"TervinDq7LvlDTM.Tervin_Dq7_Level", 0,
     "86FDD637-06AB-432F-A285-1FAD99731EC9"},
    {"Dq7-Pressure", "TervinDq7LvlDTM.so", u"TervinDq7LvlDTM.Tervin_Dq7_Level", 1,
     "86FDD637-06AB-432F-A285-1FAD99731EC9"},
    {"Dq7", "TervinDq7DTM.so", u"TervinDq7DTM.Tervin_Dq7", 0, "F370DE2B-0C0A-4DB6-8DFE-F9E3629B4331"},
};

class EveryDevice : public TransmitterTest, public testing::WithParamInterface<DeviceType> {
protected:
    EveryDevice() : TransmitterTest(GetParam().library, CLSID{}, {}) {
        CLSIDFromProgID(GetParam().progId, &m_clsid);
        dtm = DtmInstance(m_clsid, frame, u"P1");
    }
    ~EveryDevice() override { twin.dtm.Release(); }

    void PlugIn(int) override { PlugInTransmitter(GetParam().transmitter); }
    void Configure() { LibraryTest::Configure(GetParam().place); }
    void Connect() { LibraryTest::Connect(GetParam().place); }

    // 0: it has no table of points.
    DWORD TransferFunction() const {
        const std::string_view type = GetParam().transmitter;
        return type == "Dv7" ? 0 : type == "Dq7-Pressure" ? 10433 : 862;
    }

    // A second DTM of the device, in a frame of its own that tells it what the first one changes.
    void AddTwin() {
        twin = DtmInstance(m_clsid, twinFrame = ScriptedFrame::Create(), u"P1");
        EXPECT_TRUE(twin.Create() && twin.Load(dtm.Save()) && twin.Environment() && twin.Config());
        frame->twin = twin.As<IFdtEvents>();
    }
    void TearDown() override {
        frame->twin.Release();
        EXPECT_TRUE(!twin.dtm || twin.PrepareToRelease());
        TransmitterTest::TearDown();
    }

    static size_t Count(const CComPtr<ScriptedFrame>& of, std::string_view start) {
        return std::ranges::count_if(of->Notices(),
                                     [&](const auto& line) { return line.starts_with(start); });
    }

    DtmInstance twin;
    CComPtr<ScriptedFrame> twinFrame;

private:
    CLSID m_clsid{};
};

// For each suite once.
#define FOR_EVERY_DEVICE(Suite)                                                                      \
    INSTANTIATE_TEST_SUITE_P(Devices, Suite, testing::ValuesIn(kDeviceTypes), [](const auto& type) { \
        std::string name = type.param.transmitter;                                                   \
        std::erase(name, '-');                                                                       \
        return name;                                                                                 \
    })
