/*
 * Keeps what a page and a DTM tell a display and has it drawn anew after changes. Bindings say
 * which parameters are shown and in what order; values and statuses are stored apart from them, by
 * id, so either may arrive first. A change only invalidates the window. When WM_GETDRAWING comes,
 * the derived class fills the list in Draw, reading the bindings and looking up each id.
 * ReleaseConnection and the end of the window clear everything.
 */
#include "displays/ParameterDisplay.h"

#include <algorithm>

#include "displays/Numbers.h"
#include "toolkit/include/EDD/EDD_Functions.h"

namespace {

constexpr int kUsualDecimals = 3;

}  // namespace

// A page makes the first calls once for each of its entries, so none of them resets anything.

HRESULT ParameterDisplay::Connect(IqoFdtParameterHandler4* dtm, VARIANT_BOOL* done) {
    if (!done) return E_POINTER;
    m_dtm = dtm;
    Redraw();
    *done = VARIANT_TRUE;
    return S_OK;
}

// None of the displays has events to tell, so they do not hold the page.
HRESULT ParameterDisplay::AttachPage(LONG, IUnknown*, VARIANT_BOOL* done) {
    if (!done) return E_POINTER;
    *done = VARIANT_TRUE;
    return S_OK;
}

HRESULT ParameterDisplay::AddParameter(ULONG id, BSTR name, BSTR format, VARIANT_BOOL* done) {
    if (!done) return E_POINTER;
    *done = VARIANT_FALSE;
    return Guarded([&] {
        const Binding binding{id, CComBSTR(ViewOf(name)),
                              DecimalsOf(ViewOf(format)).value_or(kUsualDecimals)};
        // A parameter added again is replaced where it stands, so the order that a display may
        // draw by doesn't change.
        const auto old = std::ranges::find(m_bindings, id, &Binding::id);
        if (old == m_bindings.end())
            m_bindings.push_back(binding);
        else
            *old = binding;
        Redraw();
        *done = VARIANT_TRUE;
        return S_OK;
    });
}

HRESULT ParameterDisplay::StartBinding(LONG* done) {
    if (!done) return E_POINTER;
    // Only the bindings go. Values and statuses stay, and a parameter bound again shows its last
    // value at once.
    m_bindings.clear();
    Redraw();
    *done = VARIANT_TRUE;  // pages of some DTMs bind nothing after a 0
    return S_OK;
}

HRESULT ParameterDisplay::ShowValue(ULONG id, VARIANT value) {
    return Guarded([&] {
        // Copied before the map is touched, so an exception while copying leaves the former value
        // in place.
        CComVariant copy(value);
        Known& known = m_known[id];
        known.value = std::move(copy);
        known.shown = true;
        Redraw();
        return S_OK;
    });
}

HRESULT ParameterDisplay::SetParameterStatus(ULONG id, ULONG status) {
    return Guarded([&] {
        // May create the entry before a value has come. shown stays false then, and GetValue still
        // fails.
        m_known[id].status = status;
        Redraw();
        return S_OK;
    });
}

HRESULT ParameterDisplay::GetValue(ULONG id, VARIANT* value) {
    if (!value) return E_POINTER;
    const auto known = m_known.find(id);
    if (known == m_known.end() || !known->second.shown) return E_FAIL;
    // The caller's variant may be uninitialized, and VariantCopy first clears its target, which
    // would free whatever happened to be in it.
    VariantInit(value);
    return VariantCopy(value, &known->second.value);
}

HRESULT ParameterDisplay::Request(LONG code, VARIANT data, VARIANT_BOOL* answer) {
    if (!answer) return E_POINTER;
    *answer = VARIANT_FALSE;
    if (code == kSetUpBar) {
        *answer = VARIANT_TRUE;
        return S_OK;
    }
    if (code != kFocusInvalidParameter) return E_NOTIMPL;
    CComVariant id;
    // The id may come in any type that converts to an unsigned number; what doesn't convert is
    // returned as the error.
    const HRESULT result = id.ChangeType(VT_UI4, &data);
    if (FAILED(result)) return result;
    // A success with the answer false: this parameter is not invalid, or is unknown here, and the
    // focus stays where it is.
    if (!Find(id.ulVal).Invalid()) return S_OK;
    *answer = VARIANT_TRUE;
    SetFocus(m_hWnd);
    return S_OK;
}

HRESULT ParameterDisplay::ReleaseConnection(LONG* done) {
    if (!done) return E_POINTER;
    Disconnect();
    Redraw();
    *done = VARIANT_TRUE;
    return S_OK;
}

// Can run twice, by ReleaseConnection and again at the window's end; the second time there is
// nothing left to drop.
void ParameterDisplay::Disconnect() {
    m_bindings.clear();
    m_known.clear();
    m_dtm.Release();
}

HRESULT ParameterDisplay::OnLanguageChanged(LCID) {
    Redraw();
    return S_OK;
}

ParameterDisplay::Known ParameterDisplay::Find(ULONG id) const {
    const auto known = m_known.find(id);
    // An unknown id reads as an empty value with status 0: available, and neither insecure nor
    // invalid.
    return known == m_known.end() ? Known() : known->second;
}

TextForm ParameterDisplay::FormOf(ULONG id) const {
    return TextFormOf(CComQIPtr<IqoFdtParameterInfo>(m_dtm), id);
}

std::u16string ParameterDisplay::UnitOf(ULONG id) const {
    CComBSTR text;
    // Without a DTM the text stays empty, which callers take as having no unit.
    if (m_dtm) GetParameterUnitText(m_dtm, id, true, &text);
    return std::u16string(text.View());
}

std::u16string ParameterDisplay::Translated(const char16_t* name, const char16_t* english) const {
    const CComQIPtr<IqoFdtTranslation> translation(m_dtm);
    CComBSTR text;
    VARIANT_BOOL found = VARIANT_FALSE;
    const CComBSTR path(std::u16string(u"localization/StringList/") + name);
    // The English text steps in if there is no DTM, if it doesn't translate, if the call fails, or
    // if it finds nothing.
    const bool known = translation && SUCCEEDED(translation->Translate(path, &text, &found)) && found;
    return known ? std::u16string(text.View()) : english;
}

LRESULT ParameterDisplay::OnDraw(UINT, WPARAM, LPARAM list, BOOL&) {
    RECT client{};
    GetClientRect(m_hWnd, &client);
    // The message carries the address of the sender's list, which is filled in place. A client
    // area starts at 0, 0, so right and bottom are its size.
    Draw(*reinterpret_cast<DrawList*>(list), {client.right, client.bottom});
    return 0;
}
