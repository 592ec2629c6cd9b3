// Documents that come from outside: what is taken of them, and a word why something is not.

#include <atomic>
#include <chrono>
#include <regex>
#include <set>
#include <thread>

#include "tests/habits/every_device_fixture.h"
#include "tests/platform/com_fixture.h"
#include "toolkit/parameters/ParamCollection.h"

using testing::Contains;
using testing::HasSubstr;

namespace {

// Tests how a DTM takes parameters that reach it from outside: an imported stream, a change heard
// from another DTM, or the frame's parameter document. Rows are built as text, given to the DTM by
// Import or Hear, and the outcome is then read from the data set with Stored, IsNotTold or Export.
// IsTold looks among the frame's notices for the reason why something was left out. Import and
// Hear take the older notices away first, so IsTold must follow the call that it judges.
constexpr DWORD kHolds = 10, kAddress = 121, kDeviceType = 753, kDate = 846, kMessage = 842;
// The number 841 is one that the DTM knows, but the text id beside it is not the DTM's own. If the
// number alone counted, 841 would become 10.
constexpr char kForeign[] = "<Parameter id=\"841\" str_id=\"other\" value=\"10\"/>";

class Documents : public EveryDevice {
protected:
    // The online state is given up before the communication. The channel is released only after
    // the frame has had its notice; when that fails to come, the result is false and the channel
    // is not released here.
    bool Disconnect() {
        VARIANT_BOOL done = VARIANT_FALSE;
        dtm.As<IDtmOnlineHold>()->ReleaseOnline();
        dtm.dtm->PrepareToReleaseCommunication(&done);
        return frame->WaitFor("OnPreparedToReleaseCommunication") && dtm.ReleaseCommunication();
    }
    // The stream stands at its end after writing, so it is set back to the start before the text
    // is read from it.
    std::string Export() {
        CComPtr<IStream> stream;
        CComBSTR document;
        VARIANT_BOOL done = VARIANT_FALSE;
        CreateStreamOnHGlobal(nullptr, TRUE, &stream);
        EXPECT_EQ(dtm.As<IDtmImportExport>()->Export(stream, &done), S_OK);
        stream->Seek({0}, STREAM_SEEK_SET, nullptr);
        EXPECT_EQ(ReadBstrFromStream(stream, &document), S_OK);
        return ToUtf8(document.View());
    }
    // The result is what the DTM reports through its out parameter, not the HRESULT. The frame's
    // notices are taken before the call, so that an earlier error message cannot pass for one
    // about this document.
    bool Import(const std::string& document) {
        CComPtr<IStream> stream;
        VARIANT_BOOL done = VARIANT_FALSE;
        CreateStreamOnHGlobal(nullptr, TRUE, &stream);
        WriteBstrToStream(stream, CComBSTR(document));
        stream->Seek({0}, STREAM_SEEK_SET, nullptr);
        frame->Take();
        dtm.As<IDtmImportExport>()->Import(stream, &done);
        return done != VARIANT_FALSE;
    }
    // Rows arrive here as a change told by another DTM. Only S_OK counts as taken, so S_FALSE
    // makes the result false just as an error does.
    bool Hear(const std::string& rows) {
        frame->Take();
        return dtm.As<IFdtEvents>()->OnParameterChanged(
                   CComBSTR(u"P1"),
                   CComBSTR("<?xml version=\"1.0\"?><OnParameterChangedDocument><PARAMETERS>" + rows +
                            "</PARAMETERS></OnParameterChangedDocument>")) == S_OK;
    }
    // As exports have it.
    std::string Row(DWORD id, const std::string& value) {
        // The text id is asked of the DTM itself, since the same number can have another one in
        // another library.
        CComVariant textId, name;
        const auto info = dtm.As<IqoFdtParameterInfo>();
        info->GetParameterAttribute(CComVariant(id), CComVariant(DWORD{PA_STRING_ID}), &textId);
        return FormatText("<Parameter id=\"%u\" str_id=\"%s\" value=\"%s\"/>", id,
                          ToUtf8(ViewOf(textId.bstrVal)).c_str(), value.c_str());
    }
    // Of all rows.
    static std::string Without(const char* attribute, const std::string& rows) {
        // The whitespace before the name keeps a search for id from matching inside str_id. Spaces
        // before the equals sign are allowed because exports pad their attributes, and Without is
        // used on a whole export too.
        return std::regex_replace(rows, std::regex("\\s" + std::string(attribute) + " *=\"[^\"]*\""), "");
    }
    static std::string Document(const std::string& rows) { return "<PARAMETERS>" + rows + "</PARAMETERS>"; }
    // What frames read with a bad quality.
    static std::set<DWORD> Invalid(const DtmInstance& of) {
        std::set<DWORD> ids;
        const auto all = of.As<IqoFdtParameterHandler4>();
        LONG count = 0;
        all->GetParameterCount(&count);
        for (LONG n = 0; n < count; ++n) {
            ParInfo info;
            // Items that cannot be read and those without the data set flag are passed over, so
            // the sets of two DTMs compare only what belongs to the data set.
            if (FAILED(all->Item(n, &info)) || !info.m_bDataSet) continue;
            // Both bits are masked and compared with one: a value that is invalid and locked gives
            // both bits, which differs from PS_INVALID alone, and is left out.
            if ((info.m_dwStatus & (PS_INVALID | PS_LOCKED)) == PS_INVALID) ids.insert(info.m_dwId);
        }
        return ids;
    }
    // A number that the DTM does not know gives false, the same as a value that was told.
    bool IsNotTold(DWORD id) {
        ParInfo info;
        return SUCCEEDED(parameters->GetItemById(id, &info)) && info.m_dwStatus & PS_NOT_TOLD;
    }
    std::string Stored(DWORD id) { return ToUtf8(GetParamValueString(parameters, id).View()); }
    // Any error message ends the wait, and the reason is then looked for in all notices present.
    // The function hides the one of the same name in the base class, which has to be called as
    // EveryDevice::IsTold.
    bool IsTold(const std::string& reason) {
        return frame->WaitFor("OnErrorMessage", 5000) &&
               std::ranges::any_of(frame->Notices(), [&](const auto& notice) {
                   return notice.starts_with("OnErrorMessage") && notice.find(reason) != notice.npos;
               });
    }
};

}  // namespace

