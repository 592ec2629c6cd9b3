#pragma once

// A DTM of the Dn7 library with a device on the line.

#include "Tervin Dn7/Profile.h"
#include "Tervin Dn7/tables/Dn7Tables.h"
#include "tests/toolkit/fixtures/TransmitterTest.h"

class Dn7Test : public TransmitterTest {
protected:
    static constexpr int kDn7 = 0, kDv7 = 1;  // places in the list of device types

    Dn7Test() : TransmitterTest("TervinDn7DTM.so", CLSID_Tervin_Dn7, dn7::Tables().texts) {}

    void PlugIn(int deviceType) override {
        identity = deviceType == kDn7 ? "FE7FEA0507010108000000010505000700007F007F01"
                                      : "FE7FE90507010108000000010505000700007F007F01";
    }
    // Without a transmitter most commands are answered with their own data and zeros behind them.
    std::optional<std::string> Execute(int command, const std::string& data) override {
        if (transmitter) return TransmitterTest::Execute(command, data);
        constexpr size_t kLongestAnswer = 2 * 40;  // digits
        return command == 0 ? identity : data + std::string(kLongestAnswer - data.size(), '0');
    }

    std::string identity;
};
