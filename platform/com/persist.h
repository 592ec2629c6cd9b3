#pragma once

// Objects that store themselves in streams and property bags.

#include <span>

#include "platform/com/stream.h"

struct IPersist : IUnknown {
    virtual HRESULT GetClassID(CLSID* out) = 0;
};
DECLARE_UUID(IPersist, "0000010C-0000-0000-C000-000000000046");

struct IPersistStream : IPersist {
    virtual HRESULT IsDirty() = 0;  // S_OK: changed since the last save, else S_FALSE
    virtual HRESULT Load(IStream* stream) = 0;
    virtual HRESULT Save(IStream* stream, BOOL clearDirty) = 0;
    virtual HRESULT GetSizeMax(ULARGE_INTEGER* size) = 0;
};
DECLARE_UUID(IPersistStream, "00000109-0000-0000-C000-000000000046");

// The same slots and one more, so that it can be passed for an IPersistStream.
struct IPersistStreamInit : IPersistStream {
    virtual HRESULT InitNew() = 0;
};
DECLARE_UUID(IPersistStreamInit, "7FD52380-4E07-101B-AE2D-08002B2EC713");

struct IErrorLog : IUnknown {
    virtual HRESULT AddError(LPCOLESTR property, EXCEPINFO* exception) = 0;
};
DECLARE_UUID(IErrorLog, "3127CA40-446E-11CE-8135-00AA004BB851");

struct IPropertyBag : IUnknown {
    // `value` comes in with the type wanted, or VT_EMPTY for any.
    virtual HRESULT Read(LPCOLESTR name, VARIANT* value, IErrorLog* errors) = 0;
    virtual HRESULT Write(LPCOLESTR name, VARIANT* value) = 0;
};
DECLARE_UUID(IPropertyBag, "55272A00-42CB-11CE-8135-00AA004BB851");

struct IPersistPropertyBag : IPersist {
    virtual HRESULT InitNew() = 0;
    virtual HRESULT Load(IPropertyBag* bag, IErrorLog* errors) = 0;
    virtual HRESULT Save(IPropertyBag* bag, BOOL clearDirty, BOOL saveAll) = 0;
};
DECLARE_UUID(IPersistPropertyBag, "37D84F60-42CB-11CE-8135-00AA004BB851");

// --- Objects in streams: 16 bytes class id, then the object's own data ------------------------------------

PLATFORM_API HRESULT WriteClassStm(IStream* stream, REFCLSID clsid);
PLATFORM_API HRESULT ReadClassStm(IStream* stream, CLSID* out);
PLATFORM_API HRESULT OleSaveToStream(IPersistStream* object, IStream* stream);
// Creates the object that the stream holds and lets it load itself. Stored data must not choose what code
// runs: a class outside of `allowed` is refused with E_ACCESSDENIED. A null object (CLSID_NULL) is
// REGDB_E_CLASSNOTREG.
PLATFORM_API HRESULT OleLoadFromStream(IStream* stream, REFIID iid, void** out,
                                       std::span<const CLSID> allowed);

// Texts: a 32-bit count of the bytes with the closing zero, then these; 0 for a null text. Reading refuses
// a count above `maximum` with E_ACCESSDENIED before it takes memory; every failure sets the stream back to
// where the text began and leaves null.
PLATFORM_API HRESULT WriteBstrToStream(IStream* stream, BSTR text);
PLATFORM_API HRESULT ReadBstrFromStream(IStream* stream, BSTR* out, ULONG maximum = 0x100000);

// --- Base classes for objects that have no properties of their own to store --------------------------------

// Written behind the properties of an object; a higher number comes from a later system and is refused.
inline constexpr DWORD kPropertyStreamVersion = 0x0E00;

// Class offers GetObjectCLSID() (CComCoClass) and m_bRequiresSave, its dirty flag. A class that stores data
// overrides Load, Save and InitNew.
template <class Class>
class IPersistStreamInitImpl : public IPersistStreamInit {
public:
    HRESULT GetClassID(CLSID* out) override {
        if (!out) return E_POINTER;
        *out = Class::GetObjectCLSID();
        return S_OK;
    }
    HRESULT IsDirty() override { return static_cast<Class*>(this)->m_bRequiresSave ? S_OK : S_FALSE; }
    HRESULT Load(IStream* stream) override {
        if (!stream) return E_POINTER;
        DWORD version = 0;
        const HRESULT result = ReadAll(stream, &version, sizeof version);
        if (FAILED(result)) return result;
        if (version > kPropertyStreamVersion) return E_FAIL;
        static_cast<Class*>(this)->m_bRequiresSave = false;
        return S_OK;
    }
    HRESULT Save(IStream* stream, BOOL clearDirty) override {
        if (!stream) return E_POINTER;
        const HRESULT result = WriteAll(stream, &kPropertyStreamVersion, sizeof kPropertyStreamVersion);
        if (SUCCEEDED(result) && clearDirty) static_cast<Class*>(this)->m_bRequiresSave = false;
        return result;
    }
    HRESULT GetSizeMax(ULARGE_INTEGER* size) override {
        if (!size) return E_POINTER;
        size->QuadPart = sizeof kPropertyStreamVersion;
        return S_OK;
    }
    HRESULT InitNew() override {
        static_cast<Class*>(this)->m_bRequiresSave = true;
        return S_OK;
    }
};

template <class Class>
class IPersistPropertyBagImpl : public IPersistPropertyBag {
public:
    HRESULT GetClassID(CLSID* out) override {
        if (!out) return E_POINTER;
        *out = Class::GetObjectCLSID();
        return S_OK;
    }
    HRESULT InitNew() override {
        static_cast<Class*>(this)->m_bRequiresSave = true;
        return S_OK;
    }
    HRESULT Load(IPropertyBag* bag, IErrorLog*) override {
        if (!bag) return E_POINTER;
        static_cast<Class*>(this)->m_bRequiresSave = false;
        return S_OK;
    }
    HRESULT Save(IPropertyBag* bag, BOOL clearDirty, BOOL) override {
        if (!bag) return E_POINTER;
        if (clearDirty) static_cast<Class*>(this)->m_bRequiresSave = false;
        return S_OK;
    }
};
