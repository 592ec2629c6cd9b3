// What the frame and other DTMs of a device learn about its data set.

#include "tests/habits/every_device_fixture.h"
#include "toolkit/include/CommonParameters.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/parameters/ParamCollection.h"
#include "toolkit/values/qoFDT_ArrayElements.h"

using testing::HasSubstr;

namespace {

constexpr DWORD kSecondPoint = 349;

// Adds two starting points to the common fixture: a table that is in force and changed in the data
// set, and stored bytes that look older than they are.
class DataSets : public EveryDevice {
protected:
    // The output follows a table, and the data set has another point of it.
    void ChangeTableInForce() {
        Connect();
        Tell("set loop.transferFunction 4");
        ASSERT_TRUE(Upload());
        // Set after the upload, so the device does not have this point yet and the next download
        // has a table to write.
        SetParamValueFloat(parameters, 3, kSecondPoint);
    }
    // Without marks, and without the word that there are some, at the end of the version.
    Bytes StoredByAnEarlierVersion() {
        LONG count = 0;
        parameters->GetParameterCount(&count);
        for (LONG n = 0; n < count; ++n) {
            ParInfo info;
            if (FAILED(parameters->Item(n, &info))) continue;
            // Only the status goes back, by PA_STATUS, and of it only this one mark is cleared.
            info.m_dwStatus &= ~PS_NOT_TOLD;
            parameters->SetParamAttributes(info.m_dwId, PA_STATUS, info);
        }
        Bytes stored = dtm.Save();
        // The stored data are plain bytes, so the UTF-16 text is searched for as bytes, wherever
        // it begins. Both texts have 14 characters, 28 bytes, so writing one over the other moves
        // nothing that follows.
        const auto bytesOf = [](std::u16string_view text) {
            return std::as_bytes(std::span(text.data(), text.size()));
        };
        const auto now = bytesOf(u"-000000000001}"), then = bytesOf(u"-000000000000}");
        const auto version = std::ranges::search(std::as_writable_bytes(std::span(stored)), now);
        EXPECT_EQ(version.size(), now.size());
        std::ranges::copy(then, version.begin());
        return stored;
    }
};

// The stored values by the numbers of their parameters.
std::map<DWORD, std::string> StoredValues(const DtmInstance& dtm) {
    std::map<DWORD, std::string> values;
    const auto parameters = dtm.As<IqoFdtParameterHandler4>();
    LONG count = 0;
    parameters->GetParameterCount(&count);
    for (LONG n = 0; n < count; ++n) {
        ParInfo info;
        // Parameters outside the data set are left out. The others are kept as text, so that
        // values of all types can be compared in one map.
        if (FAILED(parameters->Item(n, &info)) || !info.m_bDataSet) continue;
        values[info.m_dwId] = ToUtf8(GetParamValueString(parameters, info.m_dwId).View());
    }
    return values;
}

// The numbers of the parameters that carry the mark PS_NOT_TOLD, whether they belong to the data
// set or not.
std::set<DWORD> NotTold(const DtmInstance& dtm) {
    std::set<DWORD> ids;
    const auto parameters = dtm.As<IqoFdtParameterHandler4>();
    LONG count = 0;
    parameters->GetParameterCount(&count);
    for (LONG n = 0; n < count; ++n) {
        ParInfo info;
        if (SUCCEEDED(parameters->Item(n, &info)) && info.m_dwStatus & PS_NOT_TOLD) ids.insert(info.m_dwId);
    }
    return ids;
}

// As frames change single values.
std::string Enter(const DtmInstance& dtm, DWORD id, const std::string& value, const std::string& type) {
    CComBSTR answer;
    const CComBSTR item(
        "<?xml version=\"1.0\"?><FDT xmlns=\"x-schema:DTMItemListSchema.xml\" "
        "xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"><DtmItemList><DtmItem fdt:id=\"" +
        std::to_string(id) + "\"><fdt:Variant dataType=\"" + type + "\"><fdt:NumberData number=\"" + value +
        "\"/></fdt:Variant></DtmItem></DtmItemList></FDT>");
    // A refused value also returns S_OK. The refusal stands in the answer, as "invalidValue",
    // which is why callers get the answer back.
    EXPECT_EQ(dtm.As<IDtmSingleInstanceDataAccess>()->Write(item, &answer), S_OK);
    return ToUtf8(answer.View());
}

}  // namespace

