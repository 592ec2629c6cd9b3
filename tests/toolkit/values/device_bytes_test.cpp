#include "toolkit/values/qoFDT_DeviceBytes.h"

#include <gtest/gtest.h>

#include "tests/toolkit/show_value.h"
#include "toolkit/values/qoFDT_HartEncoding.h"

namespace {

constexpr DWORD little = ENCODE_LITTLE_ENDIAN;
constexpr DWORD swapped = ENCODE_SWAP_HALVES;

std::string Encode(const CComVariant& value, DWORD flags = 0) {
    CComBSTR hex;
    const HRESULT hr = VariantToHexString(value, &hex, flags);
    return hr == S_OK ? ToUtf8(hex.View()) : FormatText("%08X", hr);
}

std::string Decode(const OLECHAR* hex, VARTYPE type, DWORD flags = 0) {
    CComVariant value(u"untouched");
    const HRESULT hr = ParseValueText(hex, type, &value, flags);
    if (SUCCEEDED(hr)) return ShowValue(value);
    EXPECT_EQ("BSTR untouched", ShowValue(value));
    return FormatText("%08X", hr);
}

TEST(DeviceBytes, OfNumbersInEveryOrder) {
    const struct {
        CComVariant value;
        DWORD flags;
        const char16_t* hex;
    } cases[] = {
        {SHORT{0x1234}, 0, u"1234"},
        {SHORT{0x1234}, little, u"3412"},
        {SHORT{0x1234}, swapped, u"1234"},
        {0x01020304, 0, u"01020304"},
        {0x01020304, little, u"04030201"},
        {0x01020304, swapped, u"03040102"},
        {0x01020304, little | swapped, u"02010403"},
        {1.0f, 0, u"3F800000"},
        {1.0f, swapped, u"00003F80"},
        {1.0, 0, u"3FF0000000000000"},
        {LONGLONG{-2}, little, u"FEFFFFFFFFFFFFFF"},
        {CHAR{-128}, 0, u"80"},
        {true, 0, u"01"},
        {ArrayOf(VT_UI1, BYTE{1}, BYTE{0xAB}), little, u"01AB"},
        {u"°C", 0, u"B043"},
    };
    for (const auto& row : cases) {
        EXPECT_EQ(ToUtf8(row.hex), Encode(row.value, row.flags)) << ShowValue(row.value);
        EXPECT_EQ(ShowValue(row.value), Decode(row.hex, row.value.vt, row.flags));
    }
    EXPECT_EQ("00000001", Encode(CComVariant()));  // S_FALSE
    EXPECT_EQ("00", Encode(CComVariant(SHORT{1}, VT_BOOL)));
}

TEST(DeviceBytes, ReadAsValues) {
    const struct {
        const char16_t* hex;
        int type;
        const char* expected;
        DWORD flags = 0;
    } cases[] = {
        {u"00FF", VT_UI4, "UI4 255"},
        {u"FFFFFFFF", VT_UI4, "UI4 4294967295"},
        {u"0102030405", VT_UI4, "80070057"},
        {u"010203", VT_UI4, "80070057", little},
        {u"0100000009", VT_I4, "I4 16777216"},
        {u"010203", VT_I4, "80070057"},
        {u"7f", VT_BOOL, "BOOL -1"},
        {u"00000000", VT_DATE, "DATE 1/1/1984"},
        {u"0036EE80", VT_DATE, "DATE 1/1/1984 1:00:00 AM"},
        {u"0036EE800002", VT_DATE, "DATE 1/3/1984 1:00:00 AM"},
        {u"EA5FFB370C0CC6", VT_DATE, "DATE 12/12/1970 11:59:59 PM"},  // flags in the spare bits
        {u"0000000000001E", VT_DATE, "DATE 12:00:00 AM"},             // no such day
        {u"0000000001", VT_DATE, "80070057"},
        {u"41420D0700", VT_BSTR, "BSTR AB\r  "},
        {u"", VT_BSTR, "80070057"},
        {u"123", VT_I2, "80070057"},
        {u"0102", VT_CY, "8000FFFF"},
    };
    for (const auto& row : cases) {
        EXPECT_EQ(row.expected, Decode(row.hex, static_cast<VARTYPE>(row.type), row.flags))
            << ToUtf8(row.hex) << " as " << row.type;
    }
}

TEST(DeviceBytes, TimeOfDayOfADate) {
    CComVariant date(u"2024-02-29 01:02:03");
    ASSERT_EQ(S_OK, date.ChangeType(VT_DATE));
    EXPECT_EQ("0038CEF8", Encode(date));  // 3723000 ms
    EXPECT_EQ("F8CE3800", Encode(date, little));
}

TEST(HexText, IntoBuffers) {
    BYTE buffer[4] = {9, 9, 9, 9};
    EXPECT_EQ(2, HexStringToBytes(u"01aB", buffer, 4));
    EXPECT_EQ(0xAB, buffer[1]);
    EXPECT_EQ(0, HexStringToBytes(u"", buffer, 4));
    EXPECT_EQ(-1, HexStringToBytes(u"0102030405", buffer, 4));
    EXPECT_EQ(-1, HexStringToBytes(u"FF0x", buffer, 4));
    EXPECT_EQ(1, buffer[0]) << "a bad text changes nothing";

    DWORD length = 2;
    EXPECT_EQ(E_OUTOFMEMORY, ParseHexBytes(buffer, &length, u"010203"));
    EXPECT_EQ(3u, length);
    EXPECT_EQ(S_OK, ParseHexBytes(buffer, &length, u"0506"));
    EXPECT_EQ(2u, length);
    BYTE large[300];
    length = sizeof large;
    EXPECT_EQ(S_OK, ParseHexBytes(large, &length, std::u16string(512, u'0').c_str()));
    EXPECT_EQ(E_INVALIDARG, ParseHexBytes(large, &length, std::u16string(514, u'0').c_str()));
}

TEST(HexText, OfByteArrays) {
    CComBSTR hex;
    const CComVariant number(5);
    CComVariant null;
    null.vt = VT_ARRAY | VT_UI1;
    EXPECT_EQ(E_INVALIDARG, ByteArrayToHexString(&number, &hex, false));
    EXPECT_EQ(S_OK, ByteArrayToHexString(&number, &hex, true));
    EXPECT_EQ(hex, u"");
    EXPECT_EQ(E_UNEXPECTED, ByteArrayToHexString(&null, &hex, true));

    CComVariant value(5);
    EXPECT_EQ(E_INVALIDARG, HexStringToByteArray(&value, u"1", true));
    EXPECT_EQ("I4 5", ShowValue(value));
    EXPECT_EQ(S_OK, HexStringToByteArray(&value, u"", true));
    EXPECT_EQ("[] of UI1", ShowValue(value));
    EXPECT_EQ(S_OK, HexStringToByteArray(&value, u"", false));
    EXPECT_EQ("EMPTY", ShowValue(value));
}

TEST(CopyBits, AnyRun) {
    const BYTE source[] = {0xA5, 0x0F};
    BYTE one[1] = {};
    EXPECT_EQ(S_OK, CopyBits(one, 1, 0, 8, source, 2, 4));
    EXPECT_EQ(0xFA, one[0]);

    BYTE target[2] = {0xFF, 0xFF};  // source bits 6 to 8 are 0, 1, 1
    EXPECT_EQ(S_OK, CopyBits(target, 2, 7, 3, source, 2, 6));
    EXPECT_EQ(0x7F, target[0]);
    EXPECT_EQ(0xFF, target[1]);
    EXPECT_EQ(S_OK, CopyBits(target, 2, 8, 8, source, 2, 0));
    EXPECT_EQ(0xA5, target[1]);
}

TEST(CopyBits, StaysInsideBothBuffers) {
    const BYTE source[] = {0xFF, 0xFF};
    BYTE target[3] = {};
    EXPECT_EQ(S_OK, CopyBits(target, 3, 0, 16, source, 2, 12));
    EXPECT_EQ(0x0F, target[0]);
    EXPECT_EQ(0, target[1]);
    EXPECT_EQ(S_OK, CopyBits(target, 3, 8, 8, source, 2, 0xFFFFFFFF));
    EXPECT_EQ(0, target[1]);
    EXPECT_EQ(E_INVALIDARG, CopyBits(target, 3, 20, 8, source, 2, 0));
    EXPECT_EQ(0, target[2]);
}

// --- HART ----------------------------------------------------------------------------------------------

std::string Hex(std::span<const BYTE> bytes) {
    return ToUtf8(HexOf(bytes));
}

TEST(HartEncoding, ValuesInCommandData) {
    const struct {
        CComVariant value;
        hart::BitField field;
        const char* expected;
    } cases[] = {
        {1.0f, {0, 32}, "3F800000EEEE"},      {USHORT{0x1234}, {8, 16}, "EE1234EEEEEE"},
        {300, {0, 8}, "2CEEEEEEEEEE"},         // a number keeps its end
        {u"ABCDEF", {0, 32}, "41424344EEEE"},  // a text its beginning
        {BYTE{7}, {0, 32}, "07EEEEEEEEEE"},    // a short value leaves the rest
        {BYTE{1}, {44, 2}, "EEEEEEEEEEDE"},   {u"", {0, 32}, "EEEEEEEEEEEE"},
    };
    for (const auto& row : cases) {
        std::vector<BYTE> data(6, 0xEE);
        EXPECT_EQ(S_OK, hart::CopyValueIntoArray(row.value, row.field, data));
        EXPECT_EQ(row.expected, Hex(data)) << ShowValue(row.value);
    }
    std::vector<BYTE> data(6, 0xEE);
    EXPECT_EQ(E_INVALIDARG, hart::CopyValueIntoArray(CComVariant(1), {24, 32}, data));
    EXPECT_EQ(E_INVALIDARG, hart::CopyValueIntoArray(CComVariant(1), {0xFFFFFFF8, 32}, data));
    EXPECT_EQ("EEEEEEEEEEEE", Hex(data));
}

TEST(HartEncoding, ValuesOutOfCommandData) {
    const BYTE data[] = {0x01, 0x22, 0x03, 0x04};
    CComVariant value;
    EXPECT_EQ(S_OK, hart::ValueFromArray({13, 1}, data, VT_BOOL, &value));
    EXPECT_EQ("BOOL -1", ShowValue(value));
    EXPECT_EQ(S_OK, hart::ValueFromArray({8, 24}, data, VT_UI4, &value));
    EXPECT_EQ("UI4 2228996", ShowValue(value));
    EXPECT_EQ(E_INVALIDARG, hart::ValueFromArray({8, 32}, data, VT_UI4, &value));
    EXPECT_EQ(E_FAIL, hart::ValueFromArray({8, 0}, data, VT_UI4, &value));
    EXPECT_EQ("UI4 2228996", ShowValue(value));
}

TEST(HartEncoding, PackedAscii) {
    const struct {
        const char16_t* text;
        DWORD bytes;
        const char* readBack;
    } cases[] = {
        {u"ab", 6, "BSTR AB      "},         // filled up to the whole field
        {u"", 6, "BSTR         "},           // somebody has deleted the text
        {u"TANK 12/3", 6, "BSTR TANK 12/"},  // cut
        {u"Ä\n~@_", 6, "BSTR ???@_   "},     // what packed ASCII lacks
    };
    for (const auto& row : cases) {
        std::vector<BYTE> data(row.bytes);
        const hart::BitField field{0, 8 * row.bytes};
        CComVariant text;
        EXPECT_EQ(S_OK, hart::CopyPackedAsciiValueIntoArray(CComVariant(row.text), field, data));
        EXPECT_EQ(S_OK, hart::PackedAsciiFromArray(field, data, &text));
        EXPECT_EQ(row.readBack, ShowValue(text));
    }
    std::vector<BYTE> data(6);
    hart::CopyPackedAsciiValueIntoArray(CComVariant(u"AB"), {0, 48}, data);
    EXPECT_EQ("042820820820", Hex(data));
    EXPECT_EQ(E_INVALIDARG, hart::CopyPackedAsciiValueIntoArray(CComVariant(5), {0, 48}, data));
}

}  // namespace
