// A DTM object from its creation to its release, as the frame sees it.

#include "tests/dtm/dtm_fixture.h"
#include "tests/toolkit/fixtures/StandInPage.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/qoFDT_ValueLists.h"
#include "toolkit/values/qoFDT_ArrayElements.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

using LifeCycle = DtmTest;

TEST_F(LifeCycle, TellsTheFrameInOrder) {
    ASSERT_TRUE(dtm.Create() && dtm.InitNew() && dtm.Environment() && dtm.ChooseDeviceType());
    // Nothing may be told before Config: the frame hears of a DTM once it is configured.
    EXPECT_THAT(frame->Take(), IsEmpty());
    ASSERT_TRUE(dtm.Config());
    // Notices may arrive after the call has returned, so this one is waited for before the next
    // step; otherwise the order below would depend on timing.
    ASSERT_TRUE(frame->WaitFor("OnFunctionChanged"));
    ASSERT_TRUE(SetValue(dtm, TEST_RANGE, 7.0f));
    ASSERT_FALSE(dtm.Save().empty());
    ASSERT_TRUE(frame->WaitFor("OnParameterChanged"));
    const CComPtr<ScriptedChannel> channel = ScriptedChannel::Create();
    ASSERT_TRUE(dtm.SetCommunication(channel));
    ASSERT_TRUE(dtm.ReleaseCommunication());
    ASSERT_TRUE(dtm.PrepareToRelease());
    // A complete list: setting and releasing the communication adds nothing to it while nobody
    // holds the DTM online.
    EXPECT_THAT(frame->Take(),
                ElementsAre("OnFunctionChanged(P1)", "SaveRequest(P1)",
                            testing::StartsWith("OnParameterChanged(P1, <?xml version=\"1.0\"?> \r\n"
                                                "<OnParameterChangedDocument> \r\n\t<PARAMETERS>"),
                            "OnPreparedToRelease(P1)"));
    EXPECT_EQ(StateOf(dtm), dsZOMBIE);
}

