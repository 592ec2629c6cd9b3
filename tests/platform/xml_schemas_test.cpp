/*
 * Checks how documents are validated against the schemas of a collection. Add writes a schema file
 * into the scratch root and registers it under its x-schema namespace; Check then loads a text
 * into a new document bound to that collection and returns the parse error code. The collection
 * lasts for the whole test, so schemas added earlier stay in force and the order of Add and Check
 * matters. The last document is kept in a member, so that a test can ask for its reason, position
 * or nodes afterwards.
 */
#include "tests/platform/xml_fixture.h"

class XmlSchemas : public XmlTest {
protected:
    XmlSchemas() { m_collection.CoCreateInstance(CLSID_XMLSchemaCache); }

    // Wraps the given declarations in a Schema element and registers the file as "x-schema:" plus
    // its name. The prefix o is bound to Other.xml in each schema, so declarations can refer to
    // o:id or o:b whether or not that schema has been added. The result is returned unchecked,
    // because some tests expect a refusal.
    HRESULT Add(const std::string& name, std::string_view types) {
        m_root.Write(name,
                     "<Schema name='s' xmlns='urn:schemas-microsoft-com:xml-data' "
                     "xmlns:dt='urn:schemas-microsoft-com:datatypes' xmlns:o='x-schema:Other.xml'>" +
                         std::string(types) + "</Schema>");
        const std::string path = (m_root.path / name).string();
        return m_collection->add(CComBSTR("x-schema:" + name), CComVariant(std::string_view(path)));
    }

    // The error code, 0 when the document is valid.
    HRESULT Check(std::string_view text) {
        // A new document for each check, so no error or content of the last text remains and the
        // collection is applied as it stands now.
        m_document = NewDocument();
        EXPECT_EQ(m_document->putref_schemas(CComVariant(static_cast<IUnknown*>(m_collection))), S_OK);
        VARIANT_BOOL loaded;
        const HRESULT result = m_document->loadXML(CComBSTR(text), &loaded);
        // A text that breaks its schema is not a failed call: loadXML gives S_FALSE and the
        // details are in the parse error. The error code and the loaded flag must tell the same
        // story.
        EXPECT_EQ(result, loaded ? S_OK : S_FALSE);
        CComPtr<IXMLDOMParseError> error;
        LONG code = 0;
        m_document->get_parseError(&error);
        error->get_errorCode(&code);
        EXPECT_EQ(code == 0, loaded == VARIANT_TRUE);
        return code;
    }

    // Declared before the COM members, so it is destroyed after them and the folder outlives the
    // collection and the document.
    ScratchRoot m_root;
    CComPtr<IXMLDOMSchemaCollection> m_collection;
    CComPtr<IXMLDOMDocument2> m_document;
};

TEST_F(XmlSchemas, AMissingSchemaIsNamedAndCanBeAdded) {
    // Adding Main.xml succeeds although it refers to Other.xml, which is not in the collection
    // yet. The gap comes to light only when a document is checked.
    ASSERT_EQ(Add("Main.xml", R"(<ElementType name="a" content="eltOnly" model="closed">
        <attribute type="o:id" required="yes"/><element type="o:b"/></ElementType>)"),
              S_OK);
    constexpr std::string_view document =
        R"(<a xmlns="x-schema:Main.xml" xmlns:p="x-schema:Other.xml" p:id="1"><p:b/></a>)";
    EXPECT_EQ(Check(document), XML_E_RESOURCE_NOT_FOUND);
    EXPECT_NE(ReasonOf(m_document).find("x-schema:Other.xml"), std::string::npos);

    ASSERT_EQ(
        Add("Other.xml",
            R"(<AttributeType name="id" dt:type="ui1"/><ElementType name="b" content="empty" model="closed"/>)"),
        S_OK);
    EXPECT_EQ(Check(document), 0) << ReasonOf(m_document);
    // ui1 ends at 255, so 256 is one too many.
    EXPECT_EQ(Check(R"(<a xmlns="x-schema:Main.xml" xmlns:p="x-schema:Other.xml" p:id="256"><p:b/></a>)"),
              XML_E_INVALID);
    // Without its prefix, id is not the required o:id of the other namespace, so the right value
    // does not help.
    EXPECT_EQ(Check(R"(<a xmlns="x-schema:Main.xml" xmlns:p="x-schema:Other.xml" id="1"><p:b/></a>)"),
              XML_E_INVALID);

    // An equal namespace is replaced.
    ASSERT_EQ(Add("Other.xml", R"(<AttributeType name="id"/><ElementType name="c"/>)"), S_OK);
    // The new Other.xml declares c but no longer b, so the document that was valid before now
    // fails at p:b, with Main.xml unchanged.
    EXPECT_EQ(Check(document), XML_E_INVALID);
}

