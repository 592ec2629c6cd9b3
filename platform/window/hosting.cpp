/*
 * Shows COM controls inside windows of class AtlAxWin. On WM_CREATE the host window makes a
 * ControlSite, which creates the control named by the window's text, hands itself over as the
 * client site and activates the control in place; later size and destroy messages are passed on to
 * it. While the control has an active object registered, the site filters the thread's messages
 * and offers it keys and mouse input first. Site and control refer to each other, so the site must
 * be closed for both to be freed.
 */
#include "platform/window/hosting.h"

#include "platform/com/classes.h"
#include "platform/com/object.h"
#include "platform/com/registry_text.h"
#include "platform/system/text.h"
#include "platform/window/drawing.h"
#include "platform/window/model.h"
#include "platform/window/property_page.h"

namespace {

constexpr DWORD ERROR_INVALID_WINDOW_HANDLE = 1400;
constexpr DWORD ERROR_CONTROL_ID_NOT_FOUND = 1421;

// The container that a control sees.
class ControlSite : public CComObjectRootEx<CComSingleThreadModel>,
                    public IOleClientSite,
                    public IOleInPlaceSite,
                    public IOleInPlaceFrame,
                    public IDispatchImpl<IDispatch>,
                    public MessageFilter {
public:
    // IOleWindow is a base of both the site and the frame interface, so its entry has to name the
    // branch to go through.
    BEGIN_COM_MAP(ControlSite)
    COM_INTERFACE_ENTRY(IOleClientSite)
    COM_INTERFACE_ENTRY(IOleInPlaceSite)
    COM_INTERFACE_ENTRY2(IOleWindow, IOleInPlaceSite)
    COM_INTERFACE_ENTRY(IOleInPlaceFrame)
    COM_INTERFACE_ENTRY(IOleInPlaceUIWindow)
    COM_INTERFACE_ENTRY(IDispatch)
    END_COM_MAP()

    ~ControlSite() { SetActiveObject(nullptr, nullptr); }

    HRESULT Show(HWND host, const std::u16string& name);
    void Resize();
    void Close();
    IUnknown* Control() const { return m_control; }

    HRESULT GetWindow(HWND* window) override {
        *window = m_host;
        return S_OK;
    }
    // There is a host only once Show has stored it, which happens before the control is created.
    HRESULT CanInPlaceActivate() override { return m_host ? S_OK : S_FALSE; }
    HRESULT OnInPlaceActivate() override { return S_OK; }
    HRESULT OnUIActivate() override { return S_OK; }
    HRESULT OnUIDeactivate(BOOL) override { return S_OK; }
    HRESULT OnInPlaceDeactivate() override { return S_OK; }
    HRESULT OnPosRectChange(const RECT*) override { return S_OK; }
    // The site serves as the frame as well, and there is no separate document window. CopyTo adds
    // the reference that the caller must release. The control gets the whole client area both as
    // its place and as its clipping area.
    HRESULT GetWindowContext(IOleInPlaceFrame** frame, IOleInPlaceUIWindow** document, RECT* place,
                             RECT* clip, OLEINPLACEFRAMEINFO*) override {
        *document = nullptr;
        GetClientRect(m_host, place);
        *clip = *place;
        return CComPtr<IOleInPlaceFrame>(this).CopyTo(frame);
    }
    HRESULT SetActiveObject(IOleInPlaceActiveObject* object, LPCOLESTR) override {
        // The filter is registered exactly while m_active is set. Removing it first keeps a change
        // from one object to another from registering it twice.
        if (m_active) RemoveMessageFilter(*this);
        m_active = object;
        if (m_active) AddMessageFilter(*this, false);
        return S_OK;
    }
    // The properties of every container.
    HRESULT Invoke(DISPID property, REFIID, LCID, WORD, DISPPARAMS*, VARIANT* value, EXCEPINFO*,
                   UINT*) override {
        if (!value) return E_POINTER;
        if (property == DISPID_AMBIENT_USERMODE)
            *value = {.vt = VT_BOOL, .boolVal = VARIANT_TRUE};
        else if (property == DISPID_AMBIENT_BACKCOLOR)
            *value = {.vt = VT_UI4, .ulVal = GetSysColor(COLOR_BTNFACE)};
        else
            return E_NOTIMPL;
        return S_OK;
    }

    bool PreTranslateMessage(MSG& message) override {
        if (!IsKeyMessage(message.message) && !IsMouseMessage(message.message)) return false;
        // The accelerator may end in SetActiveObject, which replaces m_active; the local reference
        // keeps the object alive until the call returns.
        const CComPtr<IOleInPlaceActiveObject> active(m_active);
        // Only S_OK means that the key was used. S_FALSE is a success code too, but must let the
        // message go on.
        return active->TranslateAccelerator(&message) == S_OK;
    }

private:
    HWND m_host = nullptr;
    CComPtr<IOleObject> m_control;
    CComPtr<IOleInPlaceActiveObject> m_active;
};

HRESULT ControlSite::Show(HWND host, const std::u16string& name) {
    CLSID clsid;
    // A class id is tried first; text that is none is looked up as a ProgID.
    if (const auto id = GuidFromText(std::u16string_view(name)))
        clsid = *id;
    else if (const HRESULT result = CLSIDFromProgID(name.c_str(), &clsid); FAILED(result))
        return result;
    // Set before the control exists, since during activation it asks the site for its window.
    m_host = host;
    HRESULT result = m_control.CoCreateInstance(clsid);
    if (FAILED(result)) return result;
    // The site comes before the verb, because activation calls back into it.
    m_control->SetClientSite(this);
    result = m_control->DoVerb(OLEIVERB_INPLACEACTIVATE, nullptr, this, 0, host, nullptr);
    // A control that was created but would not activate is let go again, which also breaks the
    // mutual references.
    if (FAILED(result)) Close();
    return result;
}

void ControlSite::Resize() {
    RECT place;
    // Empty when there is no control or it has no in-place interface; then nothing is resized.
    const CComQIPtr<IOleInPlaceObject> object(m_control);
    if (object && GetClientRect(m_host, &place)) object->SetObjectRects(&place, &place);
}

// Site and control hold each other: cut it.
void ControlSite::Close() {
    // Emptying the member first makes a nested or second Close return at once, while the local
    // reference keeps the control alive to the last line.
    const CComPtr<IOleObject> control = std::move(m_control);
    if (!control) return;
    control->Close(OLECLOSE_NOSAVE);
    // Takes the message filter away even if the control did not withdraw its active object while
    // closing.
    SetActiveObject(nullptr, nullptr);
    control->SetClientSite(nullptr);
}

class HostWindow final : public Window {
public:
    HostWindow() : Window(WindowKind::Plain) {}
    IUnknown* Control() const { return m_site ? m_site->Control() : nullptr; }

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override {
        // Holds the site for the whole message, even if handling it destroys the window and
        // releases m_site.
        const CComPtr<CComObject<ControlSite>> site(m_site);
        switch (message) {
            case WM_CREATE: {
                CComObject<ControlSite>* made = nullptr;
                // A host without text stays empty. The result is 0 here and after a failed Show as
                // well, so the window itself is still created.
                if (Text().empty() || FAILED(CComObject<ControlSite>::CreateInstance(&made))) return 0;
                // Stored before Show, so that messages sent during activation already find the
                // site.
                m_site = made;
                const CComPtr<CComObject<ControlSite>> shown(made);  // the control may close the window
                shown->Show(Handle(), Text());
                return 0;
            }
            case WM_SIZE:
                if (site) site->Resize();
                return 0;
            case WM_DESTROY:
                // Released before Close, so that Control() answers null while the control shuts
                // down.
                m_site.Release();
                if (site) site->Close();
                return 0;
            // Answers 1 when the control used the message; without a control the query gives null
            // and the answer is 0.
            case WM_FORWARDMSG: {
                const CComQIPtr<IOleInPlaceActiveObject> active(Control());
                return active && active->TranslateAccelerator(reinterpret_cast<MSG*>(lParam)) == S_OK;
            }
            default:
                return Window::OnMessage(message, wParam, lParam);
        }
    }

private:
    CComPtr<CComObject<ControlSite>> m_site;
};
const WindowClass hostClass{"AtlAxWin", [] { return std::make_shared<HostWindow>(); }};

}  // namespace

HRESULT AtlAxGetControl(HWND host, IUnknown** control) {
    if (!control) return E_POINTER;
    *control = nullptr;
    const auto window = Window::Find(host);
    if (!window) return HRESULT_FROM_WIN32(ERROR_INVALID_WINDOW_HANDLE);
    // The cast below is valid only for a HostWindow, and the class name is what proves it.
    if (window->ClassName() != "AtlAxWin") return E_FAIL;
    const CComPtr<IUnknown> hosted(static_cast<HostWindow&>(*window).Control());
    return hosted ? hosted.CopyTo(control) : E_FAIL;
}

HRESULT GetDlgControl(HWND dialog, int id, REFIID iid, void** out) {
    if (!out) return E_POINTER;
    *out = nullptr;
    const HWND item = GetDlgItem(dialog, id);
    if (!item) return HRESULT_FROM_WIN32(ERROR_CONTROL_ID_NOT_FOUND);
    CComPtr<IUnknown> control;
    const HRESULT result = AtlAxGetControl(item, &control);
    // On success the control is never null, because an empty host has already given E_FAIL.
    return SUCCEEDED(result) ? control->QueryInterface(iid, out) : result;
}
