/*
 * Declares the COM contracts by which a container hosts a control: the site and frame that the
 * container offers, the object and in-place interfaces that the control offers, and connection
 * points for its events. A container hands over its client site, sets the extent and runs a verb;
 * the control then calls back through the site to become active. Property pages work alike with a
 * site of their own. Pure methods must be supplied by an implementer, the others have a default
 * answer. The order of the virtual methods is part of the contract, so they must not be sorted or
 * have others put between them.
 */
#pragma once

// The interfaces between a control, the container that shows it, and property pages. Slots and ids are the
// real platform's. Methods that nobody here calls answer E_NOTIMPL by themselves.

#include "platform/automation/owners.h"
#include "platform/com/persist.h"
#include "platform/window/window.h"

using SIZEL = SIZE;  // 0.01 mm

// One inch is 25.4 mm, hence 2540 units of 0.01 mm.
inline constexpr LONG kHimetricPerInch = 2540;
// A fixed density; the display is not asked, so the same extent gives the same pixels everywhere.
inline constexpr LONG kPixelsPerInch = 96;
// Adding half the divisor rounds to the nearest unit for lengths from zero up: 10 pixels give
// (25400 + 48) / 96 = 265. Without it the result would be 264.
constexpr LONG PixelsToHimetric(LONG pixels) {
    return (pixels * kHimetricPerInch + kPixelsPerInch / 2) / kPixelsPerInch;
}
// Brings a converted pixel count back unchanged: 265 gives (25440 + 1270) / 2540 = 10.
constexpr LONG HimetricToPixels(LONG length) {
    return (length * kPixelsPerInch + kHimetricPerInch / 2) / kHimetricPerInch;
}

struct IOleInPlaceActiveObject;
struct IOleInPlaceFrame;

// --- The container's side -------------------------------------------------------------------------------

struct IOleWindow : IUnknown {
    // Pure here, so everything derived from this interface, on either side, has to name its
    // window.
    virtual HRESULT GetWindow(HWND* window) = 0;
    virtual HRESULT ContextSensitiveHelp(BOOL) { return E_NOTIMPL; }
};
DECLARE_UUID(IOleWindow, "00000114-0000-0000-C000-000000000046");

// Nothing is pure, so a site compiles without overriding anything. A method whose parameters
// differ from these would silently become a new one beside the default; mark overrides with
// override.
struct IOleClientSite : IUnknown {
    virtual HRESULT SaveObject() { return E_NOTIMPL; }
    virtual HRESULT GetMoniker(DWORD, DWORD, IUnknown**) { return E_NOTIMPL; }
    // Like the other defaults with an out parameter, this leaves it untouched, so a caller must
    // look at the result before it reads the pointer.
    virtual HRESULT GetContainer(IUnknown**) { return E_NOTIMPL; }
    // Answers success without showing anything; a control cannot tell from it whether it has
    // become visible.
    virtual HRESULT ShowObject() { return S_OK; }
    virtual HRESULT OnShowWindow(BOOL) { return S_OK; }
    virtual HRESULT RequestNewObjectLayout() { return E_NOTIMPL; }
};
DECLARE_UUID(IOleClientSite, "00000118-0000-0000-C000-000000000046");

// Only declared here, so it can be passed on as a pointer but neither created nor read.
struct OLEINPLACEFRAMEINFO;
struct IOleInPlaceUIWindow;
// The control reports each step of its activation here: in place first, then with its user
// interface. It goes back in the reverse order, OnUIDeactivate before OnInPlaceDeactivate.
struct IOleInPlaceSite : IOleWindow {
    // S_FALSE is a refusal and yet a success code, so compare with S_OK instead of using
    // SUCCEEDED.
    virtual HRESULT CanInPlaceActivate() = 0;
    virtual HRESULT OnInPlaceActivate() = 0;
    virtual HRESULT OnUIActivate() = 0;
    // The interfaces come back with a reference that the control has to release. The two
    // rectangles are filled in for it.
    virtual HRESULT GetWindowContext(IOleInPlaceFrame** frame, IOleInPlaceUIWindow** document, RECT* place,
                                     RECT* clip, OLEINPLACEFRAMEINFO* info) = 0;
    virtual HRESULT Scroll(SIZE) { return E_NOTIMPL; }
    virtual HRESULT OnUIDeactivate(BOOL undoable) = 0;
    virtual HRESULT OnInPlaceDeactivate() = 0;
    virtual HRESULT DiscardUndoState() { return E_NOTIMPL; }
    virtual HRESULT DeactivateAndUndo() { return E_NOTIMPL; }
    // A request, not a fact: the control moves when the container answers with SetObjectRects.
    virtual HRESULT OnPosRectChange(const RECT* place) = 0;
};
DECLARE_UUID(IOleInPlaceSite, "00000119-0000-0000-C000-000000000046");

