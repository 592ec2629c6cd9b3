#include "frame/ProjectFile.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "platform/platform.h"

class ProjectFile : public testing::Test {
protected:
    ProjectFile() { CoInitialize(nullptr); }
    ~ProjectFile() override {
        CoUninitialize();
        std::filesystem::remove(path);
    }

    std::string Content() const {
        std::ostringstream content;
        content << std::ifstream(path).rdbuf();
        return content.str();
    }
    void Replace(const std::string& from, const std::string& to) const {
        std::string content = Content();
        ASSERT_NE(content.find(from), content.npos);
        std::ofstream(path) << content.replace(content.find(from), from.size(), to);
    }

    const std::string path = testing::TempDir() + "project_" + std::to_string(getpid());
    const std::vector<StoredInstance> instances = {{"PT <1> & \"2\"", "tag", "A.B", {0, 1, 0xFF}},
                                                   {"Ü", "", "", {}}};
};

TEST_F(ProjectFile, KeepsEverything) {
    WriteProjectFile(path, {});
    WriteProjectFile(path, instances);
    const auto read = ReadProjectFile(path);
    ASSERT_EQ(read.size(), 2u);
    for (size_t i = 0; i < read.size(); ++i) {
        EXPECT_EQ(read[i].name, instances[i].name);
        EXPECT_EQ(read[i].systemTag, instances[i].systemTag);
        EXPECT_EQ(read[i].progId, instances[i].progId);
        EXPECT_EQ(read[i].dataSet, instances[i].dataSet);
    }
    EXPECT_FALSE(std::filesystem::exists(path + ".new"));
}

TEST_F(ProjectFile, RefusesWhatIsDamaged) {
    const struct {
        const char* from;
        const char* to;
        const char* message;
    } damages[] = {
        {"0001FF", "0001FE", "its checksum does not fit"},
        {"0001FF", "0001F", "is incomplete"},
        {"name=\"Ü\"", "name=\"U\"", "its checksum does not fit"},
        {"</FrameProject>", "", "is damaged: line"},
        {"format=\"1\"", "format=\"2\"", "has format 2"},
        {"FrameProject format", "Other format", "is damaged: line"},
    };
    for (const auto& damage : damages) {
        WriteProjectFile(path, instances);
        Replace(damage.from, damage.to);
        try {
            ReadProjectFile(path);
            ADD_FAILURE() << damage.to;
        } catch (const std::runtime_error& error) {
            EXPECT_THAT(error.what(),
                        testing::AllOf(testing::HasSubstr(path), testing::HasSubstr(damage.message)));
        }
    }
}

TEST_F(ProjectFile, StaysWhenTheNewOneCannotBeWritten) {
    EXPECT_THROW(WriteProjectFile("/dev/null/project", instances), std::runtime_error);
    std::filesystem::create_directory(path);
    EXPECT_THROW(WriteProjectFile(path, instances), std::runtime_error);
    EXPECT_TRUE(std::filesystem::is_directory(path));
    EXPECT_FALSE(std::filesystem::exists(path + ".new"));
}