TEST_P(DataSets, TheOtherDtmOfADeviceHasWhatAnUploadBrought) {
    Connect();
    AddTwin();
    ASSERT_TRUE(Upload());
    // Saving is what passes values on to the twin; EndWithAllThatWasSavedToldAndNoLock shows that
    // unsaved ones do not reach it.
    ASSERT_FALSE(dtm.Save().empty());
    while (StoredValues(twin) != StoredValues(dtm) && frame->WaitFor("OnParameterChanged")) frame->Take();
    // The loop ends when both agree or when no further notice comes, so the comparison is made
    // once more here.
    EXPECT_EQ(StoredValues(twin), StoredValues(dtm));
    EXPECT_EQ(Count(twinFrame, "SaveRequest"), 0u) << "what it heard is stored already";
}

// Its download would write over them.
TEST_P(DataSets, TheOtherDtmOfADeviceKnowsWhatTheDeviceDidNotTell) {
    Connect();
    AddTwin();
    // The order matters: the first round leaves marks in both instances, and the second must take
    // them away again in both.
    for (const char* display : {"short 156 2", "healthy"}) {
        Tell(display);
        ASSERT_TRUE(Upload());
        ASSERT_FALSE(dtm.Save().empty());
        while (NotTold(twin) != NotTold(dtm) && frame->WaitFor("OnParameterChanged")) frame->Take();
        // The string_view makes this a comparison of texts instead of pointers.
        EXPECT_EQ(NotTold(dtm).empty(), display == std::string_view("healthy"));
        EXPECT_EQ(NotTold(twin), NotTold(dtm));
    }
}

TEST_P(DataSets, ADataSetThatWasOnlyLoadedIsStoredAsItWas) {
    Connect();
    ASSERT_TRUE(Upload());
    const Bytes stored = dtm.Save();
    EXPECT_EQ(dtm.Save(), stored);
    AddTwin();
    // S_FALSE means unchanged since loading, so the twin has no reason to ask for a save.
    EXPECT_EQ(twin.As<IPersistStreamInit>()->IsDirty(), S_FALSE);
    EXPECT_EQ(Count(twinFrame, "SaveRequest"), 0u);
    EXPECT_EQ(twin.Save(), stored);
}

// Polling address and loop current mode decide whether the device can be found, and its output be used.
TEST_P(DataSets, LeaveTheDeviceWhatNobodyHasTold) {
    constexpr DWORD kTag = 826, kAddress = 841;
    Connect();
    // Both are set in the device directly and not uploaded, so the data set still has its own
    // start values for them. The download must write the tag and leave these two alone.
    Tell("set device.pollingAddress 5");
    Tell("set loop.mode 0");
    SetParamValueString(parameters, u"NEW", kTag);
    ASSERT_TRUE(Download());
    EXPECT_EQ(Tell("show device.tag"), "NEW");
    EXPECT_EQ(Tell("show device.pollingAddress"), "5");
    EXPECT_EQ(Tell("show loop.mode"), "0");
    EXPECT_TRUE(IsEqual());

    // The second address equals the start value, so comparing values cannot tell that somebody
    // entered it. It must reach the device all the same, even though the DTM is reopened in
    // between, while the loop mode still stays the device's own.
    for (const LONG address : {7, 0}) {  // which it also begins with
        SetParamValueInt(parameters, address, kAddress);
        EXPECT_FALSE(IsEqual());
        Reopen();
        ASSERT_TRUE(Download());
        EXPECT_EQ(Tell("show device.pollingAddress"), std::to_string(address));
        EXPECT_EQ(Tell("show loop.mode"), "0");
        EXPECT_TRUE(IsEqual());
    }
}

