// The communication client between the parts of a DTM object and its connections.

#include "tests/dtm/dtm_fixture.h"
#include "tests/toolkit/fixtures/HartDtm.h"
#include "toolkit/communication/qoFDT_GenericCommClientImpl.h"
#include "toolkit/include/ScopeExit.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Joins a HART DTM with the communication client. The overrides are the client's view of its DTM:
// state and release flag come from members that a test sets, and events and questions end up in
// the notes instead of in a frame.
class ClientDtm : public HartDtm, public CqoFDT_GenericCommClientImpl, public ActiveXContainerStub {
public:
    BEGIN_COM_MAP(ClientDtm)
    COM_INTERFACE_ENTRY_CHAIN(HartDtm)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_GenericCommClientImpl)
    COM_INTERFACE_ENTRY(IqoFdtActiveXContainer)
    END_COM_MAP()

    LONG userAnswer = 6;  // Yes
    bool releasing = false;

    // Both bases need this answer. Passing on HartDtm's keeps one COM identity for the whole
    // object.
    IUnknown* GetControllingUnknown() override { return HartDtm::GetControllingUnknown(); }
    const DtmProfile& Profile() const override { return TestProfile(); }
    LONG State() const override { return state; }
    IFdtContainer* Frame() const override { return nullptr; }
    DWORD UserLevel() const override { return 4; }
    DWORD OperationPhase() const override { return 0; }
    bool PrivateDialogsEnabled() const override { return true; }
    bool IsDataSetLocked() const override { return false; }
    bool IsReleasing() const override { return releasing; }
    // Only noted, not carried out: a test that expects the DTM to go offline sees the request,
    // while the state stays as it was.
    HRESULT SendThreadEvent(DWORD code, const VARIANT&) override {
        Note("thread event " + std::to_string(code));
        return S_OK;
    }
    HRESULT RunParamAction(DWORD id, DWORD kind) override { return HartDtm::RunParamAction(id, kind); }
    HRESULT FireErrorDevParResponse(VARIANT, BSTR, VARIANT) override { return S_OK; }
    HRESULT FireActiveXMessage(VARIANT, VARIANT) override { return S_OK; }
    HRESULT UserMessage(BSTR text, BSTR, VARIANT, LONG* answer) override {
        // No dialog appears. The text is kept for the test and the prepared answer is given at
        // once: 6 is Yes, 7 is No.
        Note("asked " + ToUtf8(ViewOf(text)));
        *answer = userAnswer;
        return S_OK;
    }
    CqoFDT_HartProtocolImpl& HartProtocol() override { return m_protocol; }
    using CqoFDTXMLHandlerImpl::InitializeSchemaCache;

protected:
    // A document that the schemas reject fails whichever test caused it.
    void ReportXmlProblem(const std::string& text) override { ADD_FAILURE() << text; }
    std::span<const char16_t* const> SchemaFiles() const override {
        static constexpr const char16_t* kFiles[] = {u"FDTDataTypesSchema.xml"};
        return kFiles;
    }

private:
    CqoFDT_HartProtocolImpl m_protocol{TestProfile()};
};

class Communication : public DtmTest {
protected:
    Communication() {
        object->InitializeSchemaCache(CComBSTR(frame->schemaFolder));
        object->state = dsCOMMUNICATIONSET;
        // The hex digits are an IEEE float with the high byte first: 0x40F00000 has exponent 129,
        // thus 2 to the power of 2, and mantissa 1.875, which makes 7.5. In the same way 40A00000
        // is 1.25 times 4, or 5.
        channel->answer = [](int, const std::string&) { return "40F00000"; };  // 7.5
        EXPECT_EQ(object->SetExternalCommunication(channel), S_OK);
    }
    ~Communication() override {
        channel->Abort();
        // Set before the channel is taken away, so that the client finds IsReleasing() true while
        // it lets go of its connections.
        object->releasing = true;
        object->SetExternalCommunication(nullptr);
        PlatformClock::SetSpeed(1);
    }

    HRESULT GoOnline() {
        // The client goes online only from this state. The DTM's state machine is not part of the
        // test, so the step is made by hand.
        object->state = dsGOINGONLINE;
        return object->GoOnline(&done);
    }
    LONG Connections() {
        // Starts at a value that is no count, so that a failed call cannot pass for "no
        // connections".
        LONG count = -1;
        object->GetConnectionCount(&count);
        return count;
    }

    const CComPtr<ClientDtm> object = HartDtm::Create<ClientDtm>(TestProfile());
    const CComPtr<ScriptedChannel> channel = ScriptedChannel::Create();
    VARIANT_BOOL done = VARIANT_FALSE;
};

}  // namespace

