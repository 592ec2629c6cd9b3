// A page's life: made from its record, bound to a DTM, given a window, released.

#include <algorithm>

#include "platform/window/controls.h"
#include "toolkit/include/DevicePage.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/values/qoFDT_InvokeId.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using pages::Access;

namespace {

constexpr LONG kInsideAnother = 1;  // how a page registers itself with the DTM
constexpr DWORD kAllBits = 0xFFFFFFFF;

DWORD MaskOf(Access access) {
    switch (access) {
        case Access::ReadOnly:
            return kAllBits & ~PS_MODIFIABLE;
        case Access::CommandInput:
            return kAllBits & ~ENTRY_COMMAND_INPUT;
        case Access::Fixed:
            return 0;
        default:
            return kAllBits;
    }
}

}  // namespace

void DevicePage::Use(const PageModel& model) {
    m_model = &model;
    for (const pages::ParamRow& row : model.params)
        m_entries.push_back({.row = &row,
                             .status = row.details.access == Access::CommandInput ? ENTRY_COMMAND_INPUT : 0,
                             .mask = MaskOf(row.details.access),
                             .form = {}});
    m_dynamic = model.dynamic;
    m_cyclic = model.cyclic;
    m_dwTitleID = model.page.titleId;
    m_dwHelpFileID = model.page.titleId + 1;
    m_dwDocStringID = model.page.titleId + 2;
    CreateInvokeId(&m_invokeId);
}

HRESULT DevicePage::AnswerOwnInterface(void* object, REFIID iid, void** out, DWORD_PTR) {
    DevicePage& page = *static_cast<DevicePage*>(object);
    if (iid != page.m_model->interfaceId) return S_FALSE;
    return CComPtr<IDevicePage>(&page).CopyTo(reinterpret_cast<IDevicePage**>(out));
}

HRESULT DevicePage::AnswerTranslation(void* object, REFIID iid, void** out, DWORD_PTR) {
    const CComPtr<IUnknown> dtm(static_cast<DevicePage*>(object)->m_dtmObject);
    return dtm ? dtm->QueryInterface(iid, out) : E_NOINTERFACE;
}

// --- Bound to a DTM ---------------------------------------------------------------------------------------

// Without a function call the page only gets to know the DTM, for its title.
HRESULT DevicePage::Init(BSTR functionCall, IUnknown* dtm, VARIANT_BOOL* done) {
    if (!done) return E_POINTER;
    *done = VARIANT_FALSE;
    if (!dtm) return S_FALSE;
    return Guarded([&]() -> HRESULT {
        const CComPtr<IPropertyPage> alive(this);
        m_dtmObject = dtm;
        if (!functionCall) {
            m_dtm = CComQIPtr<IqoFdtParameterHandler4>(dtm);
            *done = VARIANT_TRUE;
            return S_OK;
        }
        CComPtr<IXMLDOMDocument2> document;
        const CComQIPtr<IqoFdtActiveXManagement> management(dtm);
        if (!management || !TryCreateXmlDocument(functionCall, &document)) return S_FALSE;
        m_registered = true;
        VARIANT_BOOL bound = VARIANT_FALSE;
        if (management->SetActiveX(m_invokeId, static_cast<IDevicePage*>(this), kInsideAnother) == S_OK &&
            SUCCEEDED(ActiveX_Initialize(dtm, &bound)) && bound) {
            *done = VARIANT_TRUE;
            return S_OK;
        }
        PrepareToRelease(&bound);
        return S_FALSE;
    });
}

