/*
 * Receives the calls that a DTM makes on its frame and turns them into work on the instance it
 * belongs to. The interface methods give their name, out argument and a small function object to
 * Called, which passes them to Receive together with the transcript and does the work only while
 * the instance lives. That work shows something through windows, hands an answer to Instance::Tell
 * under a key, informs sibling instances, changes the instance's state, or just agrees. The
 * instance is held weakly, so a DTM that keeps its container does not keep the instance.
 */
#include "frame/Container.h"

#include <algorithm>

#include "frame/Documents.h"
#include "frame/Frame.h"
#include "frame/Incoming.h"
#include "frame/Libraries.h"

namespace {

// Makes a string of its own, so the result does not depend on how long the caller keeps the BSTR.
std::string Text(BSTR text) {
    return ToUtf8(ViewOf(text));
}

// Calls that need no more than their line in the transcript.
constexpr auto kHeard = [](Instance&) { return S_OK; };

// Calls that are granted.
auto Agreed(VARIANT_BOOL* result) {
    // The pointer belongs to the caller and is good only during the call, so this work must not be
    // stored for later.
    return [result](Instance&) {
        *result = VARIANT_TRUE;
        return S_OK;
    };
}

// Calls that somebody waits for, under their invoke id or name.
auto Told(std::string key, std::string value) {
    // The key is the invoke id, or a fixed name for calls that carry none. Whoever waits has to
    // use exactly the same text.
    return [key = std::move(key), value = std::move(value)](Instance& instance) {
        instance.Tell(key, value);
        return S_OK;
    };
}

// The end of a transfer, which is also the end of its progress.
auto Finished(std::string invokeId, VARIANT_BOOL success) {
    // The flag travels as the text of DescribeOut, the same that Answer::Describe writes, so the
    // waiter gets a string and no VARIANT_BOOL.
    return [tell = Told(std::move(invokeId), DescribeOut(success))](Instance& instance) {
        // The progress goes first, so that whoever continues after the news of the end does not
        // meet the old bar.
        instance.GetFrame().windows.ShowProgress(instance.name, "", 0, false);
        return tell(instance);
    };
}

}  // namespace

CComPtr<Container> Container::Create(const std::shared_ptr<Instance>& instance) {
    CComObject<Container>* container = nullptr;
    // CreateInstance leaves the reference count at zero; the CComPtr that is returned takes the
    // first reference.
    if (FAILED(CComObject<Container>::CreateInstance(&container))) throw std::bad_alloc();
    container->m_instance = instance;
    // Name and transcript are kept beside the weak reference, because Called needs both even for a
    // call that comes after the instance has ended.
    container->m_name = instance->name;
    container->m_transcript = instance->GetFrame().transcript;
    return container;
}

// A hook for the interface map that makes chosen interfaces look absent. S_FALSE lets the search
// go on as usual, also when the instance has ended; E_NOINTERFACE ends it for an interface listed
// in switches.missing.
HRESULT Container::RefuseMissing(void* object, REFIID iid, void**, DWORD_PTR) {
    const auto instance = static_cast<Container*>(object)->m_instance.lock();
    if (!instance) return S_FALSE;
    const auto& missing = instance->GetFrame().switches.missing;
    return std::ranges::find(missing, iid) == missing.end() ? S_FALSE : E_NOINTERFACE;
}

// Once the instance has ended, nothing is done and the out argument stays empty.
template <class Out, class Work, class... Arguments>
HRESULT Container::Called(const char* method, Out out, Work work, const Arguments&... arguments) {
    // The work may lead to the release of the DTM, and with it of the last reference to this
    // container, as in OnPreparedToRelease. Receive still uses m_name and m_transcript, so they
    // have to live until it returns.
    const CComPtr<Container> alive(this);
    return Receive(
        *m_transcript, m_name, method, out,
        [&]() -> HRESULT {
            // Locked for the whole of the work, so the instance cannot vanish halfway even if the
            // frame drops it meanwhile.
            const auto instance = m_instance.lock();
            return instance ? work(*instance) : S_FALSE;
        },
        arguments...);
}

// --- IFdtContainer ----------------------------------------------------------------------------------------

