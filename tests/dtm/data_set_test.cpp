// The data set: stored, loaded, damaged, locked, and the frame's part in it.

#include <fstream>
#include <limits>

#include "Tervin Dn7/Profile.h"
#include "tests/dtm/dtm_fixture.h"
#include "tests/fdt/schemas.h"
#include "toolkit/include/interfaces/Channels.h"
#include "toolkit/include/qoFDT_VariantConversion.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

using DataSet = DtmTest;

namespace {

// Id and value of every stored parameter.
std::vector<std::string> StoredValues(const DtmInstance& dtm) {
    const auto info = dtm.As<IqoFdtParameterInfo>();
    const auto handler = dtm.As<IqoFdtParameterHandler4>();
    std::vector<std::string> values;
    LONG count = 0;
    handler->GetParameterCount(&count);
    for (LONG i = 0; i < count; ++i) {
        ULONG id = 0;
        CComVariant stored, value;
        handler->GetParameterIdByIndex(i, &id);
        info->GetParameterAttribute(CComVariant(id), CComVariant(DWORD{PA_DATA_SET}), &stored);
        if (!stored.boolVal) continue;
        info->GetParameterAttribute(CComVariant(id), CComVariant(DWORD{PA_VALUE}), &value);
        CComBSTR text;
        // Turning values of different types into text lets lists from two processes or two
        // instances be compared entry by entry; the 826 set below would give "826: TT-5".
        VariantToString(&value, &text);
        values.push_back(std::to_string(id) + ": " + ToUtf8(text.View()));
    }
    return values;
}

// Suite and test name as gtest joins them. Both must be renamed together with the test below, or
// the filter matches nothing and the child process ends without storing anything.
constexpr char kStoreElsewhere[] = "DataSet.DISABLED_StoreForAnotherProcess";

}  // namespace

// The other process of the next test: stores a Dv7 and writes down what its parameters were.
TEST_F(DataSet, DISABLED_StoreForAnotherProcess) {
    const std::string file = getenv("DATA_SET_FILE");
    ASSERT_EQ(RegisterLibrary(LIBRARY_FOLDER "/TervinDn7DTM.so"), S_OK);
    DtmInstance dv7(CLSID_Tervin_Dn7, frame, u"TT 5");
    ASSERT_TRUE(dv7.CreateConfigured(1));
    ASSERT_TRUE(SetValue(dv7, 826, u"TT-5") && SetValue(dv7, 298, 2.5f) && SetValue(dv7, 829, u"°C & \"Ω\""));
    const Bytes stored = dv7.Save();
    std::ofstream(file, std::ios::binary).write(reinterpret_cast<const char*>(stored.data()), stored.size());
    // One parameter to a line, as the parent splits the file at line ends; a value with a line
    // break would not compare equal.
    std::ofstream values(file + ".txt");
    for (const std::string& line : StoredValues(dv7)) values << line << '\n';
    ASSERT_TRUE(dv7.PrepareToRelease());
}

// The program runs itself as a child that stores the data set, so whatever the load needs must be
// in the bytes and not in memory left over from saving. The fixture names its root folder after
// the process id, so the child also has a registry of its own.
TEST_F(DataSet, LoadsWhatAnotherProcessStored) {
    const std::string file = testing::TempDir() + "data_set_" + std::to_string(getpid());
    const std::string program = std::filesystem::read_symlink("/proc/self/exe");
    const std::string command = "DATA_SET_FILE='" + file + "' '" + program +
                                "' --gtest_filter=" + kStoreElsewhere +
                                " --gtest_also_run_disabled_tests >/dev/null";
    // gtest exits with a nonzero code when a test fails, so a failed assertion in the child stops
    // the parent here.
    ASSERT_EQ(std::system(command.c_str()), 0);
    std::ifstream data(file, std::ios::binary), text(file + ".txt");
    const std::string stored((std::istreambuf_iterator<char>(data)), {});
    std::vector<std::string> expected;
    for (std::string line; std::getline(text, line);) expected.push_back(line);
    // Removed before the assertions below, because a failed ASSERT leaves the test at once and the
    // files would stay behind.
    std::filesystem::remove(file);
    std::filesystem::remove(file + ".txt");

    ASSERT_EQ(RegisterLibrary(LIBRARY_FOLDER "/TervinDn7DTM.so"), S_OK);
    DtmInstance dv7(CLSID_Tervin_Dn7, frame, u"TT 5");
    ASSERT_TRUE(dv7.Create());
    ASSERT_TRUE(dv7.Load({reinterpret_cast<const BYTE*>(stored.data()), stored.size()}));
    // Two empty lists would be equal as well; this shows that the child really wrote its
    // parameters.
    ASSERT_GT(expected.size(), 100u);
    EXPECT_EQ(StoredValues(dv7), expected);
    ASSERT_TRUE(dv7.Environment() && dv7.Config());
    EXPECT_EQ(StoredValues(dv7), expected);
    ASSERT_TRUE(dv7.PrepareToRelease());
}

