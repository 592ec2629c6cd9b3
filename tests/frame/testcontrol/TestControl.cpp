/*
 * Implements an ActiveX control that shows property pages beside a tree and binds itself to a DTM.
 * OnInitDialog builds the splitter, tree and pages; selecting a tree item then swaps the visible
 * page through OnSelect. Init comes after the window exists: it registers the control with the
 * DTM, passes the DTM to the pages and, where possible, starts a mediator that feeds in key
 * messages. Pages report changes through OnStatusChange, which switches the Apply button.
 * PrepareToRelease undoes the binding and lets go of the pages.
 */
#include "tests/frame/testcontrol/TestControl.h"

CTestControl::CTestControl() {
    SetTestResources();
    // The same 400 by 260 dialog units as the IDD_FRAME template, converted because OLE expects a
    // control's extent in HIMETRIC.
    m_sizeExtent = {PixelsToHimetric(DialogX(400)), PixelsToHimetric(DialogY(260))};
}

// --- Windows --------------------------------------------------------------------------------------------

LRESULT CTestControl::OnInitDialog(UINT, WPARAM, LPARAM, BOOL&) {
    m_splitter.Create(m_hWnd, {0, 0, 100, 100}, WS_CHILD | WS_VISIBLE | WS_TABSTOP, WS_EX_CONTROLPARENT);
    // The tree and the page area are children of the splitter, so later lookups by id must start
    // from m_splitter, not from the dialog.
    const HWND tree = CreateWindowExA(WS_EX_CLIENTEDGE, "SysTreeView32", "", 0x56010007, CW_USEDEFAULT, 0, 0,
                                      0, m_splitter.m_hWnd, IDC_TREE, nullptr, nullptr);
    const HWND pages =
        CreateWindowExA(WS_EX_CLIENTEDGE | WS_EX_CONTROLPARENT, "Static", "", 0x56000000, CW_USEDEFAULT, 0, 0,
                        0, m_splitter.m_hWnd, IDC_PAGES, nullptr, nullptr);
    m_splitter.SetSplitterBar(5);
    m_splitter.m_bFullDrag = false;
    m_splitter.SetSplitterPanes(tree, pages);
    BOOL handled;
    // Called by hand to give the splitter its real width before the bar is set to 150. OnSize does
    // not read handled, so it may stay uninitialised.
    OnSize(0, 0, 0, handled);
    m_splitter.SetSplitterPos(150);

    AddPage("Fields", MakePage<FieldsPage>());
    AddPage("Lists", MakePage<ListsPage>());
    AddPage("Display", MakePage<DisplayPage>());
    // Selecting the first item sends TVN_SELCHANGED, and OnSelect then shows the first page. The
    // pages must already be in m_pages by then.
    const LRESULT first = SendMessageA(tree, TVM_GETNEXTITEM, TVGN_ROOT, 0);
    SendMessageA(tree, TVM_SELECTITEM, TVGN_CARET, first);
    return TRUE;
}

void CTestControl::AddPage(LPCSTR title, CComPtr<TestPage> page) {
    // The site comes before Activate, as the property page protocol demands.
    page->SetPageSite(this);
    const RECT place{0, 0, DialogX(264), DialogY(150)};
    page->Activate(GetDlgItem(m_splitter.m_hWnd, IDC_PAGES), &place, TRUE);
    TVINSERTSTRUCTA item{.hParent = TVI_ROOT, .hInsertAfter = TVI_LAST};
    // The item carries the index the page is about to get: size() is read before push_back, so the
    // first page has 0 and the second 1.
    item.item = {.mask = TVIF_TEXT | TVIF_PARAM,
                 .pszText = const_cast<LPSTR>(title),
                 .lParam = static_cast<LPARAM>(m_pages.size())};
    SendMessageA(GetDlgItem(m_splitter.m_hWnd, IDC_TREE), TVM_INSERTITEMA, 0,
                 reinterpret_cast<LPARAM>(&item));
    m_pages.push_back(std::move(page));
}

LRESULT CTestControl::OnSize(UINT, WPARAM, LPARAM, BOOL&) {
    RECT client;
    GetClientRect(m_hWnd, &client);
    MoveWindow(m_splitter.m_hWnd, 0, 0, client.right, client.bottom - 37, TRUE);
    // Three buttons of 75 pixels stand 91 apart, the last ending 7 from the edge. At a width of
    // 500, x starts at 500 - 273 + 9 = 236, then 327 and 418, and the last ends at 493.
    int x = client.right - 3 * 91 + 9;
    for (const int id : {IDOK, IDCANCEL, IDC_APPLY}) {
        MoveWindow(GetDlgItem(m_hWnd, id), x, client.bottom - 30, 75, 23, TRUE);
        x += 91;
    }
    return 0;
}