struct IOleInPlaceUIWindow : IOleWindow {
    // With these three defaults a control gets no room for tool bars around the document.
    virtual HRESULT GetBorder(RECT*) { return E_NOTIMPL; }
    virtual HRESULT RequestBorderSpace(const RECT*) { return E_NOTIMPL; }
    virtual HRESULT SetBorderSpace(const RECT*) { return E_NOTIMPL; }
    // The control that wants to see each key and mouse message first; null: none.
    virtual HRESULT SetActiveObject(IOleInPlaceActiveObject* object, LPCOLESTR name) = 0;
};
DECLARE_UUID(IOleInPlaceUIWindow, "00000115-0000-0000-C000-000000000046");

// Derives from the document's interface, so a frame can also take an active object for itself.
struct IOleInPlaceFrame : IOleInPlaceUIWindow {
    // The menu handles are plain pointers here, as no menu type is needed to turn the call down.
    virtual HRESULT InsertMenus(void*, void*) { return E_NOTIMPL; }
    virtual HRESULT SetMenu(void*, void*, HWND) { return E_NOTIMPL; }
    virtual HRESULT RemoveMenus(void*) { return E_NOTIMPL; }
    virtual HRESULT SetStatusText(LPCOLESTR) { return E_NOTIMPL; }
    // Success lets a control go on with its modal dialog, though nothing is disabled.
    virtual HRESULT EnableModeless(BOOL) { return S_OK; }
    // S_FALSE says that the key was not used, so the caller goes on with it.
    virtual HRESULT TranslateAccelerator(MSG*, WORD) { return S_FALSE; }
};
DECLARE_UUID(IOleInPlaceFrame, "00000116-0000-0000-C000-000000000046");

// What a container tells every control, as properties of its client site.
inline constexpr DISPID DISPID_AMBIENT_BACKCOLOR = -701;
inline constexpr DISPID DISPID_AMBIENT_USERMODE = -709;  // FALSE while a person designs the window
// The flag for reading a property through IDispatch::Invoke, as a control does with the ambient
// values above.
inline constexpr WORD DISPATCH_PROPERTYGET = 2;

// --- The control's side ---------------------------------------------------------------------------------

inline constexpr LONG OLEIVERB_PRIMARY = 0;
// Negative verbs are the predefined ones; a control numbers its own from 0 up.
inline constexpr LONG OLEIVERB_SHOW = -1;
inline constexpr LONG OLEIVERB_HIDE = -3;
inline constexpr LONG OLEIVERB_UIACTIVATE = -4;
inline constexpr LONG OLEIVERB_INPLACEACTIVATE = -5;
inline constexpr DWORD DVASPECT_CONTENT = 1;
// Closes without saving and without asking.
inline constexpr DWORD OLECLOSE_NOSAVE = 1;

struct IOleObject : IUnknown {
    // The control keeps a reference to the site and the site's owner one to the control; passing
    // null breaks this circle.
    virtual HRESULT SetClientSite(IOleClientSite* site) = 0;
    virtual HRESULT GetClientSite(IOleClientSite** site) = 0;
    virtual HRESULT SetHostNames(LPCOLESTR, LPCOLESTR) { return S_OK; }
    virtual HRESULT Close(DWORD saveOption) = 0;
    virtual HRESULT SetMoniker(DWORD, IUnknown*) { return E_NOTIMPL; }
    virtual HRESULT GetMoniker(DWORD, DWORD, IUnknown**) { return E_NOTIMPL; }
    virtual HRESULT InitFromData(IUnknown*, BOOL, DWORD) { return E_NOTIMPL; }
    virtual HRESULT GetClipboardData(DWORD, IUnknown**) { return E_NOTIMPL; }
    // The place is in client coordinates of the parent window, in pixels, unlike the extents
    // below.
    virtual HRESULT DoVerb(LONG verb, MSG* message, IOleClientSite* site, LONG index, HWND parent,
                           const RECT* place) = 0;
    virtual HRESULT EnumVerbs(IUnknown**) { return E_NOTIMPL; }
    virtual HRESULT Update() { return S_OK; }
    virtual HRESULT IsUpToDate() { return S_OK; }
    virtual HRESULT GetUserClassID(CLSID*) { return E_NOTIMPL; }
    virtual HRESULT GetUserType(DWORD, LPOLESTR*) { return E_NOTIMPL; }
    // Sizes are in 0.01 mm, so pixels go through PixelsToHimetric first. The size is passed by
    // pointer even though it is only read.
    virtual HRESULT SetExtent(DWORD aspect, SIZEL* size) = 0;
    virtual HRESULT GetExtent(DWORD aspect, SIZEL* size) = 0;
    // No sink is ever registered by this default, and the cookie is not set.
    virtual HRESULT Advise(IUnknown*, DWORD*) { return E_NOTIMPL; }
    virtual HRESULT Unadvise(DWORD) { return E_NOTIMPL; }
    virtual HRESULT EnumAdvise(IUnknown**) { return E_NOTIMPL; }
    virtual HRESULT GetMiscStatus(DWORD, DWORD*) { return E_NOTIMPL; }
    virtual HRESULT SetColorScheme(void*) { return E_NOTIMPL; }
};
DECLARE_UUID(IOleObject, "00000112-0000-0000-C000-000000000046");