// The work is split: one instance is given the truncated forms in turn, a fresh victim takes each
// overwritten form, and a third loads the good data right after a failed load.
TEST_F(DataSet, RefusesADamagedOne) {
    ASSERT_TRUE(dtm.CreateConfigured() && SetValue(dtm, TEST_RANGE, 7.0f) &&
                SetValue(dtm, TEST_COMMENT, u"ä"));
    const Bytes stored = dtm.Save();
    const std::vector<std::string> expected = StoredValues(dtm);
    ASSERT_TRUE(dtm.PrepareToRelease());

    DtmInstance other = NewInstance();
    ASSERT_TRUE(other.Create());
    // Runs from no bytes up to one byte less than the whole, so the complete data set is not among
    // them.
    for (size_t length = 0; length < stored.size(); ++length) {
        ASSERT_FALSE(other.Load(std::span(stored).first(length))) << length;
        ASSERT_EQ(StateOf(other), dsUP);
    }
    // Counts and lengths at their extremes, wherever they stand
    for (size_t place = 0; place + 4 <= stored.size(); ++place) {
        // Four equal bytes read the same in either byte order: 0x7FFFFFFF is the greatest signed
        // 32-bit number, 0xFFFFFFFF the greatest unsigned one or -1.
        for (const BYTE byte : {0x7F, 0xFF}) {
            Bytes damaged = stored;
            std::fill_n(damaged.begin() + place, 4, byte);
            DtmInstance victim = NewInstance();
            ASSERT_TRUE(victim.Create());
            // The answer is not checked, since the bytes may fall into a plain value and leave a
            // set that still loads; what counts is that the call returns.
            victim.Load(damaged);
        }
    }
    ASSERT_TRUE(other.InitNew()) << "a damaged data set leaves nothing behind";
    // The damaged data held 7.0 and the default is 5.0, so a value left by a partial load would
    // show.
    EXPECT_EQ(Value(other, TEST_RANGE), CComVariant(5.0f));
    DtmInstance third = NewInstance();
    ASSERT_TRUE(third.Create() && !third.Load(std::span(stored).first(stored.size() / 2)));
    ASSERT_TRUE(third.Load(stored));
    EXPECT_EQ(StoredValues(third), expected);
}

TEST_F(DataSet, TakesOnlyBytes) {
    ASSERT_TRUE(dtm.Create());
    const CComPtr<MemoryBag> bag = MemoryBag::Create();
    const auto storage = dtm.As<IPersistPropertyBag>();
    EXPECT_EQ(storage->Load(bag, nullptr), S_FALSE) << "no such property";
    bag->values[u"DTM_DATA"] = CComVariant(u"text");
    EXPECT_EQ(storage->Load(bag, nullptr), S_FALSE);
    // Each bound is a count and a lower index, so this is a 2 by 2 table: the right element type,
    // but not a flat run of bytes.
    SAFEARRAYBOUND bounds[] = {{2, 0}, {2, 0}};
    CComVariant table;
    table.parray = SafeArrayCreate(VT_UI1, 2, bounds);
    // From here on the variant owns the array and destroys it in its destructor.
    table.vt = VT_ARRAY | VT_UI1;
    bag->values[u"DTM_DATA"] = table;
    EXPECT_EQ(storage->Load(bag, nullptr), S_FALSE);
    EXPECT_EQ(StateOf(dtm), dsUP);
}

