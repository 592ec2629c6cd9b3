/*
 * Writes a project file to disk, alters its text and reads it back, to pin down what must survive
 * damage, an editor's habits or a failed write. The usual way is that WriteProjectFile stores two
 * instances, an edit changes the text on disk, and ReadProjectFile sorts what it finds into whole,
 * damaged and missing instances. Two tests then write the damaged ones again and compare once
 * more. An edit needs a written file before it.
 */
#include "frame/ProjectFile.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <sstream>

#include "platform/platform.h"

class ProjectFile : public testing::Test {
protected:
    ProjectFile() { CoInitialize(nullptr); }
    ~ProjectFile() override {
        CoUninitialize();
        // Takes away a file or an empty directory, so it also clears what the last test leaves at
        // this path; a path that does not exist is no error.
        std::filesystem::remove(path);
    }

    std::string Content() const {
        std::ostringstream content;
        content << std::ifstream(path).rdbuf();
        return content.str();
    }
    void Replace(const std::string& from, const std::string& to) const {
        std::string content = Content();
        // Stops before the file is opened for writing, which would empty it, when the text is not
        // there. ASSERT_NE returns from Replace only; the calling test goes on with the file as it
        // was.
        ASSERT_NE(content.find(from), content.npos);
        std::ofstream(path) << content.replace(content.find(from), from.size(), to);
    }

    const std::string path = testing::TempDir() + "project_" + std::to_string(getpid());
    const std::vector<StoredInstance> instances = {{"PT <1> & \"2\"", "tag", "A.B", {0, 1, 0xFF}, false},
                                                   {"Ü", "", "", {}}};
};

TEST_F(ProjectFile, KeepsEverything) {
    WriteProjectFile(path, {});
    WriteProjectFile(path, instances);
    const Project read = ReadProjectFile(path);
    EXPECT_EQ(read.instances, instances);
    EXPECT_TRUE(read.damaged.empty());
    EXPECT_EQ(read.missing, 0u);
    EXPECT_FALSE(std::filesystem::exists(path + ".new"));
}

// Damage reaches no other instance, and what it has hit goes on as it is.
TEST_F(ProjectFile, BringsBackWhatIsWhole) {
    constexpr size_t kMany = 3000000;
    std::string ends;
    while (ends.size() < kMany) ends += "-->";
    // A row with a null name harms only what surrounds the instances, and both must come back. In
    // the others one of the two is damaged and listed under the name that now stands in the file,
    // or by its line when no name can be read.
    const struct {
        const char* from;
        std::string to;
        const char* damaged;  // its name
    } damages[] = {
        {"0001FF", "0001FE", "PT <1> & \"2\""},
        {"0001FF", "0001F", "PT <1> & \"2\""},
        {"name=\"Ü\"", "name=\"U\"", "U"},
        {"name=\"Ü\"", "nam=\"Ü\"", "line 4"},
        {"name=\"Ü\"", "name" + std::string(kMany, ' ') + "\"Ü\"", "line 4"},
        {"name=\"Ü\"", "name" + ends, "line 4"},
        {"<Instance name=\"Ü", "<Instanze name=\"Ü", "Ü"},
        {"</FrameProject>", "", nullptr},
        {"format=\"2\"", "format=\"x\"", nullptr},
        {"<FrameProject", "<FrameProjekt", nullptr},
    };
    for (const auto& damage : damages) {
        SCOPED_TRACE(damage.to.substr(0, 80));
        WriteProjectFile(path, instances);
        Replace(damage.from, damage.to);
        const Project read = ReadProjectFile(path);
        EXPECT_EQ(read.instances.size() + read.damaged.size(), 2u);
        ASSERT_EQ(read.damaged.size(), damage.damaged ? 1u : 0u);
        if (!damage.damaged) continue;
        EXPECT_EQ(read.damaged[0].name, damage.damaged);
        WriteProjectFile(path, read.instances, read.damaged);
        EXPECT_EQ(ReadProjectFile(path).damaged.front().line, read.damaged[0].line);
    }
    WriteProjectFile(path, instances);
    // Cuts the file right before the second instance. Nothing of it is left to be listed as
    // damaged, so it can only be counted as missing.
    std::filesystem::resize_file(path, Content().find("<Instance name=\"Ü"));
    EXPECT_EQ(ReadProjectFile(path).missing, 1u);
}

