#pragma once

// What the test libraries offer: a counter that can write a log.

#include "platform/platform.h"

struct ICounter : IDispatch {
    virtual HRESULT Add(LONG number, LONG* total) = 0;
    virtual HRESULT GetThread(DWORD* id) = 0;
    virtual HRESULT SetLogging(VARIANT_BOOL on) = 0;  // for the whole library
    virtual HRESULT IsLogging(VARIANT_BOOL* out) = 0;
};
DECLARE_UUID(ICounter, "5C1B7B3A-0C62-4C0D-9B0A-5D1F3C7E2A01");

inline constexpr CLSID CLSID_FirstCounter = MakeGuid("5C1B7B3A-0C62-4C0D-9B0A-5D1F3C7E2A11");
inline constexpr CLSID CLSID_SecondCounter = MakeGuid("5C1B7B3A-0C62-4C0D-9B0A-5D1F3C7E2A12");