// Every method in every state that needs no device: refused calls answer FALSE and change nothing.
TEST_F(LifeCycle, RefusesCallsAtTheWrongTime) {
    using Call = std::function<HRESULT(DtmInstance&, VARIANT_BOOL*)>;
    // Offered in states that must refuse it; entering dsCOMMUNICATIONSET uses the separate channel
    // further down.
    const CComPtr<ScriptedChannel> channel = ScriptedChannel::Create();
    const struct {
        const char* name;
        // States in which no refusal is expected. There the method is called without a result
        // pointer and not a second time, as a success would change the state.
        std::set<LONG> allowed;
        // Answer to a null result pointer, the same in all states below, allowed or not.
        HRESULT withoutResult;
        Call call;
        // Default for rows that leave it out. Config and SetLanguage set S_OK instead and refuse
        // through the FALSE in the result alone.
        HRESULT refusal = S_FALSE;
    } methods[] = {
        {"Environment",
         {dsNEWCREATED, dsEXISTINGCREATED},
         E_INVALIDARG,
         [&](DtmInstance& d, VARIANT_BOOL* r) { return d.dtm->Environment(CComBSTR(u"P1"), frame, r); }},
        {"InitNew",
         {dsNEWENABLED},
         E_POINTER,
         [](DtmInstance& d, VARIANT_BOOL* r) { return d.dtm->InitNew(d.DeviceType(), r); }},
        {"Config",
         {dsRUNNING},
         E_INVALIDARG,
         [](DtmInstance& d, VARIANT_BOOL* r) { return d.dtm->Config(nullptr, r); },
         S_OK},
        {"SetCommunication",
         {dsCONFIGURED},
         E_INVALIDARG,
         [&](DtmInstance& d, VARIANT_BOOL* r) { return d.dtm->SetCommunication(channel, r); }},
        {"PrepareToReleaseCommunication",
         {dsCOMMUNICATIONSET},
         E_INVALIDARG,
         [](DtmInstance& d, VARIANT_BOOL* r) { return d.dtm->PrepareToReleaseCommunication(r); }},
        {"ReleaseCommunication",
         {dsCOMMUNICATIONSET},
         E_POINTER,
         [](DtmInstance& d, VARIANT_BOOL* r) { return d.dtm->ReleaseCommunication(r); }},
        {"PrepareToDelete",
         {dsCONFIGURED},
         E_POINTER,
         [](DtmInstance& d, VARIANT_BOOL* r) { return d.dtm->PrepareToDelete(r); }},
        {"PrepareToRelease",
         {dsNEWENABLED, dsCONFIGURED, dsDESTROYED},
         E_INVALIDARG,
         [](DtmInstance& d, VARIANT_BOOL* r) { return d.dtm->PrepareToRelease(r); }},
        {"SetLanguage",
         {dsRUNNING, dsCONFIGURED, dsCOMMUNICATIONSET},
         E_POINTER,
         [](DtmInstance& d, VARIANT_BOOL* r) { return d.dtm->SetLanguage(1033, r); },
         S_OK},
        {"PrivateDialogEnabled",
         {dsCONFIGURED, dsCOMMUNICATIONSET},
         E_INVALIDARG,
         [](DtmInstance& d, VARIANT_BOOL* r) { return d.dtm->PrivateDialogEnabled(VARIANT_TRUE, r); }},
    };

    const CComPtr<ScriptedChannel> connected = ScriptedChannel::Create();
    // Each row leads a freshly created instance into its state. The helper InitNew begins a new
    // data set and leads to dsNEWCREATED; dtm->InitNew in the table above takes a device type and
    // belongs to dsNEWENABLED.
    const struct {
        LONG state;
        std::function<bool(DtmInstance&)> enter;
    } states[] = {
        {dsUP, [](DtmInstance&) { return true; }},
        {dsNEWCREATED, [](DtmInstance& d) { return d.InitNew(); }},
        {dsNEWENABLED, [](DtmInstance& d) { return d.InitNew() && d.Environment(); }},
        {dsRUNNING, [](DtmInstance& d) { return d.InitNew() && d.Environment() && d.ChooseDeviceType(); }},
        {dsCONFIGURED,
         [](DtmInstance& d) { return d.InitNew() && d.Environment() && d.ChooseDeviceType() && d.Config(); }},
        {dsCOMMUNICATIONSET,
         [&](DtmInstance& d) {
             return d.InitNew() && d.Environment() && d.ChooseDeviceType() && d.Config() &&
                    d.SetCommunication(connected);
         }},
        {dsZOMBIE, [](DtmInstance& d) { return d.InitNew() && d.Environment() && d.PrepareToRelease(); }},
    };
    for (const auto& [state, enter] : states) {
        for (const auto& method : methods) {
            // Seven states and ten methods make 70 instances; a fresh one for each pair keeps one
            // call from influencing the next.
            DtmInstance instance = NewInstance();
            ASSERT_TRUE(instance.Create() && enter(instance));
            ASSERT_EQ(StateOf(instance), state);
            EXPECT_EQ(method.call(instance, nullptr), method.withoutResult) << method.name;
            if (!method.allowed.contains(state)) {
                // Starts as TRUE, so the refusal has to write FALSE itself.
                VARIANT_BOOL done = VARIANT_TRUE;
                EXPECT_EQ(method.call(instance, &done), method.refusal)
                    << method.name << " in state " << state;
                EXPECT_EQ(done, VARIANT_FALSE) << method.name << " in state " << state;
                EXPECT_EQ(StateOf(instance), state) << method.name;
            }
            // PrepareToRelease is refused while running or with communication set, so both are
            // first led to dsCONFIGURED.
            if (state == dsCOMMUNICATIONSET) instance.ReleaseCommunication();
            if (state == dsRUNNING) instance.Config();
            instance.PrepareToRelease();
        }
    }
}