TEST_P(Documents, AnExportComesBackWhole) {
    Connect();
    Tell("short 156 2");  // what the device did not tell stays marked
    ASSERT_TRUE(Upload());
    ASSERT_TRUE(Disconnect());
    const std::string exported = Export();
    ASSERT_TRUE(dtm.PrepareToRelease());
    Configure();
    // The new data set must differ from the export at first, or the comparisons after the import
    // would prove nothing.
    EXPECT_NE(Export(), exported);
    // Earlier versions did not mark what breaks its limits because the device has told it so.
    constexpr std::string_view kMark = "\ttold  =\"1\" \r\n";
    std::string earlier = exported;
    // The search goes on from the place of the erased mark, not behind it, so that a mark which
    // moves up to that place is found as well.
    for (size_t at = 0; (at = earlier.find(kMark)) != earlier.npos;) earlier.erase(at, kMark.size());
    // The document without marks comes first. In the other order the marks could be left over from
    // the import before, and it would not show that the DTM sets them itself.
    for (const std::string& document : {earlier, exported}) {
        EXPECT_TRUE(Import(document));
        EXPECT_EQ(Export(), exported);
    }
}

// The numbers grow with their unit, and so do the limits.
TEST_P(Documents, BringValuesAsGoodAsThoseThatAreLoaded) {
    // The string_view makes this a comparison of the texts; two plain char pointers would compare
    // addresses.
    const bool isTemperature = GetParam().transmitter == std::string_view("Dv7");
    Connect();
    PlatformClock::SetSpeed(100);
    AddTwin();
    ASSERT_TRUE(Upload());
    ASSERT_TRUE(Disconnect());
    // Only the unit is brought, and the DTM converts the numbers and limits that depend on it.
    ASSERT_TRUE(Import(Document(isTemperature ? Row(331, "33") : Row(286, "12"))));
    const std::string exported = Export();
    ASSERT_FALSE(dtm.Save().empty());
    ASSERT_TRUE(frame->WaitFor("OnParameterChanged"));
    // The same change has arrived on two ways: the twin has heard of it as an event, the first DTM
    // has converted its own values. The wait above makes sure that the event was sent before the
    // twin is looked at.
    const std::set<DWORD> heard = Invalid(twin), converted = Invalid(dtm);
    ASSERT_TRUE(twin.PrepareToRelease());
    // A new twin loads what the first DTM saves now, which gives the set that the others are
    // measured by.
    AddTwin();
    const std::set<DWORD> loaded = Invalid(twin);
    EXPECT_EQ(heard, loaded);
    EXPECT_EQ(converted, loaded);
    // The frame lets go of the twin, so that the import into the new DTM below is not passed on to
    // it.
    frame->twin.Release();
    ASSERT_TRUE(dtm.PrepareToRelease());
    Configure();
    ASSERT_TRUE(Import(exported));
    EXPECT_EQ(Invalid(dtm), loaded);
}

