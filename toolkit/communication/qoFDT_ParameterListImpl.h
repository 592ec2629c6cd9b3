#pragma once

// Named lists of parameter ids: what to upload, to download, to verify, or to hand to the communication as
// one unit. Lists live as long as the DTM object and are not stored.
//
// A list is named by a value of any type; values match when type and content are equal. Members may be listed
// twice.

#include <vector>

#include "toolkit/include/interfaces/Parameters.h"

class CqoFDT_ParameterListImpl : public IDispatchImpl<IqoFDTParamList> {
public:
    BEGIN_COM_MAP(CqoFDT_ParameterListImpl)
    COM_INTERFACE_ENTRY(IqoFDTParamList)
    END_COM_MAP()

    HRESULT CreateList(VARIANT id, VARIANT parentId, VARIANT keys, VARIANT values,
                       VARIANT_BOOL* created) override;
    HRESULT DeleteList(VARIANT id, VARIANT_BOOL* deleted) override;
    HRESULT ListExists(VARIANT id, VARIANT_BOOL* exists, VARIANT_BOOL* done) override;
    HRESULT GetLists(VARIANT parentId, VARIANT* ids, VARIANT_BOOL* done) override;
    HRESULT AddToList(VARIANT id, VARIANT members, VARIANT_BOOL* done) override;
    HRESULT RemoveFromList(VARIANT id, VARIANT members, VARIANT_BOOL* removed) override;
    HRESULT GetListMembers(VARIANT id, VARIANT* members, VARIANT_BOOL* done) override;
    HRESULT SetListAttributes(VARIANT id, VARIANT keys, VARIANT values, VARIANT_BOOL* done) override;
    HRESULT GetListAttributes(VARIANT id, VARIANT keys, VARIANT* values, VARIANT_BOOL* done) override;

protected:
    ~CqoFDT_ParameterListImpl() = default;

private:
    struct Attribute {
        CComVariant key;
        CComVariant value;
    };
    struct CParamListEntry {
        CComVariant id;
        CComVariant parentId;  // VT_EMPTY: none
        std::vector<CComVariant> members;
        std::vector<Attribute> attributes;
    };
    static HRESULT SetAttributes(CParamListEntry& list, const VARIANT& keys, const VARIANT& values);
    CParamListEntry* Find(const VARIANT& id);

    std::vector<CParamListEntry> m_lists;  // children stand behind their parent
};
