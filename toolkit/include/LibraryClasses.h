#pragma once

// The classes that a library needs beside its DTM and the window of its pages. The library gives them its
// profile, their class ids and the interfaces of its type library, which are the objects' identities:
//
//     using CMyConnection = LibraryConnection<dn7::Profile, &CLSID_MyConnection, IMyConnection>;
//     REGISTER_CLASS(CMyConnection, .progId = "TervinDn7DTM.MyConnection",
//                    .description = "MyConnection Class");

#include "toolkit/include/DtmProfile.h"
#include "toolkit/include/qoFDT_DtmThreadImpl.h"
#include "toolkit/include/qoFDT_HartConnection.h"
#include "toolkit/include/qoFDT_HartProcessChannel.h"
#include "toolkit/include/qoFDT_HartProtocolImpl.h"

// The object on the DTM thread.
template <const DtmProfile& (*profile)(), const CLSID* clsid>
class LibraryThread : public CqoFDT_DtmThreadImpl, public CComCoClass<LibraryThread<profile, clsid>, clsid> {
protected:
    const DtmProfile& Profile() const override { return profile(); }
};

// A HART connection of the DTM.
template <const DtmProfile& (*profile)(), const CLSID* clsid, class Interface = IDispatch>
class LibraryConnection : public IDispatchImpl<Interface>,
                          public CqoFDT_HartConnectionImpl,
                          public CComCoClass<LibraryConnection<profile, clsid, Interface>, clsid> {
public:
    BEGIN_COM_MAP(LibraryConnection)
    COM_INTERFACE_ENTRY2(Interface, IDispatchImpl<Interface>)
    COM_INTERFACE_ENTRY2(IDispatch, IDispatchImpl<Interface>)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_HartConnectionImpl)
    END_COM_MAP()

    LibraryConnection() : CqoFDT_HartConnectionImpl(std::make_unique<CqoFDT_HartProtocolImpl>(profile())) {}

protected:
    const DtmProfile& Profile() const override { return profile(); }
};

// A process value of the device.
template <const DtmProfile& (*profile)(), const CLSID* clsid, class Interface = IDispatch>
class LibraryChannel : public IDispatchImpl<Interface>,
                       public CqoFDT_HartProcessChannelImpl,
                       public CComCoClass<LibraryChannel<profile, clsid, Interface>, clsid> {
public:
    BEGIN_COM_MAP(LibraryChannel)
    COM_INTERFACE_ENTRY2(Interface, IDispatchImpl<Interface>)
    COM_INTERFACE_ENTRY2(IDispatch, IDispatchImpl<Interface>)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_HartProcessChannelImpl)
    END_COM_MAP()

    HRESULT GetClassID(CLSID* out) override {
        if (!out) return E_POINTER;
        *out = *clsid;
        return S_OK;
    }
    const DtmProfile& Profile() const override { return profile(); }
};
