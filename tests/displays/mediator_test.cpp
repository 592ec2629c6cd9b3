// The message mediator beside the accelerators of a frame.

#include "platform/window/ole.h"
#include "tests/displays/display_fixture.h"

namespace {

// Listens to the mediator and passes each question to a function, which a test can replace while
// the sink stays connected. S_OK takes the message and S_FALSE lets it go on.
class Sink : public CComObjectRootEx<CComSingleThreadModel>, public IDispatchImpl<_IMessageMediatorEvents> {
public:
    BEGIN_COM_MAP(Sink)
    COM_INTERFACE_ENTRY(_IMessageMediatorEvents)
    END_COM_MAP()

    HRESULT PreTranslateMessage(MSG* message) override { return answer(message); }
    std::function<HRESULT(MSG*)> answer;
};

}  // namespace

// An edit control in a dialog whose messages can be handled in two ways: by this fixture as a
// message filter and by the sink through the mediator. Both call IsDialogMessageA, so a letter
// handled by both would show up twice.
class Mediator : public DisplayTest, public MessageFilter {
protected:
    void SetUp() override {
        DisplayTest::SetUp();
        AddMessageFilter(*this, false);
        edit = Add("Edit", 1);
        SetFocus(edit);
        Pump();
        ASSERT_EQ(mediator.CoCreateInstance(CLSID_MessageMediator), S_OK);
        CComObject<Sink>::CreateInstance(&sink.p);
        // CreateInstance leaves the count at 0; this reference is the one that the smart pointer
        // gives back.
        sink->AddRef();
        sink->answer = [this](MSG* message) { return IsDialogMessageA(m_hWnd, message) ? S_OK : S_FALSE; };
        ASSERT_EQ(AtlAdvise(mediator, sink, __uuidof(_IMessageMediatorEvents), &cookie), S_OK);
    }
    void TearDown() override {
        RemoveMessageFilter(*this);
        mediator.Release();
        DisplayTest::TearDown();
        // The fixture's own reference is the last one: the mediator must drop its sinks when it
        // goes, even if nobody has called AtlUnadvise.
        EXPECT_EQ(sink->m_dwRef, 1);
    }
    // The accelerators: what a frame asks of the active control.
    bool PreTranslateMessage(MSG& message) override { return IsDialogMessageA(m_hWnd, &message); }

    std::string Type(std::u16string_view text) {
        // Emptied first, so the result holds just what this call has typed.
        SetWindowTextA(edit, "");
        TypeText(text);
        Pump();
        return TextOf(edit);
    }

    HWND edit = nullptr;
    CComPtr<IMessageMediator> mediator;
    CComPtr<CComObject<Sink>> sink;
    DWORD cookie = 0;
};

TEST_F(Mediator, TypesEachLetterOnce) {
    mediator->Start();
    // A second Start must not deliver the letter a second time, and one Stop is enough to end
    // both.
    mediator->Start();
    EXPECT_EQ(Type(u"a"), "a");
    mediator->Stop();
    EXPECT_EQ(Type(u"a"), "a");
}

TEST_F(Mediator, DropsWhatASinkTakes) {
    int seen = 0;
    sink->answer = [&](MSG*) {
        ++seen;
        return S_OK;
    };
    EXPECT_EQ(Type(u"a"), "a");  // not started yet
    EXPECT_EQ(seen, 0);
    mediator->Start();
    EXPECT_EQ(Type(u"a"), "");
    EXPECT_GT(seen, 0);
    sink->answer = [](MSG*) { return S_FALSE; };
    EXPECT_EQ(Type(u"a"), "a");
    EXPECT_EQ(AtlUnadvise(mediator, __uuidof(_IMessageMediatorEvents), cookie), S_OK);
    // The cookie is used up by the first call.
    EXPECT_FALSE(SUCCEEDED(AtlUnadvise(mediator, __uuidof(_IMessageMediatorEvents), cookie)));
    EXPECT_EQ(sink->m_dwRef, 1);
}

// A key can close the window that listens.
TEST_F(Mediator, CanEndWhileItIsAsked) {
    mediator->Start();
    // Runs inside the mediator's own call and gives up the fixture's last reference to it. The
    // mediator has to survive until the answer is back, and the letter must still arrive.
    sink->answer = [this](MSG*) {
        // Another message may ask again when the pointer is already empty.
        if (mediator) {
            mediator->Stop();
            AtlUnadvise(mediator, __uuidof(_IMessageMediatorEvents), cookie);
            mediator.Release();
        }
        return S_FALSE;
    };
    EXPECT_EQ(Type(u"a"), "a");
}
