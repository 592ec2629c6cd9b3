// What belongs to a device type, and what the user did: documents that only some devices have.

#include "tests/dtm/dtm_fixture.h"
#include "tests/fdt/schemas.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Device types
constexpr char kOne[] = "2CCA88BF-9E9D-45CB-AD49-51F544744F91";
constexpr char kTwo[] = "EF911146-9D40-4CE9-AF87-A6926EEDBBED";

// Seven entries that differ in kind, device type and classification, set in the constructor so
// that they exist before GetDeviceTypes is called. Label and help hold markup characters, which
// must come out of the completed document unchanged.
class DocumentedDtm : public TestDtm {
public:
    DocumentedDtm() {
        using Entry = SExtDocumentEntry;
        // The returned reference lets a caller adjust one field at once, before the next add can
        // move the entries.
        const auto add = [&](Entry::Kind kind, const char16_t* path, const char* deviceType) -> Entry& {
            return m_externalDocuments.emplace_back(Entry{.label = u"A & B",
                                                          .help = u"<\">",
                                                          .classification = Entry::Help,
                                                          .languageId = 1033,
                                                          .kind = kind,
                                                          .path = path,
                                                          .deviceType = CComBSTR(deviceType)});
        };
        add(Entry::Url, u"https://example.com/a/b?c=1&d=2", "");
        add(Entry::File, u"C:\\nowhere\\R&D.pdf", kOne);
        // For the same type as the entry above but with classification 5, and expected nowhere:
        // kOne shows two documents, the link and R&D.pdf.
        add(Entry::File, u"C:\\nowhere\\no.pdf", kOne).classification = 5;
        add(Entry::Program, u"C:\\nowhere\\tool.exe", kTwo).parameters = u"-x \"y\"";
        add(Entry::Bitmap, u"C:\\nowhere\\all.bmp", "").graphicState = Entry::Diagnosis;
        // Expected under neither device type, unlike the bitmap above, which turns up under kOne.
        add(Entry::Icon, u"C:\\nowhere\\none.ico", "");
        add(Entry::Icon, u"C:\\nowhere\\two.ico", kTwo);
    }
};

// The attributes that the query finds, with the last part of paths to files.
std::vector<std::string> Texts(IXMLDOMNode* document, const std::string& query) {
    CComPtr<IXMLDOMNodeList> nodes;
    CComPtr<IXMLDOMNode> node;
    std::vector<std::string> texts;
    // A failed query gives the same empty list as one without a match.
    if (FAILED(document->selectNodes(CComBSTR(query), &nodes))) return texts;
    while (nodes->nextNode(&node) == S_OK) {
        CComBSTR text;
        node->get_text(&text);
        const std::string whole = ToUtf8(text.View());
        // Links keep their whole text, because npos + 1 wraps to 0; so does a text without a
        // separator. In C:\nowhere\R&D.pdf the last separator is at 10, and the text from 11 on,
        // R&D.pdf, is left.
        const size_t folder = whole.find("://") == whole.npos ? whole.find_last_of("\\/") : whole.npos;
        texts.push_back(whole.substr(folder + 1));
    }
    return texts;
}

}  // namespace

class Documents : public DtmTest {
protected:
    // Parses and checks in one step. A violation is recorded as a failure, but the document is
    // still returned, so the queries after it run as well.
    CComPtr<IXMLDOMDocument2> Valid(std::string_view text) {
        CComPtr<IXMLDOMDocument2> document;
        EXPECT_EQ(m_schemas.Check(text, &document), "") << text;
        return document;
    }
    FdtSchemas m_schemas;
};

