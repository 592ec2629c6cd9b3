// Lines are lost for a moment. What was going on goes on afterwards, on every device: an open window can be
// used again, and what runs in the device ends.

#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <sstream>

#include "frame/Script.h"
#include "frame/commands/Command.h"

namespace {

struct Simulation {
    const char* page;
    const char* button;
    const char *cell, *idle;  // of the transmitter, and what it holds when nothing runs
};
constexpr Simulation kCurrent{"\"Current simulation\"", "4371", "loop.fixed", "nan"};
constexpr Simulation kLocate{"\"Locate device (squawk)\"", "4377", "device.squawk", "0"};
constexpr Simulation kPressure{"\"Pressure simulation\"", "4368", "pressure.simulated", "0"};

struct SimulatingDevice {
    const char *library, *dtm, *device;
    std::vector<Simulation> simulations;
};
void PrintTo(const SimulatingDevice& subject, std::ostream* text) {
    *text << subject.device;
}
const SimulatingDevice kSimulatingDevices[] = {
    {"TervinDn7DTM.so", "TervinDn7DTM.Tervin_Dn7 \"TERVIN Dn7\"", "Dn7", {kPressure, kCurrent, kLocate}},
    {"TervinDn7DTM.so",
     "TervinDn7DTM.Tervin_Dn7 Dv7",
     "Dv7",
     {{"\"Temperature simulation\"", "4368", "temperature.simulated", "0"}, kCurrent, kLocate}},
    {"TervinDq7LvlDTM.so",
     "TervinDq7LvlDTM.Tervin_Dq7_Level \"TERVIN Dq7 LEVEL\"",
     "Dq7-Level",
     {{"\"Filling height simulation\"", "4369", "height.simulated", "0"},
      {"\"Volume simulation\"", "4370", "volume.simulated", "0"},
      {"\"Weight simulation\"", "4372", "weight.simulated", "0"},
      kPressure,
      kCurrent,
      kLocate}},
    {"TervinDq7LvlDTM.so",
     "TervinDq7LvlDTM.Tervin_Dq7_Level \"TERVIN Dq7\"",
     "Dq7-Pressure",
     {kPressure, kCurrent, kLocate}},
    {"TervinDq7DTM.so", "TervinDq7DTM.Tervin_Dq7 \"Tervin Dq7\"", "Dq7", {kPressure, kCurrent, kLocate}},
};

class LostLine : public testing::TestWithParam<SimulatingDevice>, public FrameUser {
protected:
    LostLine() {
        setenv("PLATFORM_ROOT", m_root.c_str(), 1);
        CoInitialize(nullptr);
        PlatformClock::SetSpeed(20);
        Run("register " + std::string(GetParam().library));
        Run("register TervinDisplays.so");
        Run("create P1 " + std::string(GetParam().dtm));
        Run("plug " + std::string(GetParam().device));
        Run("connect");
    }
    ~LostLine() override {
        PlatformClock::SetSpeed(1);
        CoUninitialize();
        unsetenv("PLATFORM_ROOT");
        std::filesystem::remove_all(m_root);
    }

    void ShowProgress(const std::string&, const std::string&, int, bool) override {}
    void ShowError(const std::string&, const std::string&) override { ++errors; }
    std::string Ask(const std::string&, const std::string&) override { return "buttonNo"; }

    std::string Run(const std::string& line) { return RunCommand(session, line); }
    // The next lines also answer questions.
    void Play(const std::string& lines) {
        std::istringstream script(lines);
        EXPECT_NO_THROW(RunScript(session, script, "line"));
    }

private:
    const std::string m_root = testing::TempDir() + "lost_line_" + std::to_string(getpid());

protected:
    int errors = 0;
    Frame frame{*this};
    Session session{frame, [](const std::string&) {}};
};

}  // namespace

// Also when it shows a page that was never read before.
TEST_P(LostLine, AnOpenWindowGoesOnlineAgainWhenItIsUsed) {
    const auto isReady = [&] {
        const std::string field = Run("window \"Upper range value\"");
        return field.find("read-only") == field.npos && field.find("\"\"") == field.npos;
    };
    Play("open 3\npause 5");
    for (const char* act : {"page \"Measuring range\"", "click \"Upper range value\"", "press Tab",
                            "click \"Upper range value\"", "press 7"}) {
        SCOPED_TRACE(act);
        Play(std::string("line-abort\npause 5\n") + act);
        for (int i = 0; i < 100 && !isReady(); ++i) Run("pause 1");
        EXPECT_TRUE(isReady());
    }
    // A button is grey meanwhile.
    Play("page \"Locate device (squawk)\"\npause 5\nline-abort\npause 5\nclick 4377\nclose\nrelease");
}

