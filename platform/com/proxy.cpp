/*
 * Carries method calls from one apartment to an object owned by another and runs them on the
 * owner's thread. A proxy shows one Face per interface, whose table is built from a description,
 * so callers use it like any object. Calls reach Carry, which runs Send on the calling thread, Run
 * on the owner's and Return on the calling thread again. While it waits, the caller serves
 * incoming calls, so calls can nest and a proxy can be released during its own call. An interface
 * must be described before a Face for it is asked for.
 */
#include <mutex>
#include <shared_mutex>
#include <string>
#include <typeinfo>

#include "platform/com/apartment.h"
#include "platform/com/classes.h"
#include "platform/system/debug.h"
#include "platform/threads/checks.h"

namespace marshal {

// --- Method tables ----------------------------------------------------------------------------------------
//
// A proxy's method table is made at run time: the entries of the description in their slots, and in all
// others one that refuses. Two fields stand in front of every table: the distance to the start of the object,
// and its type, which a dynamic_cast looks at and then answers null.

namespace {

constexpr std::size_t kSlots = 256;
constexpr std::size_t kFront = 2;

Proxy& ProxyOf(Face* face) {
    return *face->proxy;
}
HRESULT QueryInterfaceEntry(Face* face, REFIID iid, void** out) noexcept {
    return ProxyOf(face).QueryInterface(iid, out);
}
ULONG AddRefEntry(Face* face) noexcept {
    return ProxyOf(face).AddRef();
}
ULONG ReleaseEntry(Face* face) noexcept {
    return ProxyOf(face).Release();
}

}  // namespace

struct InterfaceTable {
    IID iid;
    std::string name;
    // Slot n stands at index kFront + n, so Release, slot 2, is at index 4. Index 0 stays zero
    // because the table pointer is at the very start of a Face.
    std::array<std::uintptr_t, kFront + kSlots> entries;
};

namespace {

// One function for each slot: a call through the table does not tell its slot number, so the
// template argument has to.
template <std::size_t slot>
HRESULT RefuseEntry(Face* face) noexcept {
    const std::string text = face->interface->name + " slot " + std::to_string(slot) + " is not marshalled";
    OutputDebugStringA(text.c_str());
    return E_NOTIMPL;
}

template <class Function>
std::uintptr_t Address(Function* function) {
    return reinterpret_cast<std::uintptr_t>(function);
}

template <std::size_t... slots>
void FillWithRefusals(InterfaceTable& table, std::index_sequence<slots...>) {
    ((table.entries[kFront + slots] = Address(&RefuseEntry<slots>)), ...);
}

// Tables are never changed or removed once they are here.
class Interfaces {
public:
    Interfaces() {
        Describe(IID_IUnknown, "IUnknown", {});
        Describe(IID_IDispatch, "IDispatch", {});
    }

    void Describe(REFIID iid, const char* name, std::initializer_list<MethodEntry> methods) {
        auto table = std::make_unique<InterfaceTable>(InterfaceTable{iid, name, {}});
        FillWithRefusals(*table, std::make_index_sequence<kSlots>());
        table->entries[1] = Address(&typeid(Proxy));
        table->entries[kFront + 0] = Address(&QueryInterfaceEntry);
        table->entries[kFront + 1] = Address(&AddRefEntry);
        table->entries[kFront + 2] = Address(&ReleaseEntry);
        // at() throws for slot 256 and above. Slot 0 must keep QueryInterfaceEntry, or FaceOf no
        // longer recognises the proxy.
        for (const MethodEntry& method : methods)
            table->entries.at(kFront + method.slot) = Address(method.entry);
        std::unique_lock lock(m_mutex);
        // The first description of an interface stays and a later one is dropped, because faces
        // may already point into the first table.
        m_tables.try_emplace(iid, std::move(table));
    }

    const InterfaceTable* Find(REFIID iid) const {
        std::shared_lock lock(m_mutex);
        const auto found = m_tables.find(iid);
        // The pointer stays good after the lock is gone: no table is removed, and the map holds
        // them by pointer.
        return found == m_tables.end() ? nullptr : found->second.get();
    }

private:
    mutable std::shared_mutex m_mutex;
    std::map<IID, std::unique_ptr<InterfaceTable>> m_tables;
};

Interfaces& AllInterfaces() {
    static Interfaces& interfaces = *new Interfaces;
    return interfaces;
}

}  // namespace

void DescribeInterface(REFIID iid, const char* name, std::initializer_list<MethodEntry> methods) {
    AllInterfaces().Describe(iid, name, methods);
}

// --- Proxies ----------------------------------------------------------------------------------------------

Face* Proxy::FaceOf(IUnknown* pointer) {
    Face* face = reinterpret_cast<Face*>(pointer);
    // Reads the first method of whatever object this is, so the pointer must not be null. Only
    // tables made here have this function in slot 0.
    return face->table[0] == Address(&QueryInterfaceEntry) ? face : nullptr;
}

// One face per interface, so asking again gives the same address and the new pointer is not used.
// Callers keep that address, so m_faces must not move its elements when it grows. Null when the
// interface was never described.
Face* Proxy::FaceFor(REFIID iid, IUnknown* pointer) {
    for (Face& face : m_faces)
        if (face.interface->iid == iid) return &face;
    const InterfaceTable* table = AllInterfaces().Find(iid);
    if (!table) {
        OutputDebugStringA(("no marshalling description for interface " + GuidToText(iid, true)).c_str());
        return nullptr;
    }
    return &m_faces.emplace_back(Face{table->entries.data() + kFront, this, pointer, table});
}

ULONG Proxy::Release() {
    const ULONG left = --m_count;
    if (left == 0) {
        // Must come before the delete, which ends m_lease. The count is returned from a local
        // because the proxy is gone by then.
        m_home->Forget(m_lease.get());
        delete this;
    }
    return left;
}

namespace {

struct QueryCall final : Call {
    explicit QueryCall(REFIID wanted) : iid(wanted) {}
    HRESULT Send() override { return S_OK; }
    HRESULT Run(void* object) override { return found.Take(static_cast<IUnknown*>(object), iid); }
    HRESULT Return() override { return found.Give(&out); }

