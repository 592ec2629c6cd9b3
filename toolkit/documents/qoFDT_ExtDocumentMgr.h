#pragma once

// Documents and pictures that belong to a device type: manuals, links, programs. The device class lists them;
// a DTM that lists none answers null texts.

#include <vector>

#include "toolkit/include/interfaces/Dtm.h"

struct SExtDocumentEntry {
    enum Classification { Help = 1, TechnicalDocumentation, OrderingInformation, Miscellaneous };
    enum Kind { File = 1, Url, Program, Bitmap, Icon };
    enum GraphicState { NoState, Device, Diagnosis, Oem };

    CComBSTR label;
    CComBSTR help;
    int classification = 0;
    LONG languageId = 0;
    Kind kind = File;
    CComBSTR path;
    int graphicState = NoState;  // of pictures
    CComBSTR parameters;         // of programs
    CComBSTR deviceType;         // empty: of every device type, but no icon
};

class CqoFDT_ExtDocumentMgr : public IDispatchImpl<IqoFdtExtDocument> {
public:
    BEGIN_COM_MAP(CqoFDT_ExtDocumentMgr)
    COM_INTERFACE_ENTRY(IqoFdtExtDocument)
    END_COM_MAP()

    HRESULT GetDocuments(BSTR* elements, BSTR deviceTypeId) override;
    HRESULT GetDeviceBitmaps(BSTR* elements, BSTR deviceTypeId) override;
    HRESULT GetDeviceIcons(BSTR* elements, BSTR deviceTypeId) override;

protected:
    ~CqoFDT_ExtDocumentMgr() = default;

    std::vector<SExtDocumentEntry> m_externalDocuments;

private:
    HRESULT GetPictures(const char16_t* element, SExtDocumentEntry::Kind kind, BSTR* elements,
                        BSTR deviceTypeId);
};
