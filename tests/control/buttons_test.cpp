// OK, Cancel and Apply: nothing typed is lost without a question, nothing is called stored that was not.

#include "tests/control/control_fixture.h"
#include "toolkit/include/PageMessages.h"

using testing::Contains;
using testing::ElementsAre;
using testing::Not;

namespace {

// These tests change pages through their scripts, press a button and then compare three things:
// the calls the pages noted, the notices the frame got, and whether Apply is enabled.
class Buttons : public ControlTest {
protected:
    // How often the frame was asked to close the control, or the user something.
    long Count(std::string_view start) {
        // Only the start of a notice is compared, so Count("UserDialog") finds the question
        // whatever arguments follow it.
        return std::ranges::count_if(frame->Notices(),
                                     [&](const auto& line) { return line.starts_with(start); });
    }
    bool IsEnabled(int id) const { return IsWindowEnabled(GetDlgItem(Dialog(), id)); }
};

}  // namespace

// Pages 1 and 2 are changed and page 1 refuses. Apply must stop there, bring that page to the
// front and leave page 2 unasked, so that the user sees what has to be corrected.
TEST_F(Buttons, ApplyStopsAtThePageThatRefuses) {
    Configure();
    ASSERT_TRUE(Open());
    EXPECT_FALSE(IsEnabled(IDC_APPLY));
    Change(1);
    Change(2);
    scripts[1].apply = [] { return E_FAIL; };
    Click(IDC_APPLY);
    // Opening showed page 0 only, so the list of page 1 starts empty: "apply" is the refused call,
    // "show" is the control turning to that page.
    EXPECT_THAT(scripts[1].calls, ElementsAre("apply", "show"));
    EXPECT_THAT(DescribeWindows(Tree(), false), testing::HasSubstr("Tag image 0 bold selected"));
    EXPECT_THAT(scripts[2].calls, Not(Contains("apply")));
    EXPECT_TRUE(IsEnabled(IDC_APPLY));

    // OK applies before it closes. Page 1 still fails, so the frame must not be asked to close the
    // control.
    Click(IDOK);
    EXPECT_EQ(Count("CloseActiveXControlRequest"), 0);
    scripts[1].apply = [] { return S_OK; };
    Click(IDC_APPLY);
    // ScriptedPage::Apply clears dirty on S_OK, so both flags fall and nothing is left for Apply
    // to do.
    EXPECT_FALSE(scripts[1].dirty || scripts[2].dirty || IsEnabled(IDC_APPLY));
    Click(IDOK);
    EXPECT_EQ(Count("CloseActiveXControlRequest"), 1);
    EXPECT_EQ(Count("UserDialog"), 0);
    EXPECT_TRUE(Release());
}

// The end of a transfer says nothing about what the user has typed on a page, so it must not
// disable Apply while page 1 is still dirty.
TEST_F(Buttons, ApplyStaysUsableAfterATransfer) {
    Configure();
    ASSERT_TRUE(Open());
    Change(1);
    for (const DWORD transfer : {AXM_UPLOAD_FINISHED, AXM_DOWNLOAD_FINISHED})
        CComQIPtr<IqoFdtActiveX4>(control)->ActiveXMessage(CComVariant(transfer), CComVariant(true));
    EXPECT_TRUE(IsEnabled(IDC_APPLY));
    // The flag falls before the notice, so that IsPageDirty already answers S_FALSE when the site
    // hears of it.
    scripts[1].dirty = false;
    scripts[1].site->OnStatusChange(PROPPAGESTATUS_CLEAN);  // given up
    EXPECT_FALSE(IsEnabled(IDC_APPLY));
    EXPECT_TRUE(Release());
}

