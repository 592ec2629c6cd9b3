/*
 * Lets a container embed a control: it hands over its site, activates the control through DoVerb
 * and takes it down again through Close. Two flags hold the state, in-place active and, on top of
 * it, UI active; Activate climbs these steps and the deactivating methods go back in reverse
 * order. Flags change before the container is told, so a call that comes back meanwhile finds the
 * new state. The functions at the end connect event sinks to any source.
 */
#include "platform/window/control.h"

HWND CControl::CreateControlWindow(HWND parent, const RECT& place) {
    return Create("Window", parent, &place, "", WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN);
}

// --- The container --------------------------------------------------------------------------------------

HRESULT CControl::SetClientSite(IOleClientSite* site) {
    // Null is taken too; Activate then fails with E_UNEXPECTED and ambient properties answer
    // S_FALSE.
    m_spClientSite = site;
    return S_OK;
}

HRESULT CControl::GetClientSite(IOleClientSite** site) {
    return m_spClientSite.CopyTo(site);
}

HRESULT CControl::GetAmbientProperty(DISPID property, CComVariant& value) {
    const CComQIPtr<IDispatch> site(m_spClientSite);
    // S_FALSE counts as success for SUCCEEDED, though `value` was not filled in; callers have to
    // compare with S_OK, as InUserMode does.
    if (!site) return S_FALSE;
    DISPPARAMS none{};
    return site->Invoke(property, GUID_NULL, 0, DISPATCH_PROPERTYGET, &none, &value, nullptr, nullptr);
}

bool CControl::InUserMode() {
    CComVariant mode;
    // Only a clear VARIANT_FALSE means design mode. No site, a failed call or a value of another
    // type all count as user mode.
    return GetAmbientProperty(DISPID_AMBIENT_USERMODE, mode) != S_OK || mode.vt != VT_BOOL ||
           mode.boolVal != VARIANT_FALSE;
}

CComPtr<IOleInPlaceFrame> CControl::Frame() {
    const CComQIPtr<IOleInPlaceSite> site(m_spClientSite);
    CComPtr<IOleInPlaceFrame> frame;
    CComPtr<IOleInPlaceUIWindow> document;
    RECT place, clip;
    // The container is asked anew each time. The other results are dropped, but the call needs
    // somewhere to put them. Without a site the frame stays null.
    if (site) site->GetWindowContext(&frame, &document, &place, &clip, nullptr);
    return frame;
}

// --- Activation -----------------------------------------------------------------------------------------

HRESULT CControl::Activate(bool forUser) {
    const CComQIPtr<IOleInPlaceSite> site(m_spClientSite);
    if (!site) return E_UNEXPECTED;
    if (!m_inPlaceActive) {
        // A refusal comes as S_FALSE, which SUCCEEDED would let through.
        if (site->CanInPlaceActivate() != S_OK) return E_FAIL;
        HWND parent = nullptr;
        CComPtr<IOleInPlaceFrame> frame;
        CComPtr<IOleInPlaceUIWindow> document;
        RECT place{}, clip{};
        HRESULT result = site->GetWindow(&parent);
        if (SUCCEEDED(result)) result = site->GetWindowContext(&frame, &document, &place, &clip, nullptr);
        if (FAILED(result)) return result;
        m_inPlaceActive = true;
        site->OnInPlaceActivate();
        // A window that is still there is kept. If creation fails, flag and notification are both
        // taken back, so the container sees a matching pair.
        if (!m_hWnd && !CreateControlWindow(parent, place)) {
            m_inPlaceActive = false;
            site->OnInPlaceDeactivate();
            return E_FAIL;
        }
    }
    ShowWindow(m_hWnd, SW_SHOW);
    if (!forUser || m_uiActive) return S_OK;

    // Set before the focus moves, so an Activate(true) set off by that returns at the test above.
    m_uiActive = true;
    site->OnUIActivate();
    if (const auto frame = Frame()) frame->SetActiveObject(this, nullptr);
    const HWND focus = GetFocus();
    // Focus that is already inside the control stays where it is; otherwise the first tab stop
    // gets it, or the control's own window if there is none.
    if (focus != m_hWnd && !IsChild(m_hWnd, focus)) {
        const HWND first = GetNextDlgTabItem(m_hWnd, nullptr, FALSE);
        SetFocus(first ? first : m_hWnd);
    }
    return S_OK;
}

