#pragma once

// What all property pages do: a dialog that a frame of pages shows inside its window.

#include "platform/com/module.h"
#include "platform/window/dialog.h"
#include "platform/window/ole.h"

// A page class derives from IPropertyPageImpl and names its template as IDD.
class PLATFORM_API PropertyPage : public IPropertyPage, public WindowOwner {
public:
    HRESULT SetPageSite(IPropertyPageSite* site) override;  // null: none; a second one is E_UNEXPECTED
    // Makes the dialog as the parent's hidden child. E_UNEXPECTED while there is one.
    HRESULT Activate(HWND parent, const RECT* place, BOOL modal) override;
    HRESULT Deactivate() override;
    // Needs no window: the size is the template's, also while the page is shown at another.
    HRESULT GetPageInfo(PROPPAGEINFO* info) override;
    HRESULT SetObjects(ULONG count, IUnknown** objects) override;  // 0: none, whatever the pointer is
    HRESULT Show(UINT command) override;
    HRESULT Move(const RECT* place) override;
    HRESULT IsPageDirty() override { return m_bDirty ? S_OK : S_FALSE; }
    HRESULT Apply() override { return S_OK; }
    HRESULT Help(LPCOLESTR) override { return E_NOTIMPL; }
    HRESULT TranslateAccelerator(MSG*) override { return S_FALSE; }

    IUnknown* HeldWhileHandling() override { return static_cast<IPropertyPage*>(this); }

protected:
    virtual HINSTANCE Module() const = 0;
    virtual int TemplateId() const = 0;

    CComPtr<IPropertyPageSite> m_pPageSite;
    std::vector<CComPtr<IUnknown>> m_objects;
    UINT m_dwTitleID = 0;  // texts among the module's strings; 0: none
    UINT m_dwHelpFileID = 0;
    UINT m_dwDocStringID = 0;
    bool m_bDirty = false;
};

template <class Class>
class IPropertyPageImpl : public PropertyPage {
protected:
    HINSTANCE Module() const override { return ThisModule().Instance(); }
    int TemplateId() const override { return Class::IDD; }
};

// A copy in task memory; null when there is no memory.
PLATFORM_API LPOLESTR CopyToTaskMemory(std::u16string_view text);
// Lets go of the three texts and clears them.
PLATFORM_API void FreePageInfo(PROPPAGEINFO& info);
// For ISpecifyPropertyPages: in this order, repeats stay.
PLATFORM_API HRESULT ListPages(std::span<const CLSID> classes, CAUUID* pages);
