// What the Dn7 and the Dv7 are sent, byte by byte, and where their answers go.

#include <gmock/gmock.h>

#include "Tervin Dn7/tables/Dn7Tables.h"
#include "tests/toolkit/fixtures/HartDtm.h"
#include "toolkit/device/DeviceRequests.h"
#include "toolkit/include/DtmRegistration.h"
#include "toolkit/include/qoFDT_HartProtocolImpl.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// The parameter in which DistributeResponse leaves the response code of an answer. Tests set it to
// 0 before an exchange and read it afterwards; a request that counts as unanswered leaves 6 here.
constexpr DWORD kResponseCode = 814;

// Lives for the whole run. Its address also tells the fixture's constructor which module to
// attach.
const LibraryResources resources(dn7::Tables().texts, dn7::Tables().documents);

const DtmProfile& Profile() {
    // Static, so that the reference stays good for the DTM and the protocol of each fixture, which
    // are both given this same profile.
    static const DtmProfile profile{.protocolId = u"036D1498-387B-11D4-86E1-00E0987270B9",
                                    .device = &dn7::Description};
    return profile;
}

// "131 0107", or "42" without data.
std::string LineOf(const HARTTransactRequestInfo& request) {
    // The data are hex digits already and are taken over unchanged; only the command number is
    // formatted, in decimal.
    const std::string data = ToUtf8(request.m_bsData.View());
    return std::to_string(request.m_commandNumber) + (data.empty() ? "" : " " + data);
}

// A null data pointer leaves m_data unset, and std::nullopt makes an answer without a response
// code. The command number is 7 whatever was asked, so answers to other commands reach their
// parameters only because the request, not the answer, tells which command it was. The device
// status 0x40 comes with each answer, and StatusOfTheDeviceIsKept counts on it.
HARTTransactResponseInfo AnswerOf(const char* data, std::optional<BYTE> responseCode = 0) {
    HARTTransactResponseInfo answer;
    answer.m_commandNumber = 7;
    if (data) answer.m_data = CComBSTR(data);
    answer.m_status.m_byDeviceStatus = 0x40;
    answer.m_status.m_bHasCommandResponse = responseCode.has_value();
    answer.m_status.m_byCommandResponse = responseCode.value_or(0);
    return answer;
}

class Dn7Protocol : public testing::Test {
protected:
    Dn7Protocol() {
        CoInitialize(nullptr);
        ThisModule().Attach(ModuleFromAddress(&resources), {});  // whose texts are looked up
        // Upload asks for this list by its name. It holds what the device description has for
        // reading.
        dtm->AddList(u"UploadList", TransferList(dn7::Description(), tables::Read));
        // Has to come before the exchanges below, since the protocol finds the values for its
        // requests, and the place for its answers, in this DTM.
        protocol.SetCommClientInfo(dtm->GetControllingUnknown());
        // Bytes that a write keeps
        Take(ReadRequest(10041), AnswerOf("030102030105"));
        // Comes back in a download as "155 020102030500AABBFF000101". As a Dv7 the second byte
        // becomes 10 and the rest is kept, so the answers are taken before ConfigureAs, whose
        // values must be the last word.
        Take(ReadRequest(10037), AnswerOf("020102030500AABBFF000101"));
        ConfigureAs("Dn7");
    }
    ~Dn7Protocol() override { CoUninitialize(); }

    // As a new data set is.
    void ConfigureAs(const char* name) {
        // A name that no variant bears sets nothing and reports nothing; the data set then stays
        // as it was.
        for (const tables::Variant& variant : dn7::Tables().variants) {
            if (std::string_view(variant.text) != name) continue;
            // Only entries that give a value count, those for other columns are passed over. A
            // text is preferred to a number where an entry has one.
            for (const auto& [parameter, column, value, choices, count] : variant.setup)
                if (column == tables::Column::Value || column == tables::Column::FirstValue)
                    dtm->Set(parameter, value.text ? CComVariant(value.text) : CComVariant(value.number));
        }
        // Last, when the values of the variant are in the data set, so that the lists belong to
        // the new variant and not to the one before.
        protocol.UpdateParameterAddressLists();
    }

