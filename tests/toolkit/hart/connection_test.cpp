// Connecting, disconnecting, losing the line.

#include "tests/toolkit/fixtures/HartConnection.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

using Connect = ScriptedChannel::Connect;

// Drives a connection against a scripted channel and a DTM that notes what it is told, through
// connecting, disconnecting and a lost line. The channel takes a request and accepts, refuses or
// leaves it unanswered; in the last case the test answers by hand, by the invoke id of the request
// kept in waiting. Tests then compare the returned code, the notes and whether the connection
// still counts as connected. TakeNotes also empties the notes, so each check sees just what has
// happened since the one before.
class HartConnection : public HartConnectionTest {
protected:
    // Out flag shared by the calls of one test. Nothing resets it in between, so its value belongs
    // to the latest call that wrote it.
    VARIANT_BOOL done = VARIANT_FALSE;
};

}  // namespace

TEST_F(HartConnection, ConnectsOnceTheDtmIsGoingOnline) {
    // In this state the attempt fails before the DTM is told anything, hence the empty notes.
    dtm->state = dsCOMMUNICATIONSET;
    EXPECT_EQ(connection->GoOnline(&done), E_FAIL);
    EXPECT_THAT(dtm->TakeNotes(), IsEmpty());

    dtm->state = dsGOINGONLINE;
    EXPECT_EQ(connection->GoOnline(&done), S_OK);
    EXPECT_TRUE(done);
    EXPECT_THAT(dtm->TakeNotes(), ElementsAre("connected", "check device"));
    // Parameter 13 takes the communication reference from the connect answer. The scripted channel
    // gives "1" unless a test names another.
    EXPECT_EQ(dtm->Stored(13), "1");
    EXPECT_TRUE(IsConnected());
}

TEST_F(HartConnection, RefusedConnectIsNoConnection) {
    channel->connect = Connect::Refuse;
    // A refusing channel gives S_FALSE, unlike the E_FAIL for a DTM in the wrong state. The device
    // check is still noted after the failure.
    EXPECT_EQ(connection->GoOnline(&done), S_FALSE);
    EXPECT_FALSE(done);
    EXPECT_THAT(dtm->TakeNotes(), ElementsAre("event 17 ConnectRequest fails", "check device"));
    EXPECT_FALSE(IsConnected());
}

TEST_F(HartConnection, ConnectAnswersThatBringNoConnection) {
    // In turn: text that is no XML, a response lacking its attributes, and a well-formed
    // communication error.
    const char* const answers[] = {
        "no document",
        "<FDT xmlns=\"x-schema:FDTHARTCommunicationSchema.xml\"><ConnectResponse/></FDT>",
        "<FDT xmlns=\"x-schema:FDTHARTCommunicationSchema.xml\" "
        "xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">"
        "<fdt:CommunicationError communicationError=\"noConnection\" tag=\"\" descriptor=\"busy "
        "line\"/></FDT>",
    };
    // The request is taken but not answered, so GoOnline returns S_OK with the outcome still open.
    // A bad answer can then show only in the notes and in IsConnected.
    channel->connect = Connect::StaySilent;
    for (const char* answer : answers) {
        EXPECT_EQ(connection->GoOnline(&done), S_OK);
        connection->OnConnectResponse(channel->waiting.back().invokeId, CComBSTR(answer));
        EXPECT_THAT(dtm->TakeNotes(), ElementsAre(HasSubstr("not connected: Error"),
                                                  "event 17 ConnectResponse fails", "check device"));
        EXPECT_FALSE(IsConnected());
    }
    // And the next attempt succeeds.
    channel->connect = Connect::Accept;
    // Three failed answers must leave nothing behind that blocks a new attempt.
    EXPECT_EQ(connection->GoOnline(&done), S_OK);
    EXPECT_TRUE(IsConnected());
}

