// The object model: construction, interface maps, aggregation, and objects in streams.

#include <gtest/gtest.h>

#include "platform/platform.h"

// Checks the object model with one small class, a square whose interfaces come partly from its own
// map and partly from the chained map of AreaImpl. Static members of the class decide whether
// construction fails and count releases and destructions; ObjectTest resets them before a test and
// expects no module lock after it. The later tests write numbers, texts and a whole object to
// memory streams and read them back, with damaged and refused data among them. The last one
// converts GUIDs to text and back.
struct IShape : IDispatch {
    virtual HRESULT Name(BSTR* out) = 0;
};
DECLARE_UUID(IShape, "6A2D0E44-58E1-4B0B-8D6B-7A3E5C9F0B01");
struct IArea : IDispatch {
    virtual HRESULT Area(LONG* out) = 0;
};
DECLARE_UUID(IArea, "6A2D0E44-58E1-4B0B-8D6B-7A3E5C9F0B02");
struct ISpecial : IUnknown {};
DECLARE_UUID(ISpecial, "6A2D0E44-58E1-4B0B-8D6B-7A3E5C9F0B03");

namespace {

constexpr CLSID CLSID_Shape = MakeGuid("6A2D0E44-58E1-4B0B-8D6B-7A3E5C9F0B11");

// A part that classes are put together from, with a map of its own.
template <class Class>
class AreaImpl : public IDispatchImpl<IArea> {
public:
    // Reached through the chain entry in CShape. Class must derive from AreaImpl<Class>, which
    // lets Area cast itself down and read side: 3 gives 9.
    BEGIN_COM_MAP(AreaImpl)
    COM_INTERFACE_ENTRY(IArea)
    COM_INTERFACE_ENTRY2(IDispatch, IArea)
    END_COM_MAP()
    HRESULT Area(LONG* out) override {
        *out = static_cast<Class*>(this)->side * static_cast<Class*>(this)->side;
        return S_OK;
    }
};

// IDispatch is a base twice, by way of IShape and of IArea. A direct cast to it would be
// ambiguous, so the maps name the branch to take.
class CShape : public CComObjectRootEx<CComSingleThreadModel>,
               public CComCoClass<CShape, &CLSID_Shape>,
               public IDispatchImpl<IShape>,
               public AreaImpl<CShape>,
               public IPersistStreamInitImpl<CShape> {
public:
    using CComCoClass::CreateInstance;

    // The order matters: the IDispatch entry here is met before the one in the chained map, so
    // IShape answers for IDispatch.
    BEGIN_COM_MAP(CShape)
    COM_INTERFACE_ENTRY(IShape)
    COM_INTERFACE_ENTRY2(IDispatch, IShape)
    COM_INTERFACE_ENTRY_FUNC(__uuidof(ISpecial), 7, &AnswerSpecial)
    COM_INTERFACE_ENTRY_CHAIN(AreaImpl<CShape>)
    COM_INTERFACE_ENTRY(IPersistStreamInit)
    END_COM_MAP()

    HRESULT FinalConstruct() {
        // Others may use the object already, which must not destroy it.
        CComPtr<IShape> self(this);
        // By the exception as by the return, self gives its reference back on the way out. That
        // must not destroy the object, or a failed construction would destroy it twice.
        if (constructionThrows) throw std::bad_alloc();
        return construction;
    }
    void FinalRelease() {
        // Takes and drops a reference while the last release is under way. The count passes
        // through zero again, which must not start a second release.
        CComPtr<IShape> self(this);
        ++released;
    }
    ~CShape() { ++destroyed; }

    HRESULT Name(BSTR* out) override {
        *out = SysAllocString(u"square");
        return S_OK;
    }
    // Load and Save handle the bare bytes of side, without a version or length, so both must
    // change together.
    HRESULT Load(IStream* stream) override { return ReadAll(stream, &side, sizeof side); }
    HRESULT Save(IStream* stream, BOOL) override { return WriteAll(stream, &side, sizeof side); }

    // The map calls this on every query for ISpecial and passes the 7 from its entry as data.
    static HRESULT AnswerSpecial(void* object, REFIID, void** out, DWORD_PTR data) {
        EXPECT_EQ(data, 7u);
        if (!static_cast<CShape*>(object)->special) return E_NOINTERFACE;
        // ISpecial adds no methods to IUnknown, so the IUnknown pointer can stand for it.
        // QueryInterface also counts the reference that the caller will release.
        return static_cast<CShape*>(object)->QueryInterface(IID_IUnknown, out);
    }

    LONG side = 3;
    bool special = false;
    bool m_bRequiresSave = false;

    // Static, because the tests must set them before the object exists: FinalConstruct runs within
    // its creation.
    static inline HRESULT construction = S_OK;
    static inline bool constructionThrows = false;
    static inline int released = 0, destroyed = 0;
};

struct ObjectTest : testing::Test {
    ObjectTest() {
        CShape::construction = S_OK;
        CShape::constructionThrows = false;
        CShape::released = CShape::destroyed = 0;
    }
    // Runs after the locals of the test body are gone, so a lock that is still held here belongs
    // to an object that was never destroyed.
    ~ObjectTest() override { EXPECT_EQ(moduleLocks, 0); }
};

}  // namespace