    const IID iid;
    Reference found;
    void* out = nullptr;
};

}  // namespace

// Asks the owner each time: an object may answer some interfaces only under conditions.
HRESULT Proxy::QueryInterface(REFIID iid, void** out) {
    if (!out) return E_POINTER;
    *out = nullptr;
    return Guarded([&] {
        Face* identity = FaceFor(IID_IUnknown, m_lease->identity);
        // Answered without asking the owner, and with the same face each time, so that comparing
        // IUnknown pointers still tells whether two proxied pointers are one object.
        if (iid == IID_IUnknown) {
            AddRef();
            *out = identity;
            return S_OK;
        }
        QueryCall call(iid);
        const HRESULT result = Carry(*identity, call);
        *out = call.out;
        return result;
    });
}

// --- Calls ------------------------------------------------------------------------------------------------

namespace {

class Flight;
thread_local const Flight* running = nullptr;  // on this thread, the innermost

// A call between two threads; lives on the stack of the caller, who waits for it.
class Flight final : public Incoming {
public:
    Flight(Call& call, IUnknown* object, const Apartment& owner, std::shared_ptr<Thread> caller)
        : m_call(call), m_object(object), m_owner(owner), m_caller(std::move(caller)) {}

    void Run() override {
        // The thread may have begun a new apartment since.
        if (Apartment::Current() != &m_owner) return Refuse();
        m_outer = std::exchange(running, this);
        const HRESULT result = Guarded([&] { return m_call.Run(m_object); });
        // Before Land, because the caller may leave its stack frame, and this flight with it, as
        // soon as it sees the landing.
        running = m_outer;
        Land(result);
    }
    void Refuse() override { Land(RPC_E_DISCONNECTED); }

    DWORD Caller() const { return m_caller->Id(); }
    const Flight* Outer() const { return m_outer; }
    bool Landed() const { return m_landed; }
    HRESULT Result() const { return m_result; }

private:
    void Land(HRESULT result) {
        // Written before the flag: the caller reads the result once it sees m_landed set.
        m_result = result;
        const auto caller = m_caller;  // who may go on, and this with it, before being woken
        m_landed = true;
        caller->Wake();
    }

    Call& m_call;
    IUnknown* const m_object;
    const Apartment& m_owner;
    const std::shared_ptr<Thread> m_caller;
    const Flight* m_outer = nullptr;
    HRESULT m_result = E_UNEXPECTED;
    std::atomic<bool> m_landed = false;
};

}  // namespace

HRESULT Proxy::Carry(const Face& face, Call& call) {
    Apartment* here = Apartment::Current();
    // Belongs to the table, which is never removed, so it can still be reported below when the
    // proxy and its face are gone.
    const char* const name = face.interface->name.c_str();
    if (here != m_home.get()) {
        ReportMisuse("a proxy is used outside its apartment", name);
        return RPC_E_WRONG_THREAD;
    }

    const auto lease = m_lease;  // a call that is served meanwhile may release this proxy
    Thread& owner = *lease->owner->thread;
    HRESULT result = call.Send();
    if (SUCCEEDED(result)) {
        Flight flight(call, face.pointer, *lease->owner, here->thread);
        owner.Send(flight);
        const auto landed = [&] { return flight.Landed(); };
        constexpr DWORD patience = 1000;
        // With checks on, a first limited wait only finds out whether to report a blocked owner;
        // the call itself goes on.
        if (kThreadChecks && !here->thread->WaitUntil(TimeAfter(patience), Serve::Calls, landed) &&
            owner.Blocked())
            ReportMisuse("a call waits for an apartment that blocks without serving", name);
        // No way out before the landing: the owner's thread holds a reference to the flight on
        // this stack.
        here->thread->WaitUntil(TimeAfter(INFINITE), Serve::Calls, landed);
        result = flight.Result();
    }
    const HRESULT returned = call.Return();
    // Return runs even when Send or Run failed, but the earlier failure wins. S_FALSE from Run
    // survives a successful Return; S_OK followed by E_OUTOFMEMORY from Return gives
    // E_OUTOFMEMORY.
    return FAILED(returned) && SUCCEEDED(result) ? returned : result;
}

HRESULT CallOwner(void* proxy, Call& call) noexcept {
    const Face& face = *static_cast<Face*>(proxy);
    return Guarded([&] { return face.proxy->Carry(face, call); });
}

}  // namespace marshal

HRESULT CoGetCallerTID(DWORD* threadId) {
    *threadId = marshal::running ? marshal::running->Caller() : 0;
    return marshal::running ? S_OK : E_FAIL;
}

// Follows the calls nested on this thread from the innermost outwards. If thread 1 calls this one,
// which calls thread 2 and meanwhile serves a call from 2, the answer is true for both 2 and 1.
// Only direct callers of this thread are found.
bool IsCalledBy(DWORD threadId) {
    const marshal::Flight* call = marshal::running;
    while (call && call->Caller() != threadId) call = call->Outer();
    return call;
}
