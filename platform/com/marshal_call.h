#pragma once

// The way of one call from a proxy to the object's thread. Written against by marshal.h only.

#include <array>
#include <bit>
#include <memory>
#include <tuple>
#include <vector>

#include "platform/automation/errors.h"
#include "platform/com/unknown.h"

namespace marshal {

struct Lease;

// An interface pointer between two threads.
class PLATFORM_API Reference {
public:
    Reference();
    Reference(Reference&&) noexcept;
    Reference& operator=(Reference&&) noexcept;
    ~Reference();

    // On a thread where the pointer is valid; the pointer stays with the caller.
    HRESULT Take(IUnknown* object, REFIID iid);
    // On the thread that is to use it: a counted pointer, the object's own where it is at home, else a proxy.
    HRESULT Give(void** out) const;

    bool IsNull() const { return !m_lease; }
    const IID& Id() const { return m_iid; }

private:
    std::shared_ptr<Lease> m_lease;  // null for a null pointer
    IUnknown* m_pointer = nullptr;
    IID m_iid{};
};

// The interface pointers inside a VARIANT between two threads.
class PLATFORM_API VariantReferences {
public:
    // Takes them out of the value, which is plain memory then.
    HRESULT TakeOut(VARIANT& value);
    // Puts them back, on the thread that is to use the value.
    HRESULT PutBack(VARIANT& value);

private:
    std::vector<Reference> m_references;
};
PLATFORM_API bool HoldsInterfaces(const VARIANT& value);

// A call in flight; lives on the caller's stack until it is done.
class PLATFORM_API Call {
public:
    virtual HRESULT Send() = 0;             // on the caller's thread
    virtual HRESULT Run(void* object) = 0;  // on the owner's
    virtual HRESULT Return() = 0;           // on the caller's, also after a failure

protected:
    ~Call() = default;
};

// Carries the call to the object behind the proxy and waits for its end.
PLATFORM_API HRESULT CallOwner(void* proxy, Call& call) noexcept;

// --- Arguments -------------------------------------------------------------------------------------------

// Numbers, texts and pointers to them: the caller waits, so they are used in place.
template <class T>
struct Argument {
    using Pointee = std::remove_pointer_t<T>;
    static_assert(std::is_arithmetic_v<T> || std::is_enum_v<T> || std::is_same_v<T, BSTR> ||
                      std::is_arithmetic_v<Pointee> || std::is_enum_v<Pointee> ||
                      std::is_same_v<Pointee, BSTR>,
                  "this type cannot cross between apartments");
    T value;

    HRESULT Send() { return S_OK; }
    HRESULT Receive() { return S_OK; }
    T Pass() { return value; }
    HRESULT SendBack() { return S_OK; }
    HRESULT ReceiveBack() { return S_OK; }
};

template <>
struct PLATFORM_API Argument<VARIANT> {
    VARIANT value;
    VARIANT copy{};
    bool copied = false;
    VariantReferences references{};

    HRESULT Send();
    HRESULT Receive();
    VARIANT Pass() { return copied ? copy : value; }
    HRESULT SendBack();
    HRESULT ReceiveBack();
};

template <>
struct PLATFORM_API Argument<VARIANT*> {
    VARIANT* value;
    VariantReferences references{};

    HRESULT Send() { return value ? references.TakeOut(*value) : S_OK; }
    HRESULT Receive() { return value ? references.PutBack(*value) : S_OK; }
    VARIANT* Pass() { return value; }
    HRESULT SendBack() { return Send(); }
    HRESULT ReceiveBack() { return Receive(); }
};

template <class T>
concept Interface = std::is_base_of_v<IUnknown, T>;

template <Interface T>
struct Argument<T*> {
    T* value;
    Reference reference{};
    CComPtr<T> received{};

    HRESULT Send() { return reference.Take(value, __uuidof(T)); }
    HRESULT Receive() { return reference.Give(reinterpret_cast<void**>(&received)); }
    T* Pass() { return received; }
    HRESULT SendBack() {
        received.Release();
        return S_OK;
    }
    HRESULT ReceiveBack() { return S_OK; }
};

template <Interface T>
struct Argument<T**> {
    T** value;
    Reference reference{};
    CComPtr<T> returned{};

    HRESULT Send() { return S_OK; }
    HRESULT Receive() { return S_OK; }
    T** Pass() { return value ? &returned : nullptr; }
    HRESULT SendBack() {
        const HRESULT result = reference.Take(returned, __uuidof(T));
        returned.Release();
        return result;
    }
    HRESULT ReceiveBack() { return value ? reference.Give(reinterpret_cast<void**>(value)) : S_OK; }
};

// --- Methods ---------------------------------------------------------------------------------------------

// Applies `step` to all arguments and answers the first failure.
template <class Arguments, class Step>
HRESULT ForEach(Arguments& arguments, Step step) {
    HRESULT result = S_OK;
    std::apply(
        [&](auto&... argument) {
            (..., [&](HRESULT one) {
                if (SUCCEEDED(result) && FAILED(one)) result = one;
            }(step(argument)));
        },
        arguments);
    return result;
}

template <auto method>
struct Method;

template <class Owner, class... Arguments, HRESULT (Owner::*method)(Arguments...)>
struct Method<method> {
    struct MethodCall final : Call {
        explicit MethodCall(Arguments... values) : arguments{Argument<Arguments>{values}...} {}
        HRESULT Send() override {
            return ForEach(arguments, [](auto& argument) { return argument.Send(); });
        }
        HRESULT Run(void* object) override {
            HRESULT result = ForEach(arguments, [](auto& argument) { return argument.Receive(); });
            if (SUCCEEDED(result))
                result = Guarded([&] {
                    return std::apply(
                        [&](auto&... argument) {
                            return (static_cast<Owner*>(object)->*method)(argument.Pass()...);
                        },
                        arguments);
                });
            const HRESULT back = ForEach(arguments, [](auto& argument) { return argument.SendBack(); });
            return FAILED(back) && SUCCEEDED(result) ? back : result;
        }
        HRESULT Return() override {
            return ForEach(arguments, [](auto& argument) { return argument.ReceiveBack(); });
        }
        std::tuple<Argument<Arguments>...> arguments;
    };

    // Stands in the proxy's method table: called like the member function, with the proxy as `this`.
    static HRESULT Entry(void* proxy, Arguments... values) noexcept {
        MethodCall call(values...);
        return CallOwner(proxy, call);
    }

    // The position in the method table: a pointer to a virtual member function holds its distance in bytes,
    // plus 1 on most processors.
    static std::size_t Slot() {
        const auto parts = std::bit_cast<std::array<std::size_t, 2>>(method);
        return parts[0] / sizeof(void*);
    }
};

using TableEntry = void (*)();
struct MethodEntry {
    std::size_t slot;
    TableEntry entry;
};

// The first description of an interface counts; later ones, from other libraries, are the same.
PLATFORM_API void DescribeInterface(REFIID iid, const char* name, std::initializer_list<MethodEntry> methods);

template <class Interface, auto... methods>
struct Description {
    explicit Description(const char* name) {
        DescribeInterface(
            __uuidof(Interface), name,
            {{Method<methods>::Slot(), reinterpret_cast<TableEntry>(&Method<methods>::Entry)}...});
    }
};

}  // namespace marshal
