/*
 * Keeps a stream's bytes in a vector with one position that reading, writing and copying share and
 * move on. The position may lie beyond the end: reading there yields nothing, and writing there
 * fills the gap with zeros. Only the reference count is atomic, so threads that share a stream
 * must take turns. ReadAll and WriteAll work on any IStream and turn a short transfer into a
 * failure.
 */
#include "platform/com/stream.h"

#include <algorithm>
#include <atomic>
#include <limits>
#include <vector>

#include "platform/automation/errors.h"

// --- Streams in memory ------------------------------------------------------------------------------------

namespace {

constexpr HRESULT STG_E_INVALIDFUNCTION = MakeResult(0x80030001);

class MemoryStream final : public IStream {
public:
    HRESULT QueryInterface(REFIID iid, void** out) override {
        if (!out) return E_POINTER;
        *out = nullptr;
        if (iid != IID_IUnknown && iid != __uuidof(ISequentialStream) && iid != IID_IStream)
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
        // Tested first because the unsigned difference would wrap beyond the end. With 10 bytes,
        // position 8 and size 4, two bytes are read and the answer is S_FALSE.
        const ULONGLONG left = m_position < m_bytes.size() ? m_bytes.size() - m_position : 0;
        const ULONG count = static_cast<ULONG>(std::min<ULONGLONG>(size, left));
        if (count) std::memcpy(buffer, m_bytes.data() + m_position, count);
        m_position += count;
        if (read) *read = count;
        return count == size ? S_OK : S_FALSE;
    }
    HRESULT Write(const void* data, ULONG size, ULONG* written) override {
        if (written) *written = 0;
        return Guarded([&] {
            // With 4 bytes and position 10, writing 2 makes 12, and bytes 4 to 9 are zero. Writing
            // nothing does not grow the stream. If resize throws, bytes and position are
            // unchanged.
            if (size && m_position + size > m_bytes.size()) m_bytes.resize(m_position + size);
            if (size) std::memcpy(m_bytes.data() + m_position, data, size);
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
            start = static_cast<LONGLONG>(m_bytes.size());
        else if (origin != STREAM_SEEK_SET)
            return STG_E_INVALIDFUNCTION;
        // Checked before adding, since a signed sum must not overflow. In a stream of 10 bytes, -3
        // from the end gives 7 and -11 is refused, leaving the position alone.
        const bool tooFar = move.QuadPart > 0 && start > std::numeric_limits<LONGLONG>::max() - move.QuadPart;
        if (tooFar || start + move.QuadPart < 0) return STG_E_INVALIDFUNCTION;
        m_position = static_cast<ULONGLONG>(start + move.QuadPart);
        if (position) position->QuadPart = m_position;
        return S_OK;
    }
    HRESULT SetSize(ULARGE_INTEGER size) override {
        return Guarded([&] {
            // The position stays, even when it now lies beyond the end.
            m_bytes.resize(size.QuadPart);
            return S_OK;
        });
    }
    HRESULT CopyTo(IStream* target, ULARGE_INTEGER size, ULARGE_INTEGER* read,
                   ULARGE_INTEGER* written) override {
        if (!target) return E_POINTER;
        const ULONGLONG left = m_position < m_bytes.size() ? m_bytes.size() - m_position : 0;
        // Less than asked for may be copied even when more is left, because of the fixed cap;
        // `read` tells how much.
        const ULONG count = static_cast<ULONG>(std::min<ULONGLONG>({size.QuadPart, left, 0x7FFFFFFF}));
        // A copy, because the target may be this stream.
        const BYTE* from = m_bytes.data() + (count ? m_position : 0);
        const std::vector<BYTE> copy(from, from + count);
        // Moved before the write, so that a copy into this same stream lands behind what was read:
        // from position 0, two bytes go to positions 2 and 3.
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
        status->cbSize.QuadPart = m_bytes.size();
        return S_OK;
    }
    HRESULT Clone(IStream** out) override {
        if (out) *out = nullptr;
        return E_NOTIMPL;
    }

private:
    std::vector<BYTE> m_bytes;
    ULONGLONG m_position = 0;
    // Starts at zero; whoever creates the stream adds the first reference.
    std::atomic<ULONG> m_count = 0;
};

}  // namespace

HRESULT CreateStreamOnHGlobal(HGLOBAL block, BOOL deleteOnRelease, IStream** out) {
    if (!out) return E_POINTER;
    *out = nullptr;
    if (block || !deleteOnRelease) return E_INVALIDARG;
    IStream* stream = new (std::nothrow) MemoryStream;
    if (!stream) return E_OUTOFMEMORY;
    stream->AddRef();
    *out = stream;
    return S_OK;
}

// --- Helpers ----------------------------------------------------------------------------------------------

HRESULT ReadAll(IStream* stream, void* buffer, ULONG size) {
    ULONG read = 0;
    const HRESULT result = stream->Read(buffer, size, &read);
    // S_FALSE is no failure to FAILED, so the count decides: 5 bytes of 8 give E_FAIL.
    return FAILED(result) ? result : read == size ? S_OK : E_FAIL;
}

HRESULT WriteAll(IStream* stream, const void* data, ULONG size) {
    ULONG written = 0;
    const HRESULT result = stream->Write(data, size, &written);
    return FAILED(result) ? result : written == size ? S_OK : E_FAIL;
}