TEST_F(XmlSchemas, ContentFollowsItsModel) {
    // The model of seq reads: one x, then any number of y, then optionally either one z or a pair
    // of x. The type "open" names no model and so allows more than it lists, while the others are
    // closed.
    ASSERT_EQ(Add("Main.xml", R"(
        <ElementType name="x" content="empty" model="closed"/><ElementType name="y" content="empty" model="closed"/>
        <ElementType name="z" content="empty" model="closed"/>
        <ElementType name="seq" content="eltOnly" model="closed">
            <element type="x"/><element type="y" minOccurs="0" maxOccurs="*"/>
            <group order="one" minOccurs="0"><element type="z"/><group><element type="x"/><element type="x"/></group></group>
        </ElementType>
        <ElementType name="one" content="eltOnly" order="one" model="closed"><element type="x"/><element type="y"/></ElementType>
        <ElementType name="many" content="mixed" model="closed"><element type="x"/><element type="y"/></ElementType>
        <ElementType name="open" content="eltOnly"><element type="x"/></ElementType>
        <ElementType name="number" content="textOnly" model="closed" dt:type="int"/>)"),
              S_OK);
    // Three x are valid in seq, one for the required x and two for the pair; two x leave half a
    // pair and fail. An element of a namespace without a schema, such as f:g, does not count
    // against even a closed model. An open model takes extra elements, but those of the schema's
    // own namespace must be declared: z passes, unknown does not, and the listed x is still
    // required.
    const struct {
        const char* content;
        bool isValid;
    } cases[] = {
        {"<seq><x/></seq>", true},
        {"<seq><x/><y/><y/><z/></seq>", true},
        {"<seq><x/><x/><x/></seq>", true},
        {"<seq><!-- c --><x/></seq>", true},
        {"<seq><x/><f:g xmlns:f='urn:f'/><y/></seq>", true},
        {"<seq/>", false},
        {"<seq><y/></seq>", false},
        {"<seq><x/><x/></seq>", false},
        {"<seq><x/><z/><y/></seq>", false},
        {"<seq><x/><z/><z/></seq>", false},
        {"<seq>text<x/></seq>", false},
        {"<one><x/></one>", true},
        {"<one><x/><y/></one>", false},
        {"<one/>", false},
        {"<many>t<y/>t<x/><y/></many>", true},
        {"<many/>", true},
        {"<many><z/></many>", false},
        {"<open><z/><x/><unknown/></open>", false},
        {"<open a='1'><z/><x/><y/></open>", true},
        {"<open><z/></open>", false},
        {"<number>-12</number>", true},
        {"<number>1.5</number>", false},
        {"<x>t</x>", false},
        {"<unknown/>", false},
    };
    for (const auto& [content, isValid] : cases) {
        std::string text = content;
        // Puts the namespace right after the root's name, at the first blank, slash or bracket:
        // "<seq/>" becomes "<seq xmlns='x-schema:Main.xml'/>". Children without a prefix inherit
        // it.
        text.insert(text.find_first_of(" />"), " xmlns='x-schema:Main.xml'");
        EXPECT_EQ(Check(text), isValid ? 0 : XML_E_INVALID) << content << " " << ReasonOf(m_document);
    }
}

