// Parameters of the device as process channels of the frame.

#include <gmock/gmock.h>

#include "tests/toolkit/fixtures/HartDtm.h"
#include "tests/toolkit/fixtures/SmallDevice.h"
#include "toolkit/include/qoFDT_HartProtocolImpl.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

using testing::HasSubstr;

namespace {

// Drives the protocol the way a frame does: the object itself is asked with a record that the
// caller keeps, and each successful call hands back a new record for the next one. OfferAs decides
// how a parameter presents itself, and Get fetches its channel document under a key.
class HartChannelDocuments : public testing::Test {
protected:
    HartChannelDocuments() { CoInitialize(nullptr); }
    ~HartChannelDocuments() override { CoUninitialize(); }

    // Sets the varType in the private properties of the parameter. Without one, the parameter is
    // not accepted as a process value.
    void OfferAs(DWORD id, const char* kind) {
        ParInfo info;
        info.m_vPrivateProperties =
            CComVariant(std::string("<PrivateProperties><Property name=\"PrivateProperties\"><Property "
                                    "name=\"varType\" value=\"") +
                        kind + "\"/></Property></PrivateProperties>");
        dtm->SetParamAttributes(id, PA_PRIVATE_PROPERTIES, info);
    }
    // Empties the text first, so that a failed call cannot pass off the last document as its own.
    // The new record goes to a separate variant, because the old one is input to the same call,
    // and it replaces the old one only on success.
    HRESULT Get(DWORD id, const char16_t* key, const char16_t* channel = u"C1") {
        document.Empty();
        CComVariant fresh;
        const HRESULT result =
            protocol.GetChannelParameters(dtm->GetControllingUnknown(), CComVariant(id), CComBSTR(channel),
                                          CComBSTR(key), &document, record, fresh.Out());
        if (SUCCEEDED(result)) record = fresh;
        return result;
    }

    const CComPtr<HartDtm> dtm = HartDtm::Create(small_device::Profile());
    CqoFDT_HartProtocolImpl protocol{small_device::Profile()};
    CComBSTR document;
    CComVariant record;
};

}  // namespace

TEST_F(HartChannelDocuments, DescribeTheParameter) {
    EXPECT_TRUE(FAILED(Get(kFirstValue, u"key")));  // is no process value
    OfferAs(kFirstValue, "outputVar");
    // The ampersand in the channel name shows that ids are escaped: it has to come out as C&amp;1.
    // What is an output of the device is an input for the frame, so outputVar gives the signal
    // type input.
    ASSERT_EQ(Get(kFirstValue, u"key", u"C&1"), S_OK);
    EXPECT_EQ(ToUtf8(document.View()),
              "<?xml version=\"1.0\"?><FDT xmlns=\"x-schema:FDTHARTChannelParameterSchema.xml\" "
              "xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">  <FDTChannelType>    <fdt:VersionInformation\n"
              "      name=\"HART Process Channel\"\n      vendor=\"Tesmo system\"\n      version=\"1.0\"\n"
              "      date=\"2009-07-27\"/>\n  </FDTChannelType>\n  <FDTChannel fdt:tag=\"first\" "
              "fdt:id=\"C&amp;1\"\n"
              "        protectedByChannelAssignment=\"0\"\n        fdt:dataType=\"byte\"\n"
              "        byteLength=\"1\"\n        fdt:signalType=\"input\">\n"
              "    <ReadCommand commandNumber=\"1\" />   </FDTChannel></FDT>");

    // Without this the document kept under "key" would be returned again in place of one for the
    // other parameter.
    record.Clear();
    OfferAs(kSetting, "inputVar");
    ASSERT_EQ(Get(kSetting, u"key"), S_OK);
    EXPECT_THAT(ToUtf8(document.View()),
                HasSubstr("signalType=\"output\">\n    <ReadCommand commandNumber=\"4\" /><WriteCommand "
                          "commandNumber=\"5\" />  </FDTChannel>"));
}

TEST_F(HartChannelDocuments, AreKeptUnderTheirKey) {
    OfferAs(kFirstValue, "outputVar");
    ASSERT_EQ(Get(kFirstValue, u"key"), S_OK);
    OfferAs(kFirstValue, "inputVar");
    // The kind has changed since the first call, yet the same key still gives the old document
    // with input. Only the new key below leads to a document with the present kind.
    Get(kFirstValue, u"key");
    EXPECT_THAT(ToUtf8(document.View()), HasSubstr("signalType=\"input\""));
    Get(kFirstValue, u"other");
    EXPECT_THAT(ToUtf8(document.View()), HasSubstr("signalType=\"output\""));

    // What is kept serves a parameter that has gone, too.
    EXPECT_EQ(Get(5000, u"third"), S_OK);
    record.Clear();
    // With an empty record there is nothing to fall back on, so the unknown parameter fails.
    EXPECT_EQ(Get(5000, u"third"), E_FAIL);
    // A value that is no record is refused and not taken for an empty one, even though the
    // parameter and key are good.
    record = CComVariant(5);
    EXPECT_EQ(Get(kFirstValue, u"key"), E_INVALIDARG);
}

TEST_F(HartChannelDocuments, AreTakenFromTheFrame) {
    OfferAs(kFirstValue, "outputVar");
    // Hands over a document as the frame would, as text and in parsed form. The protection flag is
    // set in the document, but is to be reported only when the document is accepted.
    const auto take = [&](const char* id) {
        const CComBSTR text(std::string("<FDT xmlns:fdt=\"f\"><FDTChannel fdt:id=\"") + id +
                            "\" protectedByChannelAssignment=\"1\"/></FDT>");
        CComPtr<IXMLDOMDocument2> parsed;
        EXPECT_TRUE(TryCreateXmlDocument(text, &parsed));
        VARIANT_BOOL isProtected = VARIANT_FALSE;
        CComVariant fresh;
        const HRESULT result =
            protocol.SetChannelParameters(dtm->GetControllingUnknown(), CComBSTR(u"C1"), CComBSTR(u"key"),
                                          text, parsed, record, fresh.Out(), &isProtected);
        if (SUCCEEDED(result)) record = fresh;
        EXPECT_EQ(isProtected != VARIANT_FALSE, SUCCEEDED(result));
        return result;
    };
    // The id in the document must be that of the channel, C1. After the refusal the record is
    // still empty.
    EXPECT_EQ(take("C2"), E_INVALIDARG);
    EXPECT_EQ(record.vt, VT_EMPTY);
    EXPECT_EQ(take("C1"), S_OK);
    EXPECT_EQ(Get(kFirstValue, u"key"), S_OK);
    // Under the same key the frame's own text comes back unchanged, without the XML declaration
    // that a generated document starts with.
    EXPECT_THAT(ToUtf8(document.View()), testing::StartsWith("<FDT xmlns:fdt=\"f\">"));
    EXPECT_EQ(Get(kFirstValue, u"next"), S_OK);
    // Under a new key the document is generated again, but the protection given by the frame is
    // carried over into it.
    EXPECT_THAT(ToUtf8(document.View()), HasSubstr("protectedByChannelAssignment=\"1\""));
}
