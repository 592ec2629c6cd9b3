#pragma once

// How a class becomes a COM object: reference count, interface map, creation.
//
//     class CFoo : public CComObjectRootEx<CComSingleThreadModel>,
//                  public CComCoClass<CFoo, &CLSID_Foo>,
//                  public IDispatchImpl<IFoo> {
//     public:
//         BEGIN_COM_MAP(CFoo)
//             COM_INTERFACE_ENTRY(IFoo)                    // the first entry is the object's identity
//             COM_INTERFACE_ENTRY2(IDispatch, IFoo)
//             COM_INTERFACE_ENTRY_CHAIN(CBase)             // searches the map of a base here
//         END_COM_MAP()
//         HRESULT FinalConstruct();                        // may fail: then there is no object
//     };
//
// The map is searched in order; no match is E_NOINTERFACE and a null pointer. Classes that are created by
// class id are listed with REGISTER_CLASS (module.h), others are made with CComObject<CFoo>::CreateInstance.

#include <atomic>
#include <new>
#include <span>

#include "platform/com/unknown.h"
#include "platform/threads/checks.h"

// --- Reference counts -----------------------------------------------------------------------------------

// For objects that live in one apartment: a plain count. Debug builds report a use from another thread.
class CComSingleThreadModel {
public:
    using Count = LONG;
    using Home = ThreadCheck;
};

// For the few objects that several threads count.
class CComMultiThreadModel {
public:
    using Count = std::atomic<LONG>;
    struct Home {
        void Check(const char*) const {}
    };
};

// --- The interface map ----------------------------------------------------------------------------------

struct InterfaceEntry {
    // Answers with a counted pointer, or S_FALSE: not this entry, go on searching.
    HRESULT (*answer)(void* object, const InterfaceEntry& entry, REFIID iid, void** out);
    const IID* iid;
    HRESULT (*function)(void* object, REFIID iid, void** out, DWORD_PTR data);
    DWORD_PTR data;
};

// The search behind QueryInterface. `object` is the class whose map it is.
PLATFORM_API HRESULT SearchInterfaceMap(void* object, std::span<const InterfaceEntry> map, REFIID iid,
                                        void** out);
// For entries with a function.
PLATFORM_API HRESULT AnswerByFunction(void* object, const InterfaceEntry& entry, REFIID iid, void** out);

template <class Class, class Interface, class Branch>
HRESULT AnswerByBase(void* object, const InterfaceEntry& entry, REFIID iid, void** out) {
    if (iid != *entry.iid) return S_FALSE;
    Interface* found = static_cast<Branch*>(static_cast<Class*>(object));
    found->AddRef();
    *out = found;
    return S_OK;
}

template <class Class, class Base>
HRESULT AnswerByChain(void* object, const InterfaceEntry&, REFIID iid, void** out) {
    const HRESULT result = SearchInterfaceMap(static_cast<Base*>(static_cast<Class*>(object)),
                                              Base::GetInterfaceMap(), iid, out);
    return result == E_NOINTERFACE ? S_FALSE : result;
}

// clang-format off
#define BEGIN_COM_MAP(Class) \
    using ComMapClass = Class; \
    static std::span<const InterfaceEntry> GetInterfaceMap() { \
        static constexpr InterfaceEntry map[] = {
// Answers the interface by its own id.
#define COM_INTERFACE_ENTRY(Interface) \
    {&AnswerByBase<ComMapClass, Interface, Interface>, &__uuidof(Interface), nullptr, 0},
// The same for an interface that several bases share: says through which one.
#define COM_INTERFACE_ENTRY2(Interface, Branch) \
    {&AnswerByBase<ComMapClass, Interface, Branch>, &__uuidof(Interface), nullptr, 0},
// Answers another id with this interface.
#define COM_INTERFACE_ENTRY_IID(id, Interface) \
    {&AnswerByBase<ComMapClass, Interface, Interface>, &id, nullptr, 0},
// Searches the map of a base class in this place.
#define COM_INTERFACE_ENTRY_CHAIN(...) {&AnswerByChain<ComMapClass, __VA_ARGS__>, nullptr, nullptr, 0},
// Asks `function(void* object, REFIID, void** out, DWORD_PTR data)` each time, where `object` is the class
// of the map. It answers S_OK with a counted pointer, S_FALSE to go on searching, or an error.
#define COM_INTERFACE_ENTRY_FUNC(id, data, function) {&AnswerByFunction, &id, function, data},
// The same, whatever the id.
#define COM_INTERFACE_ENTRY_FUNC_BLIND(data, function) {&AnswerByFunction, nullptr, function, data},
// The three root methods are declared once more, so that the class can call its own without naming a base.
#define END_COM_MAP() \
        }; \
        return map; \
    } \
    HRESULT _InternalQueryInterface(REFIID iid, void** out) { \
        return SearchInterfaceMap(static_cast<ComMapClass*>(this), ComMapClass::GetInterfaceMap(), iid, out); \
    } \
    HRESULT QueryInterface(REFIID iid, void** out) override = 0; \
    ULONG AddRef() override = 0; \
    ULONG Release() override = 0;