TEST_F(HartConnection, OnlyTheFirstConnectAnswerCounts) {
    channel->connect = Connect::StaySilent;
    connection->GoOnline(&done);
    const ScriptedChannel::Request request = channel->waiting[0];
    // An answer under an id other than the request's own is turned down and must not use up the
    // open request, which the next line still answers.
    EXPECT_EQ(channel->AnswerConnect({CComBSTR(u"00000000-0000-0000-0000-000000000000")}), E_FAIL);
    EXPECT_EQ(channel->AnswerConnect(request, "7"), S_OK);
    // The request was closed by its first answer, so reference "8" must not replace "7".
    EXPECT_EQ(channel->AnswerConnect(request, "8"), E_FAIL);
    EXPECT_EQ(dtm->Stored(13), "7");
}

// The DTM has given it up meanwhile.
TEST_F(HartConnection, ConnectAnswerWithoutAChannelChangesNothing) {
    channel->connect = Connect::StaySilent;
    connection->GoOnline(&done);
    // Takes the channel away while the connect request is still open. The answer then gets
    // E_UNEXPECTED, and the DTM hears of neither success nor failure.
    connection->SetExternalCommunication(nullptr);
    EXPECT_EQ(channel->AnswerConnect(channel->waiting[0]), E_UNEXPECTED);
    EXPECT_THAT(dtm->TakeNotes(), IsEmpty());
}

TEST_F(HartConnection, FramesOfTheNewerVersionTellTheirParent) {
    const struct {
        const char* version;
        // Only the returned code depends on the parent version: 1.2.1 gives S_OK and 1.3.0 gives
        // S_FALSE, while the connection is made in both cases.
        HRESULT result;
    } cases[] = {{"major=\"1\" minor=\"2\" release=\"1\"", S_OK},
                 {"major=\"1\" minor=\"3\" release=\"0\"", S_FALSE}};
    for (const auto& [version, result] : cases) {
        channel->connect = Connect::StaySilent;
        ASSERT_EQ(connection->GoOnline(&done), S_OK);
        const CComBSTR parent(
            std::string("<FDT xmlns:fdtvers=\"FDTVersion\"><ParentVersion><fdtvers:FDTVersion ") + version +
            "/></ParentVersion></FDT>");
        const CComBSTR answer = ScriptedChannel::Document(
            "<ConnectResponse fdt:tag=\"\" preambleCount=\"5\" primaryMaster=\"1\" "
            "communicationReference=\"1\">"
            "<ShortAddress shortAddress=\"0\"/></ConnectResponse>");
        EXPECT_EQ(connection->OnConnectResponse2(channel->waiting.back().invokeId, parent, answer), result);
        EXPECT_TRUE(IsConnected());
        // The next round has to start without a connection.
        EXPECT_EQ(connection->GoOffline(&done), S_OK);
    }
}

// --- Disconnect -----------------------------------------------------------------------------------------

TEST_F(HartConnection, DisconnectsAndConnectsAgain) {
    EXPECT_EQ(connection->GoOffline(&done), S_OK);
    EXPECT_TRUE(done);  // nothing to do
    Connect();
    EXPECT_EQ(connection->GoOffline(&done), S_OK);
    EXPECT_TRUE(done);
    EXPECT_THAT(dtm->TakeNotes(), ElementsAre("disconnected"));
    EXPECT_FALSE(IsConnected());
    dtm->state = dsGOINGONLINE;
    Connect();
}

// The channel must get rid of the DTM even so.
TEST_F(HartConnection, FrameThatRefusesToDisconnectHasEndedIt) {
    Connect();
    // The channel turns the disconnect request itself down. The caller still gets S_OK and the DTM
    // the same note as after a regular disconnect.
    channel->disconnect = Connect::Refuse;
    EXPECT_EQ(connection->GoOffline(&done), S_OK);
    EXPECT_TRUE(done);
    EXPECT_THAT(dtm->TakeNotes(), ElementsAre("disconnected"));
    dtm->state = dsGOINGONLINE;
    Connect();
    VARIANT_BOOL read = VARIANT_FALSE;
    channel->answer = [](int, const std::string&) { return "05"; };
    // A blocking read shows that the new connection really carries requests, not just that it
    // counts as connected.
    EXPECT_EQ(connection->SendBlockingReadRequest(CComVariant(kFirstValue), &read), S_OK);
}

