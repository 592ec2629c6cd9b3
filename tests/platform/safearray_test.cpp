/*
 * Runs the SAFEARRAY calls of the platform layer against known bounds and compares the results.
 * Tests on ArrayTest begin with a fresh vector of three empty strings, reach it through Put and
 * Get, and must leave it unlocked, since the fixture's destructor expects the destroy to succeed.
 * The plain tests build arrays of other shapes and destroy them themselves.
 */
#include <gtest/gtest.h>

#include "platform/platform.h"

namespace {

struct ArrayTest : testing::Test {
    ~ArrayTest() override { EXPECT_EQ(S_OK, SafeArrayDestroy(array)); }

    // The array stores a copy, so a temporary CComBSTR may be passed and freed right after the
    // call.
    HRESULT Put(LONG index, BSTR text) { return SafeArrayPutElement(array, &index, text); }

    // A failure comes back as its code in eight hex digits, so one string comparison covers both
    // outcomes; "8002000B" is DISP_E_BADINDEX.
    std::string Get(LONG index) {
        CComBSTR text;
        HRESULT result = SafeArrayGetElement(array, &index, &text);
        return FAILED(result) ? FormatText("%08X", result) : ToUtf8(text.View());
    }

    // Lower bound 5 and three elements make 5, 6 and 7 the valid indices.
    SAFEARRAY* array = SafeArrayCreateVector(VT_BSTR, 5, 3);
};

TEST_F(ArrayTest, GrowsWithoutTouchingWhatItHolds) {
    for (LONG i = 5; i < 8; ++i) ASSERT_EQ(S_OK, Put(i, CComBSTR(FormatText(u"text %d", i).c_str())));
    EXPECT_EQ("8002000B", Get(8));
    EXPECT_EQ("8002000B", Get(4));
    EXPECT_EQ(DISP_E_BADINDEX, Put(8, nullptr));

    // The count comes first, then the lower bound: four elements from 5 add index 8, which starts
    // as an empty string.
    SAFEARRAYBOUND bound{4, 5};
    ASSERT_EQ(S_OK, SafeArrayRedim(array, &bound));
    EXPECT_EQ("text 5", Get(5));
    EXPECT_EQ("text 6", Get(6));
    EXPECT_EQ("text 7", Get(7));
    EXPECT_EQ("", Get(8));

    bound.cElements = 1;
    ASSERT_EQ(S_OK, SafeArrayRedim(array, &bound));
    EXPECT_EQ("text 5", Get(5));
    EXPECT_EQ("8002000B", Get(6));
}

TEST_F(ArrayTest, StaysWhileItIsAccessed) {
    void* data = nullptr;
    ASSERT_EQ(S_OK, SafeArrayAccessData(array, &data));
    SAFEARRAYBOUND bound{4, 5};
    EXPECT_EQ(DISP_E_ARRAYISLOCKED, SafeArrayRedim(array, &bound));
    EXPECT_EQ(DISP_E_ARRAYISLOCKED, SafeArrayDestroy(array));
    EXPECT_EQ(S_OK, SafeArrayUnaccessData(array));
    EXPECT_EQ(E_UNEXPECTED, SafeArrayUnaccessData(array));
}

TEST_F(ArrayTest, TakesAnElementOfItself) {
    ASSERT_EQ(S_OK, Put(5, CComBSTR(u"same")));
    void* data = nullptr;
    ASSERT_EQ(S_OK, SafeArrayAccessData(array, &data));
    // The source is the string that the slot itself holds, so it must be copied before the old one
    // is freed.
    EXPECT_EQ(S_OK, Put(5, static_cast<BSTR*>(data)[0]));
    SafeArrayUnaccessData(array);
    EXPECT_EQ("same", Get(5));
}

TEST(Arrays, EmptyOnesAreAllowed) {
    SAFEARRAY* array = SafeArrayCreateVector(VT_UI1, 0, 0);
    ASSERT_NE(nullptr, array);
    LONG upper = 0;
    EXPECT_EQ(S_OK, SafeArrayGetUBound(array, 1, &upper));
    // Lower bound plus count minus one: 0 + 0 - 1.
    EXPECT_EQ(-1, upper);
    EXPECT_EQ(DISP_E_BADINDEX, SafeArrayGetUBound(array, 2, &upper));
    EXPECT_EQ(S_OK, SafeArrayDestroy(array));
}

TEST(Arrays, TwoDimensionsLieFirstFastest) {
    const SAFEARRAYBOUND bounds[] = {{2, 0}, {3, 10}};
    SAFEARRAY* array = SafeArrayCreate(VT_I4, 2, bounds);
    ASSERT_NE(nullptr, array);
    EXPECT_EQ(2u, SafeArrayGetDim(array));
    const LONG indices[] = {1, 12};
    const LONG value = 7;
    EXPECT_EQ(S_OK, SafeArrayPutElement(array, indices, &value));
    void* data = nullptr;
    ASSERT_EQ(S_OK, SafeArrayAccessData(array, &data));
    // The first index moves fastest: (1 - 0) + (12 - 10) * 2 = 5.
    EXPECT_EQ(7, static_cast<LONG*>(data)[5]);
    SafeArrayUnaccessData(array);
    EXPECT_EQ(S_OK, SafeArrayDestroy(array));
}

TEST(Arrays, RefuseWhatCannotBeHeld) {
    EXPECT_EQ(nullptr, SafeArrayCreateVector(VT_EMPTY, 0, 1));
    // The size in bytes would not fit into 32 bits.
    EXPECT_EQ(nullptr, SafeArrayCreateVector(VT_VARIANT, 0, 0xFFFFFFFF));
    EXPECT_EQ(nullptr, SafeArrayCreate(VT_I4, 0, nullptr));
}

}  // namespace
