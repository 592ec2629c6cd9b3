// The status line, told what the frame of the pages tells it.

#include "tests/displays/display_fixture.h"
#include "toolkit/include/interfaces/Translation.h"

using testing::Contains;

namespace {

// Knows one text.
class Dictionary : public CComObjectRootEx<CComSingleThreadModel>, public IDispatchImpl<IqoFdtTranslation> {
public:
    BEGIN_COM_MAP(Dictionary)
    COM_INTERFACE_ENTRY(IqoFdtTranslation)
    END_COM_MAP()

    HRESULT Translate(BSTR path, BSTR* text, VARIANT_BOOL* found) override {
        *found =
            ViewOf(path) == u"localization/StringList/StatusControl_Online" ? VARIANT_TRUE : VARIANT_FALSE;
        // A path that is not known comes back as its own text, with found still VARIANT_FALSE, so
        // the caller must go by found and not by the text.
        return CComBSTR(*found ? u"Verbunden" : path).CopyTo(text);
    }
    HRESULT GetSupportedLanguageCount(LONG*) override { return E_NOTIMPL; }
    HRESULT GetSupportedLanguageByIndex(LONG, LCID*) override { return E_NOTIMPL; }
    HRESULT SelectLanguage(LCID, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT SetLanguageDocument(BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT HasTranslationNode(BSTR, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT GetTranslation(BSTR, BSTR, BSTR*, VARIANT_BOOL*) override { return E_NOTIMPL; }
    HRESULT AddFunctionTranslation(LONG, BSTR) override { return E_NOTIMPL; }
};

}  // namespace

// Shows the control in a window of 777 by 24 and talks to it through its COM interface. What comes
// of the calls is read back from the window with Texts and Drawn.
class StatusControl : public DisplayTest {
protected:
    void SetUp() override {
        DisplayTest::SetUp();
        host = Show(CLSID_StatusControl, 777, 24);
        status = In<IqoFdtStatusControl>(host);
        ASSERT_TRUE(status);
    }
    void TearDown() override {
        // Let go of the control before the base class clears up, so that no reference outlives
        // that.
        status.Release();
        DisplayTest::TearDown();
    }
    // Gives the progress field an empty text for the value 0 and "Upload in Progress" with a tip
    // for 12345. ShowsProgress counts on both.
    void SetUpProgress() {
        const CComBSTR none(u""), text(u"Upload in Progress"), tip(u"Please wait.");
        status->AddField(kStatusProgress, 7);
        status->SetBlinking(kStatusProgress, 2, 250, 0);
        status->SetValueText(kStatusProgress, 0, 0, 0, none, none);
        status->SetValueText(kStatusProgress, 12345, 0, 0, text, tip);
    }

    HWND host = nullptr;
    CComPtr<IqoFdtStatusControl> status;
};

TEST_F(StatusControl, ShowsItsFields) {
    status->SetStatus(kStatusDtmState, 2);  // before the set-up
    status->SetStatus(kStatusMode, 8);
    SetUpProgress();
    EXPECT_THAT(Texts(host), Contains("Online"));
    EXPECT_THAT(Texts(host), Contains("Online parameters, locked"));

    CComObject<Dictionary>* made = nullptr;
    CComObject<Dictionary>::CreateInstance(&made);
    // CreateInstance hands out an object with a count of zero, so this pointer holds the first
    // reference.
    const CComPtr<CComObject<Dictionary>> dictionary(made);
    VARIANT_BOOL done = VARIANT_FALSE;
    EXPECT_EQ(status->Translate(dictionary, &done), S_OK);
    // One reference is the one held here: the control must not keep the dictionary after
    // Translate.
    EXPECT_EQ(dictionary->m_dwRef, 1);
    EXPECT_THAT(Texts(host), Contains("Verbunden"));
    // The dictionary does not know this text, which must stay as it was instead of turning into
    // its path.
    EXPECT_THAT(Texts(host), Contains("Online parameters, locked"));
}

TEST_F(StatusControl, TellsWhatApplyDoes) {
    status->SetStatus(kStatusImmediateWrite, 2);
    status->SetStatus(kStatusMode, 4);
    EXPECT_THAT(Texts(host), Contains("Writes on Apply"));
    // The immediate write is still set to 2. The mode alone turns the text from writing to
    // storing.
    status->SetStatus(kStatusMode, 1);
    EXPECT_THAT(Texts(host), Contains("Stores on Apply"));
}

TEST_F(StatusControl, ShowsProgress) {
    // Taken before the field exists, so a row without text demands that the field leaves nothing
    // behind, not even an empty entry.
    const std::vector<std::string> idle = Texts(host);
    SetUpProgress();
    // The order counts: each row without text follows one with text, so it also shows that the old
    // text goes away. 45 is shown as a percentage, and 255 ends up at "100 %".
    const struct {
        LONG value;
        const char* text;  // null: nothing is going on
    } rows[] = {{12345, "Upload in Progress"},
                {0, nullptr},
                {102, "Please wait"},
                {1, "Please wait"},
                {45, "45 %"},
                {255, "100 %"},
                {101, nullptr}};
    for (const auto& row : rows) {
        status->SetStatus(kStatusProgress, row.value);
        if (row.text)
            EXPECT_EQ(Texts(host).back(), row.text);
        else
            EXPECT_EQ(Texts(host), idle);
    }
    // The last row left nothing on show, so the text is set again to have something that blinks.
    status->SetStatus(kStatusProgress, 12345);
    EXPECT_EQ(Drawn(host).back().blinkTime, 250);
}
