#pragma once

// The DTM's functions, and the user interfaces that the frame has opened for them.
//
// A user interface registers itself when it opens and leaves when it closes, which may happen during any call
// to it. While a function runs, the frame's lock on the data set is held.

#include <functional>
#include <vector>

#include "fdt/dtm.h"
#include "toolkit/dtm/DtmSession.h"
#include "toolkit/functions/FunctionMenu.h"
#include "toolkit/include/interfaces/UserInterfaces.h"
#include "toolkit/thread/DtmThreadEvents.h"
#include "toolkit/xml/qoFDT_XMLHandlerImpl.h"

class CqoFDT_FunctionContainerImpl : public virtual DtmSession,
                                     public virtual DtmThreadClient,
                                     public virtual CqoFDTXMLHandlerImpl,
                                     public IDispatchImpl<IqoFdtActiveXContainer>,
                                     public IDispatchImpl<IqoFdtActiveXManagement>,
                                     public IDispatchImpl<IDtmActiveXInformation>,
                                     public IDispatchImpl<IDtmDocumentation> {
public:
    // IDtmDocumentation is the device class's entry.
    BEGIN_COM_MAP(CqoFDT_FunctionContainerImpl)
    COM_INTERFACE_ENTRY(IDtmActiveXInformation)
    COM_INTERFACE_ENTRY(IqoFdtActiveXContainer)
    COM_INTERFACE_ENTRY(IqoFdtActiveXManagement)
    END_COM_MAP()

    // IqoFdtActiveXContainer
    HRESULT GetActiveXFunctionList(BSTR* entries) override;
    HRESULT SetActiveX(BSTR invokeId, IUnknown* control) override;
    HRESULT FireSetDTMState(LONG state) override;
    HRESULT FireErrorDevParResponse(VARIANT paramId, BSTR error, VARIANT value) override;
    HRESULT FireActiveXMessage(VARIANT id, VARIANT data) override;
    HRESULT SendCloseActiveX(BSTR invokeId, VARIANT_BOOL* closed) override;
    HRESULT SendOpenActiveX(LONG functionId, VARIANT_BOOL* opened) override;
    HRESULT SetActiveXEnable(LONG functionId, LONG enable) override;
    HRESULT UserMessage(BSTR text, BSTR title, VARIANT style, LONG* answer) override;
    // IqoFdtActiveXManagement
    HRESULT SetActiveX(BSTR invokeId, IUnknown* control, LONG flags) override;
    HRESULT ReleaseActiveX(BSTR invokeId) override;
    // IDtmActiveXInformation
    HRESULT GetActiveXGuid(BSTR functionCall, BSTR* classId) override;
    HRESULT GetActiveXProgId(BSTR functionCall, BSTR* progId) override;
    // IDtmDocumentation
    HRESULT GetDocumentation(BSTR functionCall, BSTR* documentation) override;

    // For the DTM object's core.
    const FunctionRecord* GetFunctionInfoFromId(LONG id) const;  // null for an unknown one
    HRESULT GetFunctionCallId(BSTR functionCall, LONG* id);
    LONG GetActiveXCount() const { return static_cast<LONG>(m_open.size()); }
    // Asks the frame to close the user interfaces of all functions; they close later.
    HRESULT CloseAllActiveX(VARIANT_BOOL* closed);
    // What an open user interface answers for IqoFdtActiveXInfo's kind.
    HRESULT GetActiveXInformationByInvokeId(BSTR invokeId, LONG kind, VARIANT* info);

protected:
    CqoFDT_FunctionContainerImpl() = default;
    ~CqoFDT_FunctionContainerImpl() = default;

    // The functions that the library is built with. Call in the final class's constructor.
    void AddBuiltInFunctions();
    // Those that installations describe, each in a key below "Functions" of the product's key. Their texts
    // need the translation.
    void CreateFunctionsFromRegistry();

    // The documentation of a function, written by the device class.
    virtual HRESULT GetFunctionDocumentation(LONG functionId, BSTR* documentation) = 0;
    virtual CComBSTR GetTranslationFolder() = 0;

    // Of an open user interface; 0 for one that belongs to no function or is not open.
    LONG GetFunctionOf(BSTR invokeId) const;

private:
    static constexpr LONG kInsideAnother = 1;  // flag of pages
    struct SActiveXEntry {
        CComBSTR invokeId;
        CComBSTR functionCall;
        LONG functionId;
        CComPtr<IUnknown> control;
        LONG flags;
        bool lockHeld = false;
    };
    SActiveXEntry* Find(BSTR invokeId);
    HRESULT Visit(const std::function<HRESULT(IqoFdtActiveX4*)>& call);
    HRESULT TellSituation(IqoFdtActiveX4* page, bool withSchemaFolder);
    void LockForFunction(BSTR invokeId);
    void UnlockForFunction(const SActiveXEntry& closed);
    void AddFunctionEvent(LONG functionId, const OLECHAR* descriptor);
    CComBSTR GetFunctionString(const std::string& text, LONG functionId, const char16_t* attribute);

    std::vector<FunctionRecord> m_functions;
    std::vector<SActiveXEntry> m_open;  // in the order in which they opened
    LONG m_state = 0;                   // as the open user interfaces know it
};
