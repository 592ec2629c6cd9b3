#pragma once

// The earlier DTM of the Dq7 with a simulated transmitter on the line.

#include "Tervin Dq7 DTM/Profile.h"
#include "Tervin Dq7 DTM/tables/Dq7Tables.h"
#include "tests/toolkit/fixtures/TransmitterTest.h"

class Dq7Test : public TransmitterTest {
protected:
    Dq7Test() : TransmitterTest("TervinDq7DTM.so", CLSID_Tervin_Dq7, dq7::Tables().texts) {}

    void PlugIn(int) override { PlugInTransmitter("Dq7"); }
};
