#pragma once

// The two interfaces that all others stand on, and the pointers that count references.

#include <utility>

#include "platform/automation/variant.h"

// Slots 0 to 2 of every interface. No virtual destructor: it would shift the later slots.
struct IUnknown {
    virtual HRESULT QueryInterface(REFIID id, void** object) = 0;
    virtual ULONG AddRef() = 0;
    virtual ULONG Release() = 0;

    // Asks for the interface that the pointer's type names.
    template <class T>
    HRESULT QueryInterface(T** object) {
        return QueryInterface(__uuidof(T), reinterpret_cast<void**>(object));
    }
};
DECLARE_UUID(IUnknown, "00000000-0000-0000-C000-000000000046");

struct ITypeInfo;

inline constexpr WORD DISPATCH_METHOD = 1;

struct DISPPARAMS {
    VARIANT* rgvarg;  // last argument first
    DISPID* rgdispidNamedArgs;
    UINT cArgs;
    UINT cNamedArgs;
};

struct EXCEPINFO {
    WORD wCode;
    BSTR bstrSource;
    BSTR bstrDescription;
    SCODE scode;
};

// Slots 3 to 6.
struct IDispatch : IUnknown {
    virtual HRESULT GetTypeInfoCount(UINT* count) = 0;
    virtual HRESULT GetTypeInfo(UINT index, LCID locale, ITypeInfo** info) = 0;
    virtual HRESULT GetIDsOfNames(REFIID reserved, LPOLESTR* names, UINT count, LCID locale, DISPID* ids) = 0;
    virtual HRESULT Invoke(DISPID id, REFIID reserved, LCID locale, WORD flags, DISPPARAMS* parameters,
                           VARIANT* result, EXCEPINFO* exception, UINT* badArgument) = 0;
};
DECLARE_UUID(IDispatch, "00020400-0000-0000-C000-000000000046");

// Walks a collection. What Next writes belongs to the caller; S_FALSE when it wrote fewer than asked for.
struct IEnumVARIANT : IUnknown {
    virtual HRESULT Next(ULONG count, VARIANT* items, ULONG* fetched) = 0;
    virtual HRESULT Skip(ULONG count) = 0;
    virtual HRESULT Reset() = 0;
    virtual HRESULT Clone(IEnumVARIANT** copy) = 0;
};
DECLARE_UUID(IEnumVARIANT, "00020404-0000-0000-C000-000000000046");

inline constexpr IID IID_IUnknown = __uuidof(IUnknown);
inline constexpr IID IID_IDispatch = __uuidof(IDispatch);

// Holds one reference.
template <class T>
class CComPtr {
public:
    CComPtr() = default;
    CComPtr(std::nullptr_t) {}
    CComPtr(T* object) : p(object) {
        if (p) p->AddRef();
    }
    CComPtr(const CComPtr& other) : CComPtr(other.p) {}
    CComPtr(CComPtr&& other) noexcept : p(other.Detach()) {}
    ~CComPtr() { Release(); }

    CComPtr& operator=(CComPtr other) noexcept {
        std::swap(p, other.p);
        return *this;
    }

    operator T*() const { return p; }
    T* operator->() const { return p; }

    // For out arguments: lets go of what it held.
    T** operator&() {
        Release();
        return &p;
    }

    // Cleared before the reference is given up: the object may look back while it ends.
    void Release() {
        if (T* object = Detach()) object->Release();
    }
    void Attach(T* object) {  // takes over the caller's reference
        T* old = std::exchange(p, object);
        if (old) old->Release();
    }
    T* Detach() { return std::exchange(p, nullptr); }

    HRESULT CopyTo(T** out) const {
        if (!out) return E_POINTER;
        *out = p;
        if (p) p->AddRef();
        return S_OK;
    }
    template <class Q>
    HRESULT QueryInterface(Q** out) const {
        if (!out) return E_POINTER;
        *out = nullptr;
        return p ? p->QueryInterface(__uuidof(Q), reinterpret_cast<void**>(out)) : E_POINTER;
    }
    // Creates an object of the class and keeps its interface T (classes.h).
    HRESULT CoCreateInstance(REFCLSID clsid, IUnknown* outer = nullptr, DWORD context = 0x17);

    // Same object, whichever of its interfaces the pointers are.
    bool IsEqualObject(IUnknown* other) const {
        CComPtr<IUnknown> mine, theirs;
        if (p) p->QueryInterface(__uuidof(IUnknown), reinterpret_cast<void**>(&mine));
        if (other) other->QueryInterface(__uuidof(IUnknown), reinterpret_cast<void**>(&theirs));
        return mine.p == theirs.p;
    }

    T* p = nullptr;
};

// Asks any object for the interface T; null when it has none.
template <class T>
class CComQIPtr : public CComPtr<T> {
public:
    CComQIPtr() = default;
    CComQIPtr(T* object) : CComPtr<T>(object) {}
    CComQIPtr(IUnknown* object) requires(!std::is_same_v<T, IUnknown>) {
        if (object) object->QueryInterface(__uuidof(T), reinterpret_cast<void**>(&this->p));
    }
    template <class Q>
    CComQIPtr(const CComPtr<Q>& other) : CComQIPtr(other.p) {}
};
