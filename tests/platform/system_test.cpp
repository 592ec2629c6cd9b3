/*
 * Calls the Win32 functions for registry, files, modules, resources and debug output on a POSIX
 * system and checks results, error codes and what appears on disk. Tests on SystemTest work with a
 * ScratchRoot, where the registry lies under "registry" and drive C under "drives/c", so a test
 * can prepare files there directly or look at what a call left behind. Keys and file handles
 * belong to the test that opened them. The resource and debug output tests need no such folder and
 * work on state of the process and its threads.
 */
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "tests/platform/xml_fixture.h"

namespace fs = std::filesystem;

class SystemTest : public testing::Test {
protected:
    // The caller closes the key. A failure is recorded but does not end the test, and the result
    // is then whatever the call left in key, at first null.
    static HKEY Create(HKEY parent, const char* name, REGSAM access = KEY_ALL_ACCESS) {
        HKEY key = nullptr;
        EXPECT_EQ(RegCreateKeyExA(parent, name, 0, nullptr, REG_OPTION_NON_VOLATILE, access, nullptr, &key,
                                  nullptr),
                  ERROR_SUCCESS);
        return key;
    }
    static LONG Set(HKEY key, const char* name, std::string_view text) {
        const std::string value(text);
        // The stored size counts the terminating zero, so "1" takes two bytes.
        return RegSetValueExA(key, name, 0, REG_SZ, reinterpret_cast<const BYTE*>(value.c_str()),
                              static_cast<DWORD>(value.size() + 1));
    }
    // Any failure gives "(none)": a missing value, a closed key, or data longer than the buffer.
    // The text is read up to its zero, which Set stores along with it.
    static std::string Get(HKEY key, const char* name) {
        char text[256];
        DWORD size = sizeof text;
        return RegQueryValueExA(key, name, nullptr, nullptr, reinterpret_cast<BYTE*>(text), &size) ==
                       ERROR_SUCCESS
                   ? text
                   : "(none)";
    }

    ScratchRoot m_root;
};

TEST_F(SystemTest, RegistryNamesIgnoreCaseAndKeepTheirSlash) {
    // Only the backslash separates keys. The slash belongs to the last name, so no key "Tervin
    // Dn7" comes into being, as the next open shows.
    const HKEY key = Create(HKEY_LOCAL_MACHINE, "Software\\KEMRA\\Tervin Dn7/Dv7 DTM");
    ASSERT_EQ(Set(key, "CommLogging", "1"), ERROR_SUCCESS);

    HKEY other = nullptr;
    EXPECT_EQ(RegOpenKeyExA(HKEY_LOCAL_MACHINE, "Software\\KEMRA\\Tervin Dn7", 0, KEY_READ, &other),
              ERROR_FILE_NOT_FOUND);
    // Case does not matter, and neither does a backslash at the end.
    ASSERT_EQ(RegOpenKeyExA(HKEY_LOCAL_MACHINE, "software\\kemra\\tervin dn7/dv7 dtm\\", 0, KEY_READ, &other),
              ERROR_SUCCESS);
    BYTE buffer[10];
    DWORD type = 0, size = sizeof buffer;
    EXPECT_EQ(RegQueryValueExA(other, "commlogging", nullptr, &type, buffer, &size), ERROR_SUCCESS);
    EXPECT_EQ(type, REG_SZ);
    EXPECT_EQ(size, 2u);
    // One byte is too few for "1" and its zero; the call fails but reports the two bytes it needs.
    size = 1;
    EXPECT_EQ(RegQueryValueExA(other, "CommLogging", nullptr, &type, buffer, &size),
              static_cast<LONG>(ERROR_MORE_DATA));
    EXPECT_EQ(size, 2u);
    EXPECT_EQ(RegQueryValueExA(other, "Missing", nullptr, &type, buffer, &size),
              static_cast<LONG>(ERROR_FILE_NOT_FOUND));
    // This handle was opened with KEY_READ, so writing through it is refused although the other
    // handle to the same key may write.
    EXPECT_EQ(RegSetValueExA(other, "CommLogging", 0, REG_SZ, buffer, 1),
              static_cast<LONG>(ERROR_ACCESS_DENIED));

    EXPECT_EQ(Set(key, "COMMLOGGING", "2"), ERROR_SUCCESS);  // the same value
    // A handle opened before the change sees the new value.
    EXPECT_EQ(Get(other, "CommLogging"), "2");
    EXPECT_EQ(RegCloseKey(other), ERROR_SUCCESS);
    EXPECT_EQ(RegCloseKey(other), static_cast<LONG>(ERROR_INVALID_HANDLE));
    EXPECT_EQ(Get(other, "CommLogging"), "(none)");
    RegCloseKey(key);
}

