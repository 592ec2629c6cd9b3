// Whole lists over a connection, and what runs in the background.

#include "tests/toolkit/fixtures/HartConnection.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Transfers whole parameter lists, first with blocking calls and then, in the derived fixture, as
// queued jobs that move on with each answer. The channel answers on its own and records each
// command in asked, unless the command is the one named by silent; that request stays open so a
// test can interfere during the wait. A read shows its values at once but puts them into the data
// set only after the whole list has succeeded.
class HartLists : public HartConnectionTest {
protected:
    HartLists() {
        Connect();
        channel->answer = [this](int command, const std::string& data) -> std::optional<std::string> {
            asked.push_back(command);
            // No answer leaves the request open in the channel's waiting list.
            if (silent == command) return {};
            // A request without data is a read and gets ten times its command number: command 2
            // gives 20, sent as "14" in hex. A write gets its own data back.
            return data.empty() ? FormatText("%02X", 10 * command) : data;
        };
        dtm->AddList(u"Empty", {});
        dtm->AddList(u"Setting", {kSetting});
    }

    // Mode 1 also fills the data set; mode 0 only changes what is displayed. The text "transfer"
    // is the name by which CancelAction finds the running transfer.
    HRESULT Read(const char16_t* list, LONG mode = 1) {
        return connection->ReadParameterListFromDevice(CComVariant(list), CComBSTR(u"transfer"), mode, &done);
    }
    HRESULT Write(const char16_t* list) {
        return connection->WriteParameterListToDevice(CComVariant(list), CComBSTR(u"transfer"), -1, &done);
    }
    // Values from the data set, as opposed to the displayed ones.
    std::vector<std::string> Stored() const {
        return {dtm->Stored(kFirstValue), dtm->Stored(kSecondValue), dtm->Stored(kThirdValue)};
    }

    VARIANT_BOOL done = VARIANT_FALSE;
    std::vector<int> asked;
    // Command left without an answer; 0 means that all are answered, as no list here uses command
    // 0.
    int silent = 0;
};

}  // namespace

TEST_F(HartLists, ReadFillsTheDataSet) {
    EXPECT_EQ(Read(u"Values", 0), S_OK);
    EXPECT_TRUE(done);
    // The values have arrived, as the displayed 30 shows, but in this mode the data set keeps its
    // zeros.
    EXPECT_THAT(Stored(), ElementsAre("0", "0", "0"));
    EXPECT_EQ(dtm->Displayed(kThirdValue), "30");

    asked.clear();
    dtm->TakeNotes();
    EXPECT_EQ(Read(u"Values"), S_OK);
    EXPECT_TRUE(done);
    EXPECT_THAT(asked, ElementsAre(1, 2, 3));
    EXPECT_THAT(Stored(), ElementsAre("10", "20", "30"));
    std::vector<std::string> progress = dtm->TakeNotes();
    std::erase_if(progress, [](const std::string& note) { return !note.starts_with("progress"); });
    // Progress is told before each request as the part already done, rounded down: 0/3, 1/3 and
    // 2/3 give 0, 33 and 66. The end is a note of its own instead of 100.
    EXPECT_THAT(progress, ElementsAre("progress 0", "progress 33", "progress 66", "progress ends"));
}

TEST_F(HartLists, WriteSendsTheDataSet) {
    // The value comes from the data set and is sent as a hex byte, so 9 goes out as "09".
    dtm->Set(kSetting, CComVariant(9));
    std::string written;
    channel->answer = [&](int, const std::string& data) { return written = data; };
    EXPECT_EQ(Write(u"Setting"), S_OK);
    EXPECT_TRUE(done);
    EXPECT_EQ(written, "09");
}

TEST_F(HartLists, NothingToAskIsDone) {
    // An empty list succeeds without a request, whereas an unknown one gives S_FALSE.
    EXPECT_EQ(Read(u"Empty"), S_OK);
    EXPECT_TRUE(done);
    EXPECT_EQ(Read(u"Missing"), S_FALSE);
    EXPECT_FALSE(done);
    EXPECT_THAT(asked, IsEmpty());
}