TEST_F(Communication, MovesTheDtmOnlineAndOffline) {
    EXPECT_EQ(object->GoOnline(&done), E_FAIL);  // nobody asked for it
    EXPECT_EQ(GoOnline(), S_OK);
    EXPECT_TRUE(done);
    EXPECT_EQ(object->state, dsONLINE);
    EXPECT_EQ(Connections(), 1);

    // Being online is not enough: the DTM must first be in the state of going offline, just as it
    // had to be going online above.
    EXPECT_EQ(object->GoOffline(&done), E_FAIL);
    object->state = dsGOINGOFFLINE;
    EXPECT_EQ(object->GoOffline(&done), S_OK);
    EXPECT_TRUE(done);
    EXPECT_EQ(object->state, dsCOMMUNICATIONSET);
    EXPECT_EQ(Connections(), 0);
}

TEST_F(Communication, RefusedAttemptsLeaveOneConnection) {
    channel->connect = ScriptedChannel::Connect::Refuse;
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(GoOnline(), E_FAIL);
        EXPECT_FALSE(done);
        // The connection made for the first attempt is kept and used again. If each attempt added
        // its own, the count would reach 3 here.
        EXPECT_EQ(Connections(), 1);
    }
    channel->connect = ScriptedChannel::Connect::Accept;
    EXPECT_EQ(GoOnline(), S_OK);
    EXPECT_EQ(Connections(), 1);

    // The next channel gets connections of its own.
    object->SetExternalCommunication(ScriptedChannel::Create());
    EXPECT_EQ(Connections(), 0);
}

TEST_F(Communication, ServesAToolThatConnectsAgain) {
    GoOnline();
    CComPtr<IUnknown> connection;
    ASSERT_EQ(object->GetConnectionByIndex(0, &connection), S_OK);
    // The tool keeps its own reference, so the connection object outlives its entry in the
    // client's list; the last check depends on that.
    const CComQIPtr<IqoFdtHartServiceInterface> tool(connection);
    CComBSTR error;
    for (int i = 0; i < 2; ++i) {
        EXPECT_EQ(tool->Disconnect(&error), S_OK);
        EXPECT_EQ(object->state, dsCOMMUNICATIONSET);
        // A tool that disconnects takes the DTM offline but leaves the connection listed, ready
        // for Connect. Only GoOffline further down removes it.
        EXPECT_EQ(Connections(), 1);
        EXPECT_EQ(tool->Connect(0, &error), S_OK) << ToUtf8(error.View());
        EXPECT_EQ(object->state, dsONLINE);
    }
    object->state = dsGOINGOFFLINE;
    EXPECT_EQ(object->GoOffline(&done), S_OK);
    EXPECT_EQ(Connections(), 0);
    EXPECT_EQ(tool->Connect(0, &error), S_FALSE) << "the channel is the frame's again";
}

TEST_F(Communication, LostLineTakesTheDtmOffline) {
    GoOnline();
    channel->answer = [&](int, const std::string&) -> std::optional<std::string> {
        // The line breaks in the middle of a request, while the blocking read is still waiting for
        // this very answer.
        channel->Abort();
        return {};
    };
    EXPECT_EQ(object->SendBlockingReadRequest(CComVariant(DWORD{TEST_RANGE}), &done), E_ABORT);
    EXPECT_EQ(object->state, dsCOMMUNICATIONSET);
    EXPECT_EQ(Connections(), 0);
    CComVariant value;
    // With the connection gone a direct read fails at once, instead of reporting an abort as the
    // interrupted request did.
    EXPECT_EQ(object->DirectReadDeviceParameter(CComVariant(DWORD{TEST_RANGE}), value.Out()), E_FAIL);
    // The channel itself is still set, so going online again needs no new one.
    EXPECT_EQ(GoOnline(), S_OK);
    EXPECT_EQ(object->state, dsONLINE);
}

TEST_F(Communication, FindsTheConnectionOfAParameter) {
    // The codes tell the reasons apart: E_UNEXPECTED when there is no connection, E_FAIL below for
    // a parameter that cannot be read although the DTM is online.
    EXPECT_EQ(object->SendBlockingReadRequest(CComVariant(DWORD{TEST_RANGE}), &done), E_UNEXPECTED);
    GoOnline();
    EXPECT_EQ(object->SendBlockingReadRequest(CComVariant(DWORD{TEST_RANGE}), &done), S_OK);
    EXPECT_EQ(object->Displayed(TEST_RANGE), "7.5");
    EXPECT_EQ(object->SendBlockingReadRequest(CComVariant(DWORD{TEST_HOLDS}), &done), E_FAIL);

    CComVariant names, none;
    CComBSTR name;
    CComPtr<IUnknown> connection;
    EXPECT_EQ(object->GetConnectionNames(CComBSTR(TestProfile().protocolId), names.Out()), S_OK);
    ASSERT_EQ(names.vt, VT_ARRAY | VT_VARIANT);
    // An unknown protocol is no error: S_FALSE, and the result stays empty instead of becoming an
    // array without elements.
    EXPECT_EQ(object->GetConnectionNames(CComBSTR(u"another"), none.Out()), S_FALSE);
    EXPECT_EQ(none.vt, VT_EMPTY);
    // Indexes start at 0 and there is one connection, so 1 is already out of range.
    EXPECT_EQ(object->GetConnectionByIndex(1, &connection), DISP_E_OVERFLOW);
}

