// Stored values, in both forms. Whatever can be read and stored again must keep its bytes from then on.

#include <cstdlib>
#include <vector>

#include "toolkit/values/qoFDT_VariantStream.h"

namespace {

CComPtr<IStream> StreamOf(std::span<const BYTE> bytes) {
    CComPtr<IStream> stream;
    // TRUE lets the stream free its memory with the last reference.
    CreateStreamOnHGlobal(nullptr, TRUE, &stream);
    WriteAll(stream, bytes.data(), static_cast<ULONG>(bytes.size()));
    // Writing leaves the position at the end, where a reader would find nothing.
    stream->Seek({0}, STREAM_SEEK_SET, nullptr);
    return stream;
}

std::vector<BYTE> BytesOf(IStream* stream) {
    ULARGE_INTEGER size{};
    // Seeking to the end gives the size; the seek after it goes back so that the whole content is
    // read.
    stream->Seek({0}, STREAM_SEEK_END, &size);
    stream->Seek({0}, STREAM_SEEK_SET, nullptr);
    std::vector<BYTE> bytes(size.QuadPart);
    ReadAll(stream, bytes.data(), static_cast<ULONG>(bytes.size()));
    return bytes;
}

// Reads a value and stores it; nothing when one of the two is refused.
template <class Read, class Write>
std::vector<BYTE> StoreAgain(std::span<const BYTE> bytes, Read read, Write write) {
    CFdtVariant value;
    if (FAILED(read(StreamOf(bytes), value))) {
        // A read that fails must not leave half a value behind.
        if (value.vt != VT_EMPTY) std::abort();
        return {};
    }
    const auto stream = StreamOf({});
    return SUCCEEDED(write(stream, value)) ? BytesOf(stream) : std::vector<BYTE>();
}

// The input itself may be stored differently, so it is not compared. What the first pass stored
// must come out of the second unchanged; if the second pass refuses it, the empty result differs
// too and aborts.
template <class Read, class Write>
void Check(std::span<const BYTE> bytes, Read read, Write write) {
    const auto stored = StoreAgain(bytes, read, write);
    if (!stored.empty() && StoreAgain(stored, read, write) != stored) std::abort();
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const unsigned char* data, std::size_t size) {
    const std::span<const BYTE> bytes(data, size);
    // The same bytes go through both forms, the members of CFdtVariant here and the free functions
    // below.
    Check(
        bytes, [](IStream* stream, CFdtVariant& value) { return value.ReadFromStream(stream); },
        [](IStream* stream, const CFdtVariant& value) { return value.WriteToStream(stream); });
    Check(
        bytes, [](IStream* stream, CFdtVariant& value) { return ReadVariantFromStream(stream, &value); },
        [](IStream* stream, const CFdtVariant& value) { return WriteVariantToStream(stream, value); });
    return 0;
}
