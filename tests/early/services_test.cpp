// What pages, frames and plant overviews have the earlier DTM read from the device.

#include "Tervin Dq7 DTM/interfaces.h"
#include "tests/early/device_fixture.h"
#include "toolkit/thread/DtmThreadEvents.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class Dq7Services : public Dq7Test {
protected:
    // A page opens; answers what the device is asked then.
    std::vector<std::string> Open(LONG menu) {
        // The list is emptied first, so the answer holds what this one page asks and nothing from
        // connecting or from pages before it.
        requests.clear();
        // The event only tells which menu is meant; the call after it starts the reading. The
        // requests are taken as soon as that call returns, so it has to finish its reading by
        // then.
        EXPECT_EQ(dtm.As<IqoFdtDtmEvents>()->OnDtmEvent(CComVariant(LONG{ETM_ONLINEPARAMACTION}),
                                                        CComVariant(menu)),
                  S_OK);
        dtm.As<ITervin_Dq7>()->StartOnlineParamAction();
        return requests;
    }
};

}  // namespace

TEST_F(Dq7Services, ReadWhatPagesShow) {
    Connect();
    EXPECT_THAT(Open(8), ElementsAre("0", "15", "161", "173/00", "173/01"));
    EXPECT_THAT(Open(28), ElementsAre("63/00", "63/01"));
    EXPECT_THAT(Open(44), ElementsAre("14", "9/00010203"));
    EXPECT_THAT(Open(9), ElementsAre("3"));
    // What command 3 brought is still known, so the same page asks nothing the second time. Menu
    // 34 below is the opposite case and must ask anew in every round.
    EXPECT_THAT(Open(9), IsEmpty());
    for (int round = 0; round < 2; ++round) EXPECT_THAT(Open(34), ElementsAre("146/0003", "146/0004"));
}

TEST_F(Dq7Services, ReadThePointsFromWhereTheyStopped) {
    const tables::Signals& signals = dq7::Tables().signals;
    Connect();
    // The device gets four points directly, past the DTM, with 50 as the x of the fourth.
    Command("136 0004");
    Command("138 0004394248000027414CCCCD");  // 50 %
    SetParamValueInt(parameters, 4, signals.shownPoints);
    // With this signal set, reading ends after the first point although four are to be shown. Once
    // it is back at 0, the next opening goes on with point 2 and does not repeat point 1, while 15
    // and 135 are asked again.
    SetParamValueInt(parameters, 1, signals.stopPoints);
    EXPECT_THAT(Open(14), ElementsAre("15", "135/00", "137/0001"));
    SetParamValueInt(parameters, 0, signals.stopPoints);
    EXPECT_THAT(Open(14), ElementsAre("15", "135/00", "137/0002", "137/0003", "137/0004"));
    // The fourth x is 348 + 3 = 351, so the last point has arrived.
    EXPECT_EQ(GetOnlineValueFloat(parameters, 351), 50);
}

TEST_F(Dq7Services, TellItemsOfTheDevice) {
    Configure();
    ASSERT_TRUE(dtm.SetCommunication(channel));
    answers[48] = "0000000000001100000000000000";
    LONG holds = 0;  // the frame has its answer before the request ends
    // Looks at parameter 10 at the very moment the answer reaches the frame. Read after the wait,
    // it could already be 0 again.
    frame->react = [&](const std::string& notice) {
        if (notice.starts_with("OnReadResponse")) holds = GetParamValueInt(parameters, 10);
    };
    const CComBSTR items(
        u"<?xml version=\"1.0\"?><FDT xmlns=\"x-schema:DTMItemListSchema.xml\" "
        u"xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"><DtmItemSelectionList>"
        u"<DtmItemSelection fdt:id=\"10118\"/><DtmItemSelection fdt:id=\"847\"/>"
        u"<DtmItemSelection fdt:id=\"1&quot;\"/></DtmItemSelectionList></FDT>");
    // The call only accepts the request; the values come later in a notice that carries the same
    // R1. The third id is no number and contains a quotation mark.
    ASSERT_EQ(dtm.As<IDtmSingleDeviceDataAccess>()->ReadRequest(CComBSTR(u"R1"), items), S_OK);
    ASSERT_TRUE(frame->WaitFor("OnReadResponse(R1, "));
    // One notice must hold everything: the two numbers, and the unknown id, escaped again and
    // marked invalid. A bad item does not spoil the others.
    EXPECT_THAT(frame->Take(),
                Contains(testing::AllOf(HasSubstr("number=\"5\""), HasSubstr("number=\"115208\""),
                                        HasSubstr("fdt:id=\"1&quot;\""), HasSubstr("invalidValue"))));
    EXPECT_EQ(holds, 1);
    EXPECT_EQ(GetParamValueInt(parameters, 10), 0) << "nobody holds the DTM online any more";
}
