#pragma once

// What somebody has set going in the device: a simulated value, a fixed current, the signal that locates it.
//
// The DTM object remembers it, with the commands that end it, from before it is begun until the device has
// accepted its end. It ends it when the page is left, before it disconnects, and when it is connected again;
// with something to end it goes online as soon as it gets the line. After a lost line it connects once more
// when its end is asked for, and before it gives the line back.

#include <functional>
#include <string>
#include <vector>

#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/DeviceTables.h"
#include "toolkit/include/interfaces/Parameters.h"

struct RunningInDevice {
    struct End {
        BYTE command;
        std::string data;  // hexadecimal text
        bool operator==(const End&) const = default;
    };
    static std::vector<End> EndOf(std::initializer_list<tables::Request> rows);

    std::u16string text;   // for the user, while it runs; the first paragraph alone tells what it is
    std::vector<End> end;  // sent one after the other; the last one decides
};

using BeginCommand = std::function<CommandOutcome()>;

// Runs until EndWhatRuns, or until the page is left. The user is told nothing.
CommandOutcome BeginInDevice(IUnknown* dtm, const RunningInDevice& running, const BeginCommand& begin);

// Runs until the user has closed its text. False when it could not be begun or ended; the user has been told.
bool RunWhileShown(IqoFdtParameterHandler4* dtm, const RunningInDevice& running, const BeginCommand& begin);

// False when something may still run; the user has been told.
bool EndWhatRuns(IqoFdtParameterHandler4* dtm);

// For the user; empty when nothing runs.
std::u16string TextOfWhatRuns(IUnknown* dtm);

// Implemented by the DTM object, called by the functions above and by methods, on the frame's thread only.
struct IDtmRunning : IDispatch {
    virtual CommandOutcome Begin(const RunningInDevice& running, const BeginCommand& begin) = 0;
    // Tries to end everything, a few times. S_FALSE when something may still run; the text tells it, and is
    // null when it was told before on this connection.
    virtual HRESULT EndAll(BSTR* text) = 0;
    virtual HRESULT Describe(BSTR* text) = 0;  // null: nothing runs
    virtual HRESULT OnDeviceRestarted() = 0;   // which has ended everything
};
DECLARE_UUID(IDtmRunning, "0E7C2F4B-8A55-4C1D-9D36-71B1F0A94C62");