// clang-format on

// --- The object -----------------------------------------------------------------------------------------

template <class ThreadModel>
class CComObjectRootEx {
public:
    ULONG InternalAddRef() {
        CheckHome("AddRef");
        return static_cast<ULONG>(++m_dwRef);
    }
    ULONG InternalRelease() {
        CheckHome("Release");
        return static_cast<ULONG>(--m_dwRef);
    }
    void CheckHome(const char* use) const { m_Home.Check(use); }

    // Hooks: the class hides them with its own.
    HRESULT FinalConstruct() { return S_OK; }
    void FinalRelease() {}

    typename ThreadModel::Count m_dwRef = 0;
    IUnknown* m_pOuterUnknown = nullptr;

protected:
    CComObjectRootEx() = default;
    ~CComObjectRootEx() = default;

private:
    [[no_unique_address]] typename ThreadModel::Home m_Home;
};

// Living objects and server locks of this library.
inline std::atomic<LONG> moduleLocks{0};

// Far below zero, so that references taken and given back during destruction cannot destroy twice.
inline constexpr LONG kCountInDestruction = -0x40000000;

// The plain form of an object: Base with its three IUnknown methods.
template <class Base>
class CComObject final : public Base {
public:
    CComObject() { ++moduleLocks; }
    ~CComObject() {
        this->m_dwRef = kCountInDestruction;
        this->FinalRelease();
        --moduleLocks;
    }

    HRESULT QueryInterface(REFIID iid, void** out) override {
        this->CheckHome("QueryInterface");
        return this->_InternalQueryInterface(iid, out);
    }
    ULONG AddRef() override { return this->InternalAddRef(); }
    ULONG Release() override {
        const ULONG left = this->InternalRelease();
        if (left == 0) delete this;
        return left;
    }

    // The object has no reference yet: the caller takes the first one. Null on failure.
    static HRESULT CreateInstance(CComObject** out);
};

// The object inside an aggregate: its interfaces count on and query the outer object.
template <class Base>
class CComContainedObject final : public Base {
public:
    explicit CComContainedObject(IUnknown* outer) { this->m_pOuterUnknown = outer; }
    HRESULT QueryInterface(REFIID iid, void** out) override {
        return this->m_pOuterUnknown->QueryInterface(iid, out);
    }
    ULONG AddRef() override { return this->m_pOuterUnknown->AddRef(); }
    ULONG Release() override { return this->m_pOuterUnknown->Release(); }
};

// The aggregated form of an object: the outer object holds this, and through it the contained one.
template <class Base>
class CComAggObject final : public IUnknown, public CComObjectRootEx<CComSingleThreadModel> {
public:
    explicit CComAggObject(IUnknown* outer) : m_contained(outer) { ++moduleLocks; }
    ~CComAggObject() {
        m_dwRef = kCountInDestruction;
        m_contained.FinalRelease();
        --moduleLocks;
    }

