// COM libraries on the way that a frame uses them: registered, created by name, called, released.

#include <filesystem>

#include "tests/platform/com_fixture.h"
#include "tests/platform/testlibrary/counter.h"

namespace {

// Takes two counter libraries through registration, creation by name, calls and unregistration,
// and reads back the registry entries that this leaves. The fixture sets PLATFORM_ROOT to a folder
// of its own before it starts COM, and removes the folder after COM has ended. A test registers a
// library first, as Create turns a ProgID into a class identifier and then into an object. The
// helpers above the fixture read the registry as plain text, so that a failed lookup becomes a
// value to compare.
constexpr char kFirst[] = LIBRARY_FOLDER "/TestFirstLibrary.so";
constexpr char kSecond[] = LIBRARY_FOLDER "/TestSecondLibrary.so";

std::string RegistryText(HKEY root, const char* name, const char* value = nullptr) {
    HKEY key;
    // A missing key gives "(missing)" but a key without the value gives "", so tests can tell the
    // two apart. A null value name reads the default value of the key.
    if (RegOpenKeyExA(root, name, 0, KEY_READ, &key)) return "(missing)";
    char text[1000] = "";
    DWORD size = sizeof text;
    if (RegQueryValueExA(key, value, nullptr, nullptr, reinterpret_cast<BYTE*>(text), &size)) *text = 0;
    RegCloseKey(key);
    return text;
}

std::string ModificationFlag() {
    return RegistryText(HKEY_LOCAL_MACHINE, "SOFTWARE\\TestLibrary", "ModificationFlag");
}

int CountSubKeys(HKEY root, const char* name) {
    HKEY key;
    if (RegOpenKeyExA(root, name, 0, KEY_READ, &key)) return 0;
    char text[300];
    DWORD size = sizeof text;
    int count = 0;
    while (!RegEnumKeyExA(key, count, text, &size, nullptr, nullptr, nullptr, nullptr)) {
        ++count;
        // RegEnumKeyExA has replaced size by the length of the name found. Without the reset, a
        // longer name after a short one would not fit, and the loop would end too early.
        size = sizeof text;
    }
    RegCloseKey(key);
    return count;
}

}  // namespace

class ComLibrary : public testing::Test {
protected:
    ComLibrary() {
        // This must precede CoInitialize, so that COM starts with the folder of this test. The
        // destructor goes the opposite way.
        setenv("PLATFORM_ROOT", m_root.c_str(), 1);
        CoInitialize(nullptr);
    }
    ~ComLibrary() override {
        CoUninitialize();
        unsetenv("PLATFORM_ROOT");
        std::filesystem::remove_all(m_root);
    }

    static CComPtr<ICounter> Create(const char16_t* progId) {
        CLSID clsid;
        // EXPECT and not ASSERT, because ASSERT cannot leave a function that returns a value.
        // After a failure the result may be empty, so callers that go on to use it check it.
        EXPECT_EQ(CLSIDFromProgID(progId, &clsid), S_OK);
        CComPtr<ICounter> counter;
        EXPECT_EQ(counter.CoCreateInstance(clsid), S_OK);
        return counter;
    }

private:
    // Initialized before the constructor body that uses it. The process id keeps test processes
    // that run side by side out of each other's folder.
    const std::string m_root = testing::TempDir() + "com_library_" + std::to_string(getpid());
};

TEST_F(ComLibrary, IsRegisteredOnceAndGoesWhole) {
    ASSERT_EQ(RegisterLibrary(kFirst), S_OK);
    const std::string flag = ModificationFlag();
    EXPECT_EQ(flag.size(), 38u);
    const int names = CountSubKeys(HKEY_CLASSES_ROOT, nullptr);
    ASSERT_EQ(RegisterLibrary(kFirst), S_OK);
    // A second registration writes a new flag but adds no names: it replaces the entries of the
    // first.
    EXPECT_NE(ModificationFlag(), flag);
    EXPECT_EQ(CountSubKeys(HKEY_CLASSES_ROOT, nullptr), names);
    EXPECT_EQ(CountSubKeys(HKEY_CLASSES_ROOT, "CLSID"), 1);

    CLSID clsid;
    for (const char16_t* name : {u"TestFirst.Counter", u"TestFirst.Counter.1", u"testfirst.COUNTER"}) {
        EXPECT_EQ(CLSIDFromProgID(name, &clsid), S_OK);
        EXPECT_EQ(clsid, CLSID_FirstCounter);
    }
    // Refused are a version that was not registered, an empty name, a key that exists but names no
    // class, and a path into the key of a valid name.
    for (const char16_t* name : {u"TestFirst.Counter.2", u"", u"CLSID", u"TestFirst.Counter\\CLSID"})
        EXPECT_EQ(CLSIDFromProgID(name, &clsid), CO_E_CLASSSTRING);

    const std::string root = "CLSID\\" + GuidToText(CLSID_FirstCounter, true);
    const auto text = [&](const char* key, const char* value = nullptr) {
        return RegistryText(HKEY_CLASSES_ROOT, (root + key).c_str(), value);
    };
    EXPECT_EQ(text("\\ProgID"), "TestFirst.Counter.1");
    EXPECT_EQ(text("\\InprocServer32"), kFirst);
    EXPECT_EQ(text("\\InprocServer32", "ThreadingModel"), "Apartment");
    EXPECT_EQ(text("\\TypeLib"), "{5C1B7B3A-0C62-4C0D-9B0A-5D1F3C7E2A31}");
    // The empty text shows that the key exists; otherwise it would be "(missing)".
    EXPECT_EQ(text("\\Implemented Categories\\{5C1B7B3A-0C62-4C0D-9B0A-5D1F3C7E2A22}"), "");

    EXPECT_EQ(RegisterLibrary(kFirst, false), S_OK);
    EXPECT_EQ(text(""), "(missing)");
    // Nothing is left to remove by now, and that still counts as success.
    EXPECT_EQ(RegisterLibrary(kFirst, false), S_OK);
    CComPtr<ICounter> counter;
    EXPECT_EQ(counter.CoCreateInstance(CLSID_FirstCounter), REGDB_E_CLASSNOTREG);
}

