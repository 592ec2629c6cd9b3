#pragma once

// Texts in the user's language. The rules of Dtm.h hold here too.

#include "platform/com/unknown.h"

// Looks texts up in the one translation document that the DTM object has loaded. Paths are XPath queries:
// outside text in them is a literal.
// Implemented by the DTM object; pages and channels answer with their DTM's. Called by everybody.
struct IqoFdtTranslation : IDispatch {
    virtual HRESULT Translate(BSTR path, BSTR* text, VARIANT_BOOL* found) = 0;
    virtual HRESULT GetSupportedLanguageCount(LONG* count) = 0;
    virtual HRESULT GetSupportedLanguageByIndex(LONG index, LCID* languageId) = 0;
    virtual HRESULT SelectLanguage(LCID languageId, VARIANT_BOOL* found) = 0;
    virtual HRESULT SetLanguageDocument(BSTR document, VARIANT_BOOL* loaded) = 0;
    virtual HRESULT HasTranslationNode(BSTR path, VARIANT_BOOL* found) = 0;
    virtual HRESULT Unused13() { return E_NOTIMPL; }
    virtual HRESULT GetTranslation(BSTR languageCode, BSTR path, BSTR* text, VARIANT_BOOL* found) = 0;
    virtual HRESULT AddFunctionTranslation(LONG functionId, BSTR templateFile) = 0;
};
DECLARE_UUID(IqoFdtTranslation, "7A2E43D0-9033-11D7-9094-00105AD83182");

// Implemented by the DTM object, called by its parts.
struct IqoFdtDtmTranslation : IDispatch {
    virtual HRESULT InitializeTranslation(VARIANT_BOOL* done) = 0;
    virtual HRESULT UninitializeTranslation(VARIANT_BOOL* done) = 0;
    virtual HRESULT OnSetLanguage(LCID languageId, VARIANT_BOOL* done) = 0;  // S_FALSE: not in the file
};
DECLARE_UUID(IqoFdtDtmTranslation, "67C35690-A8A1-11D7-90AE-00105AD83182");

// Read your texts again.
// Implemented by the DTM object, its channels and pages, called by the DTM object and the pages.
struct IqoFdtTranslationEvent : IDispatch {
    virtual HRESULT OnLanguageChanged(LCID languageId) = 0;
};
DECLARE_UUID(IqoFdtTranslationEvent, "BFB27AC0-976A-11D7-909B-00105AD83182");

// Implemented by the DTM object, called by pages.
struct IqoFDT_AboutInformations : IDispatch {
    virtual HRESULT GetAboutFile(BSTR* path) = 0;
};
DECLARE_UUID(IqoFDT_AboutInformations, "7EB5B581-1922-4473-AE79-6BA93AE04F38");
