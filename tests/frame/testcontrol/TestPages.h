/*
 * Declares property pages over a common base that holds the COM map, the module and the handling
 * of the dirty mark. A page adds the number of its dialog template and, if it reacts to anything,
 * a message map that leads to its private handlers. MakePage creates them.
 */
#pragma once

// The pages of the test control.

#include "platform/window/controls.h"
#include "platform/window/property_page.h"
#include "tests/frame/testcontrol/Dialogs.h"

class TestPage : public CComObjectRootEx<CComSingleThreadModel>, public PropertyPage {
public:
    BEGIN_COM_MAP(TestPage)
    COM_INTERFACE_ENTRY(IPropertyPage)
    END_COM_MAP()

    HRESULT Apply() override;

protected:
    HINSTANCE Module() const override { return ThisModule().Instance(); }
    void SetDirty();
};

template <class Page>
CComPtr<TestPage> MakePage() {
    CComObject<Page>* page = nullptr;
    // CreateInstance hands out an object without a reference; the CComPtr below takes the first
    // one. If creation fails, page is null and so is the result.
    CComObject<Page>::CreateInstance(&page);
    return CComPtr<TestPage>(page);
}

class FieldsPage : public TestPage {
public:
    // EN_CHANGE is matched by its code alone, so an edit field added to the template marks the
    // page dirty without a new entry.
    BEGIN_MSG_MAP(FieldsPage)
    MESSAGE_HANDLER(WM_INITDIALOG, OnInitDialog)
    COMMAND_CODE_HANDLER(EN_CHANGE, OnChange)
    COMMAND_HANDLER(IDC_UNIT, CBN_SELCHANGE, OnChange)
    COMMAND_HANDLER(IDC_ASK, BN_CLICKED, OnAsk)
    END_MSG_MAP()

protected:
    int TemplateId() const override { return IDD_FIELDS; }

private:
    LRESULT OnInitDialog(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnChange(WORD, WORD, HWND, BOOL&);
    LRESULT OnAsk(WORD, WORD, HWND, BOOL&);
};

class ListsPage : public TestPage {
public:
    BEGIN_MSG_MAP(ListsPage)
    MESSAGE_HANDLER(WM_INITDIALOG, OnInitDialog)
    MESSAGE_HANDLER(WM_HSCROLL, OnScroll)
    END_MSG_MAP()

protected:
    int TemplateId() const override { return IDD_LISTS; }

private:
    LRESULT OnInitDialog(UINT, WPARAM, LPARAM, BOOL&);
    LRESULT OnScroll(UINT, WPARAM request, LPARAM bar, BOOL&);
};

class DisplayPage : public TestPage {
protected:
    int TemplateId() const override { return IDD_DISPLAY; }
};