// They had no marks, and their uploads read less.
TEST_P(DataSets, OfEarlierVersionsLeaveTheDeviceItsOwn) {
    const std::string_view type = GetParam().transmitter;
    const bool readsLess = type == "Dn7" || type == "Dv7";
    constexpr DWORD kTag = 826, kPreambles = 822;
    Configure();
    SetParamValueString(parameters, u"OLD", kTag);
    // The tag and this value are entered before storing, so they must reach the device; everything
    // in the list below must not be overwritten.
    if (readsLess) SetParamValueInt(parameters, 9, kPreambles);  // is no start value, so somebody's
    const Bytes stored = StoredByAnEarlierVersion();
    ASSERT_TRUE(dtm.PrepareToRelease());
    // The order counts, and && keeps it: the stored data are loaded first, and a step that fails
    // ends the chain.
    ASSERT_TRUE(dtm.Load(stored) && dtm.Environment() && dtm.Config());
    GoOnline();
    std::vector<std::string> own{"device.pollingAddress 5", "loop.mode 0"};
    if (readsLess) own.insert(own.end(), {"device.rate 2", "timer.state 0", "timer.interval 200"});
    // The hyphen leaves out plain "Dq7", while "Dq7-Pressure" gets both this cell and the next.
    if (type.starts_with("Dq7-")) own.push_back("pressure.damping 3");
    if (type == "Dq7-Pressure") own.push_back("decimals.pressure 1");
    for (const std::string& cell : own) Tell("set " + cell);
    ASSERT_TRUE(Download());
    for (const std::string& cell : own) {
        // "device.rate 2" is split at the blank: "device.rate" is asked for and "2" is expected.
        const size_t blank = cell.find(' ');
        EXPECT_EQ(Tell("show " + cell.substr(0, blank)), cell.substr(blank + 1)) << cell;
    }
    EXPECT_EQ(Tell("show device.tag"), "OLD");
    EXPECT_EQ(Tell("show device.responsePreambles"), readsLess ? "9" : "5");
    EXPECT_TRUE(IsEqual());
}

TEST_P(DataSets, LetTheMaintenanceTimerRun) {
    constexpr DWORD kTag = 826, kInterval = 253;
    Connect();
    Tell("set timer.state 0");
    Tell("set timer.interval 200");
    // Writing the interval starts the countdown afresh, as the 100 at the end shows. A download
    // that wrote the unchanged 200 again would lose the 77, so one that brings only a new tag must
    // leave the interval out.
    Tell("set timer.remaining 77");
    ASSERT_TRUE(Upload());
    SetParamValueString(parameters, u"NEW", kTag);
    ASSERT_TRUE(Download());
    EXPECT_EQ(Tell("show timer.remaining"), "77");
    SetParamValueInt(parameters, 100, kInterval);
    ASSERT_TRUE(Download());
    EXPECT_EQ(Tell("show timer.remaining"), "100");
}

// Silence ends a download; what the device refuses, also to tell, does not.
TEST_P(DataSets, NameAllThatHasNotReachedTheDevice) {
    constexpr DWORD kAlarm = 858, kDeviceText = 258;
    Connect();
    ASSERT_TRUE(Upload());
    SetParamValueString(parameters, u"NEW", kDeviceText);
    SetParamValueInt(parameters, 0, kAlarm);
    // Silence is noticed only when the waiting runs out, and the faster clock shortens that.
    PlatformClock::SetSpeed(100);
    Tell("silent 143");
    EXPECT_FALSE(Download());
    // The commas on both sides demand that other names stand before and after this one, so the
    // list may not stop at the first.
    EXPECT_TRUE(IsTold(", Device ID, "));
    EXPECT_NE(Tell("show device.text"), "NEW");
    Tell("healthy");
    // Now command 170 is answered, but with code 16, which the message gives as "Access
    // restricted". The download goes on to the device text and still returns false in the end.
    Tell("code 170 16");
    EXPECT_FALSE(Download());
    EXPECT_TRUE(IsTold("Maintenance interval (Access restricted)"));
    EXPECT_EQ(Tell("show device.text"), "NEW");
    PlatformClock::SetSpeed(1);
}

