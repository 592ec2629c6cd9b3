// Single requests over a connection, however their answers come.

#include "tests/toolkit/fixtures/HartConnection.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Sends single reads, writes and raw commands over an open connection and varies when and how the
// channel answers: inside the request, during the wait, too late or not at all. A blocking call
// returns the outcome of its own request, while parameter 814 takes the response code and the
// displayed parameters take the values. An answer is matched to its request by the entry in the
// channel's waiting list. WhileWaiting supplies what happens during a blocking call, one callback
// for each wait.
HRESULT RefusedWith(BYTE code) {
    return CommandOutcome{CommandOutcome::Refused, code}.Result();
}

class HartExchange : public HartConnectionTest {
protected:
    // Each test starts on an open connection. As long as no answer function is set, requests stay
    // in waiting until the test answers them.
    HartExchange() { Connect(); }

    HRESULT Read(DWORD id) { return connection->SendBlockingReadRequest(CComVariant(id), &done); }

    VARIANT_BOOL done = VARIANT_FALSE;
};

}  // namespace

TEST_F(HartExchange, AnswerMayComeInsideTheRequestOrLater) {
    // The channel answers before the request call has returned, so the outcome is there before any
    // waiting begins. Data is in hex: "05" is displayed as 5.
    channel->answer = [](int, const std::string&) { return "05"; };
    EXPECT_EQ(Read(kFirstValue), S_OK);
    EXPECT_TRUE(done);
    EXPECT_EQ(dtm->Displayed(kFirstValue), "5");

    channel->answer = nullptr;
    WhileWaiting([&] { channel->Answer(channel->waiting.back(), "06"); });
    EXPECT_EQ(Read(kFirstValue), S_OK);
    EXPECT_EQ(dtm->Displayed(kFirstValue), "6");

    // Once more is once too often.
    channel->Answer(channel->waiting.back(), "07");
    // The request was closed by "06"; a second answer to it must not reach the parameter.
    EXPECT_EQ(dtm->Displayed(kFirstValue), "6");
}

TEST_F(HartExchange, FailuresAreToldTruthfully) {
    using Answer = std::function<void(const ScriptedChannel::Request&)>;
    const struct {
        const char* what;
        Answer answer;
        HRESULT result;
        // What parameter 814 holds afterwards: the device's own code if it refused, such as 5, and
        // 6 in the cases where no usable answer came from the device.
        const char* responseCode;
    } cases[] = {
        {"never", {}, E_ABORT, "6"},
        {"refused by the device", [&](const auto& r) { channel->Answer(r, "", 5); }, RefusedWith(5), "5"},
        {"of another connection", [&](const auto& r) { channel->Answer(r, "09", 0, "2"); }, E_FAIL, "6"},
        {"not answered by the device",
         [&](const auto& r) {
             // This document can be read without error, yet it says that the device did not
             // answer, so the read fails.
             channel->AnswerWith(r, "<fdt:CommunicationError communicationError=\"timeout\" tag=\"\"/>");
         },
         E_FAIL, "6"},
        {"unreadable", [&](const auto& r) { channel->AnswerWith(r, "<"); }, E_ABORT, "6"},
        {"without status",
         [&](const auto& r) {
             channel->AnswerWith(r,
                                 "<DataExchangeResponse commandNumber=\"1\" communicationReference=\"1\"/>");
         },
         E_FAIL, "6"},
    };
    for (const auto& [what, answer, result, responseCode] : cases) {
        // Cleared first, so that the code checked below comes from this read and not from the case
        // before.
        dtm->Set(814, CComVariant(0));
        // The first case has no answer function and registers nothing, so the read waits until it
        // gives up.
        if (answer) WhileWaiting([&] { answer(channel->waiting.back()); });
        // Preset to true, so that the check below proves the failing call wrote false.
        done = VARIANT_TRUE;
        EXPECT_EQ(Read(kFirstValue), result) << what;
        EXPECT_FALSE(done) << what;
        EXPECT_EQ(dtm->Stored(814), responseCode) << what;
        // Not even the "09" that came for connection "2" may show up.
        EXPECT_EQ(dtm->Displayed(kFirstValue), "0") << what;
    }
}

TEST_F(HartExchange, RequestsThatCannotBeSentFail) {
    dtm->Set(814, CComVariant(0));
    EXPECT_TRUE(FAILED(Read(121)));  // has no command
    // Code 6 is set even though nothing was sent.
    EXPECT_EQ(dtm->Stored(814), "6");

    dtm->Set(814, CComVariant(0));
    channel->refuse = true;
    EXPECT_EQ(Read(kFirstValue), E_FAIL);
    EXPECT_EQ(dtm->Stored(814), "6");
    // The call without waiting reports a refusing channel too, rather than leaving the request
    // open.
    EXPECT_EQ(connection->SendReadRequest(CComVariant(kFirstValue), &done), E_FAIL);
    EXPECT_FALSE(done);
}

