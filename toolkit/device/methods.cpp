#include "toolkit/include/DeviceMethods.h"

#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/DeviceRules.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/interfaces/UserInterfaces.h"
#include "toolkit/include/qoFDT_Log.h"

using namespace tables;

namespace {

// Parameters
constexpr DWORD kPositionCorrection = 200;
constexpr DWORD kSquawk = 283;
constexpr DWORD kResponseCode = 814;
constexpr DWORD kLoopCurrent = 856;
constexpr DWORD kDeviceVariable = 866;
constexpr DWORD kClearErrorMemory = 892;

constexpr BYTE kCounterDiffers = 9;  // response code

// Styles of questions with OK and Cancel
constexpr LONG kInformation = 65;
constexpr LONG kQuestion = 33;

constexpr UINT kFailedText = 840;

class Methods {
public:
    Methods(const DeviceDescription& device, IqoFdtParameterHandler4* dtm) : m_device(device), m_dtm(dtm) {}

    HRESULT mth_Squawk();
    HRESULT mth_CorrectLage();
    HRESULT mth_CorrectZeroPoint();
    HRESULT mth_fehlerspeicher_loeschen();
    HRESULT mth_geraetezustand_quitieren();
    HRESULT mth_lbl_messbereich_begin();
    HRESULT mth_warmstart();
    HRESULT mth_werkdatenreset();
    HRESULT mth_configuration_flag_reset();
    HRESULT ResetPointer(const PointerReset& row);

private:
    CommandOutcome Read(BYTE command, std::string_view request = {});
    CommandOutcome Write(BYTE command, std::string_view request = {});

    // The parameter that is the content of a write command.
    DWORD ContentOf(BYTE command) const;

    void Set(DWORD id, LONG value) { SetBothValues(m_dtm, value, id); }
    void Show(UINT text) { ShowUserMessage(m_dtm, text); }
    void ReportFailure(UINT text);

    // Runs a method that asks the user before it acts. Others see by a parameter that it runs.
    template <class Method>
    HRESULT Confirming(Method method);
    bool Confirm(UINT text, LONG style);
    // Whether the device answers again after a restart.
    bool WaitForRestart();
    void ForgetReads() { SetParamValueInt(m_dtm, 1, m_device.Tables().signals.forgetReads); }

