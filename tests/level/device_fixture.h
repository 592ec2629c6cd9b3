#pragma once

// A DTM of the Level library with a simulated transmitter on the line.

#include "Tervin Dq7 Level/Profile.h"
#include "Tervin Dq7 Level/tables/LevelTables.h"
#include "tests/toolkit/fixtures/TransmitterTest.h"

class LevelTest : public TransmitterTest {
protected:
    static constexpr int kLevel = 0, kPressure = 1;  // places in the list of device types

    LevelTest() : TransmitterTest("TervinDq7LvlDTM.so", CLSID_Tervin_Dq7_Level, level::Tables().texts) {}

    void PlugIn(int deviceType) override {
        PlugInTransmitter(deviceType == kLevel ? "Dq7-Level" : "Dq7-Pressure");
    }
};
