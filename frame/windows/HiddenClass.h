#pragma once

// While it exists, nobody in this process can create objects of the class, as if it were not registered.

#include "platform/com/classes.h"

class HiddenClass final : public IClassFactory {
public:
    explicit HiddenClass(REFCLSID clsid) {
        CoRegisterClassObject(clsid, this, CLSCTX_INPROC_SERVER, 0, &m_cookie);
    }
    ~HiddenClass() { CoRevokeClassObject(m_cookie); }

    HRESULT QueryInterface(REFIID, void** out) override {
        *out = nullptr;
        return REGDB_E_CLASSNOTREG;
    }
    ULONG AddRef() override { return 2; }
    ULONG Release() override { return 1; }
    HRESULT CreateInstance(IUnknown*, REFIID, void**) override { return REGDB_E_CLASSNOTREG; }
    HRESULT LockServer(BOOL) override { return S_OK; }

private:
    DWORD m_cookie = 0;
};
