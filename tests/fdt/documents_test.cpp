// The documents that frame and DTM exchange, one of each kind in the folder "documents", against the schemas
// that a frame ships.

#include <set>

#include "tests/fdt/schemas.h"
#include "tests/platform/xml_fixture.h"

namespace fs = std::filesystem;

namespace {

// Each test gets a fresh FdtSchemas, because the framework builds the fixture anew for every test.
// That is why one test may clear its schemas without any effect on the others.
class FdtDocuments : public XmlTest {
protected:
    static std::vector<fs::path> Files(const fs::path& folder) {
        std::vector<fs::path> files;
        for (const auto& entry : fs::directory_iterator(folder)) files.push_back(entry.path());
        return files;
    }

    // Binary mode hands the bytes on as they are stored, so what is checked is the file itself,
    // without any conversion of its line ends.
    static std::string Read(const fs::path& file) {
        std::ifstream stream(file, std::ios::binary);
        return {std::istreambuf_iterator<char>(stream), {}};
    }

    FdtSchemas m_schemas;
};

}  // namespace

TEST_F(FdtDocuments, AreValid) {
    const auto files = Files(DOCUMENTS);
    // An empty folder would let the loop below pass without checking anything.
    ASSERT_FALSE(files.empty());
    for (const fs::path& file : files) EXPECT_EQ(m_schemas.Check(Read(file)), "") << file;
}

TEST_F(FdtDocuments, AreRefusedWhenBroken) {
    // Each row makes one change to a document that is valid otherwise, so a refusal can only come
    // from that change. The address row, for instance, goes from 255 to 256, one step past what a
    // byte holds.
    const struct {
        const char* file;
        std::string_view part, replacement;
    } cases[] = {
        {"state", "goingOnline", "asleep"},
        {"state", "<CurrentState", "<CurrentState x=\"1\""},
        {"state", "<CurrentState fdt:dtmStateMachine=\"goingOnline\" />", ""},
        {"state", "<PreviousState", "<CurrentState fdt:dtmStateMachine=\"online\"/><PreviousState"},
        {"user_information", "planningEngineer", "PlanningEngineer"},
        {"operation_phase", "operationPhase", "phase"},
        {"device_type", "busCategory=\"036D1498", "busCategory=\"{036D1498"},
        {"device_type", "<fdt:DeviceIcon", "<DeviceIcon path=\"\"/><fdt:DeviceIcon"},
        {"parameters_without_content", "<DtmDevice fdt:tag=\" \">   </DtmDevice>", ""},
        {"parameters", "number=\"1.5\"", "number=\"1,5\""},
        {"items", "</fdt:Variant>", "</fdt:Variant><ItemError/>"},
        {"functions", "functionId =\"7\"", ""},
        {"user_message", "buttonsYesNo", "buttonsMaybe"},
        {"connect_request", "address2=\"255\"", "address2=\"256\""},
        {"exchange_request", "commandNumber=\"48\"", ""},
    };
    for (const auto& [file, part, replacement] : cases) {
        std::string text = Read(fs::path(DOCUMENTS) / (std::string(file) + ".xml"));
        const std::size_t at = text.find(part);
        // A part that no longer stands in its document has to end the test here: `replace` would
        // throw at npos, without telling which row is out of date.
        ASSERT_NE(at, std::string::npos) << file << " " << part;
        // Only the first occurrence is replaced, so a part must be long enough to meet the
        // intended place first.
        text.replace(at, part.size(), replacement);
        EXPECT_NE(m_schemas.Check(text), "") << file << " " << replacement;
        Load(text);  // well formed all the same
    }
}

TEST_F(FdtDocuments, LoadOnceTheirMissingSchemaIsThere) {
    const std::string text = Read(fs::path(DOCUMENTS) / "state.xml");
    m_schemas.Clear();
    for (const char* name : {"DTMStateSchema.xml", "FDTDataTypesSchema.xml"}) {
        // The reason names the schema that is missed next. With none loaded that is the state
        // schema; once this is added, its own reference to the data types is the one left open.
        // The order of the two names therefore matters.
        EXPECT_NE(m_schemas.Check(text).find(std::string("x-schema:") + name), std::string::npos) << name;
        EXPECT_TRUE(m_schemas.Add(name));
    }
    EXPECT_EQ(m_schemas.Check(text), "");
}

TEST_F(FdtDocuments, SchemasReferOnlyToWhatIsDeclared) {
    // Both sets are filled from all files before they are compared, since a schema may refer to
    // one that the folder lists later.
    std::set<std::string> declared, used;
    for (const fs::path& file : Files(FdtSchemas::Folder())) {
        const auto schema = Load(Read(file));
        CComPtr<IXMLDOMElement> root;
        ASSERT_EQ(schema->get_documentElement(&root), S_OK);
        // Builds keys of kind, namespace and name, such as "element x-schema:DTMStateSchema.xml
        // CurrentState". The kind keeps an element and an attribute of the same name apart.
        const auto collect = [&](const char* query, const char* kind, std::set<std::string>& into) {
            for (const std::string& type : Texts(schema, query)) {
                const std::size_t colon = type.find(':');
                // A name without a prefix belongs to the schema it stands in, so the file's own
                // namespace is the default. A prefix replaces it by what the root element declares
                // for that prefix.
                CComVariant uri(std::string_view("x-schema:" + file.filename().string()));
                if (colon != std::string::npos) {
                    root->getAttribute(CComBSTR("xmlns:" + type.substr(0, colon)), uri.Out());
                }
                // Without a colon, npos + 1 wraps around to 0 and the whole name is taken;
                // "fdt:tag" gives "tag".
                into.insert(kind + ToUtf8(ViewOf(uri.bstrVal)) + " " + type.substr(colon + 1));
            }
        };
        collect("//ElementType/@name", "element ", declared);
        collect("//AttributeType/@name", "attribute ", declared);
        collect("//element/@type", "element ", used);
        collect("//attribute/@type", "attribute ", used);
    }
    for (const std::string& name : used) EXPECT_TRUE(declared.contains(name)) << name;
}