TEST_F(LifeCycle, TakesOnlyItsOwnDeviceTypes) {
    ASSERT_TRUE(dtm.Create() && dtm.InitNew() && dtm.Environment());
    VARIANT_BOOL done = VARIANT_TRUE;
    CComBSTR other(dtm.DeviceType(0));
    std::u16string text(other.View());
    // Still well formed, but with a name that the DTM does not have; the document after it breaks
    // off inside its first tag.
    text.replace(text.find(u"First"), 5, u"Other");
    EXPECT_EQ(dtm.dtm->InitNew(CComBSTR(text), &done), S_FALSE);
    EXPECT_EQ(done, VARIANT_FALSE);
    EXPECT_EQ(dtm.dtm->InitNew(CComBSTR(u"<FDT"), &done), S_FALSE);
    // Both refusals must leave the state alone, or the right type could not be chosen afterwards.
    EXPECT_EQ(StateOf(dtm), dsNEWENABLED);
    EXPECT_TRUE(dtm.ChooseDeviceType(1)) << "its name holds quotes";
}

TEST_F(LifeCycle, GoesOnAfterAFrameThatLacksSomething) {
    ASSERT_TRUE(dtm.Create() && dtm.InitNew());
    // The frame now denies having IDtmEvents. Attaching must fail without leaving anything half
    // done, because the same instance is attached successfully once the list is cleared.
    frame->missing = {__uuidof(IDtmEvents)};
    EXPECT_FALSE(dtm.Environment());
    frame->missing.clear();
    EXPECT_FALSE(dtm.Environment2(u"2")) << "a version that nobody knows";
    EXPECT_EQ(StateOf(dtm), dsNEWCREATED);
    EXPECT_TRUE(dtm.Environment());
    EXPECT_TRUE(dtm.ChooseDeviceType());
}

TEST_F(LifeCycle, KeepsEarlyErrorsUntilTheFrameListens) {
    ASSERT_TRUE(dtm.Create());
    const auto core = dtm.As<IqoFdtBaseDTM>();
    // The argument carries a percent sign of its own; it is plain text and must not be read as a
    // format.
    core->ReportError("%s", "first %n");
    // Longer than a message may be: 5000 characters go in, 4095 arrive.
    core->ReportError("%ls", std::u16string(5000, u'x').c_str());
    ASSERT_TRUE(dtm.InitNew() && dtm.Environment());
    EXPECT_FALSE(frame->Has("OnErrorMessage"));
    // Waits for the second message, since by then the first has arrived too.
    ASSERT_TRUE(dtm.ChooseDeviceType() && frame->WaitFor("OnErrorMessage(P1, xxx"));
    const auto notices = frame->Take();
    EXPECT_THAT(notices, ElementsAre("OnErrorMessage(P1, first %n)",
                                     "OnErrorMessage(P1, " + std::string(4095, 'x') + ")"));
}

TEST_F(LifeCycle, LetsObserversChangeLess) {
    ASSERT_TRUE(dtm.Create() && dtm.InitNew() && dtm.Environment() && dtm.ChooseDeviceType());
    // Asks by id for the status; the outputs that are not needed are null.
    const auto modifiable = [&](DWORD id) {
        DWORD status = 0;
        CComVariant value;
        dtm.As<IqoFdtParameterHandler4>()->GetParameterInfoById(id, &value, nullptr, nullptr, nullptr,
                                                                nullptr, nullptr, &status);
        return (status & PS_MODIFIABLE) != 0;
    };
    ASSERT_TRUE(dtm.Config(u"observer"));
    EXPECT_FALSE(modifiable(TEST_ADDRESS));
    EXPECT_TRUE(modifiable(TEST_RANGE));

    // The flag is stored with the data set, and must come back for those who may.
    const Bytes stored = dtm.Save();
    ASSERT_TRUE(dtm.PrepareToRelease());
    // The same object starts again with Load in place of InitNew, now for a user role that may
    // change the address.
    ASSERT_TRUE(dtm.Load(stored) && dtm.Environment() && dtm.Config(u"planningEngineer"));
    EXPECT_TRUE(modifiable(TEST_ADDRESS));
}

