// The check of device tables, and what holds for the tables of any library.

#include <gmock/gmock.h>

#include "toolkit/device/DeviceRequests.h"
#include "toolkit/include/DtmRegistration.h"

using namespace tables;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The cases below count on text 1 being there and text 7 being absent.
constexpr ResourceString kTexts[] = {{1, "Wrong device"}};

// A small sound device: one command with two selections, one write command.
constexpr Parameter kParameters[] = {
    {1, "unit", VT_UI1, Setting},
    {2, "value", VT_R4, Setting, {.limits = {0, 10}, .start = 5, .unit = 1}},
    {3, "other", VT_R4, Setting},
    {10, "variant", VT_BSTR, OwnState},
    {20, "command", ByteArray, ReadCommand, {.start = "00"}},
    {21, "request", VT_BSTR, OwnState},
};
// In command 130, parameters 2 and 3 share the four bytes from byte 1 on, which with the byte
// before them makes the five bytes of data. The selection tells which of the two an answer
// carries: "01" stands for 2 and "02" for 3, and each variant has its own. Command 140 writes
// parameter 2 at byte 0.
constexpr Command kCommands[] = {
    {130,
     Read,
     20,
     5,
     {.request = 21},
     {{1, 4, {2, 3}}},
     {{"01", {2}, {.on = {FirstVariant}}}, {"02", {3}, {.on = {SecondVariant}}}}},
    {140, Write, 0, 0, {.length = 4}, {{0, 4, {2}}}},
};

DeviceTables Sound() {
    return {.parameters = kParameters, .commands = kCommands, .variantParameter = 10, .texts = kTexts};
}

}  // namespace

TEST(DeviceTables, CheckFindsEachKindOfFault) {
    ASSERT_THAT(FaultsOf(Sound()), IsEmpty());

    // Each case breaks one rule in a new copy of the sound tables. As exactly one fault is
    // expected, a case must not cause a second one by the way.
    struct {
        const char* fault;
        void (*spoil)(DeviceTables&);
    } cases[] = {
        {"parameter 1 is defined twice",
         [](DeviceTables& tables) {
             // This case and the next two replace the whole description and not just the
             // parameters, because the commands of the sound device name parameters that these
             // rows do not have.
             static constexpr Parameter rows[] = {{1, "a", VT_UI1, Setting}, {1, "b", VT_UI1, Setting}};
             tables = {.parameters = rows, .variantParameter = 1};
         }},
        {"parameter 2: parameter 99 does not exist",
         [](DeviceTables& tables) {
             static constexpr Parameter rows[] = {{2, "a", VT_R4, Setting, {.unit = 99}}};
             tables = {.parameters = rows, .variantParameter = 2};
         }},
        {"parameter 2: start value outside the limits",
         [](DeviceTables& tables) {
             // The start value 3 lies above the upper limit 2.
             static constexpr Parameter rows[] = {{2, "a", VT_R4, Setting, {.limits = {1, 2}, .start = 3}}};
             tables = {.parameters = rows, .variantParameter = 2};
         }},
        {"command 130 read: byte 3 is outside its data",
         [](DeviceTables& tables) {
             // Four bytes from byte 3 on would end at 7, but the command has only 4 bytes of data.
             static constexpr Command rows[] = {{130, Read, 20, 4, {}, {{3, 4, {2}}}}};
             tables.commands = rows;
         }},
        {"command 131 read: parameter 2 has two addresses",
         [](DeviceTables& tables) {
             // Both read commands carry parameter 2. A read and a write of the same parameter do
             // not clash, as the sound device shows with 130 and 140.
             static constexpr Command rows[] = {{130, Read, 20, 4, {}, {{0, 4, {2}}}},
                                                {131, Read, 0, 0, {.dataBytes = 4}, {{0, 4, {2}}}}};
             tables.commands = rows;
         }},
        {"command 140 write: parameter 3 has no address",
         [](DeviceTables& tables) {
             // The selection names parameter 3, but the command gives a place in its data to
             // parameter 2 only.
             static constexpr Command rows[] = {
                 {140, Write, 0, 0, {.length = 4}, {{0, 4, {2}}}, {{nullptr, {3}}}}};
             tables.commands = rows;
         }},
        {"relation of 1: parameter 99 does not exist",
         [](DeviceTables& tables) {
             static constexpr Relation rows[] = {{1, UnitChange, {2, 99}}};
             tables.relations = rows;
         }},
        {"rule: parameter 3 lacks a relation of 1",
         [](DeviceTables& tables) {
             // Parameter 3 does have a relation to 1, but as a UnitChange, which does not serve a
             // rule of availability. Parameter 2 has the Availability relation and is not
             // reported.
             static constexpr Relation relations[] = {{1, Availability, {2}}, {1, UnitChange, {3}}};
             static constexpr Rule rules[] = {{{{2, 2}}, {AnyVariant, {{1, {0}}}}}};
             tables.relations = relations;
             tables.available = rules;
         }},
        {"upload: command 130 read does not know the request 03",
         [](DeviceTables& tables) {
             // Command 130 exists, but its selections are "01" and "02".
             static constexpr Request rows[] = {{130, "03"}};
             tables.upload = rows;
         }},
        {"download: command 130 does not exist",
         [](DeviceTables& tables) {
             static constexpr Request rows[] = {{130}};
             tables.download = rows;
         }},
        {"variant X: text 7 does not exist",
         [](DeviceTables& tables) {
             static constexpr Variant rows[] = {{.text = "X", .wrongDeviceText = 7}};
             tables.variants = rows;
         }},
        {"variants: no parameter tells them apart",
         [](DeviceTables& tables) {
             // Both variants use the existing text 1, so the only fault left is that two variants
             // have no parameter to tell them apart.
             static constexpr Variant rows[] = {{.text = "X", .wrongDeviceText = 1},
                                                {.text = "Y", .wrongDeviceText = 1}};
             tables.variants = rows;
             tables.variantParameter = 0;
         }},
    };
    for (const auto& [fault, spoil] : cases) {
        DeviceTables tables = Sound();
        spoil(tables);
        // ElementsAre asks for this one fault and no other, so a check that reports too much fails
        // as well.
        EXPECT_THAT(FaultsOf(tables), ElementsAre(fault));
    }
}

