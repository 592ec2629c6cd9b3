// The whole dictionary of the device through the parameter handler.

#include <gmock/gmock.h>

#include "Tervin Dn7/tables/Dn7Tables.h"
#include "tests/toolkit/fixtures/StoredParameters.h"
#include "toolkit/include/DeviceDictionary.h"

namespace {

// The dictionary is built on the first call and lives until the program ends, so it outlasts every
// object that was given its definitions. Objects made here have the same parameters at the same
// index.
CComPtr<CComObject<ParameterObject>> NewDn7() {
    static const ParamDictionary dictionary = BuildParameterDictionary(dn7::Description(), {});
    auto object = NewObject<ParameterObject>();
    object->AddDefinitions(dictionary);
    return object;
}

// Another value that the parameter allows; VT_EMPTY when there is none.
CComVariant OtherValue(const ParInfo& info) {
    // The last entry of the list, or an empty variant if it cannot be fetched.
    if (info.m_wValueType == VALTYPE_ENUMERATION) {
        LONG value = 0, count = 0;
        CComBSTR label;
        GetStringArrayCount(info.m_vEnumRange, &count);
        return SUCCEEDED(GetEnumEntryByIndex(info.m_vEnumRange, count - 1, &value, &label)) ? value
                                                                                            : CComVariant();
    }
    // The degree sign lies outside ASCII, so the text also tests the encoding of what is saved.
    if (info.m_vtDataType == VT_BSTR) return u"A \u00B0";
    if (info.m_vtDataType == (VT_ARRAY | VT_UI1)) return u"0A1B2C";
    return info.m_vMaxValue;
}

TEST(Dn7DataSet, EveryParameterComesBackAsItWasSet) {
    const auto first = NewDn7();
    int changed = 0;
    for (LONG index = 0; const ParInfo* info = first->Parameters().At(index); ++index) {
        const CComVariant value = OtherValue(*info);
        if (value.vt == VT_EMPTY) continue;
        EXPECT_EQ(first->SetParameterValue(CFdtVariant(info->m_dwId), value), S_OK) << info->m_dwId;
        ++changed;
    }
    // Keeps the test from passing because nearly everything was skipped.
    EXPECT_GT(changed, 700);

    const auto second = NewDn7();
    ASSERT_EQ(Load(second, Save(first)), S_OK);
    for (LONG index = 0; const ParInfo* info = first->Parameters().At(index); ++index) {
        // Parameters outside the data set are not saved, so the second object cannot have their
        // values.
        if (!info->m_bDataSet) continue;
        const ParInfo& loaded = *second->Parameters().At(index);
        EXPECT_TRUE(VariantValuesEqual(loaded.m_vValue, info->m_vValue)) << info->m_dwId;
        // Loading brings back the whole status except the mark of a change: a data set just loaded
        // counts as unchanged.
        EXPECT_EQ(loaded.m_dwStatus, info->m_dwStatus & ~PS_CHANGED) << info->m_dwId;
    }
    EXPECT_EQ(Save(second).size(), Save(first).size());
}

TEST(Dn7DataSet, UnitChangeTellsThePagesAboutEveryValueInThatUnit) {
    const auto dtm = NewDn7();
    // Saves stay out of the protocol, and taking it empties it, so that it holds just what the
    // next call causes.
    dtm->m_savesAreNoted = false;
    dtm->TakeProtocol();
    EXPECT_EQ(dtm->SetParameterValue(CFdtVariant(DWORD{286}), CComVariant(8)), S_OK);
    // Its own notice, and one for each of the 23.
    EXPECT_THAT(dtm->TakeProtocol(), testing::Contains(testing::StartsWith("message 9985 ")).Times(1 + 23));
}

}  // namespace
