#include "platform/com/stream.h"

#include <algorithm>
#include <atomic>
#include <limits>
#include <vector>

#include "platform/automation/errors.h"

// --- Memory blocks ----------------------------------------------------------------------------------------

namespace {

using Block = std::vector<BYTE>;

Block& BlockOf(HGLOBAL handle) {
    return *static_cast<Block*>(handle);
}

}  // namespace

HGLOBAL GlobalAlloc(UINT, std::size_t size) {
    try {
        return new Block(size);
    } catch (...) {
        return nullptr;
    }
}

LPVOID GlobalLock(HGLOBAL block) {
    return block ? BlockOf(block).data() : nullptr;
}

BOOL GlobalUnlock(HGLOBAL) {
    return FALSE;  // no lock is left
}

std::size_t GlobalSize(HGLOBAL block) {
    return block ? BlockOf(block).size() : 0;
}

HGLOBAL GlobalFree(HGLOBAL block) {
    delete static_cast<Block*>(block);
    return nullptr;
}

// --- Streams on them --------------------------------------------------------------------------------------

namespace {

constexpr IID IID_MemoryStream = MakeGuid("6B0D54C0-3C2B-4B2F-9C55-5D0E7F0A41C7");  // answered by no other
constexpr HRESULT STG_E_INVALIDFUNCTION = MakeResult(0x80030001);

class MemoryStream final : public IStream {
public:
    MemoryStream(HGLOBAL block, bool owned) : m_block(block), m_owned(owned) {}
    ~MemoryStream() {
        if (m_owned) GlobalFree(m_block);
    }
    HGLOBAL Handle() const { return m_block; }

    HRESULT QueryInterface(REFIID iid, void** out) override {
        if (!out) return E_POINTER;
        *out = nullptr;
        if (iid != IID_IUnknown && iid != __uuidof(ISequentialStream) && iid != IID_IStream &&
            iid != IID_MemoryStream)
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

    HRESULT Read(void* buffer, ULONG size, ULONG* read) override {
        const Block& bytes = BlockOf(m_block);
        const ULONGLONG left = m_position < bytes.size() ? bytes.size() - m_position : 0;
        const ULONG count = static_cast<ULONG>(std::min<ULONGLONG>(size, left));
        if (count) std::memcpy(buffer, bytes.data() + m_position, count);
        m_position += count;
        if (read) *read = count;
        return count == size ? S_OK : S_FALSE;
    }
    HRESULT Write(const void* data, ULONG size, ULONG* written) override {
        if (written) *written = 0;
        return Guarded([&] {
            Block& bytes = BlockOf(m_block);
            if (size && m_position + size > bytes.size()) bytes.resize(m_position + size);
            if (size) std::memcpy(bytes.data() + m_position, data, size);
            m_position += size;
            if (written) *written = size;
            return S_OK;
        });
    }
    HRESULT Seek(LARGE_INTEGER move, DWORD origin, ULARGE_INTEGER* position) override {
        LONGLONG start = 0;
        if (origin == STREAM_SEEK_CUR)
            start = static_cast<LONGLONG>(m_position);
        else if (origin == STREAM_SEEK_END)
            start = static_cast<LONGLONG>(BlockOf(m_block).size());
        else if (origin != STREAM_SEEK_SET)
            return STG_E_INVALIDFUNCTION;
        const bool tooFar = move.QuadPart > 0 && start > std::numeric_limits<LONGLONG>::max() - move.QuadPart;
        if (tooFar || start + move.QuadPart < 0) return STG_E_INVALIDFUNCTION;
        m_position = static_cast<ULONGLONG>(start + move.QuadPart);
        if (position) position->QuadPart = m_position;
        return S_OK;
    }
    HRESULT SetSize(ULARGE_INTEGER size) override {
        return Guarded([&] {
            BlockOf(m_block).resize(size.QuadPart);
            return S_OK;
        });
    }
    HRESULT CopyTo(IStream* target, ULARGE_INTEGER size, ULARGE_INTEGER* read,
                   ULARGE_INTEGER* written) override {
        if (!target) return E_POINTER;
        const Block& bytes = BlockOf(m_block);
        const ULONGLONG left = m_position < bytes.size() ? bytes.size() - m_position : 0;
        const ULONG count = static_cast<ULONG>(std::min<ULONGLONG>({size.QuadPart, left, 0x7FFFFFFF}));
        // A copy, because the target may be a stream on the same block.
        const BYTE* from = bytes.data() + (count ? m_position : 0);
        const Block copy(from, from + count);
        m_position += count;
        ULONG done = 0;
        const HRESULT result = target->Write(copy.data(), count, &done);
        if (read) read->QuadPart = count;
        if (written) written->QuadPart = done;
        return result;
    }
    HRESULT Commit(DWORD) override { return S_OK; }
    HRESULT Revert() override { return S_OK; }
    HRESULT LockRegion(ULARGE_INTEGER, ULARGE_INTEGER, DWORD) override { return STG_E_INVALIDFUNCTION; }
    HRESULT UnlockRegion(ULARGE_INTEGER, ULARGE_INTEGER, DWORD) override { return STG_E_INVALIDFUNCTION; }
    HRESULT Stat(STATSTG* status, DWORD) override {
        if (!status) return E_POINTER;
        *status = {};
        status->type = STGTY_STREAM;
        status->cbSize.QuadPart = BlockOf(m_block).size();
        return S_OK;
    }
    HRESULT Clone(IStream** out) override {
        if (out) *out = nullptr;
        return E_NOTIMPL;
    }

private:
    const HGLOBAL m_block;
    const bool m_owned;
    ULONGLONG m_position = 0;
    std::atomic<ULONG> m_count = 0;
};

}  // namespace

HRESULT CreateStreamOnHGlobal(HGLOBAL block, BOOL deleteOnRelease, IStream** out) {
    if (!out) return E_POINTER;
    *out = nullptr;
    const HGLOBAL used = block ? block : GlobalAlloc(GHND, 0);
    IStream* stream = used ? new (std::nothrow) MemoryStream(used, deleteOnRelease) : nullptr;
    if (!stream) {
        if (!block) GlobalFree(used);
        return E_OUTOFMEMORY;
    }
    stream->AddRef();
    *out = stream;
    return S_OK;
}

HRESULT GetHGlobalFromStream(IStream* stream, HGLOBAL* out) {
    if (!out) return E_POINTER;
    *out = nullptr;
    CComPtr<IStream> memory;
    if (!stream || FAILED(stream->QueryInterface(IID_MemoryStream, reinterpret_cast<void**>(&memory))))
        return E_INVALIDARG;
    *out = static_cast<MemoryStream*>(memory.p)->Handle();
    return S_OK;
}

// --- Helpers ----------------------------------------------------------------------------------------------

HRESULT ReadAll(IStream* stream, void* buffer, ULONG size) {
    ULONG read = 0;
    const HRESULT result = stream->Read(buffer, size, &read);
    return FAILED(result) ? result : read == size ? S_OK : E_FAIL;
}

HRESULT WriteAll(IStream* stream, const void* data, ULONG size) {
    ULONG written = 0;
    const HRESULT result = stream->Write(data, size, &written);
    return FAILED(result) ? result : written == size ? S_OK : E_FAIL;
}