TEST_F(SystemTest, RegistryEnumeratesAndDeletesSubkeys) {
    // Missing parents are created on the way, so "{A}\\Inner" also makes "{A}". Two dots are an
    // ordinary name here and do not lead upwards.
    for (const char* name : {"CLSID\\{b}", "CLSID\\{A}\\Inner", "CLSID\\..\\x", "CLSID\\{c}"})
        RegCloseKey(Create(HKEY_CLASSES_ROOT, name));
    HKEY key = nullptr;
    // HKEY_CLASSES_ROOT shows the same keys as Software\Classes of the local machine, so those
    // created above are found here.
    ASSERT_EQ(RegOpenKeyExA(HKEY_LOCAL_MACHINE, "SOFTWARE\\classes\\clsid", 0, KEY_READ, &key),
              ERROR_SUCCESS);
    std::vector<std::string> names;
    char name[8];
    DWORD size;
    // The size is the room on the way in and the length on the way out, so it has to be set again
    // before each call.
    for (DWORD i = 0; size = sizeof name,
               RegEnumKeyExA(key, i, name, &size, nullptr, nullptr, nullptr, nullptr) == ERROR_SUCCESS;
         ++i) {
        // Unlike the size of a value, the length of a key name leaves out the terminating zero.
        EXPECT_EQ(size, strlen(name));
        names.push_back(name);
    }
    // The order ignores case: "{A}" stands before "{b}" although it was created later.
    EXPECT_EQ(names, (std::vector<std::string>{"..", "{A}", "{b}", "{c}"}));
    EXPECT_EQ(RegEnumKeyExA(key, 4, name, &size, nullptr, nullptr, nullptr, nullptr),
              static_cast<LONG>(ERROR_NO_MORE_ITEMS));
    // The name matches in any case, and the subkey "Inner" goes with its parent.
    EXPECT_EQ(RegDeleteTreeA(key, "{a}"), ERROR_SUCCESS);
    EXPECT_EQ(RegDeleteTreeA(key, "{a}"), static_cast<LONG>(ERROR_FILE_NOT_FOUND));
    HKEY inner;
    EXPECT_EQ(RegOpenKeyExA(key, "{A}\\Inner", 0, KEY_READ, &inner), static_cast<LONG>(ERROR_FILE_NOT_FOUND));
    RegCloseKey(key);
}

