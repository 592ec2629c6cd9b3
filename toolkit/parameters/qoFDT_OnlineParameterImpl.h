#pragma once

// The parameter handler of the DTM object: it can also transfer whole lists of parameters from and to the
// device. Lists are named ones of IqoFDTParamList.

#include "toolkit/parameters/qoFDT_ParameterHandlerImpl.h"

// Parameters of one group go in a request of their own, between functions that may refuse it.
struct TransferEntry {
    // allowed comes in TRUE; id is the group's first member.
    using Hook = HRESULT (*)(IqoFdtParameterHandler4* handler, IqoFdtCommunicationClient4* client, VARIANT id,
                             VARIANT_BOOL* allowed);

    DWORD id;
    CComVariant group;
    DWORD access;  // CONDITION_READ, CONDITION_WRITE, CONDITION_SET for both
    Hook beforeRequest = nullptr;
    Hook afterError = nullptr;
    Hook afterRequest = nullptr;
};

class CqoFDT_OnlineParameterImpl : public CqoFDT_ParameterHandlerImpl,
                                   public IDispatchImpl<IqoFdtOnlineParameter2> {
public:
    BEGIN_COM_MAP(CqoFDT_OnlineParameterImpl)
    COM_INTERFACE_ENTRY(IqoFdtOnlineParameter2)
    COM_INTERFACE_ENTRY(IqoFdtOnlineParameter)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_ParameterHandlerImpl)
    END_COM_MAP()

    // Filled by a device class that needs them; all other parameters go in one request.
    std::vector<TransferEntry> m_transferEntries;

    // "UploadList" and "DownloadList". One that does not exist is made of the device parameters with
    // PS_TRANSFER that are readable or writable.
    HRESULT GetUploadList(VARIANT* name);
    HRESULT GetDownloadList(VARIANT* name);

    // The list from or to the device, with the actions of its parameters. invokeId is what CancelAction knows
    // it by. Reading with a mode other than 0 stores the values; writing with mode -1 sends the stored ones.
    HRESULT ReadParamIdList(const VARIANT& list, BSTR invokeId, LONG mode);
    HRESULT WriteParamIdList(const VARIANT& list, BSTR invokeId, LONG mode);

    // IqoFdtOnlineParameter2
    HRESULT DoReadParamListFromDevice(BSTR request, BSTR invokeId, VARIANT_BOOL* success) override;
    HRESULT DoWriteParamListToDevice(BSTR request, BSTR invokeId, VARIANT_BOOL* success) override;
    HRESULT CancelParamListTransfer(BSTR invokeId, VARIANT_BOOL* cancelled) override;
    HRESULT ProcessParamIdList(VARIANT list, BSTR invokeId, LONG mode, VARIANT_BOOL* success) override;
    HRESULT ProcessWriteParamIdList(VARIANT list, BSTR invokeId, LONG mode, VARIANT_BOOL* success) override;

protected:
    // Sends the stored values of the download list. The audit trail takes it as one transaction.
    virtual HRESULT WriteDataSet(BSTR invokeId);

private:
    struct Direction;
    struct Group;

    HRESULT GetTransferList(const OLECHAR* name, DWORD status, VARIANT* list);
    HRESULT CheckTransferAllowed();
    HRESULT Transfer(const Direction& direction, const VARIANT& list, BSTR invokeId, LONG mode);
    HRESULT TransferGroup(const Direction& direction, const Group& group, BSTR invokeId, LONG mode);
    HRESULT TransferIds(const Direction& direction, const std::vector<CComVariant>& ids,
                        const OLECHAR* prefix, BSTR invokeId, LONG mode);
    void GroupParamIdsByTransaction(const std::vector<CComVariant>& ids, DWORD access,
                                    std::vector<CComVariant>* ungrouped, std::vector<Group>* groups);
    HRESULT CreateTransientParamList(const std::vector<CComVariant>& ids, const OLECHAR* prefix,
                                     VARIANT* name);
};