// The dirty flag is followed through a whole round: set before the first save, cleared by a save
// that asks for it, set again by a change.
TEST_F(DataSet, TravelsInTheFramesOwnStream) {
    CComPtr<IStream> stream;
    ASSERT_EQ(CreateStreamOnHGlobal(nullptr, TRUE, &stream), S_OK);
    ASSERT_TRUE(dtm.CreateConfigured() && SetValue(dtm, TEST_RANGE, 7.0f));
    const auto source = dtm.As<IPersistStreamInit>();
    EXPECT_EQ(source->IsDirty(), S_OK);
    ASSERT_EQ(source->Save(stream, TRUE), S_OK);
    EXPECT_EQ(source->IsDirty(), S_FALSE);
    ASSERT_TRUE(SetValue(dtm, TEST_RANGE, 8.0f));
    EXPECT_EQ(source->IsDirty(), S_OK) << "a host that asks first must save this change";

    // Saving left the position behind the data, and loading reads from the current position.
    stream->Seek({0}, STREAM_SEEK_SET, nullptr);
    DtmInstance other = NewInstance();
    ASSERT_TRUE(other.Create());
    ASSERT_EQ(other.As<IPersistStreamInit>()->Load(stream), S_OK);
    EXPECT_EQ(Value(other, TEST_RANGE), CComVariant(7.0f));
    EXPECT_TRUE(dtm.PrepareToRelease());
}

TEST_F(DataSet, GoesToAnotherInstanceAsADocument) {
    DtmInstance other = NewInstance(u"P2");
    ASSERT_TRUE(dtm.CreateConfigured() && other.CreateConfigured());
    // Characters that markup must escape, and a tab, which an XML reader turns into a space when
    // it stands unescaped in an attribute. 0.1 has no exact binary form, so the document needs
    // enough digits for the same float to come back.
    ASSERT_TRUE(SetValue(dtm, TEST_TAG, u"\"A\" & <B>") && SetValue(dtm, TEST_RANGE, 0.1f) &&
                SetValue(dtm, TEST_COMMENT, u"ä\t'"));
    CComBSTR document;
    ASSERT_EQ(dtm.As<IDtmParameter>()->GetParameters(nullptr, &document), S_OK);
    VARIANT_BOOL done = VARIANT_FALSE;
    ASSERT_EQ(other.As<IDtmParameter>()->SetParameters(nullptr, document, &done), S_OK);
    EXPECT_EQ(done, VARIANT_TRUE);
    for (const DWORD id : {TEST_TAG, TEST_RANGE, TEST_COMMENT})
        EXPECT_EQ(Value(other, id), Value(dtm, id)) << id;
    EXPECT_TRUE(dtm.PrepareToRelease() && other.PrepareToRelease());
}

TEST_F(DataSet, TellsWhenADocumentCannotBeTaken) {
    DtmInstance other = NewInstance(u"P2");
    ASSERT_TRUE(dtm.CreateConfigured() && other.CreateConfigured() && SetValue(dtm, TEST_TAG, u"new"));
    // Judged by the flag, not by the return code. It starts as FALSE, so a call that does not
    // write it counts as refused.
    const auto put = [&](const std::string& document) {
        VARIANT_BOOL done = VARIANT_FALSE;
        other.As<IDtmParameter>()->SetParameters(nullptr, CComBSTR(document), &done);
        return done == VARIANT_TRUE;
    };
    const auto get = [&] {
        CComBSTR document;
        EXPECT_EQ(dtm.As<IDtmParameter>()->GetParameters(nullptr, &document), S_OK);
        EXPECT_EQ(FdtSchemas().Check(ToUtf8(document.View())), "");
        return ToUtf8(document.View());
    };
    const std::string document = get();
    const std::string value = "float\"><fdt:NumberData number=\"5\"";
    ASSERT_THAT(document, HasSubstr(value));
    // In turn: a text under a numeric type, a text type for a numeric parameter, and a well-formed
    // number that is refused for its value.
    for (const char* wrong :
         {"float\"><fdt:StringData string=\"5\"", "ascii\"><fdt:StringData string=\"five\"",
          "float\"><fdt:NumberData number=\"11\""}) {
        std::string changed = document;
        EXPECT_FALSE(put(changed.replace(changed.find(value), value.size(), wrong))) << wrong;
    }
    // The tag in the same documents was "new", so taking them partly would show here.
    EXPECT_EQ(Value(other, TEST_TAG), CComVariant(u"PT 1")) << "taken as a whole, or not at all";

    // Devices answer this for a value that they do not have.
    ASSERT_TRUE(SetValue(dtm, TEST_RANGE, std::numeric_limits<float>::quiet_NaN()));
    // The NaN is passed over instead of refused: the tag of the same document arrives, and the
    // range of the receiver stays at 5.
    ASSERT_TRUE(put(get()));
    EXPECT_EQ(Value(other, TEST_TAG), CComVariant(u"new"));
    EXPECT_EQ(Value(other, TEST_RANGE), CComVariant(5.0f));
    EXPECT_TRUE(dtm.PrepareToRelease() && other.PrepareToRelease());
}

