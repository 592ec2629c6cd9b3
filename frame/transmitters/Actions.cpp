/*
 * Carries out what commands of a simulated transmitter do beyond storing fields. Each action gets
 * a Call, checks the request bytes, and changes the device through its memory cells or its
 * process; cell names are mostly put together from the call's subject and a suffix. The answer is
 * a response code, and checks come before the first write, so a refused request changes nothing.
 * Actions index the request without checking its length, except for the loop current alone, and so
 * rely on the row of the device table for it.
 */
#include "frame/transmitters/Actions.h"

#include <algorithm>
#include <limits>

#include "frame/transmitters/Encoding.h"
#include "frame/transmitters/Units.h"

namespace transmitters {
namespace {

constexpr BYTE kConfigurationChanged = 0x40;

// The quantity behind its unit at `offset`, in the subject's unit; false when the unit is none of its kind.
bool QuantityAt(const Call& call, size_t offset, double* value) {
    // The unit code is the byte at `offset` and the number the four bytes behind it. `value` is
    // left alone when the unit does not fit.
    const BYTE present = call.memory.UnitOf(call.subject);
    const BYTE unit = call.request[offset];
    if (!SameKind(unit, present)) return false;
    *value = RealFromBytes(call.request.subspan(offset + 1));
    // Another unit of the same kind goes through the base unit; an equal one skips both steps, so
    // the number is kept exactly.
    if (unit != present) *value = FromBase(present, ToBase(unit, *value));
    return true;
}

// 0 ends it, as does what is no number.
BYTE FixCurrentAt(const Call& call, float current) {
    // "Not a number" is the stored sign for a loop that is not fixed. Comparisons with it are
    // false, so it passes both limits below, while 2.9 is too small and 24.1 too large; 3 and 24
    // themselves are taken.
    if (!current) current = std::numeric_limits<float>::quiet_NaN();
    if (current < 3) return kTooSmall;
    if (current > 24) return kTooLarge;
    call.memory.SetNumber("loop.fixed", current);
    return kSuccess;
}

// The sensor shows `value`, once its position is corrected.
void Adjust(const Call& call, double value) {
    // The offset is taken off the measured value when correction is on, so it is added here first:
    // to show 10 with an offset of 0.5 the sensor has to settle at 10.5.
    if (call.memory.Has(call.subject + ".correction") && call.memory.Number(call.subject + ".correction"))
        value += call.memory.Number(call.subject + ".offset");
    call.process.Settle(call.subject, value);
}

BYTE TrimCurrent(const Call& call, float point) {
    const float measured = RealFromBytes(call.request.subspan(2));
    // A loop that is not fixed holds "not a number", which differs from every point and is refused
    // here, too.
    if (call.memory.Number("loop.fixed") != point) return kWrongCurrentMode;
    // Written with "not" so that a measured "not a number" is refused as well. For the point 4
    // both ends are shut out: 3 is too small, 4.9 is taken, 5 is too large.
    if (!(measured > point - 1)) return kTooSmall;
    return measured < point + 1 ? kSuccess : kTooLarge;
}

}  // namespace

BYTE ResetConfigurationFlag(Call& call) {
    // Refusing a different counter keeps the flag up when the configuration has changed since the
    // counter was read.
    if (WholeFromBytes(call.request.first(2)) != call.memory.Number("status.changes")) return kCounterDiffers;
    const auto status = static_cast<BYTE>(call.memory.Number("status.device"));
    call.memory.SetNumber("status.device", status & ~kConfigurationChanged);
    return kSuccess;
}

BYTE AcknowledgeStatus(Call& call) {
    const std::vector<BYTE> status = call.memory.Read("status.additional");
    // Compares as many bytes as the cell has; the request must be at least that long.
    if (!std::equal(status.begin(), status.end(), call.request.begin())) return kStatusDiffers;
    call.memory.Write("status.acknowledged", status);
    return kSuccess;
}

BYTE ClearErrorMemory(Call& call) {
    call.memory.SetNumber("errors.time", 0);
    call.memory.Write("errors.status", std::vector<BYTE>(call.memory.Read("errors.status").size()));
    return kSuccess;
}

BYTE Restart(Call& call) {
    call.process.EndSimulations();
    call.restart = true;
    return kSuccess;
}

BYTE RestoreFactorySettings(Call& call) {
    call.memory.Restore(false);
    return Restart(call);
}

BYTE CheckPointCount(Call& call) {
    // The count is the second byte. With a "table.size" of 32, 0 and 2 to 32 pass; 1 is refused,
    // since one point makes no table.
    return call.request[1] == 1 || call.request[1] > call.memory.Number("table.size") ? kInvalidSelection
                                                                                      : kSuccess;
}

BYTE StoreTankPoint(Call& call) {
    const struct {
        std::string cell;
        // Where the unit stands; its number takes the next four bytes. Height thus has bytes 2 to
        // 6 and volume 7 to 11.
        size_t offset;
    } values[] = {{"height." + call.subject, 2}, {"volume." + call.subject, 7}};
    // Both units are checked before either cell is written, so that a refused request cannot leave
    // half a point.
    for (const auto& [cell, offset] : values) {
        if (!SameKind(call.request[offset], call.memory.UnitOf(cell))) return kInvalidSelection;
    }
    for (const auto& [cell, offset] : values)
        call.memory.Write(cell, call.request.subspan(offset + 1, 4), call.request[offset]);
    return kSuccess;
}

BYTE ResetPointers(Call& call) {
    const double value = call.memory.Number(call.subject + ".value");
    call.memory.SetNumber(call.subject + ".min", value);
    call.memory.SetNumber(call.subject + ".max", value);
    return kSuccess;
}

BYTE CorrectPosition(Call& call) {
    const BYTE mode = call.request[1];
    const std::string offset = call.subject + ".offset", correction = call.subject + ".correction";
    if (mode > 3) return kInvalidSelection;
    if (mode == 2) {
        // The correction goes off before measuring, or the old offset would already be taken off
        // the value that becomes the new one.
        call.memory.SetNumber(correction, 0);
        call.process.Measure();
        const double value = call.memory.Number(call.subject + ".value");
        call.memory.SetNumber(offset, value);
        call.process.Settle(call.subject, value);
    }
    if (mode == 3) call.memory.SetNumber(offset, 0);
    // Modes 0 and 3 both switch the correction off, but 0 keeps the offset, so that mode 1 can use
    // it again later.
    call.memory.SetNumber(correction, mode == 1 || mode == 2);
    return kSuccess;
}

BYTE TrimSensor(Call& call) {
    const BYTE point = call.request[1];
    double value = 0;
    if ((point != 1 && point != 2) || !QuantityAt(call, 2, &value)) return kInvalidSelection;
    // The trim point is stored in the subject's own unit, whatever unit the request named.
    call.memory.SetNumber(call.subject + (point == 1 ? ".lowerTrim" : ".upperTrim"), value);
    Adjust(call, value);
    return kSuccess;
}

BYTE TeachLowerRange(Call& call) {
    call.memory.SetNumber(call.subject + ".lowerRange", call.memory.Number(call.subject + ".value"));
    return kSuccess;
}

BYTE TeachUpperRange(Call& call) {
    call.memory.SetNumber(call.subject + ".upperRange", call.memory.Number(call.subject + ".value"));
    return kSuccess;
}

BYTE SetToZero(Call& call) {
    Adjust(call, 0);
    return kSuccess;
}

BYTE SimulateValue(Call& call) {
    const BYTE on = call.request[1];
    double value = 0;
    // The unit is checked even when the simulation is switched off, so such a request needs a
    // fitting one, too.
    if (on > 1 || !QuantityAt(call, 2, &value)) return kInvalidSelection;
    call.memory.SetNumber(call.subject + ".simulated", on);
    // Byte 7 lies behind the unit at 2 and the number at 3 to 6. Switching off makes the status
    // good but leaves the last simulated value in place here.
    call.memory.SetNumber(call.subject + ".status", on ? call.request[7] : kGoodValue);
    if (on) call.memory.SetNumber(call.subject + ".value", value);
    return kSuccess;
}

BYTE FixCurrent(Call& call) {
    return FixCurrentAt(call, RealFromBytes(call.request.subspan(2)));
}

BYTE FixLoopCurrent(Call& call) {
    // A short request is turned into 0 before any number is read from it, and FixCurrentAt takes 0
    // as letting the loop go.
    return FixCurrentAt(call, call.request.size() < 4 ? 0 : RealFromBytes(call.request));
}

BYTE TrimCurrentAt4(Call& call) {
    return TrimCurrent(call, 4);
}

BYTE TrimCurrentAt20(Call& call) {
    return TrimCurrent(call, 20);
}

}  // namespace transmitters
