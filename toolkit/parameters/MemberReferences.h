#pragma once

// Parameters that are parts of another one: a master holds a byte string, typically the data of one HART
// command, and each of its servants is a run of bits in it. Both are kept in step: a master that was read or
// written gives its servants their values, a servant that was set is put back into its masters.

#include <map>
#include <vector>

#include "platform/platform.h"

class CqoFDT_ParameterHandlerImpl;

class MemberReferences {
public:
    explicit MemberReferences(CqoFDT_ParameterHandlerImpl& handler) : m_handler(handler) {}

    // Bits are numbered as in CopyBits.
    void Add(DWORD master, DWORD servant, DWORD bitOffset);

    // What follows from an action (ParamActionKind) of this parameter. S_FALSE when it is neither master nor
    // servant, E_FAIL when it is both.
    HRESULT InvokeMemberRefService(DWORD id, DWORD kind);
    // For every master; S_FALSE when there is none.
    HRESULT RunAllMemberRefServices();

private:
    struct Master;
    struct Servant;

    HRESULT InvokeMemberRefMasterService(DWORD master, DWORD kind);
    HRESULT InvokeMemberRefServantService(DWORD servant, DWORD kind);
    HRESULT GetMemberRefMasterInfo(DWORD id, Master* master);
    HRESULT GetMemberRefServantInfo(DWORD id, DWORD masterId, Servant* servant);
    // The servant's value, cut out of its master's. S_FALSE when the master has no bytes yet.
    HRESULT DoMemberRefMasterServiceForServant(const Master& master, const VARIANT& masterValue,
                                               const Servant& servant, VARIANT* value);
    // The master's value with the servant's put in.
    HRESULT DoMemberRefServantServiceForMaster(const Master& master, const Servant& servant,
                                               const VARIANT& masterValue, VARIANT* value);
    HRESULT StoreAndNotify(DWORD id, const VARIANT& value);

    CqoFDT_ParameterHandlerImpl& m_handler;
    std::map<DWORD, std::vector<DWORD>> m_servantsOfMaster;
    std::map<DWORD, std::map<DWORD, DWORD>> m_MemberRefServantsMap;  // by servant: bit offset in each master
};
