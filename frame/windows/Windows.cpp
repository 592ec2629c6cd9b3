/*
 * Opens, shows and closes the user interfaces of DTMs, and passes their progress, errors and
 * questions to the main window or the terminal. An entry in m_open, found by its host window, goes
 * from Opening to Open and, while the DTM is asked to let go, to Closing. Calls into a DTM can
 * lead back into this class and change m_open, so entries are copied before such a call or looked
 * up again after it. Forget ends an entry together with its host.
 */
#include "frame/windows/Windows.h"

#include <algorithm>
#include <optional>

#include "frame/Documents.h"
#include "frame/Frame.h"
#include "frame/Later.h"
#include "frame/windows/HiddenClass.h"
#include "frame/windows/Question.h"
#include "platform/window/hosting.h"

namespace {

constexpr DWORD kOpeningPause = 50;  // milliseconds until one that is still opening is looked at again
constexpr CLSID kMessageMediator = MakeGuid("FD8910A2-138C-42D2-8681-81E4DB8A6439");

// Falls back to the bare id when the instance does not list the function.
std::string TitleOf(Instance& instance, const std::string& functionCall) {
    const auto document = ParseDocument(CComBSTR(functionCall), "the function call");
    const std::string id = SelectText(document, u"FDT/FDTFunctionCall/@func:functionId");
    for (const Function& function : instance.Functions())
        if (function.id == id) return instance.name + ": " + function.name;
    return instance.name + ": " + id;
}

}  // namespace

// The handler keeps `this`, so the object must stay where it is as long as `main` can call it.
Windows::Windows(Frame& frame, FrameUser& terminal) : m_frame(frame), m_terminal(terminal) {
    main.onClose = [this] { CloseAll(); };
}

// The pointer is good until m_open next changes; don't keep it across a call into a DTM.
Windows::OpenInterface* Windows::Find(HWND host) {
    const auto found = std::ranges::find(m_open, host, &OpenInterface::host);
    return found == m_open.end() ? nullptr : &*found;
}

// --- Opening ----------------------------------------------------------------------------------------------

void Windows::Open(Instance& instance, const std::string& functionCall) {
    // Keeps the instance alive while its own calls run, whatever they set off.
    const auto alive = instance.shared_from_this();
    const CComBSTR document(functionCall);
    const std::string progId =
        instance.Call(DTM_METHOD(IDtmActiveXInformation, GetActiveXProgId), document).Text();
    // Up to here no window exists, so these refusals have nothing to undo.
    if (progId.empty()) instance.Refuse("the function has no user interface");
    CLSID clsid;
    if (FAILED(CLSIDFromProgID(ToUtf16(progId).c_str(), &clsid)))
        instance.Refuse("its user interface \"" + progId + "\" is not registered");
    const std::string title = TitleOf(instance, functionCall);

    Transcript& transcript = *m_frame.transcript;
    const auto creation = transcript.Begin('>', instance.name + " CoCreateInstance(\"" + progId + "\")");
    const HWND host = main.AddHost(title, progId);
    CComPtr<IUnknown> control;
    const HRESULT created = AtlAxGetControl(host, &control);
    transcript.End(creation, DescribeResult(created));
    if (FAILED(created)) {
        // Not Forget, as there is no entry yet. The host goes first because Refuse does not
        // return.
        main.RemoveHost(host);
        instance.Refuse("its user interface \"" + progId + "\" cannot be created");
    }

    const CComBSTR invokeId = instance.NewInvokeId("window");
    // Entered before Init, so that IsOpen and CloseSoon find it while the DTM is still opening.
    m_open.push_back({instance.name, ToUtf8(invokeId.View()), functionCall, host, State::Opening});
    const CComQIPtr<IDtm> dtm(instance.GetDtm());
    std::optional<HiddenClass> mediator;
    // Lasts for the length of Init, and exists just when the switch is off.
    if (!m_frame.switches.hasMediator) mediator.emplace(kMessageMediator);
    const Answer answer = CallDtm(transcript, instance.name, control, DTM_METHOD(IDtmActiveXControl, Init),
                                  invokeId, document, dtm.p);
    mediator.reset();
    // Dropped before Forget can remove the host, so that this reference does not outlive it.
    control.Release();
    // Looked up again, since Abandon may have removed the entry during Init; that counts as a
    // failure even if Init succeeded.
    if (OpenInterface* entry = Find(host); entry && answer.Done()) {
        entry->state = State::Open;
        main.FollowFocus();
        return;
    }
    Forget(host);
    instance.Refuse("its user interface did not open: IDtmActiveXControl.Init answered " + answer.Describe());
}

// Entries that are still opening or already closing count too. The function call has to match to
// the letter.
bool Windows::IsOpen(const Instance& instance, const std::string& functionCall) const {
    return std::ranges::any_of(m_open, [&](const OpenInterface& each) {
        return each.instance == instance.name && each.functionCall == functionCall;
    });
}

// --- Closing ----------------------------------------------------------------------------------------------