// Whatever breaks a transfer off, it has not succeeded, and the data set stays as it was.
TEST_F(HartLists, BrokenTransfersNeverSucceed) {
    const struct {
        const char* what;
        std::function<void()> disturb;  // while the second request waits
        HRESULT result;
        // Commands expected on the line. After a refusal the read goes on to command 3 and only
        // then reports failure; the other disturbances stop it at command 2.
        std::vector<int> asked;
    } cases[] = {
        {"silence", [] {}, S_FALSE, {1, 2}},
        {"refusal", [&] { channel->Answer(channel->waiting.back(), "", 5); }, S_FALSE, {1, 2, 3}},
        {"cancel",
         [&] {
             VARIANT_BOOL cancelled = VARIANT_FALSE;
             // A name that belongs to no running transfer is turned down and must not stop this
             // one.
             EXPECT_EQ(connection->CancelAction(CComBSTR(u"another"), &cancelled), S_FALSE);
             EXPECT_EQ(connection->CancelAction(CComBSTR(u"transfer"), &cancelled), S_OK);
             EXPECT_TRUE(cancelled);
             // The open request is answered properly, so it is the cancelling alone that ends the
             // transfer with E_ABORT.
             channel->Answer(channel->waiting.back(), "05");
         },
         E_ABORT,
         {1, 2}},
        {"disconnect",
         [&] {
             VARIANT_BOOL offline = VARIANT_FALSE;
             connection->GoOffline(&offline);
             // An answer after going offline must not bring the transfer back to life.
             channel->Answer(channel->waiting.back(), "05");
         },
         S_FALSE,
         {1, 2}},
        {"abort", [&] { channel->Abort(); }, S_FALSE, {1, 2}},
    };
    for (const auto& [what, disturb, result, requests] : cases) {
        // The disconnect case leaves no connection, so the following one needs a new one.
        if (!IsConnected()) {
            dtm->state = dsGOINGONLINE;
            Connect();
        }
        asked.clear();
        // Command 1 is answered at once and command 2 waits, so the disturbance always falls into
        // the second request.
        silent = 2;
        WhileWaiting(disturb);
        done = VARIANT_TRUE;
        EXPECT_EQ(Read(u"Values"), result) << what;
        EXPECT_FALSE(done) << what;
        EXPECT_EQ(asked, requests) << what;
        // The 10 from command 1 had already arrived, but a broken transfer may not store part of a
        // list.
        EXPECT_THAT(Stored(), ElementsAre("0", "0", "0")) << what;
        // The progress display must be closed on failure too.
        EXPECT_EQ(dtm->TakeNotes().back(), "progress ends") << what;
    }
}

TEST_F(HartLists, WriteStopsAtTheFirstFailure) {
    dtm->AddList(u"Twice", {kSetting, kSetting});
    dtm->Set(12, CComVariant(1));  // a download is running: each member counts
    channel->responseCodes[5] = 7;
    EXPECT_EQ(Write(u"Twice"), S_FALSE);
    EXPECT_FALSE(done);
    // With both members counting, a write that went on would have sent command 5 twice. A read, in
    // contrast, continues after a refusal.
    EXPECT_THAT(asked, ElementsAre(5));
}

TEST_F(HartLists, TwoTransfersAtOnceEndOnTheirOwn) {
    silent = 2;
    VARIANT_BOOL other = VARIANT_FALSE;
    HRESULT otherResult = S_OK;
    WhileWaiting([&] {
        silent = 0;
        // A complete write runs inside the wait of the read. It is answered at once, so it neither
        // disturbs nor ends the open request.
        otherResult =
            connection->WriteParameterListToDevice(CComVariant(u"Setting"), CComBSTR(u"other"), -1, &other);
        // Requests answered at once are not in waiting, so the first entry is the read's command
        // 2. Its "05" explains the 5 between 10 and 30 below.
        channel->Answer(channel->waiting[0], "05");
    });
    EXPECT_EQ(Read(u"Values"), S_OK);
    EXPECT_EQ(otherResult, S_OK);
    EXPECT_TRUE(done && other);
    EXPECT_THAT(Stored(), ElementsAre("10", "5", "30"));
}