TEST_F(LifeCycle, SpeaksTheUsersLanguage) {
    const auto texts = [](const DtmInstance& instance) {
        const auto info = instance.As<IqoFdtParameterInfo>();
        CComVariant name, modes;
        info->GetParameterAttribute(CComVariant(DWORD{TEST_RANGE}), CComVariant(DWORD{PA_NAME}), &name);
        info->GetParameterAttribute(CComVariant(DWORD{TEST_MODE}), CComVariant(DWORD{PA_ENUM_RANGE}), &modes);
        std::string all = ToUtf8(ViewOf(name.bstrVal));
        // Name and choices end up in one string, such as "Range, 0;off, 1;on, 2;automatic", so one
        // comparison covers both.
        for (const BSTR entry : ArrayElements<BSTR>(modes, VT_BSTR)) all += ", " + ToUtf8(ViewOf(entry));
        return all;
    };
    constexpr char kEnglish[] = "Range, 0;off, 1;on, 2;automatic";
    constexpr char kGerman[] = "Bereich, 0;aus, 1;ein, 2;automatic";
    DtmInstance other = NewInstance(u"P2");
    ASSERT_TRUE(dtm.CreateConfigured() && other.CreateConfigured());
    VARIANT_BOOL done = VARIANT_FALSE;
    ASSERT_EQ(dtm.dtm->SetLanguage(1031, &done), S_OK);
    EXPECT_EQ(done, VARIANT_TRUE);
    EXPECT_EQ(texts(dtm), kGerman);
    // The language belongs to an instance, not to the process.
    EXPECT_EQ(texts(other), kEnglish);
    ASSERT_EQ(other.dtm->SetLanguage(1031, &done), S_OK);
    EXPECT_EQ(texts(other), kGerman);

    // A translated text is no format.
    frame->Take();
    // This document cannot be taken, which makes the DTM report a translated error. Its text holds
    // "100 %" and "%s", which must arrive as they stand.
    EXPECT_EQ(
        dtm.As<IDtmParameter>()->SetParameters(nullptr, CComBSTR(u"<?xml version=\"1.0\"?><FDT/>"), &done),
        S_FALSE);
    EXPECT_TRUE(frame->WaitFor("OnErrorMessage(P1, 100 % falsch: %s)"));

    ASSERT_EQ(dtm.dtm->SetLanguage(1036, &done), S_OK) << "a language that the file lacks";
    EXPECT_EQ(done, VARIANT_FALSE);
    LCID language = 0;
    dtm.As<IqoFdtBaseDTM>()->GetCurLanguageId(&language);
    // After the failure the language is 1033 (English), not the 1031 (German) set before.
    EXPECT_EQ(language, 1033u);
    EXPECT_TRUE(dtm.PrepareToRelease() && other.PrepareToRelease());
}

// --- The end --------------------------------------------------------------------------------------------

// The frame may let go of its last reference when it hears that the DTM is prepared.
TEST_F(LifeCycle, SurvivesItsReleaseInsideTheNotice) {
    ASSERT_TRUE(dtm.CreateConfigured());
    // A plain pointer without a reference of its own. The callback releases the last one during
    // the call, so the DTM must keep itself alive until PrepareToRelease has returned.
    IDtm* last = dtm.dtm;
    frame->react = [&](const std::string& notice) {
        if (notice.starts_with("OnPreparedToRelease(")) dtm.dtm.Release();
    };
    VARIANT_BOOL done = VARIANT_FALSE;
    EXPECT_EQ(last->PrepareToRelease(&done), S_OK);
    EXPECT_EQ(done, VARIANT_TRUE);
    // Shows that the callback has really run.
    EXPECT_FALSE(dtm.dtm);
}