// The container's handle on an active control, with which it moves the control or ends its
// activity.
struct IOleInPlaceObject : IOleWindow {
    // Includes giving up the user interface, so a control that is still UI active has to leave
    // that state first.
    virtual HRESULT InPlaceDeactivate() = 0;
    virtual HRESULT UIDeactivate() = 0;
    // The first rectangle is the whole control, the second the part that may be seen.
    virtual HRESULT SetObjectRects(const RECT* place, const RECT* clip) = 0;
    virtual HRESULT ReactivateAndUndo() { return E_NOTIMPL; }
};
DECLARE_UUID(IOleInPlaceObject, "00000113-0000-0000-C000-000000000046");

struct IOleInPlaceObjectWindowless : IOleInPlaceObject {
    // The default leaves the result unset, so the caller must treat the message as not handled.
    virtual HRESULT OnWindowMessage(UINT, WPARAM, LPARAM, LRESULT*) { return E_NOTIMPL; }
    virtual HRESULT GetDropTarget(IUnknown**) { return E_NOTIMPL; }
};
DECLARE_UUID(IOleInPlaceObjectWindowless, "1C2056CC-5EF4-101B-8BC8-00AA003E3B29");

// The control passes this interface to SetActiveObject, and passes null there before it goes away.
struct IOleInPlaceActiveObject : IOleWindow {
    virtual HRESULT TranslateAccelerator(MSG* message) = 0;  // S_OK: done, do not dispatch it
    virtual HRESULT OnFrameWindowActivate(BOOL) { return S_OK; }
    virtual HRESULT OnDocWindowActivate(BOOL) { return S_OK; }
    virtual HRESULT ResizeBorder(const RECT*, IOleInPlaceUIWindow*, BOOL) { return S_OK; }
    virtual HRESULT EnableModeless(BOOL) { return S_OK; }
};
DECLARE_UUID(IOleInPlaceActiveObject, "00000117-0000-0000-C000-000000000046");

// --- Property pages -------------------------------------------------------------------------------------

struct CAUUID {
    // Counts elements, not bytes.
    ULONG cElems;
    GUID* pElems;  // task memory
};
struct ISpecifyPropertyPages : IUnknown {
    // The object allocates the array and the caller frees it with CoTaskMemFree.
    virtual HRESULT GetPages(CAUUID* pages) = 0;
};
DECLARE_UUID(ISpecifyPropertyPages, "B196B28B-BAB4-101A-B69C-00AA00341D07");

// Bits that a page combines when it reports to its site.
inline constexpr DWORD PROPPAGESTATUS_DIRTY = 1;
inline constexpr DWORD PROPPAGESTATUS_VALIDATE = 2;
inline constexpr DWORD PROPPAGESTATUS_CLEAN = 4;
struct IPropertyPageSite : IUnknown {
    // The page calls this when its values change, so that the site can ask IsPageDirty and enable
    // its Apply button.
    virtual HRESULT OnStatusChange(DWORD flags) = 0;
    virtual HRESULT GetLocaleID(LCID* locale) = 0;
    virtual HRESULT GetPageContainer(IUnknown** container) = 0;
    virtual HRESULT TranslateAccelerator(MSG* message) = 0;
};
DECLARE_UUID(IPropertyPageSite, "B196B28C-BAB4-101A-B69C-00AA00341D07");

struct PROPPAGEINFO {
    // Tells the page how large the caller's structure is.
    ULONG cb;           // sizeof
    LPOLESTR pszTitle;  // texts are task memory and may be null
    SIZE size;
    LPOLESTR pszDocString;
    LPOLESTR pszHelpFile;
    DWORD dwHelpContext;
};
// A page needs its site and its objects before Activate creates its window in the parent. On the
// way out Deactivate comes first, then objects and site are taken away.
struct IPropertyPage : IUnknown {
    virtual HRESULT SetPageSite(IPropertyPageSite* site) = 0;
    virtual HRESULT Activate(HWND parent, const RECT* place, BOOL modal) = 0;
    virtual HRESULT Deactivate() = 0;
    virtual HRESULT GetPageInfo(PROPPAGEINFO* info) = 0;
    // Replaces the earlier objects. A count of 0 makes the page release those it holds.
    virtual HRESULT SetObjects(ULONG count, IUnknown** objects) = 0;
    virtual HRESULT Show(UINT command) = 0;
    virtual HRESULT Move(const RECT* place) = 0;
    // S_OK means changed and S_FALSE unchanged, so the answer must not be read as a BOOL.
    virtual HRESULT IsPageDirty() = 0;
    // Writes the page's values into the objects from SetObjects.
    virtual HRESULT Apply() = 0;
    virtual HRESULT Help(LPCOLESTR folder) = 0;
    virtual HRESULT TranslateAccelerator(MSG* message) = 0;
};
DECLARE_UUID(IPropertyPage, "B196B28D-BAB4-101A-B69C-00AA00341D07");

