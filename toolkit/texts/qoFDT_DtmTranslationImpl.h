#pragma once

// The texts of a DTM object in the user's language. One file beside the library holds all translations; what
// it lacks is shown in the built-in English.
//
// A text is found by its path in the file: an element with a "locale" child for each language. A language
// code with a region ("de-at") falls back to the language ("de"), then to "en-us", then to "en".

#include <memory>

#include "toolkit/dtm/DtmPart.h"
#include "toolkit/include/interfaces/Translation.h"

class ParameterTexts;

class CqoFDT_DtmTranslationImpl : public virtual DtmPart,
                                  public IDispatchImpl<IqoFdtTranslation>,
                                  public IDispatchImpl<IqoFdtDtmTranslation>,
                                  public IDispatchImpl<IqoFdtTranslationEvent>,
                                  public IDispatchImpl<IqoFDT_AboutInformations> {
public:
    BEGIN_COM_MAP(CqoFDT_DtmTranslationImpl)
    COM_INTERFACE_ENTRY(IqoFdtTranslation)
    COM_INTERFACE_ENTRY(IqoFdtTranslationEvent)
    COM_INTERFACE_ENTRY(IqoFdtDtmTranslation)
    COM_INTERFACE_ENTRY(IqoFDT_AboutInformations)
    END_COM_MAP()

    // IqoFdtTranslation
    HRESULT Translate(BSTR path, BSTR* text, VARIANT_BOOL* found) override;
    HRESULT GetSupportedLanguageCount(LONG* count) override;
    HRESULT GetSupportedLanguageByIndex(LONG index, LCID* languageId) override;
    HRESULT SelectLanguage(LCID languageId, VARIANT_BOOL* found) override;
    HRESULT SetLanguageDocument(BSTR document, VARIANT_BOOL* loaded) override;
    HRESULT HasTranslationNode(BSTR path, VARIANT_BOOL* found) override;
    HRESULT GetTranslation(BSTR languageCode, BSTR path, BSTR* text, VARIANT_BOOL* found) override;
    HRESULT AddFunctionTranslation(LONG functionId, BSTR templateFile) override;
    // IqoFdtDtmTranslation
    HRESULT InitializeTranslation(VARIANT_BOOL* done) override;
    HRESULT UninitializeTranslation(VARIANT_BOOL* done) override;
    HRESULT OnSetLanguage(LCID languageId, VARIANT_BOOL* done) override;
    // IqoFdtTranslationEvent
    HRESULT OnLanguageChanged(LCID languageId) override;
    // IqoFDT_AboutInformations
    HRESULT GetAboutFile(BSTR* path) override;

    // The folder of the translation file, with a backslash at its end.
    CComBSTR GetTranslationPath() const;

protected:
    ~CqoFDT_DtmTranslationImpl() = default;

private:
    HRESULT LoadDocument();

    CComBSTR Find(const OLECHAR* path);  // null when there is no translation

    CComPtr<IXMLDOMDocument2> m_document;
    std::shared_ptr<ParameterTexts> m_parameterTexts;
    bool m_shared = false;
    CComBSTR m_languageCode{u"en-us"};
};