// The frame may call the DTM from inside a notice, which keeps the DTM's thread busy until the call returns.
TEST_F(LifeCycle, DoesNotWaitForTheNoticeThatItIsCalledFrom) {
    ASSERT_TRUE(dtm.CreateConfigured());
    ASSERT_TRUE(frame->WaitFor("OnFunctionChanged"));
    // Speeds up the platform's clock, and with it the waits that depend on it; ScopeExit restores
    // it even when an ASSERT leaves the test early.
    PlatformClock::SetSpeed(100);
    const ScopeExit normalSpeed([] { PlatformClock::SetSpeed(1); });
    const auto core = dtm.As<IqoFdtBaseDTM>();
    bool released = false;
    frame->react = [&](const std::string& notice) {
        // The "begin" notice calls back without a text, which gives the second OnProgress notice
        // awaited below; a DTM that waited for the first to finish would be stuck here.
        if (notice.starts_with("OnProgress(P1, begin")) core->SendProgress(nullptr, 0, VARIANT_FALSE);
        // Even the release is allowed from inside a notice; the variable keeps the answer of that
        // inner call.
        if (notice.starts_with("OnErrorMessage")) released = dtm.PrepareToRelease();
    };
    core->SendProgress(CComBSTR(u"begin"), 0, VARIANT_TRUE);
    EXPECT_TRUE(frame->WaitFor("OnProgress(P1, , 0, 0)", 60000));
    PlatformClock::SetSpeed(1);
    core->ReportError("an error");
    EXPECT_TRUE(frame->WaitFor("OnPreparedToRelease(", 5000));
    EXPECT_TRUE(released);
}

TEST_F(LifeCycle, AsksBeforeItClosesUserInterfaces) {
    ASSERT_TRUE(dtm.CreateConfigured());
    const CComPtr<StandInPage> page = StandInPage::Create();
    const CComQIPtr<IqoFdtActiveX4> control(page.p);
    const auto pages = dtm.As<IqoFdtActiveXContainer>();
    // An open page is registered under A1. While it stands, PrepareToDelete refuses and
    // PrepareToRelease asks the user first.
    ASSERT_EQ(pages->SetActiveX(CComBSTR(u"A1"), control), S_OK);
    VARIANT_BOOL done = VARIANT_TRUE;
    EXPECT_EQ(dtm.dtm->PrepareToDelete(&done), S_FALSE);

    frame->dialogAnswer = u"buttonNo";
    EXPECT_FALSE(dtm.PrepareToRelease());
    frame->dialogAnswer = u"buttonYes";
    // The user agrees, but the frame leaves the page open: consent alone is not enough.
    frame->closesUserInterfaces = false;
    EXPECT_FALSE(dtm.PrepareToRelease());
    EXPECT_EQ(StateOf(dtm), dsCONFIGURED);

    frame->closesUserInterfaces = true;
    // Plays a frame that obeys: the page is gone once SetActiveX gets null under the same name.
    frame->react = [&](const std::string& notice) {
        if (notice == "CloseActiveXControlRequest(A1)") pages->SetActiveX(CComBSTR(u"A1"), nullptr);
    };
    EXPECT_TRUE(dtm.PrepareToRelease());
    EXPECT_THAT(page->states, ElementsAre(dsCONFIGURED)) << "closed before the state changed";
}

TEST_F(LifeCycle, BeginsANewLifeWithoutTheOldValues) {
    ASSERT_TRUE(dtm.CreateConfigured());
    ASSERT_TRUE(SetValue(dtm, TEST_RANGE, 9.0f));
    ASSERT_TRUE(dtm.PrepareToRelease());
    // The same object is used again after its release; the 9.0 of its first life must give way to
    // the default 5.0.
    ASSERT_TRUE(dtm.InitNew() && dtm.Environment() && dtm.ChooseDeviceType() && dtm.Config());
    EXPECT_EQ(Value(dtm, TEST_RANGE), CComVariant(5.0f));
    EXPECT_TRUE(dtm.PrepareToRelease());
}

