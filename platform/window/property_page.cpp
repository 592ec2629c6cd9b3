#include "platform/window/property_page.h"

#include <cstring>

#include "platform/com/classes.h"
#include "platform/system/text.h"

HRESULT PropertyPage::SetPageSite(IPropertyPageSite* site) {
    if (site && m_pPageSite) return E_UNEXPECTED;
    m_pPageSite = site;
    return S_OK;
}

HRESULT PropertyPage::SetObjects(ULONG count, IUnknown** objects) {
    m_objects.clear();
    if (count == 0) return S_OK;
    if (!objects) return E_POINTER;
    m_objects.assign(objects, objects + count);
    return S_OK;
}

HRESULT PropertyPage::Activate(HWND parent, const RECT* place, BOOL) {
    if (!place) return E_POINTER;
    if (m_hWnd) return E_UNEXPECTED;
    if (!CreateDialogParamA(Module(), TemplateId(), parent, this, 0)) return E_FAIL;
    ShowWindow(m_hWnd, SW_HIDE);
    return Move(place);
}

HRESULT PropertyPage::Deactivate() {
    if (!m_hWnd) return E_UNEXPECTED;
    DestroyWindow(m_hWnd);
    return S_OK;
}

HRESULT PropertyPage::Show(UINT command) {
    if (!m_hWnd) return E_UNEXPECTED;
    ShowWindow(m_hWnd, static_cast<int>(command));
    return S_OK;
}

HRESULT PropertyPage::Move(const RECT* place) {
    if (!m_hWnd) return E_UNEXPECTED;
    if (!place) return E_POINTER;
    MoveWindow(m_hWnd, place->left, place->top, place->right - place->left, place->bottom - place->top, TRUE);
    return S_OK;
}

HRESULT PropertyPage::GetPageInfo(PROPPAGEINFO* info) {
    if (!info) return E_POINTER;
    const DialogTemplate* dialog = FindDialog(Module(), TemplateId());
    if (!dialog) return E_FAIL;
    const auto text = [this](UINT id) -> LPOLESTR {
        char buffer[1024];
        if (!id || LoadStringA(Module(), id, buffer, sizeof buffer) == 0) return nullptr;
        return CopyToTaskMemory(ToUtf16(buffer));
    };
    *info = {.cb = sizeof(PROPPAGEINFO),
             .pszTitle = text(m_dwTitleID),
             .size = {DialogX(dialog->width), DialogY(dialog->height)},
             .pszDocString = text(m_dwDocStringID),
             .pszHelpFile = text(m_dwHelpFileID),
             .dwHelpContext = 0};
    return S_OK;
}

LPOLESTR CopyToTaskMemory(std::u16string_view text) {
    const auto copy = static_cast<LPOLESTR>(CoTaskMemAlloc((text.size() + 1) * sizeof(OLECHAR)));
    if (!copy) return nullptr;
    std::memcpy(copy, text.data(), text.size() * sizeof(OLECHAR));
    copy[text.size()] = 0;
    return copy;
}

void FreePageInfo(PROPPAGEINFO& info) {
    for (LPOLESTR* text : {&info.pszTitle, &info.pszDocString, &info.pszHelpFile})
        CoTaskMemFree(std::exchange(*text, nullptr));
}

HRESULT ListPages(std::span<const CLSID> classes, CAUUID* pages) {
    if (!pages) return E_POINTER;
    pages->cElems = static_cast<ULONG>(classes.size());
    pages->pElems = static_cast<GUID*>(CoTaskMemAlloc(classes.size_bytes()));
    if (!pages->pElems) {
        pages->cElems = 0;
        return E_OUTOFMEMORY;
    }
    std::memcpy(pages->pElems, classes.data(), classes.size_bytes());
    return S_OK;
}