TEST_F(Communication, CancelsTheTransferOfThatName) {
    // TEST_HOLDS cannot be read on its own, as the test before shows, yet the list that contains
    // it is read successfully.
    object->AddList(u"Values", {TEST_HOLDS, TEST_RANGE});
    const CComVariant list(u"Values");
    const CComBSTR id(u"transfer");
    EXPECT_EQ(object->ReadParameterListFromDevice(list, id, 1, &done), E_FAIL);  // not online
    GoOnline();
    EXPECT_EQ(object->ReadParameterListFromDevice(list, id, 1, &done), S_OK);
    EXPECT_EQ(object->Stored(TEST_RANGE), "7.5");

    channel->answer = [&](int, const std::string&) {
        VARIANT_BOOL cancelled = VARIANT_FALSE;
        // Called from within the answer, so the transfer is under way. A foreign name must not
        // stop it; its own name does.
        EXPECT_EQ(object->CancelAction(CComBSTR(u"another"), &cancelled), S_FALSE);
        EXPECT_EQ(object->CancelAction(id, &cancelled), S_OK);
        EXPECT_TRUE(cancelled);
        return "40A00000";
    };
    EXPECT_EQ(object->ReadParameterListFromDevice(list, id, 1, &done), E_ABORT);
    EXPECT_FALSE(done);
    // The answer that came with the cancellation was 5. The stored value is still that of the
    // first transfer, so an aborted one leaves nothing behind.
    EXPECT_EQ(object->Stored(TEST_RANGE), "7.5");
    // Once the transfer has ended its name is forgotten, and there is nothing left to cancel.
    EXPECT_EQ(object->CancelAction(id, &done), S_FALSE);
}

// --- Is it the right device? ----------------------------------------------------------------------------

TEST_F(Communication, AsksBeforeItStaysWithAnotherDevice) {
    GoOnline();
    const auto status = [&] {
        CComVariant value;
        object->GetDeviceVerificationStatus(value.Out(), &done);
        return value.ulVal;
    };
    const auto verify = [&] {
        // Each run starts from an unknown status and without old notes, so what is checked
        // afterwards comes from this run alone.
        object->SetDeviceVerificationStatus(CComVariant(DWORD{VERIFICATION_UNKNOWN}), &done);
        object->TakeNotes();
        return object->VerifyDevice(&done);
    };
    EXPECT_EQ(verify(), S_OK);  // nothing to compare

    // The device must answer the default.
    object->AddList((std::u16string(u"DeviceVerification\\") + TestProfile().protocolId).c_str(),
                    {TEST_RANGE, 5000});
    channel->answer = [](int, const std::string&) { return "40A00000"; };  // 5
    EXPECT_EQ(verify(), S_OK);
    EXPECT_EQ(status(), DWORD{VERIFICATION_PASSED});

    channel->answer = [](int, const std::string&) { return "40F00000"; };
    // The device now says 7.5 where the default is 5. The user is asked and, with the prepared
    // Yes, the DTM does not stay: S_FALSE, and an event as the last note.
    EXPECT_EQ(verify(), S_FALSE);
    EXPECT_FALSE(done);
    EXPECT_EQ(status(), DWORD{VERIFICATION_FAILED});
    EXPECT_THAT(object->notes, Contains(HasSubstr("Range: \t'5' \t<>\t'7.5'\n")));
    EXPECT_EQ(object->notes.back(), "thread event 11");  // goes offline

    object->userAnswer = 7;  // No: stay connected
    // The same difference, but a No makes the result a success and the DTM remains connected.
    EXPECT_EQ(verify(), S_OK);
    EXPECT_TRUE(done);

    // The device is silent from here on; at this speed the wait for it is short.
    PlatformClock::SetSpeed(100);
    channel->answer = nullptr;
    verify();
    // A parameter that cannot be read is listed as well, with the failure in place of the two
    // values.
    EXPECT_THAT(object->notes, Contains(HasSubstr("Range: read failed\n\n")));
}
