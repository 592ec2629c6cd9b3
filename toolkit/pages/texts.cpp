// Captions, pictures and tooltips in the user's language. What the translation file lacks stays as it is.

#include "platform/window/drawing.h"
#include "platform/window/hosting.h"
#include "toolkit/include/ControlValues.h"
#include "toolkit/include/DevicePage.h"
#include "toolkit/include/ScopeExit.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/qoFDT_VariantConversion.h"
#include "toolkit/parameters/IncomingValues.h"

namespace {

constexpr LONG kNoDate = 2012;

}  // namespace

HRESULT DevicePage::OnLanguageChanged(LCID languageId) {
    return Guarded([&] {
        const CComPtr<IPropertyPage> alive(this);
        if (languageId == 0) {
            m_tooltips.Clear();
            return S_OK;
        }
        if (!m_hWnd || !m_info) return S_OK;
        TranslateParameterControls();
        for (const pages::ControlName& name : m_model->names) TranslateControl(name);
        for (Entry& entry : m_entries) {
            SetParameterLabelById(entry.Id());
            SetStatusTooltip(entry);
            // The decimal sign may be another one.
            if (!entry.typed && entry.shownValue.vt == VT_R4) WriteShownValue(entry);
        }
        return S_OK;
    });
}

// Empty when there is none.
CComBSTR DevicePage::Translate(const std::u16string& path) const {
    const CComQIPtr<IqoFdtTranslation> translation(m_dtmObject);
    CComBSTR text;
    VARIANT_BOOL found = VARIANT_FALSE;
    if (!translation || FAILED(translation->Translate(CComBSTR(path), &text, &found)) || !found ||
        text.View() == path)
        return {};
    return text;
}

std::u16string DevicePage::TextPath() const {
    return FormatText(u"localization/ActiveXList/ActiveX[@classname=\"%s\"]",
                      ToUtf16(m_model->description).c_str());
}

// The limits are told in the unit that stands beside the field.
CComBSTR DevicePage::ObjectionTo(const Entry& entry) const {
    const CComPtr<IqoFdtParameterHandler4> dtm(m_dtm);
    const std::u16string text = WindowText(Control(entry.row->control));
    if (!dtm) return {};
    if (entry.isDate) return FillPlaceholder(GetToolkitMessage(dtm, kNoDate), text);
    ParInfo info;
    CComVariant stored;
    dtm->GetItemById(entry.Id(), &info);
    if (entry.unitId) GetParameterValue(entry.unitId, &stored);
    ParLimits limits = LimitsOf(dtm, info);
    for (CComVariant* limit : {&limits.minimum, &limits.maximum})
        Convert(entry.Id(), WholeNumberOf(stored), entry.unit, limit);
    return ObjectionToText(dtm, info, limits, text);
}

// Values explain themselves by what their parameter is.
void DevicePage::TranslateParameterControls() {
    for (size_t index = 0; index < m_entries.size(); ++index) {
        const Entry& entry = m_entries[index];
        const DWORD id = entry.Id();
        const HWND control = Control(entry.row->control);
        if (!control || WholeNumberOf(GetAttribute(id, PA_EXISTS)) == 0) continue;
        if (const auto display = DisplayIn(entry.row->control); display) {
            if (const CComQIPtr<IqoFdtTranslationEvent> texts(display); texts)
                texts->OnLanguageChanged(m_language);
            continue;
        }
        const CComVariant description = GetAttribute(id, PA_DESCRIPTION);
        if (description.vt == VT_BSTR) {
            const std::u16string text(ViewOf(description.bstrVal));
            m_tooltips.Set(control, text);
            if (const HWND field = GetWindow(control, GW_CHILD); field) m_tooltips.Set(field, text);
        }
        if (entry.form.choices.vt == (VT_ARRAY | VT_BSTR)) RefreshChoices(index);
        DisplayUnitByID(id);
    }
}

// Found by the control's number, else by its name.
void DevicePage::TranslateControl(const pages::ControlName& name) {
    const HWND control = Control(name.control);
    if (!control) return;
    CComPtr<IqoFdtTranslationEvent> hosted;
    GetDlgControl(m_hWnd, name.control, __uuidof(IqoFdtTranslationEvent), reinterpret_cast<void**>(&hosted));
    if (hosted) {
        hosted->OnLanguageChanged(m_language);
        return;
    }
    const std::u16string byName =
        TextPath() + FormatText(u"/Control[@name = \"%s\"]", ToUtf16(name.name).c_str());
    const std::u16string byNumber = TextPath() + FormatText(u"/Control[@resId = \"%d\"]", name.control);
    const auto find = [&](const char16_t* what) {
        const CComBSTR text = Translate(byNumber + what);
        return text.Length() ? text : Translate(byName + what);
    };
    const CComBSTR text = find(u"/Text");
    const auto style = static_cast<DWORD>(GetWindowLongA(control, GWL_STYLE));
    if (text.Length() && controls::IsClass(control, "Static") && (style & SS_TYPEMASK) == SS_BITMAP) {
        const std::string file = ToUtf8(m_pictureFolder.View()) + ToUtf8(text.View());
        const HGDIOBJ picture = LoadImageA(nullptr, file.c_str(), IMAGE_BITMAP, 0, 0, LR_LOADFROMFILE);
        if (!picture) return;
        SendMessageA(control, STM_SETIMAGE, IMAGE_BITMAP, reinterpret_cast<LPARAM>(picture));
    } else if (text.Length()) {
        SetText(name.control, text.View());
    }
    if (const CComBSTR tip = find(u"/Tooltip"); tip.Length())
        m_tooltips.Set(control, std::u16string(tip.View()));
}

HRESULT DevicePage::GetPageInfo(PROPPAGEINFO* info) {
    const HRESULT result = PropertyPage::GetPageInfo(info);
    if (FAILED(result) || !m_dtmObject) return result;
    return Guarded([&] {
        const auto replace = [&](LPOLESTR& text, const char16_t* what) {
            const CComBSTR translated = Translate(TextPath() + what);
            if (translated.Length()) CoTaskMemFree(std::exchange(text, CopyToTaskMemory(translated.View())));
        };
        replace(info->pszTitle, TitleElement());
        replace(info->pszHelpFile, u"/HelpFile");
        return S_OK;
    });
}
