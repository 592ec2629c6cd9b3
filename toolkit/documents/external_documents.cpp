#include <iterator>

#include "toolkit/documents/qoFDT_ExtDocumentMgr.h"
#include "toolkit/system/qoFDT_Files.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

namespace {

constexpr const char16_t* kClassifications[] = {nullptr, u"help", u"technicalDocumentation",
                                                u"orderingInformation", u"miscellaneous"};
constexpr const char16_t* kGraphicStates[] = {nullptr, u"device", u"diagnosis", u"oem"};

template <size_t size>
const char16_t* NameOf(const char16_t* const (&names)[size], int number) {
    return number >= 0 && static_cast<size_t>(number) < size ? names[number] : nullptr;
}

// A file that is not where its path says is looked for beside the library. A web address is no file.
CComBSTR Resolve(const SExtDocumentEntry& entry) {
    const bool isAddress =
        entry.kind == SExtDocumentEntry::Url && entry.path.View().find(u"://") != std::u16string::npos;
    return isAddress ? entry.path : ResolveDocumentPath(entry.path, true);
}

std::u16string InnerElement(const SExtDocumentEntry& entry) {
    const std::u16string path = XmlEscaped(Resolve(entry));
    switch (entry.kind) {
        case SExtDocumentEntry::Url:
            return u"<fdt:DocumentUrl url=\"" + path + u"\" />";
        case SExtDocumentEntry::Program:
            return u"<fdt:DocumentExe file=\"" + path + u"\" parameters=\"" + XmlEscaped(entry.parameters) +
                   u"\" />";
        default:
            return u"<fdt:DocumentFile file=\"" + path + u"\" />";
    }
}

HRESULT HandOver(const std::u16string& text, BSTR* elements) {
    *elements = text.empty() ? nullptr : CComBSTR(text).Detach();
    return S_OK;
}

}  // namespace

HRESULT CqoFDT_ExtDocumentMgr::GetDocuments(BSTR* elements, BSTR deviceTypeId) {
    if (!elements) return E_POINTER;
    return Guarded([&] {
        std::u16string text;
        for (const SExtDocumentEntry& entry : m_externalDocuments) {
            const char16_t* classification = NameOf(kClassifications, entry.classification);
            const bool matches =
                entry.deviceType.Length() == 0 || entry.deviceType.View() == ViewOf(deviceTypeId);
            if (entry.kind > SExtDocumentEntry::Program || !matches || !classification) continue;
            text += FormatText(
                u"<fdt:DtmDocument xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\" label=\"%s\" "
                u"help=\"%s\"  documentClassification=\"%s\" documentLanguageId=\"%d\">\t%s"
                u"</fdt:DtmDocument>\n",
                XmlEscaped(entry.label).c_str(), XmlEscaped(entry.help).c_str(), classification,
                entry.languageId, InnerElement(entry).c_str());
        }
        return HandOver(text, elements);
    });
}

HRESULT CqoFDT_ExtDocumentMgr::GetDeviceBitmaps(BSTR* elements, BSTR deviceTypeId) {
    return GetPictures(u"DeviceBitmap", SExtDocumentEntry::Bitmap, elements, deviceTypeId);
}

HRESULT CqoFDT_ExtDocumentMgr::GetDeviceIcons(BSTR* elements, BSTR deviceTypeId) {
    return GetPictures(u"DeviceIcon", SExtDocumentEntry::Icon, elements, deviceTypeId);
}

HRESULT CqoFDT_ExtDocumentMgr::GetPictures(const char16_t* element, SExtDocumentEntry::Kind kind,
                                           BSTR* elements, BSTR deviceTypeId) {
    if (!elements) return E_POINTER;
    return Guarded([&] {
        std::u16string text;
        for (const SExtDocumentEntry& entry : m_externalDocuments) {
            const bool ofEveryType = kind == SExtDocumentEntry::Bitmap && entry.deviceType.Length() == 0;
            if (entry.kind != kind || (!ofEveryType && entry.deviceType.View() != ViewOf(deviceTypeId)))
                continue;
            const char16_t* name = NameOf(kGraphicStates, entry.graphicState);
            const std::u16string state =
                name ? FormatText(u"deviceGraphicState=\"%s\"", name) : std::u16string();
            text += FormatText(u"<fdt:%s xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\" %s path=\"%s\" />\n",
                               element, state.c_str(), XmlEscaped(Resolve(entry)).c_str());
        }
        return HandOver(text, elements);
    });
}
