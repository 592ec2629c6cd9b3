// The data set of the two device types: what each begins with, keeps and shows.

#include "tests/level/device_fixture.h"
#include "toolkit/include/qoFDT_ValueLists.h"

using testing::AllOf;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// Reads the data set through the DTM's own interfaces, so status flags and choice lists come out
// as the rules of the DTM leave them after a change.
class LevelDataSet : public LevelTest {
protected:
    LONG Number(DWORD id) { return GetParamValueInt(parameters, id); }
    float Float(DWORD id) { return GetParamValueFloat(parameters, id); }
    CComVariant Attribute(DWORD id, DWORD attribute) {
        CComVariant value;
        dtm.As<IqoFdtParameterInfo>()->GetParameterAttribute(CComVariant(id), CComVariant(attribute), &value);
        return value;
    }
    // A parameter that has no meaning under the current settings stays in the data set but carries
    // PS_LOCKED, so availability is read from the status and not from the presence of a value.
    bool IsAvailable(DWORD id) { return !(Attribute(id, PA_STATUS).ulVal & PS_LOCKED); }
    std::string ChoiceOf(DWORD id, LONG value) {
        LONG index = 0;
        CComBSTR label;
        FindEnumEntryByValue(Attribute(id, PA_ENUM_RANGE), value, &index, &label);
        return ToUtf8(label.View());
    }
    // Releases the DTM and loads the saved bytes before the environment and configuration are
    // given, the order a DTM expects at its start. A failed ASSERT leaves just this helper: the
    // test goes on and fails at its next comparison.
    void Reload() {
        const Bytes stored = dtm.Save();
        ASSERT_TRUE(dtm.PrepareToRelease());
        ASSERT_TRUE(dtm.Load(stored) && dtm.Environment() && dtm.Config());
    }
    // What is printed of the offline parameterization.
    std::string Documentation() {
        CComBSTR document;
        dtm.As<IDtmDocumentation>()->GetDocumentation(
            CComBSTR(
                u"<?xml version=\"1.0\"?><FDT xmlns=\"x-schema:DTMFunctionCallSchema.xml\" "
                u"xmlns:func=\"x-schema:DTMFunctionsSchema.xml\"><FDTFunctionCall func:functionId=\"2\"/>"
                u"</FDT>"),
            &document);
        return ToUtf8(document.View());
    }
};

}  // namespace

TEST(LevelTables, HaveNoFaults) {
    EXPECT_THAT(FaultsOf(level::Tables()), IsEmpty());
}

TEST_F(LevelDataSet, PressureTransmitterBeginsWithItsOwnValuesAndKeepsThoseOfTheUser) {
    Configure(kPressure);
    // These are read before anything is set, so they are the starting values of the device type.
    EXPECT_EQ(Number(753), 32748);
    EXPECT_EQ(Float(348), 0);
    EXPECT_EQ(Float(475), 20);
    EXPECT_EQ(Number(224), 2);
    EXPECT_EQ(ChoiceOf(862, 1), "root extraction");

    // The setters take the value before the id: 3 goes into parameter 345.
    SetParamValueInt(parameters, 3, 345);
    SetParamValueFloat(parameters, 42, 349);
    SetParamValueInt(parameters, 3, 224);
    SetParamValueInt(parameters, 5, 10228);
    Reload();
    // 753 was not set by the test, so it shows that loading keeps untouched starting values too.
    EXPECT_EQ(Number(753), 32748);
    EXPECT_EQ(Float(349), 42);
    EXPECT_EQ(Number(224), 3);
    EXPECT_EQ(Number(10228), 5);
}

TEST_F(LevelDataSet, OffersTheRangeOfTheQuantityAtTheOutput) {
    Configure(kLevel);
    EXPECT_TRUE(IsAvailable(10159));  // height
    EXPECT_FALSE(IsAvailable(277));
    // Moves the output from height to volume. The range of the old quantity is locked and that of
    // the new one unlocked in the same step.
    SetParamValueInt(parameters, 3, 10208);
    EXPECT_FALSE(IsAvailable(10159));
    EXPECT_TRUE(IsAvailable(10162));  // volume

    Configure(kPressure);
    EXPECT_TRUE(IsAvailable(277));
    EXPECT_FALSE(IsAvailable(10159));
    EXPECT_FALSE(IsAvailable(10268));
}