TEST_P(Documents, OfAnotherDeviceTypeAreRefused) {
    Configure();
    const std::string own = Export();
    for (const char* type : {"32745", "32746", "32747", "32748"}) {
        // The device's own type would rightly be taken, so three of the four types remain if it is
        // in the list.
        if (Stored(kDeviceType) == type) continue;
        const std::string row = Row(kDeviceType, type);
        // For the device type the number is enough to refuse a document: the row counts without
        // its text id, and also when it has no value to compare.
        for (const std::string& its : {row, Without("str_id", row), Without("value", row)}) {
            // The message stands before the type, so a DTM that took rows as it met them would
            // have stored NEW already. The comparison of exports at the end would show it.
            EXPECT_FALSE(Import(Document(Row(kMessage, "NEW") + its)));
            EXPECT_TRUE(IsTold("another type of device"));
        }
    }
    // Two libraries serve the same type, and in each of them the numbers mean other parameters.
    const std::string type = Row(kDeviceType, Stored(kDeviceType));
    // Here the type is right, and the strange text id at a known number is what gives the other
    // library away.
    EXPECT_FALSE(Import(Document(type + Row(kMessage, "NEW") + kForeign)));
    EXPECT_TRUE(IsTold("another type of device"));
    EXPECT_EQ(Export(), own);
}

// Only its text id tells what a number means.
TEST_P(Documents, AreRefusedWhenNothingInThemIsForTheDevice) {
    Configure();
    const std::string own = Export(), withoutValue = Without("value", Row(kMessage, "NEW"));
    // Four ways to bring nothing: no rows, a strange text id, a known parameter without a value,
    // and a whole export whose text ids are gone.
    for (const std::string& document :
         {Document(""), Document(kForeign), Document(withoutValue), Without("str_id", own)}) {
        EXPECT_FALSE(Import(document));
        EXPECT_TRUE(IsTold("no value of the document fits"));
    }
    EXPECT_EQ(Export(), own);
    // One usable row is enough for success, and the row without a value beside it does no harm.
    // The date is written as day, month and year since 1900 in hex: 18 02 7C is 24.02.2024.
    EXPECT_TRUE(Import(Document(withoutValue + Row(kDate, "18027C"))));
    EXPECT_EQ(Stored(kDate), "18027C");
}

// An export lacks what cannot be taken. What another DTM tells is taken whole or not at all.
TEST_P(Documents, AreTakenAsFarAsTheyArePossible) {
    Configure();
    // One case for each kind of refusal: outside the limits, a day that the month lacks, a choice
    // that is not in the list, and text where a number belongs.
    const struct {
        DWORD id;
        const char* value;
        const char* reason;
    } wrong[] = {
        {kAddress, "200", "PollAddress\": 200 is not within 0 to 63"},
        {kDate, "1F027C", "Date\": \"1F027C\" is no possible value"},  // 31.02.2024
        {757, "9", "9 is not one of the choices"},
        {841, "much", "\"much\" is no possible value"},
    };
    for (const auto& [id, value, reason] : wrong) {
        const std::string rows = Row(kMessage, "NEW") + Row(id, value), before = Stored(id);
        // The import of the round before has left NEW, so the message is set back before each
        // round. Otherwise the check that Hear takes nothing could not hold.
        SetParamValueString(parameters, u"OLD", kMessage);
        EXPECT_FALSE(Hear(rows)) << value;
        EXPECT_TRUE(IsTold(reason)) << reason;
        EXPECT_EQ(Stored(kMessage), "OLD");
        // The same rows as a document: the message is taken, the wrong value is left out with the
        // same reason, and the old value stays but is marked as not told.
        EXPECT_TRUE(Import(Document(rows))) << value;
        EXPECT_TRUE(IsTold(reason)) << reason;
        EXPECT_EQ(Stored(kMessage), "NEW");
        EXPECT_EQ(Stored(id), before);
        EXPECT_TRUE(IsNotTold(id));
    }

    // The DTM's own state is nobody else's, and a number alone tells no parameter.
    EXPECT_TRUE(Import(Document(Row(kHolds, "1") + kForeign + Row(kMessage, "NEW"))));
    // Rows that are passed over are no error. Hear succeeds although neither of the two changes
    // anything, unlike a known parameter with an impossible value.
    EXPECT_TRUE(Hear(Row(kHolds, "1") + kForeign));
    EXPECT_EQ(Stored(kHolds), "0");
    EXPECT_EQ(Stored(841), "0");
    EXPECT_EQ(Stored(kMessage), "NEW");
}

