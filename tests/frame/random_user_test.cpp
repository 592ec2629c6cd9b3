// A person who plays with the user interfaces of a DTM: opens and closes them, types nonsense and presses
// every button, while the line fails and the frame has wishes of its own. In the end the device must measure,
// the data set must be whole, and nothing of the DTM may be left.
//
//     RANDOM_USER_SEED=7        plays another run; threads and clock let it differ a little each time
//     RANDOM_USER_STEPS=2000    makes it longer
//     RANDOM_USER_TRANSCRIPT=x  writes down in a file what happens between frame, DTM and device

#include <dlfcn.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <random>

#include "frame/Documents.h"
#include "frame/commands/Command.h"
#include "frame/windows/PageTree.h"
#include "frame/windows/Search.h"
#include "platform/window/controls/combo_box.h"
#include "platform/window/input.h"
#include "tests/toolkit/fixtures/Setting.h"
#include "toolkit/include/ScopeExit.h"

namespace {

// Several entries may share a library and progId and differ in deviceType: Dn7 and Dv7 both come
// from TervinDn7DTM.so. The device name must be unique, because the test names are made from it.
struct PlayedDevice {
    const char *library, *progId, *deviceType, *device;
};
// GoogleTest finds this by argument lookup when it prints a parameter; without it a failure would
// show the raw bytes of the struct.
void PrintTo(const PlayedDevice& subject, std::ostream* text) {
    *text << subject.device;
}
constexpr PlayedDevice kPlayedDevices[] = {
    {"TervinDn7DTM.so", "TervinDn7DTM.Tervin_Dn7", "TERVIN Dn7", "Dn7"},
    {"TervinDn7DTM.so", "TervinDn7DTM.Tervin_Dn7", "Dv7", "Dv7"},
    {"TervinDq7LvlDTM.so", "TervinDq7LvlDTM.Tervin_Dq7_Level", "TERVIN Dq7 LEVEL", "Dq7-Level"},
    {"TervinDq7LvlDTM.so", "TervinDq7LvlDTM.Tervin_Dq7_Level", "TERVIN Dq7", "Dq7-Pressure"},
    {"TervinDq7DTM.so", "TervinDq7DTM.Tervin_Dq7", "Tervin Dq7", "Dq7"},
};

// Use empties a field before it types, so the empty text leaves the field blank.
constexpr const char* kTexts[] = {"",    "0",  "-1",  "2.5", "12,5",   "1e30", "abc",        "nan",
                                  "0.5", " 5", "100", "FF",  "PUMP 3", "äö €", "31.12.2026", "0.001"};

// An entry that stands twice is drawn twice as often: "open 3", "connect" and "line-sound" each
// have 2 chances in 27, the others 1.
constexpr const char* kWishes[] = {
    "open 3",      "open 3",        "open 2",         "close",         "upload",
    "download",    "compare",       "status",         "disconnect",    "connect",
    "connect",     "line-abort",    "fault refuse 3", "fault drop 5",  "fault abort 4",
    "fault twice", "fault garble",  "line-sound",     "line-sound",    "line-time 100",
    "line-time 0", "line-later on", "line-later off", "device silent", "device silent-at 3",
    "device slow", "device healthy"};

class RandomUser : public testing::TestWithParam<PlayedDevice>, public FrameUser {
protected:
    // The members are constructed before this body runs, so frame.transcript can already be used
    // here.
    RandomUser() {
        setenv("PLATFORM_ROOT", m_root.c_str(), 1);
        CoInitialize(nullptr);
        // Any debug output counts as a failure, but ADD_FAILURE does not stop the test, so the run
        // goes on to its end.
        SetDebugOutput([](std::string_view text) { ADD_FAILURE() << text; });
        if (const char* path = getenv("RANDOM_USER_TRANSCRIPT")) frame.transcript->WriteTo(path);
    }
    // The next device may be tested in the same process, so the clock speed, the output handler
    // and the environment are put back here.
    ~RandomUser() override {
        PlatformClock::SetSpeed(1);
        SetDebugOutput(nullptr);
        CoUninitialize();
        unsetenv("PLATFORM_ROOT");
        std::filesystem::remove_all(m_root);
    }

    // The distribution includes both ends, hence the minus 1: Below(4) gives 0 to 3. The limit
    // must not be 0, since 0 - 1 wraps to the largest unsigned; callers check for empty lists
    // first.
    unsigned Below(size_t limit) {
        return std::uniform_int_distribution<unsigned>(0, static_cast<unsigned>(limit) - 1)(random);
    }
    // Each call uses up a random number, so adding, removing or reordering calls changes what a
    // given seed plays.
    bool OneIn(unsigned n) { return Below(n) == 0; }

    // --- The person -------------------------------------------------------------------------------------