TEST_P(DataSets, ListsNameTheCommandsOfTransfers) {
    Connect();
    // By the names of the parameters that stand for them, such as "command_132_Id".
    const auto commandsOf = [&](const char16_t* list) {
        std::set<int> commands;
        CComVariant members;
        VARIANT_BOOL done = VARIANT_FALSE;
        dtm.As<IqoFDTParamList>()->GetListMembers(CComVariant(list), members.Out(), &done);
        for (const VARIANT& trigger : ArrayElements<VARIANT>(members, VT_VARIANT)) {
            ParInfo info;
            EXPECT_EQ(parameters->GetItemById(trigger.ulVal, &info), S_OK);
            // sizeof counts the terminating zero, so it is 8, the length of "command_". From
            // "command_132_Id" this leaves "132_Id", and stoi stops at the underscore with 132.
            commands.insert(std::stoi(ToUtf8(info.m_bsStrId.View()).substr(sizeof "command")));
        }
        return commands;
    };
    const std::set<int> read = commandsOf(u"UploadList"), written = commandsOf(u"DownloadList");
    ASSERT_TRUE(Upload());
    ASSERT_TRUE(Download());
    // Both transfers have run by now. A command that was sent has to be in one of the two lists,
    // no matter which.
    for (const std::string& request : requests) {
        const int command = std::stoi(request);
        const bool hasParameter = command != 34;  // in one library none stands for it
        EXPECT_TRUE(read.contains(command) || written.contains(command) || !hasParameter) << request;
    }
}

// The device takes points only while its output is linear.
TEST_P(DataSets, ACancelledDownloadLeavesTheTableOfTheDeviceInForce) {
    // Zero means that the device has no such parameter; the test then passes without checking
    // anything.
    if (!TransferFunction()) return;
    ChangeTableInForce();
    const auto online = dtm.As<IDtmOnlineParameter>();
    std::string function = "4";
    int gap = 0;
    // Each round cancels one exchange later than the last. The rounds end with the first one in
    // which the device was no longer at 4 when cancelled, or as soon as something fails, also in
    // ChangeTableInForce.
    for (; function == "4" && !HasFailure(); ++gap) {
        int left = gap;
        channel->answer = [&](int command, const std::string& data) {
            const auto told = Answer(command, data);
            // With a gap of 2, the third exchange cancels. The device has answered by then, so
            // function is what it holds at that moment, and this must still hold when the transfer
            // is over.
            if (left-- == 0) {
                VARIANT_BOOL done = VARIANT_FALSE;
                function = Tell("show loop.transferFunction");
                online->CancelAction(CComBSTR(u"T"), &done);
                EXPECT_TRUE(done);
            }
            return told;
        };
        VARIANT_BOOL accepted = VARIANT_FALSE;
        online->DownloadRequest(CComBSTR(u"T"), nullptr, &accepted);
        EXPECT_TRUE(accepted);
        // Cancelling only asks for the end; progress returns to 0 when the transfer is really
        // over.
        EXPECT_TRUE(WaitUntil([&] { return GetParamValueInt(parameters, common::Progress) == 0; }));
        EXPECT_EQ(Tell("show loop.transferFunction"), function) << "cancelled in exchange " << gap;
    }
    // The device left its table no earlier than in the eleventh exchange, so at least ten
    // cancelled downloads were checked with the table in force.
    EXPECT_GT(gap, 10);
}

TEST_P(DataSets, TheOutputIsCalledLinearOnlyWhenItIs) {
    if (!TransferFunction()) return;
    ChangeTableInForce();
    bool isCalledLinear = false;
    frame->react = [&](const std::string& notice) {
        // One such notice is enough, and a later one does not clear it.
        isCalledLinear |= notice.find("The current output is linear now") != notice.npos;
    };
    PlatformClock::SetSpeed(100);
    // With these two commands unanswered the download fails while the device stays at 4, so a
    // notice that called the output linear would be false.
    Tell("silent 47");
    Tell("silent 167");
    EXPECT_FALSE(Download());
    Tell("healthy");
    EXPECT_TRUE(Upload());  // the user hears everything in its order
    EXPECT_EQ(Tell("show loop.transferFunction"), "4");
    EXPECT_FALSE(isCalledLinear);
    PlatformClock::SetSpeed(1);
}

