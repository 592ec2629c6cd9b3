// The simulated devices as a master meets them: bytes in, bytes out.

#include <gmock/gmock.h>

#include <random>
#include <sstream>

#include "frame/Hex.h"
#include "frame/transmitters/Transmitter.h"
#include "frame/transmitters/tables/Tables.h"
#include "platform/threads/clock.h"

namespace {

using ::testing::HasSubstr;
using ::testing::IsEmpty;
using ::testing::Not;

class Device {
public:
    explicit Device(std::string_view name) : m_device(MakeTransmitter(name)) { Tell("constant"); }

    // "137 0001" sends command 137 with the data 00 01.
    HartAnswer Send(const std::string& line) {
        const size_t blank = line.find(' ');
        const std::string data = blank == line.npos ? "" : line.substr(blank);
        return m_device->Execute(ByteFromText(line.substr(0, blank)), BytesFromHex(data));
    }
    // The answer's data in hex digits, "code 2" or "silence".
    std::string Ask(const std::string& line) {
        const HartAnswer answer = Send(line);
        if (!answer.answered) return "silence";
        return answer.responseCode ? "code " + std::to_string(answer.responseCode)
                                   : HexFromBytes(answer.data);
    }
    std::string Ask(const std::string& line, size_t offset, size_t length) {
        const std::string answer = Ask(line);
        return answer.size() < 2 * (offset + length) ? answer : answer.substr(2 * offset, 2 * length);
    }
    std::string Tell(const std::string& line) {
        std::istringstream stream(line);
        const std::vector<std::string> words{std::istream_iterator<std::string>(stream), {}};
        return m_device->Configure(words);
    }

private:
    std::unique_ptr<Transmitter> m_device;
};

std::string Hex(std::string_view bytes) {
    return HexFromBytes(BytesFromHex(bytes));
}

struct Dn7 : ::testing::Test {
    Device device{"Dn7"};
};

struct Read {
    std::string request;
    size_t least;
};

void ExpectAnswers(Device device, const std::vector<Read>& reads) {
    for (const Read& read : reads) {
        const HartAnswer answer = device.Send(read.request);
        EXPECT_EQ(answer.responseCode, 0) << read.request;
        EXPECT_GE(answer.data.size(), read.least) << read.request;
    }
}

TEST(Devices, HaveSoundTables) {
    EXPECT_THAT(transmitters::FaultsOf(transmitters::Dn7()), IsEmpty());
    EXPECT_THAT(transmitters::FaultsOf(transmitters::Dv7()), IsEmpty());
    EXPECT_THAT(transmitters::FaultsOf(transmitters::Dq7Level()), IsEmpty());
    EXPECT_THAT(transmitters::FaultsOf(transmitters::Dq7Pressure()), IsEmpty());
    EXPECT_THAT(transmitters::FaultsOf(transmitters::Dq7()), IsEmpty());
}

TEST(Devices, AnswerWholeUpload) {
    std::vector<Read> reads = {
        {"0", 22},      {"158", 5},      {"174", 13},    {"163", 6},      {"3", 9},
        {"7", 2},       {"12", 24},      {"13", 21},     {"16", 3},       {"20", 32},
        {"144 00", 18}, {"146 0001", 7}, {"156", 12},    {"161", 12},     {"168", 5},
        {"171 02", 34}, {"171 03", 34},  {"171 04", 34}, {"173 00", 13},  {"173 01", 13},
        {"15", 18},     {"48", 14},      {"148", 19},    {"146 0003", 7}, {"146 0004", 7}};
    const std::vector<Read> temperature = {{"132 0A", 10},     {"151 0A", 27},  {"154 0A", 10},
                                           {"175 0A", 17},     {"191 0A", 10},  {"177 0A", 29},
                                           {"9 00010506", 33}, {"9 020304", 25}};
    const std::vector<Read> pressure = {{"129 01", 7},      {"132 01", 10},  {"132 04", 10}, {"135 00", 2},
                                        {"151 01", 27},     {"151 04", 27},  {"154 01", 10}, {"154 04", 10},
                                        {"175 01", 17},     {"191 01", 10},  {"177 01", 29}, {"177 04", 29},
                                        {"9 00010506", 33}, {"9 020304", 25}};
    ExpectAnswers(Device("Dv7"), transmitters::Joined(reads, temperature));
    for (BYTE point = 1; point <= 32; ++point) reads.push_back({"137 00" + HexFromBytes({{point}}), 12});
    ExpectAnswers(Device("Dn7"), transmitters::Joined(reads, pressure));
}

TEST_F(Dn7, SaysWhoItIs) {
    EXPECT_EQ(device.Ask("0"), Hex("FE7FEA0507010308 00073044 0504001100 007F007F01"));
    EXPECT_EQ(Device("Dv7").Ask("0", 1, 2), "7FE9");
}

TEST_F(Dn7, AnswersWithTheSelectorItWasAsked) {
    EXPECT_EQ(device.Ask("132 04", 0, 2), "0420");
    EXPECT_EQ(device.Ask("177 01", 0, 4), "00014107");
    EXPECT_EQ(device.Ask("137 0002"), Hex("000239 42C80000 27 41A00000"));
    EXPECT_EQ(device.Ask("9 0005"), Hex("00 004107 41466666 C0 0500FA 7FC00000 30"));
}

// What is written comes back with the next upload, byte by byte.
TEST_F(Dn7, KeepsADownload) {
    const struct {
        std::string write, read;
        size_t offset;
        std::string expected;
    } cases[] = {
        {"162 020202030105", "163", 0, "020202030105"},
        {"131 0108", "151 01", 4, "08"},
        {"131 0421", "151 04", 4, "21"},
        {"17 FE0820820820820820820820820820820820820820820820", "12", 0,
         "FE0820820820820820820820820820820820820820820820"},
        {"18 50548958E10E2C53520601CD08880B148320010100", "13", 0,
         "50548958E10E2C53520601CD08880B148320010100"},
        {"19 01C207", "16", 0, "01C207"},
        {"22 3F00000000000000000000000000000000000000000000000000000000000000", "20", 0,
         "3F00000000000000000000000000000000000000000000000000000000000000"},
        {"167 00F0", "175 01", 2, "F0"},
        {"128 0101", "129 01", 1, "01"},
        {"136 0005", "135 00", 0, "0005"},
        {"138 000539429700002741800000", "137 0005", 0, "000539429700002741800000"},
        {"143 0000", "175 01", 1, "00"},
        {"145 002741A8000040800000", "144 00", 10, "41A8000040800000"},
        {"153 0106", "154 01", 0, "0106"},
        {"153 0421", "154 04", 0, "0421"},
        {"155 0302010203040000FF000001", "156", 0, "0302010203040000FF000001"},
        {"160 2C5352060116DE0820820820", "161", 0, "2C5352060116DE0820820820"},
        {"176 0108461C40003F800000", "175 01", 3, "08461C40003F800000"},
        {"195 0140200000", "151 01", 13, "40200000"},
    };
    const unsigned changes = std::stoul(device.Ask("0", 14, 2), nullptr, 16);
    EXPECT_EQ(device.Send("0").deviceStatus & 0x40, 0);
    for (const auto& [write, read, offset, expected] : cases) {
        EXPECT_EQ(device.Ask(write), write.substr(write.find(' ') + 1)) << write;
        EXPECT_EQ(device.Ask(read, offset, expected.size() / 2), expected) << write;
    }
    EXPECT_EQ(std::stoul(device.Ask("0", 14, 2), nullptr, 16), changes + std::size(cases));
    EXPECT_EQ(device.Send("0").deviceStatus & 0x40, 0x40);
}

TEST(Devices, Dv7KeepsItsOwnDownload) {
    Device device("Dv7");
    for (const char* write :
         {"162 000002030102", "131 0A21", "167 0000", "143 0001", "145 002741A4000040733333", "153 0A20",
          "155 0210020305000000FF000101", "176 0A214316000000000000"})
        EXPECT_EQ(device.Ask(write), std::string(write).substr(4)) << write;
    EXPECT_EQ(device.Ask("175 0A", 3, 9), "214316000000000000");
    EXPECT_EQ(device.Ask("163"), "000002030102");
}

// --- The Dq7 --------------------------------------------------------------------------------------------

TEST(Dq7, AnswersWholeUpload) {
    const std::vector<Read> both = {
        {"158", 5},         {"0", 22},        {"3", 19},        {"7", 2},        {"12", 24},
        {"13", 21},         {"15", 18},       {"16", 3},        {"20", 32},      {"70 00", 18},
        {"80 00", 10},      {"129 00", 7},    {"132 00", 10},   {"132 01", 10},  {"132 05", 10},
        {"135 00", 2},      {"135", 2},       {"151 00", 27},   {"151 01", 27},  {"151 05", 27},
        {"151 06", 27},     {"137 0001", 12}, {"137 0040", 12}, {"146 0000", 7}, {"154 06", 10},
        {"156", 12},        {"161", 12},      {"168", 5},       {"170", 6},      {"171 01", 34},
        {"171 02", 34},     {"171 03", 34},   {"173 00", 13},   {"173 01", 13},  {"174", 13},
        {"175 00", 17},     {"181", 1},       {"48", 14},       {"148", 19},     {"144 00", 18},
        {"9 00010506", 33}, {"9 020304", 25}};
    const std::vector<Read> level = {{"163", 6},     {"132 02", 10}, {"132 04", 10}, {"134 C8", 2},
                                     {"151 02", 27}, {"151 03", 27}, {"140", 5},     {"142 00", 2},
                                     {"154 02", 10}, {"154 C8", 10}, {"165", 5},     {"175 02", 17},
                                     {"175 04", 17}, {"150 03", 3}};
    ExpectAnswers(Device("Dq7-Pressure"), both);
    ExpectAnswers(Device("Dq7-Level"), transmitters::Joined(both, level));
    EXPECT_EQ(Device("Dq7-Pressure").Ask("0", 1, 5), "7FEC050701");
    EXPECT_EQ(Device("Dq7-Level").Ask("0", 1, 5), "7FEB050701");
    EXPECT_EQ(Device("Dq7-Pressure").Ask("140"), "code 64");

    const std::vector<Read> first = {
        {"163", 1},    {"0", 22},      {"3", 19},      {"8", 4},       {"14", 16},        {"15", 18},
        {"63 00", 17}, {"63 01", 17},  {"70 00", 18},  {"132 01", 10}, {"137 0040", 12},  {"146 0004", 7},
        {"156", 12},   {"171 01", 34}, {"173 00", 13}, {"174", 13},    {"9 00010203", 33}};
    ExpectAnswers(Device("Dq7"), first);
    EXPECT_EQ(Device("Dq7").Ask("0", 1, 5), "7FEC050701");
    for (const char* later : {"131 0008", "151 00", "158"}) EXPECT_EQ(Device("Dq7").Ask(later), "code 64");
}

TEST(Dq7, KeepsADownload) {
    struct Written {
        std::string write, read;
        size_t offset;
        std::string expected;
    };
    const std::vector<Written> both = {
        {"6 0500", "7", 0, "0500"},
        {"47 04", "15", 1, "04"},
        {"143 0000", "15", 0, "00"},
        {"59 08", "0", 12, "08"},
        {"128 0001", "129 00", 1, "01"},
        {"131 0008", "151 00", 4, "08"},
        {"136 0040", "135 00", 1, "40"},
        {"145 002741A8000040800000", "70 00", 10, "41A8000040800000"},
        {"153 0608", "154 06", 1, "08"},
        {"155 020102030000062100010000", "156", 0, "020102030000062100010000"},
        {"169 0035012C", "170", 4, "012C"},
        {"180 02", "181", 0, "02"},
    };
    const std::vector<Written> pressure = {
        {"138 004039429700002741800000", "137 0040", 0, "004039429700002741800000"}};
    const std::vector<Written> level = {
        {"131 0230", "151 02", 4, "30"},
        {"131 C85C", "134 C8", 1, "5C"},
        {"138 00403043960000EC447A0000", "137 0040", 0, "004030439600002947C35000"},
        {"139 5C44480000", "140", 0, "5C44480000"},
        {"141 0003", "142 00", 1, "03"},
        {"153 022F", "154 02", 1, "2F"},
        {"164 30437A0000", "165", 0, "30437A0000"},
        {"176 024542C800000000000000", "code 2", 0, ""},
        {"176 0230437A000042C80000", "175 02", 3, "30437A000042C80000"},
    };
    const std::vector<Written> first = {
        {"53 0008", "3", 4, "08"},  // from bar to millibar
        {"35 0843FA000042C80000", "15", 2, "0843FA000042C80000"},
        {"35 07400000003F000000", "63 00", 3, "0844FA000043FA0000"},
        {"35 2043FA000042C80000", "code 2", 0, ""},
        {"162 05", "163", 0, "05"},
        {"145 000741A8000040800000", "70 00", 10, "41A8000040800000"},
    };
    const auto expect = [](const char* name, const std::vector<Written>& rows) {
        Device device(name);
        for (const auto& [write, read, offset, expected] : rows) {
            if (read.starts_with("code")) {
                EXPECT_EQ(device.Ask(write), read) << name << ' ' << write;
                continue;
            }
            EXPECT_EQ(device.Ask(write), write.substr(write.find(' ') + 1)) << name << ' ' << write;
            EXPECT_EQ(device.Ask(read, offset, expected.size() / 2), expected) << name << ' ' << write;
        }
    };
    expect("Dq7-Pressure", transmitters::Joined(both, pressure));
    expect("Dq7-Level", transmitters::Joined(both, level));
    expect("Dq7", first);
}

TEST(Dq7, WorksOutWhatIsInTheTank) {
    Device device("Dq7-Level");
    device.Tell("set pressure.measured 0.29420");  // 3 m of water
    EXPECT_NEAR(std::stod(device.Tell("show height.value")), 3, 0.001);
    EXPECT_NEAR(std::stod(device.Tell("show volume.value")), 22500, 5);  // between two points
    device.Ask("131 0230");                                              // centimetres
    device.Ask("131 043E");                                              // tons
    device.Ask("139 60 3F4CCCCD");                                       // oil
    EXPECT_NEAR(std::stod(device.Tell("show height.value")), 375, 0.1);
    EXPECT_NEAR(std::stod(device.Tell("show weight.value")), 29.25 * 0.8, 0.01);
    EXPECT_NEAR(std::stod(device.Tell("show loop.current")), 4 + 16 * 0.2942 / 0.6, 0.001);
    device.Ask("141 0002");
    EXPECT_NEAR(std::stod(device.Tell("show loop.current")), 4 + 16 * 3.75 / 6, 0.001);
}

// --------------------------------------------------------------------------------------------------------

TEST_F(Dn7, RefusesWhatItCannotDo) {
    const std::string before = device.Tell("cells");
    const struct {
        const char *request, *answer;
    } cases[] = {
        {"132 0A", "code 2"},                        // a variable of the Dv7
        {"137 0021", "code 2"},                      // a point too many
        {"146 0005", "code 2"},                      //
        {"9 00FF", "code 2"},                        //
        {"175 04", "code 2"},                        // the sensor temperature has no range
        {"131 0120", "code 2"},                      // a pressure in degrees
        {"176 0120000000000000000000", "code 2"},    //
        {"193 01010000000000", "code 2"},            // a unit that is none
        {"136 0021", "code 2"},                      // a point too many
        {"138 000107000000002740800000", "code 2"},  // a percentage in bar
        {"132", "code 5"},                           //
        {"137 00", "code 5"},                        //
        {"176 010700000000", "code 5"},              //
        {"48 0000", "code 5"},                       //
        {"17 FE0820", "code 5"},                     //
        {"134 C8", "code 64"},                       //
    };
    for (const auto& [request, answer] : cases) EXPECT_EQ(device.Ask(request), answer) << request;
    EXPECT_EQ(device.Tell("cells"), before);
}

TEST(Devices, SurviveAnyRequest) {
    std::mt19937 random(7);
    for (const char* name : {"Dn7", "Dv7", "Dq7-Level", "Dq7-Pressure"}) {
        Device device(name);
        for (int i = 0; i < 20000; ++i) {
            std::string data;
            // Small bytes are selectors.
            for (auto length = random() % 36; length > 0; --length)
                data += HexFromBytes({{static_cast<BYTE>(random() % 2 ? random() : random() % 5)}});
            const std::string line = std::to_string(random() % 256) + " " + data;
            const HartAnswer answer = device.Send(line);
            ASSERT_TRUE(!answer.responseCode || answer.data.empty()) << line;
            if (!answer.answered) device = Device(name);  // it restarts
        }
    }
}

TEST_F(Dn7, TellsEveryQuantityInThePresentUnit) {
    EXPECT_EQ(device.Ask("175 01", 3, 9), Hex("07 41800000 00000000"));
    const std::string pointers = device.Ask("132 01", 2, 8);
    device.Ask("131 0106");
    EXPECT_EQ(device.Tell("show pressure.upperRange"), "232.06038");
    EXPECT_EQ(device.Ask("151 01", 4, 1), "06");
    EXPECT_EQ(device.Ask("3", 4, 1), "06");
    EXPECT_NEAR(std::stod(device.Tell("show pressure.value")), 179.847, 0.001);
    device.Ask("131 0107");
    EXPECT_EQ(device.Ask("175 01", 3, 9), Hex("07 41800000 00000000"));
    EXPECT_EQ(device.Ask("132 01", 2, 8), pointers);

    // A span is the same number of kelvins as of degrees Celsius.
    device.Ask("131 0423");
    EXPECT_EQ(device.Tell("show temperature.minimumSpan"), "1");
    EXPECT_EQ(device.Tell("show temperature.upperLimit"), "358.15");
}

// --- What devices do beside remembering -----------------------------------------------------------------

TEST_F(Dn7, MovesItsValues) {
    device.Tell("moving");
    PlatformClock::SetSpeed(2000);
    const std::string before = device.Ask("177 01", 4, 4);
    std::string after = before;
    for (int i = 0; i < 1000 && after == before; ++i) {
        Sleep(100);
        after = device.Ask("177 01", 4, 4);
    }
    PlatformClock::SetSpeed(1);
    EXPECT_NE(after, before);

    device.Tell("constant");
    const std::string held = device.Ask("177 01", 4, 4);
    EXPECT_EQ(device.Ask("177 01", 4, 4), held);
}

TEST_F(Dn7, LoopCurrentFollowsThePressure) {
    device.Tell("set pressure.measured 4");
    EXPECT_EQ(device.Ask("3", 0, 9),
              Hex("41000000 07 40800000"));  // 8 mA at 4 of 16 bar
    device.Ask("167 00F0");
    EXPECT_EQ(device.Tell("show loop.current"), "16");
    device.Ask("167 0004");
    device.Ask("136 0003");
    device.Ask("138 0002 39 42480000 27 40C00000");  // 6 mA at 50 %
    EXPECT_EQ(device.Tell("show loop.current"), "5");
    device.Ask("167 0000");
    device.Tell("set pressure.measured 24");
    EXPECT_EQ(device.Tell("show loop.current"), "20.5");
    EXPECT_EQ(device.Send("3").deviceStatus & 0x04, 0x04);
}

TEST_F(Dn7, TrimsMoveTheValue) {
    EXPECT_EQ(device.Ask("193 0101 07 00000000"), "01010700000000");
    EXPECT_EQ(device.Ask("177 01", 4, 4), "00000000");
    device.Ask("193 0102 08 461C4000");  // 10000 mbar
    EXPECT_EQ(device.Ask("177 01", 4, 4), "41200000");
    EXPECT_EQ(device.Ask("191 01"), Hex("0107 00000000 41200000"));
}

TEST_F(Dn7, CorrectsThePosition) {
    device.Tell("set pressure.measured 0.25");
    device.Ask("128 0102");
    EXPECT_EQ(device.Ask("129 01"), Hex("010100 3E800000"));
    EXPECT_EQ(device.Ask("177 01", 4, 4), "00000000");
    device.Ask("128 0100");
    EXPECT_EQ(device.Ask("177 01", 4, 4), "3E800000");
}

TEST_F(Dn7, SimulatesAValueUntilItIsToldToEnd) {
    device.Ask("190 0101 07 3F800000 80");
    EXPECT_EQ(device.Ask("177 01", 4, 5), Hex("3F800000 80"));
    EXPECT_EQ(device.Send("48").deviceStatus & 0x10, 0x10);
    const std::string status = device.Ask("48");
    EXPECT_EQ(status, "0000000000002000010000000000");
    EXPECT_EQ(device.Ask("48 0000000000000000000000000000"), "code 14");
    EXPECT_EQ(device.Ask("48 " + status), status);
    EXPECT_EQ(device.Send("48").deviceStatus & 0x10, 0);
    device.Ask("190 0100 07 3F800000 80");
    EXPECT_EQ(device.Ask("177 01", 4, 5), Hex("41466666 C0"));
}

TEST_F(Dn7, FixesAndTrimsTheLoopCurrent) {
    const std::string current = device.Ask("3", 0, 4);
    EXPECT_EQ(device.Ask("67 0027 407EB852"), "code 9");
    device.Ask("66 0027 40800000");
    EXPECT_EQ(device.Ask("3", 0, 4), "40800000");
    EXPECT_EQ(device.Send("3").deviceStatus & 0x08, 0x08);
    EXPECT_EQ(device.Ask("67 0027 407EB852"), "0027407EB852");
    EXPECT_EQ(device.Ask("66 0027 42C80000"), "code 3");
    device.Ask("66 0027 7FA00000");
    EXPECT_EQ(device.Ask("3", 0, 4), current);
}

TEST_F(Dn7, ResetsItsPointers) {
    device.Ask("133 01");
    EXPECT_EQ(device.Ask("132 01"), Hex("0107 41466666 41466666"));
    device.Tell("set pressure.measured 3");
    EXPECT_EQ(device.Ask("132 01"), Hex("0107 41466666 40400000"));
    EXPECT_EQ(device.Ask("132 04", 2, 4), "4275999A") << "the other pointers stay";
}

TEST_F(Dn7, ClearsItsErrorMemory) {
    EXPECT_THAT(device.Ask("148", 5, 14), Not("0000000000000000000000000000"));
    EXPECT_EQ(device.Ask("149"), "");
    EXPECT_EQ(device.Ask("148"), Hex("34 00000000 0000000000000000000000000000"));
}

TEST_F(Dn7, ClearsTheConfigurationFlagForItsOwnCounterOnly) {
    device.Ask("59 06");
    EXPECT_EQ(device.Ask("38 0011"), "code 9");
    EXPECT_EQ(device.Send("0").deviceStatus & 0x40, 0x40);
    EXPECT_EQ(device.Ask("38 0012"), "0012");
    EXPECT_EQ(device.Send("0").deviceStatus & 0x40, 0);
}

TEST_F(Dn7, IsSilentWhileItRestarts) {
    device.Ask("19 000001");
    device.Ask("66 0027 41200000");
    EXPECT_EQ(device.Ask("42"), "");
    EXPECT_EQ(device.Ask("0"), "silence");
    PlatformClock::SetSpeed(1000);
    Sleep(8000);
    PlatformClock::SetSpeed(1);
    EXPECT_EQ(device.Send("0").deviceStatus & 0x28, 0x20);
    EXPECT_EQ(device.Send("0").deviceStatus & 0x20, 0);
    EXPECT_EQ(device.Ask("16"), "000001");
}

TEST_F(Dn7, FactoryResetRestoresSettingsButNotItsLife) {
    const std::string before = device.Ask("13"), changes = device.Ask("0", 14, 2);
    device.Tell("set device.revision 2");
    device.Ask("18 50548958E10E2C53520601CD08880B148320010100");
    device.Ask("183 00");
    EXPECT_EQ(device.Ask("0"), "silence");
    PlatformClock::SetSpeed(1000);
    Sleep(8000);
    PlatformClock::SetSpeed(1);
    EXPECT_EQ(device.Ask("13"), before);
    EXPECT_GT(device.Ask("0", 14, 2), changes);
    EXPECT_EQ(device.Ask("0", 5, 1), "02");
}

// --- Words ----------------------------------------------------------------------------------------------

TEST_F(Dn7, HasFaultsToSwitchOn) {
    device.Tell("silent 13");
    EXPECT_EQ(device.Ask("13"), "silence");
    EXPECT_EQ(device.Ask("16"), "01C208");
    device.Tell("silent-at 2");
    EXPECT_EQ(device.Ask("16"), "01C208");
    EXPECT_EQ(device.Ask("16"), "silence");
    EXPECT_EQ(device.Ask("16"), "01C208");
    device.Tell("code 19 7");
    EXPECT_EQ(device.Ask("19 000001"), "code 7");
    device.Tell("short 16 2");
    EXPECT_EQ(device.Ask("16"), "01C2");
    device.Tell("answer 12 0005FF");
    EXPECT_EQ(device.Ask("12"), "0005FF");
    device.Tell("slow 300");
    device.Tell("slow 200 16");
    EXPECT_EQ(device.Send("16").time, std::chrono::milliseconds(500));
    EXPECT_EQ(device.Send("12").time, std::chrono::milliseconds(300));
    device.Tell("silent");
    EXPECT_EQ(device.Ask("0"), "silence");
    device.Tell("healthy");
    EXPECT_EQ(device.Ask("16"), "01C208");
    EXPECT_EQ(device.Ask("13").size(), 42u);
}

TEST_F(Dn7, ShowsAndTakesCellsAsText) {
    const struct {
        std::string cell, text, request;
        size_t offset;
        std::string bytes;
    } cases[] = {
        {"device.type", "32745", "0", 1, "7FE9"},
        {"device.tag", "TERIVNDN", "13", 0, "50548958E10E"},
        {"device.longTag", "Kessel 2", "20", 0, "4B657373656C203220"},
        {"device.date", "2024-02-29", "13", 18, "1D027C"},
        {"pressure.upperRange", "-0.5", "175 01", 4, "BF000000"},
        {"status.additional", "0040000000000000000000000000", "48", 0, "0040"},
    };
    for (const auto& [cell, text, request, offset, bytes] : cases) {
        device.Tell("set " + cell + " " + text);
        EXPECT_EQ(device.Tell("show " + cell), text);
        EXPECT_EQ(device.Ask(request, offset, bytes.size() / 2), bytes) << cell;
        EXPECT_THAT(device.Tell("cells " + cell.substr(3)), HasSubstr(cell + " = " + text));
    }
    for (const char* words : {"set device.revision 256", "set device.revision x", "set device.tag PUMP HOUSE",
                              "set device.date 2024", "set device.none 1", "set loop.quantity 1",
                              "set loop.quantity 16", "show", "silent x", "dance"})
        EXPECT_THROW(device.Tell(words), std::invalid_argument) << words;
    EXPECT_EQ(device.Tell("show loop.quantity"), "0");
    device.Tell("factory");
    EXPECT_EQ(device.Tell("show device.type"), "32746");
}

}  // namespace