// --- Jobs -----------------------------------------------------------------------------------------------

namespace {

// Receives the end of each job and keeps the names in order. Result and data are expected to be
// empty, since the values go to the parameters.
class ServiceSink : public CComObjectRootEx<CComSingleThreadModel>,
                    public IDispatchImpl<IqoFDTGenericCommServiceEvents> {
public:
    BEGIN_COM_MAP(ServiceSink)
    COM_INTERFACE_ENTRY(IqoFDTGenericCommServiceEvents)
    END_COM_MAP()

    HRESULT OnServiceFinished(BSTR job, VARIANT result, VARIANT data) override {
        finished.push_back(ToUtf8(ViewOf(job)));
        EXPECT_TRUE(result.vt == VT_EMPTY && data.vt == VT_EMPTY);
        return S_OK;
    }
    std::vector<std::string> finished;
};

class HartJobs : public HartLists {
protected:
    HartJobs() {
        // Replaces the automatic answers of the base fixture: jobs run on answers, so each test
        // gives them one by one.
        channel->answer = nullptr;
        // CreateInstance returns an object with a reference count of zero. The smart pointer
        // assigned next takes the first reference and keeps it alive; the raw pointer only serves
        // to look into finished.
        CComObject<ServiceSink>::CreateInstance(&sink);
        reference = sink;
        EXPECT_EQ(connection->AdviseEventSink(reference, sinkId.Out(), &done), S_OK);
    }
    HRESULT Queue(const char16_t* list, const char16_t* job) {
        return connection->QueueParameterListTransactions(sinkId, CComBSTR(job), CComVariant(list), &done);
    }
    // Requests answered by hand stay in waiting, so this is the whole sequence sent since the list
    // was last cleared.
    std::vector<int> Sent() const {
        std::vector<int> commands;
        for (const auto& request : channel->waiting) commands.push_back(request.command);
        return commands;
    }
    // Enough for jobs, because they have just one request open at a time.
    void AnswerLast(const char* data = "05", int code = 0) {
        channel->Answer(channel->waiting.back(), data, code);
    }

    CComObject<ServiceSink>* sink = nullptr;
    CComPtr<IqoFDTGenericCommServiceEvents> reference;
    CComVariant sinkId;
};

}  // namespace

TEST_F(HartJobs, RunOneRequestAfterTheOther) {
    EXPECT_EQ(Queue(u"Values", u"first"), S_OK);
    EXPECT_TRUE(done);
    EXPECT_EQ(Queue(u"Setting", u"second"), S_OK);
    // The second job is accepted but sends nothing while the first has a request open.
    EXPECT_THAT(Sent(), ElementsAre(1));
    AnswerLast();
    AnswerLast("", 5);  // a refusal counts as done
    EXPECT_THAT(Sent(), ElementsAre(1, 2, 3));
    EXPECT_THAT(sink->finished, IsEmpty());
    AnswerLast();
    EXPECT_THAT(sink->finished, ElementsAre("first"));
    // The last answer of the first job both reports its end and sends the request of the second.
    EXPECT_THAT(Sent(), ElementsAre(1, 2, 3, 4));
    AnswerLast();
    EXPECT_THAT(sink->finished, ElementsAre("first", "second"));
    EXPECT_EQ(dtm->Displayed(kFirstValue), "5");

    // Unlike a blocking read of an empty list, which succeeds, a job without requests is not
    // queued.
    EXPECT_EQ(Queue(u"Empty", u"nothing"), S_FALSE);
    EXPECT_FALSE(done);
}