HRESULT Container::SaveRequest(BSTR systemTag) {
    return Called(
        "IFdtContainer.SaveRequest", kNoOut,
        [](Instance& instance) {
            // S_OK says only that the request was taken; the DTM must not conclude that its data
            // is already saved.
            instance.SaveSoon();
            return S_OK;
        },
        systemTag);
}

// One instance at a time holds the lock of a device's data set; the others hear of it.
HRESULT Container::LockDataSet(BSTR systemTag, VARIANT_BOOL* result) {
    return Called(
        "IFdtContainer.LockDataSet", result,
        [&](Instance& instance) {
            const auto siblings = instance.GetFrame().Siblings(instance);
            const bool free = std::ranges::none_of(siblings, [](const auto& other) { return other->locked; });
            // A refusal is S_OK with the result left alone, not an error code. It comes when a
            // sibling holds the lock or when the switches forbid locking.
            if (!free || !instance.GetFrame().switches.locksDataSets) return S_OK;
            // Set before the siblings are called: one that asks for the lock while it is being
            // told already finds it taken.
            instance.locked = true;
            for (const auto& other : siblings)
                other->Call(DTM_METHOD(IFdtEvents, OnLockDataSet), CComBSTR(ViewOf(systemTag)),
                            CComBSTR(m_name));
            *result = VARIANT_TRUE;
            return S_OK;
        },
        systemTag);
}

HRESULT Container::UnlockDataSet(BSTR systemTag, VARIANT_BOOL* result) {
    return Called(
        "IFdtContainer.UnlockDataSet", result,
        [&](Instance& instance) {
            // With this switch off, the call succeeds but the result is not set to TRUE, the lock
            // stays, and no sibling is told.
            if (!instance.GetFrame().switches.unlocksDataSets) return S_OK;
            // Cleared before the siblings are called, so that one which reacts by asking for the
            // lock is not turned away because of this instance.
            instance.locked = false;
            for (const auto& other : instance.GetFrame().Siblings(instance))
                other->Call(DTM_METHOD(IFdtEvents, OnUnlockDataSet), CComBSTR(ViewOf(systemTag)),
                            CComBSTR(m_name));
            *result = VARIANT_TRUE;
            return S_OK;
        },
        systemTag);
}

HRESULT Container::GetXmlSchemaPath(BSTR* folder) {
    // Detach gives the string to the caller, who has to free it; without it, the CComBSTR would
    // free the text on the way out.
    return Called("IFdtContainer.GetXmlSchemaPath", folder, [&](Instance&) {
        *folder = CComBSTR((ProgramFolder() / "schemas").u16string()).Detach();
        return S_OK;
    });
}

// --- IDtmEvents -------------------------------------------------------------------------------------------

HRESULT Container::OnParameterChanged(BSTR systemTag, BSTR document) {
    return Called(
        "IDtmEvents.OnParameterChanged", kNoOut,
        [&](Instance& instance) {
            // The sender's tag and document are passed on unchanged, each sibling getting copies
            // of its own.
            for (const auto& other : instance.GetFrame().Siblings(instance))
                other->Call(DTM_METHOD(IFdtEvents, OnParameterChanged), CComBSTR(ViewOf(systemTag)),
                            CComBSTR(ViewOf(document)));
            return S_OK;
        },
        systemTag, document);
}

HRESULT Container::OnErrorMessage(BSTR systemTag, BSTR text) {
    return Called(
        "IDtmEvents.OnErrorMessage", kNoOut,
        [&](Instance& instance) {
            instance.GetFrame().windows.ShowError(m_name, Text(text));
            return S_OK;
        },
        systemTag, text);
}

HRESULT Container::OnProgress(BSTR systemTag, BSTR text, SHORT percent, SHORT show) {
    return Called(
        "IDtmEvents.OnProgress", kNoOut,
        [&](Instance& instance) {
            // Refused before anything is shown, so the DTM sees a failure and the user sees no
            // bar.
            if (!instance.GetFrame().switches.acceptsProgress) return E_FAIL;
            // Any show value but zero counts as shown. The percentage goes on as the DTM gave it;
            // Console limits it for the bar.
            instance.GetFrame().windows.ShowProgress(m_name, Text(text), percent, show != 0);
            return S_OK;
        },
        systemTag, text, percent, show);
}

HRESULT Container::OnUploadFinished(BSTR invokeId, VARIANT_BOOL success) {
    return Called("IDtmEvents.OnUploadFinished", kNoOut, Finished(Text(invokeId), success), invokeId,
                  success);
}