LRESULT CTestControl::OnMouseActivate(UINT, WPARAM, LPARAM, BOOL& handled) {
    if (InUserMode()) DoVerb(OLEIVERB_UIACTIVATE, nullptr, m_spClientSite, 0, GetParent(m_hWnd), nullptr);
    // Unhandled on purpose, so that the default processing still decides about the activation.
    handled = FALSE;
    return 0;
}

LRESULT CTestControl::OnSelect(int, NMHDR* notice, BOOL&) {
    const auto& selected = reinterpret_cast<NMTREEVIEWA*>(notice)->itemNew;
    if (m_shown) m_shown->Show(SW_HIDE);
    // Without a selected item lParam means nothing, so m_shown becomes null instead of being
    // looked up.
    m_shown = selected.hItem ? m_pages[static_cast<std::size_t>(selected.lParam)] : nullptr;
    if (m_shown) m_shown->Show(SW_SHOW);
    return 0;
}

// --- Keys and buttons -----------------------------------------------------------------------------------

HRESULT CTestControl::TranslateAccelerator(MSG* message) {
    // S_OK tells the caller that the key was used up here; S_FALSE leaves it to others.
    return IsDialogMessageA(m_hWnd, message) ? S_OK : S_FALSE;
}

HRESULT CTestControl::PreTranslateMessage(MSG* message) {
    return IsKeyMessage(message->message) ? TranslateAccelerator(message) : S_FALSE;
}

HRESULT CTestControl::OnStatusChange(DWORD flags) {
    EnableWindow(GetDlgItem(m_hWnd, IDC_APPLY), flags == PROPPAGESTATUS_DIRTY);
    return S_OK;
}

LRESULT CTestControl::OnApply(WORD, WORD, HWND, BOOL&) {
    for (const auto& page : m_pages) page->Apply();
    return OnStatusChange(PROPPAGESTATUS_CLEAN);
}

// The frame may close the control before this returns.
LRESULT CTestControl::OnClose(WORD, WORD, HWND, BOOL&) {
    // The local pointer holds its own reference, so the DTM outlives the call even if
    // PrepareToRelease clears m_dtm in the middle of it.
    const CComQIPtr<IqoFdtActiveXContainer> dtm(m_dtm);
    VARIANT_BOOL closed = VARIANT_FALSE;
    if (dtm) dtm->SendCloseActiveX(m_invokeId, &closed);
    return 0;
}

// --- Binding --------------------------------------------------------------------------------------------

HRESULT CTestControl::Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) {
    if (!result) return E_POINTER;
    *result = VARIANT_FALSE;
    // A set m_dtm means already bound, so a second Init is refused until PrepareToRelease.
    // Refusals return S_FALSE and leave result at VARIANT_FALSE.
    if (!dtm || !functionCall || !invokeId || m_dtm || !m_hWnd) return S_FALSE;
    const CComQIPtr<IqoFdtActiveXManagement> management(dtm);
    // The members are filled only after the DTM has accepted the control, so a refused Init leaves
    // it unbound and can be repeated.
    if (!management || FAILED(management->SetActiveX(invokeId, static_cast<IDtmActiveXControl*>(this), 0)))
        return S_FALSE;
    m_dtm = dtm;
    m_invokeId = invokeId;
    for (const auto& page : m_pages) {
        IUnknown* object = dtm;
        page->SetObjects(1, &object);
    }
    // The mediator is optional: if it cannot be created, the pointer stays null and Init still
    // succeeds.
    if (SUCCEEDED(m_mediator.CoCreateInstance(CLSID_MessageMediator))) {
        AtlAdvise(m_mediator, static_cast<IDtmActiveXControl*>(this), __uuidof(_IMessageMediatorEvents),
                  &m_connection);
        m_mediator->Start();
    }
    SetFocus(GetDlgItem(m_hWnd, IDOK));
    *result = VARIANT_TRUE;
    return S_OK;
}

HRESULT CTestControl::PrepareToRelease(VARIANT_BOOL* result) {
    if (!result) return E_POINTER;
    *result = VARIANT_TRUE;
    if (m_mediator) {
        m_mediator->Stop();
        AtlUnadvise(m_mediator, __uuidof(_IMessageMediatorEvents), m_connection);
        m_mediator.Release();
    }
    // Needs m_dtm, so it comes before the Release below. If Init never succeeded the query yields
    // null and the call is skipped.
    if (const CComQIPtr<IqoFdtActiveXManagement> management(m_dtm); management)
        management->ReleaseActiveX(m_invokeId);
    m_dtm.Release();
    m_shown.Release();
    for (const auto& page : m_pages) {
        // Control and pages refer to each other; clearing the site and the objects breaks that
        // circle, so that both can be destroyed.
        page->SetPageSite(nullptr);
        page->SetObjects(0, nullptr);
        page->Deactivate();
    }
    m_pages.clear();
    return S_OK;
}

REGISTER_CLASS(CTestControl, .progId = "FrameTests.TestControl", .description = "TestControl Ctrl");
IMPLEMENT_LIBRARY("5C3C1B5E-51C0-4F0A-9B0B-0C8E1C7B1F00");