TEST_F(HartExchange, LateAnswersStillReachTheParameters) {
    EXPECT_EQ(Read(kFirstValue), E_ABORT);
    // The blocking read has given up, but its request is still known. The value is current news
    // from the device, so it is taken.
    EXPECT_EQ(channel->Answer(channel->waiting.back(), "08"), S_OK);
    EXPECT_EQ(dtm->Displayed(kFirstValue), "8");
}

// The user may have entered another value since.
TEST_F(HartExchange, LateAnswersToWritesDoNot) {
    EXPECT_EQ(connection->SendBlockingWriteRequest(CComVariant(kSetting), CComVariant(BYTE{7}), &done),
              E_ABORT);
    const std::string shown = dtm->Displayed(kSetting);
    // The answer is accepted as belonging to the request, but its "09" is not displayed.
    EXPECT_EQ(channel->Answer(channel->waiting.back(), "09"), S_OK);
    EXPECT_EQ(dtm->Displayed(kSetting), shown);
}

TEST_F(HartExchange, SilentLineDoesNotFillTheMemory) {
    // Open requests are kept only up to a limit below 600. The oldest has been dropped by then, so
    // its answer is ignored, while the newest is still known.
    for (int i = 0; i < 600; ++i) connection->SendReadRequest(CComVariant(kFirstValue), &done);
    channel->Answer(channel->waiting.front(), "07");
    EXPECT_EQ(dtm->Displayed(kFirstValue), "0");
    channel->Answer(channel->waiting.back(), "08");
    EXPECT_EQ(dtm->Displayed(kFirstValue), "8");
}

// The second request is made while the first waits, and the first is answered while the second waits.
TEST_F(HartExchange, NestedRequestsKeepTheirOwnOutcome) {
    // Codes for the outer read and the inner write. One is refused and the other succeeds, so a
    // mix-up of the two outcomes shows in either round.
    const struct {
        int first, second;  // response codes
    } cases[] = {{5, 0}, {0, 5}};
    for (const auto& [first, second] : cases) {
        // The callbacks below use fixed positions: 0 must be this round's read and 1 its write.
        channel->waiting.clear();
        // A value that neither round expects, so a callback that never ran would be noticed.
        HRESULT inner = E_UNEXPECTED;
        std::string innerCode;
        VARIANT_BOOL written = VARIANT_FALSE;
        WhileWaiting([&] {
            inner =
                connection->SendBlockingWriteRequest(CComVariant(kSetting), CComVariant(BYTE{7}), &written);
            // Taken at once, because the outer read writes its own code to 814 when it returns.
            innerCode = dtm->Stored(814);
        });
        // Runs in the wait of the inner write and answers the outer read, which cannot return
        // before the write has. The write is answered by the following callback.
        WhileWaiting([&, code = first] { channel->Answer(channel->waiting[0], "03", code); });
        WhileWaiting([&, code = second] { channel->Answer(channel->waiting[1], "07", code); });
        EXPECT_EQ(Read(kFirstValue), first ? RefusedWith(5) : S_OK);
        EXPECT_EQ(done != VARIANT_FALSE, first == 0);
        // With codes 5 and 0 the write ends last with 0, and yet 814 must finally hold the read's
        // 5.
        EXPECT_EQ(dtm->Stored(814), std::to_string(first));
        EXPECT_EQ(inner, second ? RefusedWith(5) : S_OK);
        EXPECT_EQ(written != VARIANT_FALSE, second == 0);
        EXPECT_EQ(innerCode, std::to_string(second));
    }
}

TEST_F(HartExchange, RequestWithoutWaitingIsAnsweredIntoTheParameters) {
    EXPECT_EQ(connection->SendReadRequest(CComVariant(kSecondValue), &done), S_OK);
    // True means only that the request has been sent; the value arrives with the answer.
    EXPECT_TRUE(done);
    channel->Answer(channel->waiting.back(), "0B");
    EXPECT_EQ(dtm->Displayed(kSecondValue), "11");
    EXPECT_THAT(dtm->TakeNotes(), Contains("event 9 1002"));
}

TEST_F(HartExchange, DirectAccessLeavesTheParametersAlone) {
    // Command 5 writes the setting and gets its own data back; any other command gets "09".
    channel->answer = [](int command, const std::string& data) { return command == 5 ? data : "09"; };
    CComVariant value;
    EXPECT_EQ(connection->DirectReadDeviceParameter(CComVariant(kFirstValue), value.Out()), S_OK);
    EXPECT_EQ(StandInCore::TextOf(value), "9");
    EXPECT_EQ(dtm->Displayed(kFirstValue), "0");
    EXPECT_EQ(connection->DirectWriteDeviceParameter(CComVariant(kSetting), CComVariant(BYTE{4})), S_OK);

    // A read without data has nothing to return and fails, while a write is complete without any.
    channel->answer = [](int, const std::string&) { return ""; };
    CComVariant none;
    EXPECT_EQ(connection->DirectReadDeviceParameter(CComVariant(kFirstValue), none.Out()), E_FAIL);
    EXPECT_EQ(connection->DirectWriteDeviceParameter(CComVariant(kSetting), CComVariant(BYTE{4})), S_OK);
    // From here on command 5 is refused with code 7, which the caller must see in the result.
    channel->responseCodes[5] = 7;
    EXPECT_EQ(connection->DirectWriteDeviceParameter(CComVariant(kSetting), CComVariant(BYTE{4})),
              RefusedWith(7));
}

