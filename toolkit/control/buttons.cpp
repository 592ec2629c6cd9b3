// OK, Cancel and Apply, and the questions before the control closes.

#include <algorithm>
#include <optional>

#include "platform/window/controls.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/DeviceWork.h"
#include "toolkit/include/DtmEvents.h"
#include "toolkit/include/PageInformation.h"
#include "toolkit/include/ParameterizationControl.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/TextIds.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/parameters/IncomingValues.h"

using Control = ParameterizationControl;

namespace {

constexpr int kButtons[] = {IDOK, IDCANCEL, IDC_APPLY};

}  // namespace

// --- Storing ----------------------------------------------------------------------------------------------

bool Control::Store(bool closing) {
    const CComPtr<IDtmDevice> device = Device();
    if (!device) return false;
    std::optional<ScopedCount> toApply(std::in_place, m_toApply);
    if (m_online && !BringOnline()) {
        TellTransactionError();
        return false;
    }
    constexpr DWORD kInterval = 20;  // ms
    while (IsTransferRunning(m_dtm) && !DoesWorkWaitForThis(m_dtmObject)) Pause(kInterval);
    if (!m_dataSetLocked || IsTransferRunning(m_dtm)) {
        Ask(GetToolkitMessage(m_dtmObject, kLockFailed), {}, MB_OK);
        return false;
    }
    bool applied = false, written = true;
    {
        // Neither live values nor transfers come between what belongs together.
        device->StopParamUpdate(TRUE);
        const ScopeExit resume([&] { device->StopParamUpdate(FALSE); });
        SendEvent(EVENT_SAVE_DELAY, CComVariant(true));
        const ScopeExit save([&] { SendEvent(EVENT_SAVE_DELAY, CComVariant(false)); });
        m_taken.clear();
        m_writes.clear();
        int refusing = PageTree::kNoPage;
        {
            // Relations run after the last page, so that none works on half of the changes.
            device->CallSetDelaySaveRequest(TRUE);
            const ScopeExit runRelations([&] { device->CallSetDelaySaveRequest(FALSE); });
            applied = ApplyPages(&refusing);
            toApply.reset();
        }
        if (applied) {
            // Somebody may have chosen another one since.
            if (m_outOfForce) ReadDevice(m_dtm, m_outOfForce->function.changes[0].parameter);
            BringIntoForce(m_writes);
        } else {
            HoldBackCharacteristic();
        }
        if (refusing != PageTree::kNoPage) ShowRefusingPage(refusing);
        // Pages refuse also because the line was lost just now.
        if (m_online) written = WriteAll(!closing || !applied) && (applied || IsOnline());
        TellDataSetState(HasChanges());
    }
    if (!written && IsOpen()) TellTransactionError();
    RefreshStates();
    return applied && written;
}

// The line may have been lost since the window was opened, or the device is being checked. What was typed
// must still get there.
bool Control::BringOnline() {
    const CComQIPtr<IDtmCommands> device(m_dtmObject);
    return m_state >= dsCOMMUNICATIONSET && device && device->ConnectDevice() == S_OK && IsOnline();
}

bool Control::ApplyPages(int* refusing) {
    if (FAILED(SendEvent(EVENT_AUDIT_TRANSACTION, CComVariant(true)))) return false;
    const ScopeExit end([&] { SendEvent(EVENT_AUDIT_TRANSACTION, CComVariant(false)); });
    for (int number = 0; number < static_cast<int>(m_pages.size()); ++number) {
        const CComPtr<IPropertyPage> page(PageAt(number));
        if (!page || page->IsPageDirty() != S_OK || page->Apply() == S_OK) continue;
        *refusing = number;
        return false;
    }
    return true;
}

// With its item in the tree, if it has one; the page has the focus in the field that is wrong.
void Control::ShowRefusingPage(int number) {
    if (m_shownPage == number) return;
    if (!m_tree.Select(number)) ShowPage(number);
}

// --- The buttons ------------------------------------------------------------------------------------------

// Speaks with the device, and other windows can be used meanwhile.
LRESULT Control::OnButton(WORD, WORD id, HWND, BOOL&) {
    if (m_busy || !IsOpen()) return 0;
    BeginWork(m_dtmObject, [this, id, alive = CComPtr<IUnknown>(HeldWhileHandling())](IUnknown*) {
        const ScopedCount busy(m_busy);
        if (id == IDC_APPLY) Apply();
        if (id == IDOK) ApplyAndClose();
        if (id == IDCANCEL) Cancel();
        return S_OK;
    });
    return 0;
}

void Control::Apply() {
    WriteLogLine("Apply button is pressed");
    if (!FocusButton(IDC_APPLY) || !Store(false)) return;
    EnableButtons();
}

