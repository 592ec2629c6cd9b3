// The document of parameter values that goes from one instance to another: one that does not load changes
// nothing, and what was taken from one comes back the same from its own document.

#include <cstdlib>

#include "tests/toolkit/fixtures/DocumentObject.h"

namespace {

CComPtr<CComObject<DocumentObject>> NewDtm() {
    auto dtm = NewObject<DocumentObject>();
    dtm->AddDefinitions(SmallDictionary());
    return dtm;
}

CComBSTR Export(DocumentObject* dtm) {
    CComBSTR document;
    if (dtm->ExportParamValuesAsXML(nullptr, false, false, &document) != S_OK) std::abort();
    return document;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, std::size_t size) {
    CoInitialize(nullptr);
    {
        const auto dtm = NewDtm(), fresh = NewDtm();
        const CComBSTR before = Export(dtm);
        const CComBSTR document(std::string_view(reinterpret_cast<const char*>(data), size));
        if (dtm->ImportParamValuesAsXML(document, nullptr, 0) != S_OK && !(Export(dtm) == before))
            std::abort();
        if (fresh->ImportParamValuesAsXML(Export(dtm), nullptr, 0) != S_OK || !(Export(fresh) == Export(dtm)))
            std::abort();
    }
    CoUninitialize();
    return 0;
}