    std::vector<std::string> Upload() {
        std::vector<HARTTransactRequestInfo> requests;
        EXPECT_EQ(protocol.UploadRequests(CComVariant(u"UploadList"), &requests), S_OK);
        return Lines(requests);
    }
    // All that a download may write, with stored values or with those that are shown.
    std::vector<HARTTransactRequestInfo> DownloadRequests(bool stored = true) {
        std::vector<HARTTransactRequestInfo> requests;
        // Made anew for each call, so that what a test has set since the last download is seen.
        const DataSetView view = ViewDataSet(dn7::Description(), dtm);
        for (const tables::Request& row : dn7::Tables().download) {
            for (const Exchange& exchange :
                 ExchangesOf(dn7::Description(), row, tables::Write, view, false)) {
                // Has to precede WriteRequest, which is given only the trigger of the command.
                // These data tell apart the exchanges that share a command, such as "138 0001..."
                // and "138 0002...".
                if (exchange.data) protocol.SetRequestData(*exchange.command, *exchange.data);
                // The empty value lets every byte come from the data set. WriteRequest fills the
                // new element at once; its address must not be kept, since the next emplace_back
                // may move the vector.
                EXPECT_EQ(protocol.WriteRequest(CComVariant(exchange.command->trigger), CComVariant(), stored,
                                                &requests.emplace_back()),
                          S_OK);
            }
        }
        return requests;
    }
    std::vector<std::string> Download(bool stored = true) { return Lines(DownloadRequests(stored)); }
    static std::vector<std::string> Lines(const std::vector<HARTTransactRequestInfo>& requests) {
        std::vector<std::string> lines;
        for (const HARTTransactRequestInfo& request : requests) lines.push_back(LineOf(request));
        return lines;
    }
    // A failure is noted with the id, but the test goes on with an empty request.
    HARTTransactRequestInfo ReadRequest(DWORD id) {
        HARTTransactRequestInfo request;
        EXPECT_EQ(protocol.ReadRequest(CComVariant(id), &request), S_OK) << id;
        return request;
    }
    // The value goes into its own place in the data; the other bytes are the displayed ones,
    // because of the false.
    HARTTransactRequestInfo WriteRequest(DWORD id, const CComVariant& value) {
        HARTTransactRequestInfo request;
        EXPECT_EQ(protocol.WriteRequest(CComVariant(id), value, false, &request), S_OK) << id;
        return request;
    }
    // Returns the ids that got a value and leaves the verdict in outcome, where the next call
    // overwrites it. The constructor has already called it twice.
    std::vector<DWORD> Take(const HARTTransactRequestInfo& request, const HARTTransactResponseInfo& answer) {
        std::vector<DWORD> received;
        outcome = protocol.DistributeResponse(request, &answer, &received);
        return received;
    }

    const CComPtr<HartDtm> dtm = HartDtm::Create(Profile());
    // Declared after the DTM and so destroyed before it, as it works on that DTM.
    CqoFDT_HartProtocolImpl protocol{Profile()};
    CommandOutcome outcome;
};

}  // namespace

// --- Transfers ------------------------------------------------------------------------------------------

// Bytes without a parameter are those that the device has told.
TEST_F(Dn7Protocol, DownloadOfANewDataSet) {
    // The order counts as well as the bytes. "131 0107" and "131 0420" are one command sent twice:
    // 01 goes with the pressure unit 286, here 7, and 04 with the temperature unit 331, here 32 or
    // hex 20.
    EXPECT_THAT(Download(),
                ElementsAre("131 0107", "131 0420", "162 030102030105",
                            "17 FE0820820820820820820820820820820820820820820820",
                            "18 50548958E10E2C53520601CD08880B148320010100", "19 000000",
                            "22 3F00000000000000000000000000000000000000000000000000000000000000", "59 05",
                            "128 0100", "143 0001", "145 002741A4000040733333", "153 0107", "153 0420",
                            "155 020102030500AABBFF000101", "160 2C535206050549624E8043B7", "169 01350000",
                            "180 01", "176 01070000000000000000", "195 0100000000", "6 0001", "136 0002",
                            "138 000139000000002740800000", "138 00023942C800002741A00000", "167 0000"));

    // Seven requests fewer than the 24 above: 128, 195, 136 and both 138 are gone, and 131 and 153
    // go once each, with 0A in place of 01 and 04.
    ConfigureAs("Dv7");
    EXPECT_THAT(
        Download(),
        ElementsAre("131 0A20", "162 030102030102", "17 FE0820820820820820820820820820820820820820820820",
                    "18 116DE08208202C53520601CD08880B148320010100", "19 000000",
                    "22 3F00000000000000000000000000000000000000000000000000000000000000", "59 05",
                    "143 0001", "145 002741A4000040733333", "153 0A20", "155 021002030500AABBFF000101",
                    "160 2C5352060116DE0820820820", "169 01350000", "180 01", "176 0A204316000000000000",
                    "6 0001", "167 0000"));
}

