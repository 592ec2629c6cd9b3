#pragma once

// What commands do beyond storing values. Each action answers the response code; rows of a DeviceTable name
// them. When they run, the request has the length of its row and a known selector.

#include "frame/transmitters/Process.h"

namespace transmitters {

// Response codes
constexpr BYTE kSuccess = 0, kInvalidSelection = 2, kTooLarge = 3, kTooSmall = 4, kTooFewBytes = 5,
               kWrongCurrentMode = 9, kCounterDiffers = 9, kStatusDiffers = 14, kNotImplemented = 64;

struct Call {
    Memory& memory;
    Process& process;
    const std::string& subject;
    std::span<const BYTE> request;
    bool restart = false;  // set by actions after which the device starts again
};

// Request: change counter. Ends "configuration changed" when it is the device's own.
BYTE ResetConfigurationFlag(Call& call);
// Request: the additional status as it was read.
BYTE AcknowledgeStatus(Call& call);
BYTE ClearErrorMemory(Call& call);
BYTE Restart(Call& call);
BYTE RestoreFactorySettings(Call& call);

// Request: channel, number of points: none, or two and more.
BYTE CheckPointCount(Call& call);
// Request: number of the point in two bytes, then height and volume, each behind its unit.
BYTE StoreTankPoint(Call& call);
// Minimum and maximum become the present value.
BYTE ResetPointers(Call& call);
// Request: selector, mode. 0 off, 1 on, 2 take the present value as the error of the position, 3 forget it.
BYTE CorrectPosition(Call& call);
// Request: selector, point (1 lower, 2 upper), unit, the value that the device should show.
BYTE TrimSensor(Call& call);
// The present value becomes an end of the range.
BYTE TeachLowerRange(Call& call);
BYTE TeachUpperRange(Call& call);
// The present value becomes 0.
BYTE SetToZero(Call& call);
// Request: selector, 1 or 0, unit, value, status.
BYTE SimulateValue(Call& call);

// Request: channel, unit, current; "not a number" lets the loop follow the measured value again.
BYTE FixCurrent(Call& call);
// The same for a request of the current alone; 0 or less than four bytes let the loop go, too.
BYTE FixLoopCurrent(Call& call);
// Request: channel, unit, measured current. Only with a fixed current of 4 or 20 mA.
BYTE TrimCurrentAt4(Call& call);
BYTE TrimCurrentAt20(Call& call);

}  // namespace transmitters