HRESULT Container::OnDownloadFinished(BSTR invokeId, VARIANT_BOOL success) {
    return Called("IDtmEvents.OnDownloadFinished", kNoOut, Finished(Text(invokeId), success), invokeId,
                  success);
}

HRESULT Container::OnApplicationClosed(BSTR invokeId) {
    // There is no success flag here, so the waiter gets a fixed word.
    return Called("IDtmEvents.OnApplicationClosed", kNoOut, Told(Text(invokeId), "closed"), invokeId);
}

HRESULT Container::OnInvokedFunctionFinished(BSTR invokeId, VARIANT_BOOL success) {
    return Called("IDtmEvents.OnInvokedFunctionFinished", kNoOut, Told(Text(invokeId), DescribeOut(success)),
                  invokeId, success);
}

HRESULT Container::OnFunctionChanged(BSTR systemTag) {
    return Called("IDtmEvents.OnFunctionChanged", kNoOut, kHeard, systemTag);
}

HRESULT Container::OnChannelFunctionChanged(BSTR systemTag, BSTR text) {
    return Called("IDtmEvents.OnChannelFunctionChanged", kNoOut, kHeard, systemTag, text);
}

HRESULT Container::OnPrint(BSTR systemTag, BSTR text) {
    return Called("IDtmEvents.OnPrint", kNoOut, kHeard, systemTag, text);
}

HRESULT Container::OnNavigation(BSTR systemTag) {
    return Called("IDtmEvents.OnNavigation", kNoOut, kHeard, systemTag);
}

HRESULT Container::OnOnlineStateChanged(BSTR systemTag, VARIANT_BOOL online) {
    const auto hear = [&](Instance& instance) {
        // Compared with FALSE and not with TRUE, so that any other value, such as 1 instead of -1,
        // counts as online.
        instance.online = online != VARIANT_FALSE;
        return S_OK;
    };
    return Called("IDtmEvents.OnOnlineStateChanged", kNoOut, hear, systemTag, online);
}

HRESULT Container::OnPreparedToRelease(BSTR systemTag) {
    // The call carries no invoke id, so the key is the method's name. The waiter may let go of the
    // DTM as a result, which is why Called holds on to the container.
    return Called("IDtmEvents.OnPreparedToRelease", kNoOut, Told("OnPreparedToRelease", "prepared"),
                  systemTag);
}

HRESULT Container::OnPreparedToReleaseCommunication(BSTR systemTag) {
    return Called("IDtmEvents.OnPreparedToReleaseCommunication", kNoOut,
                  Told("OnPreparedToReleaseCommunication", "prepared"), systemTag);
}

HRESULT Container::OnStateChanged(BSTR systemTag, BSTR transition) {
    const auto hear = [&](Instance& instance) {
        const auto document = ParseDocument(transition, "the state");
        const std::string state = SelectText(document, u"//CurrentState/@fdt:dtmStateMachine");
        // Only this one state is remembered. The next change to any other state clears it, so the
        // flag covers just the time between the two.
        instance.goingOffline = state == "goingOffline";
        return S_OK;
    };
    return Called("IDtmStateEvents.OnStateChanged", kNoOut, hear, systemTag, transition);
}

// --- Windows and questions --------------------------------------------------------------------------------

HRESULT Container::OpenActiveXControlRequest(BSTR systemTag, BSTR functionCall, VARIANT_BOOL* result) {
    return Called(
        "IFdtActiveX.OpenActiveXControlRequest", result,
        [&](Instance& instance) {
            // The result is set only after Open has returned. When it throws Refused, the user
            // reads the reason and the DTM gets S_OK without TRUE, which is a refusal and no
            // failure of the call.
            try {
                instance.GetFrame().windows.Open(instance, Text(functionCall));
                *result = VARIANT_TRUE;
            } catch (const Refused& refused) {
                instance.GetFrame().windows.ShowError(m_name, refused.what());
            }
            return S_OK;
        },
        systemTag, functionCall);
}

HRESULT Container::CloseActiveXControlRequest(BSTR invokeId, VARIANT_BOOL* result) {
    // The flag repeats what CloseSoon returns; the invoke id names the window, and the instance
    // goes along with it.
    return Called(
        "IFdtActiveX.CloseActiveXControlRequest", result,
        [&](Instance& instance) {
            *result = ToFlag(instance.GetFrame().windows.CloseSoon(instance, Text(invokeId)));
            return S_OK;
        },
        invokeId);
}

