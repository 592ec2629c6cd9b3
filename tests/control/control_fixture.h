/*
 * Opens a parameterization control in a window on a DTM and gives it three pages whose answers the
 * test decides. The shared list scripts joins both sides: a page reads its entry anew at each call
 * and notes there what it was asked, so a test can change the behaviour while the control is open.
 * ControlTest registers the control and the pages with COM and fills the list afresh before each
 * test. Pages can be changed only after opening, because the site they report to is null until
 * then.
 */
#pragma once

// The parameterization control on a DTM of the Dn7, with pages that do what a test tells them.

#include "platform/window/log.h"
#include "platform/window/property_page.h"
#include "tests/dn7/device_fixture.h"
#include "tests/toolkit/fixtures/WindowOf.h"
#include "toolkit/include/DtmRegistration.h"
#include "toolkit/include/ParameterizationControl.h"

inline constexpr CLSID CLSID_TestControl = MakeGuid("0D0F1B2A-51C0-4F0A-9B0B-0C8E1C7B1F00");
// The position of an id is the page number, which is also the index into scripts. The same ids
// stand as text in kTestPages, and both lists have to agree.
inline constexpr CLSID kPageClasses[] = {MakeGuid("0D0F1B2A-51C0-4F0A-9B0B-0C8E1C7B1F01"),
                                         MakeGuid("0D0F1B2A-51C0-4F0A-9B0B-0C8E1C7B1F02"),
                                         MakeGuid("0D0F1B2A-51C0-4F0A-9B0B-0C8E1C7B1F03")};
// Gives each id an object of its own, whose address CComCoClass can take as a template argument.
template <int number>
inline constexpr CLSID kPageClass = kPageClasses[number];
inline constexpr int IDD_TEST_PAGE = 1, IDC_FIELD = 10;

// What a page did and does, by page number.
struct PageScript {
    std::string title;
    // IsPageDirty answers with this. Apply clears it on S_OK only, so a page that refuses stays
    // changed.
    bool dirty = false;
    std::function<HRESULT()> apply = [] { return S_OK; };
    // Runs after the window has been shown or hidden, with false for hidden.
    std::function<void(bool shown)> onShow = [](bool) {};
    // With false, Init still returns S_OK but reports that it is not done, which is how a page
    // declines to open.
    bool opens = true;
    // The mark of the page in the tree, one of the PageTree values; GetActiveXInformation hands it
    // out.
    int state = 0;
    // Set by an Init that succeeds with a function call and cleared by PrepareToRelease, so it
    // tells whether the control still holds the page.
    bool bound = false;
    bool online = false;
    std::vector<std::string> calls;
    // A plain pointer without a reference, overwritten by each SetPageSite; after a release it is
    // null again.
    IPropertyPageSite* site = nullptr;
    HWND window = nullptr;
};
inline std::vector<PageScript> scripts;

template <int number>
class ScriptedPage : public CComObjectRootEx<CComSingleThreadModel>,
                     public PropertyPage,
                     public IDispatchImpl<IDevicePage>,
                     public IDispatchImpl<IqoFdtPropertyPageControl>,
                     public IDispatchImpl<IqoFdtActiveXInfo>,
                     public CComCoClass<ScriptedPage<number>, &kPageClass<number>> {
public:
    BEGIN_COM_MAP(ScriptedPage)
    COM_INTERFACE_ENTRY(IPropertyPage)
    COM_INTERFACE_ENTRY(IDevicePage)
    COM_INTERFACE_ENTRY(IqoFdtPropertyPageControl)
    COM_INTERFACE_ENTRY(IqoFdtActiveXInfo)
    END_COM_MAP()

    HRESULT SetPageSite(IPropertyPageSite* site) override {
        Script().site = site;
        return PropertyPage::SetPageSite(site);
    }
    HRESULT GetPageInfo(PROPPAGEINFO* info) override {
        const HRESULT result = PropertyPage::GetPageInfo(info);
        // Replaces the title from the base class by the one in the script. It is read at each
        // call, so a new title takes effect when the control asks again, as after a change of
        // language.
        info->pszTitle = CopyToTaskMemory(ToUtf16(Script().title));
        return result;
    }
    HRESULT Show(UINT command) override {
        Script().calls.push_back(command == SW_HIDE ? "hide" : "show");
        Script().window = m_hWnd;
        const HRESULT result = PropertyPage::Show(command);
        Script().onShow(command != SW_HIDE);
        return result;
    }
    HRESULT IsPageDirty() override { return Script().dirty ? S_OK : S_FALSE; }
    HRESULT Apply() override {
        Script().calls.push_back("apply");
        const HRESULT result = Script().apply();
        // Any other result, S_FALSE included, leaves the page dirty.
        if (result == S_OK) Script().dirty = false;
        return result;
    }

    HRESULT SetOnlineMode(LONG online) override {
        Script().online = online;
        return S_OK;
    }
    HRESULT ResizePage() override { return S_OK; }

    HRESULT Init(BSTR functionCall, IUnknown*, VARIANT_BOOL* done) override {
        *done = Script().opens ? VARIANT_TRUE : VARIANT_FALSE;
        if (functionCall && Script().opens) Script().bound = true;
        return S_OK;
    }
    HRESULT PrepareToRelease(VARIANT_BOOL* done) override {
        Script().bound = false;
        *done = VARIANT_TRUE;
        return S_OK;
    }

    HRESULT GetActiveXInformation(VARIANT, VARIANT* info) override {
        return CComVariant(static_cast<ULONG>(Script().state)).Detach(info);
    }
    HRESULT SetActiveXInformation(VARIANT, VARIANT) override { return S_OK; }
    HRESULT SetContainer(IUnknown*) override { return S_OK; }

protected:
    HINSTANCE Module() const override { return ThisModule().Instance(); }
    int TemplateId() const override { return IDD_TEST_PAGE; }

private:
    static PageScript& Script() { return scripts[number]; }
};

