#pragma once

// Pages of the Dn7 in a window, bound to a DTM.

#include <algorithm>

#include "Tervin Dn7/interfaces.h"
#include "platform/window/controls.h"
#include "platform/window/input.h"
#include "platform/window/ole.h"
#include "tests/dn7/device_fixture.h"
#include "toolkit/include/FunctionMenu.h"
#include "toolkit/include/interfaces/Device.h"
#include "toolkit/include/interfaces/UserInterfaces.h"
#include "toolkit/include/qoFDT_ValueLists.h"

// Writes down what the page tells it.
class PageSite : public CComObjectRootEx<CComSingleThreadModel>,
                 public IPropertyPageSite,
                 public IDispatchImpl<IOnlineParameterize, OnlineParameterizeNames> {
public:
    BEGIN_COM_MAP(PageSite)
    COM_INTERFACE_ENTRY(IPropertyPageSite)
    COM_INTERFACE_ENTRY(IOnlineParameterize)
    END_COM_MAP()

    HRESULT OnStatusChange(DWORD flags) override {
        notices.push_back(flags);
        if (react) react(flags);
        return S_OK;
    }
    HRESULT GetLocaleID(LCID*) override { return E_NOTIMPL; }
    HRESULT GetPageContainer(IUnknown**) override { return E_NOTIMPL; }
    HRESULT TranslateAccelerator(MSG*) override { return S_FALSE; }
    HRESULT ChangedDataset(LONG command, LONG transaction, LONG parameter) override {
        writes.push_back(std::to_string(command) + "/" + std::to_string(transaction) + " " +
                         std::to_string(parameter));
        return S_OK;
    }
    HRESULT SetTreeRoot() override { return S_OK; }

    std::vector<DWORD> notices;
    std::vector<std::string> writes;
    std::function<void(DWORD)> react;
};

class PageTest : public Dn7Test {
protected:
    struct Page {
        HWND Control(int id) const { return GetDlgItem(GetWindow(window, GW_CHILD), id); }
        std::string Text(int id) const { return ToUtf8(WindowText(Control(id))); }
        // As a person does.
        void Type(int id, std::string_view text) const {
            SendMessageA(Control(id), EM_SETSEL, 0, -1);
            SetWindowTextW(Control(id), ToUtf16(text));
        }
        void Pick(int id, int item) const {
            InputControl(Control(id), INPUT_PICK, static_cast<WPARAM>(item));
            Serve();
        }
        void Pick(int id, const char* text) const {
            const LRESULT item = SendMessageA(Control(id), CB_FINDSTRINGEXACT, static_cast<WPARAM>(-1),
                                              reinterpret_cast<LPARAM>(text));
            ASSERT_GE(item, 0) << text;
            Pick(id, static_cast<int>(item));
        }
        bool IsDirty() const { return object->IsPageDirty() == S_OK; }
        HRESULT Message(DWORD id, const CComVariant& data) const {
            return CComQIPtr<IqoFdtActiveX4>(object)->ActiveXMessage(CComVariant(id), data);
        }

        CComPtr<IPropertyPage> object;
        CComPtr<CComObject<PageSite>> site;
        HWND window = nullptr;
    };

    PageTest() { EXPECT_EQ(RegisterLibrary(LIBRARY_FOLDER "/TervinDisplays.so"), S_OK); }
    void TearDown() override {
        for (const Page& page : std::exchange(m_pages, {})) Close(page);
        Dn7Test::TearDown();
    }

    static void Serve() {
        MSG message;
        while (PeekMessageA(&message, nullptr, 0, 0, PM_REMOVE)) HandleMessage(message);
    }

    // By the word of its class, as the control opens it.
    Page Open(std::string_view word, bool online = false) {
        const auto classes = dn7::PageClasses();
        const auto entry =
            std::ranges::find_if(classes, [&](const auto& each) { return each.page->word == word; });
        Page page;
        if (entry == classes.end() || FAILED(page.object.CoCreateInstance(*GuidFromText(entry->classId)))) {
            ADD_FAILURE() << "no page " << word;
            return page;
        }
        CComObject<PageSite>* site = nullptr;
        CComObject<PageSite>::CreateInstance(&site);
        page.site = site;
        page.object->SetPageSite(site);
        CComQIPtr<IDevicePage>(page.object)->SetOnlineMode(online);
        const RECT place{0, 0, 700, 500};
        page.window = CreateWindowExA(0, "Window", "", WS_POPUP | WS_VISIBLE, 0, 0, 700, 500, nullptr, 0,
                                      nullptr, nullptr);
        page.object->Activate(page.window, &place, TRUE);
        VARIANT_BOOL done = VARIANT_FALSE;
        EXPECT_EQ(CComQIPtr<IqoFdtPropertyPageControl>(page.object)
                      ->Init(CreateFunctionCallDoc(online ? 3 : 2), dtm.dtm, &done),
                  S_OK);
        page.object->Show(SW_SHOW);
        m_pages.push_back(page);
        return page;
    }

    CComVariant Stored(DWORD id) {
        CComVariant value;
        parameters->GetParameterValue(CComVariant(id), &value);
        return value;
    }
    void Store(DWORD id, const CComVariant& value) { parameters->SetParameterValue(CComVariant(id), value); }

    // As the control closes it.
    static void Release(const Page& page) {
        VARIANT_BOOL done = VARIANT_FALSE;
        page.object->Show(SW_HIDE);
        CComQIPtr<IqoFdtPropertyPageControl>(page.object)->PrepareToRelease(&done);
        page.object->Deactivate();
    }

private:
    static void Close(const Page& page) {
        Release(page);
        page.object->SetPageSite(nullptr);
        DestroyWindow(page.window);
    }

    std::vector<Page> m_pages;
};
