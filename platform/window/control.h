#pragma once

// What makes a COM object a control that a container shows.
//
//     class CGauge : public CComObjectRootEx<CComSingleThreadModel>,
//                    public CComCoClass<CGauge, &CLSID_Gauge>,
//                    public CControl {
//         BEGIN_COM_MAP(CGauge)
//             COM_INTERFACE_ENTRY2(IUnknown, IOleObject)
//             COM_INTERFACE_ENTRY_CHAIN(CControl)
//         END_COM_MAP()
//     };
//
// A composite control is a dialog: it derives from CComCompositeControl and names its template as IDD.

#include "platform/com/module.h"
#include "platform/window/dialog.h"
#include "platform/window/ole.h"

class PLATFORM_API CControl : public IOleObject,
                              public IOleInPlaceObjectWindowless,
                              public IOleInPlaceActiveObject,
                              public IOleControl,
                              public IViewObjectEx,
                              public IQuickActivate,
                              public IPersistStorage,
                              public IDataObject,
                              public IProvideClassInfo2,
                              public WindowOwner {
public:
    BEGIN_COM_MAP(CControl)
    COM_INTERFACE_ENTRY(IViewObjectEx)
    COM_INTERFACE_ENTRY(IViewObject2)
    COM_INTERFACE_ENTRY(IViewObject)
    COM_INTERFACE_ENTRY(IOleInPlaceObjectWindowless)
    COM_INTERFACE_ENTRY(IOleInPlaceObject)
    COM_INTERFACE_ENTRY2(IOleWindow, IOleInPlaceObjectWindowless)
    COM_INTERFACE_ENTRY(IOleInPlaceActiveObject)
    COM_INTERFACE_ENTRY(IOleControl)
    COM_INTERFACE_ENTRY(IOleObject)
    COM_INTERFACE_ENTRY(IQuickActivate)
    COM_INTERFACE_ENTRY(IPersistStorage)
    COM_INTERFACE_ENTRY(IDataObject)
    COM_INTERFACE_ENTRY(IProvideClassInfo2)
    COM_INTERFACE_ENTRY(IProvideClassInfo)
    END_COM_MAP()

    // IOleObject
    HRESULT SetClientSite(IOleClientSite* site) override;
    HRESULT GetClientSite(IOleClientSite** site) override;
    HRESULT Close(DWORD saveOption) override;
    HRESULT DoVerb(LONG verb, MSG* message, IOleClientSite* site, LONG index, HWND parent,
                   const RECT* place) override;
    HRESULT SetExtent(DWORD aspect, SIZEL* size) override;
    HRESULT GetExtent(DWORD aspect, SIZEL* size) override;  // content aspect only

    // IOleWindow, IOleInPlaceObject
    HRESULT GetWindow(HWND* window) override;  // E_FAIL while there is none
    HRESULT InPlaceDeactivate() override;      // the window goes
    HRESULT UIDeactivate() override;
    HRESULT SetObjectRects(const RECT* place, const RECT* clip) override;

    // IOleInPlaceActiveObject: S_FALSE, nothing used
    HRESULT TranslateAccelerator(MSG* message) override;

    IUnknown* HeldWhileHandling() override { return static_cast<IOleObject*>(this); }

protected:
    // Makes the control's window; m_hWnd is set then. Called at activation, null parent never.
    virtual HWND CreateControlWindow(HWND parent, const RECT& place);
    // S_FALSE when the container does not tell.
    HRESULT GetAmbientProperty(DISPID property, CComVariant& value);
    bool InUserMode();

    CComPtr<IOleClientSite> m_spClientSite;
    SIZEL m_sizeExtent{5080, 5080};

private:
    HRESULT Activate(bool forUser);
    CComPtr<IOleInPlaceFrame> Frame();

    bool m_inPlaceActive = false;
    bool m_uiActive = false;
};

template <class Class>
class CComCompositeControl : public CControl {
protected:
    HWND CreateControlWindow(HWND parent, const RECT& place) override {
        const HWND window = CreateDialogParamA(ThisModule().Instance(), Class::IDD, parent, this, 0);
        MoveWindow(window, place.left, place.top, place.right - place.left, place.bottom - place.top, TRUE);
        return window;
    }
};