TEST_F(SystemTest, RegistryIsSharedByThreadsAndProcesses) {
    constexpr int kWriters = 4, kRounds = 50;
    // The verdict is a return value because a failed expectation inside a forked child would not
    // reach the parent's test result.
    const auto write = [](int writer) {
        for (int i = 0; i < kRounds; ++i) {
            // Whole texts only, and one key however it is written.
            const HKEY key = Create(HKEY_LOCAL_MACHINE, writer % 2 ? "Software\\Shared" : "SOFTWARE\\SHARED");
            // Length and letter both follow from the writer: writer 2 stores 90 times 'c'.
            Set(key, "Value",
                std::string(static_cast<std::size_t>(10 + writer * 40), static_cast<char>('a' + writer)));
            const std::string seen = Get(key, "value");
            // The first letter tells how long the text must be, whoever wrote it last. A 'c' calls
            // for 10 + 2 * 40 = 90 characters; a mixture of two writes would have another length.
            if (seen.empty() || seen.size() != 10 + static_cast<std::size_t>(seen[0] - 'a') * 40) return 1;
            RegCloseKey(key);
        }
        return 0;
    };
    std::vector<pid_t> children;
    for (int writer = 0; writer < 2; ++writer) {
        // The children are forked before the threads start. A child gets only the forking thread,
        // and a lock held by another one at that moment would stay locked in it. _exit keeps the
        // child from running the rest of the tests and the parent's exit handlers.
        const pid_t child = fork();
        if (child == 0) _exit(write(writer));
        children.push_back(child);
    }
    std::vector<std::thread> threads;
    // Entries 0 and 1 stay zero, since those writers are the child processes and answer through
    // their exit status.
    int results[kWriters] = {};
    for (int writer = 2; writer < kWriters; ++writer)
        threads.emplace_back([&, writer] { results[writer] = write(writer); });
    for (std::thread& thread : threads) thread.join();
    for (const pid_t child : children) {
        int status = -1;
        waitpid(child, &status, 0);
        // Zero means both a normal exit and a return value of 0; death by a signal would show here
        // too.
        EXPECT_EQ(status, 0);
    }
    for (const int result : results) EXPECT_EQ(result, 0);
    // Both spellings of the key must have ended up in one folder.
    EXPECT_EQ(std::distance(fs::directory_iterator(m_root.path / "registry"), {}),
              2);  // "Software" and the lock
}

TEST_F(SystemTest, PathsTakeBothSeparatorsAndAnyCase) {
    EXPECT_EQ(CreateDirectoryA("C:\\Logging", nullptr), TRUE);
    // The same folder in another spelling, so it exists already.
    EXPECT_EQ(CreateDirectoryA("c:/LOGGING", nullptr), FALSE);
    EXPECT_EQ(GetLastError(), ERROR_ALREADY_EXISTS);
    // Only the last part of a path is created; a missing parent is an error of its own.
    EXPECT_EQ(CreateDirectoryA("C:\\No\\Such", nullptr), FALSE);
    EXPECT_EQ(GetLastError(), ERROR_PATH_NOT_FOUND);

    const HANDLE file = CreateFileA("C:\\logging/Log.txt", FILE_APPEND_DATA, FILE_SHARE_WRITE, nullptr,
                                    OPEN_ALWAYS, 0, nullptr);
    ASSERT_NE(file, INVALID_HANDLE_VALUE);
    DWORD count = 0;
    EXPECT_EQ(WriteFile(file, "one\r\n", 5, &count, nullptr), TRUE);
    EXPECT_EQ(count, 5u);
    // The file was opened for appending only, so reading is refused.
    EXPECT_EQ(ReadFile(file, &count, 1, &count, nullptr), FALSE);
    EXPECT_EQ(CloseHandle(file), TRUE);
    EXPECT_EQ(WriteFile(file, "two", 3, &count, nullptr), FALSE);
    EXPECT_EQ(GetLastError(), ERROR_INVALID_HANDLE);
    // The folder keeps the spelling it was created with, while the new file takes the one from the
    // call that created it.
    EXPECT_TRUE(fs::exists(m_root.path / "drives/c/Logging/Log.txt"));

    const HANDLE again = CreateFileA("C:\\LOGGING\\LOG.TXT", GENERIC_READ, FILE_SHARE_READ, nullptr,
                                     OPEN_EXISTING, 0, nullptr);
    char text[10] = {};
    EXPECT_EQ(GetFileSize(again, nullptr), 5u);
    EXPECT_EQ(ReadFile(again, text, sizeof text, &count, nullptr), TRUE);
    EXPECT_EQ(count, 5u);
    CloseHandle(again);

    EXPECT_EQ(GetFileAttributesA("C:\\logging"), FILE_ATTRIBUTE_DIRECTORY);
    EXPECT_EQ(GetFileAttributesA("C:\\logging\\log.txt"), FILE_ATTRIBUTE_NORMAL);
    EXPECT_EQ(GetFileAttributesA("C:\\logging\\other.txt"), INVALID_FILE_ATTRIBUTES);
    // A folder does not open like a file, even though its attributes can be read.
    EXPECT_EQ(CreateFileA("C:\\Logging", GENERIC_READ, 0, nullptr, OPEN_EXISTING, 0, nullptr),
              INVALID_HANDLE_VALUE);
    // Above a drive is nothing, and an absolute path is one of the system below.
    EXPECT_EQ(SystemPath("C:\\..\\..\\Logging\\.\\Log.txt"), m_root.path / "drives/c/Logging/Log.txt");
    // The rest of a system path also accepts backslashes and any case.
    EXPECT_EQ(SystemPath(m_root.path.string() + "\\DRIVES"), m_root.path / "drives");
    EXPECT_EQ(DeleteFileA("c:\\logging\\LOG.txt"), TRUE);
    EXPECT_FALSE(fs::exists(m_root.path / "drives/c/Logging/Log.txt"));
}

