// A DTM library as small as one can be.

#include "tests/dtm/testlibrary/TestDtm.h"
#include "toolkit/include/DtmRegistration.h"
#include "toolkit/include/qoFDT_DtmThreadImpl.h"
#include "toolkit/include/qoFDT_HartConnection.h"
#include "toolkit/include/qoFDT_HartProcessChannel.h"

class TestThread : public CqoFDT_DtmThreadImpl, public CComCoClass<TestThread, &CLSID_TestThread> {
protected:
    const DtmProfile& Profile() const override { return TestProfile(); }
};

class TestConnection : public CqoFDT_HartConnectionImpl,
                       public CComCoClass<TestConnection, &CLSID_TestConnection> {
public:
    TestConnection() : CqoFDT_HartConnectionImpl(std::make_unique<CqoFDT_HartProtocolImpl>(TestProfile())) {}

protected:
    const DtmProfile& Profile() const override { return TestProfile(); }
};

class TestChannel : public CqoFDT_HartProcessChannelImpl,
                    public CComCoClass<TestChannel, &CLSID_TestChannel> {
public:
    HRESULT GetClassID(CLSID* out) override {
        *out = CLSID_TestChannel;
        return S_OK;
    }
    const DtmProfile& Profile() const override { return TestProfile(); }
};

REGISTER_CLASS(TestDtm, .progId = "TestDtm.TestDtm", .description = "Test DTM", .categories = kDtmCategories,
               .updateRegistry = &AnnounceDtmChange, .first = true);
REGISTER_CLASS(TestThread, .progId = "TestDtm.Thread", .description = "Test DTM thread");
REGISTER_CLASS(TestConnection, .progId = "TestDtm.Connection", .description = "Test connection");
REGISTER_CLASS(TestChannel, .progId = "TestDtm.Channel", .description = "Test channel");
IMPLEMENT_LIBRARY("7A1C0B8E-53D4-4C77-9A60-1B7D5E2F9C06");
static const LibraryResources resources(kTestTexts, kTestDocuments);
