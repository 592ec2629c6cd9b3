/*
 * Makes a new UUID and returns it as text, also when it is unique only on this computer.
 */
#include "toolkit/values/qoFDT_InvokeId.h"

HRESULT CreateInvokeId(BSTR* invokeId) {
    if (!invokeId) return E_INVALIDARG;
    *invokeId = nullptr;
    UUID id;
    const LONG status = UuidCreate(&id);
    if (status != RPC_S_OK && status != RPC_S_UUID_LOCAL_ONLY) return E_FAIL;
    return Guarded([&] { return CComBSTR(GuidToText(id)).CopyTo(invokeId); });
}
