// Requests as documents for the frame's channel, and its answers.

#include <gmock/gmock.h>

#include "toolkit/hart/qoFDT_HartRecords.h"
#include "toolkit/xml/qoFDT_XmlFunctions.h"

namespace {

// Compares request documents with their expected text character by character, and feeds answers as
// parsed XML to the response records to see which they accept. Requests go from a record through
// its export to UTF-8 text, so blanks and line breaks count as well. Answers take the other way:
// Parse wraps a fragment in the common root element, and InitializeResponse turns it into fields
// or an error code.
std::string Text(const CComBSTR& document) {
    return ToUtf8(document.View());
}

// Connect and disconnect requests begin with an XML declaration and their own line breaks;
// exchange and subscribe requests begin with kHead. The two are not interchangeable in an exact
// comparison.
const std::string kConnectionHead =
    "<?xml version=\"1.0\"?>\n<FDT xmlns=\"x-schema:FDTHARTCommunicationSchema.xml\" \n"
    "     xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">\n";
const std::string kHead =
    "<FDT xmlns=\"x-schema:FDTHARTCommunicationSchema.xml\" xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\">\n";

// Content must bring complete elements without the closing root tag, which is added here. ASSERT
// macros need a function returning void, so a parse failure is recorded by EXPECT and the caller
// gets whatever document holds.
CComPtr<IXMLDOMDocument2> Parse(const std::string& content) {
    CComPtr<IXMLDOMDocument2> document;
    EXPECT_TRUE(TryCreateXmlDocument(CComBSTR(kHead + content + "</FDT>"), &document)) << content;
    return document;
}

class HartDocuments : public testing::Test {
protected:
    // The XML documents are COM objects, so COM must be ready before a test parses one. Locals of
    // the test body are released before the fixture's destructor runs CoUninitialize.
    HartDocuments() { CoInitialize(nullptr); }
    ~HartDocuments() override { CoUninitialize(); }
};

}  // namespace

TEST_F(HartDocuments, ConnectRequests) {
    // Without any settings the tag is still written, empty, and the short address as 0. The unset
    // optional attributes leave only their blanks.
    HARTConnectRequestInfo plain;
    EXPECT_EQ(Text(plain.ExportRequestDocument()),
              kConnectionHead +
                  "    <ConnectRequest fdt:tag=\"\"    >\n         \n"
                  "        <ShortAddress shortAddress=\"0\" />\n</ConnectRequest>\n</FDT>");

    HARTConnectRequestInfo full;
    // Holds the characters that XML reserves: the quotes must come out as &quot;, the ampersand as
    // &amp; and the brackets as &lt; and &gt;.
    full.m_bsTag = u"PT \"1\" & <2>";
    full.m_preambleCount = BYTE{5};
    full.m_primaryMaster = true;
    // An optional set to false is written as "0", which differs from an unset one that is left
    // out.
    full.m_longFrameRequired = false;
    full.m_systemTag = CComBSTR(u"A&B");
    // emplace creates the address with zeros, so the four parts not set here appear as "0" beside
    // address3="3".
    full.m_longAddress.emplace().m_byAddress3 = 3;
    full.m_shortAddress = 9;
    const std::string text = Text(full.ExportRequestDocument());
    EXPECT_EQ(
        text,
        kConnectionHead +
            "    <ConnectRequest fdt:tag=\"PT &quot;1&quot; &amp; &lt;2&gt;\" preambleCount=\"5\" "
            "primaryMaster=\"1\" longFrameRequired=\"0\" fdt:systemTag=\"A&amp;B\">\n        "
            "<LongAddress manufacturerId=\"0\" deviceTypeId=\"0\" address1=\"0\" address2=\"0\" "
            "address3=\"3\" />\n        <ShortAddress shortAddress=\"9\" />\n</ConnectRequest>\n</FDT>");

    // On its way as a packed record
    CComVariant packed;
    HARTConnectRequestInfo copy;
    // Comparing the exported text of the copy checks all the fields set above at once: one lost in
    // the packed record would change the document.
    ASSERT_TRUE(full.ToVariant(&packed) && copy.FromVariant(packed));
    EXPECT_EQ(Text(copy.ExportRequestDocument()), text);
}

