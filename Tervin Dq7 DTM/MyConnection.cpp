// A HART connection of the DTM.

#include "Tervin Dq7 DTM/Profile.h"
#include "Tervin Dq7 DTM/interfaces.h"
#include "toolkit/include/qoFDT_HartConnection.h"
#include "toolkit/include/qoFDT_HartProtocolImpl.h"

class CMyConnection : public IDispatchImpl<IMyConnection>,
                      public CqoFDT_HartConnectionImpl,
                      public CComCoClass<CMyConnection, &CLSID_MyConnection> {
public:
    // IMyConnection has to stay first, since ATL answers a query for IUnknown with the first
    // entry. An id that neither of the two entries matches goes on to the map of the HART base.
    BEGIN_COM_MAP(CMyConnection)
    COM_INTERFACE_ENTRY(IMyConnection)
    COM_INTERFACE_ENTRY2(IDispatch, IMyConnection)
    COM_INTERFACE_ENTRY_CHAIN(CqoFDT_HartConnectionImpl)
    END_COM_MAP()

    CMyConnection() : CqoFDT_HartConnectionImpl(std::make_unique<CqoFDT_HartProtocolImpl>(dq7::Profile())) {}

protected:
    // The dq7 qualifier is needed: a plain Profile() in here would call this method again without
    // end.
    const DtmProfile& Profile() const override { return dq7::Profile(); }
};

REGISTER_CLASS(CMyConnection, .progId = "TervinDq7DTM.MyConnection", .description = "MyConnection Class");