// --- Single commands for outside tools ------------------------------------------------------------------

TEST_F(HartExchange, ToolsSendSingleCommands) {
    const struct {
        const char* what;
        std::string answer;
        const char* data;
        BYTE status, code;
        // Also decides the expected result: with an error text it is S_FALSE. If both codes are
        // present, the command response 3 goes before the communication status 136; 136 alone is
        // passed on, and neither is an error.
        const char* error;  // "": S_OK
    } cases[] = {
        {"data",
         "<fdt:CommunicationData byteArray=\"0A0B\"/><Status deviceStatus=\"64\"><CommandResponse "
         "value=\"8\"/></Status>",
         "0A0B", 64, 8, ""},
        {"both codes",
         "<Status deviceStatus=\"1\"><CommunicationStatus value=\"136\"/><CommandResponse "
         "value=\"3\"/></Status>",
         "", 1, 3, ""},
        {"only the line's code", "<Status deviceStatus=\"0\"><CommunicationStatus value=\"136\"/></Status>",
         "", 0, 136, ""},
        {"no code", "<Status deviceStatus=\"0\"/>", "", 0, 0, "0x80004003; unexpected response content"},
    };
    for (const auto& [what, answer, data, status, code, error] : cases) {
        // The content is copied into the callback, which puts it into a full response to command
        // 48 on connection "1".
        WhileWaiting([&, content = answer] {
            channel->AnswerWith(channel->waiting.back(),
                                "<DataExchangeResponse commandNumber=\"48\" communicationReference=\"1\">" +
                                    content + "</DataExchangeResponse>");
        });
        BYTE deviceStatus = 0, responseCode = 0;
        CComBSTR received, text;
        EXPECT_EQ(
            connection->Transaction(48, CComBSTR(u"01"), &deviceStatus, &responseCode, &received, &text),
            *error ? S_FALSE : S_OK)
            << what;
        EXPECT_EQ(ToUtf8(received.View()), data) << what;
        EXPECT_EQ(deviceStatus, status) << what;
        EXPECT_EQ(responseCode, code) << what;
        EXPECT_EQ(ToUtf8(text.View()), error) << what;
    }
    EXPECT_THAT(channel->waiting.back().document, HasSubstr("byteArray=\"01\""));

    BYTE byte = 0;
    CComBSTR text;
    // The pointer for the device status is required; without it nothing is sent. The request data
    // and the received data may both be null, as the next call shows.
    EXPECT_EQ(connection->Transaction(48, nullptr, nullptr, &byte, nullptr, &text), E_INVALIDARG);
    // No callback is registered, so nobody answers, and the error text carries the code of
    // E_ABORT.
    EXPECT_EQ(connection->Transaction(48, nullptr, &byte, &byte, nullptr, &text), S_FALSE);
    EXPECT_EQ(text, u"0x80004004; error during transaction");
    EXPECT_THAT(channel->waiting.back().document, testing::Not(HasSubstr("CommunicationData")));
}

TEST_F(HartExchange, ToolsConnectByAddress) {
    CComBSTR error;
    // The fixture has connected already, and these tests need a free line.
    EXPECT_EQ(connection->Disconnect(&error), S_OK);
    channel->connect = ScriptedChannel::Connect::StaySilent;
    HRESULT second = S_OK;
    CComBSTR refusal;
    // Runs while ConnectLong is waiting. The second attempt is refused at once and never reaches
    // the channel, so the last request there is still the first one.
    WhileWaiting([&] { second = connection->Connect(0, &refusal); });
    WhileWaiting([&] { channel->AnswerConnect(channel->waiting.back()); });
    // The numbers are given in hex and written in decimal: 0x26 becomes 38 and 0x1A becomes 26.
    EXPECT_EQ(connection->ConnectLong(0x26, 0x1A, 1, 2, 3, &error), S_OK);
    EXPECT_THAT(
        channel->waiting.back().document,
        HasSubstr("<LongAddress manufacturerId=\"38\" deviceTypeId=\"26\" address1=\"1\" address2=\"2\" "
                  "address3=\"3\" />"));
    EXPECT_EQ(second, S_FALSE);
    EXPECT_EQ(refusal, u"0x80070005; connecting failed");

    EXPECT_EQ(connection->Abort(&error), S_OK);
    EXPECT_FALSE(IsConnected());
}
