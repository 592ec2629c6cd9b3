#include "toolkit/device/DeviceMethods.h"

#include <algorithm>

#include "platform/window/dialog.h"
#include "toolkit/device/DeviceRequests.h"
#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/RunningInDevice.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/TextIds.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/UserInterfaces.h"

using namespace tables;

namespace {

constexpr BYTE kConfigurationChanged = 9;  // response code

constexpr LONG kShortWait = 2;  // seconds

class MethodRun {
public:
    MethodRun(const DeviceDescription& device, IqoFdtParameterHandler4* dtm, const Method& row)
        : m_device(device), m_dtm(dtm), m_row(row) {}

    // E_POINTER when the user has to be asked and cannot be.
    HRESULT Run();
    bool HasChangedSettings() const { return m_hasChangedSettings; }

private:
    void RunConfirmed();
    CommandOutcome Exchange(const Request& request, Service service);
    bool ReadAll(std::initializer_list<Request> requests);
    CommandOutcome SendCommand();
    void RunWhileShown();
    void Fail();
    bool Confirm(UINT text, UINT picture);
    bool WaitForRestart();
    void Show(UINT text) { ShowUserMessage(m_dtm, text); }

    const DeviceDescription& m_device;
    const CComPtr<IqoFdtParameterHandler4> m_dtm;
    const Method& m_row;
    bool m_hasChangedSettings = false;
};

// --- Commands -------------------------------------------------------------------------------------------

CommandOutcome MethodRun::Exchange(const Request& request, Service service) {
    const Command* command = m_device.FindCommand(request.command, service);
    if (!command) return {};
    const std::string_view data = request.data ? request.data : "";
    return service == Read ? ReadDevice(m_dtm, command->trigger, data)
                           : WriteDevice(m_dtm, command->trigger, data);
}

bool MethodRun::ReadAll(std::initializer_list<Request> requests) {
    return std::all_of(requests.begin(), requests.end(),
                       [&](const Request& request) { return bool{Exchange(request, Read)}; });
}

CommandOutcome MethodRun::SendCommand() {
    for (const Request& request : m_row.details.first) {
        const CommandOutcome outcome = Exchange(request, Read);
        if (!outcome) return outcome;
    }
    for (const Method::Preset& preset : m_row.presets) {
        if (preset.isOrder)  // the data set never has it, whoever saves it
            SetOnlineValueInt(m_dtm, preset.value, preset.parameter);
        else
            SetBothValues(m_dtm, preset.value, preset.parameter);
    }
    return Exchange(*m_row.command.begin(), Write);
}

void MethodRun::RunWhileShown() {
    const CComBSTR text = LoadUserMessage(m_dtm, m_row.details.shownMeanwhile);
    ::RunWhileShown(m_dtm, {std::u16string(text.View()), RunningInDevice::EndOf(m_row.details.end)},
                    [&] { return SendCommand(); });
}

// --- The user -------------------------------------------------------------------------------------------

bool MethodRun::Confirm(UINT text, UINT picture) {
    const CComQIPtr<IqoFdtActiveXContainer> container(m_dtm);
    LONG answer = 0;
    // Only S_OK is an answer of the user; otherwise it is the default button.
    return container &&
           container->UserMessage(LoadUserMessage(m_dtm, text), CComBSTR(u""),
                                  CComVariant(MB_OKCANCEL | picture), &answer) == S_OK &&
           answer == IDOK;
}

void MethodRun::Fail() {
    constexpr BYTE kAdditionalStatus = 48;
    Show(m_row.failedText);
    if (!m_row.details.acknowledges) return;
    SetBothValues(m_dtm, LONG{0}, common::LoopCurrent);
    if (Exchange({kAdditionalStatus}, Read)) Exchange({kAdditionalStatus}, Write);
}

// Whether the device answers again.
bool MethodRun::WaitForRestart() {
    constexpr UINT kWaitText = 835;
    constexpr LONG kSeconds = 8;
    constexpr BYTE kIdentity = 0;
    ShowProgressCountdown(m_dtm, kSeconds, kWaitText);
    return bool{Exchange({kIdentity}, Read)};
}

// --- The method -----------------------------------------------------------------------------------------

// While one runs that asks, others see it by a parameter.
HRESULT MethodRun::Run() {
    const bool asks = m_row.details.questions.size() || m_row.details.changedText;
    const DWORD running = asks ? m_device.Tables().signals.methodRuns : 0;
    if (running) SetParamValueInt(m_dtm, 1, running);
    const ScopeExit ended([&] {
        if (running) SetParamValueInt(m_dtm, 0, running);
    });
    if (asks && !CComQIPtr<IqoFdtActiveXContainer>(m_dtm)) return E_POINTER;
    for (const UINT question : m_row.details.questions)
        if (!Confirm(question, MB_ICONINFORMATION)) return S_OK;
    RunConfirmed();
    return S_OK;
}

void MethodRun::RunConfirmed() {
    const Method::Details& details = m_row.details;
    bool done = false, isFresh = true;
    {
        // An order left in the data set would be given again by the next download.
        struct Order {
            DWORD parameter;
            LONG order, stored, shown;
        };
        std::vector<Order> orders;
        for (const auto& [id, value, isOrder] : m_row.presets)
            if (isOrder)
                orders.push_back({id, value, GetParamValueInt(m_dtm, id), GetOnlineValueInt(m_dtm, id)});
        const ScopeExit takeBack([&] {
            for (auto& [id, order, stored, shown] : orders) {
                const LONG told = GetOnlineValueInt(m_dtm, id);
                if (done && isFresh && told != order) stored = shown = told;
                SetParamValueInt(m_dtm, stored, id);
                SetOnlineValueInt(m_dtm, shown, id);
            }
        });

        if (details.shownMeanwhile) return RunWhileShown();
        if (details.followsPage) {
            done = GetParamValueInt(m_dtm, common::ResponseCode) == 0;
        } else {
            CommandOutcome outcome = SendCommand();
            if (details.changedText && outcome.kind == CommandOutcome::Refused &&
                outcome.code == kConfigurationChanged) {
                if (!Confirm(details.changedText, MB_ICONQUESTION)) return;
                outcome = SendCommand();
            }
            done = bool{outcome};
        }
        m_hasChangedSettings = done && details.changesSettings;
        if (done) isFresh = ReadAll(m_row.reads);
    }
    // Whatever follows: the device may have other values now.
    const ScopeExit forget([&, hasRestarted = done && details.restarts] {
        if (hasRestarted) SetParamValueInt(m_dtm, 1, m_device.Tables().signals.forgetReads);
    });
    const CComQIPtr<IDtmRunning> running(m_dtm);
    if (done && details.restarts && running) running->OnDeviceRestarted();
    if (done && details.waitText) ShowProgressCountdown(m_dtm, kShortWait, details.waitText);
    if (done && details.restarts) done = WaitForRestart();
    if (done && m_row.doneText) Show(m_row.doneText);
    if (!done) Fail();
    if (!done && details.readsAnyway) ReadAll(m_row.reads);
    if (!isFresh) Show(kTransactionFailed);
}

}  // namespace

HRESULT RunDeviceMethod(const DeviceDescription& device, IqoFdtParameterHandler4* dtm, std::string_view name,
                        bool* changedSettings) {
    if (!dtm) return E_POINTER;
    return Guarded([&] {
        const DataSetView view = ViewDataSet(device, dtm);
        for (const Method& row : device.Tables().methods) {
            if (row.name != name || !Applies(row.details.when, view, false)) continue;
            MethodRun run(device, dtm, row);
            const HRESULT result = run.Run();
            if (changedSettings) *changedSettings = run.HasChangedSettings();
            return result;
        }
        return E_INVALIDARG;
    });
}
