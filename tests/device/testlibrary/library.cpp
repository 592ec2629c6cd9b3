#include "platform/com/marshal.h"
#include "tests/device/testlibrary/MeterDtm.h"
#include "toolkit/include/DeviceDictionary.h"
#include "toolkit/include/DeviceSideEffects.h"
#include "toolkit/include/DtmRegistration.h"
#include "toolkit/include/qoFDT_DtmThreadImpl.h"
#include "toolkit/include/qoFDT_HartConnection.h"
#include "toolkit/include/qoFDT_HartProcessChannel.h"

class MeterThread : public CqoFDT_DtmThreadImpl, public CComCoClass<MeterThread, &CLSID_MeterThread> {
protected:
    const DtmProfile& Profile() const override { return MeterProfile(); }
};

class MeterConnection : public CqoFDT_HartConnectionImpl,
                        public CComCoClass<MeterConnection, &CLSID_MeterConnection> {
public:
    MeterConnection()
        : CqoFDT_HartConnectionImpl(std::make_unique<CqoFDT_HartProtocolImpl>(MeterProfile())) {}

protected:
    const DtmProfile& Profile() const override { return MeterProfile(); }
};

class MeterChannel : public CqoFDT_HartProcessChannelImpl,
                     public CComCoClass<MeterChannel, &CLSID_MeterChannel> {
public:
    HRESULT GetClassID(CLSID* out) override {
        *out = CLSID_MeterChannel;
        return S_OK;
    }
    const DtmProfile& Profile() const override { return MeterProfile(); }
};

const ParamDictionary& MeterDtm::Dictionary(LONG) {
    static const ParamDictionary dictionary =
        BuildParameterDictionary(MeterDescription(), SideEffectsOf<MeterDescription>());
    return dictionary;
}

MARSHAL_INTERFACE(IMeterDtm, &IMeterDtm::CheckDevice, &IMeterDtm::StartOnlineParamAction);

REGISTER_CLASS(MeterDtm, .progId = "MeterDtm.MeterDtm", .description = "Meter DTM",
               .categories = kDtmCategories, .updateRegistry = &AnnounceDtmChange, .first = true);
REGISTER_CLASS(MeterThread, .progId = "MeterDtm.Thread", .description = "Meter DTM thread");
REGISTER_CLASS(MeterConnection, .progId = "MeterDtm.Connection", .description = "Meter connection");
REGISTER_CLASS(MeterChannel, .progId = "MeterDtm.Channel", .description = "Meter channel");
IMPLEMENT_LIBRARY("3E0F7B52-6C1A-4D7E-8B94-52A1D0C7E806");
static const LibraryResources resources(MeterDescription().Tables().texts,
                                        MeterDescription().Tables().documents);
