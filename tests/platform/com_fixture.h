#pragma once

// Threads and objects for the tests of apartments and waits.

#include <gtest/gtest.h>

#include <functional>

#include "platform/platform.h"

// A thread that is an apartment for as long as its body runs. The destructor waits for its end, serving.
class ApartmentThread {
public:
    explicit ApartmentThread(std::function<void()> body) : m_body(std::move(body)) {
        m_handle = CreateThread(
            nullptr, 0,
            [](LPVOID self) -> DWORD {
                CoInitialize(nullptr);
                static_cast<ApartmentThread*>(self)->m_body();
                CoUninitialize();
                return 0;
            },
            this, 0, &id);
    }
    ~ApartmentThread() { Join(); }
    ApartmentThread(const ApartmentThread&) = delete;

    void Join() {
        if (!m_handle) return;
        EXPECT_TRUE(WaitWithMessagePump(m_handle, INFINITE));
        CloseHandle(std::exchange(m_handle, nullptr));
    }

    DWORD id = 0;

private:
    std::function<void()> m_body;
    HANDLE m_handle;
};

// Serves calls and messages until WM_QUIT.
inline void RunMessageLoop() {
    MSG message;
    while (GetMessageA(&message, nullptr, 0, 0)) DispatchMessageA(&message);
}

// An event that closes itself.
struct TestEvent {
    explicit TestEvent(BOOL manualReset = TRUE) : handle(CreateEvent(nullptr, manualReset, FALSE, nullptr)) {}
    ~TestEvent() { CloseHandle(handle); }
    TestEvent(const TestEvent&) = delete;
    operator HANDLE() const { return handle; }
    const HANDLE handle;
};

// Runs what the test wants done on the object's own thread.
struct IActor : IDispatch {
    virtual HRESULT Act(LONG number, IActor* caller) = 0;
    virtual HRESULT Exchange(VARIANT in, VARIANT* out) = 0;
    virtual HRESULT Answer(BSTR text, BSTR* copy, VARIANT_BOOL* done, IActor** self) = 0;
    virtual HRESULT LocalOnly() = 0;
};
DECLARE_UUID(IActor, "A1D4B2F0-6C7E-4E53-9A58-0B0F6A3C1E01");

// Answered by the same object; no description carries it.
struct IUndescribed : IUnknown {
    virtual HRESULT Nothing() = 0;
};
DECLARE_UUID(IUndescribed, "A1D4B2F0-6C7E-4E53-9A58-0B0F6A3C1E02");

class CActor : public CComObjectRootEx<CComSingleThreadModel>,
               public IDispatchImpl<IActor>,
               public IUndescribed {
public:
    BEGIN_COM_MAP(CActor)
    COM_INTERFACE_ENTRY(IActor)
    COM_INTERFACE_ENTRY2(IDispatch, IActor)
    COM_INTERFACE_ENTRY(IUndescribed)
    END_COM_MAP()

    HRESULT Act(LONG number, IActor* caller) override { return act ? act(number, caller) : S_OK; }
    HRESULT Exchange(VARIANT in, VARIANT* out) override { return exchange(in, out); }
    HRESULT Answer(BSTR text, BSTR* copy, VARIANT_BOOL* done, IActor** self) override {
        *copy = SysAllocStringLen(text, SysStringLen(text));
        *done = VARIANT_TRUE;
        AddRef();
        *self = this;
        return S_FALSE;
    }
    HRESULT LocalOnly() override { return S_OK; }
    HRESULT Nothing() override { return S_OK; }

    std::function<HRESULT(LONG, IActor*)> act;
    std::function<HRESULT(const VARIANT&, VARIANT*)> exchange;

    static CComPtr<CComObject<CActor>> Create() {
        CComObject<CActor>* actor = nullptr;
        CComObject<CActor>::CreateInstance(&actor);
        return actor;
    }
};

// Carries a pointer to the thread that calls Get, once.
class Passage {
public:
    explicit Passage(IActor* actor) {
        EXPECT_EQ(CoMarshalInterThreadInterfaceInStream(__uuidof(IActor), actor, &m_stream), S_OK);
    }
    CComPtr<IActor> Get() {
        CComPtr<IActor> actor;
        EXPECT_EQ(CoGetInterfaceAndReleaseStream(m_stream.Detach(), __uuidof(IActor),
                                                 reinterpret_cast<void**>(&actor)),
                  S_OK);
        return actor;
    }

private:
    CComPtr<IStream> m_stream;
};