    void ShowProgress(const std::string&, const std::string&, int, bool) override { Interrupt(); }
    void ShowError(const std::string&, const std::string&) override { Interrupt(); }
    std::string Ask(const std::string&, const std::string& document) override {
        const auto message = ParseDocument(CComBSTR(document), "the question");
        // The simulation is checked while the question is still open. The test later accepts a
        // device left simulating only if this message was seen at such a moment.
        if (SelectText(message, u"//TextLine/@fdt:string") == "Error during HART transaction")
            toldOfSimulation |= IsSimulating();
        Interrupt();
        // The prefix also matches longer names that begin with buttonsYesNo. Outside Play the
        // answer to these is always buttonNo, and no random number is drawn for it.
        const std::string buttons = SelectText(message, u"//FDTUserMessage/@messageButtons");
        if (!buttons.starts_with("buttonsYesNo")) return "buttonOk";
        return plays && OneIn(2) ? "buttonYes" : "buttonNo";
    }

    void Use(const Window& window) {
        const HWND handle = window.Handle();
        if (window.Kind() == WindowKind::Tree) {
            const auto pages = PagesOf(static_cast<const Tree&>(window));
            if (!pages.empty()) ClickItem(static_cast<const Tree&>(window), pages[Below(pages.size())].item);
            return;
        }
        // 1 and 2 are IDOK and IDCANCEL. Three times in four they are left alone, or windows would
        // close before much could happen in them.
        const bool closes = window.Id() == 1 || window.Id() == 2;
        if (closes && !OneIn(4)) return;
        ClickWindow(handle);
        if (window.Kind() == WindowKind::Edit) {
            // Ctrl+A and Delete clear the old content, so that the typed text replaces it instead
            // of being added to it.
            PressKey('A', kControl);
            PressKey(VK_DELETE);
            TypeText(ToUtf16(kTexts[Below(std::size(kTexts))]));
        } else if (window.Kind() == WindowKind::ComboBox) {
            // The items are counted after the click, and an empty list is skipped because Below
            // needs at least 1.
            const size_t count = static_cast<const ComboBox&>(window).Items().size();
            if (count) InputControl(handle, INPUT_PICK, Below(count));
        }
    }
    static void FindUsable(const Window& parent, std::vector<std::shared_ptr<Window>>& found) {
        for (const auto& child : parent.Children()) {
            // A hidden or disabled window is passed over together with everything inside it, as a
            // person could not reach its children either.
            if (!child->Visible() || !child->Enabled()) continue;
            const WindowKind kind = child->Kind();
            if (kind == WindowKind::Edit || kind == WindowKind::ComboBox || kind == WindowKind::Button ||
                kind == WindowKind::Tree)
                found.push_back(child);
            FindUsable(*child, found);
        }
    }
    // The found list holds shared pointers, so the Window object that Use works on stays alive
    // even if the click closes its window.
    void UseAnything() {
        std::vector<std::shared_ptr<Window>> found;
        FindUsable(*Window::Find(WindowInFront(frame.windows.main)), found);
        if (!found.empty()) Use(*found[Below(found.size())]);
    }

    // --- The frame --------------------------------------------------------------------------------------

    // The answer; empty also when the frame or the DTM refuses.
    std::string Run(const std::string& line) {
        // A refusal is a normal outcome while the person plays. Steps that have to succeed call
        // RunCommand directly, where the exception fails the test.
        try {
            return RunCommand(session, line);
        } catch (const std::exception&) {
            return {};
        }
    }
    // In the middle of something else
    void Interrupt() {
        // Interruptions nest, since what is started here can come back through a message or a
        // device answer. Depths 0 to 3 pass, so at most four are active at once; after that, one
        // call in twelve does something.
        if (!plays || depth > 3 || !OneIn(12)) return;
        const ScopedValue deeper(depth, depth + 1);
        // Both branches of the conditional must have the same type, so the string that Run returns
        // is cast to void.
        OneIn(4) ? void(Run(kWishes[Below(std::size(kWishes))])) : UseAnything();
    }
    void Play(unsigned steps) {
        const ScopedValue playing(plays, true);
        while (steps--) {
            // With no window open, half the steps open one. The other half falls through to the
            // choice below: 1 in 16 of all steps is then a wish and 7 in 16 use the front window.
            if (!frame.windows.main.ShownHost() && OneIn(2))
                Run("open 3");
            else if (OneIn(8))
                Run(kWishes[Below(std::size(kWishes))]);
            else
                UseAnything();
            // One step in four is followed by the next without serving the frame, so actions also
            // pile up on unfinished work.
            if (!OneIn(4)) frame.Serve(OneIn(5) ? Below(5000) : 0);
        }
    }
    // Runs after Play has returned, so plays is false: nothing interrupts any more and yes/no
    // questions get a no. The line and device are healed first, so that work still under way can
    // finish before the windows are closed.
    void EndAllTrouble() {
        constexpr DWORD kQuiet = 3000, kLongest = 60000;
        for (const char* line : {"line-sound", "line-time 0", "line-later off", "device healthy"}) Run(line);
        // A close may be refused while something is still running, so it is tried up to ten times,
        // each time after waiting for quiet.
        for (int i = 0; i < 10 && frame.windows.main.ShownHost(); ++i) {
            frame.ServeUntilQuiet(kQuiet, kLongest);
            Run("close");
        }
        frame.ServeUntilQuiet(kQuiet, kLongest);
        EXPECT_FALSE(frame.windows.main.ShownHost());
    }
    bool IsSimulating() {
        // Either sign is enough: loop.fixed reads anything but "nan", or a cell reports .simulated
        // = 1. The second command runs only if the first gave "nan".
        return Run("device show loop.fixed") != "nan" ||
               Run("device cells simulated").find(".simulated = 1") != std::string::npos;
    }
    // Whether every object of the library is gone; its last threads get time to end.
    bool IsNothingLeft() {
        const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        // RTLD_NOLOAD gives a handle only if the library is already in the process, so this check
        // cannot load a fresh copy that trivially has no objects. The handle adds a reference,
        // which dlclose gives back.
        void* library = dlopen((folder / GetParam().library).c_str(), RTLD_NOW | RTLD_NOLOAD);
        if (!library) return false;
        const auto canUnload = reinterpret_cast<HRESULT (*)()>(dlsym(library, "DllCanUnloadNow"));
        // Up to 2000 rounds of Serve(10); the frame is served meanwhile, and the loop ends as soon
        // as the library reports S_OK.
        for (int i = 0; i < 2000 && canUnload() != S_OK; ++i) frame.Serve(10);
        const bool none = canUnload() == S_OK;
        dlclose(library);
        return none;
    }