HRESULT DevicePage::PrepareToRelease(VARIANT_BOOL* done) {
    if (!done) return E_POINTER;
    *done = VARIANT_FALSE;
    return Guarded([&]() -> HRESULT {
        const CComPtr<IPropertyPage> alive(this);
        // The window was taken away as it was: pages end what they have begun when they are hidden.
        if (m_shown) OnShowWindow(false);
        VARIANT_BOOL released = VARIANT_FALSE;
        ActiveX_Release(&released);
        const CComPtr<IUnknown> dtm = std::move(m_dtmObject);
        const CComQIPtr<IqoFdtActiveXManagement> management(dtm);
        if (std::exchange(m_registered, false) && management &&
            FAILED(management->ReleaseActiveX(m_invokeId)))
            return S_FALSE;
        *done = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT DevicePage::ActiveX_Initialize(IUnknown* dtm, VARIANT_BOOL* done) {
    if (!done || !dtm) return E_POINTER;
    *done = VARIANT_FALSE;
    return Guarded([&] {
        const CComPtr<IPropertyPage> alive(this);
        m_info.Release();
        m_dtm.Release();
        const HRESULT result = CComPtr<IUnknown>(dtm).QueryInterface(&m_dtm);
        if (FAILED(result)) return result;
        if (!m_dtmObject) m_dtmObject = dtm;
        m_info = CComQIPtr<IqoFdtParameterInfo>(dtm);
        ConnectDisplays();
        GetAllParamsFromDataSet();
        PlaceRows();
        OnLanguageChanged(m_language);
        UpdateWriteAccess();
        *done = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT DevicePage::ActiveX_Release(VARIANT_BOOL* done) {
    if (!done) return E_POINTER;
    return Guarded([&] {
        for (Entry& entry : m_entries) DestroyWindow(std::exchange(entry.statusIcon, nullptr));
        for (const auto& [number, icon] : std::exchange(m_icons, {})) DestroyIcon(icon);
        m_tooltips.Clear();
        ReleaseDisplays();
        m_info.Release();
        m_dtm.Release();
        *done = VARIANT_TRUE;
        return S_OK;
    });
}

// --- Window -----------------------------------------------------------------------------------------------

HRESULT DevicePage::Activate(HWND parent, const RECT* place, BOOL modal) {
    const HRESULT result = PropertyPage::Activate(parent, place, modal);
    if (FAILED(result)) return result;
    for (const DialogItem& item : m_model->items)  // explanations lie on the page, not in a field
        if (std::string_view(item.className) == "RichEdit20A")
            SendMessageA(Control(item.id), EM_SETBKGNDCOLOR, 0, GetSysColor(COLOR_BTNFACE));
    if (!m_info) return S_OK;
    // It was bound before it had controls.
    VARIANT_BOOL done = VARIANT_FALSE;
    return ActiveX_Initialize(m_dtmObject, &done);
}

HRESULT DevicePage::Deactivate() {
    m_tooltips.Clear();
    for (Entry& entry : m_entries) entry.statusIcon = nullptr;
    return PropertyPage::Deactivate();
}

LRESULT DevicePage::OnShow(UINT, WPARAM shown, LPARAM, BOOL& handled) {
    OnShowWindow(shown);
    handled = FALSE;
    return 0;
}

// It stays a part of the frame's tab order.
LRESULT DevicePage::OnStyleChanging(UINT, WPARAM which, LPARAM change, BOOL& handled) {
    if (static_cast<int>(which) == GWL_EXSTYLE)
        reinterpret_cast<STYLESTRUCT*>(change)->styleNew |= WS_EX_CONTROLPARENT;
    handled = FALSE;
    return 0;
}

SIZE DevicePage::FillArea() {
    PROPPAGEINFO info{};
    RECT area{};
    if (SUCCEEDED(GetPageInfo(&info))) FreePageInfo(info);
    GetClientRect(GetParent(m_hWnd), &area);
    const SIZE size{std::max(info.size.cx, area.right), std::max(info.size.cy, area.bottom)};
    SetWindowPos(m_hWnd, nullptr, 0, 0, size.cx, size.cy, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
    return size;
}

void DevicePage::SetText(int control, std::u16string_view text) {
    const ScopedValue displaying(m_displaying, true);
    SetWindowTextW(Control(control), text);
}

void DevicePage::TellSite(DWORD notice) {
    if (const CComPtr<IPropertyPageSite> site(m_pPageSite); site) site->OnStatusChange(notice);
}

HRESULT DevicePage::SendDtmMessage(DWORD event, const CComVariant& data) {
    const CComQIPtr<IqoFdtDtmEvents> events(m_dtm);
    return events ? events->OnDtmEvent(CComVariant(event), data) : E_FAIL;
}