TEST_F(Dn7Protocol, DownloadSendsEveryTablePoint) {
    // Parameter 345 is the number of table points. A new data set has two and sends 24 requests;
    // five points add three more of command 138, which makes 27. The count itself goes out as "136
    // 0005".
    dtm->Set(345, CComVariant(5));
    // 352 and 416 are the two values of the fifth point: 75.5 is sent as 42970000 and 16 as
    // 41800000, behind the point number 0005.
    dtm->Set(352, CComVariant(75.5));
    dtm->Set(416, CComVariant(16));
    const std::vector<std::string> requests = Download();
    EXPECT_EQ(requests.size(), 27u);
    EXPECT_THAT(requests, Contains("138 000539429700002741800000"));
    EXPECT_THAT(requests, Contains("136 0005"));
}

TEST_F(Dn7Protocol, DownloadTakesStoredOrDisplayValues) {
    // Set changes the stored and the displayed value, Display only the displayed one. So 33, hex
    // 21, is what a download of stored values sends, and 34, hex 22, what the other sends.
    dtm->Set(331, CComVariant(33));
    dtm->Display(331, CComVariant(34));
    EXPECT_THAT(Download(true), Contains("131 0421"));
    EXPECT_THAT(Download(false), Contains("131 0422"));
}

TEST_F(Dn7Protocol, UploadAsksEveryCommandWithItsData) {
    std::vector<std::string> expected = {"163",    "0",      "3",      "7",     "12",     "13",
                                         "15",     "16",     "20",     "70 00", "129 01", "132 01",
                                         "132 04", "135 00", "151 01", "151 04"};
    // All 32 points are asked for, 0001 to 0020 in hex, although a new data set writes only two of
    // them. With the 16 lines before and the 21 behind them that makes 69.
    for (int point = 1; point <= 32; ++point) expected.push_back(FormatText("137 00%02X", point));
    for (const char* line : {"144 00", "146 0000", "146 0001", "146 0002", "146 0003", "146 0004", "154 01",
                             "154 04", "156",      "161",      "168",      "170",      "171 02",   "171 03",
                             "171 04", "173 00",   "173 01",   "174",      "175 01",   "181",      "191 01"})
        expected.push_back(line);
    EXPECT_EQ(expected.size(), 69u);
    EXPECT_EQ(Upload(), expected);

    // Where a Dn7 is asked with 01 and then 04, a Dv7 is asked with 0A both times, so that equal
    // lines follow each other. Commands 129, 135 and 137 are not asked at all.
    ConfigureAs("Dv7");
    EXPECT_THAT(Upload(),
                ElementsAre("163", "0", "3", "7", "12", "13", "15", "16", "20", "70 00", "132 0A", "132 0A",
                            "151 0A", "151 0A", "144 00", "146 0000", "146 0001", "146 0002", "146 0003",
                            "146 0004", "154 0A", "154 0A", "156", "161", "168", "170", "171 02", "171 03",
                            "171 04", "173 00", "173 01", "174", "175 0A", "181", "191 0A"));
}

TEST_F(Dn7Protocol, OtherListsAskEachCommandOnce) {
    // Three parameters of command 13, one of command 7, one of the DTM's own, one that is only written
    dtm->AddList(u"Page", {826, 845, 846, 841, 10301, 10082});
    std::vector<HARTTransactRequestInfo> requests;
    // The first three ids share command 13 and are asked for once, at the place of the first. The
    // last two give no request, and the call succeeds all the same.
    EXPECT_EQ(protocol.UploadRequests(CComVariant(u"Page"), &requests), S_OK);
    EXPECT_THAT(Lines(requests), ElementsAre("13", "7"));

    // While a whole data set is transferred each member counts.
    dtm->Set(11, CComVariant(1));
    requests.clear();
    EXPECT_EQ(protocol.UploadRequests(CComVariant(u"Page"), &requests), S_OK);
    // Now each of the three members of command 13 has its own request. The DTM's own parameter and
    // the one that is only written still give none.
    EXPECT_THAT(Lines(requests), ElementsAre("13", "13", "13", "7"));

    EXPECT_EQ(protocol.UploadRequests(CComVariant(u"Missing"), &requests), E_FAIL);
}

