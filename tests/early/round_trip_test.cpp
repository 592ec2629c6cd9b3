/*
 * Hands the parameter description and the simulated transmitter's table to the shared round trip,
 * with five decimals settings named apart.
 */
#include "frame/transmitters/tables/Tables.h"
#include "tests/early/device_fixture.h"
#include "tests/toolkit/fixtures/RoundTrip.h"

using Dq7RoundTrip = RoundTrip<Dq7Test>;

TEST_F(Dq7RoundTrip, OfTheEarlierTransmitter) {
    Play(0, dq7::Description(), transmitters::Dq7(), {},
         {"decimals.temperature", "decimals.height", "decimals.volume", "decimals.weight",
          "decimals.density"});
}
