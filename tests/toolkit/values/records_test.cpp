/*
 * Checks records that turn into a variant array and back. A record names its fields once, in
 * SerializeMembers, and ToVariant and FromVariant both run through that list, so the order of the
 * calls there is the order of the elements. The tests pack and unpack one field of each kind, and
 * then read arrays that are too short, too long or of the wrong type.
 */
#include "toolkit/values/qoFDT_Records.h"

#include <gtest/gtest.h>

#include "tests/toolkit/show_value.h"

namespace {

// One field of each kind.
struct Everything : CqoVAPacker {
    SHORT m_short = 0;
    LONG m_long = 0;
    BYTE m_byte = 0;
    bool m_bool = false;
    CComBSTR m_text;
    CComVariant m_value;
    SParamUpdateInfo m_record;

    // The chain stops at the first field that fails, and the fields before it keep what they have
    // read. A nested record is passed by pointer and becomes an array of its own.
    bool SerializeMembers() override {
        return Serialize(m_short) && Serialize(m_long) && Serialize(m_byte) && Serialize(m_bool) &&
               Serialize(m_text) && Serialize(m_value) && Serialize(&m_record);
    }
};

TEST(Records, PackAndUnpack) {
    Everything record;
    record.m_short = -2;
    record.m_long = -3;
    record.m_byte = 4;
    record.m_bool = true;
    // The length is given, so the text holds three characters with a zero in the middle.
    record.m_text = CComBSTR(std::u16string_view(u"a\0b", 3));
    record.m_value = ArrayOf(VT_I4, 5);
    record.m_record = {120, 1000};

    CComVariant packed(u"old");
    ASSERT_TRUE(record.ToVariant(&packed));
    CComVariant text;
    // Packing keeps the whole text. The zero and the "b" behind it are cut from the shown text so
    // that it can be compared with a plain literal; the text is shortened only when unpacked, as
    // checked below.
    EXPECT_EQ("[I2 -2, I4 -3, UI1 4, BOOL -1, BSTR a, [I4 5], [UI4 120, UI4 1000]]",
              ShowValue(packed).replace(ShowValue(packed).find('\0'), 2, ""));

    Everything copy;
    ASSERT_TRUE(copy.FromVariant(packed));
    EXPECT_EQ(-2, copy.m_short);
    EXPECT_EQ(-3, copy.m_long);
    EXPECT_EQ(4, copy.m_byte);
    EXPECT_TRUE(copy.m_bool);
    EXPECT_EQ(1u, copy.m_text.Length()) << "cut at the first zero";
    EXPECT_EQ("[I4 5]", ShowValue(copy.m_value));
    EXPECT_EQ(1000u, copy.m_record.m_dwInterval);
}

// A null string is packed as null, not as an empty text, and on unpacking it replaces the old
// text.
TEST(Records, NullTextStaysNull) {
    SOnlineParamData record, copy;
    copy.m_bsInvokeId = u"old";
    CComVariant packed;
    ASSERT_TRUE(record.ToVariant(&packed));
    EXPECT_EQ("[BSTR null, BSTR null, BOOL 0]", ShowValue(packed));
    ASSERT_TRUE(copy.FromVariant(packed));
    EXPECT_EQ(nullptr, copy.m_bsInvokeId.m_str);
}

TEST(Records, RefuseWhatDoesNotFit) {
    const auto list = [](std::initializer_list<CComVariant> elements) {
        CComVariant array;
        array.parray = SafeArrayCreateVector(VT_VARIANT, 0, static_cast<ULONG>(elements.size()));
        array.vt = VT_ARRAY | VT_VARIANT;
        LONG index = 0;
        for (const VARIANT& element : elements) {
            SafeArrayPutElement(array.parray, &index, &element);
            ++index;
        }
        return array;
    };
    // Types must match exactly: the signed 120 is refused before anything is read. With one
    // element the id is already 120 when the interval fails, so a failed record can be half
    // filled. Surplus elements are ignored, while an array of plain UI4 is refused although its
    // numbers would fit.
    const struct {
        CComVariant packed;
        bool expected;
        DWORD id, interval;
    } cases[] = {
        {list({120, 1000u}), false, 1, 2},
        {list({120u}), false, 120, 2},
        {list({120u, 1000u, u"more"}), true, 120, 1000},
        {ArrayOf(VT_UI4, 120u, 1000u), false, 1, 2},
        {CComVariant(), false, 1, 2},
    };
    for (const auto& row : cases) {
        SParamUpdateInfo record(1, 2);
        EXPECT_EQ(row.expected, record.FromVariant(row.packed)) << ShowValue(row.packed);
        EXPECT_EQ(row.id, record.m_dwParamId);
        EXPECT_EQ(row.interval, record.m_dwInterval);
    }

    SProgressEvent progress;
    EXPECT_TRUE(progress.FromVariant(list({u"text", 5, CComVariant(SHORT{1}, VT_BOOL)})));
    EXPECT_TRUE(progress.m_bShow) << "any other value than 0 is true";
}

}  // namespace
