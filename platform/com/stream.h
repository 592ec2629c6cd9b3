#pragma once

// Streams, and streams in memory.

#include "platform/com/unknown.h"

struct LARGE_INTEGER {
    LONGLONG QuadPart;
};
struct ULARGE_INTEGER {
    ULONGLONG QuadPart;
};
struct FILETIME {
    DWORD dwLowDateTime;
    DWORD dwHighDateTime;
};

struct ISequentialStream : IUnknown {
    // S_FALSE, or from foreign streams even S_OK, with fewer bytes than asked for: compare `read`.
    virtual HRESULT Read(void* buffer, ULONG size, ULONG* read) = 0;
    virtual HRESULT Write(const void* data, ULONG size, ULONG* written) = 0;
};
DECLARE_UUID(ISequentialStream, "0C733A30-2A1C-11CE-ADE5-00AA0044773D");

inline constexpr DWORD STREAM_SEEK_SET = 0;
inline constexpr DWORD STREAM_SEEK_CUR = 1;
inline constexpr DWORD STREAM_SEEK_END = 2;

inline constexpr DWORD STGTY_STREAM = 2;
inline constexpr DWORD STATFLAG_NONAME = 1;

struct STATSTG {
    LPOLESTR pwcsName;  // always null here
    DWORD type;
    ULARGE_INTEGER cbSize;
    FILETIME mtime;
    FILETIME ctime;
    FILETIME atime;
    DWORD grfMode;
    DWORD grfLocksSupported;
    CLSID clsid;
    DWORD grfStateBits;
    DWORD reserved;
};

struct IStream : ISequentialStream {
    virtual HRESULT Seek(LARGE_INTEGER move, DWORD origin, ULARGE_INTEGER* position) = 0;
    virtual HRESULT SetSize(ULARGE_INTEGER size) = 0;
    virtual HRESULT CopyTo(IStream* target, ULARGE_INTEGER size, ULARGE_INTEGER* read,
                           ULARGE_INTEGER* written) = 0;
    virtual HRESULT Commit(DWORD flags) = 0;
    virtual HRESULT Revert() = 0;
    virtual HRESULT LockRegion(ULARGE_INTEGER offset, ULARGE_INTEGER size, DWORD type) = 0;
    virtual HRESULT UnlockRegion(ULARGE_INTEGER offset, ULARGE_INTEGER size, DWORD type) = 0;
    virtual HRESULT Stat(STATSTG* status, DWORD flags) = 0;
    virtual HRESULT Clone(IStream** out) = 0;
};
DECLARE_UUID(IStream, "0000000C-0000-0000-C000-000000000046");
inline constexpr IID IID_IStream = __uuidof(IStream);

// A new stream in memory. Its size is exact and grows with what is written. It has a block of its own, so
// `block` is null and `deleteOnRelease` TRUE.
PLATFORM_API HRESULT CreateStreamOnHGlobal(HGLOBAL block, BOOL deleteOnRelease, IStream** out);

// --- Helpers --------------------------------------------------------------------------------------------

// All of it or a failure: E_FAIL for a stream that ends early, whatever it answers itself.
PLATFORM_API HRESULT ReadAll(IStream* stream, void* buffer, ULONG size);
PLATFORM_API HRESULT WriteAll(IStream* stream, const void* data, ULONG size);
