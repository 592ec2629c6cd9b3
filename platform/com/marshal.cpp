#include "platform/com/marshal.h"

#include "platform/automation/safearray.h"
#include "platform/com/apartment.h"

namespace marshal {

// --- One pointer ------------------------------------------------------------------------------------------

Reference::Reference() = default;
Reference::Reference(Reference&&) noexcept = default;
Reference& Reference::operator=(Reference&&) noexcept = default;
Reference::~Reference() = default;

HRESULT Reference::Take(IUnknown* object, REFIID iid) {
    m_lease = nullptr;
    m_iid = iid;
    if (!object) return S_OK;
    if (!Proxy::FaceOf(object)) {
        Apartment* here = Apartment::Current();
        return here ? here->Export(object, iid, m_lease, m_pointer) : CO_E_NOTINITIALIZED;
    }
    // An object of a third apartment: the receiver gets its own way there.
    CComPtr<IUnknown> proxy;
    const HRESULT result = object->QueryInterface(iid, reinterpret_cast<void**>(&proxy));
    if (FAILED(result)) return result;
    const Face& face = *Proxy::FaceOf(proxy);
    m_lease = face.proxy->Object();
    m_pointer = face.pointer;
    return S_OK;
}

HRESULT Reference::Give(void** out) const {
    *out = nullptr;
    if (!m_lease) return S_OK;
    Apartment* here = Apartment::Current();
    if (!here) return CO_E_NOTINITIALIZED;
    if (m_lease->owner.get() != here) return here->Import(m_lease, m_pointer, m_iid, out);
    m_pointer->AddRef();
    *out = m_pointer;
    return S_OK;
}

// --- Pointers inside a VARIANT ----------------------------------------------------------------------------

namespace {

// Calls `step(pointer, iid)` for each interface pointer in the value until one fails.
template <class Step>
HRESULT ForEachPointer(VARIANT& value, Step& step) {
    const VARTYPE type = value.vt & VT_TYPEMASK;
    if (type != VT_UNKNOWN && type != VT_DISPATCH && type != VT_VARIANT) return S_OK;
    if (value.vt & VT_BYREF) return DISP_E_BADVARTYPE;  // the pointer's place belongs to the other thread
    const IID& iid = type == VT_DISPATCH ? IID_IDispatch : IID_IUnknown;
    if (!(value.vt & VT_ARRAY)) return step(value.punkVal, iid);
    if (!value.parray) return S_OK;

    std::size_t count = 1;
    for (UINT dimension = 1; dimension <= SafeArrayGetDim(value.parray); ++dimension) {
        LONG lower = 0, upper = -1;
        SafeArrayGetLBound(value.parray, dimension, &lower);
        SafeArrayGetUBound(value.parray, dimension, &upper);
        count *= static_cast<std::size_t>(LONGLONG{upper} - lower + 1);
    }
    void* elements = nullptr;
    HRESULT result = SafeArrayAccessData(value.parray, &elements);
    if (FAILED(result)) return result;
    for (std::size_t i = 0; i < count && SUCCEEDED(result); ++i)
        result = type == VT_VARIANT ? ForEachPointer(static_cast<VARIANT*>(elements)[i], step)
                                    : step(static_cast<IUnknown**>(elements)[i], iid);
    SafeArrayUnaccessData(value.parray);
    return result;
}

}  // namespace

bool HoldsInterfaces(const VARIANT& value) {
    const auto stop = [](IUnknown*&, REFIID) { return E_ABORT; };
    return FAILED(ForEachPointer(const_cast<VARIANT&>(value), stop));
}

HRESULT VariantReferences::TakeOut(VARIANT& value) {
    std::vector<Reference> taken;
    const auto take = [&](IUnknown*& pointer, REFIID iid) { return taken.emplace_back().Take(pointer, iid); };
    const HRESULT result = ForEachPointer(value, take);
    if (FAILED(result)) return result;
    const auto clear = [](IUnknown*& pointer, REFIID) {
        if (IUnknown* old = std::exchange(pointer, nullptr)) old->Release();
        return S_OK;
    };
    ForEachPointer(value, clear);
    m_references = std::move(taken);
    return S_OK;
}

HRESULT VariantReferences::PutBack(VARIANT& value) {
    if (m_references.empty()) return S_OK;
    HRESULT result = S_OK;
    auto next = m_references.begin();
    const auto put = [&](IUnknown*& pointer, REFIID) {
        const HRESULT one = next++->Give(reinterpret_cast<void**>(&pointer));
        if (FAILED(one)) result = one;
        return S_OK;
    };
    ForEachPointer(value, put);
    m_references.clear();
    return result;
}

// A VARIANT by value stays the caller's; only one with interface pointers is copied, to exchange them.
HRESULT Argument<VARIANT>::Send() {
    if (!HoldsInterfaces(value)) return S_OK;
    const HRESULT result = VariantCopy(&copy, &value);
    if (FAILED(result)) return result;
    copied = true;
    return references.TakeOut(copy);
}

HRESULT Argument<VARIANT>::Receive() {
    return references.PutBack(copy);
}

HRESULT Argument<VARIANT>::SendBack() {
    return VariantClear(&copy);
}

HRESULT Argument<VARIANT>::ReceiveBack() {
    return VariantClear(&copy);  // when the call never arrived
}

// --- Streams that carry a pointer -------------------------------------------------------------------------

namespace {

constexpr IID IID_PointerStream = MakeGuid("6B0D54C0-3C2B-4B2F-9C55-5D0E7F0A41C6");  // answered by no other

class PointerStream final : public IStream {
public:
    Reference reference;

