#include "toolkit/xml/qoFDT_XMLHandlerImpl.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class Handler : public CqoFDTXMLHandlerImpl {
public:
    std::vector<std::string> reports;

protected:
    void ReportXmlProblem(const std::string& text) override { reports.push_back(text); }
    std::span<const char16_t* const> SchemaFiles() const override {
        static constexpr const char16_t* kFiles[] = {u"First.xml"};
        return kFiles;
    }
};

// A folder with schemas, of which the handler loads only the first by itself.
class XmlHandler : public testing::Test {
protected:
    XmlHandler() {
        CoInitialize(nullptr);
        for (const char* name : {"First.xml", "below/Second.xml"}) {
            fs::create_directories((m_folder / name).parent_path());
            std::ofstream(m_folder / name)
                << "<Schema xmlns=\"urn:schemas-microsoft-com:xml-data\"><AttributeType name=\"size\"/>"
                   "<ElementType name=\"Box\" content=\"empty\" model=\"closed\"><attribute type=\"size\""
                   " required=\"yes\"/></ElementType></Schema>";
        }
    }
    ~XmlHandler() override {
        fs::remove_all(m_folder);
        CoUninitialize();
    }
    HRESULT Load(Handler& handler, const std::string& text, CComPtr<IXMLDOMDocument2>& document) {
        VARIANT_BOOL loaded = VARIANT_FALSE;
        const HRESULT result = handler.LoadXMLDocument(CComBSTR(text), document, &loaded);
        EXPECT_EQ(loaded != VARIANT_FALSE, result == S_OK);
        return result;
    }

    const fs::path m_folder = fs::temp_directory_path() / ("handler_test_" + std::to_string(getpid()));
};

TEST_F(XmlHandler, AddsSchemasThatADocumentNeeds) {
    Handler handler;
    ASSERT_EQ(handler.InitializeSchemaCache(CComBSTR(m_folder.string())), S_OK);
    EXPECT_THAT(handler.reports, IsEmpty());
    CComPtr<IXMLDOMDocument2> document;
    EXPECT_EQ(Load(handler, "<Box xmlns=\"x-schema:First.xml\" size=\"1\"/>", document), S_OK);
    EXPECT_EQ(Load(handler, "<Box xmlns=\"x-schema:Second.xml\" size=\"1\"/>", document), S_OK);
    EXPECT_THAT(handler.reports, IsEmpty());

    const CComPtr<IXMLDOMDocument2> before = document;
    EXPECT_EQ(Load(handler, "<Box xmlns=\"x-schema:Second.xml\"/>", document), S_FALSE) << "not valid";
    EXPECT_EQ(Load(handler, "<Box", document), S_FALSE);
    EXPECT_EQ(document, before);
    EXPECT_EQ(handler.reports.size(), 2u);
    EXPECT_THAT(handler.reports,
                testing::Each(testing::StartsWith("A document cannot be read: line 1, column")));
}

// The file that the message names is there, but it is not the schema that is missing.
TEST_F(XmlHandler, GivesUpWhenASchemaDoesNotHelp) {
    Handler handler;
    ASSERT_EQ(handler.InitializeSchemaCache(CComBSTR(m_folder.string())), S_OK);
    CComPtr<IXMLDOMDocument2> document;
    EXPECT_EQ(Load(handler, "<Box xmlns=\"x-schema:my-Second.xml\" size=\"1\"/>", document), S_FALSE);
    EXPECT_THAT(handler.reports, ElementsAre(HasSubstr("my-Second.xml")));
}

TEST_F(XmlHandler, OpensNoFilesForADocument) {
    Handler handler;
    ASSERT_EQ(handler.InitializeSchemaCache(CComBSTR(m_folder.string())), S_OK);
    const std::string secret = (m_folder / "secret").string();
    std::ofstream(secret) << "secret";
    CComPtr<IXMLDOMDocument2> document;
    CComBSTR text;
    Load(handler, "<!DOCTYPE a [<!ENTITY b SYSTEM \"" + secret + "\">]><a>&b;</a>", document);
    if (document) document->get_text(&text);
    EXPECT_EQ(ToUtf8(text.View()).find("secret"), std::string::npos);
}

TEST_F(XmlHandler, WorksWithoutItsSchemas) {
    Handler handler;
    ASSERT_EQ(handler.InitializeSchemaCache(CComBSTR((m_folder / "none").string())), S_OK);
    EXPECT_THAT(handler.reports, ElementsAre(HasSubstr("lacks schemas, without which no document can be read: First.xml")));
    CComPtr<IXMLDOMDocument2> document;
    EXPECT_EQ(Load(handler, "<a/>", document), S_OK);
}

}  // namespace