bool Windows::CloseSoon(Instance& instance, const std::string& invokeId) {
    const auto found = std::ranges::find_if(m_open, [&](const OpenInterface& each) {
        return each.instance == instance.name && each.invokeId == invokeId;
    });
    if (found == m_open.end()) return false;
    const bool opening = found->state == State::Opening;
    // The closing runs later rather than inside this call. While the entry is Opening it plans
    // itself anew, every 50 ms. The weak pointer lets the instance go in the meantime, and then
    // nothing is left to do.
    RunLater(opening ? kOpeningPause : 0, [weak = instance.weak_from_this(), host = found->host, invokeId] {
        const auto alive = weak.lock();
        if (!alive) return;
        Windows& windows = alive->GetFrame().windows;
        const OpenInterface* entry = windows.Find(host);
        if (entry && entry->state == State::Opening)
            windows.CloseSoon(*alive, invokeId);
        else
            windows.Close(host);
    });
    return true;
}

bool Windows::PrepareToRelease(const OpenInterface& entry) {
    CComPtr<IUnknown> control;
    AtlAxGetControl(entry.host, &control);
    return CallDtm(*m_frame.transcript, entry.instance, control,
                   DTM_METHOD(IDtmActiveXControl, PrepareToRelease))
        .Done();
}

// True means that the host is gone, also when it was unknown from the start; false that it stays
// or is busy opening or closing.
bool Windows::Close(HWND host) {
    OpenInterface* entry = Find(host);
    if (!entry) return true;
    // It may ask the user, and meanwhile be asked to close again.
    if (entry->state != State::Open) return false;
    entry->state = State::Closing;
    // A copy, because `entry` may dangle once the DTM has been called.
    const OpenInterface closing = *entry;
    const bool prepared = PrepareToRelease(closing);
    if (prepared) {
        // Tells WaitForClosed that transfers may follow; it resets this when they are over.
        if (const auto instance = m_frame.Find(closing.instance)) instance->mayTransfer = true;
        Forget(host);
    } else if (OpenInterface* still = Find(host)) {
        still->state = State::Open;
        main.Show(host);  // with the field that keeps it open
    }
    return prepared;
}

void Windows::ShowOf(const std::string& instance) {
    const OpenInterface* shown = Find(main.ShownHost());
    const OpenInterface* asks = shown && shown->instance == instance ? shown : nullptr;
    // A closing one takes precedence, as it may be what asks. Otherwise the shown one stays if it
    // belongs to the instance, and failing that its first one is shown.
    for (const OpenInterface& each : m_open)
        if (each.instance == instance && (!asks || each.state == State::Closing)) asks = &each;
    if (asks && asks != shown) main.Show(asks->host);
}

void Windows::Translate(Instance& instance) {
    for (const OpenInterface& each : std::vector(m_open))
        if (each.instance == instance.name) main.SetTitle(each.host, TitleOf(instance, each.functionCall));
}

// The entry goes first, so whatever the removal of the control sets off no longer finds it.
void Windows::Forget(HWND host) {
    std::erase_if(m_open, [&](const OpenInterface& each) { return each.host == host; });
    main.RemoveHost(host);
}

// Asks politely, then removes without consent, also what is still opening or closing. The copy is
// needed because both ways erase from m_open.
void Windows::Abandon(const Instance& instance) {
    for (const OpenInterface& each : std::vector(m_open)) {
        if (each.instance != instance.name) continue;
        if (!Close(each.host)) Forget(each.host);
    }
}

std::vector<HWND> Windows::HostsOf(const Instance& instance) const {
    std::vector<HWND> hosts;
    for (const OpenInterface& each : m_open)
        if (each.instance == instance.name) hosts.push_back(each.host);
    return hosts;
}

// Stops at the first that stays open and leaves the window visible. Otherwise the window is
// hidden, not destroyed, and can be shown again.
void Windows::CloseAll() {
    for (const OpenInterface& each : std::vector(m_open))
        if (!Close(each.host)) return;
    ShowWindow(main.m_hWnd, SW_HIDE);
}

// --- What DTMs tell ---------------------------------------------------------------------------------------

void Windows::ShowProgress(const std::string& instance, const std::string& text, int percent, bool shown) {
    // If A reports, then B, and A finishes, B's progress stays; B's own end clears it.
    if (!shown && m_busy != instance) return;  // the progress of another one
    m_busy = instance;
    main.ShowProgress(shown ? instance + ": " + std::to_string(percent) + " % " + text : "");
    m_terminal.ShowProgress(instance, text, percent, shown);
}

void Windows::ShowError(const std::string& instance, const std::string& text) {
    main.AddMessage(instance + ": " + DescribeError(text));
    m_terminal.ShowError(instance, DescribeError(text));
}

std::string Windows::Ask(const std::string& instance, const std::string& messageDocument) {
    const std::string answer = m_frame.switches.dialogAnswer;
    const auto message = ParseDocument(CComBSTR(messageDocument), "the question");
    // The preset answer holds where the message offers that button. "buttonYes" does not answer a
    // message with a lone OK, which goes on to the script, the terminal or the window.
    if (std::ranges::count(ButtonsOf(message), answer)) return answer;
    const bool script = answer == kAnswerLater && runNextCommand;
    if (!script && !onDesktop) return m_terminal.Ask(instance, messageDocument);

    ShowOf(instance);
    const auto asking = m_frame.Find(instance);
    const Question question(main.m_hWnd, instance, message, asking && asking->language == kGerman);
    if (!script) m_terminal.ShowQuestion(instance, message);
    if (!script) question.Wait();
    // Commands run while the question is open, and one of them may press a button. When they run
    // out first, the message's own default is returned.
    while (script && question.Answer().empty() && runNextCommand()) {
    }
    return question.Answer().empty() ? SelectText(message, u"//FDTUserMessage/@messageDefault")
                                     : question.Answer();
}