TEST_F(HartConnection, FrameThatNeverAnswersADisconnectHasEndedIt) {
    Connect();
    channel->disconnect = Connect::StaySilent;
    // No answer arrives, so the call comes back only after it has given up waiting, and it reports
    // success all the same.
    EXPECT_EQ(connection->GoOffline(&done), S_OK);
    EXPECT_TRUE(done);
    EXPECT_THAT(dtm->TakeNotes(), ElementsAre("disconnected"));
    EXPECT_FALSE(IsConnected());

    // Copied before connecting again, so that the late answer carries the id of the old disconnect
    // request whatever waiting holds by then.
    const ScriptedChannel::Request late = channel->waiting.back();
    dtm->state = dsGOINGONLINE;
    Connect();
    // The late answer finds no open request. If it were accepted, it would end the new connection,
    // which has nothing to do with it.
    EXPECT_EQ(channel->AnswerDisconnect(late), E_FAIL);
    EXPECT_TRUE(IsConnected());
}

TEST_F(HartConnection, DisconnectAnswerComesDuringTheWait) {
    Connect();
    channel->disconnect = Connect::StaySilent;
    // The callback runs inside the wait of GoOffline. The answer names another reference than the
    // connection's "1", so the DTM is told of an error instead of "disconnected".
    WhileWaiting([&] { channel->AnswerDisconnect(channel->waiting.back(), "another"); });
    EXPECT_EQ(connection->GoOffline(&done), S_OK);
    EXPECT_THAT(dtm->TakeNotes(), ElementsAre(HasSubstr("not disconnected: Error")));
}

// --- Abort ----------------------------------------------------------------------------------------------

TEST_F(HartConnection, AbortCountsForItsOwnConnectionInAnyState) {
    EXPECT_EQ(connection->OnAbort(nullptr), E_FAIL);
    Connect();
    // The open connection has reference "1", so an abort for "2" is refused and changes nothing.
    EXPECT_EQ(connection->OnAbort(CComBSTR(u"2")), E_FAIL);
    EXPECT_TRUE(IsConnected());
    // Whatever the DTM is about to do, the frame would refuse to disconnect what it has lost.
    dtm->state = dsCOMMUNICATIONSET;
    EXPECT_EQ(connection->OnAbort(CComBSTR(u"1")), S_OK);
    EXPECT_FALSE(IsConnected());
    // A lost connection is noted as "released", not as "disconnected", since no disconnect took
    // place.
    EXPECT_THAT(dtm->TakeNotes(), ElementsAre("released"));
}

TEST_F(HartConnection, AbortEndsEveryWaitAtOnce) {
    Connect();
    const DWORD begin = GetTickCount();
    HRESULT inner = S_OK, disconnect = S_OK;
    VARIANT_BOOL read = VARIANT_FALSE, written = VARIANT_FALSE;
    CComBSTR error;
    // Each callback runs in the next wait that begins, so the three nest: the read waits, the
    // write starts and waits inside it, Disconnect waits inside the write, and there the channel
    // aborts.
    WhileWaiting([&] {
        inner = connection->SendBlockingWriteRequest(CComVariant(kSetting), CComVariant(BYTE{1}), &written);
    });
    WhileWaiting([&] {
        channel->disconnect = Connect::StaySilent;
        disconnect = connection->Disconnect(&error);
    });
    WhileWaiting([&] { channel->Abort(); });
    // Both exchanges end with E_ABORT, while Disconnect reports S_FALSE and puts its reason into
    // the error text.
    EXPECT_EQ(connection->SendBlockingReadRequest(CComVariant(kFirstValue), &read), E_ABORT);
    EXPECT_EQ(inner, E_ABORT);
    EXPECT_EQ(disconnect, S_FALSE);
    EXPECT_THAT(ToUtf8(error.View()), HasSubstr("0x80004005; disconnecting failed"));
    EXPECT_FALSE(read || written);
    EXPECT_EQ(dtm->Stored(814), "6");
    // Three waits that ran to their ends would take longer than this. The unsigned difference
    // stays right even if the tick count wraps to zero in between.
    EXPECT_LT(GetTickCount() - begin, 5000u);
}