TEST_F(ObjectTest, AnswersByItsMapInOrder) {
    CComPtr<IShape> shape;
    ASSERT_EQ(CShape::CreateInstance(&shape), S_OK);
    EXPECT_EQ(moduleLocks, 1);
    CComPtr<IUnknown> identity;
    EXPECT_EQ(shape.QueryInterface(&identity), S_OK);
    // The identity is the same pointer as the first entry of the map.
    EXPECT_EQ(identity.p, shape.p);

    CComPtr<IDispatch> dispatch;  // both parts have one; the first counts
    EXPECT_EQ(shape.QueryInterface(&dispatch), S_OK);
    EXPECT_EQ(dispatch.p, static_cast<IDispatch*>(shape.p));

    const CComQIPtr<IArea> area(shape);
    ASSERT_TRUE(area);
    LONG value = 0;
    EXPECT_EQ(area->Area(&value), S_OK);
    EXPECT_EQ(value, 9);
    // The two pointers differ, as they lead to different bases. IsEqualObject asks both for
    // IUnknown and compares those.
    EXPECT_TRUE(area.IsEqualObject(shape));

    // Starts as something other than null, to show that a failed query clears it.
    void* none = &value;
    EXPECT_EQ(shape->QueryInterface(IID_IStream, &none), E_NOINTERFACE);
    EXPECT_EQ(none, nullptr);
    EXPECT_EQ(shape->QueryInterface(IID_IStream, nullptr), E_POINTER);
}

TEST_F(ObjectTest, AFunctionDecidesEachTime) {
    CComObject<CShape>* object;
    ASSERT_EQ(CComObject<CShape>::CreateInstance(&object), S_OK);
    // CreateInstance of CComObject hands out the object without a reference; this pointer takes
    // the first one and later destroys the object.
    const CComPtr<IShape> shape(object);
    CComPtr<ISpecial> special;
    EXPECT_EQ(shape.QueryInterface(&special), E_NOINTERFACE);
    // The earlier refusal must not be remembered: the same object now answers the same query.
    object->special = true;
    EXPECT_EQ(shape.QueryInterface(&special), S_OK);
}

TEST_F(ObjectTest, FailedConstructionLeavesNothing) {
    // The rows fail at different points: FinalConstruct returns an error, it throws, or it
    // succeeds and the wanted interface is missing. In the last case a finished object has to go
    // again.
    const struct {
        HRESULT construction;
        bool throws;
        IID wanted;
        HRESULT expected;
    } cases[] = {
        {E_ABORT, false, __uuidof(IShape), E_ABORT},
        {S_OK, true, __uuidof(IShape), E_OUTOFMEMORY},
        {S_OK, false, IID_IStream, E_NOINTERFACE},
    };
    for (const auto& one : cases) {
        CShape::construction = one.construction;
        CShape::constructionThrows = one.throws;
        CShape::destroyed = 0;
        // Any value but null will do; creation must overwrite it with null when it fails.
        void* object = &object;
        EXPECT_EQ(CreateComObject<CShape>(nullptr, one.wanted, &object), one.expected);
        EXPECT_EQ(object, nullptr);
        EXPECT_EQ(CShape::destroyed, 1);
        EXPECT_EQ(moduleLocks, 0);
    }
}

TEST_F(ObjectTest, IsDestroyedOnceAfterItsLastRelease) {
    CComPtr<IShape> shape;
    ASSERT_EQ(CShape::CreateInstance(&shape), S_OK);
    // The last reference goes here. FinalRelease takes another and drops it, yet both counters
    // must stop at 1.
    shape.Release();
    EXPECT_EQ(CShape::released, 1);
    EXPECT_EQ(CShape::destroyed, 1);
}