HRESULT CControl::DoVerb(LONG verb, MSG*, IOleClientSite*, LONG, HWND, const RECT*) {
    // The calls to the container may release its last reference; this one keeps the object alive
    // until the verb is done.
    const CComPtr<IUnknown> held(static_cast<IOleObject*>(this));
    switch (verb) {
        case OLEIVERB_PRIMARY:
        case OLEIVERB_SHOW:
        case OLEIVERB_INPLACEACTIVATE:
            return Activate(false);
        case OLEIVERB_UIACTIVATE:
            return Activate(true);
        case OLEIVERB_HIDE:
            // Gives up the UI but stays in-place active with its window, so a later OLEIVERB_SHOW
            // merely shows it again.
            UIDeactivate();
            ShowWindow(m_hWnd, SW_HIDE);
            return S_OK;
        default:
            return E_NOTIMPL;
    }
}

HRESULT CControl::UIDeactivate() {
    if (!m_uiActive) return S_OK;
    m_uiActive = false;
    if (const auto frame = Frame()) frame->SetActiveObject(nullptr, nullptr);
    if (const CComQIPtr<IOleInPlaceSite> site(m_spClientSite); site) site->OnUIDeactivate(FALSE);
    return S_OK;
}

HRESULT CControl::InPlaceDeactivate() {
    if (!m_inPlaceActive) return S_OK;
    const CComPtr<IUnknown> held(static_cast<IOleObject*>(this));
    // The UI state rests on the in-place state, so it ends first, while the window still exists.
    UIDeactivate();
    m_inPlaceActive = false;
    DestroyWindow(m_hWnd);
    if (const CComQIPtr<IOleInPlaceSite> site(m_spClientSite); site) site->OnInPlaceDeactivate();
    return S_OK;
}

HRESULT CControl::Close(DWORD) {
    // The save option is ignored: nothing is saved here.
    return InPlaceDeactivate();
}

HRESULT CControl::SetObjectRects(const RECT* place, const RECT*) {
    if (!place) return E_INVALIDARG;
    // MoveWindow wants width and height, not the far corner: left 10 and right 110 give 100. The
    // clip rectangle is ignored.
    MoveWindow(m_hWnd, place->left, place->top, place->right - place->left, place->bottom - place->top, TRUE);
    return S_OK;
}

HRESULT CControl::GetWindow(HWND* window) {
    if (!window) return E_POINTER;
    *window = m_hWnd;
    return m_hWnd ? S_OK : E_FAIL;
}

HRESULT CControl::TranslateAccelerator(MSG*) {
    // S_FALSE tells the caller that the key was not used here, so it can go on with it.
    return S_FALSE;
}

// --- Size -----------------------------------------------------------------------------------------------

HRESULT CControl::SetExtent(DWORD aspect, SIZEL* size) {
    if (aspect != DVASPECT_CONTENT) return E_FAIL;
    if (!size) return E_POINTER;
    // Only remembered for GetExtent; the window itself is resized by SetObjectRects.
    m_sizeExtent = *size;
    return S_OK;
}

HRESULT CControl::GetExtent(DWORD aspect, SIZEL* size) {
    if (aspect != DVASPECT_CONTENT) return E_FAIL;
    if (!size) return E_POINTER;
    *size = m_sizeExtent;
    return S_OK;
}

// --- Events ---------------------------------------------------------------------------------------------

namespace {

HRESULT FindPoint(IUnknown* source, REFIID events, CComPtr<IConnectionPoint>& point) {
    const CComQIPtr<IConnectionPointContainer> container(source);
    // A source without connection points gives E_NOINTERFACE, and `point` stays null.
    return container ? container->FindConnectionPoint(events, &point) : E_NOINTERFACE;
}

}  // namespace

HRESULT AtlAdvise(IUnknown* source, IUnknown* sink, REFIID events, DWORD* cookie) {
    CComPtr<IConnectionPoint> point;
    const HRESULT result = FindPoint(source, events, point);
    // The sink's cookie is the one thing to keep: AtlUnadvise finds the connection point again
    // from the same source and `events`.
    return SUCCEEDED(result) ? point->Advise(sink, cookie) : result;
}

HRESULT AtlUnadvise(IUnknown* source, REFIID events, DWORD cookie) {
    CComPtr<IConnectionPoint> point;
    const HRESULT result = FindPoint(source, events, point);
    return SUCCEEDED(result) ? point->Unadvise(cookie) : result;
}
