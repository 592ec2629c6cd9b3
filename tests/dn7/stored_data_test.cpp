// What the frame's user has entered, through import, storage and the next start.

#include "tests/dn7/device_fixture.h"
#include "toolkit/include/interfaces/Channels.h"

namespace {

using testing::Contains;
using testing::HasSubstr;

// The streams take the place of the frame's storage, and ChannelText fetches the channel anew on
// each call, so it can be used on both sides of a restart.
class StoredData : public Dn7Test {
protected:
    static constexpr DWORD kDescriptor = 829;

    // Without a document the stream stays empty, ready for an export. TRUE ties its memory to the
    // stream, so nobody has to free it.
    static CComPtr<IStream> StreamOf(const char16_t* document) {
        CComPtr<IStream> stream;
        CreateStreamOnHGlobal(nullptr, TRUE, &stream);
        if (document) WriteBstrToStream(stream, CComBSTR(document));
        return Rewound(stream);
    }
    // Writing leaves the position at the end, where a reader would find nothing.
    static CComPtr<IStream> Rewound(const CComPtr<IStream>& stream) {
        stream->Seek({0}, STREAM_SEEK_SET, nullptr);
        return stream;
    }
    bool Import(IStream* stream) {
        VARIANT_BOOL done = VARIANT_FALSE;
        dtm.As<IDtmImportExport>()->Import(stream, &done);
        return done != VARIANT_FALSE;
    }
    std::string ChannelText() {
        CComPtr<IUnknown> object;
        CComBSTR document;
        dtm.As<IqoFdtChannelContainer4>()->GetChannel(CComBSTR(u"ChannelId_PV"), &object);
        const CComQIPtr<IFdtChannel> channel(object);
        EXPECT_EQ(channel->GetChannelParameters(nullptr, nullptr, &document), S_OK);
        return ToUtf8(document.View());
    }
};

}  // namespace

TEST_F(StoredData, ImportedValuesAreSavedWithOneRequest) {
    Configure();
    SetParamValueString(parameters, u"before", kDescriptor);
    SetParamValueFloat(parameters, 2.5f, 298);
    const CComPtr<IStream> exported = StreamOf(nullptr);
    VARIANT_BOOL done = VARIANT_FALSE;
    ASSERT_EQ(dtm.As<IDtmImportExport>()->Export(exported, &done), S_OK);
    SetParamValueString(parameters, u"after", kDescriptor);
    SetParamValueFloat(parameters, 1, 298);
    // The save and the Take belong together: they settle and drop what the edits above have
    // caused, so the single SaveRequest below comes from the import, although that changes two
    // values.
    ASSERT_FALSE(dtm.Save().empty());
    frame->Take();

    EXPECT_TRUE(Import(Rewound(exported)));
    EXPECT_EQ(GetParamValueString(parameters, kDescriptor), u"before");
    EXPECT_THAT(frame->Take(), Contains("SaveRequest(P1)").Times(1));
    // Well-formed XML with a foreign root is refused through the flag.
    EXPECT_FALSE(Import(StreamOf(u"<?xml version=\"1.0\"?><OTHER/>")));
}

TEST_F(StoredData, ChannelsComeBackAsTheFrameLeftThem) {
    Configure();
    CComPtr<IUnknown> object;
    ASSERT_EQ(dtm.As<IqoFdtChannelContainer4>()->GetChannel(CComBSTR(u"ChannelId_PV"), &object), S_OK);
    std::string document = ChannelText();
    for (const auto& [attribute, value] :
         {std::pair("fdt:tag=\"", "PT 4"), {"protectedByChannelAssignment=\"", "1"}}) {
        // The value runs from behind the opening quote to the next quote. Both attributes have to
        // be in the document already, as this replaces values and adds none.
        const size_t start = document.find(attribute) + std::string_view(attribute).size();
        document.replace(start, document.find('"', start) - start, value);
    }
    VARIANT_BOOL done = VARIANT_FALSE;
    ASSERT_EQ(
        CComQIPtr<IFdtChannel>(object)->SetChannelParameters(nullptr, nullptr, CComBSTR(document), &done),
        S_OK);
    ASSERT_TRUE(done);
    // Our reference has to go before the DTM is released and loaded again below.
    object.Release();
    const std::string left = ChannelText();
    EXPECT_THAT(left, HasSubstr("fdt:tag=\"PT 4\""));

    const Bytes stored = dtm.Save();
    ASSERT_TRUE(dtm.PrepareToRelease());
    // The restart needs this order, and && stops it at the first step that fails.
    ASSERT_TRUE(dtm.Load(stored) && dtm.Environment() && dtm.Config());
    EXPECT_EQ(ChannelText(), left);
}

// They would reach the device with question marks.
TEST_F(StoredData, DoNotTakeTextsThatTheDeviceCannotHold) {
    constexpr DWORD kDtmTag = 1, kTag = 826, kLongTag = 829;
    Configure();
    // The same € is refused in 826 and accepted in 829, so the character set belongs to the
    // parameter. It is in Windows-1252 but not in Latin-1, and 水 is in neither. Parameter 1
    // accepts even that.
    const struct {
        DWORD id;
        const char16_t* text;
        bool isValid;
    } cases[] = {{kTag, u"ab-7_x", true},
                 {kTag, u"ab€x", false},
                 {kLongTag, u"Behälter 7 €", true},
                 {kLongTag, u"水 7", false},
                 {kDtmTag, u"水 7", true}};
    for (const auto& [id, text, isValid] : cases) {
        DWORD status = 0;
        dtm.As<IqoFdtParameterValidation>()->ValidateParameter(CComVariant(id), CComVariant(text), &status);
        EXPECT_EQ(!(status & PS_INVALID), isValid) << id << ' ' << ToUtf8(text);
    }
}