// --- Single values --------------------------------------------------------------------------------------

TEST_F(Dn7Protocol, WriteNamesTheValueThatItCarries) {
    // The selector must follow the parameter that is written, not what happens to be set here: 286
    // and 331 both go with command 131, one behind 01 and the other behind 04.
    dtm->Set(10179, CComVariant(4));
    dtm->Set(10104, CComVariant(u"0001"));
    const struct {
        DWORD id;
        CComVariant value;
        const char* line;
    } cases[] = {
        {286, CComVariant(BYTE{8}), "131 0108"},                    // unit of the pressure
        {331, CComVariant(BYTE{33}), "131 0421"},                   // of the temperature
        {218, CComVariant(BYTE{8}), "153 0108"},                    // shown unit
        {363, CComVariant(50.0f), "138 001039424800002741A00000"},  // a percentage of point 16
        {427, CComVariant(12.0f), "138 00103942C800002741400000"},  // and its current
        {10266, CComVariant(1.0f), "176 01073F80000000000000"},     // range of the output
        {298, CComVariant(2.5f), "195 0140200000"},                 // damping
        {10074, CComVariant(), "149"},                              // goes without data
        {825, CComVariant(0x1234), "38 1234"},                      // change counter
        {841, CComVariant(BYTE{5}), "6 0501"},                      // polling address
    };
    // Bytes that the value does not cover come from the data set. The two cases of point 16, hex
    // 0010, show that a written value stays in its request: 363 is sent as 50, or 42480000, yet
    // the next request for that point carries 42C80000 again, which is 100.
    for (const auto& [id, value, line] : cases) EXPECT_EQ(LineOf(WriteRequest(id, value)), line) << id;
    dtm->Set(10301, CComVariant(u"odd"));
    HARTTransactRequestInfo request;
    EXPECT_EQ(protocol.WriteRequest(CComVariant(10281), CComVariant(4.0f), false, &request), E_INVALIDARG);
    // A height unit, a point of the tank table: no command of this device carries them.
    for (const DWORD id : {10126, 10306})
        EXPECT_EQ(protocol.WriteRequest(CComVariant(id), CComVariant(5), false, &request), E_INVALIDARG);
    // Pages see the selector too.
    EXPECT_EQ(dtm->Stored(10179), "4");
    // Stored and displayed value have to agree, because a request may be built from either.
    EXPECT_EQ(dtm->Displayed(10179), "4");
}

TEST_F(Dn7Protocol, ReadAsksWithTheDataThatArePrepared) {
    // A single read takes its selector from the data set, so a page has to set it first. An upload
    // brings its own, as 01 and 04 for this command.
    dtm->Set(10120, CComVariant(u"03"));
    EXPECT_EQ(LineOf(ReadRequest(10119)), "151 03");
    EXPECT_EQ(LineOf(ReadRequest(10209)), "142 00");
    EXPECT_EQ(LineOf(ReadRequest(841)), "7");

    HARTTransactRequestInfo request;
    // Any failure will do here, whereas the writes above are held to E_INVALIDARG.
    for (const DWORD id : {870, 10301, 5000})
        EXPECT_TRUE(FAILED(protocol.ReadRequest(CComVariant(id), &request))) << id;
}

// --- Answers --------------------------------------------------------------------------------------------