// --- Events ---------------------------------------------------------------------------------------------

struct IConnectionPointContainer;
struct IConnectionPoint : IUnknown {
    virtual HRESULT GetConnectionInterface(IID* id) = 0;
    virtual HRESULT GetConnectionPointContainer(IConnectionPointContainer** container) = 0;
    // The cookie names this connection and is the only way to end it.
    virtual HRESULT Advise(IUnknown* sink, DWORD* cookie) = 0;
    virtual HRESULT Unadvise(DWORD cookie) = 0;
    virtual HRESULT EnumConnections(IUnknown**) { return E_NOTIMPL; }
};
DECLARE_UUID(IConnectionPoint, "B196B286-BAB4-101A-B69C-00AA00341D07");

struct IConnectionPointContainer : IUnknown {
    virtual HRESULT EnumConnectionPoints(IUnknown**) { return E_NOTIMPL; }
    // Gives the point for one event interface, on which Advise is then called.
    virtual HRESULT FindConnectionPoint(REFIID id, IConnectionPoint** point) = 0;
};
DECLARE_UUID(IConnectionPointContainer, "B196B284-BAB4-101A-B69C-00AA00341D07");

// Connects a sink with the source's events of this interface, and takes it off again.
PLATFORM_API HRESULT AtlAdvise(IUnknown* source, IUnknown* sink, REFIID events, DWORD* cookie);
// Needs the same interface id as AtlAdvise and the cookie from it. A source commonly holds its
// sink, so a connection left open can keep both alive.
PLATFORM_API HRESULT AtlUnadvise(IUnknown* source, REFIID events, DWORD cookie);

// --- Asked for by containers, called by nobody here -----------------------------------------------------

// An interface with this many methods behind IUnknown; each answers E_NOTIMPL.
template <int methods, class Base = IUnknown>
struct UncalledInterface : UncalledInterface<methods - 1, Base> {
    // The number in the parameter type makes each level's method an overload of its own, so three
    // levels over IUnknown give three slots. With equal parameters each level would override the
    // one below and leave a single slot.
    virtual HRESULT Method(std::integral_constant<int, methods>) { return E_NOTIMPL; }
};
// Ends the recursion: with no methods left, only the base remains.
template <class Base>
struct UncalledInterface<0, Base> : Base {};

struct IViewObject : UncalledInterface<6> {};
DECLARE_UUID(IViewObject, "0000010D-0000-0000-C000-000000000046");
struct IViewObject2 : UncalledInterface<1, IViewObject> {};
DECLARE_UUID(IViewObject2, "00000127-0000-0000-C000-000000000046");
struct IViewObjectEx : UncalledInterface<5, IViewObject2> {};
DECLARE_UUID(IViewObjectEx, "3AF24292-0C96-11CE-A0CF-00AA00600AB8");
// A container that announces changed ambient properties through this interface gets E_NOTIMPL and
// has no effect.
struct IOleControl : UncalledInterface<4> {};
DECLARE_UUID(IOleControl, "B196B288-BAB4-101A-B69C-00AA00341D07");
struct IQuickActivate : UncalledInterface<3> {};
DECLARE_UUID(IQuickActivate, "CF51ED10-62FE-11CF-BF86-00A0C9034836");
// The count includes GetClassID, which the platform's interface inherits from IPersist; this one
// derives straight from IUnknown.
struct IPersistStorage : UncalledInterface<7> {};
DECLARE_UUID(IPersistStorage, "0000010A-0000-0000-C000-000000000046");
struct IDataObject : UncalledInterface<9> {};
DECLARE_UUID(IDataObject, "0000010E-0000-0000-C000-000000000046");
struct IProvideClassInfo : UncalledInterface<1> {};
DECLARE_UUID(IProvideClassInfo, "B196B283-BAB4-101A-B69C-00AA00341D07");
struct IProvideClassInfo2 : UncalledInterface<1, IProvideClassInfo> {};
DECLARE_UUID(IProvideClassInfo2, "A6BC3AC0-DBAA-11CE-9DE3-00AA004BB851");