// Nobody has told how many points there are, but who enters one sees a number beside it.
TEST_P(DataSets, APointIsEnteredWithTheirNumber) {
    if (!TransferFunction()) return;
    Connect();
    // Command 135 is answered with code 64 during the upload only; from "healthy" on, the device
    // answers as usual.
    Tell("code 135 64");
    ASSERT_TRUE(Upload());
    Tell("healthy");
    Enter(dtm, TransferFunction(), "4", "int");
    // The function alone is not enough: without a point entered, the download fails and the output
    // stays linear. With the second point the same download goes through.
    EXPECT_FALSE(Download());
    EXPECT_EQ(Tell("show loop.transferFunction"), "0");
    SetParamValueFloat(parameters, 3, kSecondPoint);
    EXPECT_FALSE(IsEqual());
    PlatformClock::SetSpeed(100);  // the device checks its table
    EXPECT_TRUE(Download());
    EXPECT_EQ(Tell("show loop.transferFunction"), "4");
    EXPECT_THAT(Tell("cells .point2"), HasSubstr(".point2 = 3\n"));
    EXPECT_TRUE(IsEqual());
}

// The device has lost its display module and uses its table.
TEST_P(DataSets, KeepWhatTheDeviceLacks) {
    constexpr DWORD kDisplayModule = 211, kLanguage = 213;
    Connect();
    ASSERT_TRUE(Upload());
    Tell("set displayModule.present 0");
    Tell("set loop.transferFunction 4");
    // TransferFunction() is 0 for a device without it, and the test of id skips that one. Reading
    // just these two tells the DTM what has changed, without an upload.
    for (const DWORD id : {kDisplayModule, TransferFunction()})
        EXPECT_TRUE(!id || ReadDevice(parameters, id));
    EXPECT_THAT(Enter(dtm, kLanguage, "0", "int"), HasSubstr("number=\"0\""));
    if (TransferFunction()) {
        // The closing quote is left out, so that "42" matches with decimals behind it as well.
        EXPECT_THAT(Enter(dtm, kSecondPoint, "42", "float"), HasSubstr("number=\"42"));
    }
    EXPECT_FALSE(IsEqual());
    ASSERT_TRUE(Download());
    EXPECT_EQ(Tell("show display.language"), "0");
    EXPECT_TRUE(IsEqual());
}

// A range has several names in the device's answers, but a download writes it under one.
TEST_P(DataSets, WhatTheDeviceTellsTwiceIsEnteredOnce) {
    Configure();
    const bool isEarlier = GetParam().transmitter == std::string_view("Dq7");
    const bool isTemperature = GetParam().transmitter == std::string_view("Dv7");
    constexpr DWORD kPvUpperRange = 864, kUpperRange = 10266, kTaught = 878, kDamping = 298, kMinimum = 207;
    // The range is entered under the one name that the device's download writes; for "Dq7" this is
    // another number than for the rest. The value must then appear under the other names too.
    Enter(dtm, isEarlier ? kPvUpperRange : kUpperRange, "0.5", "float");
    EXPECT_FLOAT_EQ(GetParamValueFloat(parameters, kPvUpperRange), 0.5F);
    EXPECT_FLOAT_EQ(GetParamValueFloat(parameters, kTaught), 0.5F);
    for (const DWORD id : {kTaught, isTemperature ? kDamping : kMinimum}) {
        const float before = GetParamValueFloat(parameters, id);
        // A name that is not written refuses the entry and keeps its value. Otherwise the data set
        // would hold a number that no download brings to the device.
        EXPECT_THAT(Enter(dtm, id, "7", "float"), testing::HasSubstr("invalidValue")) << id;
        EXPECT_FLOAT_EQ(GetParamValueFloat(parameters, id), before) << id;
    }
}