TEST_F(XmlSchemas, AttributesFollowTheirType) {
    // kind and free are declared for the whole schema, own and must inside the element type.
    // Either way an attribute is allowed on a only through an attribute reference, which free
    // lacks.
    ASSERT_EQ(Add("Main.xml", R"(
        <AttributeType name="kind" dt:type="enumeration" dt:values="red green"/><AttributeType name="free"/>
        <ElementType name="a" content="empty" model="closed">
            <AttributeType name="own" dt:type="uuid"/><AttributeType name="must" dt:type="boolean" required="yes"/>
            <attribute type="kind" default="green"/><attribute type="own"/><attribute type="must"/>
        </ElementType>)"),
              S_OK);
    // Enumeration values match by case, so Red is not red. A prefix changes the outcome: f:x
    // belongs to a namespace without a schema and passes, while m:kind names the schema's own
    // namespace and is not taken for the unprefixed kind.
    const struct {
        const char* attributes;
        bool isValid;
    } cases[] = {
        {"must='1'", true},
        {"must='0' kind='red' own='036D1498-387B-11D4-86E1-00E0987270B9'", true},
        {"must='1' f:x='any' xmlns:f='urn:f'", true},
        {"", false},
        {"must='yes'", false},
        {"must='1' kind='blue'", false},
        {"must='1' kind='Red'", false},
        {"must='1' own='036D1498'", false},
        {"must='1' free=''", false},
        {"must='1' m:kind='red' xmlns:m='x-schema:Main.xml'", false},
    };
    for (const auto& [attributes, isValid] : cases) {
        EXPECT_EQ(Check("<a xmlns='x-schema:Main.xml' " + std::string(attributes) + "/>"),
                  isValid ? 0 : XML_E_INVALID)
            << attributes << " " << ReasonOf(m_document);
    }
    ASSERT_EQ(Check("<a xmlns='x-schema:Main.xml' must='1'/>"), 0);
    // The text leaves kind out; the check itself adds it to the document with its default.
    EXPECT_EQ(TextOf(Find(m_document, "a/@kind")), "green");
}

TEST_F(XmlSchemas, ErrorsTellTheirPlace) {
    ASSERT_EQ(Add("Main.xml",
                  R"(<ElementType name="a" content="eltOnly" model="closed"><element type="b"/></ElementType>
                                 <ElementType name="b" content="empty" model="closed"/>)"),
              S_OK);
    EXPECT_EQ(Check("<a xmlns='x-schema:Main.xml'>\r\n<!-- \u00E4 -->  <b\nc='&amp;&amp;'/></a>"),
              XML_E_INVALID);
    CComPtr<IXMLDOMParseError> error;
    LONG line = 0, column = 0;
    m_document->get_parseError(&error);
    error->get_line(&line);
    error->get_linepos(&column);
    EXPECT_EQ(line, 3);
    EXPECT_EQ(column, 1);
    CComPtr<IXMLDOMElement> root;
    // A refused document keeps no content, so there is no root element to get.
    EXPECT_EQ(m_document->get_documentElement(&root), S_FALSE);
}

TEST_F(XmlSchemas, OnlySchemaNamespacesAreChecked) {
    EXPECT_EQ(Check("<PARAMETERS><Parameter id='5'/></PARAMETERS>"), 0);
    // Declaring a prefix for a schema namespace is not using it: no element or attribute here has
    // the prefix f, so the schema is not asked for.
    EXPECT_EQ(Check("<a xmlns='urn:other' xmlns:f='x-schema:Main.xml'/>"), 0);
    // One element deep in the document is enough to need the schema, and this test has added none.
    EXPECT_EQ(Check("<a><b xmlns='x-schema:Main.xml'/></a>"), XML_E_RESOURCE_NOT_FOUND);
    EXPECT_EQ(Load("<b xmlns='x-schema:Main.xml'/>") != nullptr, true);  // no collection, no check
}

TEST_F(XmlSchemas, RefusesFilesThatAreNoSchema) {
    EXPECT_EQ(m_collection->add(CComBSTR("x-schema:No.xml"), CComVariant(u"/no/such/file.xml")),
              XML_E_RESOURCE_NOT_FOUND);
    EXPECT_TRUE(FAILED(Add("Bad.xml", "<ElementType name='a' content='full'/>")));
    // These three fail for different reasons: an unknown content value, an element that is not
    // closed, and a prefix u that is not declared.
    EXPECT_TRUE(FAILED(Add("Bad.xml", "<ElementType name='a'>")));
    EXPECT_TRUE(FAILED(Add("Bad.xml", "<ElementType name='a'><element type='u:b'/></ElementType>")));
    // A refused add leaves nothing behind under its name, so the namespace is still reported as
    // not found.
    EXPECT_EQ(Check("<a xmlns='x-schema:Bad.xml'/>"), XML_E_RESOURCE_NOT_FOUND);
}
