// The DTM thread, between a frame and a DTM object that does what the test says.

#include "tests/dtm/dtm_fixture.h"
#include "tests/toolkit/fixtures/HartDtm.h"
#include "tests/toolkit/fixtures/WaitUntil.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/interfaces/Communication.h"
#include "toolkit/thread/Workers.h"
#include "toolkit/thread/qoFDT_ThreadManagerImpl.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

namespace {

// Both ends of the conversation in one object. Tests put events in through SendThreadEvent, and
// the thread calls back through the interfaces below, where connects, answersLiveValues and
// transfer decide the outcome. The calls that matter for order leave a line in notes; holds and
// sinks just count.
class ThreadedDtm : public HartDtm,
                    public CqoFDT_ThreadManagerImpl,
                    public IDispatchImpl<IqoFdtCommClientOnlineState>,
                    public IDispatchImpl<IqoFDTGenericCommService>,
                    public IDispatchImpl<IDtmOnlineHold>,
                    public IDispatchImpl<IDtmCommands> {
public:
    // The chain stands first, so an interface that HartDtm offers is taken from there and the
    // entries below add the others.
    BEGIN_COM_MAP(ThreadedDtm)
    COM_INTERFACE_ENTRY_CHAIN(HartDtm)
    COM_INTERFACE_ENTRY(IqoFdtCommClientOnlineState)
    COM_INTERFACE_ENTRY(IqoFDTGenericCommService)
    COM_INTERFACE_ENTRY(IDtmOnlineHold)
    COM_INTERFACE_ENTRY(IDtmCommands)
    COM_INTERFACE_ENTRY(IDtmWork)
    END_COM_MAP()

    bool connects = true;
    // If false, a read is accepted but its ETM_PARAMRESPONSE does not follow.
    bool answersLiveValues = true;
    // Runs in the middle of a transfer, so a test can send further events from inside it and see
    // how they are treated meanwhile.
    std::function<HRESULT(const std::string& invokeId)> transfer = [](auto&) { return S_OK; };
    // Goes up with HoldOnline and down with ReleaseOnline: 1 while a transfer runs, 0 when it has
    // been wound up.
    int holds = 0;
    // Sinks advised and not yet unadvised; the count after advising also serves as the id of the
    // new sink.
    int sinks = 0;

    // DtmPart
    IUnknown* GetControllingUnknown() override { return HartDtm::GetControllingUnknown(); }
    // Forwarded, so that the thread manager part works with the same profile as the device part.
    const DtmProfile& Profile() const override { return HartDtm::Profile(); }

    // IDtmWork
    HRESULT HaveWorkDone(std::shared_ptr<PieceOfWork>) override { return E_NOTIMPL; }

    // IqoFdtCommClientOnlineState
    HRESULT GoOnline(VARIANT_BOOL* connected) override {
        // Noted before anything is decided, because a test may change the state in reaction to
        // this note.
        Note("connect");
        *connected = connects ? VARIANT_TRUE : VARIANT_FALSE;
        // A refusal is a call that succeeds with VARIANT_FALSE and leaves the state as it is.
        // Leading it back from "going online" is up to the thread.
        if (connects) UpdateDTMState(dsONLINE);
        return S_OK;
    }
    HRESULT GoOffline(VARIANT_BOOL* done) override {
        *done = connects ? VARIANT_TRUE : VARIANT_FALSE;
        // Unlike a refused connection, a refused disconnection is a failed call, and the state is
        // again left to the thread.
        if (!connects) return E_FAIL;
        UpdateDTMState(dsCOMMUNICATIONSET);
        return S_OK;
    }
    // IqoFDTGenericCommService
    HRESULT ServiceRequest(BSTR, VARIANT, VARIANT, VARIANT*, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT StartServiceRequest(BSTR, VARIANT, BSTR, VARIANT, VARIANT, VARIANT_BOOL*) override {
        return E_NOTIMPL;
    }
    HRESULT AdviseEventSink(IUnknown*, VARIANT* sinkId, VARIANT_BOOL*) override {
        return CComVariant(++sinks).Detach(sinkId);
    }
    HRESULT UnadviseEventSink(VARIANT, VARIANT_BOOL*) override {
        --sinks;
        return S_OK;
    }
    // IDtmOnlineHold
    HRESULT HoldOnline() override {
        ++holds;
        return S_OK;
    }
    HRESULT ReleaseOnline() override {
        --holds;
        return S_OK;
    }
    // IqoFdtOnlineParameter
    HRESULT DoReadParamListFromDevice(BSTR request, BSTR invokeId, VARIANT_BOOL* success) override {
        return Transfer("upload", request, invokeId, success);
    }
    HRESULT DoWriteParamListToDevice(BSTR request, BSTR invokeId, VARIANT_BOOL* success) override {
        return Transfer("download", request, invokeId, success);
    }
    // Merely notes the call. The running transfer ends when its function returns, with whatever
    // code that chooses.
    HRESULT CancelParamListTransfer(BSTR invokeId, VARIANT_BOOL* cancelled) override {
        Note("cancel " + ToUtf8(ViewOf(invokeId)));
        *cancelled = VARIANT_TRUE;
        return S_OK;
    }
    // IDtmCommands
    HRESULT ExchangeWithDevice(ULONG id, LONG, BSTR request, VARIANT*) override {
        Note("read " + std::to_string(id) + " " + ToUtf8(ViewOf(request)));
        // The answer is sent before the read has returned, and it carries the id that was asked
        // for. For a command that is 105, not the id of the value it brings.
        if (answersLiveValues) SendThreadEvent(ETM_PARAMRESPONSE, CComVariant(DWORD{id}));
        return S_OK;
    }
    HRESULT ConnectDevice() override { return S_OK; }

private:
    HRESULT Transfer(const char* kind, BSTR request, BSTR invokeId, VARIANT_BOOL* success) {
        const std::string id = ToUtf8(ViewOf(invokeId));
        Note(std::string(kind) + " " + id + " " + ToUtf8(ViewOf(request)));
        // S_OK alone counts as success. S_FALSE passes as a successful COM call but gives
        // VARIANT_FALSE, so the thread has to look beyond SUCCEEDED.
        const HRESULT result = transfer(id);
        *success = result == S_OK ? VARIANT_TRUE : VARIANT_FALSE;
        return result;
    }
};

class DtmThread : public DtmTest {
protected:
    DtmThread() {
        EXPECT_TRUE(object->ThreadMgr_StartThread());
        // The state from which ETM_GO_ONLINE is accepted; tests that need another one set it
        // themselves.
        object->state = dsCOMMUNICATIONSET;
        EXPECT_EQ(Settle(), S_OK);  // gives it the frame
    }
    // Runs before the members are destroyed, so the object still exists while its thread is being
    // stopped.
    ~DtmThread() override { object->ThreadMgr_StopThread(); }

    // Returns the verdict on the request, not its outcome: S_OK for a transfer that fails later,
    // E_FAIL for one refused at once, S_FALSE where there is nothing to do.
    HRESULT Send(DWORD code, const CComVariant& data = {}) { return object->SendThreadEvent(code, data); }
    // An event carries a single VARIANT, so invoke id and request travel packed together. An empty
    // invoke id marks a transfer of the DTM's own.
    HRESULT StartTransfer(DWORD code, const char16_t* invokeId) {
        SOnlineParamData data;
        data.m_bsInvokeId = invokeId;
        data.m_bsRequest = u"request";
        CComVariant packed;
        return data.ToVariant(&packed) ? Send(code, packed) : E_FAIL;
    }
    HRESULT Cancel(const char16_t* invokeId) { return Send(ETM_CANCELUPDOWNLOAD, CComVariant(invokeId)); }
    // Returns when the thread has carried out all that was sent before.
    HRESULT Settle() { return object->SendAndWait(ETM_POINTER_APP2, static_cast<IFdtContainer*>(frame)); }
    // Settles first, so that notices still on their way are in the list before it is emptied.
    std::vector<std::string> TakeNotices() {
        Settle();
        return frame->Take();
    }
    // Nobody signals this event, so the wait lasts its full time. Messages are handled meanwhile,
    // which Sleep would not do, so calls from other threads can still get in.
    static void Pause(DWORD milliseconds) {
        const HANDLE never = CreateEvent(nullptr, TRUE, FALSE, nullptr);
        WaitWithMessagePump(never, milliseconds);
        CloseHandle(never);
    }

    const CComPtr<ThreadedDtm> object = HartDtm::Create<ThreadedDtm>(TestProfile());
};

}  // namespace

TEST_F(DtmThread, LivesFromStartToStop) {
    EXPECT_TRUE(object->ThreadMgr_StartThread());  // already there
    object->ThreadMgr_StopThread();
    // Stopping twice must do no harm, since the destructor stops the thread once more after each
    // test.
    object->ThreadMgr_StopThread();
    // Without a thread the event is refused at once and not kept for the next start.
    EXPECT_EQ(Send(ETM_FRAMEEVENT_NAVIGATION), E_FAIL);
    EXPECT_TRUE(object->ThreadMgr_StartThread());
    EXPECT_EQ(Send(ETM_FRAMEEVENT_NAVIGATION), S_OK);
}

TEST_F(DtmThread, TellsTheFrame) {
    SqoFDT_ProgressMsgInfo progress;
    progress.m_bsText = u"text";
    progress.m_nPercent = 5;
    progress.m_nMode = -1;
    CComVariant packed;
    ASSERT_TRUE(progress.ToVariant(&packed));
    // The result is what the sending call returns, the notice is the one line that the frame then
    // gets, and nullptr demands silence. The error text "%s" must arrive unchanged, so it may not
    // be used as a format. The online state 3 reaches the frame as -1, which is VARIANT_TRUE.
    const struct {
        DWORD code;
        CComVariant data;
        HRESULT result;
        const char* notice;
    } cases[] = {
        {ETM_FRAMEEVENT_PREPAREDTORELEASE, {}, S_OK, "OnPreparedToRelease(P1)"},
        {ETM_FRAMEEVENT_PARAMETERCHANGED, CComVariant(u"<x/>"), S_OK, "OnParameterChanged(P1, <x/>)"},
        {ETM_FRAMEEVENT_ERRORMESSAGE, CComVariant(u"%s"), S_OK, "OnErrorMessage(P1, %s)"},
        {ETM_FRAMEEVENT_CHANNELFUNCTIONCHANGED, CComVariant(u"c"), S_OK, "OnChannelFunctionChanged(P1, c)"},
        {ETM_FRAMEEVENT_PRINT, CComVariant(7), S_OK, "OnPrint(P1, 7)"},
        {ETM_FRAMEEVENT_PROGRESS, packed, S_OK, "OnProgress(P1, text, 5, -1)"},
        {ETM_FRAMEEVENT_ONLINESTATECHANGED, CComVariant(3u), S_OK, "OnOnlineStateChanged(P1, -1)"},
        {ETM_FRAMEEVENT_APPLICATIONCLOSED, CComVariant(u"id"), S_OK, "OnApplicationClosed(id)"},
        {ETM_FRAMEEVENT_ONSTATECHANGED, CComVariant(u"<s/>"), S_OK, "OnStateChanged(P1, <s/>)"},
        {ETM_FRAMEEVENT_INVOKEDFUNCTIONFINISHED, {}, S_FALSE, nullptr},
        {ETM_ONLINEPARAMACTION, {}, S_OK, nullptr},
        {36, {}, S_FALSE, nullptr},
        {99, {}, S_FALSE, nullptr},
    };
    for (const auto& [code, data, result, notice] : cases) {
        EXPECT_EQ(Send(code, data), result) << code;
        if (notice)
            EXPECT_THAT(TakeNotices(), ElementsAre(notice)) << code;
        else
            EXPECT_THAT(TakeNotices(), IsEmpty()) << code;
    }

    // In this state a parameter change is not passed on to the frame at all.
    object->state = dsNEWENABLED;
    Send(ETM_FRAMEEVENT_PARAMETERCHANGED, CComVariant(u"too early"));
    EXPECT_THAT(TakeNotices(), IsEmpty());
}

TEST_F(DtmThread, TellsOfReleasedCommunicationOnceItIs) {
    object->state = dsGOINGOFFLINE;
    Send(ETM_FRAMEEVENT_PREPAREDTORELEASECOMMUNICATION);
    // Gives a notice that comes too early the time to show itself.
    Pause(50);
    EXPECT_EQ(Send(ETM_PARAMRESPONSE, CComVariant(1u)), S_OK);  // is heard meanwhile
    // Looks without Settle(), which waits for all that was sent before and so for the very notice
    // that is being held back.
    EXPECT_THAT(frame->Notices(), IsEmpty());
    object->state = dsCOMMUNICATIONSET;
    EXPECT_THAT(TakeNotices(), ElementsAre("OnPreparedToReleaseCommunication(P1)"));

    for (const LONG state : {dsCONFIGURED, dsGOINGONLINE, dsONLINE}) {  // the frame did not wait for it
        object->state = state;
        Send(ETM_FRAMEEVENT_PREPAREDTORELEASECOMMUNICATION);
        EXPECT_THAT(TakeNotices(), ElementsAre("OnPreparedToReleaseCommunication(P1)")) << state;
    }
}

// --- Online and offline ---------------------------------------------------------------------------------

TEST_F(DtmThread, GoesOnlineAndOffline) {
    const HANDLE ended = CreateEvent(nullptr, TRUE, FALSE, nullptr);
    const ScopeExit close([&] { CloseHandle(ended); });
    // The handle travels as a DWORD. That loses nothing, as Windows handles have 32 significant
    // bits even in 64-bit programs.
    const CComVariant event(static_cast<DWORD>(reinterpret_cast<std::uintptr_t>(ended)));

    // There is no connection to end yet.
    EXPECT_EQ(Send(ETM_GO_OFFLINE), E_FAIL);
    EXPECT_EQ(Send(ETM_GO_ONLINE, event), S_OK);
    // The state changes within the sending call. A second request therefore finds a connection
    // under way or already made and is refused.
    EXPECT_EQ(object->notes.front(), "state 10");  // before the call returns
    EXPECT_EQ(Send(ETM_GO_ONLINE, event), E_FAIL);
    EXPECT_TRUE(WaitWithMessagePump(ended, 10000));
    EXPECT_EQ(object->state, dsONLINE);

    // With connects off GoOffline fails, and the thread has to put the state back to dsONLINE; the
    // next attempt then starts from there.
    object->connects = false;
    EXPECT_EQ(Send(ETM_GO_OFFLINE), S_OK);
    Settle();
    EXPECT_EQ(object->state, dsONLINE);
    object->connects = true;
    EXPECT_EQ(Send(ETM_GO_OFFLINE), S_OK);
    Settle();
    EXPECT_EQ(object->state, dsCOMMUNICATIONSET);

    object->connects = false;
    // The event is a manual-reset one and still set from the first connection; without this the
    // wait below would end at once. It must be signalled for a refused connection too.
    ResetEvent(ended);
    EXPECT_EQ(Send(ETM_GO_ONLINE, event), S_OK);
    EXPECT_TRUE(WaitWithMessagePump(ended, 10000));
    EXPECT_EQ(object->state, dsCOMMUNICATIONSET);
}

// The frame may take its channel back while it still refuses the connection.
TEST_F(DtmThread, RefusedConnectionLeavesALaterStateAlone) {
    object->connects = false;
    object->react = [&](const std::string& note) {
        // The state changes inside GoOnline, just before the refusal is returned. Falling back to
        // dsCOMMUNICATIONSET is right only while the state is still "going online"; here it would
        // overwrite the newer dsCONFIGURED.
        if (note == "connect") object->state = dsCONFIGURED;
    };
    EXPECT_EQ(Send(ETM_GO_ONLINE, CComVariant(0u)), S_OK);
    Settle();
    EXPECT_EQ(object->state, dsCONFIGURED);
}

TEST_F(DtmThread, ListensOnceHoweverTheLastConnectionEnded) {
    for (int i = 0; i < 3; ++i) {
        // Set directly, without ETM_GO_OFFLINE, so no regular end has unadvised the sink. If each
        // connection simply added one, the count would go 1, 2, 3.
        object->state = dsCOMMUNICATIONSET;  // the line was lost
        EXPECT_EQ(Send(ETM_GO_ONLINE, CComVariant(0u)), S_OK);
        Settle();
        EXPECT_EQ(object->sinks, 1);
    }
}

// --- Uploads and downloads ------------------------------------------------------------------------------

TEST_F(DtmThread, RunsTransfers) {
    EXPECT_EQ(StartTransfer(ETM_UPLOAD, u"U1"), S_OK);
    ASSERT_TRUE(frame->WaitFor("OnUploadFinished(U1, -1)"));
    EXPECT_EQ(Cancel(u"U1"), S_FALSE) << "it has ended";
    EXPECT_EQ(StartTransfer(ETM_DOWNLOAD, u"D1"), S_OK);
    ASSERT_TRUE(frame->WaitFor("OnDownloadFinished(D1, -1)"));
    // The object first hears that a run begins, as event 48 with 0, and then gets the transfer
    // itself.
    EXPECT_THAT(object->notes,
                ElementsAre("event 48 0", "upload U1 request", "event 48 0", "download D1 request"));
    // Needed for its Settle(): the frame can hear of the end before the hold is given back. It
    // also empties the list for the exact comparisons below.
    TakeNotices();
    EXPECT_EQ(object->holds, 0);

    // Both codes must look alike to the frame: first the error text, then the end with 0.
    for (const HRESULT result : {S_FALSE, E_FAIL}) {
        object->transfer = [=](auto&) { return result; };
        EXPECT_EQ(StartTransfer(ETM_UPLOAD, u"U2"), S_OK);
        ASSERT_TRUE(frame->WaitFor("OnUploadFinished(U2, 0)"));
        EXPECT_THAT(TakeNotices(),
                    ElementsAre("OnErrorMessage(P1, Upload parameters failed)", "OnUploadFinished(U2, 0)"));
    }
}

TEST_F(DtmThread, OneTransferAtATime) {
    object->transfer = [&](const std::string&) {
        EXPECT_EQ(object->holds, 1);
        EXPECT_EQ(StartTransfer(ETM_DOWNLOAD, u"D1"), E_FAIL);
        // Going offline would be refused in dsCOMMUNICATIONSET anyway. With dsONLINE the running
        // transfer is the one reason left.
        object->state = dsONLINE;
        EXPECT_EQ(Send(ETM_GO_OFFLINE), E_FAIL);
        EXPECT_EQ(Cancel(u"another"), S_FALSE);
        return S_OK;
    };
    // The frame may ask for the next one as soon as it hears of the end.
    frame->react = [&](const std::string& notice) {
        if (notice != "OnUploadFinished(U1, -1)") return;
        // The checks above belong to U1, which is over by now, so U2 gets a plain answer.
        object->transfer = [](auto&) { return S_OK; };
        // Accepted from inside the notice, which means the thread must mark U1 as ended before it
        // tells the frame, not after.
        EXPECT_EQ(StartTransfer(ETM_UPLOAD, u"U2"), S_OK);
    };
    EXPECT_EQ(StartTransfer(ETM_UPLOAD, u"U1"), S_OK);
    EXPECT_TRUE(frame->WaitFor("OnUploadFinished(U2, -1)"));
    // The attempt to cancel "another" may not reach the object, as no such transfer was running.
    EXPECT_THAT(object->notes, Not(Contains(StartsWith("cancel"))));
}

// The DTM's own transfers have no invoke id. The frame's wait for them, but are not refused.
TEST_F(DtmThread, OwnTransfersDoNotRefuseThoseOfTheFrame) {
    object->transfer = [&](const std::string& invokeId) {
        // The function runs twice, first for the DTM's own transfer with an empty id, then for U1.
        // U1 is accepted during the first run and has to wait for its end.
        if (invokeId.empty()) {
            object->state = dsONLINE;
            EXPECT_EQ(Send(ETM_GO_OFFLINE), E_FAIL);
            EXPECT_EQ(StartTransfer(ETM_UPLOAD, u"U1"), S_OK);
        }
        return S_OK;
    };
    EXPECT_EQ(StartTransfer(ETM_DOWNLOAD, u""), S_OK);
    EXPECT_TRUE(frame->WaitFor("OnUploadFinished(U1, -1)"));
    // The end of the DTM's own transfer is not reported, since the frame has no id to match it
    // with.
    EXPECT_THAT(TakeNotices(), ElementsAre("OnUploadFinished(U1, -1)"));
}

// The next transfer may be asked for while the cancelled one still runs.
TEST_F(DtmThread, CancelledTransferIsNotReported) {
    object->transfer = [&](const std::string& invokeId) {
        if (invokeId != "U1") return S_OK;
        EXPECT_EQ(Cancel(u"U1"), S_OK);
        // Contrast with OneTransferAtATime, where a second request is refused during the run: the
        // cancellation has freed the place, although U1 has not returned yet.
        EXPECT_EQ(StartTransfer(ETM_UPLOAD, u"U2"), S_OK);
        return E_ABORT;
    };
    EXPECT_EQ(StartTransfer(ETM_UPLOAD, u"U1"), S_OK);
    // Waits for the end of whichever upload comes first. A wrong report for U1 would thus be
    // caught by the comparison that follows.
    ASSERT_TRUE(frame->WaitFor("OnUploadFinished"));
    EXPECT_THAT(TakeNotices(), ElementsAre("OnUploadFinished(U2, -1)"));
    EXPECT_THAT(object->notes, ElementsAre("event 48 0", "upload U1 request", "cancel U1", "event 48 0",
                                           "upload U2 request"));
}

TEST_F(DtmThread, TellsOfATransferThatTheFrameDidNotCancel) {
    // The same E_ABORT as in the test before, but without a call to cancel. What silences the
    // report is the frame's own cancellation, not the code that the transfer returns.
    object->transfer = [](const std::string&) { return E_ABORT; };
    EXPECT_EQ(StartTransfer(ETM_UPLOAD, u"U1"), S_OK);
    ASSERT_TRUE(frame->WaitFor("OnUploadFinished(U1, 0)"));
}

TEST_F(DtmThread, TransferCancelledBeforeItsTurnDoesNotRun) {
    // In the very call with which the run begins
    object->react = [&](const std::string& note) {
        if (note != "event 48 0") return;
        EXPECT_EQ(Cancel(u"U1"), S_OK);
    };
    EXPECT_EQ(StartTransfer(ETM_UPLOAD, u"U1"), S_OK);
    Settle();
    // No "upload U1" may follow: the thread has to look for a cancellation once more between
    // announcing the run and calling the transfer.
    EXPECT_THAT(object->notes, ElementsAre("event 48 0", "cancel U1"));
    // Otherwise the start of U2 would try to cancel U1 again, which gives S_FALSE and fails the
    // check in the handler.
    object->react = nullptr;
    EXPECT_EQ(StartTransfer(ETM_UPLOAD, u"U2"), S_OK);
    EXPECT_TRUE(frame->WaitFor("OnUploadFinished(U2, -1)"));
}

TEST_F(DtmThread, FrameWithoutNoticesDoesNotBlockTheNextTransfer) {
    // The frame now denies the interface for notices, so the end of U1 cannot be delivered.
    frame->missing = {__uuidof(IDtmEvents)};
    EXPECT_EQ(StartTransfer(ETM_UPLOAD, u"U1"), S_OK);
    // There is no notice to wait for, so time has to do. U1 must have given up its place by then.
    Pause(100);
    frame->missing.clear();
    EXPECT_EQ(StartTransfer(ETM_UPLOAD, u"U2"), S_OK);
    EXPECT_TRUE(frame->WaitFor("OnUploadFinished(U2, -1)"));
}

// --- Live values ----------------------------------------------------------------------------------------

TEST_F(DtmThread, ReadsLiveValuesAgainAndAgain) {
    // Compares whole notes. A read without request data ends in a blank, hence "read 104 " below.
    const auto reads = [&](const char* note) { return std::ranges::count(object->notes, note); };
    // Nothing has been subscribed yet, so there is nothing to remove.
    EXPECT_EQ(object->SendThreadEventRecord(ETM_UPDATE_REMOVE, {TEST_LIVE, 0}), E_FAIL);
    EXPECT_EQ(object->SendThreadEventRecord(ETM_UPDATE_ADD, {TEST_LIVE, 10}), S_OK);
    EXPECT_EQ(object->SendThreadEventRecord(ETM_UPDATE_ADD, {TEST_REFRESH, 10}), S_OK);
    // Reading begins with an interval above zero; 0 ends it, as at the end of this test.
    EXPECT_EQ(object->SetRefreshInterval(5), S_OK);
    EXPECT_TRUE(WaitUntil([&] { return reads("read 104 ") >= 3; }));
    // The answer to this one is reported under another id, which nobody sent.
    EXPECT_EQ(reads("read 105 07"), 1);

    EXPECT_EQ(object->SuspendRefresh(1), S_OK);
    // Lets a read that was already under way finish before the notes are dropped.
    Pause(20);
    object->TakeNotes();
    Pause(50);
    EXPECT_THAT(object->notes, IsEmpty());
    object->SuspendRefresh(0);
    // The test itself gives the answer that was outstanding. This frees the subscription for
    // exactly one more read, which again remains unanswered.
    EXPECT_EQ(Send(ETM_PARAMRESPONSE, CComVariant(DWORD{TEST_REFRESH})), S_OK);
    WaitUntil([&] { return reads("read 105 07") > 0; });
    EXPECT_EQ(reads("read 105 07"), 1);
    EXPECT_EQ(object->SetRefreshInterval(0), S_OK);
}

TEST_F(DtmThread, ReadsNothingMoreOnceSuspended) {
    object->react = [&](const std::string& note) {
        if (note.starts_with("read 104")) object->SuspendRefresh(1);
    };
    EXPECT_EQ(object->SendThreadEventRecord(ETM_UPDATE_ADD, {TEST_LIVE, 10}), S_OK);
    EXPECT_EQ(object->SendThreadEventRecord(ETM_UPDATE_ADD, {TEST_REFRESH, 10}), S_OK);  // due with it
    EXPECT_EQ(object->SetRefreshInterval(20), S_OK);
    WaitUntil([&] { return !object->notes.empty(); });
    Pause(50);
    // One note in all: the suspension comes during the first read, so the thread has to check for
    // it between two reads of the same round, not just at the start of a round.
    EXPECT_THAT(object->notes, ElementsAre(StartsWith("read 104")));
    EXPECT_EQ(object->SetRefreshInterval(0), S_OK);
}

// --- Workers --------------------------------------------------------------------------------------------

// Whatever becomes of a progress text, the next one may follow.
TEST_F(DtmThread, ProgressTextsNeverHoldUpTheNext) {
    const auto texts = std::make_shared<ProgressTexts>();
    // A worker shares ownership of the texts, so a count of 1 means that it has been destroyed.
    const auto isIdle = [&] { return texts.use_count() == 1; };
    const auto send = [&](IUnknown* container) {
        const ProgressTexts::Text text{CComBSTR(u"text"), 5, -1};
        // True tells the caller to start a worker; false means that one is already busy and will
        // take the text along.
        EXPECT_TRUE(texts->Add(text));
        return ExecuteWorkerThread(container, object->GetControllingUnknown(),
                                   std::make_unique<CProgressMessageWorker>(texts, text));
    };
    frame->react = [&](const std::string&) {
        // Just the first notice adds texts. Without this the notice for "next" would add more, and
        // so on without end.
        if (frame->Notices().size() > 1) return;
        // Three texts wait but one is told, the one with mode 0: it replaces the -1 before it and
        // is not displaced by the -1 after it.
        for (const SHORT mode : {-1, 0, -1}) EXPECT_FALSE(texts->Add({CComBSTR(u"next"), 6, mode}));
    };
    EXPECT_EQ(send(static_cast<IFdtContainer*>(frame)), S_OK);
    EXPECT_TRUE(WaitUntil(isIdle));
    frame->react = nullptr;
    EXPECT_THAT(frame->Take(), ElementsAre("OnProgress(P1, text, 5, -1)", "OnProgress(P1, next, 6, 0)"));

    frame->missing = {__uuidof(IDtmEvents)};
    // The notice cannot be delivered, yet the place must be freed. The call of send after this one
    // shows it, as Add has to return true again.
    EXPECT_EQ(send(static_cast<IFdtContainer*>(frame)), S_OK);
    EXPECT_TRUE(WaitUntil(isIdle));

    EXPECT_EQ(send(nullptr), E_FAIL);
    // Asked without waiting: a worker that could not be started must be gone when the call
    // returns.
    EXPECT_TRUE(isIdle());
    EXPECT_EQ(
        ExecuteWorkerThread(static_cast<IFdtContainer*>(frame), object->GetControllingUnknown(), nullptr),
        E_INVALIDARG);
}

// A notice may hold its thread as long as it likes; the others go on, and those that follow need no new one.
TEST_F(DtmThread, WorkersShareAThreadButNeverWaitForEachOther) {
    struct Noting : CWorker {
        Noting(std::vector<DWORD>& threads, HANDLE begun, HANDLE until, HANDLE gone)
            : threads(threads), begun(begun), until(until), gone(gone) {}
        // Signalled on destruction, not at the end of Execute, so whoever waits for it knows that
        // the worker object is finished with.
        ~Noting() override { SetEvent(gone); }
        void Execute(IFdtContainer*, IqoFdtBaseDTM*) override {
            // Written before begun is set. Once the test has seen that signal, a held worker no
            // longer touches the list, and those on the other thread can add to it.
            threads.push_back(GetCurrentThreadId());
            SetEvent(begun);
            if (until) WaitWithMessagePump(until, 20000);
        }
        std::vector<DWORD>& threads;
        const HANDLE begun, until, gone;
    };
    // The auto-reset events let one wait through for each signal, which suits a series of workers.
    // The release event is a manual-reset one and stays set.
    const HANDLE gone = CreateEvent(nullptr, FALSE, FALSE, nullptr);
    const HANDLE goneLater = CreateEvent(nullptr, FALSE, FALSE, nullptr);
    const HANDLE release = CreateEvent(nullptr, TRUE, FALSE, nullptr);
    const HANDLE begun = CreateEvent(nullptr, FALSE, FALSE, nullptr);
    const ScopeExit close([&] {
        for (const HANDLE event : {gone, goneLater, release, begun}) CloseHandle(event);
    });
    // The list and the events are declared before the worker thread object and so are destroyed
    // after it, because workers refer to them until their end.
    std::vector<DWORD> threads;
    WorkerThread workers;
    const auto start = [&](HANDLE until, HANDLE end) {
        return workers.Execute(static_cast<IFdtContainer*>(frame), object->GetControllingUnknown(),
                               std::make_unique<Noting>(threads, begun, until, end));
    };
    const auto runFive = [&] {
        for (int i = 0; i < 5; ++i) {
            EXPECT_EQ(start(nullptr, gone), S_OK);
            // Each worker must be gone before the next is started, so the next can find its thread
            // free.
            EXPECT_TRUE(WaitWithMessagePump(gone, 10000));
            // Quick workers set begun as well. Left set, it would let the wait for the held worker
            // pass before that one has started.
            ResetEvent(begun);
        }
    };
    runFive();
    EXPECT_EQ(start(release, goneLater), S_OK);
    EXPECT_TRUE(WaitWithMessagePump(begun, 10000));
    runFive();
    SetEvent(release);
    EXPECT_TRUE(WaitWithMessagePump(goneLater, 10000));
    // Five, one held and five more make 11 runs. The held one occupies the first thread, so the
    // last five share a second, which gives two thread ids.
    EXPECT_EQ(threads.size(), 11u);
    EXPECT_EQ(std::set(threads.begin(), threads.end()).size(), 2u);
}
