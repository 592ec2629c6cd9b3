// A DTM's threads can reach the DTM object and the frame through every interface that they use.

#include "fdt/fdt.h"
#include "tests/platform/com_fixture.h"
#include "toolkit/include/interfaces/Channels.h"
#include "toolkit/include/interfaces/Communication.h"
#include "toolkit/include/interfaces/Dtm.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/include/interfaces/Threads.h"
#include "toolkit/include/interfaces/Translation.h"
#include "toolkit/include/interfaces/UserInterfaces.h"

namespace {

// Says yes to every interface, and takes events.
class CObliging : public CComObjectRootEx<CComSingleThreadModel>, public IDispatchImpl<IqoFdtDtmEvents> {
public:
    // ATL's CComObject sends QueryInterface here, so this takes the place of an interface map.
    // Whatever IID is asked for, the answer is the same IqoFdtDtmEvents pointer, so only that
    // interface's methods may be called through it.
    HRESULT _InternalQueryInterface(REFIID, void** out) {
        *out = static_cast<IqoFdtDtmEvents*>(this);
        AddRef();
        return S_OK;
    }
    HRESULT OnDtmEvent(VARIANT code, VARIANT data) override {
        // The event's number comes back as the result, but only on the thread that created the
        // object. A call that ran on the caller's thread would show as E_FAIL.
        return GetCurrentThreadId() == m_home && code.vt == VT_UI4 ? static_cast<HRESULT>(data.ulVal)
                                                                   : E_FAIL;
    }
    const DWORD m_home = GetCurrentThreadId();
};

}  // namespace

TEST(Marshalling, ThreadsReachDtmAndFrame) {
    // The inner block ends before CoUninitialize, so the smart pointers let go while COM is still
    // up.
    CoInitialize(nullptr);
    {
        CComObject<CObliging>* object = nullptr;
        // CreateInstance hands the object over with a reference count of zero; holder takes the
        // first reference.
        ASSERT_EQ(CComObject<CObliging>::CreateInstance(&object), S_OK);
        const CComPtr<IUnknown> holder(static_cast<IqoFdtDtmEvents*>(object));
        CComPtr<IStream> stream;
        ASSERT_EQ(CoMarshalInterThreadInterfaceInStream(__uuidof(IqoFdtDtmEvents), holder, &stream), S_OK);

        ApartmentThread thread([&] {
            CComPtr<IqoFdtDtmEvents> events;
            // This call releases the stream even when it fails, so Detach gives up the smart
            // pointer's own claim to it.
            ASSERT_EQ(CoGetInterfaceAndReleaseStream(stream.Detach(), __uuidof(IqoFdtDtmEvents),
                                                     reinterpret_cast<void**>(&events)),
                      S_OK);
            VARIANT code{}, data{};
            code.vt = data.vt = VT_UI4;
            data.ulVal = 42;
            // 42 comes back only if the arguments reached the creating thread and the result found
            // its way back.
            EXPECT_EQ(events->OnDtmEvent(code, data), 42);

            const IID used[] = {__uuidof(IqoFdtBaseDTM), __uuidof(IqoSdaHandler), __uuidof(IDtmOnlineHold),
                                __uuidof(IqoFdtOnlineParameter), __uuidof(IqoFdtParameterHandler4),
                                __uuidof(IqoFdtParameterInfo), __uuidof(IqoFdtCommClientOnlineState),
                                __uuidof(IqoFDTGenericCommService), __uuidof(IqoFdtChannelContainer4),
                                __uuidof(IqoFdtTranslation), __uuidof(IqoFdtActiveXContainer),
                                __uuidof(IqoFdtDtmThread), __uuidof(IDtmThread),
                                __uuidof(IqoFDTGenericCommServiceEvents),
                                // of the frame, and of any DTM
                                __uuidof(IDtm), __uuidof(IFdtContainer), __uuidof(IDtmEvents),
                                __uuidof(IDtmStateEvents), __uuidof(IDtmSingleDeviceDataAccessEvents)};
            for (const IID& iid : used) {
                CComPtr<IUnknown> other;
                // The object refuses no IID, so a failure here means that the interface couldn't
                // be marshalled between the threads.
                EXPECT_EQ(events->QueryInterface(iid, reinterpret_cast<void**>(&other)), S_OK)
                    << std::hex << iid.Data1;
            }
        });
    }
    CoUninitialize();
}