TEST_F(Buttons, CancelAsksBeforeChangesAreLost) {
    // One row for each answer: Cancel keeps the change and the control, No gives up the change and
    // closes, Yes applies the change and closes.
    const struct {
        const char16_t* answer;
        bool applied, closes;
    } cases[] = {{u"buttonCancel", false, false}, {u"buttonNo", false, true}, {u"buttonYes", true, true}};
    Configure();
    for (const auto& each : cases) {
        for (PageScript& page : scripts) page.calls.clear();
        ASSERT_TRUE(Open());
        // Drops the notices of the opening and of the case before, so the counts below belong to
        // one case.
        frame->Take();
        Change(1);
        frame->dialogAnswer = each.answer;
        Click(IDCANCEL);
        EXPECT_EQ(Count("UserDialog"), 1);
        // The bool is compared as a number: one request if the case closes, none if it does not.
        EXPECT_EQ(Count("CloseActiveXControlRequest"), each.closes);
        EXPECT_EQ(scripts[1].dirty, !each.applied);
        frame->dialogAnswer = u"buttonNo";
        EXPECT_TRUE(Release());
        // After No or Yes the answer still holds when the control is released, so the count stays
        // 1. After Cancel nothing was decided, so Release asks again and the count is 2.
        EXPECT_EQ(Count("UserDialog"), each.closes ? 1 : 2) << "nobody is asked twice";
        // After Cancel or No the script is still dirty. Without this the next case would open with
        // a changed page.
        scripts[1].dirty = false;
    }
}

// The answer was Yes: the changes are not thrown away because one of them is wrong.
TEST_F(Buttons, ReleaseIsRefusedWhenAPageCannotBeApplied) {
    Configure();
    ASSERT_TRUE(Open());
    MoveWindow(host, 0, 0, 900, 120, TRUE);  // no room for the buttons
    Change(1);
    scripts[1].apply = [] { return E_FAIL; };
    frame->dialogAnswer = u"buttonYes";
    EXPECT_FALSE(Release());
    // PrepareToRelease of a page clears bound, so a page that is still bound shows that the
    // refusal came before any page was let go.
    EXPECT_TRUE(scripts[1].dirty && scripts[1].bound);

    // A frame that keeps the control open has the user asked again.
    frame->closesUserInterfaces = false;
    frame->dialogAnswer = u"buttonNo";
    MoveWindow(host, 0, 0, 900, 700, TRUE);
    Click(IDCANCEL);
    frame->dialogAnswer = u"buttonCancel";
    // The No given to the Cancel button was for a closing that did not happen. It must not count
    // here: the new question gets Cancel, and the control stays.
    EXPECT_FALSE(Release());
    frame->dialogAnswer = u"buttonNo";
    EXPECT_TRUE(Release());
}

// All pages together are one change of the data set: its relations see it as a whole.
TEST_F(Buttons, RelationsRunAfterTheLastPage) {
    constexpr DWORD kFunction = 862, kPoint = 348,
                    kCount = 345;  // a characteristic in force locks its points
    Configure();
    ASSERT_TRUE(Open());
    // The value stands before the id: parameter 345 becomes 4.
    SetParamValueInt(parameters, 4, kCount);
    const auto isEditable = [&] {
        DWORD status = 0;
        parameters->GetParameterInfoById(kPoint, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr,
                                         &status);
        return (status & PS_MODIFIABLE) != 0;
    };
    ASSERT_TRUE(isEditable());
    bool editable = false;
    Change(1);
    Change(2);
    // Page 1 puts the characteristic in force, which would lock the point at once if the relations
    // ran after each page.
    scripts[1].apply = [&] { return SetParamValueInt(parameters, 4, kFunction); };
    // Page 2 is applied second and looks at the point in the middle of the change. It must still
    // be modifiable there, and locked once Click has returned.
    scripts[2].apply = [&] {
        editable = isEditable();
        return S_OK;
    };
    Click(IDC_APPLY);
    EXPECT_TRUE(editable);
    EXPECT_FALSE(isEditable());
    EXPECT_TRUE(Release());
}

TEST_F(Buttons, NothingIsStoredWithoutTheLockOfTheDataSet) {
    Configure();
    // Set before Open, because the control asks the frame for the lock while it opens.
    frame->locksDataSet = false;
    ASSERT_TRUE(Open());
    scripts[1].dirty = true;
    Click(IDOK);
    EXPECT_THAT(scripts[1].calls, Not(Contains("apply")));
    EXPECT_EQ(Count("CloseActiveXControlRequest"), 0);
    // The page is still dirty, so the release brings the question. No lets the control go with
    // nothing stored.
    frame->dialogAnswer = u"buttonNo";
    EXPECT_TRUE(Release());
}