TEST_F(SystemTest, ALinkIsNotFollowedWhereAskedFor) {
    m_root.Write("drives/c/Target.txt", "safe");
    fs::create_symlink(m_root.path / "drives/c/Target.txt", m_root.path / "drives/c/Log.txt");
    // With this flag the open fails at the link instead of appending to the file it points to.
    EXPECT_EQ(CreateFileA("C:\\Log.txt", FILE_APPEND_DATA, 0, nullptr, OPEN_ALWAYS,
                          FILE_FLAG_OPEN_REPARSE_POINT, nullptr),
              INVALID_HANDLE_VALUE);
}

TEST_F(SystemTest, SearchesGoInAlphabeticalOrder) {
    for (const char* name : {"b.XML", "C.xml", "a.xml", "a.txt", "sub/x.xml"})
        m_root.Write(fs::path("drives/d") / name, "12345");
    fs::create_directory_symlink(m_root.path / "drives/d/sub", m_root.path / "drives/d/link");
    // Joins the names found in the order of the search, with a slash after folders. If nothing is
    // found, the error number stands in their place.
    const auto search = [](const char* pattern) {
        std::string found;
        WIN32_FIND_DATAA data;
        const HANDLE handle = FindFirstFileA(pattern, &data);
        if (handle == INVALID_HANDLE_VALUE) return std::to_string(GetLastError());
        do {
            found += data.cFileName;
            found += data.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY ? "/ " : " ";
        } while (FindNextFileA(handle, &data));
        // FindNextFileA returns false at the end as well as on a failure; the error code tells
        // which it was.
        EXPECT_EQ(GetLastError(), ERROR_NO_MORE_FILES);
        EXPECT_EQ(FindClose(handle), TRUE);
        EXPECT_EQ(FindClose(handle), FALSE);
        return found;
    };
    // "sub/x.xml" is missing because a search stays in its own folder.
    EXPECT_EQ(search("D:\\*.xml"), "a.xml b.XML C.xml ");
    EXPECT_EQ(search("d:/?.X*"), "a.xml b.XML C.xml ");
    // "*.*" also takes names without a dot, such as "sub".
    EXPECT_EQ(search("D:\\*.*"), "a.txt a.xml b.XML C.xml link sub/ ");  // a link is no folder to walk into
    EXPECT_EQ(search("D:\\c.XML"), "C.xml ");
    // An existing folder without a match and a missing folder give different errors.
    EXPECT_EQ(search("D:\\*.pdf"), std::to_string(ERROR_FILE_NOT_FOUND));
    EXPECT_EQ(search("D:\\no\\*.xml"), std::to_string(ERROR_PATH_NOT_FOUND));
}

