// The methods of the device description, with a device that obeys, refuses or stays silent.

#include "tests/dn7/device_fixture.h"
#include "toolkit/device/DeviceMethods.h"
#include "toolkit/include/ScopeExit.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Texts = std::vector<UINT>;
using Requests = std::vector<std::string>;

// Response codes are 0 or above, so -1 can stand beside them in the same field; Refuse turns it
// into the "silent" order.
constexpr int kSilent = -1;
// Fourteen bytes that the tests put into the device's additional status.
constexpr char kStatus[] = "01020304050607000810111213FF";
// Requests are written as command, slash and data in hex. After a failure many methods read the
// status with a bare "48" and send the same bytes back with a second 48, so the two entries stand
// together in the expected lists.
constexpr char kStatusBack[] = "48/01020304050607000810111213FF";

constexpr DWORD kPositionCorrection = 200, kLoopCurrent = 856, kMethodRuns = 10091;

}  // namespace

// Each test runs a method by its name and then looks at three traces: the requests the device got,
// the messages the user got, and the values left in the parameters. The result of Run alone says
// little, since it is S_OK for a refused command too.
class Methods : public Dn7Test {
protected:
    Methods() {
        PlatformClock::SetSpeed(100);
        transmitter = MakeTransmitter("Dn7");
    }
    // The speed is set through a static function and would otherwise stay at 100 for the tests
    // that follow.
    ~Methods() { PlatformClock::SetSpeed(1); }

    // E_INVALIDARG comes back for a name that the description lacks; what the device refuses shows
    // only in the messages.
    HRESULT Run(const char* name) { return RunDeviceMethod(dn7::Description(), parameters, name); }
    // code: how the device answers the command from now on; kSilent: not at all, 0: as it should
    void Refuse(int command, int code) {
        // Takes back the refusal set before, so only one command at a time is disturbed. With code
        // 0 this is all that happens, whatever the command.
        Tell("healthy");
        const std::string number = std::to_string(command);
        if (code == kSilent)
            Tell("silent " + number);
        else if (code)
            Tell("code " + number + " " + std::to_string(code));
    }
    // Leaves an empty list, so the next call answers only what was sent in between.
    Requests TakeRequests() { return std::exchange(requests, {}); }
};

