/*
 * Plays the shared round trip for both device types against their simulated transmitters, with the
 * same two settings made on the device beforehand and the display unit of atcTemperature named
 * separately.
 */
#include "frame/transmitters/tables/Tables.h"
#include "tests/level/device_fixture.h"
#include "tests/toolkit/fixtures/RoundTrip.h"

using LevelRoundTrip = RoundTrip<LevelTest>;

TEST_F(LevelRoundTrip, OfTheLevelTransmitter) {
    Play(kLevel, level::Description(), transmitters::Dq7Level(),
         {"set device.atcCompensation 1", "set device.sensorType 3"}, {"atcTemperature.displayUnit"});
}

TEST_F(LevelRoundTrip, OfThePressureTransmitter) {
    Play(kPressure, level::Description(), transmitters::Dq7Pressure(),
         {"set device.atcCompensation 1", "set device.sensorType 3"}, {"atcTemperature.displayUnit"});
}
