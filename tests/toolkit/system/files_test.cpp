#include "toolkit/system/qoFDT_Files.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <thread>

#include "toolkit/include/qoFDT_Log.h"

namespace {

namespace fs = std::filesystem;

// A folder for one test, and beside it the user's root with its drives.
class Files : public testing::Test {
protected:
    void SetUp() override {
        m_folder = fs::temp_directory_path() / ("files_test_" + std::to_string(getpid()));
        fs::create_directories(m_folder);
        setenv("PLATFORM_ROOT", (m_folder / "root").c_str(), 1);
    }
    void TearDown() override {
        SetLogSettings({});
        unsetenv("PLATFORM_ROOT");
        fs::remove_all(m_folder);
    }
    std::u16string Write(const std::string& name, const std::string& content) {
        fs::create_directories((m_folder / name).parent_path());
        std::ofstream(m_folder / name, std::ios::binary) << content;
        return ToUtf16((m_folder / name).string());
    }
    static std::string Read(const fs::path& path) {
        std::ifstream file(path, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }

    fs::path m_folder;
};

TEST_F(Files, PathsAndTheirParts) {
    const CComBSTR module = FolderOfPath(ToUtf16(GetModulePath()).c_str());
    const std::u16string home(module.View());
    EXPECT_TRUE(home.ends_with(u"/")) << ToUtf8(home);
    const struct {
        const char16_t* path;
        std::u16string absolute;
    } cases[] = {
        {u"help.pdf", home + u"help.pdf"},
        {u"docs\\help.pdf", home + u"docs\\help.pdf"},
        {u"C:\\docs\\help.pdf", u"C:\\docs\\help.pdf"},
        {u"c:/docs/help.pdf", u"c:/docs/help.pdf"},
        {u"HTTP://example.org/help", u"HTTP://example.org/help"},
        {u"/usr/share/help.pdf", u"/usr/share/help.pdf"},
    };
    for (const auto& row : cases) EXPECT_EQ(row.absolute, MakeAbsolutePath(row.path).View());
    EXPECT_EQ(home + u"help.pdf", ResolveDocumentPath(u"C:\\gone\\help.pdf", true).View());
    EXPECT_EQ(u"C:\\gone\\help.pdf", ResolveDocumentPath(u"C:\\gone\\help.pdf", false).View());

    EXPECT_EQ(FolderOfPath(u"a/b\\c.d"), u"a/b\\");
    EXPECT_EQ(nullptr, FolderOfPath(u"c.d").m_str);
    EXPECT_EQ(FileNameOfPath(u"a/b\\c.d"), u"c.d");
    EXPECT_EQ(nullptr, FileNameOfPath(u"a/").m_str);
    EXPECT_STREQ(".gz", FindExtension("a.b\\c.tar.gz"));
    EXPECT_STREQ("", FindExtension("a.b\\c"));
    EXPECT_STREQ("", FindExtension("a.b/c"));
    EXPECT_EQ(nullptr, FindExtension(nullptr));
}

TEST_F(Files, FoundInAFolderTree) {
    Write("schemas/1/x/Deep.xml", "1");
    Write("schemas/2/Deep.xml", "2");
    Write("schemas/1/Top.xml", "3");
    Write("schemas/Top.xml", "4");
    fs::create_directories(m_folder / "schemas/Folder.xml");
    fs::create_directory_symlink(m_folder / "schemas", m_folder / "schemas/1/loop");
    const std::u16string root = ToUtf16((m_folder / "schemas").string());
    const auto find = [&](const OLECHAR* name) {
        CComBSTR path;
        const HRESULT hr = FindFileInFolderTree(root.c_str(), name, &path);
        return hr == S_OK ? Read(SystemPath(ToUtf8(path.View()))) : FormatText("%d", hr);
    };
    EXPECT_EQ("4", find(u"Top.xml"));
    EXPECT_EQ("1", find(u"Deep.xml"));
    EXPECT_EQ("4", find(u"T*.xml"));
    CComBSTR path;
    EXPECT_EQ(S_FALSE, FindFileInFolderTree(root.c_str(), u"Folder.xml", &path));
    EXPECT_EQ(S_FALSE, FindFileInFolderTree(u"C:\\no such folder", u"Top.xml", &path));
    EXPECT_EQ(E_INVALIDARG, FindFileInFolderTree(root.c_str(), u"", &path));
    EXPECT_EQ(nullptr, path.m_str);
}

TEST_F(Files, ReadAsText) {
    CComBSTR text;
    EXPECT_EQ(S_OK, ReadFileToBstr(Write("a.txt", "größer\r\n").c_str(), &text));
    EXPECT_EQ(text, u"größer\r\n");
    EXPECT_EQ(S_OK, ReadFileToBstr(Write("b.txt", "\xEF\xBB\xBF<a/>").c_str(), &text));
    EXPECT_EQ(text, u"<a/>");
    EXPECT_EQ(S_OK, ReadFileToBstr(Write("c.txt", "").c_str(), &text));
    EXPECT_NE(nullptr, text.m_str);
    EXPECT_EQ(text, u"");
    EXPECT_EQ(E_FAIL, ReadFileToBstr(u"C:\\gone.txt", &text));
    EXPECT_TRUE(FileExists(Write("a.txt", "").c_str()));
    EXPECT_FALSE(FileExists(ToUtf16(m_folder.string()).c_str()));
}

TEST_F(Files, HtmlResources) {
    static const ResourceData data[] = {{RT_HTML, 2010, "<a>ü</a>"}, {RT_HTML, 2011, ""}};
    const HMODULE module = ModuleFromAddress(data);
    AddModuleResources(module, {}, data);
    CComBSTR text;
    EXPECT_EQ(S_OK, GetHtmlResource(2010, &text, module));
    EXPECT_EQ(text, u"<a>ü</a>");
    EXPECT_EQ(E_FAIL, GetHtmlResource(2011, &text, module));
    EXPECT_EQ(E_FAIL, GetHtmlResource(2012, &text, module));
}

TEST_F(Files, LogHasOneWholeLineForEachText) {
    std::string debugged;
    const DebugOutput before = SetDebugOutput([&](std::string_view text) { debugged += text; });
    LogSettings settings{false, m_folder.string(), "log.txt", "DTM: "};
    SetLogSettings(settings);
    WriteLog(u"off");
    EXPECT_EQ("", debugged);
    EXPECT_FALSE(fs::exists(m_folder / "log.txt"));

    settings.enabled = true;
    SetLogSettings(settings);
    WriteLog(u"Maßeinheit 温度 %s");
    WriteLogA("");
    WriteLog(nullptr);
    EXPECT_EQ("DTM: Maßeinheit 温度 %sDTM: DTM: ", debugged);
    const std::string log = Read(m_folder / "log.txt");
    EXPECT_EQ(log.size(),
              3 * std::string("14:03:27.045:  \r\n").size() + std::string("Maßeinheit 温度 %s").size());
    EXPECT_EQ(": Maßeinheit 温度 %s \r\n", log.substr(12, log.find('\n') - 11));
    EXPECT_EQ(log.find_first_not_of("0123456789"), 2u);

    settings.folder = "";
    SetLogSettings(settings);
    WriteLog(u"debugger only");
    EXPECT_EQ(log, Read(m_folder / "log.txt"));
    EXPECT_EQ("", GetLogFilePath());
    SetDebugOutput(before);
}

TEST_F(Files, LogBeginsAnewWithTheFirstObjectOfAProcess) {
    SetLogSettings({true, (m_folder / "new" / "folder").string(), "shared.txt", ""});
    BeginLogFile();
    WriteLogA("of the first object");
    BeginLogFile();
    WriteLogA("of the second one");
    EXPECT_EQ(
        Read(m_folder / "new" / "folder" / "shared.txt").size(),
        std::string("14:03:27.045: of the first object \r\n14:03:27.045: of the second one \r\n").size());

    Write("old.txt", "of an earlier process");
    SetLogSettings({true, m_folder.string(), "old.txt", ""});
    BeginLogFile();
    EXPECT_FALSE(fs::exists(m_folder / "old.txt"));
}

TEST_F(Files, LogTakesLinesFromSeveralThreads) {
    SetLogSettings({true, m_folder.string(), "log.txt", ""});
    std::vector<std::thread> writers;
    for (int i = 0; i < 4; ++i) {
        writers.emplace_back([] {
            for (int k = 0; k < 50; ++k) WriteLog(u"0123456789");
        });
    }
    for (std::thread& writer : writers) writer.join();
    const std::string log = Read(m_folder / "log.txt");
    const std::string line = "14:03:27.045: 0123456789 \r\n";
    ASSERT_EQ(200 * line.size(), log.size());
    for (std::size_t i = 0; i < log.size(); i += line.size()) {
        EXPECT_EQ(line.substr(14), log.substr(i + 14, line.size() - 14));
    }
}

}  // namespace