// A unit takes many numbers along, also to the other DTM.
TEST_P(DataSets, OneChangeIsOneSave) {
    Configure();
    AddTwin();
    const auto change = [&](DWORD id, const char* value) {
        // Earlier notices are taken away first, so the count covers this change alone.
        frame->Take();
        Enter(dtm, id, value, "int");
        EXPECT_EQ(GetParamValueInt(parameters, id), std::atoi(value));
        return Count(frame, "SaveRequest");
    };
    const bool isTemperature = GetParam().transmitter == std::string_view("Dv7");
    EXPECT_EQ(isTemperature ? change(331, "33") : change(286, "6"), 1u);
    EXPECT_EQ(change(841, "5"), 1u);
    // The twin gets its values after a save; the wait may end without agreement, which the
    // comparison then shows.
    ASSERT_FALSE(dtm.Save().empty());
    WaitUntil([&] { return StoredValues(twin) == StoredValues(dtm); });
    EXPECT_EQ(StoredValues(twin), StoredValues(dtm));
    frame->Take();
    // Everything is saved at this point, so switching the delay on and off again must not ask for
    // another save.
    dtm.As<IqoFdtBaseDTM>()->SetDelaySave(CComVariant(true));
    dtm.As<IqoFdtBaseDTM>()->SetDelaySave(CComVariant(false));
    EXPECT_EQ(Count(frame, "SaveRequest"), 0u);
}

// The frame may forget the DTM inside the last notice, and then nobody is left to tell its other DTM
// anything.
TEST_P(DataSets, EndWithAllThatWasSavedToldAndNoLock) {
    for (const bool isSaved : {true, false}) {
        Configure();
        AddTwin();
        frame->Take();
        Enter(dtm, 841, "5", "int");
        // Save is called in the first round only, as the test of isSaved comes first.
        EXPECT_TRUE(!isSaved || !dtm.Save().empty());
        ASSERT_TRUE(dtm.PrepareToRelease());
        EXPECT_EQ(frame->Notices().back(), "OnPreparedToRelease(P1)");
        EXPECT_EQ(Count(frame, "UnlockDataSet"), Count(frame, "LockDataSet"));
        // Without a save the entered 5 is given up, and the twin keeps the 0 it began with.
        EXPECT_EQ(GetParamValueInt(twin.As<IqoFdtParameterHandler4>(), 841), isSaved ? 5 : 0);
        // The frame and the test each hold the twin, and both let go before the next round adds a
        // new one.
        frame->twin.Release();
        EXPECT_TRUE(twin.PrepareToRelease());
        twin.dtm.Release();
    }
}

TEST_P(DataSets, AFrameMayWriteWhileItIsAskedForTheLock) {
    constexpr DWORD kWithin = 841, kAsked = 847;
    Configure();
    frame->Take();
    bool writes = true;
    frame->react = [&](const std::string& notice) {
        // The exchange lets the first request through and no other. Without it, a lock request
        // caused by the inner entry would enter the value again, and so on without end.
        if (notice.starts_with("LockDataSet") && std::exchange(writes, false))
            Enter(dtm, kWithin, "5", "int");
    };
    Enter(dtm, kAsked, "7", "int");
    EXPECT_EQ(GetParamValueInt(parameters, kWithin), 5);
    EXPECT_EQ(GetParamValueInt(parameters, kAsked), 7);
    ASSERT_FALSE(dtm.Save().empty());
    // One lock serves both entries, and it is given back once they are saved.
    EXPECT_EQ(Count(frame, "LockDataSet"), 1u);
    EXPECT_EQ(Count(frame, "UnlockDataSet"), 1u);
}

// The device has one output only: with the number of another it would refuse its alarm current for good.
TEST_P(DataSets, NobodyEntersAnotherOutput) {
    constexpr DWORD kOutput = 10237;
    if (GetParam().transmitter == std::string_view("Dq7")) return;  // has no such parameter
    Configure();
    EXPECT_THAT(Enter(dtm, kOutput, "4", "int"), testing::HasSubstr("invalidValue"));
    // The refused entry must leave the start value as it was.
    EXPECT_EQ(GetParamValueInt(parameters, kOutput), 0);
}

// Tests written with TEST_P run only when their suite is given parameters, here the devices that
// GetParam() returns.
FOR_EVERY_DEVICE(DataSets);