    // A device whose answers give the person time to do something else.
    class BusyDevice : public Transmitter {
    public:
        explicit BusyDevice(RandomUser& test) : m_test(test) {}
        HartAnswer Execute(BYTE command, std::span<const BYTE> request) override {
            // The interruption comes before the device executes the command, so a wish can still
            // change the device or the line for the very request being answered.
            m_test.Interrupt();
            return m_device->Execute(command, request);
        }
        BYTE PollingAddress() const override { return m_device->PollingAddress(); }
        std::string Configure(std::span<const std::string> words) override {
            return m_device->Configure(words);
        }

    private:
        RandomUser& m_test;
        const std::unique_ptr<Transmitter> m_device = MakeTransmitter(GetParam().device);
    };

    std::mt19937 random;
    // False outside Play, which keeps the setup and the final checks free of interruptions.
    bool plays = false;
    int depth = 0;
    bool toldOfSimulation = false;  // that could not be ended

private:
    // The process id keeps test processes that run side by side out of each other's folder.
    const std::string m_root = testing::TempDir() + "random_user_" + std::to_string(getpid());

protected:
    // The frame calls back into this object, and the session refers to the frame. Members are
    // constructed in order and destroyed in reverse, so the state the callbacks use must stand
    // above, and the session below.
    Frame frame{*this};
    Session session{frame, [](const std::string&) {}};
};

}  // namespace

TEST_P(RandomUser, LeavesDeviceAndDataSetInOrder) {
    const unsigned seed = Setting("RANDOM_USER_SEED", 1);
    SCOPED_TRACE("RANDOM_USER_SEED=" + std::to_string(seed));
    random.seed(seed);
    PlatformClock::SetSpeed(100);
    RunCommand(session, std::string("register ") + GetParam().library);
    RunCommand(session, std::string("register TervinDisplays.so"));
    RunCommand(session, std::string("create P1 ") + GetParam().progId + " \"" + GetParam().deviceType + '"');
    // The device must be plugged in before connect; its wrapper is what lets the person act during
    // communication.
    frame.Plug("P1", std::make_shared<BusyDevice>(*this));
    RunCommand(session, std::string("connect"));
    RunCommand(session, std::string("upload"));
    Play(Setting("RANDOM_USER_STEPS", 150));
    EndAllTrouble();
    // A simulation may remain only if the person was told that it could not be ended.
    EXPECT_TRUE(!IsSimulating() || toldOfSimulation);

    // The play may already have ended the connection, so a refusal is accepted here.
    Run("disconnect");
    const std::string values = RunCommand(session, std::string("values"));
    RunCommand(session, std::string("twin P2"));
    // The values must read the same, character for character, after the twin command as before it.
    EXPECT_EQ(RunCommand(session, std::string("values")), values);
    RunCommand(session, std::string("release"));

    for (const char* line : {"connect", "upload", "download"}) RunCommand(session, std::string(line));
    EXPECT_EQ(RunCommand(session, std::string("compare")), "equal");
    // P1 and its twin must both be released before the library is asked whether any object is
    // left.
    RunCommand(session, std::string("release"));
    EXPECT_TRUE(IsNothingLeft());
}

INSTANTIATE_TEST_SUITE_P(Devices, RandomUser, testing::ValuesIn(kPlayedDevices), [](const auto& subject) {
    std::string name = subject.param.device;
    // GoogleTest allows no hyphen in a test name: "Dq7-Level" becomes "Dq7Level".
    std::erase(name, '-');
    return name;
});
