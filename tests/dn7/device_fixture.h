#pragma once

// A DTM of the Dn7 library with a device on the line.

#include <dlfcn.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <map>
#include <set>

#include "Tervin Dn7/Profile.h"
#include "Tervin Dn7/tables/Dn7Tables.h"
#include "tests/toolkit/fixtures/DtmInstance.h"
#include "tests/toolkit/fixtures/ScriptedChannel.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/qoFDT_XmlFunctions.h"

class Dn7Test : public testing::Test {
protected:
    static constexpr int kDn7 = 0, kDv7 = 1;  // places in the list of device types

    Dn7Test() {
        SetDebugOutput([](std::string_view text) { ADD_FAILURE() << text; });
        setenv("PLATFORM_ROOT", m_root.c_str(), 1);
        CoInitialize(nullptr);
        AddModuleResources(ThisModule().Instance(), dn7::Tables().texts,
                           {});  // of what the test calls itself
        EXPECT_EQ(RegisterLibrary(LIBRARY_FOLDER "/TervinDn7DTM.so"), S_OK);
        frame = ScriptedFrame::Create();
        frame->dialogAnswer = u"buttonOk";
        channel = ScriptedChannel::Create();
        channel->answer = [this](int command, const std::string& data) { return Answer(command, data); };
        dtm = DtmInstance(CLSID_Tervin_Dn7, frame, u"P1");
    }
    ~Dn7Test() override {
        if (dtm.dtm) End();
        parameters.Release();
        dtm.dtm.Release();
        frame.Release();
        channel.Release();
        EXPECT_TRUE(IsNothingLeft()) << "of the DTM library's objects";
        CoUninitialize();
        SetDebugOutput(nullptr);
        unsetenv("PLATFORM_ROOT");
        std::filesystem::remove_all(m_root);
    }

    void Configure(int deviceType = kDn7) {
        if (dtm.dtm) dtm.PrepareToRelease();
        ASSERT_TRUE(dtm.CreateConfigured(deviceType));
        parameters = dtm.As<IqoFdtParameterHandler4>();
        identity = deviceType == kDn7 ? "FE7FEA0507010108000000010505000700007F007F01"
                                      : "FE7FE90507010108000000010505000700007F007F01";
    }

    // Leaves the DTM online, with the device checked.
    void Connect(int deviceType = kDn7) {
        Configure(deviceType);
        ASSERT_EQ(dtm.As<IDtmOnlineHold>()->HoldOnline(), S_OK);
        ASSERT_TRUE(dtm.SetCommunication(channel));
        for (int i = 0; i < 5000 && requests.empty(); ++i) Pause(10);
        Pause(10);
        ASSERT_THAT(requests, testing::ElementsAre("0"));
        requests.clear();
        frame->Take();
    }
    static void Pause(DWORD milliseconds) {
        const HANDLE never = CreateEvent(nullptr, TRUE, FALSE, nullptr);
        WaitWithMessagePump(never, milliseconds);
        CloseHandle(never);
    }

    // Whether every object of the library is gone; its last threads get time to end.
    static bool IsNothingLeft() {
        void* library = dlopen(LIBRARY_FOLDER "/TervinDn7DTM.so", RTLD_NOW | RTLD_NOLOAD);
        if (!library) return false;
        const auto canUnload = reinterpret_cast<HRESULT (*)()>(dlsym(library, "DllCanUnloadNow"));
        for (int i = 0; i < 2000 && canUnload() != S_OK; ++i) Pause(10);
        const bool none = canUnload() == S_OK;
        dlclose(library);
        return none;
    }

    // The messages that the user has seen since the last call, by their ids in the string table.
    std::vector<UINT> TakeMessages() {
        std::vector<UINT> ids;
        for (const std::string& notice : frame->Take()) {
            if (!notice.starts_with("UserDialog")) continue;
            const auto isShown = [&](const ResourceString& known) {
                std::u16string text;
                AppendXmlEscaped(text, LoadUserMessage(dtm.dtm, known.id).View());
                return notice.find("string=\"" + ToUtf8(text) + '"') != notice.npos;
            };
            for (const std::span<const ResourceString> texts : {dn7::Tables().texts, EngineTexts()}) {
                const auto found = std::ranges::find_if(texts, isShown);
                if (found == texts.end()) continue;
                ids.push_back(found->id);
                break;
            }
        }
        return ids;
    }

    // What the device has been asked, as "152/01".
    std::vector<std::string> requests;
    std::string identity;                // its answer to command 0
    std::map<int, std::string> answers;  // to others; one that is not here repeats its data before zeros
    std::set<int> silent;                // commands without answer

    DtmInstance dtm;
    CComPtr<IqoFdtParameterHandler4> parameters;
    CComPtr<ScriptedFrame> frame;
    CComPtr<ScriptedChannel> channel;

private:
    // Takes leave of the DTM as a frame does: its thread would live on, and hold it.
    void End() {
        frame->react = nullptr;  // what the test gave them is gone
        channel->answer = [this](int command, const std::string& data) { return Answer(command, data); };
        frame->dialogAnswer = u"buttonYes";
        PlatformClock::SetSpeed(100);
        VARIANT_BOOL done = VARIANT_FALSE;
        dtm.dtm->PrepareToReleaseCommunication(&done);
        if (done && frame->WaitFor("OnPreparedToReleaseCommunication")) dtm.ReleaseCommunication();
        dtm.PrepareToRelease();
        PlatformClock::SetSpeed(1);
    }
    std::optional<std::string> Answer(int command, const std::string& data) {
        requests.push_back(std::to_string(command) + (data.empty() ? "" : "/" + data));
        if (silent.contains(command)) return {};
        if (command == 0) return identity;
        const auto known = answers.find(command);
        return known == answers.end() ? data + std::string(kLongestAnswer - data.size(), '0') : known->second;
    }

    static constexpr size_t kLongestAnswer = 2 * 40;  // digits
    const std::string m_root = testing::TempDir() + "dn7_test_" + std::to_string(getpid());
};
