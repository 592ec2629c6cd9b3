// The tables of the Dn7 and the Dv7, seen as their engines see them.

#include <gmock/gmock.h>

#include <map>
#include <sstream>

#include "Tervin Dn7/tables/Dn7Tables.h"
#include "toolkit/device/DeviceRequests.h"
#include "toolkit/include/DeviceDictionary.h"
#include "toolkit/include/qoFDT_ValueLists.h"

using namespace tables;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;

namespace {

// One description serves both devices; where they differ, the calls below pass the variant.
const DeviceDescription& device = dn7::Description();

// A data set with these stored values; all others are what a new one holds.
DataSetView ViewOf(Variants variant, std::map<DWORD, LONG> values = {}) {
    // The map moves into the function, so the view stays usable after this call. The flag for
    // shown values is ignored, which makes stored and shown ones alike. An id that the description
    // does not have gives -1.
    return {variant, [values = std::move(values)](DWORD id, bool) -> LONG {
                const auto found = values.find(id);
                if (found != values.end()) return found->second;
                const DeviceDescription::Parameter* parameter = device.Find(id);
                return parameter ? static_cast<LONG>(parameter->row->details.start.number) : -1;
            }};
}

// "132/01 132/04": what goes over the line, command and request data.
std::string LineOf(const std::vector<Exchange>& exchanges) {
    std::ostringstream line;
    for (const Exchange& exchange : exchanges) {
        // The position is still 0 before the first exchange, so blanks come between entries and
        // not in front.
        if (line.tellp() > 0) line << ' ';
        // A BYTE would be printed as a character without the int. Exchanges without request data
        // end after the number, as "48" does.
        line << int{exchange.command->number};
        if (exchange.data) line << '/' << *exchange.data;
    }
    return line.str();
}

// The triggers are taken in the order of the transfer list, so the expected lines check the order
// of the commands as well as their data.
std::string UploadLine(const DataSetView& view) {
    std::vector<Exchange> all;
    for (const DWORD trigger : TransferList(device, Read))
        for (Exchange& exchange : UploadOf(device, trigger, view)) all.push_back(exchange);
    return LineOf(all);
}

// Unlike the upload, this follows the rows of the download table, whose order decides what the
// device gets first.
std::string DownloadLine(const DataSetView& view) {
    std::vector<Exchange> all;
    for (const Request& row : dn7::Tables().download)
        for (Exchange& exchange : ExchangesOf(device, row, Write, view, false)) all.push_back(exchange);
    return LineOf(all);
}

// The id has to exist, since Find gives null for others.
std::string Utf8AddressOf(DWORD id) {
    return ToUtf8(device.Find(id)->address);
}

// Reads with the Dn7 unless a test says otherwise.
CarriedParameters Carried(BYTE command, std::initializer_list<BYTE> data, Variants variant = FirstVariant) {
    return CarriedBy(device, *device.FindCommand(command, Read), std::vector<BYTE>(data), variant);
}

}  // namespace

TEST(Dn7Tables, HaveNoFaults) {
    EXPECT_THAT(FaultsOf(dn7::Tables()), IsEmpty());
}

// A value of the device that no command carries could never be read or written.
TEST(Dn7Tables, HaveAWayToTheDeviceForEachOfItsValues) {
    std::vector<std::u16string> lost;
    for (const DeviceDescription::Parameter& parameter : device.Parameters()) {
        // One variant is enough, because some commands exist for one of the two devices only.
        const auto isCarried = [&](tables::Service service) {
            return device.AddressOf(parameter.id, service, FirstVariant).command ||
                   device.AddressOf(parameter.id, service, SecondVariant).command;
        };
        // Internal and locked parameters are left out even if they are marked as transferred.
        const bool isOfDevice =
            parameter.row->use & Transferred && !(parameter.row->use & (Internal | Locked));
        // Reading or writing alone will do, so a value that can only be written is not lost. The
        // names are collected, and one run shows all that are missing.
        if (isOfDevice && !isCarried(Read) && !isCarried(Write)) lost.push_back(parameter.name);
    }
    EXPECT_THAT(lost, IsEmpty());
}

TEST(Dn7Tables, CountedRowsNumberTheirParameters) {
    // One row gives 32 parameters with consecutive ids: the last is 348 + 31 = 379, and 380
    // belongs to nobody. Where the name has an ending, the number goes in front of it, as in
    // varPerc64Pres.
    EXPECT_EQ(device.Find(348)->name, u"varPerc1");
    EXPECT_EQ(device.Find(379)->name, u"varPerc32");
    EXPECT_EQ(device.Find(10369)->name, u"varPerc64Pres");
    EXPECT_EQ(device.Find(10004)->name, u"command_3");
    EXPECT_EQ(device.Find(380), nullptr);
}

