#pragma once

// Commands to the device, and what became of them. Methods, pages and transfers all ask this way:
//
//     if (!WriteDevice(dtm, FixLoopCurrent)) return ShowUserMessage(dtm, kFailedText);
//
// Each call waits for the answer, and everything may happen meanwhile.

#include <string_view>

#include "toolkit/include/DeviceChange.h"

// Accepted, refused with a code, or unanswered. What was not sent, or was answered with nothing usable,
// counts as unanswered.
struct CommandOutcome {
    enum Kind : BYTE { Unanswered, Refused, Accepted };
    static constexpr BYTE kNoUsableAnswer = 6;
    static constexpr BYTE kDoneWithWarning = 112;

    Kind kind = Unanswered;
    BYTE code = kNoUsableAnswer;  // HART's response code; 0, or a warning, when accepted

    explicit operator bool() const { return kind == Accepted; }

    // The outcome as the result of an interface method, and back.
    HRESULT Result() const;
    static CommandOutcome Of(HRESULT result);
};

// Reads the parameter from the device, or writes it there as it is shown. One that stands for a whole command
// exchanges that command, with this request data (hexadecimal text, such as "0A"); without any, with those
// that its request parameter holds. A single value has request data of its own.
CommandOutcome ReadDevice(IUnknown* dtm, DWORD parameter, std::string_view request = {});
CommandOutcome WriteDevice(IUnknown* dtm, DWORD parameter, std::string_view request = {});
// Writes the changes by the one command that carries them all. Whatever else it carries stays as the device
// has it: that is read right before.
CommandOutcome WriteChanges(IUnknown* dtm, std::span<const DeviceChange> changes, std::string_view request);
// The whole command that the parameter stands for, with these values. What else it carries goes out as it is
// shown.
CommandOutcome WriteCommand(IUnknown* dtm, DWORD command, std::span<const DeviceChange> values);

// Implemented by the DTM object, called by the functions above and the DTM thread. Request data and exchange
// travel in one call, so that no other request comes between them.
struct IDtmCommands : IDispatch {
    enum Way : LONG {
        ReadAndWait,
        WriteAndWait,
        StartReading,  // the answer reaches the parameters later
        Fetch,         // the answer only reaches `value`, and no parameter; of a whole command all its bytes
    };
    // request: null for none. value: what to write, also packed changes, VT_EMPTY for what is shown; may be
    // null.
    virtual HRESULT ExchangeWithDevice(ULONG parameter, LONG way, BSTR request, VARIANT* value) = 0;
    // Waits until the DTM is online with the right device; S_FALSE when that cannot be had.
    virtual HRESULT ConnectDevice() = 0;
};
DECLARE_UUID(IDtmCommands, "5E0B4C43-6D0A-4D4F-9B1E-3A7C52E6F0D8");
