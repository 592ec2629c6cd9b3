#pragma once

// The property bag through which a DTM stores its data set: one property with the bytes.

#include <span>
#include <vector>

#include "platform/platform.h"

class DataBag : public CComObjectRootEx<CComSingleThreadModel>, public IPropertyBag {
public:
    static CComPtr<DataBag> Create(std::span<const BYTE> data = {});
    const std::vector<BYTE>& Data() const { return m_data; }

    BEGIN_COM_MAP(DataBag)
    COM_INTERFACE_ENTRY(IPropertyBag)
    END_COM_MAP()

    HRESULT Read(LPCOLESTR name, VARIANT* value, IErrorLog* errors) override;
    HRESULT Write(LPCOLESTR name, VARIANT* value) override;

private:
    std::vector<BYTE> m_data;
};