// Another frame has written it, and would lose what this one does not know.
TEST_F(ProjectFile, IsRefusedInALaterFormat) {
    // As text "10" sorts before "2", so the format has to be compared as a number; the second
    // spelling also brings blanks and single quotes.
    for (const char* format : {"format=\"3\"", "format = '10'"}) {
        WriteProjectFile(path, instances);
        Replace("format=\"2\"", format);
        EXPECT_THROW(ReadProjectFile(path), std::runtime_error) << format;
    }
}

// Line ends mean nothing, also beside damage, and neither do remarks and the kind of quotes.
TEST_F(ProjectFile, IsTheSameWhenAnEditorPartsItsLines) {
    // Patterns for std::regex_replace, which changes every match: $1 is the first group, $& the
    // whole match. The row with remarks copies each instance into a comment, so four stand in the
    // text and two count.
    const struct {
        const char* from;
        const char* to;
    } habits[] = {{"\n *", " "},
                  {"\" ", "\"\r\n\t"},
                  {"/>", "></Instance>"},
                  {" */>\n *", "\n/>"},
                  {"=\"([^\"]*)\" ?", "\t= '$1'\t"},
                  {"(<Instance.*)\n", "<!-- one -->$1<!--\n$1\n-->\n"},
                  {"<FrameProject", "<!DOCTYPE FrameProject [\n<!ELEMENT Instance EMPTY>\n] >\n$&"}};
    for (const auto& habit : habits) {
        SCOPED_TRACE(habit.from);
        WriteProjectFile(path, instances);
        const std::string content = std::regex_replace(Content(), std::regex(habit.from), habit.to);
        std::ofstream(path) << content;
        EXPECT_EQ(ReadProjectFile(path).instances, instances);
        // Hits the live instance in the row with remarks too, since the copy in the comment comes
        // after it.
        Replace("0001FF", "0001FE");
        const Project read = ReadProjectFile(path);
        EXPECT_EQ(read.instances.size(), 1u);
        ASSERT_EQ(read.damaged.size(), 1u);
        WriteProjectFile(path, read.instances, read.damaged);
        EXPECT_EQ(ReadProjectFile(path).damaged.front().line, read.damaged[0].line);
    }
}

TEST_F(ProjectFile, ReadsTheFirstFormat) {
    const std::string old =
        "<?xml version=\"1.0\" encoding=\"UTF-8\"?>\n<FrameProject format=\"1\" checksum=\"C0DC962F\">\n  "
        "<Instance name=\"P1\" systemTag=\"P1\" progId=\"A.B\" dataSet=\"0001FF\"/>\n</FrameProject>\n";
    std::ofstream(path) << old;
    EXPECT_EQ(ReadProjectFile(path).instances,
              (std::vector<StoredInstance>{{"P1", "P1", "A.B", {0, 1, 0xFF}}}));
    Replace("<FrameProject", "<!DOCTYPE FrameProject><FrameProject");
    EXPECT_EQ(ReadProjectFile(path).instances.size(), 1u);
    const struct {
        const char* from;
        const char* to;
        const char* message;
    } damages[] = {
        {"0001FF", "0001FE", "its checksum does not fit"},
        {"0001FF", "0001F", "is incomplete"},
        {"</FrameProject>", "", "is damaged: line"},
        {"format=\"1\"", "format=\"3\"", "has format 3"},
        {"FrameProject format", "Other format", "is damaged: line"},
    };
    for (const auto& damage : damages) {
        std::ofstream(path) << old;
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
    // /dev/null is no directory, so no file can be made below it. After that a directory stands at
    // the path itself, where the new file cannot take its place.
    EXPECT_THROW(WriteProjectFile("/dev/null/project", instances), std::runtime_error);
    std::filesystem::create_directory(path);
    EXPECT_THROW(WriteProjectFile(path, instances), std::runtime_error);
    EXPECT_TRUE(std::filesystem::is_directory(path));
    EXPECT_FALSE(std::filesystem::exists(path + ".new"));
}