TEST_F(Methods, TellTheTruthAboutWhatTheDeviceDid) {
    struct Case {
        const char* method;
        int command, code;  // how the device answers this command
        Requests requests;
        Texts messages;
    };
    // The order of the cases counts, because all run on one connected DTM.
    // mth_lbl_messbereich_begin sends nothing after the case in which 48 stayed silent, but sends
    // its three requests after the pointer resets, whose last command, 132, was answered.
    const Case cases[] = {
        {"mth_Squawk", 0, 0, {"152/01", "152/00"}, {814}},
        {"mth_Squawk", 152, 5, {"152/01"}, {840}},
        {"mth_CorrectLage", 0, 0, {"128/0102", "129/01"}, {818}},
        {"mth_CorrectLage", 128, 5, {"128/0102", "48", kStatusBack}, {819}},
        {"mth_CorrectLage", 128, kSilent, {"128/0102", "48", kStatusBack}, {819}},
        {"mth_CorrectZeroPoint", 0, 0, {"193/01010700000000"}, {817}},
        {"mth_CorrectZeroPoint", 193, 5, {"193/01010700000000", "48", kStatusBack}, {816}},
        {"mth_fehlerspeicher_loeschen", 0, 0, {"149", "148"}, {}},
        {"mth_fehlerspeicher_loeschen", 149, 5, {"149"}, {840}},
        {"mth_fehlerspeicher_loeschen", 148, kSilent, {"149", "148"}, {840}},
        {"mth_geraetezustand_quitieren", 0, 0, {"48", kStatusBack}, {}},
        {"mth_geraetezustand_quitieren", 48, kSilent, {"48"}, {840}},
        {"mth_lbl_messbereich_begin", 0, 0, {}, {840}},  // the command before has failed
        {"pressure_pointer_reset", 0, 0, {"133/01", "132/01"}, {}},
        {"pressure_pointer_reset", 133, 5, {"133/01", "48", kStatusBack, "132/01"}, {926}},
        {"temperature_pointer_reset", 133, kSilent, {"133/04", "48", kStatusBack, "132/04"}, {1025}},
        {"mth_lbl_messbereich_begin", 0, 0, {"146/0003", "146/0004", "15"}, {}},
        {"mth_warmstart", 0, 0, {"42", "0"}, {833, 836}},
        {"mth_warmstart", 42, 5, {"42", "48", kStatusBack}, {833, 834}},
        {"mth_warmstart", 0, kSilent, {"42", "0", "48", kStatusBack}, {833, 834}},
        {"mth_werkdatenreset", 0, 0, {"183/00", "0"}, {837, 838, 839}},
        {"mth_werkdatenreset", 183, 5, {"183/00", "48", kStatusBack}, {837, 838, 840}},
        {"mth_werkdatenreset",
         0,
         kSilent,
         {"183/00", "0", "48", "48/0000000000000000000000000000"},
         {837, 838, 840}},
        {"mth_configuration_flag_reset", 0, 0, {"0", "38/0011"}, {}},
        {"mth_configuration_flag_reset", 0, kSilent, {"0", "48", kStatusBack}, {840}},
        {"mth_configuration_flag_reset", 38, kSilent, {"0", "38/0011", "48", kStatusBack}, {840}},
        {"mth_configuration_flag_reset",
         38,
         9,
         {"0", "38/0011", "0", "38/0011", "48", kStatusBack},
         {841, 840}},
    };
    Connect();
    for (const Case& test : cases) {
        SCOPED_TRACE(FormatText("%s, command %d answers %d", test.method, test.command, test.code));
        // Every case starts with a device that no earlier method has changed, so the status and
        // the refusal must be set after this line.
        transmitter = MakeTransmitter("Dn7");
        // A status other than zero shows what the reset did. If 183 is refused, the bytes sent
        // back are these; if it is accepted and only the following 0 stays silent, 48 already
        // reads fourteen zero bytes, and those are sent back.
        Tell(std::string("set status.additional ") + kStatus);
        Refuse(test.command, test.code);
        EXPECT_EQ(Run(test.method), S_OK);
        EXPECT_EQ(TakeRequests(), test.requests);
        EXPECT_EQ(TakeMessages(), test.messages);
        // The value must be back at 0 after failures as well as after success.
        EXPECT_EQ(GetParamValueInt(parameters, kMethodRuns), 0);
    }
    EXPECT_EQ(GetOnlineValueFloat(parameters, kLoopCurrent), 0);  // since the first failure
}

// One device goes through all cases here, so each case first sets its own cell to something the
// method must change. An empty "before" leaves the cell as it is. The two resets are told apart by
// the tag: PT-9 outlives mth_warmstart but becomes PT-4711 with mth_werkdatenreset.
TEST_F(Methods, DoWhatTheySay) {
    const struct {
        const char* method;
        std::string cell, before, after;  // in the device's memory
    } cases[] = {
        {"mth_Squawk", "device.squawk", "1", "0"},
        {"mth_CorrectLage", "pressure.value", "", "0"},
        {"mth_CorrectZeroPoint", "pressure.measured", "0.5", "12.4"},
        {"mth_fehlerspeicher_loeschen", "errors.time", "412", "0"},
        {"mth_geraetezustand_quitieren", "status.acknowledged", "0000000000000000000000000000", kStatus},
        {"mth_configuration_flag_reset", "status.device", "64", "0"},
        {"mth_warmstart", "device.tag", "PT-9", "PT-9"},
        {"mth_werkdatenreset", "device.tag", "PT-9", "PT-4711"},
        {"pressure_pointer_reset", "pressure.max", "21", "12.4"},
        {"temperature_pointer_reset", "temperature.max", "61", "24.6"},
    };
    Connect();
    // The cells are compared as text, and 12.4 and 24.6 can be expected only while the measured
    // values stand still.
    Tell("constant");
    Tell(std::string("set status.additional ") + kStatus);
    for (const auto& [method, cell, before, after] : cases) {
        if (!before.empty()) Tell("set " + cell + " " + before);
        EXPECT_EQ(Run(method), S_OK) << method;
        EXPECT_EQ(Tell("show " + cell), after) << method;
    }
}