TEST_F(LevelDataSet, LimitsHoldInAnyUnit) {
    constexpr DWORD kDensity = 10204, kOffset = 10236, kDensityUnit = 10177, kHeightUnit = 10126;
    const auto isValid = [&](DWORD id, float value) {
        DWORD status = 0;
        dtm.As<IqoFdtParameterValidation>()->ValidateParameter(CComVariant(id), CComVariant(value), &status);
        return !(status & PS_INVALID);
    };
    Configure(kLevel);
    // The number stays 998 while the unit changes: far too dense in g/cm3, but an ordinary 0.998
    // g/cm3 once the unit is kg/m3. The limits have to be converted before the comparison.
    EXPECT_FALSE(isValid(kDensity, 998));  // g/cm3
    SetParamValueInt(parameters, 92, kDensityUnit);
    EXPECT_TRUE(isValid(kDensity, 998));  // kg/m3
    EXPECT_TRUE(isValid(kDensity, 20000));
    EXPECT_FALSE(isValid(kDensity, 20001));
    // 20 kg/m3 is 0.02 g/cm3 and falls below the lower limit, whereas 20000 kg/m3, or 20 g/cm3, is
    // the highest value accepted.
    EXPECT_FALSE(isValid(kDensity, 20));
    SetParamValueInt(parameters, 49, kHeightUnit);
    EXPECT_TRUE(isValid(kOffset, 1500));  // mm
}

TEST_F(LevelDataSet, TableCannotBeChangedWhileItIsInForce) {
    const auto isEditable = [&](DWORD id) { return (Attribute(id, PA_STATUS).ulVal & PS_MODIFIABLE) != 0; };
    // The two device types keep the choice of the function under different ids, but share the ids
    // of the table: 345 for the number of points, 348 to 475 for the points.
    for (const auto& [type, function] : {std::pair(kLevel, 862), {kPressure, 10433}}) {
        Configure(type);
        EXPECT_TRUE(isEditable(348));
        // 4 puts the table in force and 0 makes the output linear again, which must give the
        // points back for editing.
        SetParamValueInt(parameters, 4, function);
        EXPECT_FALSE(isEditable(345));
        EXPECT_FALSE(isEditable(475));
        SetParamValueInt(parameters, 0, function);
        EXPECT_TRUE(isEditable(475));
    }
}

TEST_F(LevelDataSet, NamesItsChoicesInTheLanguageOfTheUser) {
    constexpr LONG kGerman = 1031;
    Configure(kLevel);
    EXPECT_EQ(ChoiceOf(862, 4), "on");
    VARIANT_BOOL done = VARIANT_FALSE;
    EXPECT_EQ(dtm.dtm->SetLanguage(kGerman, &done), S_OK);
    EXPECT_EQ(ChoiceOf(862, 0), "aus");
    EXPECT_EQ(ChoiceOf(862, 4), "ein");
}

TEST_F(LevelDataSet, PrintsWhatTheDeviceTypeHas) {
    // The ampersands in the path and in the tag must come out as &amp;, or the document would not
    // be well-formed XML.
    SetFileSetting("TervinDq7LevelDTM", "IconPath", "C:\\R&D");
    Configure(kLevel);
    SetParamValueString(parameters, u"A&B", 826);
    SetParamValueInt(parameters, 3, 345);
    // With three points in use, point 3 is printed and point 4 is not. The pattern without its
    // first letter rules out both "Static pressure" and "static pressure".
    EXPECT_THAT(Documentation(), AllOf(HasSubstr("Characteristic curve"), HasSubstr("\"A&amp;B\""),
                                       HasSubstr("R&amp;D"), HasSubstr("Table point 3 output"),
                                       Not(HasSubstr("Table point 4")), Not(HasSubstr("tatic pressure"))));
    SetParamValueInt(parameters, 3, 263);
    EXPECT_THAT(Documentation(), HasSubstr("Static pressure unit"));
    Configure(kPressure);
    EXPECT_THAT(Documentation(),
                AllOf(Not(HasSubstr("Characteristic curve")), Not(HasSubstr("Filling height")),
                      HasSubstr("Table point 2 output\" fdt:display=\"20.000 mA")));
}