inline constexpr pages::PageDef kTestPage{.word = "test", .width = 300, .height = 200};
inline constexpr pages::PageEntry kTestPages[] = {
    {&kTestPage, "0D0F1B2A-51C0-4F0A-9B0B-0C8E1C7B1F01", "", "", 0},
    {&kTestPage, "0D0F1B2A-51C0-4F0A-9B0B-0C8E1C7B1F02", "", "", 1},
    {&kTestPage, "0D0F1B2A-51C0-4F0A-9B0B-0C8E1C7B1F03", "", "", 2},
};

class CTestControl : public ParameterizationControl, public CComCoClass<CTestControl, &CLSID_TestControl> {
public:
    CTestControl() : ParameterizationControl(dn7::Profile(), kTestPages) {}
};

// Registers a class factory for as long as the object lives, so that COM can create the class
// without an entry in the registry.
template <class Class>
class LocalClass {
public:
    LocalClass() { CoRegisterClassObject(Class::GetObjectCLSID(), &m_factory, CLSCTX_ALL, 0, &m_cookie); }
    // Revoked before the members are destroyed, so COM never holds a factory that is gone.
    ~LocalClass() { CoRevokeClassObject(m_cookie); }

private:
    CComClassFactory m_factory{&CreateComObject<Class>, moduleLocks};
    DWORD m_cookie = 0;
};

class ControlTest : public WindowOf<Dn7Test> {
protected:
    ControlTest() : WindowOf(CLSID_TestControl) {
        static const DialogTemplate dialogs[] = {
            {IDD_TEST_PAGE, 300, 200, 0x40000040, kFields, "", WS_EX_CONTROLPARENT}};
        AddModuleDialogs(ThisModule().Instance(), dialogs);
        AddModuleResources(ThisModule().Instance(), dn7::Tables().texts, StatusPictures());
        // The list outlives a single test, so it is filled with fresh entries here; otherwise
        // calls and flags of the test before would remain.
        scripts.assign(3, {});
        scripts[0].title = "Device";
        // The part before the backslash is the branch of the tree: Tag and Units both hang below
        // Settings, while Device stands at the top.
        scripts[1].title = "Settings\\Tag";
        scripts[2].title = "Settings\\Units";
    }

    // Acts like an edit by the user: first the page is dirty, then its site hears of it, so the
    // control finds the new state when it asks. The control must be open, since site is null
    // before.
    void Change(int page) {
        scripts[static_cast<size_t>(page)].dirty = true;
        scripts[static_cast<size_t>(page)].site->OnStatusChange(PROPPAGESTATUS_DIRTY);
    }

private:
    static constexpr DialogItem kFields[] = {
        {"Edit", IDC_FIELD, "", WS_VISIBLE | WS_TABSTOP, 10, 10, 100, 12}};

    const LocalClass<CTestControl> m_control;
    const LocalClass<ScriptedPage<0>> m_first;
    const LocalClass<ScriptedPage<1>> m_second;
    const LocalClass<ScriptedPage<2>> m_third;
};