TEST_F(Documents, BelongToDeviceTypes) {
    CComObject<DocumentedDtm>* created = nullptr;
    ASSERT_EQ(CComObject<DocumentedDtm>::CreateInstance(&created), S_OK);
    // A new CComObject has no reference yet; this pointer takes the first one, and its release
    // deletes the object.
    const CComPtr<CComObject<DocumentedDtm>> object(created);
    // Leaves DtmDocuments empty for GetDeviceTypes to fill; the id serves as the name too.
    const auto type = [](const std::string& id) {
        return "<fdt:DtmDeviceType dtmDevTypeID=\"" + id + "\"><fdt:VersionInformation name=\"" + id +
               "\"/><fdt:DtmDocuments/></fdt:DtmDeviceType>";
    };
    CComBSTR completed;
    ASSERT_EQ(object->GetDeviceTypes(
                  CComBSTR("<FDT xmlns=\"x-schema:DTMInformationSchema.xml\" "
                           "xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\"><DtmInfo><FDTVersion major=\"1\" "
                           "minor=\"2\"/><fdt:VersionInformation name=\"T\"/><DtmDeviceTypes>" +
                           type(kOne) + type(kTwo) + "</DtmDeviceTypes></DtmInfo></FDT>"),
                  &completed),
              S_OK);
    const auto document = Valid(ToUtf8(completed.View()));
    const auto of = [&](const char* id, const char* query) {
        return Texts(document, "//fdt:DtmDeviceType[@dtmDevTypeID='" + std::string(id) +
                                   "']/fdt:DtmDocuments/" + query);
    };
    EXPECT_THAT(of(kOne, "fdt:DtmDocument/@label"), ElementsAre("A & B", "A & B"));
    EXPECT_THAT(of(kOne, "fdt:DtmDocument/@help"), ElementsAre("<\">", "<\">"));
    EXPECT_THAT(of(kOne, "fdt:DtmDocument/*/@*"), ElementsAre("https://example.com/a/b?c=1&d=2", "R&D.pdf"));
    EXPECT_THAT(of(kTwo, "fdt:DtmDocument/*/@*"),
                ElementsAre("https://example.com/a/b?c=1&d=2", "tool.exe", "-x \"y\""));
    // XML gives attributes no order, so the comparison asks for none.
    EXPECT_THAT(of(kOne, "fdt:DeviceBitmap/@*"), testing::UnorderedElementsAre("diagnosis", "all.bmp"));
    EXPECT_THAT(of(kOne, "fdt:DeviceIcon/@path"), IsEmpty());
    EXPECT_THAT(of(kTwo, "fdt:DeviceIcon/@path"), ElementsAre("two.ico"));
}

TEST_F(Documents, TellTheAuditTrailWhatHappened) {
    ASSERT_TRUE(dtm.CreateConfigured() && frame->WaitFor("OnFunctionChanged"));
    const auto audit = dtm.As<IqoFdtAuditTrail>();
    const CComBSTR text(u"<R&D \"1\">"), none;
    const CComVariant warning(DWORD{1}), unknown(DWORD{4}), index(DWORD{7});
    // The texts in the event's document; it must be valid.
    const auto sent = [&](HRESULT result) {
        EXPECT_EQ(result, S_OK);
        const std::string start = "OnAuditTrailEvent(P1, ";
        // Cuts off the notice's name and its closing bracket, which leaves the bare XML. The first
        // match decides; further notices are dropped.
        for (const std::string& line : frame->Take())
            if (line.starts_with(start))
                return Texts(Valid(line.substr(start.size(), line.size() - start.size() - 1)),
                             "/FDT/AuditTrailEvent//@*");
        // A word of its own, so that no event can be told from an event without attributes.
        return std::vector<std::string>{"nothing"};
    };
    EXPECT_THAT(sent(audit->AddFunctionEvent(text, text)), ElementsAre("nothing")) << "not open";
    // The arguments are checked before the transaction: the call fails although nothing is open
    // yet.
    EXPECT_EQ(audit->AddVariableEvent(none, nullptr, none, none), E_INVALIDARG);

    VARIANT_BOOL done = VARIANT_FALSE;
    ASSERT_EQ(audit->EnableTransaction(VARIANT_TRUE, &done), S_OK);
    ASSERT_EQ(done, VARIANT_TRUE);
    const std::string same = "<R&D \"1\">";
    // An omitted first text leaves out its attribute, so one text comes back instead of two.
    EXPECT_THAT(sent(audit->AddFunctionEvent(none, text)), ElementsAre(same));
    EXPECT_THAT(sent(audit->AddFunctionEvent(text, text)), ElementsAre(same, same));
    // Here the omitted third argument still gives an attribute, so four arguments make four texts.
    EXPECT_THAT(sent(audit->AddVariableEvent(text, text, none, text)), ElementsAre(same, same, "", same));
    EXPECT_THAT(sent(audit->AddDeviceStatusEvent(none, warning, index, none, none)), ElementsAre("warning"));
    EXPECT_THAT(sent(audit->AddDeviceStatusEvent(text, warning, index, text, text)),
                ElementsAre(same, "warning", "1", "0", "7", same, same));
    // A status that the DTM does not know must fail and send nothing at all.
    EXPECT_EQ(audit->AddDeviceStatusEvent(none, unknown, index, none, none), E_FAIL);
    EXPECT_THAT(frame->Take(), IsEmpty());
}