TEST(Dn7Tables, AddressTexts) {
    // The texts are compared character by character, so the order of the attributes counts too.
    const std::string head =
        "<AddressInformation><Protocol id=\"036D1498-387B-11D4-86E1-00E0987270B9\"><HARTAddress ";
    const std::string tail = "</HARTAddress></Protocol></AddressInformation>";
    // The value is read and written with different commands. It has byte offset 1 in both, as byte
    // 0 is the selector that the write names as its transaction.
    EXPECT_EQ(Utf8AddressOf(200),
              head +
                  "service=\"read\" command=\"129\"><PduPosition byteOffset=\"1\" byteLength=\"1\"/>"
                  "</HARTAddress><HARTAddress service=\"write\" command=\"128\" transaction=\"1\" "
                  "commandLength=\"2\"><PduPosition byteOffset=\"1\" byteLength=\"1\"/>" +
                  tail);
    // A value that is given in bits alone has no byteLength. Here 5 bits from offset 3 reach the
    // end of the byte.
    EXPECT_EQ(Utf8AddressOf(820),
              head +
                  "service=\"read\" command=\"0\"><PduPosition byteOffset=\"7\" bitOffset=\"3\" "
                  "bitLength=\"5\"/>" +
                  tail);
    // The other form names the byte as well as the bits within it: 2 bits from offset 6.
    EXPECT_EQ(Utf8AddressOf(10299),
              head +
                  "service=\"read\" command=\"48\"><PduPosition byteOffset=\"2\" byteLength=\"1\" "
                  "bitOffset=\"6\" bitLength=\"2\"/>" +
                  tail);
    // No address gives an empty text, not an empty element.
    EXPECT_EQ(Utf8AddressOf(870), "");
}

TEST(Dn7Tables, RelationTexts) {
    // The text is a list of pairs, a kind and an id: 252 is related to 253 and to 254, both with
    // kind 9. Without relations there is no text at all, as for 284.
    EXPECT_EQ(device.Find(252)->relations, u"relation(9,253,9,254)");
    EXPECT_EQ(device.Find(10129)->relations, u"relation(9,10143,9,10144,9,10145,9,10189,9,10190,9,10264)");
    EXPECT_EQ(device.Find(284)->relations, u"");
    // After the count 345 the points follow in pairs that lie 64 ids apart: 348 with 412, then 349
    // with 413.
    EXPECT_THAT(ToUtf8(device.Find(862)->relations),
                testing::StartsWith("relation(3,345,3,348,3,412,3,349,3,413,"));
}

TEST(Dn7Tables, Dv7ReplacesAddressesAndRelations) {
    const DeviceDescription::ReplacedTexts& replaced = device.ReplacedBy(SecondVariant);
    std::vector<DWORD> ids;
    for (const DeviceDescription::Text& text : replaced.addresses) ids.push_back(text.id);
    // Only what differs from the Dn7 is listed, in ascending order of the ids; the checks by index
    // below rely on that.
    EXPECT_THAT(ids, ElementsAre(219, 221, 331, 10227, 10266, 10267));
    EXPECT_THAT(ToUtf8(replaced.addresses[4].text),
                testing::HasSubstr("command=\"176\" commandLength=\"14\" transaction=\"10\""));
    ASSERT_EQ(replaced.relations.size(), 1u);
    EXPECT_EQ(replaced.relations[0].id, 331u);

    // The same parameter sits 40 bits, or 5 bytes, further into the answer of a Dv7.
    EXPECT_EQ(device.AddressOf(221, Read, SecondVariant).BitOffset(), 40u);
    EXPECT_EQ(device.AddressOf(221, Read, FirstVariant).BitOffset(), 0u);
    // The first variant is the one that the others are measured against, so it replaces nothing.
    EXPECT_THAT(device.ReplacedBy(FirstVariant).addresses, IsEmpty());
}

