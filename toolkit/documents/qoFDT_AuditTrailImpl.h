#pragma once

// What the user changed, told to the frame's audit trail. Events are passed on while a transaction is open.

#include "toolkit/dtm/DtmSession.h"
#include "toolkit/include/interfaces/Dtm.h"

class CqoFDT_AuditTrailImpl : public virtual DtmSession, public IDispatchImpl<IqoFdtAuditTrail> {
public:
    BEGIN_COM_MAP(CqoFDT_AuditTrailImpl)
    COM_INTERFACE_ENTRY(IqoFdtAuditTrail)
    END_COM_MAP()

    HRESULT EnableTransaction(VARIANT_BOOL open, VARIANT_BOOL* done) override;
    HRESULT AddEvent(BSTR document) override;
    HRESULT AddDeviceStatusEvent(BSTR descriptor, VARIANT statusFlag, VARIANT statusIndex, BSTR statusName,
                                 BSTR statusDescriptor) override;
    HRESULT AddFunctionEvent(BSTR descriptor, BSTR display) override;
    HRESULT AddVariableEvent(BSTR descriptor, BSTR name, BSTR oldDisplay, BSTR newDisplay) override;

protected:
    ~CqoFDT_AuditTrailImpl() = default;

private:
    bool m_transactionOpen = false;
};
