// What parameters make of each other: relations, side effects of exchanges, units, and the functions that
// device code sees them through.

#include "tests/dn7/device_fixture.h"
#include "toolkit/include/DeviceCommand.h"
#include "toolkit/include/DeviceSideEffects.h"
#include "toolkit/include/qoFDT_Variant.h"

using testing::ElementsAre;

// Has shows the effect of relations as status bits, and Forget makes a displayed value absent,
// which is not the same as 0.
class Relations : public Dn7Test {
protected:
    // The status starts at 0, so an id for which the call fills in nothing reads as having none of
    // the bits.
    bool Has(DWORD id, ParamStatus bit) {
        DWORD status = 0;
        parameters->GetParameterInfoById(id, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, &status);
        return (status & bit) != 0;
    }
    // An empty variant instead of a number marks the display value as not read. The stored value
    // is another attribute and is not named here.
    void Forget(DWORD id) {
        CComQIPtr<IqoFdtParameterInfo>(parameters)
            ->PutParameterAttribute(CFdtVariant(id), CFdtVariant(DWORD{PA_DISPLAY_VALUE}), CComVariant());
    }
};

TEST_F(Relations, GiveAndTakeTablePoints) {
    // 345 locks points by their number, and 862 makes them modifiable or not. The two work on
    // different status bits, so a point within the count can still be closed to editing.
    constexpr DWORD kPoint5 = 352, kPoint6 = 353, kPoints = 345, kTransferFunction = 862;
    Configure();
    EXPECT_TRUE(Has(kPoint5, PS_LOCKED));
    SetParamValueInt(parameters, 5, kPoints);
    EXPECT_FALSE(Has(kPoint5, PS_LOCKED));
    EXPECT_TRUE(Has(kPoint6, PS_LOCKED));

    // Function 4 takes the modifiable bit from point 5 although the count of 5 still includes it,
    // and 240 gives it back.
    SetParamValueInt(parameters, 4, kTransferFunction);
    EXPECT_FALSE(Has(kPoint5, PS_MODIFIABLE));
    SetParamValueInt(parameters, 240, kTransferFunction);
    EXPECT_TRUE(Has(kPoint5, PS_MODIFIABLE));
}

TEST_F(Relations, KeepPressureAwayFromADv7) {
    Configure(kDv7);
    for (const DWORD id : {286, 218, 221}) EXPECT_TRUE(Has(id, PS_LOCKED)) << id;
}

TEST_F(Relations, FollowWhatWasExchanged) {
    constexpr DWORD kLongTag = 829, kDeviceMode = 10225;
    Connect();
    // The bytes 50 20 31 are "P 1", and blanks fill them up to 64 hex digits, which is 32 bytes.
    // The trailing blanks have to go, the one inside the text has to stay.
    answers[20] = "502031";
    while (answers[20].size() < 64) answers[20] += "20";
    EXPECT_TRUE(ReadDevice(parameters, 10015));
    EXPECT_EQ(GetOnlineValueString(parameters, kLongTag), u"P 1");

    // Mode 3 comes from the first byte. It is checked with the getter of the stored value, not of
    // the displayed one.
    answers[158] = "0301000000";
    EXPECT_TRUE(ReadDevice(parameters, 10224));
    EXPECT_EQ(GetParamValueInt(parameters, kDeviceMode), 3);

    // The request names the unit of the quantity that it is about
    constexpr DWORD kHeight = 2, kHeightUnit = 10126;
    // Both have to be set before 10174 writes: the request starts with 02 for the quantity and 2C,
    // which is 44, for its unit.
    SetBothValues(parameters, LONG{44}, kHeightUnit);
    SetBothValues(parameters, LONG{kHeight}, 10175);
    EXPECT_TRUE(WriteDevice(parameters, 10174));
    EXPECT_THAT(requests, ElementsAre("20", "158", testing::StartsWith("65/022C")));
}