TEST_F(ObjectTest, CanBePartOfAnother) {
    // Stands for the object that contains a CShape. It lives on the stack, so Release just counts,
    // and the count starts at 1 for the test itself.
    struct Outer final : IUnknown {
        HRESULT QueryInterface(REFIID iid, void** out) override {
            // IUnknown stays with the outer object, which keeps one identity for both; other
            // interfaces come from the inner one.
            if (iid != IID_IUnknown) return inner->QueryInterface(iid, out);
            *out = this;
            AddRef();
            return S_OK;
        }
        ULONG AddRef() override { return ++count; }
        ULONG Release() override { return --count; }
        ULONG count = 1;
        CComPtr<IUnknown> inner;
    } outer;
    void* wrong = nullptr;
    // A part may be created for IUnknown alone, as that is the one pointer by which the outer
    // object controls the part's own lifetime.
    EXPECT_EQ(CreateComObject<CShape>(&outer, __uuidof(IShape), &wrong), CLASS_E_NOAGGREGATION);
    ASSERT_EQ(CreateComObject<CShape>(&outer, IID_IUnknown, reinterpret_cast<void**>(&outer.inner)), S_OK);
    {
        const CComQIPtr<IArea> area(&outer);
        ASSERT_TRUE(area);
        // The reference to the part's IArea is counted by the outer object, from 1 to 2, and
        // asking it for IUnknown leads back there.
        EXPECT_EQ(outer.count, 2u);
        EXPECT_TRUE(area.IsEqualObject(&outer));
    }
    EXPECT_EQ(outer.count, 1u);
    // This is the part's own IUnknown, not the outer one, so its release destroys the part.
    outer.inner.Release();
    EXPECT_EQ(CShape::destroyed, 1);
}

// --- Streams ----------------------------------------------------------------------------------------------

TEST(MemoryStream, KnowsItsSizeAndItsEnd) {
    CComPtr<IStream> stream;
    ASSERT_EQ(CreateStreamOnHGlobal(nullptr, TRUE, &stream), S_OK);
    // Starts at 9 to show that Read sets it to 0 at the end of the stream. Fewer bytes than asked
    // for are S_FALSE, not an error.
    ULONG count = 9;
    BYTE bytes[8];
    EXPECT_EQ(stream->Read(bytes, 4, &count), S_FALSE);
    EXPECT_EQ(count, 0u);

    EXPECT_EQ(stream->Write("12345", 5, &count), S_OK);
    STATSTG status;
    EXPECT_EQ(stream->Stat(&status, STATFLAG_NONAME), S_OK);
    EXPECT_EQ(status.cbSize.QuadPart, 5u);

    ULARGE_INTEGER position{};
    // Two back from the end of 5 bytes is position 3, so a read of 4 gets the 2 bytes left.
    EXPECT_EQ(stream->Seek({-2}, STREAM_SEEK_END, &position), S_OK);
    EXPECT_EQ(position.QuadPart, 3u);
    EXPECT_EQ(stream->Read(bytes, 4, &count), S_FALSE);
    EXPECT_EQ(count, 2u);
    // 5 - 6 would be before the start. The failed seek leaves the position at the end, so ReadAll
    // finds nothing and reports the short read as an error.
    EXPECT_TRUE(FAILED(stream->Seek({-6}, STREAM_SEEK_END, nullptr)));
    EXPECT_EQ(ReadAll(stream, bytes, 1), E_FAIL);
}

