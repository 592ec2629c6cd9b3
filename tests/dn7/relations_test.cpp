// What parameters make of each other: relations, side effects of exchanges, units, and the functions that
// device code sees them through.

#include "tests/dn7/device_fixture.h"
#include "toolkit/include/DeviceSideEffects.h"
#include "toolkit/include/qoFDT_Variant.h"

using testing::ElementsAre;

class Relations : public Dn7Test {
protected:
    bool Has(DWORD id, ParamStatus bit) {
        DWORD status = 0;
        parameters->GetParameterInfoById(id, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, &status);
        return (status & bit) != 0;
    }
    void Forget(DWORD id) {
        CComQIPtr<IqoFdtParameterInfo>(parameters)->PutParameterAttribute(
            CFdtVariant(id), CFdtVariant(DWORD{PA_DISPLAY_VALUE}), CComVariant());
    }
    void Read(DWORD id) { EXPECT_EQ(ReadDeviceParam(parameters, id), S_OK); }
};

TEST_F(Relations, GiveAndTakeTablePoints) {
    constexpr DWORD kPoint5 = 352, kPoint6 = 353, kPoints = 345, kTransferFunction = 862;
    Configure();
    EXPECT_TRUE(Has(kPoint5, PS_LOCKED));
    SetParamValueInt(parameters, 5, kPoints);
    EXPECT_FALSE(Has(kPoint5, PS_LOCKED));
    EXPECT_TRUE(Has(kPoint6, PS_LOCKED));

    SetParamValueInt(parameters, 4, kTransferFunction);
    EXPECT_FALSE(Has(kPoint5, PS_MODIFIABLE));
    SetParamValueInt(parameters, 240, kTransferFunction);
    EXPECT_TRUE(Has(kPoint5, PS_MODIFIABLE));
}

TEST_F(Relations, FollowWhatWasExchanged) {
    Connect();
    // Texts lose the blanks that the device fills up with
    answers[20] = HexOf(std::vector<BYTE>{'P', ' ', '1'}) + std::string(58, ' ').replace(0, 58, "");
    answers[20] = "50203120" "2020202020202020202020202020202020202020202020202020202020";
    answers[20].resize(64, '0');
    Read(10015);
    EXPECT_EQ(GetOnlineValueString(parameters, 829), u"P 1");
}