TEST_F(Dn7Protocol, AnswersReachTheParametersThatTheyName) {
    // The selector at the start of the answer decides where the rest goes. Behind 01 the bytes 27
    // 41200000 are unit 39 for 286 and 10 for 294; behind 04 the same places belong to 331 and
    // 337. The parameters of the other selector are listed with "" to show that nothing spills
    // over.
    const struct {
        DWORD asked;
        const char* data;
        std::map<DWORD, std::string> shown;  // "": unchanged
    } cases[] = {
        {10119,
         "01000000"
         "27"
         "41200000"
         "C1200000"
         "3F800000"
         "3F000000"
         "000000000000",
         {{286, "39"}, {294, "10"}, {296, "-10"}, {298, "1"}, {297, "0.5"}, {331, ""}, {337, ""}}},
        {10119,
         "04000000"
         "21"
         "42C80000"
         "C2480000"
         "3F800000"
         "41C80000"
         "000000000000",
         {{331, "33"}, {337, "100"}, {338, "-50"}, {340, "1"}, {339, "25"}, {286, ""}, {294, ""}}},
        {10065,
         "0005"
         "39"
         "42480000"
         "27"
         "41400000",
         {{352, "50"}, {416, "12"}, {348, ""}}},
        {10034,
         "0003"
         "27"
         "40A00000",
         {{877, "5"}, {281, ""}, {279, ""}}},
        {10063,
         "04"
         "21"
         "42480000"
         "C1200000",
         {{209, "50"}, {210, "-10"}, {208, ""}, {207, ""}}},
        // The pressure stands where another command has the temperature of a Dn7.
        {10075,
         "4000"
         "05"
         "27"
         "3FC00000"
         "C0"
         "010527"
         "40000000"
         "C0"
         "060520"
         "41A00000"
         "80",
         {{284, "1.5"}, {329, ""}, {334, ""}}},
    };
    for (const auto& [asked, data, shown] : cases) {
        const auto displayed = [&](DWORD id) { return dtm->Displayed(id); };
        // Noted anew for each case, since all cases share one data set: the 39 that the first case
        // gives to 286 is what the second must leave alone.
        std::map<DWORD, std::string> before;
        for (const auto& [id, text] : shown) before[id] = displayed(id);
        Take(ReadRequest(asked), AnswerOf(data));
        // The outcome counts as true when the answer was accepted.
        EXPECT_TRUE(outcome) << asked;
        for (const auto& [id, text] : shown)
            EXPECT_EQ(displayed(id), text.empty() ? before[id] : text) << id << " of " << asked;
    }
}

TEST_F(Dn7Protocol, AnswersTellPagesWhatIsFresh) {
    Take(ReadRequest(10119), AnswerOf("0100000027412000004120000041200000412000000000000000"));
    EXPECT_THAT(dtm->TakeNotes(), Contains("event 9 10152"));
    Take(ReadRequest(10119), AnswerOf("07"));
    // The shortened id rules out the neighbours of 10152 too. The event of the first answer does
    // not disturb this, because TakeNotes hands out each note only once.
    EXPECT_THAT(dtm->TakeNotes(), Not(Contains(HasSubstr("event 9 1015"))));
}

TEST_F(Dn7Protocol, ShortAnswersGiveWhatTheyHold) {
    // Six bytes hold eight characters of six bits each, which fills the tag and no more. The other
    // parameters of this command must not be among those received.
    const std::vector<DWORD> received = Take(ReadRequest(10009), AnswerOf("50548958E10E"));
    EXPECT_THAT(received, ElementsAre(826));
    EXPECT_EQ(dtm->Displayed(826), "TERIVNDN");
}

// An answer that does not hold what was asked for is none, whatever its response code says.
TEST_F(Dn7Protocol, AnswersThatSayNothingFail) {
    // Each of these answers has response code 0, so that only the data can make it fail. In the
    // last one the point is hex 0021, which is 33, one more than the 32 there are.
    const struct {
        DWORD asked;
        const char* data;
    } cases[] = {
        {846, "50548958E10E"},                // the date, of an answer that ends behind the tag
        {10009, "5054"},                      // all of this command
        {10009, "50548958E10E2"},             // half a byte
        {10009, "tag"},                       // no digits
        {10119, "01"},                        // only which variable is meant
        {10065, "00"},                        // not even that
        {10065, "002139424800002741400000"},  // a point that the device does not have
    };
    for (const auto& [asked, data] : cases) {
        // Without this the 6 of the case before would still be there and prove nothing about this
        // one.
        dtm->Set(kResponseCode, CComVariant(0));
        EXPECT_THAT(Take(ReadRequest(asked), AnswerOf(data)), IsEmpty()) << data;
        EXPECT_EQ(outcome.kind, CommandOutcome::Unanswered) << data;
        EXPECT_EQ(dtm->Stored(kResponseCode), "6") << data;
    }
}

TEST_F(Dn7Protocol, WriteAnswersBelongToTheirOwnRequest) {
    dtm->Set(286, CComVariant(8));
    dtm->Set(331, CComVariant(33));
    // All requests are built before the first answer comes, as the selector that a later request
    // leaves behind must not lead the answer of an earlier one astray.
    const std::vector<HARTTransactRequestInfo> requests = DownloadRequests();
    const auto pressureUnit = std::ranges::find(requests, "131 0108", &LineOf);
    // The iterator is dereferenced next, so the test has to stop here if the line is missing.
    ASSERT_NE(pressureUnit, requests.end());
    Take(*pressureUnit, AnswerOf("0108"));
    EXPECT_EQ(dtm->Displayed(286), "8");
    // Still 33. Command 131 carries this unit as well, but the request in hand was for the other
    // one.
    EXPECT_NE(dtm->Displayed(331), "8");
}