    const DeviceDescription& m_device;
    const CComPtr<IqoFdtParameterHandler4> m_dtm;
};

// --- Steps ----------------------------------------------------------------------------------------------

CommandOutcome Methods::Read(BYTE command, std::string_view request) {
    const Command* known = m_device.FindCommand(command, Service::Read);
    return known ? ReadDevice(m_dtm, known->trigger, request) : CommandOutcome();
}

CommandOutcome Methods::Write(BYTE command, std::string_view request) {
    const Command* known = m_device.FindCommand(command, Service::Write);
    return known ? WriteDevice(m_dtm, known->trigger, request) : CommandOutcome();
}

DWORD Methods::ContentOf(BYTE command) const {
    const Command* write = m_device.FindCommand(command, Service::Write);
    return write && write->fields.size() ? write->fields.begin()->parameters.begin()->first : NO_PARAMETER;
}

// Tells the user, and acknowledges the status that the failure has left in the device.
void Methods::ReportFailure(UINT text) {
    Show(text);
    Set(kLoopCurrent, 0);
    if (Read(48)) Write(48);
}

template <class Method>
HRESULT Methods::Confirming(Method method) {
    const DWORD running = m_device.Tables().signals.methodRuns;
    SetParamValueInt(m_dtm, 1, running);
    const ScopeExit ended([&] { SetParamValueInt(m_dtm, 0, running); });
    if (!CComQIPtr<IqoFdtActiveXContainer>(m_dtm)) return E_POINTER;
    method();
    return S_OK;
}

bool Methods::Confirm(UINT text, LONG style) {
    constexpr LONG kOk = 1;
    const CComQIPtr<IqoFdtActiveXContainer> container(m_dtm);
    LONG answer = 0;
    // Only S_OK is an answer of the user; otherwise it is the default button.
    return container &&
           container->UserMessage(LoadUserMessage(m_dtm, text), CComBSTR(u""), CComVariant(style), &answer) ==
               S_OK &&
           answer == kOk;
}

bool Methods::WaitForRestart() {
    constexpr UINT kWaitText = 835;
    constexpr LONG kSeconds = 8;
    ShowProgressCountdown(m_dtm, kSeconds, kWaitText);
    return static_cast<bool>(Read(0));
}

// --- Methods --------------------------------------------------------------------------------------------

// The device shows itself until the user has found it.
HRESULT Methods::mth_Squawk() {
    constexpr UINT kLocateText = 814;
    Set(kSquawk, 1);
    bool done = static_cast<bool>(Write(152));
    if (done) {
        WriteLogA("Method mth_Squawk: show user message box");
        const bool shown = SUCCEEDED(ShowUserMessageBox(m_dtm, kLocateText));
        WriteLogA(shown ? "Method mth_Squawk: user message box is closed"
                        : "Method mth_Squawk: error when showing message box");
        Set(kSquawk, 0);
        done = static_cast<bool>(Write(152));
    }
    if (!done) Show(kFailedText);
    return S_OK;
}

// Corrects the error of the mounting position.
HRESULT Methods::mth_CorrectLage() {
    constexpr UINT kDoneText = 818, kNotDoneText = 819;
    constexpr LONG kCorrect = 2;
    constexpr char kPressure[] = "01";
    LONG stored = GetParamValueInt(m_dtm, kPositionCorrection);
    LONG shown = GetOnlineValueInt(m_dtm, kPositionCorrection);
    CommandOutcome corrected;
    {
        // The order is a value of the data set: left there, the next download would give it again.
        const ScopeExit takeBack([&] {
            SetParamValueInt(m_dtm, stored, kPositionCorrection);
            SetOnlineValueInt(m_dtm, shown, kPositionCorrection);
        });
        Set(kPositionCorrection, kCorrect);
        corrected = Write(128, kPressure);
        if (corrected && Read(129, kPressure)) {
            const LONG mode = GetOnlineValueInt(m_dtm, kPositionCorrection);
            if (mode == 0 || mode == 1) stored = shown = mode;
        }
    }
    if (corrected)
        Show(kDoneText);
    else
        ReportFailure(kNotDoneText);
    return S_OK;
}

HRESULT Methods::mth_CorrectZeroPoint() {
    constexpr UINT kDoneText = 817, kNotDoneText = 816;
    Set(kDeviceVariable, 0);
    if (Write(193, "01010700000000"))
        Show(kDoneText);
    else
        ReportFailure(kNotDoneText);
    return S_OK;
}

// Clears the error memory.
HRESULT Methods::mth_fehlerspeicher_loeschen() {
    Set(kClearErrorMemory, 0);
    if (!Write(149) || !Read(148)) Show(kFailedText);
    return S_OK;
}

// Acknowledges the device status: what was read is written back.
HRESULT Methods::mth_geraetezustand_quitieren() {
    if (!Read(48) || !Write(48)) Show(kFailedText);
    return S_OK;
}

// Reads the range again after the page has changed one of its ends.
HRESULT Methods::mth_lbl_messbereich_begin() {
    const bool changed = GetParamValueInt(m_dtm, kResponseCode) == 0;
    if (!changed || !Read(146, "0003") || !Read(146, "0004") || !Read(15)) Show(kFailedText);
    return S_OK;
}

HRESULT Methods::mth_warmstart() {
    constexpr UINT kAskText = 833, kNotDoneText = 834, kDoneText = 836;
    return Confirming([&] {
        if (!Confirm(kAskText, kInformation)) return;
        if (!Write(42) || !WaitForRestart()) return ReportFailure(kNotDoneText);
        Show(kDoneText);
        ForgetReads();
    });
}

// Back to the factory's settings.
HRESULT Methods::mth_werkdatenreset() {
    constexpr UINT kAskText = 837, kAskAgainText = 838, kDoneText = 839;
    return Confirming([&] {
        if (!Confirm(kAskText, kInformation) || !Confirm(kAskAgainText, kInformation)) return;
        Set(ContentOf(183), 0);
        if (!Write(183)) return ReportFailure(kFailedText);
        const ScopeExit forget([&] { ForgetReads(); });  // whatever follows: the device has other values now
        if (!WaitForRestart()) return ReportFailure(kFailedText);
        Show(kDoneText);
    });
}

// The device forgets that its configuration was changed, unless that happened after its counter was read.
HRESULT Methods::mth_configuration_flag_reset() {
    constexpr UINT kDifferentText = 841;
    const auto reset = [&] {
        const CommandOutcome counter = Read(0);
        return counter ? Write(38) : counter;
    };
    return Confirming([&] {
        CommandOutcome outcome = reset();
        if (outcome.kind == CommandOutcome::Refused && outcome.code == kCounterDiffers) {
            if (!Confirm(kDifferentText, kQuestion)) return;
            outcome = reset();
        }
        if (!outcome) ReportFailure(kFailedText);
    });
}

// The minimum and maximum begin anew.
HRESULT Methods::ResetPointer(const PointerReset& row) {
    Set(ContentOf(133), ReadNumber<LONG>(std::string_view(row.selector), 16));
    if (!Write(133)) ReportFailure(row.failureText);
    Read(132, row.selector);
    return S_OK;
}

constexpr struct {
    std::string_view name;
    HRESULT (Methods::*run)();
} kMethods[] = {
    {"mth_Squawk", &Methods::mth_Squawk},
    {"mth_CorrectLage", &Methods::mth_CorrectLage},
    {"mth_CorrectZeroPoint", &Methods::mth_CorrectZeroPoint},
    {"mth_fehlerspeicher_loeschen", &Methods::mth_fehlerspeicher_loeschen},
    {"mth_geraetezustand_quitieren", &Methods::mth_geraetezustand_quitieren},
    {"mth_lbl_messbereich_begin", &Methods::mth_lbl_messbereich_begin},
    {"mth_lbl_messbereich_end", &Methods::mth_lbl_messbereich_begin},
    {"mth_warmstart", &Methods::mth_warmstart},
    {"mth_werkdatenreset", &Methods::mth_werkdatenreset},
    {"mth_configuration_flag_reset", &Methods::mth_configuration_flag_reset},
};

}  // namespace

HRESULT RunDeviceMethod(const DeviceDescription& device, IqoFdtParameterHandler4* dtm,
                        std::string_view name) {
    if (!dtm) return E_POINTER;
    return Guarded([&] {
        Methods methods(device, dtm);
        for (const auto& method : kMethods)
            if (method.name == name) return (methods.*method.run)();
        for (const PointerReset& row : device.Tables().pointerResets)
            if (row.method == name && Applies(row.when, ViewDataSet(device, dtm), false))
                return methods.ResetPointer(row);
        return E_INVALIDARG;
    });
}
