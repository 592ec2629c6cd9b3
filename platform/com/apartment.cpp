#include "platform/com/apartment.h"

#include "platform/threads/checks.h"

namespace marshal {

namespace {

struct ThisThread {
    std::shared_ptr<Apartment> apartment;
    int initialised = 0;

    ThisThread() { Thread::Current(); }  // which therefore outlives this
    ~ThisThread() {
        if (!apartment) return;
        ReportMisuse("a thread ends without CoUninitialize", "end of thread");
        apartment->End();
    }
};
thread_local ThisThread here;

}  // namespace

Apartment* Apartment::Current() {
    return here.apartment.get();
}

void Lease::Run() {
    owner->Withdraw(identity);
    delete this;
}

// --- Objects shown to others ------------------------------------------------------------------------------

HRESULT Apartment::Export(IUnknown* object, REFIID iid, std::shared_ptr<Lease>& lease, IUnknown*& pointer) {
    CComPtr<IUnknown> identity, wanted;
    HRESULT result = object->QueryInterface(IID_IUnknown, reinterpret_cast<void**>(&identity));
    if (SUCCEEDED(result)) result = object->QueryInterface(iid, reinterpret_cast<void**>(&wanted));
    if (FAILED(result)) return result;

    Exported& entry = m_exported[identity];
    entry.identity = identity;
    lease = entry.lease.lock();
    if (!lease) {
        lease = std::shared_ptr<Lease>(new Lease(shared_from_this(), identity), [](Lease* last) {
            if (last->owner.get() == Current())
                last->Run();
            else
                last->owner->thread->Send(*last);
        });
        entry.lease = lease;
    }
    pointer = entry.pointers.try_emplace(iid, wanted).first->second;
    return S_OK;
}

void Apartment::Withdraw(IUnknown* identity) {
    const auto found = m_exported.find(identity);
    if (found == m_exported.end() || !found->second.lease.expired()) return;
    // Out of the map first: the object may look around while it ends.
    const auto released = m_exported.extract(found);
}

void Apartment::End() {
    thread->AcceptCalls(false);
    while (!m_exported.empty()) const auto released = m_exported.extract(m_exported.begin());
}

// --- Objects of others ------------------------------------------------------------------------------------

HRESULT Apartment::Import(const std::shared_ptr<Lease>& lease, IUnknown* pointer, REFIID iid, void** out) {
    Proxy*& proxy = m_proxies[lease.get()];
    const bool made = !proxy;
    if (made) proxy = new Proxy(shared_from_this(), lease);
    proxy->AddRef();
    Face* face = proxy->FaceFor(iid, pointer);
    if (face)
        *out = face;
    else
        proxy->Release();
    return face ? S_OK : E_NOINTERFACE;
}

void Apartment::Forget(Lease* lease) {
    m_proxies.erase(lease);
}

}  // namespace marshal

// --- The thread's apartment -------------------------------------------------------------------------------

HRESULT CoInitialize(void*) {
    using namespace marshal;
    if (here.initialised++ > 0) return S_FALSE;
    here.apartment = std::make_shared<Apartment>();
    here.apartment->thread->AcceptCalls(true);
    return S_OK;
}

void CoUninitialize() {
    using namespace marshal;
    if (here.initialised == 0 || --here.initialised > 0) return;
    here.apartment->End();
    here.apartment.reset();
}