// --- Save requests --------------------------------------------------------------------------------------

TEST_F(DataSet, AsksTheFrameToSaveOncePerGroupOfChanges) {
    ASSERT_TRUE(dtm.Create() && dtm.InitNew() && dtm.Environment() && dtm.ChooseDeviceType());
    const auto storage = dtm.As<IqoFdtStorageState>();
    LONG state = -1;
    ASSERT_EQ(storage->SetStorageState(1), S_OK);
    EXPECT_EQ(storage->GetStorageState(&state), S_OK);
    EXPECT_EQ(state, 0) << "nothing counts before the DTM is configured";
    // The notice may come after Config has returned. It is waited for and taken away, or it would
    // turn up in the exact lists below.
    ASSERT_TRUE(dtm.Config() && frame->WaitFor("OnFunctionChanged"));
    frame->Take();

    const auto core = dtm.As<IqoFdtBaseDTM>();
    // Delays are counted: two calls with true need two with false, so the first false still holds
    // the request back.
    core->SetDelaySave(CComVariant(true));
    core->SetDelaySave(CComVariant(true));
    SetValue(dtm, TEST_RANGE, 1.0f);
    SetValue(dtm, TEST_COMMENT, u"a");
    core->SetDelaySave(CComVariant(false));
    EXPECT_THAT(frame->Take(), IsEmpty());
    core->SetDelaySave(CComVariant(false));
    // This one has no matching true and must not bring a second SaveRequest.
    core->SetDelaySave(CComVariant(false));
    EXPECT_THAT(frame->Take(), ElementsAre("SaveRequest(P1)"));
    ASSERT_FALSE(dtm.Save().empty());
    ASSERT_TRUE(frame->WaitFor("OnParameterChanged"));
    const std::string changes = frame->Take().front();
    EXPECT_THAT(changes, HasSubstr("100"));
    EXPECT_THAT(changes, HasSubstr("101"));

    ASSERT_FALSE(dtm.Save().empty());  // again, with nothing changed
    ASSERT_TRUE(dtm.PrepareToRelease());
    EXPECT_THAT(frame->Take(), ElementsAre("OnPreparedToRelease(P1)"));
}

// --- The lock -------------------------------------------------------------------------------------------

TEST_F(DataSet, IsLockedOnceAndUnlockedWhenStored) {
    ASSERT_TRUE(dtm.CreateConfigured() && frame->WaitFor("OnFunctionChanged"));
    frame->Take();
    const auto core = dtm.As<IqoFdtBaseDTM>();
    EXPECT_EQ(core->UnlockDataSet(), E_UNEXPECTED);
    core->LockDataSet(TRUE);
    core->LockDataSet(TRUE);
    EXPECT_EQ(core->UnlockDataSet(), S_OK);
    // Changed between the two unlocks, while one lock is still held. The last unlock leaves the
    // frame's lock in place, as the change has not been saved.
    SetValue(dtm, TEST_RANGE, 1.0f);
    EXPECT_EQ(core->UnlockDataSet(), S_OK);
    EXPECT_THAT(frame->Take(), ElementsAre("LockDataSet(P1)", "SaveRequest(P1)")) << "not stored yet";
    // The frame now refuses to unlock. Saving must still yield data, and the refusal is reported
    // as an error message.
    frame->unlocksDataSet = false;
    ASSERT_FALSE(dtm.Save().empty());
    const auto notices = frame->Take();
    EXPECT_THAT(notices, testing::Contains("UnlockDataSet(P1)"));
    EXPECT_THAT(notices,
                testing::Contains("OnErrorMessage(P1, UnlockDataSet failed. Please clean up the database!)"));
    frame->unlocksDataSet = true;

    // Another instance holds it: the frame is not asked.
    const auto news = dtm.As<IFdtEvents>();
    VARIANT_BOOL done = VARIANT_FALSE;
    news->OnLockDataSet(CComBSTR(u"P2"), CComBSTR(u"user"), &done);
    frame->Take();
    core->LockDataSet(TRUE);
    EXPECT_THAT(frame->Take(), Not(testing::Contains(HasSubstr("LockDataSet"))));
    core->UnlockDataSet();
    EXPECT_TRUE(dtm.PrepareToRelease());
}