HRESULT Container::UserDialog(BSTR systemTag, BSTR userMessage, BSTR* answer) {
    // The DTM waits in this call until Ask returns. The chosen button is then wrapped into the
    // answer document, whose string passes to the DTM through Detach.
    return Called(
        "IFdtDialog.UserDialog", answer,
        [&](Instance& instance) {
            *answer =
                DialogAnswerDocument(instance.GetFrame().windows.Ask(m_name, Text(userMessage))).Detach();
            return S_OK;
        },
        systemTag, userMessage);
}

// --- Data access and audit trail --------------------------------------------------------------------------

HRESULT Container::OnItemListResponse(BSTR invokeId, BSTR itemInformation) {
    // Here the waiter gets the whole document, where the ends of transfers give it only a flag as
    // text. The read and write responses work the same way.
    return Called("IDtmSingleDeviceDataAccessEvents.OnItemListResponse", kNoOut,
                  Told(Text(invokeId), Text(itemInformation)), invokeId, itemInformation);
}

HRESULT Container::OnItemListChanged(BSTR systemTag) {
    return Called("IDtmSingleDeviceDataAccessEvents.OnItemListChanged", kNoOut, kHeard, systemTag);
}

HRESULT Container::OnReadResponse(BSTR invokeId, BSTR itemList) {
    return Called("IDtmSingleDeviceDataAccessEvents.OnReadResponse", kNoOut,
                  Told(Text(invokeId), Text(itemList)), invokeId, itemList);
}

HRESULT Container::OnWriteResponse(BSTR invokeId, BSTR itemList) {
    return Called("IDtmSingleDeviceDataAccessEvents.OnWriteResponse", kNoOut,
                  Told(Text(invokeId), Text(itemList)), invokeId, itemList);
}

HRESULT Container::OnStartTransaction(BSTR systemTag, VARIANT_BOOL* result) {
    // Always granted while the instance lives. No open transaction is remembered, so nothing
    // checks that start and end come in pairs.
    return Called("IDtmAuditTrailEvents.OnStartTransaction", result, Agreed(result), systemTag);
}

HRESULT Container::OnEndTransaction(BSTR systemTag, VARIANT_BOOL* result) {
    return Called("IDtmAuditTrailEvents.OnEndTransaction", result, Agreed(result), systemTag);
}

HRESULT Container::OnAuditTrailEvent(BSTR systemTag, BSTR event) {
    return Called("IDtmAuditTrailEvents.OnAuditTrailEvent", kNoOut, kHeard, systemTag, event);
}

// --- IFdtTopology -----------------------------------------------------------------------------------------

// The devices of this frame stand side by side: none is connected through another.
HRESULT Container::GetChildNodes(BSTR systemTag, BSTR channelPath, BSTR* children) {
    return Called(
        "IFdtTopology.GetChildNodes", children,
        [&](Instance&) {
            *children = NoChildrenDocument().Detach();
            return S_OK;
        },
        systemTag, channelPath);
}

HRESULT Container::GetDtmForSystemTag(BSTR systemTag, IUnknown** dtm) {
    return Called(
        "IFdtTopology.GetDtmForSystemTag", dtm,
        [&](Instance& instance) {
            const auto& all = instance.GetFrame().Instances();
            // The asking instance is passed over, so a DTM that gives its own tag finds nothing,
            // just as with an unknown tag.
            const auto found = std::ranges::find_if(all, [&](const auto& other) {
                return other.get() != &instance && other->systemTag == Text(systemTag);
            });
            // S_FALSE leaves the out argument empty. CopyTo adds a reference for the caller, who
            // has to release it.
            return found == all.end() ? S_FALSE : (*found)->GetDtm().CopyTo(dtm);
        },
        systemTag);
}

HRESULT Container::ReleaseDtmForSystemTag(BSTR systemTag, VARIANT_BOOL* result) {
    // Nothing is counted in GetDtmForSystemTag, so there is nothing to undo here. The reference
    // taken there ends with the DTM's own Release.
    return Called("IFdtTopology.ReleaseDtmForSystemTag", result, Agreed(result), systemTag);
}
