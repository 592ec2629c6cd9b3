// Open user interfaces of a DTM.

#include "tests/dn7/device_fixture.h"
#include "tests/toolkit/fixtures/StandInPage.h"
#include "toolkit/functions/FunctionMenu.h"

using UserInterfaces = Dn7Test;

// Else it would be listed for good, and the DTM never released.
TEST_F(UserInterfaces, ForgetsAUserInterfaceThatClosesWhileItRegisters) {
    Configure();
    VARIANT_BOOL done = VARIANT_FALSE;
    // With transactions enabled the DTM reports the start of a function to the frame, and that
    // report is the moment this test needs.
    ASSERT_EQ(dtm.As<IqoFdtAuditTrail>()->EnableTransaction(VARIANT_TRUE, &done), S_OK);
    const CComPtr<StandInPage> page = StandInPage::Create();
    page->functionCall = CreateFunctionCallDoc(static_cast<LONG>(dn7::Tables().functions[0].id));
    const auto pages = dtm.As<IqoFdtActiveXManagement>();
    frame->react = [&](const std::string& notice) {
        // Runs inside SetActiveX below, so A1 is released before its registration has returned.
        if (notice.find("Function started") != notice.npos) pages->ReleaseActiveX(CComBSTR(u"A1"));
    };
    pages->SetActiveX(CComBSTR(u"A1"), CComQIPtr<IqoFdtActiveX4>(page.p), 0);
    // Shows that an event was sent at all; without one the release would never have been tried.
    EXPECT_TRUE(frame->Has("OnAuditTrailEvent"));
    EXPECT_TRUE(dtm.PrepareToRelease());
}