TEST_F(Relations, TellTheUnit) {
    constexpr DWORD kPressure = 284, kPressureUnit = 286, kLoopCurrent = 856, kDeviceMode = 10225;
    constexpr LONG kBar = 7, kPsi = 6;
    Configure();
    // With bar stored and psi displayed, the unit text of 284 depends on which side is asked for.
    // A parameter without a unit gives S_FALSE and an empty text, not an error.
    SetParamValueInt(parameters, kBar, kPressureUnit);
    SetOnlineValueInt(parameters, kPsi, kPressureUnit);
    const auto unit = [&](DWORD id, bool online) {
        CComBSTR text;
        const HRESULT result = GetParameterUnitText(parameters, id, online, &text);
        return std::pair(result, ToUtf8(text.View()));
    };
    EXPECT_EQ(unit(kPressure, false), std::pair(S_OK, std::string("bar")));
    EXPECT_EQ(unit(kPressure, true), std::pair(S_OK, std::string("psi")));
    EXPECT_EQ(unit(kLoopCurrent, true), std::pair(S_OK, std::string("mA")));
    EXPECT_EQ(unit(kDeviceMode, true), std::pair(S_FALSE, std::string()));
}

// A page shows the stored value where nothing was read. A 0 in its place could be sent to the device.
TEST_F(Relations, RefreshOnlyWhatIsShown) {
    constexpr DWORD kRead = 294, kNotRead = 296;
    Configure();
    SetOnlineValueFloat(parameters, 1.5, kRead);
    Forget(kNotRead);
    RefreshFloatParameters(dn7::Tables(), parameters, true);
    EXPECT_EQ(GetOnlineValueFloat(parameters, kRead), 1.5);
    EXPECT_EQ(GetOnlineValue(parameters, kNotRead).vt, VT_EMPTY);

    ParInfo info;  // and nobody has entered the stored value by that
    // If the refresh of the stored values counted as an entry, this bit would be gone afterwards.
    parameters->PutParameterStatus(kNotRead, PS_NOT_TOLD);
    RefreshFloatParameters(dn7::Tables(), parameters, false);
    EXPECT_EQ(parameters->GetParamAttributes(kNotRead, PA_STATUS, &info), S_OK);
    EXPECT_TRUE(info.m_dwStatus & PS_NOT_TOLD);
}

TEST_F(Relations, AreSeenThroughConversions) {
    constexpr DWORD kTag = 1, kFloat = 294, kDecimals = 312, kShort = 825;
    Configure();
    SetParamValueString(parameters, u"abc", kTag);
    // A text that is no number gives -1, which a caller cannot tell from a stored -1.
    EXPECT_EQ(GetParamValueInt(parameters, kTag), -1);
    SetParamValueString(parameters, u"12", kTag);
    EXPECT_EQ(GetParamValueInt(parameters, kTag), 12);

    EXPECT_EQ(SetOnlineValueInt(parameters, 3, kFloat), S_OK);
    EXPECT_EQ(GetOnlineValue(parameters, kFloat), CComVariant(3.0f));
    EXPECT_EQ(SetOnlineValueString(parameters, u"", kFloat), DISP_E_TYPEMISMATCH) << "nothing typed is no 0";
    EXPECT_EQ(GetOnlineValue(parameters, kFloat), CComVariant(3.0f));
    // With the display value emptied, both typed online getters answer with the stored 2.
    Forget(kFloat);
    SetParamValueFloat(parameters, 2, kFloat);
    EXPECT_EQ(GetOnlineValueInt(parameters, kFloat), 2);
    EXPECT_EQ(GetOnlineValueFloat(parameters, kFloat), 2);

    // A count of 2 is taken as it is, while 16 ends in a format with three decimals.
    for (const auto& [decimals, format] : {std::pair(2, u"%.2f"), {16, u"%.3f"}}) {
        SetParamValueInt(parameters, decimals, kDecimals);
        EXPECT_EQ(GetDecimalFormat(parameters, kDecimals, false), format);
    }

    // 300 does not fit into a byte: the call fails and leaves the 7 alone, rather than handing out
    // 44, the low byte of 300.
    BYTE byte = 7;
    SetParamValueInt(parameters, 300, kShort);
    EXPECT_EQ(ReadParamByte(parameters, kShort, &byte), DISP_E_OVERFLOW);
    EXPECT_EQ(byte, 7);
    SetParamValueInt(parameters, 200, kShort);
    EXPECT_EQ(ReadParamByte(parameters, kShort, &byte), S_OK);
    EXPECT_EQ(byte, 200);
}
