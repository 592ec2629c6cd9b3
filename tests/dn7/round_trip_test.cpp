/*
 * Runs the shared RoundTrip fixture against a played transmitter for both device types, which use
 * the same description but differ in PlugIn's choice of transmitter and in the last list given to
 * Play.
 */
#include "frame/transmitters/tables/Tables.h"
#include "tests/dn7/device_fixture.h"
#include "tests/toolkit/fixtures/RoundTrip.h"

namespace {

class PlayedDn7 : public Dn7Test {
protected:
    void PlugIn(int deviceType) override { PlugInTransmitter(deviceType == kDn7 ? "Dn7" : "Dv7"); }
};
using Dn7RoundTrip = RoundTrip<PlayedDn7>;

}  // namespace

TEST_F(Dn7RoundTrip, OfThePressureTransmitter) {
    Play(kDn7, dn7::Description(), transmitters::Dn7(), {}, {});
}

TEST_F(Dn7RoundTrip, OfTheTemperatureTransmitter) {
    Play(kDv7, dn7::Description(), transmitters::Dv7(), {}, {"decimals.pressure", "decimals.temperature"});
}