// The next key comes while the DTM is asked to connect, and finds the focus where the person has gone.
TEST_P(LostLine, KeysGoWhereThePersonGoes) {
    Play("open 3\npage \"Measuring range\"\npause 5\ntype \"Lower range value\" 1\nline-abort\npause 5");
    Play("type \"Upper range value\" 7\npause 5\nline-abort\npause 5");
    EXPECT_EQ(Run("text \"Lower range value\""), "1");
    EXPECT_EQ(Run("text \"Upper range value\""), "7");
    Play("press Shift+Tab Escape");  // gives the number up, and closes no window
    EXPECT_NE(Run("text \"Lower range value\""), "1");
    EXPECT_EQ(Run("text \"Upper range value\""), "7");
    Play("close\nrelease");
}

// It is tried with each use; the user hears of it once, and again when something else needs the device.
TEST_P(LostLine, ADeadLineIsToldOnce) {
    Play("open 3\npage \"Measuring range\"\npause 2");
    for (const char* fault : {"line-connect refuse", "plug none"}) {
        SCOPED_TRACE(fault);
        Play(std::string(fault) + "\nline-abort\npause 2");
        errors = 0;
        for (const char* act :
             {"click \"Upper range value\"", "press 7", "press Tab", "page \"Measuring range\""})
            Play(std::string(act) + "\npause 2");
        EXPECT_EQ(errors, 1);
        Play("fails upload\npause 2");
        EXPECT_GT(errors, 1);
        Play("line-sound\nplug " + std::string(GetParam().device) + "\nstatus\npause 2");
    }
    Play("close\nrelease");
}

// The DTM connects once more for each of these reasons.
TEST_P(LostLine, WhatRunsInTheDeviceEnds) {
    constexpr const char* kReasons[] = {
        "line-abort\nclick OK\nclick OK\npause 10\n",
        "line-connect refuse\nline-abort\nclick OK\nclick OK\npause 5\nline-sound\nclose\npause 10\n",
        "line-connect refuse\nline-abort\nclick OK\nclick OK\nclose\nline-sound\ndisconnect\n",
        // It is lost again while the device is asked who it is.
        "line-abort\nfault abort 1\nclick OK\nclick OK\npause 5\nline-sound\ndisconnect\n"};
    size_t left = std::size(kReasons);  // all of them with the first simulation
    for (const Simulation& simulation : GetParam().simulations) {
        for (const char* reason : std::span(kReasons).first(std::exchange(left, 1))) {
            SCOPED_TRACE(std::string(simulation.page) + "\n" + reason);
            const std::string show = std::string("device show ") + simulation.cell + "\n";
            const std::string expectIdle = std::string("expect ") + simulation.idle + "\n";
            Play(std::string("open 3\npage ") + simulation.page + "\nanswer later\nclick " +
                 simulation.button + "\n" + show + "fails " + expectIdle + reason + show + expectIdle);
            Run("answer No");
            if (frame.windows.main.ShownHost()) Run("close");
            if (!frame.Current().HasCommunication()) Run("connect");
        }
    }
    Run("release");
}

// So that whoever waits for the DTM does not wait for that answer.
TEST_P(LostLine, NoAnswerIsAwaitedFromIt) {
    Play("fault abort 14\nfails upload");
    EXPECT_EQ(frame.Current().channel->Awaited(), "");
    Run("release");
}

// Not even for the minute after which the DTM gives up to connect.
TEST_P(LostLine, ASilentChannelKeepsNoFrameWaiting) {
    constexpr DWORD kSoon = 30000;
    PlatformClock::SetSpeed(10);
    Play(
        "open 3\npage \"Locate device (squawk)\"\nanswer later\nclick 4377\nline-connect silence\n"
        "line-abort\nclick OK\nclick OK");
    for (const char* lines :
         {"close\ndisconnect", "connect\nIDtmOnlineParameter.UploadRequest U1\ndisconnect"}) {
        const DWORD begin = GetTickCount();
        Play(lines);
        EXPECT_LT(GetTickCount() - begin, kSoon) << lines;
    }
    Run("release");
}

INSTANTIATE_TEST_SUITE_P(Devices, LostLine, testing::ValuesIn(kSimulatingDevices), [](const auto& subject) {
    std::string name = subject.param.device;
    std::erase(name, '-');
    return name;
});