    HRESULT QueryInterface(REFIID iid, void** out) override {
        if (!out) return E_POINTER;
        if (iid != IID_IUnknown) return m_contained._InternalQueryInterface(iid, out);
        AddRef();
        *out = static_cast<IUnknown*>(this);
        return S_OK;
    }
    ULONG AddRef() override { return InternalAddRef(); }
    ULONG Release() override {
        const ULONG left = InternalRelease();
        if (left == 0) delete this;
        return left;
    }
    HRESULT FinalConstruct() { return m_contained.FinalConstruct(); }

private:
    CComContainedObject<Base> m_contained;
};

// Constructs an object and runs its FinalConstruct under a temporary reference. The result has no reference
// yet. E_OUTOFMEMORY when construction throws, else what FinalConstruct answers; then there is no object.
template <class Object, class... Arguments>
HRESULT ConstructObject(Object** out, Arguments... arguments) {
    *out = nullptr;
    Object* object = nullptr;
    HRESULT result;
    try {
        object = new Object(arguments...);
        ++object->m_dwRef;
        result = object->FinalConstruct();
        --object->m_dwRef;
    } catch (...) {
        result = E_OUTOFMEMORY;
    }
    if (SUCCEEDED(result))
        *out = object;
    else
        delete object;
    return result;
}

// Constructs an object and asks it for `iid`. Null on every failure.
template <class Object, class... Arguments>
HRESULT ConstructAndQuery(REFIID iid, void** out, Arguments... arguments) {
    Object* object;
    HRESULT result = ConstructObject(&object, arguments...);
    if (FAILED(result)) return result;
    result = object->QueryInterface(iid, out);
    if (FAILED(result)) delete object;
    return result;
}

// Creates the plain form, or for an outer object the aggregated one.
template <class Class>
HRESULT CreateComObject(IUnknown* outer, REFIID iid, void** out) {
    if (!out) return E_POINTER;
    *out = nullptr;
    if (!outer) return ConstructAndQuery<CComObject<Class>>(iid, out);
    if (iid != IID_IUnknown) return CLASS_E_NOAGGREGATION;  // else the outer object would not control it
    return ConstructAndQuery<CComAggObject<Class>>(iid, out, outer);
}

template <class Base>
HRESULT CComObject<Base>::CreateInstance(CComObject** out) {
    return out ? ConstructObject(out) : E_POINTER;
}

// Gives a creatable class its class id.
template <class Class, const CLSID* clsid>
class CComCoClass {
public:
    static const CLSID& GetObjectCLSID() { return *clsid; }

    template <class Q>
    static HRESULT CreateInstance(Q** out) {
        return CreateComObject<Class>(nullptr, __uuidof(Q), reinterpret_cast<void**>(out));
    }
};

// --- IDispatch ------------------------------------------------------------------------------------------

// A method that can be asked for by name.
struct DispatchName {
    const char16_t* name;
    DISPID id;
};

// Looks names up ignoring case. An unknown one is DISP_E_UNKNOWNNAME with id -1.
PLATFORM_API HRESULT FindDispatchIds(std::span<const DispatchName> table, LPOLESTR* names, UINT count,
                                     DISPID* ids);

struct NoDispatchNames {
    static constexpr std::span<const DispatchName> table{};
};

// The IDispatch part of a dual interface. `Names::table` lists what GetIDsOfNames knows:
//     struct FooNames { static constexpr DispatchName table[] = {{u"CheckDevice", 2}}; };
//     class CFoo : public IDispatchImpl<IFoo, FooNames>
// There is no call by name: the other three methods answer E_NOTIMPL.
template <class Interface, class Names = NoDispatchNames>
class IDispatchImpl : public Interface {
public:
    HRESULT GetTypeInfoCount(UINT* count) override {
        if (count) *count = 0;
        return E_NOTIMPL;
    }
    HRESULT GetTypeInfo(UINT, LCID, ITypeInfo** info) override {
        if (info) *info = nullptr;
        return E_NOTIMPL;
    }
    HRESULT GetIDsOfNames(REFIID, LPOLESTR* names, UINT count, LCID, DISPID* ids) override {
        return FindDispatchIds(Names::table, names, count, ids);
    }
    HRESULT Invoke(DISPID, REFIID, LCID, WORD, DISPPARAMS*, VARIANT*, EXCEPINFO*, UINT*) override {
        return E_NOTIMPL;
    }
};
