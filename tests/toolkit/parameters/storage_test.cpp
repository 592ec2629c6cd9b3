#include <gmock/gmock.h>

#include "tests/toolkit/fixtures/StoredParameters.h"

namespace {

TEST(ParameterStorage, AFreshObjectTakesOverTheDataSet) {
    const auto first = NewStoredDtm();
    EXPECT_EQ(first->SetParameterValue(CComVariant(u"P1"), CComVariant(u"PT-101 \u00B1 \u4E2D")), S_OK);
    EXPECT_EQ(first->SetParameterValue(Id(204), CComVariant(u"-2.25")), S_OK);
    EXPECT_EQ(first->SetParameterValue(Id(286), CComVariant(6)), S_OK);
    EXPECT_EQ(first->SetParameterValue(Id(300), CComVariant(u"AB00FF")), S_OK);
    EXPECT_EQ(first->SetParameterValue(Id(900), CComVariant(5)), S_OK);  // not kept
    const std::string stored = Save(first);

    const auto second = NewStoredDtm();
    ASSERT_EQ(Load(second, stored), S_OK);
    const std::vector<std::string> loaded = StoredValues(second);
    first->SetParameterValue(Id(900), CComVariant(0));
    // Nothing counts as changed after loading.
    for (DWORD id : {1, 204, 286, 300, 900}) {
        ParInfo info;
        first->GetParamAttributes(id, PA_STATUS, &info);
        info.m_dwStatus &= ~PS_CHANGED;
        first->SetParamAttributes(id, PA_STATUS, info);
    }
    EXPECT_EQ(StoredValues(first), loaded);
    EXPECT_EQ(Save(second), Save(first));
    EXPECT_THAT(second->TakeProtocol(), testing::IsEmpty());
}

// Frames hold such bytes for years.
TEST(ParameterStorage, KeepsItsForm) {
    const auto object = NewObject<ParameterObject>();
    ParInfo info = StoredColumn(0x0102, VT_R4);
    info.m_vValue = CComVariant(1.0f);
    info.m_dwStatus = 0x31;
    object->AddParameter(info);
    EXPECT_EQ(Save(object), std::string_view("\x03\x00\x01\x00\x00\x00"
                                             "\x13\x00\x02\x01\x00\x00"
                                             "\x04\x00\x00\x00\x80\x3F"
                                             "\x13\x00\x31\x00\x00\x00",
                                             24));
}

TEST(ParameterStorage, LeavesOutWhatNobodyKnows) {
    const auto object = NewStoredDtm();
    ParInfo old = StoredColumn(2, VT_BSTR);
    old.m_vValue = CComVariant(u"gone");
    const auto before = NewStoredDtm();
    before->AddParameter(old);
    before->SetParameterValue(Id(204), CComVariant(3));
    EXPECT_EQ(Load(object, Save(before)), S_OK);
    EXPECT_FALSE(object->Exists(2));
    EXPECT_EQ(object->Parameters().Find(204)->m_vValue->fltVal, 3.0f);

    EXPECT_EQ(Load(object, std::string_view("\x03\x00\x00\x00\x00\x00", 6)), S_OK);
    EXPECT_EQ(object->Parameters().Find(204)->m_vValue->fltVal, 3.0f);
}

TEST(ParameterStorage, ReferencesStayReferences) {
    const auto object = NewObject<ParameterObject>();
    ParInfo reference = StoredColumn(5, VT_UI4);
    reference.m_wValueType = VALTYPE_REFERENCE;
    reference.m_vValue = CComVariant(DWORD{6});
    object->AddParameter(reference);
    ParInfo target = StoredColumn(6, VT_I4);
    target.m_vValue = CComVariant(LONG{1});
    object->AddParameter(target);
    const std::string stored = Save(object);
    object->SetParameterValue(Id(5), CComVariant(2));
    EXPECT_EQ(Load(object, stored), S_OK);
    EXPECT_EQ(object->Parameters().Find(6)->m_vValue->lVal, 1);
    object->SetParameterValue(Id(5), CComVariant(3));
    EXPECT_EQ(object->Parameters().Find(6)->m_vValue->lVal, 3);
}

TEST(ParameterStorage, DamagedStreamsChangeNothing) {
    const auto object = NewStoredDtm();
    const std::vector<std::string> before = StoredValues(object);
    const auto other = NewStoredDtm();
    other->SetParameterValue(Id(204), CComVariant(3));
    other->SetParameterValue(Id(1), CComVariant(u"other"));
    const std::string whole = Save(other);

    for (std::size_t length = 0; length < whole.size(); ++length) {
        EXPECT_TRUE(FAILED(Load(object, std::string_view(whole).substr(0, length)))) << length;
        ASSERT_EQ(StoredValues(object), before) << length;
    }
    // Every 4 bytes with the extremes: counts, lengths, ids, types.
    for (std::size_t place = 0; place + 4 <= whole.size(); ++place) {
        for (const DWORD extreme : {0xFFFFFFFFu, 0x7FFFFFFFu, 0x80000000u, 0x00100000u, 1u}) {
            std::string damaged = whole;
            std::memcpy(&damaged[place], &extreme, sizeof extreme);
            const auto victim = NewStoredDtm();
            if (FAILED(Load(victim, damaged))) {
                ASSERT_EQ(StoredValues(victim), before) << place << " " << extreme;
            }
        }
    }
    // An object of a foreign class is not even created.
    std::string withObject("\x03\x00\x01\x00\x00\x00\x13\x00\xCC\x00\x00\x00\x0D\x00", 14);
    withObject += std::string(16, '\x77');
    EXPECT_EQ(Load(object, withObject), E_FAIL);
    EXPECT_EQ(StoredValues(object), before);
}

}  // namespace