TEST_F(DataSet, LockEndsWithTheDtmWhenNobodySaves) {
    ASSERT_TRUE(dtm.CreateConfigured());
    ASSERT_FALSE(dtm.Save().empty());
    const auto core = dtm.As<IqoFdtBaseDTM>();
    core->LockDataSet(TRUE);
    SetValue(dtm, TEST_RANGE, 1.0f);
    core->UnlockDataSet();
    frame->Take();
    EXPECT_TRUE(dtm.PrepareToRelease());
    // Exactly one unlock: the earlier call of UnlockDataSet found an unsaved change and left the
    // frame's lock in place.
    EXPECT_THAT(frame->Take(), testing::Contains("UnlockDataSet(P1)").Times(1));
}

// --- The audit trail ------------------------------------------------------------------------------------

TEST_F(DataSet, ChangesOfChannelsAreAudited) {
    ASSERT_TRUE(dtm.CreateConfigured() && frame->WaitFor("OnFunctionChanged"));
    CComPtr<IUnknown> channel;
    ASSERT_EQ(dtm.As<IqoFdtChannelContainer4>()->GetChannel(CComBSTR(u"Value"), &channel), S_OK);
    const CComQIPtr<IqoFdtParameterHandler4> parameters(channel);
    VARIANT_BOOL done = VARIANT_FALSE;
    dtm.As<IqoFdtAuditTrail>()->EnableTransaction(VARIANT_TRUE, &done);
    frame->Take();
    EXPECT_EQ(parameters->SetParameterValue(CComVariant(u"Channel Tag"), CComVariant(u"PT & 4")), S_OK);
    // The four conditions must hold for one and the same notice. It carries raw XML, so the
    // ampersand appears escaped.
    EXPECT_THAT(
        frame->Take(),
        testing::Contains(testing::AllOf(
            testing::StartsWith("OnAuditTrailEvent(P1"), HasSubstr("fdt:name=\"Channel Tag (VT_BSTR)\""),
            HasSubstr("fdt:display=\"Process Channel Tag\""), HasSubstr("fdt:display=\"PT &amp; 4\""))));
}

// --- Channels -------------------------------------------------------------------------------------------

// Another instance tells of channels that it has. What the data set could not take back must not get in.
TEST_F(DataSet, TakesOverChannelsThatItCanStore) {
    ASSERT_TRUE(dtm.CreateConfigured());
    const auto channels = dtm.As<IqoFdtChannelPersist>();
    const auto count = [](const DtmInstance& instance) {
        CComVariant number;
        instance.As<IqoFdtChannelManagement>()->GetChannelCount(&number);
        return number.ulVal;
    };
    const DWORD before = count(dtm);
    CComBSTR fragment;
    channels->SetChannelsTransient(VARIANT_TRUE);
    ASSERT_EQ(channels->PutChannelsToXml(&fragment), S_OK);
    std::string text = ToUtf8(fragment.View());
    const auto add = [&](const char* name, const CLSID& clsid) {
        // Inserted before the last closing tag, so the additions follow the existing channels in
        // the order of the calls.
        text.insert(text.rfind("</ChannelCollection>"),
                    FormatText("<Channel name=\"%s\" clsid=\"%s\"/>", name, GuidToText(clsid, true).c_str()));
    };
    add("More", CLSID_TestChannel);
    add("Minimal", CLSID_MinimalProcessChannel);
    add("Foreign", CLSID_TestDtm);
    // Answers S_OK although not all three additions are taken: the count below grows by one.
    ASSERT_EQ(channels->GetChannelsFromXml(CComBSTR(text)), S_OK);
    EXPECT_EQ(count(dtm), before + 1);

    DtmInstance other = NewInstance(u"P2");
    ASSERT_TRUE(other.Create() && other.Load(dtm.Save()));
    EXPECT_EQ(count(other), before + 1);
}
