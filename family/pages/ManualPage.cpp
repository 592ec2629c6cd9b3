#include "family/pages/ManualPage.h"

#include "platform/system/shell.h"
#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/EDD/EDD_Functions.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/qoFDT_Log.h"

// A word of the user's language tells which it is.
std::string ManualPage::Path() const {
    constexpr UINT kPressureText = 1021;
    const std::string folder = ReadFileSetting(Model().profile, "DocumentsPath");
    const bool isGerman = LoadUserMessage(Dtm(), kPressureText).View() == u"Druck";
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
