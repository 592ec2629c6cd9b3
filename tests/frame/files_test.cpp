// Files on a disk that gets full.

#include <gmock/gmock.h>
#include <sys/resource.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "frame/LineFile.h"
#include "frame/ReplaceFile.h"

class FullDisk : public testing::Test {
protected:
    FullDisk() { std::signal(SIGXFSZ, SIG_IGN); }
    ~FullDisk() override {
        SetRoom(RLIM_INFINITY);
        std::filesystem::remove(path);
    }
    // For each file.
    static void SetRoom(rlim_t bytes) {
        const rlimit limit{bytes, RLIM_INFINITY};
        setrlimit(RLIMIT_FSIZE, &limit);
    }
    std::string Content() const {
        std::ostringstream content;
        content << std::ifstream(path).rdbuf();
        return content.str();
    }

    const std::string path = testing::TempDir() + "full_disk_" + std::to_string(getpid());
};

TEST_F(FullDisk, LeavesTheOldFile) {
    EXPECT_EQ(ReplaceFile(path, "old"), "");
    SetRoom(5);
    EXPECT_NE(ReplaceFile(path, "new and longer"), "");
    EXPECT_EQ(Content(), "old");
    EXPECT_FALSE(std::filesystem::exists(path + ".new"));
}

TEST_F(FullDisk, CostsWholeLinesOnly) {
    LineFile file;
    ASSERT_TRUE(file.Open(path));
    SetRoom(10);
    EXPECT_EQ(file.Write("first"), "");
    EXPECT_NE(file.Write("second"), "");
    EXPECT_EQ(file.Write("third"), "") << "told once";
    EXPECT_EQ(Content(), "first\n");
    SetRoom(RLIM_INFINITY);
    EXPECT_EQ(file.Write("fourth"), "");
    EXPECT_EQ(Content(), "first\n(2 lines are missing here: they could not be written)\nfourth\n");
}
