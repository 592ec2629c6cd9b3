/*
 * Answers for a channel that holds only its id and passes each call on to the object that owns the
 * data. Init has to come first: it stores the id and asks the given object for
 * IqoFdtProcessChannelImpl. The path and parameter calls then go to that interface with the id put
 * in front, and answer E_FAIL while it is missing.
 */
#include "toolkit/channels/MinimalChannel.h"

#include "fdt/channels.h"
#include "toolkit/include/interfaces/Channels.h"

namespace {

class MinimalChannel : public CComObjectRootEx<CComSingleThreadModel>,
                       public IDispatchImpl<IFdtChannel>,
                       public IDispatchImpl<IMinimalProcessChannel> {
public:
    // Both bases bring an IDispatch of their own, so the map has to name the one that answers for
    // it.
    BEGIN_COM_MAP(MinimalChannel)
    COM_INTERFACE_ENTRY(IFdtChannel)
    COM_INTERFACE_ENTRY2(IDispatch, IFdtChannel)
    COM_INTERFACE_ENTRY(IMinimalProcessChannel)
    END_COM_MAP()

    HRESULT Init(BSTR channelId, IUnknown* dtm) override {
        m_channelId = CComBSTR(ViewOf(channelId));
        m_pDtm = CComQIPtr<IqoFdtProcessChannelImpl>(dtm);
        return m_pDtm ? S_OK : E_NOINTERFACE;
    }
    HRESULT GetChannelPath(BSTR* path) override {
        return m_pDtm ? m_pDtm->GetChannelPath(m_channelId, path) : E_FAIL;
    }
    HRESULT GetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR* document) override {
        return m_pDtm ? m_pDtm->GetChannelParameters(m_channelId, parameterPath, protocolId, document)
                      : E_FAIL;
    }
    HRESULT SetChannelParameters(BSTR parameterPath, BSTR protocolId, BSTR document,
                                 VARIANT_BOOL* result) override {
        return m_pDtm ? m_pDtm->SetChannelParameters(m_channelId, parameterPath, protocolId, document, result)
                      : E_FAIL;
    }

private:
    CComBSTR m_channelId;
    CComPtr<IqoFdtProcessChannelImpl> m_pDtm;
};

}  // namespace

HRESULT CreateMinimalChannel(IUnknown** channel) {
    return CreateComObject<MinimalChannel>(nullptr, IID_IUnknown, reinterpret_cast<void**>(channel));
}