TEST_F(LifeCycle, BeginsANewLifeWithoutTheOldLockAndTransaction) {
    ASSERT_TRUE(dtm.CreateConfigured());
    const auto open = [&] {
        VARIANT_BOOL done = VARIANT_FALSE;
        dtm.As<IqoFdtAuditTrail>()->EnableTransaction(VARIANT_TRUE, &done);
    };
    open();
    VARIANT_BOOL done = VARIANT_FALSE;
    dtm.As<IFdtEvents>()->OnLockDataSet(CComBSTR(u"P2"), CComBSTR(u"user"), &done);
    // Taken in the first life, to be offered in the second.
    CComBSTR document;
    ASSERT_EQ(dtm.As<IDtmParameter>()->GetParameters(nullptr, &document), S_OK);
    ASSERT_TRUE(dtm.PrepareToRelease());

    ASSERT_TRUE(dtm.InitNew() && dtm.Environment() && dtm.ChooseDeviceType() && dtm.Config());
    frame->Take();
    open();
    // If the old transaction had survived, opening would change nothing and the frame would hear
    // nothing.
    EXPECT_TRUE(frame->Has("OnStartTransaction(P1"));
    // Would be refused if the lock of P2 were still remembered.
    EXPECT_EQ(dtm.As<IDtmParameter>()->SetParameters(nullptr, document, &done), S_OK);
    EXPECT_TRUE(done) << "locked by nobody";
    EXPECT_TRUE(dtm.PrepareToRelease());
}

// --- Online ---------------------------------------------------------------------------------------------

TEST_F(LifeCycle, GoesOnlineForThoseWhoHoldIt) {
    ASSERT_TRUE(dtm.CreateConfigured());
    const auto hold = dtm.As<IDtmOnlineHold>();
    EXPECT_EQ(hold->ReleaseOnline(), E_UNEXPECTED);
    // Holds are counted: two taken and one given back leave 1, which TEST_HOLDS shows.
    ASSERT_EQ(hold->HoldOnline(), S_OK);
    ASSERT_EQ(hold->HoldOnline(), S_OK);
    ASSERT_EQ(hold->ReleaseOnline(), S_OK);
    EXPECT_EQ(Value(dtm, TEST_HOLDS), CComVariant(DWORD{1}));

    const CComPtr<ScriptedChannel> channel = ScriptedChannel::Create();
    ASSERT_TRUE(dtm.SetCommunication(channel));
    // One hold is left, so setting the communication takes the DTM online at once.
    EXPECT_EQ(StateOf(dtm), dsONLINE);
    VARIANT_BOOL done = VARIANT_FALSE;
    EXPECT_EQ(dtm.dtm->ReleaseCommunication(&done), S_FALSE) << "still online";
    // Going offline may outlast the call, so the notice is awaited before ReleaseCommunication,
    // which was refused while online.
    ASSERT_EQ(dtm.dtm->PrepareToReleaseCommunication(&done), S_OK);
    ASSERT_TRUE(frame->WaitFor("OnPreparedToReleaseCommunication"));
    ASSERT_TRUE(dtm.ReleaseCommunication());
    ASSERT_TRUE(dtm.PrepareToRelease());
    // The -1 is VARIANT_TRUE and stands for online, 0 for offline.
    EXPECT_THAT(
        frame->Take(),
        ElementsAre("OnFunctionChanged(P1)", "OnOnlineStateChanged(P1, -1)", "OnOnlineStateChanged(P1, 0)",
                    "OnPreparedToReleaseCommunication(P1)", "OnPreparedToRelease(P1)"));
}

