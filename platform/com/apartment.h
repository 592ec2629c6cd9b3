#pragma once

// The objects that an apartment shows to others, and the proxies it holds of theirs. For the sources of com/.

#include <map>

#include "platform/com/marshal.h"
#include "platform/threads/thread.h"

namespace marshal {

class Apartment;
class Proxy;

// Held by whoever can reach an object from outside its apartment. The last one to go tells the owner, which
// then releases the object; nobody waits for that.
struct Lease final : Incoming {
    Lease(std::shared_ptr<Apartment> apartment, IUnknown* object)
        : owner(std::move(apartment)), identity(object) {}
    void Run() override;
    void Refuse() override { delete this; }

    const std::shared_ptr<Apartment> owner;
    IUnknown* const identity;
};

class Apartment : public std::enable_shared_from_this<Apartment> {
public:
    static Apartment* Current();  // null on a thread that is none

    // Objects of this apartment: finds the interface and keeps it for as long as somebody holds the lease.
    HRESULT Export(IUnknown* object, REFIID iid, std::shared_ptr<Lease>& lease, IUnknown*& pointer);
    void Withdraw(IUnknown* identity);  // unless there is a new lease

    // Objects of others: a counted pointer to a proxy, one proxy for each object.
    HRESULT Import(const std::shared_ptr<Lease>& lease, IUnknown* pointer, REFIID iid, void** out);
    void Forget(Lease* lease);

    // Calls that wait are refused, then the objects shown to others are released.
    void End();

    const std::shared_ptr<Thread> thread = Thread::Current().shared_from_this();

private:
    struct Exported {
        CComPtr<IUnknown> identity;
        std::weak_ptr<Lease> lease;
        std::map<IID, CComPtr<IUnknown>> pointers;
    };
    std::map<IUnknown*, Exported> m_exported;
    std::map<Lease*, Proxy*> m_proxies;
};

// One method table of a proxy. What callers hold points to this; to them it is the interface.
struct Face {
    const std::uintptr_t* table;
    Proxy* proxy;
    IUnknown* pointer;  // the object's own, for its owner only
    const struct InterfaceTable* interface;
};

// Stands for an object of another apartment in this one.
class Proxy {
public:
    Proxy(std::shared_ptr<Apartment> home, std::shared_ptr<Lease> lease)
        : m_home(std::move(home)), m_lease(std::move(lease)) {}

    // Null when the pointer is no proxy's.
    static Face* FaceOf(IUnknown* pointer);

    // Null, with a line in the debug output, for an interface without description.
    Face* FaceFor(REFIID iid, IUnknown* pointer);
    const std::shared_ptr<Lease>& Object() const { return m_lease; }

    HRESULT QueryInterface(REFIID iid, void** out);
    ULONG AddRef() { return ++m_count; }
    ULONG Release();
    // Runs the call on the owner's thread and waits for it.
    HRESULT Carry(const Face& face, Call& call);

private:
    const std::shared_ptr<Apartment> m_home;
    const std::shared_ptr<Lease> m_lease;
    std::atomic<ULONG> m_count = 0;
    std::deque<Face> m_faces;
};

}  // namespace marshal