TEST(Dn7Transfers, Upload) {
    // The 32 points of the table are read one by one with 137, numbered from 0001 to 0020 in
    // hexadecimal, whatever the count in 345 says.
    EXPECT_EQ(UploadLine(ViewOf(FirstVariant)),
              "163 0 3 7 12 13 15 16 20 70/00 129/01 132/01 132/04 135/00 151/01 151/04 "
              "137/0001 137/0002 137/0003 137/0004 137/0005 137/0006 137/0007 137/0008 137/0009 137/000A "
              "137/000B 137/000C 137/000D 137/000E 137/000F 137/0010 137/0011 137/0012 137/0013 137/0014 "
              "137/0015 137/0016 137/0017 137/0018 137/0019 137/001A 137/001B 137/001C 137/001D 137/001E "
              "137/001F 137/0020 144 146/0000 146/0001 146/0002 146/0003 146/0004 154/01 154/04 156 161 168 "
              "170 171/02 171/03 171/04 173/00 173/01 "
              "174 175/01 181 191/01");
    // A Dv7 has a single selector, 0A, where a Dn7 has 01 and 04. Both triggers remain, so 132,
    // 151 and 154 go out twice with the same data. The table of points with 135 and 137 is left
    // out.
    EXPECT_EQ(UploadLine(ViewOf(SecondVariant)),
              "163 0 3 7 12 13 15 16 20 70/00 132/0A 132/0A 151/0A 151/0A 144 146/0000 146/0001 146/0002 "
              "146/0003 146/0004 154/0A 154/0A 156 161 168 170 171/02 171/03 171/04 173/00 173/01 174 175/0A "
              "181 191/0A");
}

// Units come before what is measured in them, and points before their use.
TEST(Dn7Transfers, Download) {
    const std::string settings =
        "131/01 131/04 162 17 18 19 22 59 128/01 143 145/0027 153/01 153/04 155 160 169 180 176/01 195/01 6 ";
    // Unlike the upload, the download follows the count in 345: 2 points give two requests with
    // 138, and 5 give five. 136 comes before them and 167 after them.
    const std::pair<LONG, std::string> cases[] = {
        {2, "136 138/0001 138/0002 167/00"},
        {5, "136 138/0001 138/0002 138/0003 138/0004 138/0005 167/00"},
    };
    for (const auto& [points, characteristic] : cases)
        EXPECT_EQ(DownloadLine(ViewOf(FirstVariant, {{345, points}})), settings + characteristic);
    // Here 131 and 153 go out once each, not twice as their counterparts do in the upload, and the
    // points are gone together with 136.
    EXPECT_EQ(DownloadLine(ViewOf(SecondVariant)),
              "131/0A 162 17 18 19 22 59 143 145/0027 153/0A 155 160 169 180 176/0A 6 167/00");
}

TEST(Dn7Transfers, OtherTriggersGiveOnePlainExchange) {
    // 48 is not part of the upload above, yet its trigger can be read by itself. One without a
    // command, such as 870, gives an empty list.
    EXPECT_EQ(LineOf(UploadOf(device, 10020, ViewOf(FirstVariant))), "48");
    EXPECT_EQ(LineOf(UploadOf(device, 870, ViewOf(FirstVariant))), "");
}

// The first byte of the data decides whose values an answer holds: the same command 151 fills 286
// and others for 01, but 331 and others for 04. An unknown selector such as 07 leaves only 10119,
// which is the request data itself.
TEST(Dn7Commands, AnswersReachWhatTheyWereAskedFor) {
    struct {
        BYTE command;
        // Points count from 1: 0005 means 348 + 4 = 352 and 412 + 4 = 416, and 0020 is the last,
        // 379 and 443. 0000 and 0021 lie outside and carry nothing. Neither does data that is too
        // short, as a single byte for 146.
        std::vector<BYTE> data;
        std::vector<DWORD> parameters;
        // The id that pages subscribe to for this answer, or 0 if there is none.
        DWORD refresh;
    } cases[] = {
        {151, {0x01}, {286, 294, 296, 298, 297, 10119}, 10152},
        {151, {0x04}, {331, 337, 338, 340, 339, 10119}, 10155},
        {151, {0x0A}, {331, 294, 296, 298, 340, 297, 10119}, 10155},
        {151, {0x07}, {10119}, 0},
        {171, {0x03}, {211, 230, 231, 233, 232, 234}, 0},
        {171, {0x01}, {}, 0},
        {146, {0x00, 0x03}, {877}, 0},
        {146, {0x00}, {}, 0},
        {137, {0x00, 0x05}, {352, 416}, 0},
        {137, {0x00, 0x20}, {379, 443}, 0},
        {137, {0x00, 0x21}, {}, 0},
        {137, {0x00, 0x00}, {}, 0},
        {9, {0x00, 0x00}, {284, 291, 10264, 10124, 10265, 10125, 10075}, 10248},
        {9, {0x00, 0x02}, {10239, 10121, 10240, 10122, 10241, 10123, 10075}, 10249},
        {150, {}, {10212, 10213}, 10302},
        {7, {}, {757, 841, 10006}, 0},
    };
    for (const auto& [command, data, parameters, refresh] : cases) {
        const CarriedParameters carried =
            CarriedBy(device, *device.FindCommand(command, Read), data, FirstVariant);
        // The order is compared too, not just the set of ids.
        EXPECT_THAT(carried.parameters, ElementsAreArray(parameters)) << int{command};
        EXPECT_EQ(carried.refresh, refresh) << int{command};
    }
    // Only a Dv7 has its temperature in the first slot.
    EXPECT_THAT(Carried(9, {0, 0}, SecondVariant).parameters, testing::Contains(329));
}

