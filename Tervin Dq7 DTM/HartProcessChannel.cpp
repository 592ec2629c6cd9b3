// A process value of the device.

#include "Tervin Dq7 DTM/Profile.h"
#include "Tervin Dq7 DTM/interfaces.h"
#include "toolkit/include/qoFDT_HartProcessChannel.h"

class CHartProcessChannel : public IDispatchImpl<IHartProcessChannel>,
                            public CqoFDT_HartProcessChannelImpl,
                            public CComCoClass<CHartProcessChannel, &CLSID_HartProcessChannel> {
public:
    // IDispatch is answered through IHartProcessChannel, which settles the branch to cast along.
    // Interfaces not listed here are looked up in the map of CqoFDT_HartProcessChannelImpl, after
    // the entries above it.
    BEGIN_COM_MAP(CHartProcessChannel)
    COM_INTERFACE_ENTRY(IHartProcessChannel)
    COM_INTERFACE_ENTRY2(IDispatch, IHartProcessChannel)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_HartProcessChannelImpl)
    END_COM_MAP()

    HRESULT GetClassID(CLSID* out) override {
        // A null pointer is turned away before the write below; otherwise the caller gets
        // CLSID_HartProcessChannel, which CComCoClass supplies.
        if (!out) return E_POINTER;
        *out = GetObjectCLSID();
        return S_OK;
    }
    const DtmProfile& Profile() const override { return dq7::Profile(); }
};

REGISTER_CLASS(CHartProcessChannel, .progId = "TervinDq7DTM.HartProcessChannel",
               .description = "HartProcessChannel Class");
