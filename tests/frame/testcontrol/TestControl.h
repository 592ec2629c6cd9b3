/*
 * Declares an ActiveX control that is at once a dialog, the site of its own property pages and a
 * listener to a message mediator. Window messages reach the private handlers through the message
 * map, while the frame and the pages call the COM methods. The order matters: the window has to
 * exist before Init, and PrepareToRelease ends what Init began. Until then the object holds
 * references to its DTM, pages and mediator.
 */
#pragma once

// A user interface that stands in for a DTM's: the frame opens it for a DTM's function. It shows its pages
// beside a tree, as the real one does, but knows no parameters.

#include "fdt/dtm.h"
#include "platform/window/control.h"
#include "platform/window/controls.h"
#include "platform/window/splitter.h"
#include "tests/frame/testcontrol/Dialogs.h"
#include "tests/frame/testcontrol/TestPages.h"
#include "toolkit/include/interfaces/Displays.h"
#include "toolkit/include/interfaces/UserInterfaces.h"

inline constexpr CLSID CLSID_TestControl = MakeGuid("5C3C1B5E-51C0-4F0A-9B0B-0C8E1C7B1F01");

// Two bases bring their own IDispatch, so the interface map has to name one; a query for IDispatch
// gets the one of IDtmActiveXControl.
class CTestControl : public CComObjectRootEx<CComSingleThreadModel>,
                     public CComCoClass<CTestControl, &CLSID_TestControl>,
                     public IDispatchImpl<IDtmActiveXControl>,
                     public CComCompositeControl<CTestControl>,
                     public IPropertyPageSite,
                     public IDispatchImpl<_IMessageMediatorEvents> {
public:
    // CComCompositeControl reads this name to find the dialog template.
    enum { IDD = IDD_FRAME };

    CTestControl();

    BEGIN_COM_MAP(CTestControl)
    COM_INTERFACE_ENTRY(IDtmActiveXControl)
    COM_INTERFACE_ENTRY2(IDispatch, IDtmActiveXControl)
    COM_INTERFACE_ENTRY(IPropertyPageSite)
    COM_INTERFACE_ENTRY(_IMessageMediatorEvents)
    COM_INTERFACE_ENTRY_CHAIN(CControl)
    END_COM_MAP()

    BEGIN_MSG_MAP(CTestControl)
    MESSAGE_HANDLER(WM_INITDIALOG, OnInitDialog)
    MESSAGE_HANDLER(WM_SIZE, OnSize)
    MESSAGE_HANDLER(WM_MOUSEACTIVATE, OnMouseActivate)
    COMMAND_HANDLER(IDOK, BN_CLICKED, OnClose)
    COMMAND_HANDLER(IDCANCEL, BN_CLICKED, OnClose)
    COMMAND_HANDLER(IDC_APPLY, BN_CLICKED, OnApply)
    NOTIFY_HANDLER(IDC_TREE, TVN_SELCHANGED, OnSelect)
    END_MSG_MAP()

    // IDtmActiveXControl
    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) override;
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override;
    // IPropertyPageSite
    HRESULT OnStatusChange(DWORD flags) override;
    HRESULT GetLocaleID(LCID*) override { return E_NOTIMPL; }
    HRESULT GetPageContainer(IUnknown**) override { return E_NOTIMPL; }
    HRESULT TranslateAccelerator(MSG* message) override;
    // _IMessageMediatorEvents
    HRESULT PreTranslateMessage(MSG* message) override;

private:
    LRESULT OnInitDialog(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnSize(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnMouseActivate(UINT, WPARAM, LPARAM, BOOL& handled);
    LRESULT OnClose(WORD, WORD, HWND, BOOL&);
    LRESULT OnApply(WORD, WORD, HWND, BOOL&);
    LRESULT OnSelect(int, NMHDR* notice, BOOL&);
    void AddPage(LPCSTR title, CComPtr<TestPage> page);

    CSplitterWindow m_splitter{true};
    // The position of a page is stored in its tree item, so pages must not be reordered or removed
    // singly.
    std::vector<CComPtr<TestPage>> m_pages;
    // A second reference to one of m_pages, or null while nothing is selected.
    CComPtr<TestPage> m_shown;
    // Also marks the control as bound: set by a successful Init, null again after
    // PrepareToRelease.
    CComPtr<IUnknown> m_dtm;
    CComPtr<IMessageMediator> m_mediator;  // null: the frame has none
    // The cookie from AtlAdvise, needed to unsubscribe; it has a meaning only while m_mediator is
    // set.
    DWORD m_connection = 0;
    CComBSTR m_invokeId;
};