// --- Success and failure --------------------------------------------------------------------------------

TEST_F(Dn7Protocol, ResponseCodeTellsTheTruth) {
    using enum CommandOutcome::Kind;
    // Reading goes by command 7 and writing by command 6. The expected texts name command 7 for
    // writes too, because the number in them is that of the answer, and AnswerOf puts 7 into each.
    const HARTTransactRequestInfo read = ReadRequest(841);
    const HARTTransactRequestInfo write = WriteRequest(841, CComVariant(BYTE{5}));
    HARTTransactResponseInfo channelError;
    // An answer with an error of the channel has neither data nor response code; the channel's own
    // text is reported instead of the general one.
    channelError.m_error.emplace().m_bsCommunicationError = u"timeout";
    // The response code is looked at first: 2, 5 and 77 refuse even if data came along, while 112
    // is only a warning, which is reported although the command is accepted. Without such a code
    // the data decide: a read needs them, with or without a code, and a write is content with code
    // 0 alone. Where neither is there, the request is unanswered and 6 is stored. A code without a
    // text is reported in hex, 77 as 0x4D.
    const struct {
        const char* what;
        const HARTTransactRequestInfo& request;
        HARTTransactResponseInfo answer;
        CommandOutcome::Kind kind;
        const char* code;
        const char* error;
    } cases[] = {
        {"read", read, AnswerOf("0500"), Accepted, "0", ""},
        {"refused read", read, AnswerOf(nullptr, BYTE{5}), Refused, "5", "Too few data bytes received"},
        {"refused with data", read, AnswerOf("0500", BYTE{2}), Refused, "2", "Invalid selection"},
        {"read without data", read, AnswerOf(nullptr), Unanswered, "6", "Error on HART command 7"},
        {"read without code", read, AnswerOf("0500", std::nullopt), Accepted, "0", ""},
        {"nothing at all", read, AnswerOf(nullptr, std::nullopt), Unanswered, "6", "Error on HART command 7"},
        {"write", write, AnswerOf("0500"), Accepted, "0", ""},
        {"write without data", write, AnswerOf(nullptr), Accepted, "0", ""},
        {"write without code and data", write, AnswerOf(nullptr, std::nullopt), Unanswered, "6",
         "Error on HART command 7"},
        {"unknown code", write, AnswerOf(nullptr, BYTE{77}), Refused, "77", "0x4D"},
        {"done with a warning", read, AnswerOf("0500", BYTE{112}), Accepted, "112", "tableoff"},
        {"channel's error", write, channelError, Unanswered, "6", "timeout"},
    };
    for (const auto& [what, request, answer, expected, code, error] : cases) {
        dtm->Set(kResponseCode, CComVariant(0));
        // Throws away the notes made so far, since an error of an earlier case would spoil those
        // that expect none.
        dtm->TakeNotes();
        Take(request, answer);
        EXPECT_EQ(outcome.kind, expected) << what;
        EXPECT_EQ(dtm->Stored(kResponseCode), code) << what;
        const std::vector<std::string> notes = dtm->TakeNotes();
        if (*error)
            EXPECT_THAT(notes, Contains(testing::AllOf(testing::StartsWith("error "), HasSubstr(error))))
                << what;
        else
            EXPECT_THAT(notes, Not(Contains(testing::StartsWith("error ")))) << what;
    }
    // No answer at all is allowed and counts as a failure. The list of received ids may be left
    // out too.
    EXPECT_FALSE(protocol.DistributeResponse(write, nullptr, nullptr));
    EXPECT_EQ(dtm->Stored(kResponseCode), "6");
}

TEST_F(Dn7Protocol, StatusOfTheDeviceIsKept) {
    Take(ReadRequest(841), AnswerOf("0500", BYTE{5}));
    // The device status is the high byte and the response code the low one: 0x40 and 5 make
    // 0x4005. The status is kept although the read was refused.
    EXPECT_EQ(dtm->Stored(128), std::to_string(0x4005));
    // The device status alone, 0x40 in decimal.
    EXPECT_EQ(dtm->Stored(749), "64");
    EXPECT_EQ(dtm->Displayed(749), "64");
}