TEST(Dn7Commands, WritesCarryWhatTheirRequestNames) {
    // The selector works for writes as it does for reads. The two rows of 162 show what the
    // variant changes: with a Dv7 10227 moves to the end and 10231 is not carried.
    struct {
        BYTE command;
        std::vector<BYTE> data;
        Variants variant;
        std::vector<DWORD> parameters;
    } cases[] = {
        {131, {0x01}, FirstVariant, {286, 10179}},
        {131, {0x0A}, SecondVariant, {331, 10179}},
        {138, {0x00, 0x02}, FirstVariant, {349, 413}},
        {162, {}, FirstVariant, {221, 10227, 10228, 10229, 10230, 10231}},
        {162, {}, SecondVariant, {221, 10228, 10229, 10230, 10227}},
        {176, {0x0A}, SecondVariant, {331, 10267, 10266, 10285}},
        // The DTM's own 10301 has a place in the command, but is request data.
        {145, {0x00, 0x27}, FirstVariant, {10033, 10281, 10282}},
    };
    for (const auto& [command, data, variant, parameters] : cases) {
        EXPECT_THAT(CarriedBy(device, *device.FindCommand(command, Write), data, variant).parameters,
                    ElementsAreArray(parameters))
            << int{command};
    }
}

TEST(Dn7Commands, RequestForASingleValue) {
    EXPECT_EQ(RequestFor(device, 286, Write, FirstVariant), "01");
    EXPECT_EQ(RequestFor(device, 331, Write, FirstVariant), "04");
    EXPECT_EQ(RequestFor(device, 331, Write, SecondVariant), "0A");
    // The number of a point follows from its id: 363 - 348 + 1 = 16, which is 0010, and 427 - 412
    // + 1 gives the same.
    EXPECT_EQ(RequestFor(device, 363, Write, FirstVariant), "0010");
    EXPECT_EQ(RequestFor(device, 427, Read, FirstVariant), "0010");
    EXPECT_EQ(RequestFor(device, 878, Read, FirstVariant), "0004");
    // A command without request data gives no value, which is different from an empty text.
    EXPECT_EQ(RequestFor(device, 841, Read, FirstVariant), std::nullopt);
}

TEST(Dn7Commands, ResponseTexts) {
    // The same code 9 has another text for each of these commands, so a code means nothing without
    // its command. 0 says that there is no text.
    EXPECT_EQ(ResponseTextOf(dn7::Tables(), 48, 9), 123u);
    EXPECT_EQ(ResponseTextOf(dn7::Tables(), 131, 9), 114u);
    EXPECT_EQ(ResponseTextOf(dn7::Tables(), 6, 2), 930u);
    EXPECT_EQ(ResponseTextOf(dn7::Tables(), 6, 1), 0u);
}

TEST(Dn7Refresh, ReadsWhatPagesSubscribedTo) {
    // What is read and whether it is reported are independent: 10157 reads something but is not
    // reported, while 284 is reported without a request. An unknown variant is read like a Dv7.
    // 10063 shrinks to one request for a Dv7, and 10075 is split into two, with four and three
    // slots.
    struct {
        DWORD id;
        Variants variant;
        std::string line;
        bool reported;
    } cases[] = {
        {10155, FirstVariant, "151/04", true},   {10155, SecondVariant, "151/0A", true},
        {10155, UnknownVariant, "151/0A", true}, {10446, SecondVariant, "177/01", true},
        {10277, FirstVariant, "175/01", true},   {10278, FirstVariant, "175/0A", true},
        {10302, FirstVariant, "150/03", true},   {10157, FirstVariant, "151/06", false},
        {10196, FirstVariant, "132/01", false},  {10063, FirstVariant, "132/01 132/04", true},
        {10063, SecondVariant, "132/0A", true},  {10075, FirstVariant, "9/00010506 9/020304", true},
        {284, FirstVariant, "", true},
    };
    for (const auto& [id, variant, line, reported] : cases) {
        EXPECT_EQ(LineOf(RefreshOf(device, id, ViewOf(variant))), line) << id;
        EXPECT_EQ(IsReported(device, id), reported) << id;
    }
}