    HRESULT QueryInterface(REFIID iid, void** out) override {
        *out = nullptr;
        if (iid != IID_IUnknown && iid != __uuidof(ISequentialStream) && iid != IID_IStream &&
            iid != IID_PointerStream)
            return E_NOINTERFACE;
        AddRef();
        *out = static_cast<IStream*>(this);
        return S_OK;
    }
    ULONG AddRef() override { return ++m_count; }
    ULONG Release() override {
        const ULONG left = --m_count;
        if (left == 0) delete this;
        return left;
    }

    // It has no bytes.
    HRESULT Read(void*, ULONG, ULONG*) override { return E_NOTIMPL; }
    HRESULT Write(const void*, ULONG, ULONG*) override { return E_NOTIMPL; }
    HRESULT Seek(LARGE_INTEGER, DWORD, ULARGE_INTEGER*) override { return E_NOTIMPL; }
    HRESULT SetSize(ULARGE_INTEGER) override { return E_NOTIMPL; }
    HRESULT CopyTo(IStream*, ULARGE_INTEGER, ULARGE_INTEGER*, ULARGE_INTEGER*) override { return E_NOTIMPL; }
    HRESULT Commit(DWORD) override { return E_NOTIMPL; }
    HRESULT Revert() override { return E_NOTIMPL; }
    HRESULT LockRegion(ULARGE_INTEGER, ULARGE_INTEGER, DWORD) override { return E_NOTIMPL; }
    HRESULT UnlockRegion(ULARGE_INTEGER, ULARGE_INTEGER, DWORD) override { return E_NOTIMPL; }
    HRESULT Stat(STATSTG*, DWORD) override { return E_NOTIMPL; }
    HRESULT Clone(IStream**) override { return E_NOTIMPL; }

private:
    std::atomic<ULONG> m_count = 0;
};

}  // namespace

}  // namespace marshal

HRESULT CoMarshalInterThreadInterfaceInStream(REFIID iid, IUnknown* object, IStream** out) {
    if (!out) return E_POINTER;
    *out = nullptr;
    if (!object) return E_INVALIDARG;
    return Guarded([&] {
        CComPtr<marshal::PointerStream> stream(new marshal::PointerStream);
        const HRESULT result = stream->reference.Take(object, iid);
        if (SUCCEEDED(result)) *out = stream.Detach();
        return result;
    });
}

HRESULT CoGetInterfaceAndReleaseStream(IStream* stream, REFIID iid, void** out) {
    CComPtr<IStream> held;
    held.Attach(stream);
    if (!out) return E_POINTER;
    *out = nullptr;
    CComPtr<IStream> carrier;
    if (!stream ||
        FAILED(stream->QueryInterface(marshal::IID_PointerStream, reinterpret_cast<void**>(&carrier))))
        return E_INVALIDARG;
    return Guarded([&] {
        // Once per stream.
        const marshal::Reference reference =
            std::move(static_cast<marshal::PointerStream*>(carrier.p)->reference);
        if (reference.IsNull()) return E_INVALIDARG;
        if (iid == reference.Id())
            return reference.Give(out);  // without a call to the owner, who may be busy
        CComPtr<IUnknown> object;
        const HRESULT result = reference.Give(reinterpret_cast<void**>(&object));
        return SUCCEEDED(result) ? object->QueryInterface(iid, out) : result;
    });
}