TEST_F(Methods, SendNothingOffline) {
    Configure();
    // Drops what Configure has reported, so that the lists below hold the messages of the methods
    // alone.
    TakeMessages();
    EXPECT_EQ(Run("mth_CorrectZeroPoint"), S_OK);
    // Offline ends like a refusal: 816 is also the message when the device answers 193 with code
    // 5.
    EXPECT_THAT(TakeMessages(), ElementsAre(816));
    EXPECT_EQ(Run("mth_lbl_messbereich_begin"), S_OK);
    EXPECT_THAT(TakeMessages(), ElementsAre(840));
    EXPECT_EQ(Run("mth_werkdatenreset"), S_OK);
    EXPECT_THAT(TakeMessages(), ElementsAre(837, 838, 840));
    EXPECT_EQ(Run("no_such_method"), E_INVALIDARG);
}

TEST_F(Methods, ActOnlyOnTheUsersWord) {
    Connect();
    frame->dialogAnswer = u"buttonCancel";
    for (const char* method : {"mth_warmstart", "mth_werkdatenreset"}) {
        EXPECT_EQ(Run(method), S_OK);
        // Cancelling must come before the first request, not merely stop the later ones.
        EXPECT_THAT(TakeRequests(), IsEmpty());
    }
    // Code 9 makes the method ask whether to go on. With a yes it sends "0" and "38/0011" a second
    // time, as the table of cases above shows; here the pair must appear once.
    Refuse(38, 9);
    EXPECT_EQ(Run("mth_configuration_flag_reset"), S_OK);
    EXPECT_THAT(TakeRequests(), ElementsAre("0", "38/0011"));

    // A frame that cannot ask has not said yes.
    frame->dialogAnswer = u"buttonOk";
    // The answer would be yes, but the interface through which it is asked for is gone.
    frame->missing = {__uuidof(IFdtDialog)};
    EXPECT_EQ(Run("mth_werkdatenreset"), S_OK);
    EXPECT_THAT(TakeRequests(), IsEmpty());
    EXPECT_EQ(GetParamValueInt(parameters, kMethodRuns), 0);
}

// The order to correct must not stay in the data set, where the next download would find it.
TEST_F(Methods, LeaveTheModeOfThePositionCorrectionAsTheDeviceHasIt) {
    Connect();
    // The value in the data set first, then the one last known from the device; the two must agree
    // after each run.
    const auto modes = [&] {
        return std::pair(GetParamValueInt(parameters, kPositionCorrection),
                         GetOnlineValueInt(parameters, kPositionCorrection));
    };
    // Both start at 0, so a 1 left behind by a failed correction would show.
    SetBothValues(parameters, LONG{0}, kPositionCorrection);
    Refuse(128, 5);
    Run("mth_CorrectLage");
    EXPECT_EQ(modes(), std::pair(0, 0));
    // Here 128 is accepted and the second step fails, so a correction that was only half done must
    // not change the mode either.
    Refuse(129, kSilent);
    Run("mth_CorrectLage");
    EXPECT_EQ(modes(), std::pair(0, 0));
    Refuse(0, 0);
    Run("mth_CorrectLage");
    EXPECT_EQ(modes(), std::pair(1, 1));
}

// The same method sends 0A here where it sends 04 to a Dn7. The device has to be exchanged before
// Connect, since the constructor has made a Dn7.
TEST_F(Methods, ResetTheTemperaturePointerOfTheDeviceThatIsThere) {
    transmitter = MakeTransmitter("Dv7");
    Connect(kDv7);
    EXPECT_EQ(Run("temperature_pointer_reset"), S_OK);
    EXPECT_THAT(TakeRequests(), ElementsAre("133/0A", "132/0A"));
}