TEST(Dn7Rules, Availability) {
    // The view answers differently for stored and shown values, so a rule that asks for the wrong
    // side gives a wrong result below.
    const DataSetView view{FirstVariant, [](DWORD id, bool shown) -> LONG {
                               if (id == 345) return shown ? 5 : 2;
                               if (id == 211) return shown ? 0 : 1;
                               if (id == 10208) return shown ? 2 : 0;
                               return -1;
                           }};
    struct {
        DWORD id;
        // Three outcomes are possible, as no value means that there is no rule for the parameter.
        // With 2 points stored and 5 shown, 352, the fifth, is available in the shown values only,
        // and 353, the sixth, in neither.
        std::optional<bool> stored, shown;
    } cases[] = {
        {349, true, true},  {352, false, true},   {353, false, false}, {416, false, true},
        {213, true, false}, {10159, false, true}, {277, true, false},  {214, std::nullopt, std::nullopt},
    };
    for (const auto& [id, stored, shown] : cases) {
        EXPECT_EQ(IsAvailable(dn7::Tables(), id, view, false), stored) << id;
        EXPECT_EQ(IsAvailable(dn7::Tables(), id, view, true), shown) << id;
    }
}

TEST(Dn7Rules, CharacteristicIsEditableUnlessInForce) {
    // The function in force is 4. It closes the count 345 as well as the last point 443, while 0
    // and 240 leave both open.
    for (const auto& [transferFunction, editable] :
         std::map<LONG, bool>{{0, true}, {240, true}, {4, false}}) {
        const DataSetView view = ViewOf(FirstVariant, {{862, transferFunction}});
        EXPECT_EQ(IsEditable(dn7::Tables(), 345, view, false), editable);
        EXPECT_EQ(IsEditable(dn7::Tables(), 443, view, false), editable);
    }
    // No rule gives no value, so a caller can tell it from a refusal.
    EXPECT_EQ(IsEditable(dn7::Tables(), 286, ViewOf(FirstVariant), false), std::nullopt);
}

TEST(Dn7Rules, OfferedPages) {
    // Page numbers as a Dn7 and a Dv7 offer them, offline and online.
    const auto offered = [](const DataSetView& view, bool online) {
        std::vector<DWORD> pages;
        // The last page, 58, is included. A page above it would need a higher limit here to be
        // seen by this test.
        for (DWORD page = 0; page <= 58; ++page) {
            if (IsMenuAvailableForDeviceType(dn7::Tables(), page, view, online)) pages.push_back(page);
        }
        return pages;
    };
    EXPECT_THAT(offered(ViewOf(FirstVariant, {{211, 0}}), false),
                ElementsAre(0, 1, 2, 3, 4, 6, 8, 9, 10, 12, 13, 18, 19, 21, 23, 24, 28, 29, 58));
    // Going online adds pages such as 25 to 27 and takes none away from the list above.
    EXPECT_THAT(offered(ViewOf(FirstVariant, {{263, 1}}), true),
                ElementsAre(0, 1, 2, 3, 4, 6, 8, 9, 10, 12, 13, 18, 19, 21, 23, 24, 25, 26, 27, 28, 29, 31,
                            32, 34, 35, 36, 37, 38, 39, 40, 41, 42, 45, 46, 47, 48, 49, 54, 56, 57, 58));
    // A Dv7 has 7 and 14 where a Dn7 has 6, 12, 13 and 18.
    EXPECT_THAT(offered(ViewOf(SecondVariant, {{263, 1}}), true),
                ElementsAre(0, 1, 2, 3, 4, 7, 8, 9, 10, 14, 19, 21, 23, 24, 25, 26, 27, 28, 29, 32, 35, 36,
                            37, 38, 43, 44, 45, 46, 47, 48, 50, 54, 56, 57, 58));
    // Without a data set
    EXPECT_TRUE(IsMenuAvailableForDeviceType(dn7::Tables(), 25, {}, false));
    EXPECT_FALSE(IsMenuAvailableForDeviceType(dn7::Tables(), 6, {}, false));
}