TEST_F(LifeCycle, ComparesConfiguredValuesWithTheDevice) {
    ASSERT_TRUE(dtm.CreateConfigured());
    const auto lists = dtm.As<IqoFDTParamList>();
    const CComVariant none, outer(u"Checked"), inner(u"Part");
    CComVariant id;
    VARIANT_BOOL done = VARIANT_FALSE;
    SingleIdArray(TEST_RANGE, &id);
    // The parameter stands in a list inside the list that is checked, so the check has to go down
    // into nested lists.
    lists->CreateList(outer, none, none, none, &done);
    lists->CreateList(inner, outer, none, none, &done);
    lists->AddToList(inner, id, &done);
    const auto info = dtm.As<IqoFdtParameterInfo>();
    const CComVariant range(DWORD{TEST_RANGE});
    info->PutParameterAttribute(range, CComVariant(DWORD{PA_PRIVATE_PROPERTIES}), CComVariant(u""));
    ASSERT_EQ(info->PutParameterAttribute(range, CComVariant(u"configVar"), CComVariant(u"7.5")), S_OK);
    const CComPtr<ScriptedChannel> channel = ScriptedChannel::Create();
    // 7.5 as a 32-bit IEEE float: the exponent field 129 gives a factor of 4, and the fraction
    // bits give 1.875. It must equal the text "7.5" in configVar.
    std::optional<std::string> data = "40F00000";
    // Captures the data by reference, so each change below alters the device's next answer; after
    // the reset there is none.
    channel->answer = [&](int command, const std::string&) { return command == 130 ? data : std::nullopt; };
    ASSERT_EQ(dtm.As<IDtmOnlineHold>()->HoldOnline(), S_OK);
    ASSERT_TRUE(dtm.SetCommunication(channel));
    ASSERT_EQ(StateOf(dtm), dsONLINE);
    // The flag starts as TRUE, so a difference has to be reported by the call. Verdict and error
    // document are joined into one string.
    const auto check = [&] {
        CComBSTR error;
        VARIANT_BOOL equal = VARIANT_TRUE;
        EXPECT_EQ(dtm.As<IqoFdtBaseDTM>()->CheckConfigVariables(outer, &error, &equal), S_OK);
        return (equal ? "equal" : "different") + ToUtf8(error.View());
    };
    EXPECT_EQ(check(), "equal");
    data = "40A00000";
    EXPECT_EQ(check(), "different");
    // A silent device is given up after a time, which the faster clock shortens.
    PlatformClock::SetSpeed(100);
    const ScopeExit normalSpeed([] { PlatformClock::SetSpeed(1); });
    data.reset();
    EXPECT_EQ(check(), "different<fdt:CommunicationError communicationError=\"dtmSpecific\" tag=\"tag\"/>");
    dtm.dtm->PrepareToReleaseCommunication(&done);
    ASSERT_TRUE(frame->WaitFor("OnPreparedToReleaseCommunication"));
    EXPECT_TRUE(dtm.ReleaseCommunication() && dtm.PrepareToRelease());
}