TEST_F(HartDocuments, OtherRequests) {
    // The quote would end the attribute early if it were not escaped, so each kind of request
    // below is tried with it.
    const CComBSTR reference(u"a\"b");
    EXPECT_EQ(Text(ExportDisconnectRequest(reference)),
              kConnectionHead + "    <DisconnectRequest communicationReference =\"a&quot;b\" />\n</FDT>");

    // Without data the CommunicationData element is left out altogether rather than written with
    // an empty byteArray.
    HARTTransactRequestInfo exchange{.m_commandNumber = 48};
    EXPECT_EQ(Text(exchange.ExportRequestDocument(reference)),
              kHead +
                  "<DataExchangeRequest commandNumber=\"48\" communicationReference=\"a&quot;b\">\n \n"
                  "</DataExchangeRequest>\n</FDT>");
    exchange.m_bsData = u"0A1B";
    EXPECT_EQ(Text(exchange.ExportRequestDocument(reference)),
              kHead +
                  "<DataExchangeRequest commandNumber=\"48\" communicationReference=\"a&quot;b\">\n"
                  "<fdt:CommunicationData byteArray=\"0A1B\" />\n\n</DataExchangeRequest>\n</FDT>");
    // A subscription carries just the reference, with no command number and no data.
    EXPECT_EQ(
        Text(HARTTransactRequestInfo{.m_service = HartService::Subscribe}.ExportRequestDocument(reference)),
        kHead + "<SubscribeRequest communicationReference=\"a&quot;b\" />\n</FDT>");
}

TEST_F(HartDocuments, ConnectAnswersNeedAllTheyMustTell) {
    // The %s is a plain marker that the lambda below replaces with a long address or with nothing.
    const std::string sound =
        "<ConnectResponse fdt:tag=\"T\" preambleCount=\"5\" primaryMaster=\"1\" communicationReference=\"7\">"
        "<ShortAddress shortAddress=\"3\"/>%s</ConnectResponse>";
    const std::string address =
        "<LongAddress manufacturerId=\"38\" deviceTypeId=\"26\" address1=\"1\" address2=\"2\" "
        "address3=\"3\"/>";
    const auto with = [&](const std::string& what) {
        return std::string(sound).replace(sound.find("%s"), 2, what);
    };

    HARTConnectResponseInfo info;
    EXPECT_EQ(info.InitializeResponse(Parse(with(address))), S_OK);
    EXPECT_EQ(info.m_bsCommReference, u"7");
    ASSERT_TRUE(info.m_longAddress);
    EXPECT_EQ(info.m_longAddress->m_byDeviceTypeId, 26);
    // The record is used a second time on purpose: the long address of the first answer must not
    // survive an answer without one.
    EXPECT_EQ(info.InitializeResponse(Parse(with(""))), S_OK);
    EXPECT_FALSE(info.m_longAddress);

    // The long address as a whole may be missing, but once present it must be complete, which is
    // why address2 is in this list.
    for (const char* missing : {"preambleCount=\"5\"", "primaryMaster=\"1\"", "communicationReference=\"7\"",
                                "shortAddress=\"3\"", "address2=\"2\""}) {
        std::string content = with(address);
        content.erase(content.find(missing), std::string_view(missing).size());
        // A fresh record each time, so no value from an earlier answer can fill the gap.
        EXPECT_TRUE(FAILED(HARTConnectResponseInfo().InitializeResponse(Parse(content)))) << missing;
    }
}

TEST_F(HartDocuments, ExchangeAnswers) {
    // Ends inside the quotes of the reference, so each case adds its value: "7" is accepted and an
    // empty one fails.
    const std::string start = "<DataExchangeResponse commandNumber=\"1\" communicationReference=\"";
    const struct {
        std::string content;
        // A response value of 300 does not fit into a byte and gives an overflow, and an unknown
        // element is an invalid argument. A communication error is S_OK here, because the document
        // was read properly; what it means is decided later.
        HRESULT result;
    } cases[] = {
        {start + "7\"><Status deviceStatus=\"4\"/></DataExchangeResponse>", S_OK},
        {start + "\"><Status deviceStatus=\"4\"/></DataExchangeResponse>", E_FAIL},
        {start + "7\"/>", E_FAIL},
        {start + "7\"><Status deviceStatus=\"4\"><CommandResponse "
                 "value=\"300\"/></Status></DataExchangeResponse>",
         DISP_E_OVERFLOW},
        {"<Other/>", E_INVALIDARG},
        {"<fdt:CommunicationError communicationError=\"busy\" tag=\"\"/>", S_OK},
    };
    for (const auto& [content, result] : cases)
        EXPECT_EQ(HARTTransactResponseInfo().InitializeResponse(Parse(content)), result) << content;
}
