/*
 * Checks two ways to store a variant in a stream: the member functions of CFdtVariant, and
 * WriteVariantToStream with ReadVariantFromStream. Form puts both behind the same function
 * pointers, so one table of values and expected bytes serves the tests for writing, reading back
 * and cutting short. Further tests give damaged bytes, nesting that is too deep, arrays that
 * cannot be stored, and objects whose class is not allowed. The readers start from an old value,
 * so a failure that does not clear it is noticed.
 */
#include "toolkit/values/qoFDT_VariantStream.h"

#include <gtest/gtest.h>

#include "tests/toolkit/show_value.h"
#include "toolkit/values/qoFDT_DeviceBytes.h"

namespace {

constexpr CLSID testClass = MakeGuid("5A1B0A52-7C3E-4F7E-9D7C-000000000001");

// The stream owns its memory and frees it with the last release. It is rewound after writing, so
// the code under test starts at the first byte.
CComPtr<IStream> StreamOf(std::span<const BYTE> bytes = {}) {
    CComPtr<IStream> stream;
    EXPECT_EQ(S_OK, CreateStreamOnHGlobal(nullptr, TRUE, &stream));
    EXPECT_EQ(S_OK, WriteAll(stream, bytes.data(), static_cast<ULONG>(bytes.size())));
    stream->Seek({0}, STREAM_SEEK_SET, nullptr);
    return stream;
}

// Finds the size by seeking to the end and then reads everything, so the stream is left at its
// end. Callers have to rewind before they read again.
std::vector<BYTE> ContentOf(IStream* stream) {
    ULARGE_INTEGER size{};
    stream->Seek({0}, STREAM_SEEK_END, &size);
    stream->Seek({0}, STREAM_SEEK_SET, nullptr);
    std::vector<BYTE> bytes(size.QuadPart);
    EXPECT_EQ(S_OK, ReadAll(stream, bytes.data(), static_cast<ULONG>(bytes.size())));
    return bytes;
}

// Moving by zero from the current place changes nothing but reports the position.
ULONGLONG Position(IStream* stream) {
    ULARGE_INTEGER position{};
    stream->Seek({0}, STREAM_SEEK_CUR, &position);
    return position.QuadPart;
}

// The two forms, so that tests can run over both.
struct Form {
    const char* name;
    // Plain function pointers are enough, because the lambdas below capture nothing.
    HRESULT (*write)(IStream*, const VARIANT&);
    HRESULT (*read)(IStream*, CComVariant*, std::span<const CLSID>);
};

const Form parameterForm = {
    "parameter",
    [](IStream* stream, const VARIANT& value) { return CFdtVariant(value).WriteToStream(stream); },
    [](IStream* stream, CComVariant* value, std::span<const CLSID> allowed) {
        CFdtVariant read(u"old");
        const HRESULT hr = read.ReadFromStream(stream, allowed);
        // Hands over whatever the variant holds now, after a failure too, so that the caller can
        // see whether "old" was cleared.
        static_cast<CComVariant&>(read).Detach(value);
        return hr;
    }};
const Form arrayForm = {"array", WriteVariantToStream,
                        [](IStream* stream, CComVariant* value, std::span<const CLSID> allowed) {
                            *value = u"old";
                            return ReadVariantFromStream(stream, value, allowed);
                        }};

// Wraps the number 5 in as many arrays as asked for; a depth of 0 gives the bare number.
CComVariant Nested(int depth) {
    CComVariant value(5);
    for (int i = 0; i < depth; ++i) value = ArrayOf(VT_VARIANT, static_cast<VARIANT>(value));
    return value;
}

// Stands for an object that stores itself as one byte.
class StoredObject : public IPersistStreamInit {
public:
    explicit StoredObject(bool isStorable) : m_isStorable(isStorable) {}
    HRESULT QueryInterface(REFIID iid, void** out) override {
        *out = nullptr;
        // IUnknown is given out in any case, but storing needs IPersistStreamInit. An object made
        // with false thus leads to E_NOINTERFACE on writing.
        if (iid != __uuidof(IUnknown) && !(m_isStorable && iid == __uuidof(IPersistStreamInit)))
            return E_NOINTERFACE;
        *out = static_cast<IPersistStreamInit*>(this);
        return S_OK;
    }
    // The tests keep the object on the stack, so the counts are fixed and a release must not
    // delete it.
    ULONG AddRef() override { return 2; }
    ULONG Release() override { return 1; }
    HRESULT GetClassID(CLSID* out) override { return *out = testClass, S_OK; }
    HRESULT IsDirty() override { return S_OK; }
    HRESULT Load(IStream*) override { return S_OK; }
    HRESULT Save(IStream* stream, BOOL) override { return WriteAll(stream, "\x55", 1); }
    HRESULT GetSizeMax(ULARGE_INTEGER*) override { return E_NOTIMPL; }
    HRESULT InitNew() override { return S_OK; }

private:
    bool m_isStorable;
};

struct Stored {
    const Form* form;
    CComVariant value;
    const char16_t* bytes;
};

// A value starts with its VARTYPE in two bytes, low byte first. In the parameter form text follows
// as a length in bytes, closing zero included: "ä" has the length 4, and a null string the length
// 0. Byte arrays and decimals are stored there as text, so 01 AB becomes "01AB" with the length
// 10. The array form writes a count and the bare elements; variants and objects inside an array
// carry their own type again.
std::vector<Stored> StoredValues() {
    const CComVariant noObject(static_cast<IUnknown*>(nullptr));
    CComVariant decimal(u"1.5");
    // The locale is fixed, so "1.5" is read with a point whatever the system uses.
    VariantChangeTypeEx(&decimal, &decimal, 1033, 0, VT_DECIMAL);
    return {
        {&parameterForm, BYTE{5}, u"110005"},
        {&parameterForm, true, u"0B00FFFF"},
        {&parameterForm, 0x01020304u, u"130004030201"},
        {&parameterForm, 1.0, u"0500000000000000F03F"},
        {&parameterForm, CComVariant(1.0, VT_DATE), u"0700000000000000F03F"},
        {&parameterForm, u"ä", u"080004000000E4000000"},
        {&parameterForm, u"", u"0800020000000000"},
        {&parameterForm, static_cast<const OLECHAR*>(nullptr), u"080000000000"},
        {&parameterForm, CComVariant(), u"0000020000000000"},
        {&parameterForm, decimal, u"0E000800000031002E0035000000"},
        {&parameterForm, noObject, u"0D0000000000000000000000000000000000"},
        {&parameterForm, ArrayOf(VT_UI1, BYTE{1}, BYTE{0xAB}),
         u"11200A000000300031004100420000"
         u"00"},
        {&parameterForm, ArrayOf(VT_UI1), u"1120020000000000"},
        {&arrayForm, 5, u"030005000000"},
        {&arrayForm, ArrayOf(VT_I2, SHORT{1}, SHORT{2}, SHORT{3}), u"022003000000010002000300"},
        {&arrayForm, ArrayOf(VT_UI1), u"112000000000"},
        {&arrayForm, ArrayOf(VT_BSTR, u"a", static_cast<const OLECHAR*>(nullptr)),
         u"082002000000040000006100000000000000"},
        {&arrayForm,
         ArrayOf(VT_VARIANT, static_cast<VARIANT>(CComVariant(5)), static_cast<VARIANT>(CComVariant(1.0))),
         u"0C200200000003000500000005000000"
         u"00000000F03F"},
        {&arrayForm, ArrayOf(VT_UNKNOWN, noObject.punkVal),
         u"0D20010000000D0000000000000000000000000000000000"},
    };
}

// The bytes are a storage format, so they are compared exactly and not just read back.
TEST(VariantStream, KeepsItsBytes) {
    for (const Stored& row : StoredValues()) {
        SCOPED_TRACE(row.form->name + (" " + ShowValue(row.value)));
        const auto stream = StreamOf();
        EXPECT_EQ(S_OK, row.form->write(stream, row.value));
        const auto bytes = ContentOf(stream);
        EXPECT_EQ(ToUtf8(row.bytes), ToUtf8(HexOf(bytes)));

        CComVariant read;
        stream->Seek({0}, STREAM_SEEK_SET, nullptr);
        EXPECT_EQ(S_OK, row.form->read(stream, &read, {}));
        EXPECT_EQ(ShowValue(row.value), ShowValue(read));
        // Reading must end right behind the value, or whatever follows it in the stream would be
        // read from the wrong place.
        EXPECT_EQ(bytes.size(), Position(stream));
    }
}

// Tries every shorter length, from nothing up to one byte less than the whole value.
TEST(VariantStream, CutAnywhereFailsAndLeavesNothing) {
    for (const Stored& row : StoredValues()) {
        const auto bytes = *BytesOfHex(row.bytes);
        for (std::size_t length = 0; length < bytes.size(); ++length) {
            CComVariant read;
            const auto stream = StreamOf(std::span(bytes).first(length));
            EXPECT_TRUE(FAILED(row.form->read(stream, &read, {})))
                << ToUtf8(row.bytes) << " cut at " << length;
            EXPECT_EQ(VT_EMPTY, read.vt);
            // The array form goes back to where it started when it fails. The parameter form is
            // not held to this.
            EXPECT_TRUE(row.form != &arrayForm || Position(stream) == 0);
        }
    }
}

TEST(VariantStream, RefusesDamage) {
    // Besides broken text, the rows hold counts that the stream cannot satisfy, such as 0xFFFFFFFF
    // elements with two bytes behind them, and an array of objects whose element names a different
    // type than the array does.
    const struct {
        const Form* form;
        const char16_t* bytes;
        HRESULT expected;
    } cases[] = {
        {&parameterForm, u"0800010000000000", E_FAIL},                   // no room for the closing zero
        {&parameterForm, u"080003000000000000", E_FAIL},                 // half a character
        {&parameterForm, u"0800FFFFFFFF0000", E_ACCESSDENIED},           // too long to be true
        {&parameterForm, u"08000400000061006100", E_FAIL},               // no closing zero
        {&parameterForm, u"11200400000031000000", E_INVALIDARG},         // half a byte
        {&parameterForm, u"0E000400000061000000", DISP_E_TYPEMISMATCH},  // "a" as DECIMAL
        {&arrayForm, u"1120FFFFFFFF0102", E_FAIL},
        {&arrayForm, u"0C20FFFFFF7F0102", E_FAIL},
        {&arrayForm, u"0E20010000000102", E_INVALIDARG},  // no such array
        {&arrayForm,
         u"0D20010000000900"
         u"00000000000000000000000000000000",
         E_INVALIDARG},  // other type
    };
    for (const auto& row : cases) {
        CComVariant read;
        EXPECT_EQ(row.expected, row.form->read(StreamOf(*BytesOfHex(row.bytes)), &read, {}))
            << ToUtf8(row.bytes);
        EXPECT_EQ(VT_EMPTY, read.vt);
    }
}

TEST(VariantStream, NestsThirtyTwoDeep) {
    const auto stream = StreamOf();
    EXPECT_EQ(E_INVALIDARG, WriteVariantToStream(stream, Nested(33)));

    std::vector<BYTE> bytes;
    // The writer refuses this depth, so the bytes are built by hand: six bytes for an array of
    // variants with one element, 33 times, and then a single byte value in the middle.
    for (int i = 0; i < 33; ++i) bytes.insert(bytes.end(), {0x0C, 0x20, 1, 0, 0, 0});
    bytes.insert(bytes.end(), {0x11, 0, 5});
    CComVariant read;
    EXPECT_EQ(E_FAIL, ReadVariantFromStream(StreamOf(bytes), &read));
    // Leaving out the first six bytes takes away one array, and the remaining 32 levels are
    // accepted.
    EXPECT_EQ(S_OK, ReadVariantFromStream(StreamOf(std::span(bytes).subspan(6)), &read));
}

// Refused are a table with two dimensions, an array type without an array behind it, and, in the
// parameter form, an array of numbers. A missing stream is reported as a wrong argument.
TEST(VariantStream, RefusesArraysItCannotStore) {
    const SAFEARRAYBOUND bounds[] = {{2, 0}, {2, 0}};
    CComVariant table, null;
    table.parray = SafeArrayCreate(VT_I4, 2, bounds);
    table.vt = null.vt = VT_ARRAY | VT_I4;
    EXPECT_EQ(E_INVALIDARG, WriteVariantToStream(StreamOf(), table));
    EXPECT_EQ(E_UNEXPECTED, WriteVariantToStream(StreamOf(), null));
    EXPECT_TRUE(FAILED(CFdtVariant(ArrayOf(VT_I4, 1)).WriteToStream(StreamOf())));
    EXPECT_EQ(E_INVALIDARG, WriteVariantToStream(nullptr, table));
}

TEST(VariantStream, CreatesNoObjectOfAClassThatIsNotAllowed) {
    // Reading an object may have to create it, which needs COM on this thread.
    CoInitialize(nullptr);
    StoredObject object(true), plain(false);
    for (const Form* form : {&parameterForm, &arrayForm}) {
        const auto stream = StreamOf();
        EXPECT_EQ(S_OK, form->write(stream, CComVariant(static_cast<IUnknown*>(&object))));
        // Behind the type comes the class id as it lies in memory, with the first three groups in
        // low byte first order: 5A1B0A52 is stored as 520A1B5A. The last byte, 55, is what the
        // object itself has saved.
        EXPECT_EQ("0D00520A1B5A3E7C7E4F9D7C00000000000155", ToUtf8(HexOf(ContentOf(stream))));

        CComVariant read;
        stream->Seek({0}, STREAM_SEEK_SET, nullptr);
        EXPECT_EQ(E_FAIL, form->read(stream, &read, {}));
        EXPECT_EQ("EMPTY", ShowValue(read));
        stream->Seek({0}, STREAM_SEEK_SET, nullptr);
        // An allowed class that cannot be created still counts as read: the type stays VT_UNKNOWN
        // and the pointer is null. Callers must therefore check the pointer and not just the
        // result.
        EXPECT_EQ(S_OK, form->read(stream, &read, std::span(&testClass, 1))) << "allowed, but not registered";
        EXPECT_EQ(VT_UNKNOWN, read.vt);
        EXPECT_EQ(nullptr, read.punkVal);

        EXPECT_EQ(E_NOINTERFACE, form->write(StreamOf(), CComVariant(static_cast<IUnknown*>(&plain))));
    }
    CoUninitialize();
}

}  // namespace
