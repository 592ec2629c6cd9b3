#include "family/pages/ManualPage.h"

#include "platform/system/shell.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/qoFDT_Log.h"

std::string ManualPage::Path() const {
    constexpr LCID kPrimaryLanguage = 0x3FF, kGerman = 7;
    const std::string folder = ReadFileSetting(Model().profile, "DocumentsPath");
    LCID language = 0;
    if (const CComQIPtr<IqoFdtBaseDTM> dtm(Dtm()); dtm) dtm->GetCurLanguageId(&language);
    const bool isGerman = (language & kPrimaryLanguage) == kGerman;
    for (const Manual& manual : Manuals())
        if (manual.variants & Variant() && !folder.empty())
            return folder + "\\" + (isGerman ? manual.german : manual.english);
    return {};
}

void ManualPage::OnShowWindow(bool shown) {
    constexpr UINT kNotOpenedText = 6873;
    const CComPtr<IPropertyPage> alive(this);
    DevicePage::OnShowWindow(shown);
    const CComPtr<IqoFdtParameterHandler4> dtm(Dtm());
    if (!shown || !dtm) return;
    const std::string path = Path();
    if (IsLogEnabled()) WriteLogA(("open the manual " + path).c_str());
    const HINSTANCE opened = ShellExecuteA(nullptr, "open", path.c_str(), nullptr, nullptr, SW_SHOWNORMAL);
    if (reinterpret_cast<intptr_t>(opened) <= 32) ShowUserMessage(dtm, kNotOpenedText);
}