// The frame closes the control inside a call of the upload, or inside the notice before the next one: these
// go on only when the control has answered.
TEST_F(Buttons, NothingWaitsForATransferThatWaitsForIt) {
    Connect();
    ASSERT_TRUE(Open());
    Change(1);
    frame->dialogAnswer = u"buttonYes";
    const auto upload = [&](const char16_t* id) {
        VARIANT_BOOL accepted = VARIANT_FALSE;
        dtm.As<IDtmOnlineParameter>()->UploadRequest(CComBSTR(id), nullptr, &accepted);
        EXPECT_TRUE(accepted);
    };
    const auto answer = channel->answer;
    int refused = 0;
    // The first request of the upload tries to release the control from inside the call. Waiting
    // for the upload here would never end, as the upload waits for this answer, so Release has to
    // refuse.
    channel->answer = [&](int command, const std::string& data) {
        if (refused == 0) {
            // Counted before Release, so that a request arriving meanwhile does not try a second
            // time.
            ++refused;
            EXPECT_FALSE(Release());
        }
        return answer(command, data);
    };
    // The second attempt comes between two transfers: the notice that the first has finished
    // starts another and releases at once. The counter lets this happen only once.
    frame->react = [&](const std::string& notice) {
        if (!notice.starts_with("OnUploadFinished(first") || refused != 1) return;
        ++refused;
        upload(u"second");
        EXPECT_FALSE(Release());
    };
    upload(u"first");
    EXPECT_TRUE(frame->WaitFor("OnUploadFinished(second"));
    EXPECT_EQ(refused, 2);
    // The answer was Yes both times, yet nothing was applied while the release was refused. The
    // Release after both uploads stores the change.
    EXPECT_TRUE(scripts[1].dirty);
    EXPECT_TRUE(Release());
    EXPECT_FALSE(scripts[1].dirty);
}

// Another device's DTM waits inside a call of the frame.
TEST_F(Buttons, ACallOfAnotherDeviceHoldsUpNoTransfer) {
    Connect();
    ASSERT_TRUE(Open());
    Change(1);
    frame->dialogAnswer = u"buttonYes";
    const auto upload = [](const DtmInstance& device) {
        VARIANT_BOOL accepted = VARIANT_FALSE;
        device.As<IDtmOnlineParameter>()->UploadRequest(CComBSTR(u"U"), nullptr, &accepted);
        EXPECT_TRUE(accepted);
    };
    const auto otherFrame = ScriptedFrame::Create();
    const auto otherChannel = ScriptedChannel::Create();
    DtmInstance other(CLSID_Tervin_Dn7, otherFrame, u"P2");
    ASSERT_TRUE(other.CreateConfigured() && other.SetCommunication(otherChannel));
    // While the other device waits for this answer, the first DTM starts an upload and its control
    // is released. That must succeed and store the change, because the call that is held up
    // belongs to another line.
    otherChannel->answer = [&](int command, const std::string& data) {
        if (control && command != 0) {
            upload(dtm);
            EXPECT_TRUE(Release());
        }
        // The second device borrows the answers of the first one's channel.
        return channel->answer(command, data);
    };
    upload(other);
    EXPECT_TRUE(otherFrame->WaitFor("OnUploadFinished(U"));
    EXPECT_TRUE(frame->Has("OnUploadFinished(U"));
    EXPECT_FALSE(scripts[1].dirty);
    VARIANT_BOOL done = VARIANT_FALSE;
    // This test made the second device, so it also ends it: first the communication, then the DTM.
    other.dtm->PrepareToReleaseCommunication(&done);
    EXPECT_TRUE(done && otherFrame->WaitFor("OnPreparedToReleaseCommunication"));
    EXPECT_TRUE(other.ReleaseCommunication() && other.PrepareToRelease());
}