TEST_F(HartJobs, GoOnAfterARefusingChannel) {
    channel->refuse = true;
    EXPECT_EQ(Queue(u"Values", u"refused"), S_OK);
    // Queueing itself succeeds. With each request refused there is no answer to wait for, so the
    // job has ended before the call returns.
    EXPECT_THAT(sink->finished, ElementsAre("refused"));
    channel->refuse = false;
    Queue(u"Setting", u"next");
    AnswerLast();
    EXPECT_THAT(sink->finished, ElementsAre("refused", "next"));
}

TEST_F(HartJobs, EndWithTheConnection) {
    const std::function<void()> ends[] = {
        [&] { connection->GoOffline(&done); },
        [&] { channel->Abort(); },
    };
    for (const auto& end : ends) {
        Queue(u"Values", u"dropped");
        // Kept for the late answer below, since waiting is cleared in between.
        const ScriptedChannel::Request open = channel->waiting.back();
        end();
        dtm->state = dsGOINGONLINE;
        Connect();
        channel->waiting.clear();
        Queue(u"Values", u"next");
        channel->Answer(open, "05");  // belongs to nobody any more
        // If the old answer counted for the new job, command 2 would have been sent by now.
        EXPECT_THAT(Sent(), ElementsAre(1));
        for (int i = 0; i < 3; ++i) AnswerLast();
        // The dropped job is never reported as finished. The exchange also empties the list for
        // the second round.
        EXPECT_THAT(std::exchange(sink->finished, {}), ElementsAre("next"));
    }
}

TEST_F(HartJobs, RunWithoutASinkToo) {
    EXPECT_EQ(connection->UnadviseEventSink(sinkId, &done), S_OK);
    // The id is no longer known after the first call.
    EXPECT_EQ(connection->UnadviseEventSink(sinkId, &done), S_FALSE);
    Queue(u"Setting", u"unheard");
    AnswerLast();
    EXPECT_THAT(sink->finished, IsEmpty());
    // The job runs to its end and its value is displayed, though nobody is told.
    EXPECT_EQ(dtm->Displayed(kSetting), "5");
}

// --- Subscriptions --------------------------------------------------------------------------------------

TEST_F(HartJobs, SubscribesOnceAndEndsIt) {
    const CComBSTR protocol(u"036D1498-387B-11D4-86E1-00E0987270B9");
    const auto call = [&](const char16_t* service) {
        CComVariant result;
        return connection->ServiceRequest(protocol, CComVariant(service), CComVariant(kFirstValue), &result,
                                          &done);
    };
    // Prepares the answer for the next wait, so it must be called before the service request it
    // belongs to.
    const auto answer = [&](const char* content) {
        WhileWaiting([this, content] { channel->AnswerWith(channel->waiting.back(), content); });
    };
    EXPECT_EQ(call(u"unsubscribe"), S_FALSE);
    // The service name is case-sensitive: with a capital letter it is unknown, and nothing is
    // sent.
    EXPECT_EQ(call(u"Subscribe"), S_FALSE);
    EXPECT_THAT(channel->waiting, IsEmpty());

    answer("<SubscribeResponse communicationReference=\"1\" burstModeDetected=\"0\"/>");
    EXPECT_EQ(call(u"subscribe"), S_OK);
    EXPECT_TRUE(done);
    EXPECT_EQ(call(u"subscribe"), S_FALSE);
    // The repeated subscribe was turned down without a request to the channel.
    EXPECT_EQ(channel->waiting.size(), 1u);

    answer("<UnsubscribeResponse communicationReference=\"1\"/>");
    EXPECT_EQ(call(u"unsubscribe"), S_OK);
    // Ending a subscription uses the invoke id under which it was started, not a new one.
    EXPECT_EQ(channel->waiting[0].invokeId, channel->waiting[1].invokeId);
    EXPECT_EQ(call(u"unsubscribe"), S_FALSE);
}
