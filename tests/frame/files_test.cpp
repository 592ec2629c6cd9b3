// Files that are written over others, and on a disk that gets full.

#include <fcntl.h>
#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "frame/LineFile.h"
#include "frame/ReplaceFile.h"

namespace fs = std::filesystem;

// A file that cannot be opened gives an empty string, the same as an empty file.
static std::string ContentOf(const fs::path& path) {
    std::ostringstream content;
    content << std::ifstream(path).rdbuf();
    return content.str();
}

TEST(ReplaceFile, ChangesTheContentAlone) {
    const fs::path folder = testing::TempDir() + "replace_file_" + std::to_string(getpid());
    fs::create_directories(folder / "real");
    std::ofstream(folder / "real/file") << "old";
    // Stands where a temporary file might be put; it must come through untouched.
    std::ofstream(folder / "real/file.new") << "of somebody";
    fs::permissions(folder / "real/file", fs::perms::owner_read | fs::perms::owner_write);
    fs::create_symlink("real/file", folder / "link");
    // This link leads to a file that does not exist yet. Writing through it has to create the
    // target and leave the link a link.
    fs::create_symlink("real/later", folder / "early");

    EXPECT_EQ(ReplaceFile(folder / "link", "new"), "");
    EXPECT_TRUE(fs::is_symlink(folder / "link"));
    EXPECT_EQ(ContentOf(folder / "real/file"), "new");
    EXPECT_EQ(fs::status(folder / "real/file").permissions(), fs::perms::owner_read | fs::perms::owner_write);
    EXPECT_EQ(ContentOf(folder / "real/file.new"), "of somebody");
    EXPECT_EQ(ReplaceFile(folder / "early", "first"), "");
    EXPECT_EQ(ContentOf(folder / "real/later"), "first");

    ASSERT_EQ(mkfifo((folder / "pipe").c_str(), 0600), 0);
    // Nobody has the pipe open for reading, so an error has to come back instead of an endless
    // wait.
    EXPECT_NE(ReplaceFile(folder / "pipe", "nobody reads"), "");
    // O_NONBLOCK lets the reading end open without a writer. From here on the pipe has a reader,
    // and the same call succeeds.
    const int reader = open((folder / "pipe").c_str(), O_RDONLY | O_NONBLOCK);
    char read[20] = "";
    EXPECT_EQ(ReplaceFile(folder / "pipe", "through it"), "");
    // "through it" has 10 characters; the rest of the zeroed buffer ends the string for the
    // comparison below.
    EXPECT_EQ(::read(reader, read, sizeof read), 10);
    EXPECT_STREQ(read, "through it");
    close(reader);
    EXPECT_TRUE(fs::is_fifo(folder / "pipe"));
    EXPECT_NE(ReplaceFile(folder / "real", "no folder"), "");
    fs::remove_all(folder);
}

class FullDisk : public testing::Test {
protected:
    // By default this signal kills the process at the size limit. Ignored, it lets the write fail
    // with an error that the code under test can report.
    FullDisk() { std::signal(SIGXFSZ, SIG_IGN); }
    ~FullDisk() override {
        // The limit holds for the whole process and would otherwise reach into later tests.
        SetRoom(RLIM_INFINITY);
        std::filesystem::remove(path);
    }
    // For each file.
    static void SetRoom(rlim_t bytes) {
        // Only the soft limit goes down. A process without privileges could not raise a lowered
        // hard limit again.
        const rlimit limit{bytes, RLIM_INFINITY};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    std::string Content() const { return ContentOf(path); }

    const std::string path = testing::TempDir() + "full_disk_" + std::to_string(getpid());
};

TEST_F(FullDisk, LeavesTheOldFile) {
    EXPECT_EQ(ReplaceFile(path, "old"), "");
    SetRoom(5);
    // 14 characters do not fit into 5 bytes, while the 3 of the old content did.
    EXPECT_NE(ReplaceFile(path, "new and longer"), "");
    EXPECT_EQ(Content(), "old");
    EXPECT_FALSE(std::filesystem::exists(path + ".new"));
}

TEST_F(FullDisk, CostsWholeLinesOnly) {
    LineFile file;
    ASSERT_TRUE(file.Open(path));
    // "first" and its line end take 6 of the 10 bytes. "second" would need 7 more and "third" 6,
    // so neither fits into the 4 that are left, and no piece of them may stay behind.
    SetRoom(10);
    EXPECT_EQ(file.Write("first"), "");
    EXPECT_NE(file.Write("second"), "");
    EXPECT_EQ(file.Write("third"), "") << "told once";
    EXPECT_EQ(Content(), "first\n");
    SetRoom(RLIM_INFINITY);
    EXPECT_EQ(file.Write("fourth"), "");
    // The two lost lines are counted and reported in the file as soon as there is room, before the
    // line that is written next.
    EXPECT_EQ(Content(), "first\n(2 lines are missing here: they could not be written)\nfourth\n");
}
