// The data set of the earlier DTM: what it begins with, keeps and shows.

#include "tests/early/device_fixture.h"

using testing::AllOf;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

// Reads single parameters by their id. Values come through the parameters object, the status
// through the interface of the DTM itself, as frames ask for it.
class Dq7DataSet : public Dq7Test {
protected:
    LONG Number(DWORD id) { return GetParamValueInt(parameters, id); }
    float Float(DWORD id) { return GetParamValueFloat(parameters, id); }
    // The flags are taken from the variant as an unsigned 32 bit number, without a look at its
    // type. Callers test single bits of it, PS_LOCKED and PS_MODIFIABLE.
    DWORD Status(DWORD id) {
        CComVariant value;
        dtm.As<IqoFdtParameterInfo>()->GetParameterAttribute(CComVariant(id), CComVariant(PA_STATUS), &value);
        return value.ulVal;
    }
};

}  // namespace

TEST(Dq7Tables, HaveNoFaults) {
    EXPECT_THAT(FaultsOf(dq7::Tables()), IsEmpty());
}

TEST_F(Dq7DataSet, BeginsWithARisingCharacteristic) {
    Configure();
    // The x values begin at 348 and the y values 64 ids later at 412, so 350 and 414 are one
    // point: 3.18 % of the span from 4 to 20 is 4 + 0.0318 * 16, about 4.508. The ids 411 and 475
    // are the last pair. The comparison is exact, without tolerance.
    const std::pair<DWORD, float> points[] = {{348, 0.f},   {349, 100.f},   {350, 3.18f},
                                              {351, 4.77f}, {411, 100.17f}, {412, 4.f},
                                              {413, 20.f},  {414, 4.508f},  {475, 20.002f}};
    for (const auto& [id, value] : points) EXPECT_EQ(Float(id), value) << id;
}

// Without its unit a saved number would come back as another pressure.
TEST_F(Dq7DataSet, KeepsTheUnitsOfItsNumbers) {
    Configure();
    // The setters take the value before the id, the getters take the id alone. Swapped arguments
    // would compile as well.
    SetParamValueInt(parameters, 6, 286);  // psi
    SetParamValueInt(parameters, 33, 331);
    SetParamValueFloat(parameters, 14.5f, 864);
    const Bytes stored = dtm.Save();
    // The DTM is released between saving and loading, so the values below have to come from the
    // stored bytes. Loading, environment and configuration follow in this order, and the first
    // that fails ends the test.
    ASSERT_TRUE(dtm.PrepareToRelease());
    ASSERT_TRUE(dtm.Load(stored) && dtm.Environment() && dtm.Config());
    EXPECT_EQ(Number(286), 6);
    EXPECT_EQ(Number(331), 33);
    EXPECT_EQ(Float(864), 14.5f);
}

TEST_F(Dq7DataSet, OffersThePointsInUseAndLocksThemWhileTheyAreInForce) {
    Configure();
    // Two separate flags: a locked parameter is not offered at all, while one that is offered may
    // still not be modifiable. Both lambdas ask anew on each call, so they hold after every change
    // below.
    const auto isOffered = [&](DWORD id) { return !(Status(id) & PS_LOCKED); };
    const auto isEditable = [&](DWORD id) { return (Status(id) & PS_MODIFIABLE) != 0; };
    // With 5 points the last in use are 348 + 4 = 352 and 412 + 4 = 416; the next ones, 353 and
    // 417, must be locked.
    SetParamValueInt(parameters, 5, 345);
    EXPECT_TRUE(isOffered(352) && isOffered(416));
    EXPECT_FALSE(isOffered(353) || isOffered(417));

    // Function 4 comes twice, so that the way back into the lock is tried too, not just the state
    // at the beginning. The first pair names its type because the braces after it cannot.
    for (const auto& [function, editable] : {std::pair(4, false), {1, true}, {4, false}, {240, true}}) {
        SetParamValueInt(parameters, function, 862);
        // The number of points, the first x and the last y stand for the whole table.
        for (const DWORD id : {345, 348, 475}) EXPECT_EQ(isEditable(id), editable) << id << ' ' << function;
    }

    SetParamValueInt(parameters, 0, 211);
    for (const DWORD id : {213, 216, 220, 230, 232}) EXPECT_FALSE(isOffered(id)) << id;
    EXPECT_TRUE(isOffered(224));
}

TEST_F(Dq7DataSet, TellsWhatItIs) {
    // The ampersand here and the one in 826 have to come out as &amp;amp;, since a bare one would
    // make the XML unreadable. The setting is made before the DTM is configured.
    SetFileSetting("TervinDq7DTM", "IconPath", "C:\\R&D");
    Configure();
    SetParamValueInt(parameters, 3, 345);
    SetParamValueString(parameters, u"A&B", 826);

    CComBSTR text;
    ASSERT_EQ(dtm.As<IDtmInformation>()->GetInformation(&text), S_OK);
    EXPECT_THAT(ToUtf8(text.View()),
                AllOf(HasSubstr("name=\"Tervin Dq7 DTM\""), HasSubstr("vendor=\"Kemra\" version=\"1.0.2\""),
                      HasSubstr("date=\"2014-09-23\""), HasSubstr("name=\"Tervin Dq7\""),
                      HasSubstr("path=\"C:\\R&amp;D\\device.ico\"")));

    // Frees the first answer before the string is handed out again; the next call would otherwise
    // overwrite the pointer and leak it.
    text.Empty();
    dtm.As<IDtmDocumentation>()->GetDocumentation(
        CComBSTR(
            u"<?xml version=\"1.0\"?><FDT xmlns=\"x-schema:DTMFunctionCallSchema.xml\" "
            u"xmlns:func=\"x-schema:DTMFunctionsSchema.xml\"><FDTFunctionCall func:functionId=\"2\"/></FDT>"),
        &text);
    // Parameter 345 was set to 3 above, so the third point is printed and a fourth must not be.
    EXPECT_THAT(
        ToUtf8(text.View()),
        AllOf(HasSubstr("vendor=\"Kemra\""), HasSubstr("C:\\R&amp;D\\Device.bmp"), HasSubstr("\"A&amp;B\""),
              HasSubstr("Table point 3 output"), Not(HasSubstr("Table point 4"))));
}