TEST_F(ComLibrary, GivesWayToAClassOfTheProcess) {
    ASSERT_EQ(RegisterLibrary(kFirst), S_OK);
    ASSERT_EQ(RegisterLibrary(kSecond), S_OK);
    // Logging outlives the counter that set it and belongs to one library. It serves as a mark
    // here: a new counter that finds it on comes from the first library.
    Create(u"TestFirst.Counter")->SetLogging(VARIANT_TRUE);
    const auto isFirst = [] {
        VARIANT_BOOL logging = VARIANT_FALSE;
        Create(u"TestFirst.Counter")->IsLogging(&logging);
        return logging != VARIANT_FALSE;
    };
    CComPtr<IUnknown> second;
    ASSERT_EQ(CoGetClassObject(CLSID_SecondCounter, CLSCTX_INPROC_SERVER, nullptr, __uuidof(IUnknown),
                               reinterpret_cast<void**>(&second)),
              S_OK);
    DWORD cookie = 0;
    // The second library's factory now answers for the first one's class. The registry is
    // unchanged, yet a new counter finds logging off.
    ASSERT_EQ(CoRegisterClassObject(CLSID_FirstCounter, second, CLSCTX_INPROC_SERVER, 0, &cookie), S_OK);
    EXPECT_FALSE(isFirst());
    EXPECT_EQ(CoRevokeClassObject(cookie), S_OK);
    EXPECT_TRUE(isFirst());
    // A cookie is good for one revocation.
    EXPECT_EQ(CoRevokeClassObject(cookie), E_INVALIDARG);
    // Switched off again, so that a later test in the same process does not find it on.
    Create(u"TestFirst.Counter")->SetLogging(VARIANT_FALSE);
}

TEST_F(ComLibrary, ServesThreeThreads) {
    ASSERT_EQ(RegisterLibrary(kFirst), S_OK);
    const auto counter = Create(u"TestFirst.Counter");
    ASSERT_TRUE(counter);
    const DWORD home = GetCurrentThreadId();
    {
        std::vector<std::unique_ptr<ApartmentThread>> threads;
        for (int i = 0; i < 3; ++i) {
            // CoGetInterfaceAndReleaseStream uses up its stream, so each thread gets one of its
            // own.
            IStream* stream = nullptr;
            ASSERT_EQ(CoMarshalInterThreadInterfaceInStream(__uuidof(ICounter), counter, &stream), S_OK);
            threads.push_back(std::make_unique<ApartmentThread>([stream, home] {
                CComPtr<ICounter> proxy;
                CoGetInterfaceAndReleaseStream(stream, __uuidof(ICounter), reinterpret_cast<void**>(&proxy));
                ASSERT_TRUE(proxy);
                LONG total = 0;
                for (int call = 0; call < 1000; ++call) ASSERT_EQ(proxy->Add(1, &total), S_OK);
                // The counter is shared, so the total holds this thread's 1000 calls and whatever
                // the others have added by then.
                EXPECT_GE(total, 1000);
                DWORD id = 0;
                EXPECT_EQ(proxy->GetThread(&id), S_OK);
                // The calls come from three threads but run on the one that created the counter.
                EXPECT_EQ(id, home);
            }));
        }
    }
    LONG total = 0;
    // Adding 0 reads the total. It is 3 times 1000 only if the threads are done when the block
    // above ends and no addition got lost.
    EXPECT_EQ(counter->Add(0, &total), S_OK);
    EXPECT_EQ(total, 3000);

    // "add" is found although the method is spelled Add. One unknown name makes the whole request
    // fail.
    OLECHAR name[] = u"add", wrong[] = u"Subtract";
    LPOLESTR names[] = {name, wrong};
    DISPID ids[2];
    EXPECT_EQ(counter->GetIDsOfNames(GUID_NULL, names, 1, 1033, ids), S_OK);
    EXPECT_EQ(ids[0], 1);
    EXPECT_EQ(counter->GetIDsOfNames(GUID_NULL, names, 2, 1033, ids), DISP_E_UNKNOWNNAME);
}

TEST_F(ComLibrary, SharesNothingWithAnother) {
    ASSERT_EQ(RegisterLibrary(kFirst), S_OK);
    ASSERT_EQ(RegisterLibrary(kSecond), S_OK);
    const auto first = Create(u"TestFirst.Counter"), second = Create(u"TestSecond.Counter");
    ASSERT_TRUE(first && second);
    EXPECT_EQ(first->SetLogging(VARIANT_TRUE), S_OK);
    VARIANT_BOOL logging = VARIANT_FALSE;
    EXPECT_EQ(first->IsLogging(&logging), S_OK);
    EXPECT_EQ(logging, VARIANT_TRUE);
    // The variable still holds VARIANT_TRUE from the first counter, so the second must really
    // write its answer.
    EXPECT_EQ(second->IsLogging(&logging), S_OK);
    EXPECT_EQ(logging, VARIANT_FALSE);
    first->SetLogging(VARIANT_FALSE);
}