// A number without its unit means nothing.
TEST_P(Documents, LeaveOutNumbersWhoseUnitCannotBeTaken) {
    const bool isTemperature = GetParam().transmitter == std::string_view("Dv7");
    const DWORD unit = isTemperature ? 331 : 286, kUpperSensorLimit = 294;
    Configure();
    const std::string before = Stored(kUpperSensorLimit);
    // The unit 99 is refused, so 17 has no known unit and is left out too. The message depends on
    // no unit and is taken.
    EXPECT_TRUE(Import(Document(Row(unit, "99") + Row(kUpperSensorLimit, "17") + Row(kMessage, "NEW"))));
    EXPECT_TRUE(IsTold("its unit was not taken"));
    EXPECT_EQ(Stored(kUpperSensorLimit), before);
    EXPECT_EQ(Stored(kMessage), "NEW");
    // A device that did not tell it. Who enters a number now means it in the unit that is shown beside it.
    parameters->PutParameterStatus(unit, PS_NOT_TOLD);
    EXPECT_TRUE(Import(Document(Row(kUpperSensorLimit, "17"))));
    EXPECT_FALSE(IsNotTold(unit));

    // The numbers that the data set keeps are meant in the unit that it keeps.
    GoOnline();
    EXPECT_TRUE(Upload());
    EXPECT_TRUE(Disconnect());
    // The import succeeds although its only row is not taken, and the unit must not be marked as
    // not told: the uploaded numbers still rely on it.
    EXPECT_TRUE(Import(Document(Row(unit, "99"))));
    EXPECT_FALSE(IsNotTold(unit));
}

// The points of a table in force cannot be changed one by one, but a document brings others.
TEST_P(Documents, LeaveOutImpossiblePointsAlsoOfATableInForce) {
    constexpr DWORD kPoint = 349;
    const bool isPercent = TransferFunction() && GetParam().transmitter != std::string_view("Dq7-Level");
    // For the other types the test ends here and passes without checking anything.
    if (!isPercent) return;
    Configure();
    // The value comes first and the number of the parameter second: the transfer function is set
    // to 4, which puts the table in force.
    SetParamValueInt(parameters, 4, TransferFunction());
    const std::string before = Stored(kPoint);
    EXPECT_TRUE(Import(Document(Row(kPoint, "1e6") + Row(kMessage, "NEW"))));
    EXPECT_TRUE(IsTold("Table point 2 input"));
    EXPECT_EQ(Stored(kPoint), before);
}

// With the device's own values in their places it would follow a table that nobody has entered.
TEST_P(Documents, PutNoTableInForceOfWhichTheyLackSomething) {
    if (!TransferFunction()) return;
    const struct {
        DWORD id;
        const char* value;
    } lacking[] = {{345, "3"}, {349, "20"}};
    for (const auto& [id, value] : lacking) {
        Configure();
        std::string rows = Row(TransferFunction(), "4") + Row(348, "10") + Row(350, "30");
        // Each round spoils one of the two rows. For 345 the document has "none" at 345 and 20 at
        // 349; in the next round 345 gets 3 and 349 gets "none".
        for (const auto& [other, its] : lacking) rows += Row(other, other == id ? "none" : its);
        EXPECT_TRUE(Import(Document(rows)));
        EXPECT_TRUE(IsNotTold(id));
        requests.clear();
        GoOnline();
        // The device's own points are kept as text, to show after the failed download that none of
        // them was written.
        const std::string before = Tell("cells .point");
        EXPECT_FALSE(IsEqual());
        EXPECT_FALSE(Download());
        EXPECT_TRUE(EveryDevice::IsTold("Number of table points, Table point 1 input, "));
        // The first letter is left out so that the text matches with a capital or a small one.
        EXPECT_TRUE(EveryDevice::IsTold("ransfer function"));
        EXPECT_EQ(Tell("cells .point"), before);
        EXPECT_EQ(Tell("show loop.transferFunction"), "0");

        // Once the missing value is entered, the same data set can be loaded and the device
        // follows the table.
        SetParamValueString(parameters, CComBSTR(value), id);
        PlatformClock::SetSpeed(100);  // the device checks its table
        EXPECT_TRUE(Download());
        EXPECT_EQ(Tell("show loop.transferFunction"), "4");
        EXPECT_TRUE(IsEqual());
        EXPECT_TRUE(Disconnect());
    }
}