TEST_F(LifeCycle, TellsNewerFramesEachTransition) {
    // Environment2, unlike Environment, makes the DTM send OnStateChanged.
    ASSERT_TRUE(dtm.Create() && dtm.InitNew() && dtm.Environment2() && dtm.ChooseDeviceType() &&
                dtm.Config());
    const CComPtr<ScriptedChannel> channel = ScriptedChannel::Create();
    channel->connect = ScriptedChannel::Connect::Refuse;
    ASSERT_EQ(dtm.As<IDtmOnlineHold>()->HoldOnline(), S_OK);
    ASSERT_TRUE(frame->WaitFor("OnFunctionChanged"));
    frame->Take();
    ASSERT_TRUE(dtm.SetCommunication(channel)) << "TRUE although the device was not reached";
    // The refused connection leads back to dsCOMMUNICATIONSET, so the communication can be
    // released without going offline first.
    EXPECT_EQ(StateOf(dtm), dsCOMMUNICATIONSET);
    std::vector<std::string> transitions = frame->Take();
    // Other notices are not the subject here and could come between.
    std::erase_if(transitions, [](const std::string& line) { return !line.starts_with("OnStateChanged"); });
    EXPECT_THAT(transitions,
                ElementsAre(HasSubstr("<PreviousState fdt:dtmStateMachine=\"communicationSet\" />\n"
                                      "<CurrentState fdt:dtmStateMachine=\"goingOnline\" />"),
                            HasSubstr("<PreviousState fdt:dtmStateMachine=\"goingOnline\" />\n"
                                      "<CurrentState fdt:dtmStateMachine=\"communicationSet\" />")));
    EXPECT_TRUE(dtm.ReleaseCommunication() && dtm.PrepareToRelease());
}

// The line would stay occupied, and the DTM would be online again after it has said that it is not.
TEST_F(LifeCycle, EndsAConnectionThatComesTooLate) {
    PlatformClock::SetSpeed(1000);
    const ScopeExit normalSpeed([] { PlatformClock::SetSpeed(1); });
    ASSERT_TRUE(dtm.CreateConfigured());
    ASSERT_EQ(dtm.As<IDtmOnlineHold>()->HoldOnline(), S_OK);
    const CComPtr<ScriptedChannel> channel = ScriptedChannel::Create();
    channel->connect = ScriptedChannel::Connect::StaySilent;
    ASSERT_TRUE(dtm.SetCommunication(channel));
    VARIANT_BOOL done = VARIANT_FALSE;
    ASSERT_EQ(dtm.dtm->PrepareToReleaseCommunication(&done), S_OK);
    ASSERT_TRUE(done);

    // A copy, because the disconnect request is added to the same list and becomes its last entry.
    const ScriptedChannel::Request late = channel->waiting.back();
    // Silent again, so that the disconnect request stays in the list, where its document can be
    // read.
    channel->disconnect = ScriptedChannel::Connect::StaySilent;
    channel->AnswerConnect(late);
    EXPECT_THAT(channel->waiting.back().document,
                HasSubstr("<DisconnectRequest communicationReference =\"1\""));
    EXPECT_EQ(StateOf(dtm), dsCOMMUNICATIONSET);
    EXPECT_TRUE(dtm.ReleaseCommunication());
    EXPECT_TRUE(dtm.PrepareToRelease());
}

// A channel that never answers keeps neither the frame nor the DTM for good.
TEST_F(LifeCycle, GivesUpASilentChannel) {
    PlatformClock::SetSpeed(1000);
    const ScopeExit normalSpeed([] { PlatformClock::SetSpeed(1); });
    ASSERT_TRUE(dtm.CreateConfigured());
    ASSERT_EQ(dtm.As<IDtmOnlineHold>()->HoldOnline(), S_OK);
    const CComPtr<ScriptedChannel> channel = ScriptedChannel::Create();
    channel->connect = ScriptedChannel::Connect::StaySilent;
    ASSERT_TRUE(dtm.SetCommunication(channel));
    // SetCommunication has returned TRUE without an answer from the channel; the DTM is still
    // connecting.
    EXPECT_EQ(StateOf(dtm), dsGOINGONLINE);
    VARIANT_BOOL done = VARIANT_FALSE;
    ASSERT_EQ(dtm.dtm->PrepareToReleaseCommunication(&done), S_OK);
    // Has to come although the connect request is never answered, and before ReleaseCommunication
    // is called.
    EXPECT_TRUE(frame->WaitFor("OnPreparedToReleaseCommunication"));
    EXPECT_TRUE(dtm.ReleaseCommunication());
    EXPECT_TRUE(dtm.PrepareToRelease());
}