TEST(MemoryStream, KeepsTexts) {
    CComPtr<IStream> stream;
    ASSERT_EQ(CreateStreamOnHGlobal(nullptr, TRUE, &stream), S_OK);
    // The zero in the middle shows that a text is stored by its length and does not stop at the
    // first zero.
    const CComBSTR text(3, u"a\0b"), empty(u"");
    EXPECT_EQ(WriteBstrToStream(stream, text), S_OK);
    EXPECT_EQ(WriteBstrToStream(stream, nullptr), S_OK);
    EXPECT_EQ(WriteBstrToStream(stream, empty), S_OK);
    // Bare counts with no text behind them. After the 100 there are just the 8 bytes of the other
    // two.
    const ULONG damaged[] = {100, 0x100001, 1};
    for (const ULONG size : damaged) EXPECT_EQ(WriteAll(stream, &size, sizeof size), S_OK);
    stream->Seek({0}, STREAM_SEEK_SET, nullptr);

    CComBSTR back;
    EXPECT_EQ(ReadBstrFromStream(stream, &back), S_OK);
    EXPECT_EQ(back, text);
    EXPECT_EQ(ReadBstrFromStream(stream, &back), S_OK);
    // A null text and an empty one stay different on the way through the stream.
    EXPECT_EQ(back.m_str, nullptr);
    EXPECT_EQ(ReadBstrFromStream(stream, &back), S_OK);
    EXPECT_NE(back.m_str, nullptr);
    EXPECT_EQ(back.Length(), 0u);

    // A count beyond the end, one beyond the limit, one that is no text: each leaves the stream in place.
    for (const HRESULT expected : {E_FAIL, E_ACCESSDENIED, E_FAIL}) {
        ULARGE_INTEGER before{}, after{};
        stream->Seek({0}, STREAM_SEEK_CUR, &before);
        EXPECT_EQ(ReadBstrFromStream(stream, &back), expected);
        EXPECT_EQ(back.m_str, nullptr);
        stream->Seek({0}, STREAM_SEEK_CUR, &after);
        EXPECT_EQ(after.QuadPart, before.QuadPart);
        // The failed read has put the position back before the count, so the test steps over its 4
        // bytes to reach the next one.
        stream->Seek({4}, STREAM_SEEK_CUR, nullptr);
    }
}

TEST(StoredObjects, NameTheirClassAndMayBeRefused) {
    CComObject<CShape>* object;
    ASSERT_EQ(CComObject<CShape>::CreateInstance(&object), S_OK);
    // The cast picks one of several IUnknown bases. The query takes the first reference, so stored
    // keeps the object alive.
    const CComQIPtr<IPersistStreamInit> stored(static_cast<IShape*>(object));
    CComPtr<IStream> stream;
    ASSERT_EQ(CreateStreamOnHGlobal(nullptr, TRUE, &stream), S_OK);
    EXPECT_EQ(OleSaveToStream(stored, stream), S_OK);
    // A second entry that consists of a null class identifier without data.
    EXPECT_EQ(WriteClassStm(stream, CLSID_NULL), S_OK);
    stream->Seek({0}, STREAM_SEEK_SET, nullptr);

    CComPtr<IUnknown> loaded;
    const auto load = [&](std::span<const CLSID> allowed) {
        return OleLoadFromStream(stream, IID_IUnknown, reinterpret_cast<void**>(&loaded), allowed);
    };
    // The list of allowed classes is empty, so the stored class is refused.
    EXPECT_EQ(load({}), E_ACCESSDENIED);
    // Steps over the class identifier and the one LONG that Save wrote, to stand before the null
    // class.
    stream->Seek({sizeof(CLSID) + sizeof(LONG)}, STREAM_SEEK_SET, nullptr);
    EXPECT_EQ(load({}), REGDB_E_CLASSNOTREG);
    EXPECT_EQ(load({}), E_FAIL);  // the stream ends here
}

TEST(GuidText, TakesBothForms) {
    const GUID guid = CLSID_Shape;
    EXPECT_EQ(GuidToText(guid), "6A2D0E44-58E1-4B0B-8D6B-7A3E5C9F0B11");
    for (const std::string text :
         {"6A2D0E44-58E1-4B0B-8D6B-7A3E5C9F0B11", "{6a2d0e44-58e1-4b0b-8d6b-7a3e5c9f0b11}"})
        EXPECT_EQ(GuidFromText(text), guid);
    // Empty, a brace that is not closed, a G that is no hex digit, and a 0 in place of the first
    // hyphen.
    for (const std::string text :
         {"", "{6A2D0E44-58E1-4B0B-8D6B-7A3E5C9F0B11", "6A2D0E44-58E1-4B0B-8D6B-7A3E5C9F0B1G",
          "6A2D0E44058E1-4B0B-8D6B-7A3E5C9F0B11"})
        EXPECT_FALSE(GuidFromText(text)) << text;
    UUID one, other;
    EXPECT_EQ(UuidCreate(&one), RPC_S_OK);
    EXPECT_EQ(UuidCreate(&other), RPC_S_OK);
    EXPECT_NE(one, other);
}