// The refusal is told through another thread, and that lets others in.
TEST_P(Documents, ThatAreRefusedAreSeenByNobody) {
    Configure();
    const std::string own = Stored(kMessage);
    CComPtr<IStream> stream;
    // The other thread is an apartment of its own, so it needs a marshalled interface. Its calls
    // then run on this thread, and only when this thread lets them in.
    ASSERT_EQ(CoMarshalInterThreadInterfaceInStream(__uuidof(IqoFdtParameterHandler4), parameters, &stream),
              S_OK);
    std::set<std::string> seen;
    // Both flags are shared between the threads and therefore atomic. The set needs no lock,
    // because this thread reads it only after Join.
    std::atomic<bool> isReady = false, isRefused = false;
    const TestEvent ask;
    ApartmentThread other([&] {
        CComPtr<IqoFdtParameterHandler4> handler;
        // The call releases the stream itself, so the smart pointer has to give it up with Detach.
        CoGetInterfaceAndReleaseStream(stream.Detach(), __uuidof(IqoFdtParameterHandler4),
                                       reinterpret_cast<void**>(&handler));
        isReady = true;
        WaitForSingleObject(ask, INFINITE);
        // Without a handler the loop does not run and the set stays empty, which fails the check
        // at the end instead of hanging.
        while (handler && !isRefused) {
            CComVariant value;
            handler->GetParameterValue(CComVariant(kMessage), &value);
            seen.insert(value.vt == VT_BSTR ? ToUtf8(ViewOf(value.bstrVal)) : "no text");
        }
    });
    EXPECT_TRUE(WaitUntil([&] { return isReady.load(); }));
    SetEvent(ask);
    for (int tries = 0; tries < 5; ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));  // its call waits for this thread
        // The message alone would be possible, but the address 200 spoils the whole. If the DTM
        // stored first and took back later, the other thread could read NEW while the refusal is
        // told.
        EXPECT_FALSE(Hear(Row(kMessage, "NEW") + Row(kAddress, "200")));
    }
    // This has to come before Join, since the other thread reads until it sees the flag.
    isRefused = true;
    other.Join();
    EXPECT_THAT(seen, testing::ElementsAre(own));
}

// 25 bar must not become 25 kPa.
TEST_P(Documents, KeepQuantitiesWhenTheyBringOnlyTheUnit) {
    const bool isTemperature = GetParam().transmitter == std::string_view("Dv7");
    const DWORD unit = isTemperature ? 331 : 286, upperSensorLimit = 294;
    Connect();
    ASSERT_TRUE(Upload());
    ASSERT_TRUE(Disconnect());
    const std::string exported = Export();
    const double before = std::stod(Stored(upperSensorLimit));
    ASSERT_TRUE(Import(Document(Row(unit, isTemperature ? "33" : "12"))));
    // With the numbers: 100 °C must be shown as 212 °F, and 25 bar as 2500 kPa.
    EXPECT_FLOAT_EQ(std::stod(Stored(upperSensorLimit)), isTemperature ? before * 1.8 + 32 : before * 100);
    // Going back restores the exported text exactly, so the conversion leaves no rounding behind.
    EXPECT_TRUE(Import(exported));
    EXPECT_EQ(Export(), exported);
}

TEST_P(Documents, OfTheFrameHaveAddressesThatHartHas) {
    Configure();
    CComBSTR text;
    ASSERT_EQ(dtm.As<IDtmParameter>()->GetParameters(nullptr, &text), S_OK);
    // Each call changes a fresh copy of the text that was read at the start, so the second call
    // finds the address 0 again whatever the first has done.
    const auto put = [&](const std::string& from, const std::string& to) {
        std::string document = ToUtf8(text.View());
        const size_t place = document.find(from);
        EXPECT_NE(place, document.npos) << document;
        document.replace(place, from.size(), to);
        VARIANT_BOOL done = VARIANT_FALSE;
        frame->Take();
        dtm.As<IDtmParameter>()->SetParameters(nullptr, CComBSTR(document), &done);
        return done != VARIANT_FALSE;
    };
    EXPECT_FALSE(put("slaveAddress=\"0\"", "slaveAddress=\"200\""));
    EXPECT_TRUE(IsTold("200 is not within 0 to 63"));
    EXPECT_EQ(Stored(kAddress), "0");
    // 63 is the last address within the limits and must still be taken.
    EXPECT_TRUE(put("slaveAddress=\"0\"", "slaveAddress=\"63\""));
    EXPECT_EQ(Stored(kAddress), "63");
}

FOR_EVERY_DEVICE(Documents);
