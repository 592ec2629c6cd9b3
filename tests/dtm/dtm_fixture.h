/*
 * Gives each test a private platform with one frame and one DTM instance attached to it. The
 * constructor points PLATFORM_ROOT at a folder named after the process, and then starts COM and
 * fills the registry; the destructor releases the objects before it takes the platform down. Tests
 * drive the DTM through the instance and read the frame's notices, while any debug output counts
 * as a test failure.
 */
#pragma once

// A DTM of the test library, a frame, and a registry of their own.

#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>

#include "tests/dtm/testlibrary/TestDtm.h"
#include "tests/toolkit/fixtures/DtmInstance.h"
#include "tests/toolkit/fixtures/ScriptedChannel.h"

class DtmTest : public testing::Test {
protected:
    DtmTest() {
        // Uses from the wrong thread, waits that block, calls that no proxy carries
        SetDebugOutput([](std::string_view text) { ADD_FAILURE() << text; });
        setenv("PLATFORM_ROOT", m_root.c_str(), 1);
        CoInitialize(nullptr);
        EXPECT_EQ(RegisterLibrary(LIBRARY_FOLDER "/TestDtm.so"), S_OK);
        HKEY key = nullptr;
        RegCreateKeyExA(HKEY_LOCAL_MACHINE, "Software\\Test DTM\\Files", 0, nullptr, 0, KEY_WRITE, nullptr,
                        &key, nullptr);
        constexpr char kFolder[] = TRANSLATION_FOLDER;
        // sizeof counts the terminating zero, which a REG_SZ value includes.
        RegSetValueExA(key, "TranslationPath", 0, REG_SZ, reinterpret_cast<const BYTE*>(kFolder),
                       sizeof kFolder);
        RegCloseKey(key);
        frame = ScriptedFrame::Create();
        dtm = NewInstance();
    }
    ~DtmTest() override {
        // Released by hand, because the members outlive this body and CoUninitialize must come
        // after the last interface.
        dtm.dtm.Release();
        frame.Release();
        CoUninitialize();
        SetDebugOutput(nullptr);
        unsetenv("PLATFORM_ROOT");
        std::filesystem::remove_all(m_root);
    }

    DtmInstance NewInstance(const char16_t* tag = u"P1") { return DtmInstance(CLSID_TestDtm, frame, tag); }

    static LONG StateOf(const DtmInstance& instance) {
        LONG state = -1;
        instance.As<IqoFdtBaseDTM>()->GetDTMState(&state);
        return state;
    }
    static CComVariant Value(const DtmInstance& instance, DWORD id) {
        CComVariant value;
        instance.As<IqoFdtParameterHandler4>()->GetParameterValue(CComVariant(id), &value);
        return value;
    }
    // S_FALSE is a success code too, hence the exact comparison with S_OK.
    static bool SetValue(const DtmInstance& instance, DWORD id, const CComVariant& value) {
        return instance.As<IqoFdtParameterHandler4>()->SetParameterValue(CComVariant(id), value) == S_OK;
    }

    CComPtr<ScriptedFrame> frame;
    DtmInstance dtm;

private:
    const std::string m_root = testing::TempDir() + "dtm_test_" + std::to_string(getpid());
};