TEST(Dn7Rules, MenuPaths) {
    EXPECT_EQ(GetMenuPathText(dn7::Tables(), 4), "Upload");
    // Levels are separated by backslashes; the slash is part of a name.
    EXPECT_EQ(GetMenuPathText(dn7::Tables(), 8), "Device Parameter\\Info / Device\\Device");
    // A number without a path is shown as it is. That holds for 16, which none of the lists above
    // offers, and for 64 beyond them.
    EXPECT_EQ(GetMenuPathText(dn7::Tables(), 16), "DialogID 16");
    EXPECT_EQ(GetMenuPathText(dn7::Tables(), 64), "DialogID 64");
}

// What a configuration must not lose: a data set stores its units and current limits.
TEST(Dn7Tables, SettingsThatADownloadWritesAreStored) {
    // Transient would keep them out of the stored data, and a later download would have nothing of
    // the user's to send.
    for (const DWORD id : {286, 331, 10281, 10282}) {
        EXPECT_FALSE(device.Find(id)->row->use & Transient) << id;
    }
}

TEST(Dn7Dictionary, RecordsOfAllKinds) {
    // One action stands in for all six, so the check on 10008 below is about whether an action is
    // entered.
    static const ParamAction action = [](IqoFdtParameterHandler4*, DWORD) { return S_OK; };
    const ParamDictionary dictionary =
        BuildParameterDictionary(device, {action, action, action, action, action, action});
    const CParamCollection& parameters = dictionary.Parameters();
    LONG count = 0;
    parameters.Count(&count);
    // This number changes with each parameter that is added or removed, including those that come
    // from counted rows.
    EXPECT_EQ(count, 798);
    EXPECT_TRUE(dictionary.Reports().empty());

    // No definition is faulty; only the six that the device locks are locked.
    std::vector<DWORD> locked;
    for (LONG i = 0; i < count; ++i) {
        const ParInfo& info = *parameters.At(i);
        EXPECT_FALSE(info.m_dwStatus & PS_INVALID) << info.m_dwId;
        if (info.m_dwStatus & PS_LOCKED) locked.push_back(info.m_dwId);
    }
    EXPECT_THAT(locked, ElementsAre(10268, 10269, 10270, 10271, 10272, 10273));

    const ParInfo& tag = *parameters.Find(1);
    // The starting value and the default are separate: a new data set holds a name, while the
    // default is empty. The address of a parameter that has none is an empty variant, not an empty
    // text.
    EXPECT_EQ(CComVariant(tag.m_vValue), CComVariant(u"TERVIN Dn7"));
    EXPECT_EQ(CComVariant(tag.m_vDefaultValue), CComVariant(u""));
    EXPECT_EQ(tag.m_dwAux1, 2u);
    EXPECT_EQ(tag.m_vAddress->vt, VT_EMPTY);

    const ParInfo& unit = *parameters.Find(286);
    // The type counts in this comparison, so a LONG 7 would not do.
    EXPECT_EQ(CComVariant(unit.m_vValue), CComVariant(BYTE{7}));
    BSTR label = nullptr;
    LONG value = 0;
    // The index is the place in the list and not the value: entry 1 has the value 7. The label is
    // handed over to the caller, who has to free it.
    ASSERT_EQ(GetEnumEntryByIndex(unit.m_vEnumRange, 1, &value, &label), S_OK);
    EXPECT_EQ(value, 7);
    EXPECT_EQ(ViewOf(label), u"bar");
    SysFreeString(label);

    // The field holds either the id of the parameter with the unit, as a number, or a fixed text.
    // So 284 follows whatever 286 says, and 268 stays in mA.
    EXPECT_EQ(CComVariant(parameters.Find(284)->m_vUnit), CComVariant(DWORD{286}));
    EXPECT_EQ(CComVariant(parameters.Find(268)->m_vUnit), CComVariant(u"mA"));
    EXPECT_EQ(CComVariant(parameters.Find(268)->m_vMaxValue), CComVariant(21.0f));
    // Actions are numbered from 1 and their places from 0, hence the - 1. A parameter without an
    // action for an event has a null there.
    EXPECT_EQ(parameters.Find(10008)->m_actions[ACTION_AFTER_READ - 1], action);
    EXPECT_EQ(parameters.Find(10008)->m_actions[ACTION_AFTER_WRITE - 1], nullptr);
}