TEST_F(SystemTest, ModulesKnowTheirPath) {
    char path[4096];
    // Any address inside a loaded library identifies it; the one of CreateFileA leads to the
    // library that implements these calls.
    ASSERT_GT(
        GetModuleFileNameA(ModuleFromAddress(reinterpret_cast<const void*>(&CreateFileA)), path, sizeof path),
        0u);
    EXPECT_EQ(fs::path(path).filename(), "libplatform.so");
    EXPECT_TRUE(fs::path(path).is_absolute());
    // A null module stands for the program itself.
    ASSERT_GT(GetModuleFileNameA(nullptr, path, sizeof path), 0u);
    EXPECT_EQ(fs::path(path), fs::read_symlink("/proc/self/exe"));
    // Five bytes hold four characters and the zero. A shortened path returns the size of the
    // buffer, so only the error code shows that something is missing.
    EXPECT_EQ(GetModuleFileNameA(nullptr, path, 5), 5u);
    EXPECT_EQ(GetLastError(), ERROR_INSUFFICIENT_BUFFER);
    EXPECT_EQ(std::string(path), fs::read_symlink("/proc/self/exe").string().substr(0, 4));

    m_root.Write("drives/c/Some Folder/File.txt", "");
    const std::string full = (m_root.path / "drives/c/Some Folder/File.txt").string();
    // When the buffer is too small, the result is the size needed with the zero; on success it is
    // the length without it.
    EXPECT_EQ(GetLongPathNameA("C:\\some folder\\file.TXT", path, 10), full.size() + 1);
    EXPECT_EQ(GetLongPathNameA("C:\\some folder\\file.TXT", path, sizeof path), full.size());
    EXPECT_EQ(path, full);
    EXPECT_EQ(GetLongPathNameA("C:\\missing", path, sizeof path), 0u);
}

TEST(Resources, ArriveWholeAndUnderTheirLibrary) {
    static constexpr ResourceString kStrings[] = {{7, "Gr\u00F6\u00DFe"},
                                                  {8, "\u0414\u0430\u0432\u043B\u0435\u043D\u0438\u0435"}};
    static constexpr ResourceData kData[] = {{RT_HTML, 2010, "<FDT/>"}};
    // The strings are static data of this test, so their address gives the module the test is
    // linked into.
    const HMODULE module = ModuleFromAddress(kStrings);
    AddModuleResources(module, kStrings, kData);
    char text[20];
    // Eight Cyrillic letters of two UTF-8 bytes each; the zero is not counted.
    EXPECT_EQ(LoadStringA(module, 8, text, sizeof text), 16);
    EXPECT_STREQ(text, "\u0414\u0430\u0432\u043B\u0435\u043D\u0438\u0435");
    // Five bytes leave room for four: "G", "r" and the two bytes of the third letter.
    EXPECT_EQ(LoadStringA(module, 7, text, 5), 4);
    EXPECT_STREQ(text, "Gr\u00F6");
    EXPECT_EQ(LoadStringA(module, 7, text, 4), 2);  // never half a character
    // An unknown id also empties the buffer, which still held "Gr".
    EXPECT_EQ(LoadStringA(module, 9, text, sizeof text), 0);
    EXPECT_STREQ(text, "");
    // Resources are found only under the module they were added to, not under the null one.
    EXPECT_EQ(LoadStringA(nullptr, 7, text, sizeof text), 0);

    const HRSRC found = FindResourceA(module, MAKEINTRESOURCEA(2010), MAKEINTRESOURCEA(RT_HTML));
    ASSERT_NE(found, nullptr);
    EXPECT_EQ(std::string_view(static_cast<const char*>(LockResource(LoadResource(module, found))),
                               SizeofResource(module, found)),
              "<FDT/>");
    EXPECT_EQ(FindResourceA(module, MAKEINTRESOURCEA(2011), MAKEINTRESOURCEA(RT_HTML)), nullptr);
}

TEST(DebugOutputTest, EachTextIsOneCall) {
    std::vector<std::string> seen;
    // The function refers to a local variable, so the previous output must be back in place before
    // this test ends.
    const DebugOutput before = SetDebugOutput([&](std::string_view text) { seen.emplace_back(text); });
    OutputDebugStringA("one\r\n");
    // A null text still arrives as a call, with an empty text.
    OutputDebugStringA(nullptr);
    SetDebugOutput(before);
    OutputDebugStringA("two");
    EXPECT_EQ(seen, (std::vector<std::string>{"one\r\n", ""}));

    // The last error belongs to its thread: a new one starts at 0, and the 6 it sets leaves the 5
    // here alone.
    SetLastError(5);
    std::thread([] {
        EXPECT_EQ(GetLastError(), 0u);
        SetLastError(6);
    }).join();
    EXPECT_EQ(GetLastError(), 5u);
}