// The field that had the focus last.
void Control::FocusPage() {
    const HWND page = ::GetWindow(m_area.Container(), GW_CHILD);
    for (HWND each = page; each; each = ::GetWindow(each, GW_HWNDNEXT))
        if (IsWindowVisible(each))
            SendMessageA(each, WM_COMMAND, MAKEWPARAM(static_cast<WORD>(IDC_PAGE_CONTAINER), kTakeFocusBack),
                         0);
}

void Control::ApplyAndClose() {
    WriteLogLine("OK button is pressed");
    // Typing goes on while the device is written to.
    if (FocusButton(IDOK) && Store(true) && MayLoseChanges()) CloseSoon();
}

void Control::Cancel() {
    if (!MayLoseChanges()) return;
    TellDataSetState(false);
    CloseSoon();
}

// The field that had the focus checks what was typed, and keeps the focus when that is wrong.
bool Control::FocusButton(int id) {
    const HWND button = GetDlgItem(m_hWnd, id);
    SendMessageA(m_hWnd, WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(button), TRUE);
    return GetFocus() == button;
}

// --- Closing ----------------------------------------------------------------------------------------------

bool Control::MayLoseChanges() {
    constexpr LONG kTitle = 4001, kQuestion = 4002;
    while (HasChanges()) {
        const LONG answer = Ask(GetToolkitMessage(m_dtmObject, kQuestion),
                                GetToolkitMessage(m_dtmObject, kTitle), MB_YESNOCANCEL | MB_ICONQUESTION);
        if (answer == IDCANCEL) return false;
        if (answer != IDYES) return true;
        WriteLogLine("OK button is pressed");
        if (!Store(true)) return false;
    }
    return true;
}

// Device and data set may differ after what the pages have done: the user can bring them together.
bool Control::MayLeaveDifferences() {
    if (m_state < dsCOMMUNICATIONSET || (!m_changedInDevice && !m_changedInDataSet)) return true;
    constexpr LONG kUploadTitle = 1002, kDownloadTitle = 1004, kUploadQuestion = 1005,
                   kDownloadQuestion = 1006;
    const LONG question = m_changedInDevice ? kUploadQuestion : kDownloadQuestion;
    const LONG title = m_changedInDevice ? kUploadTitle : kDownloadTitle;
    const LONG answer = Ask(GetToolkitMessage(m_dtmObject, question), GetToolkitMessage(m_dtmObject, title),
                            MB_YESNO | MB_ICONQUESTION | MB_DEFBUTTON2);
    if (answer == IDCANCEL) return false;
    if (answer == IDYES)
        SendEvent(m_changedInDevice ? EVENT_UPLOAD : EVENT_DOWNLOAD, CComVariant(CComBSTR(u"")));
    return true;
}

// After this handler: the frame takes the control apart.
void Control::CloseSoon() {
    m_closing = true;
    PostMessageA(m_hWnd, kCloseRequest, 0, 0);
}

LRESULT Control::OnCloseRequest(UINT, WPARAM, LPARAM, BOOL&) {
    const CComQIPtr<IqoFdtActiveXContainer> container(m_dtmObject);
    VARIANT_BOOL closed = VARIANT_FALSE;
    if (!container || FAILED(container->SendCloseActiveX(m_invokeId, &closed)) || !closed) m_closing = false;
    return TRUE;
}

// --- How they look ----------------------------------------------------------------------------------------

bool Control::IsUsable(int id) const {
    const DWORD style = static_cast<DWORD>(GetWindowLongA(GetDlgItem(m_hWnd, id), GWL_STYLE));
    return (style & (WS_VISIBLE | WS_DISABLED)) == WS_VISIBLE;
}

// Nothing is stored while an upload or download runs.
void Control::EnableButtons() {
    const bool mayStore = !IsTransferRunning(m_dtm);
    for (const int id : {IDOK, IDC_APPLY}) {
        const HWND button = GetDlgItem(m_hWnd, id);
        const bool enable = mayStore && (id == IDOK || HasChanges());
        if (!enable && GetFocus() == button && id == IDC_APPLY) FocusPage();
        if (!enable && GetFocus() == button) SendMessageA(m_hWnd, WM_NEXTDLGCTL, 0, 0);
        EnableWindow(button, enable);
    }
    SetDefaultButton();
}

// The first one that can be used.
void Control::SetDefaultButton() {
    bool found = false;
    for (const int id : kButtons) {
        const bool isDefault = !found && IsUsable(id);
        found |= isDefault;
        SendMessageA(GetDlgItem(m_hWnd, id), BM_SETSTYLE, isDefault ? BS_DEFPUSHBUTTON : BS_PUSHBUTTON, TRUE);
    }
}

HWND Control::FirstButton(bool back) const {
    std::vector<int> ids(std::begin(kButtons), std::end(kButtons));
    if (back) std::ranges::reverse(ids);
    const auto usable = std::ranges::find_if(ids, [this](int id) { return IsUsable(id); });
    return usable == ids.end() ? nullptr : GetDlgItem(m_hWnd, *usable);
}
