#pragma once

// What the displays of parameters share: the connection with page and DTM, the values, and their names.

#include <map>
#include <vector>

#include "platform/platform.h"
#include "platform/window/control.h"
#include "platform/window/drawing.h"
#include "toolkit/include/ValueText.h"
#include "toolkit/include/interfaces/Displays.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/include/interfaces/Translation.h"

inline constexpr COLORREF kBlack = 0;
inline constexpr COLORREF kGrey = RGB(128, 128, 128);
inline constexpr COLORREF kRed = RGB(255, 0, 0);
inline constexpr COLORREF kWhite = RGB(255, 255, 255);

class ParameterDisplay : public CComObjectRootEx<CComSingleThreadModel>,
                         public IDispatchImpl<IqoFDTParamGroupDisplay>,
                         public IDispatchImpl<IqoFdtTranslationEvent>,
                         public CControl {
public:
    BEGIN_COM_MAP(ParameterDisplay)
    COM_INTERFACE_ENTRY(IqoFDTParamGroupDisplay)
    COM_INTERFACE_ENTRY2(IDispatch, IqoFDTParamGroupDisplay)
    COM_INTERFACE_ENTRY(IqoFdtTranslationEvent)
    COM_INTERFACE_ENTRY_CHAIN(CControl)
    END_COM_MAP()

    BEGIN_MSG_MAP(ParameterDisplay)
    MESSAGE_HANDLER(WM_GETDRAWING, OnDraw)
    END_MSG_MAP()

    // IqoFDTParamGroupDisplay
    HRESULT Connect(IqoFdtParameterHandler4* dtm, VARIANT_BOOL* done) override;
    HRESULT AddParameter(ULONG id, BSTR name, BSTR format, VARIANT_BOOL* done) override;
    HRESULT StartBinding(LONG* done) override;
    HRESULT ShowValue(ULONG id, VARIANT value) override;
    HRESULT SetParameterStatus(ULONG id, ULONG status) override;
    HRESULT GetValue(ULONG id, VARIANT* value) override;
    HRESULT AttachPage(LONG controlId, IUnknown* page, VARIANT_BOOL* done) override;
    HRESULT Request(LONG code, VARIANT data, VARIANT_BOOL* answer) override;
    HRESULT ReleaseConnection(LONG* done) override;
    // IqoFdtTranslationEvent: the texts are read again for the next drawing
    HRESULT OnLanguageChanged(LCID languageId) override;

    // The end of the window ends the connection too: page, host, display and DTM would hold each other.
    void OnFinalMessage(HWND) override { Disconnect(); }

protected:
    struct Binding {
        ULONG id;
        CComBSTR name;
        int decimals;
    };
    struct Known {
        CComVariant value;
        bool shown = false;  // there was a value
        ULONG status = 0;

        bool Available() const { return !(status & PS_LOCKED); }
        bool Insecure() const { return status & PS_NOT_READ; }
        bool Invalid() const { return status & PS_INVALID; }
    };

    virtual void Draw(DrawList& list, SIZE size) = 0;

    const std::vector<Binding>& Bindings() const {
        return m_bindings;
    }  // in the order of their names' arrival
    Known Find(ULONG id) const;
    // How the parameter reads now, in the user's language.
    TextForm FormOf(ULONG id) const;
    // The unit of the values shown; empty when it has none.
    std::u16string UnitOf(ULONG id) const;
    // A text of the displays in the user's language.
    std::u16string Translated(const char16_t* name, const char16_t* english) const;
    void Redraw() { InvalidateRect(m_hWnd, nullptr, TRUE); }

private:
    LRESULT OnDraw(UINT, WPARAM, LPARAM list, BOOL&);
    void Disconnect();

    CComPtr<IqoFdtParameterHandler4> m_dtm;
    std::vector<Binding> m_bindings;
    std::map<ULONG, Known> m_known;
};