TEST(DeviceTables, ALibraryWithFaultsIsNotRegistered) {
    static constexpr Parameter twice[] = {{1, "a", VT_UI1, Setting}, {1, "b", VT_UI1, Setting}};
    // Static, so that the lambda of the profile can use the tables without a capture.
    static const DeviceTables faulty{.parameters = twice};
    const DtmProfile profile{.device = []() -> const DeviceDescription& {
        static const DeviceDescription device(faulty);
        return device;
    }};
    std::string told;
    // Collects what registration reports. The function refers to the local string, so the former
    // output has to be restored before the string is gone.
    const DebugOutput before = SetDebugOutput([&](std::string_view text) { told += text; });
    EXPECT_EQ(RegisterTables(TRUE, profile, {}), E_FAIL);
    SetDebugOutput(before);
    // The fault is told word for word, once, and with nothing around it.
    EXPECT_EQ(told, "parameter 1 is defined twice");
}

TEST(DeviceTables, ALibrarysOwnRowsCount) {
    // Five rows give three parameters: the row with id 0 is left out, and 2 is listed twice, where
    // the library's own row wins over the shared one. A repeated id within one table is a fault,
    // but not across the two.
    static constexpr Parameter shared[] = {
        {1, "a", VT_UI1, Setting}, {0, "of other libraries", VT_UI1, Setting}, {2, "b", VT_UI1, Setting}};
    static constexpr Parameter own[] = {{2, "own b", VT_UI1, Setting}, {3, "c", VT_UI1, Setting}};
    static constexpr Relation sharedRelations[] = {
        {1, UnitChange, {2}}, {1, Availability, {2}}, {2, UnitChange, {0, 1}}};
    // Parameter 1 has rows here, so its relations are these, 3 and then 2 in the order written,
    // with nothing added from the shared rows. Parameter 2 has none here and keeps its shared
    // relation, less the target 0, which is no parameter.
    static constexpr Relation ownRelations[] = {{1, UnitChange, {3}}, {1, UnitChange, {2}}};
    const DeviceTables tables{.parameters = {shared, own}, .relations = {sharedRelations, ownRelations}};
    EXPECT_THAT(FaultsOf(tables), IsEmpty());

    const DeviceDescription device(tables);
    ASSERT_EQ(device.Parameters().size(), 3u);
    EXPECT_EQ(device.Find(2)->name, u"own b");
    EXPECT_EQ(device.Find(1)->relations, u"relation(9,3,9,2)");
    EXPECT_EQ(device.Find(2)->relations, u"relation(9,1)");
}

// An answer belongs to what it names, whichever variant would have asked for it.
TEST(DeviceTables, SelectionOfAnotherVariantCounts) {
    const DeviceTables tables = Sound();
    const DeviceDescription device(tables);
    const Command& command = *device.FindCommand(130, Read);
    // The first byte is 2 and so matches the selection "02", which carries parameter 3.
    // FirstVariant itself would have asked for "01" and parameter 2.
    const BYTE second[] = {2, 0, 0, 0, 0};
    EXPECT_THAT(CarriedBy(device, command, second, FirstVariant).parameters, ElementsAre(3));
    // With no data there is no selection to recognise, and the variant is not used to guess one.
    EXPECT_THAT(CarriedBy(device, command, {}, FirstVariant).parameters, IsEmpty());
}