TEST_F(Dn7Protocol, ExtractsOneValueWithoutTouchingTheDataSet) {
    // Kept for the comparison below: Take would put the answer into the data set, ExtractResponse
    // must not.
    const std::string before = dtm->Displayed(757);
    const HARTTransactResponseInfo answer = AnswerOf("0501");
    CComVariant value;
    EXPECT_TRUE(protocol.ExtractResponse(ReadRequest(757), &answer, value.Out()));
    // Parameter 757 is the second byte of command 7, so "0501" gives 1; the 05 before it is the
    // polling address.
    EXPECT_EQ(StandInCore::TextOf(value), "1");
    EXPECT_EQ(dtm->Displayed(757), before);

    // One answer without data, and one that ends just before the byte of 757.
    const HARTTransactResponseInfo empty = AnswerOf(nullptr), tooShort = AnswerOf("05");
    CComVariant none;
    // A write is done without data, so this succeeds although there is no value to give. The same
    // empty answer fails for a read.
    EXPECT_TRUE(protocol.ExtractResponse(WriteRequest(757, CComVariant(1)), &empty, none.Out()));
    EXPECT_FALSE(protocol.ExtractResponse(ReadRequest(757), &empty, none.Out()));
    EXPECT_FALSE(protocol.ExtractResponse(ReadRequest(757), &tooShort, none.Out()));
    // Neither the success without a value nor the two failures may have put anything into the
    // variant.
    EXPECT_EQ(none.vt, VT_EMPTY);
}

// --- Connecting -----------------------------------------------------------------------------------------

TEST_F(Dn7Protocol, ConnectsToTheAddressOfTheDataSet) {
    // The ampersand has to arrive as it is, not in the escaped form that XML would need.
    dtm->Set(1, CComVariant(u"PT & 1"));
    dtm->Set(121, CComVariant(7));
    HARTConnectRequestInfo request;
    EXPECT_EQ(protocol.PrepareConnectRequest(&request), S_OK);
    EXPECT_EQ(request.m_bsTag, u"PT & 1");
    EXPECT_EQ(request.m_shortAddress, 7);
    EXPECT_EQ(request.m_longFrameRequired, false);
    // While 120 has not been set, only the short address of parameter 121 is given.
    EXPECT_FALSE(request.m_longAddress);

    dtm->Set(120, CComVariant(true));
    // Gives 122 to 126 the values 22 to 26, all different, so that the checks of the first and the
    // last byte would notice a shifted or reversed order.
    for (DWORD id = 122; id <= 126; ++id) dtm->Set(id, CComVariant(id - 100));
    // A fresh request, so that nothing in it can be left over from the one before.
    HARTConnectRequestInfo longRequest;
    EXPECT_EQ(protocol.PrepareConnectRequest(&longRequest), S_OK);
    ASSERT_TRUE(longRequest.m_longAddress);
    EXPECT_EQ(longRequest.m_longAddress->m_byManufacturerId, 22);
    EXPECT_EQ(longRequest.m_longAddress->m_byAddress3, 26);
}

TEST_F(Dn7Protocol, TakesThePollingAddressFromTheFrameIfItMayChange) {
    CComPtr<IXMLDOMDocument2> document;
    ASSERT_TRUE(TryCreateXmlDocument(CComBSTR(u"<FDT><DtmDevice><BusInformation><SlaveAddress "
                                              u"slaveAddress=\"9\"/></BusInformation></DtmDevice></FDT>"),
                                     &document));
    VARIANT_BOOL done = VARIANT_FALSE;
    EXPECT_EQ(protocol.SetSlaveAddress(&done, document), S_OK);
    CComBSTR text;
    EXPECT_EQ(protocol.GetSlaveAddressDocument(&done, &text), S_OK);
    // Only the element of the address comes back, not the document around it that was handed in.
    EXPECT_EQ(text, u"<SlaveAddress slaveAddress=\"9\" />");

    // With this status on 121, the parameter of the short address, the frame's address is turned
    // down. The flag must then be false, whatever the two calls above have left in it.
    dtm->PutParameterStatus(121, 0x70);
    EXPECT_EQ(protocol.SetSlaveAddress(&done, document), E_ACCESSDENIED);
    EXPECT_FALSE(done);
}
