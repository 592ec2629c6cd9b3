/*
 * Checks an XML document object through its COM interfaces: queries, namespaces, writing, loading,
 * moving nodes and reading files. Tests load a short text, pick nodes by path, change or move
 * them, and compare the selected texts or the XML written out. Where writing matters, the output
 * is loaded again, so that writer and reader are checked against each other. Refusals are checked
 * by their result codes, and malformed text also by the line and column in the parse error.
 */
#include "tests/platform/xml_fixture.h"

using Strings = std::vector<std::string>;

class XmlDocuments : public XmlTest {};

// FDT and DtmDevice are in the default namespace, the variables in the one bound to fdt. The
// variables named A contain those named B, so queries for children and for descendants give
// different answers.
constexpr char kParameters[] =
    R"(<FDT xmlns="x-schema:DTMParameterSchema.xml" xmlns:fdt="x-schema:FDTDataTypesSchema.xml">)"
    R"(<DtmDevice fdt:tag="T1"><ExportedVariables><fdt:DtmVariables name="A"><fdt:DtmVariables name="B">)"
    R"(<fdt:DtmVariable name="x"/></fdt:DtmVariables></fdt:DtmVariables></ExportedVariables></DtmDevice></FDT>)";

TEST_F(XmlDocuments, SelectionMatchesNamesAsWritten) {
    const auto document = Load(kParameters);
    // Names are compared as they are spelled: the prefix is part of the name and case counts. So
    // @tag misses fdt:tag and //DtmVariable finds nothing, while FDT and DtmDevice match without a
    // prefix although they have a namespace.
    const struct {
        const char* query;
        Strings expected;
    } cases[] = {
        {"FDT/DtmDevice/@fdt:tag", {"T1"}},
        {"FDT/DtmDevice/@tag", {}},
        {"//DtmVariable", {}},
        {"//fdt:dtmvariable", {}},
        {"//fdt:DtmVariables[ fdt:DtmVariable/@name=\"x\" ]/@name", {"B"}},
        {"//fdt:DtmVariables[@name and @name!='A']/@name", {"B"}},
        {".//@name", {"A", "B", "x"}},
        {"//fdt:DtmVariables/*/@name", {"B", "x"}},
        {"FDT/DtmDevice/ExportedVariables/fdt:DtmVariables//fdt:DtmVariable[@name = \"x\"]/@name", {"x"}},
        {"*/DtmDevice[@fdt:tag='T1']/ExportedVariables/*/@name", {"A"}},
    };
    for (const auto& [query, expected] : cases) EXPECT_EQ(Texts(document, query), expected) << query;

    std::string otherPrefix = kParameters;
    // The loop ends because "d:" can't form a new "fdt:". The declaration xmlns:fdt is followed by
    // an equals sign and not a colon, so it is missed here and replaced separately below.
    for (std::size_t at; (at = otherPrefix.find("fdt:")) != std::string::npos;)
        otherPrefix.replace(at, 4, "d:");
    otherPrefix.replace(otherPrefix.find("xmlns:fdt"), 9, "xmlns:d");
    // The elements are in the same namespace as before, but with another prefix they no longer
    // match the query.
    EXPECT_EQ(Find(Load(otherPrefix), "//fdt:DtmVariables"), nullptr);
}

TEST_F(XmlDocuments, QueriesStartAtTheirNodeOrAtItsRoot) {
    const auto document = Load(R"(<a><b id="5" f="2.0"><c/></b><b id="05"/></a>)");
    const auto second = Find(document, "a/b[@id='05']");
    // A plain path looks among the children of the node, and this b has none. A leading slash goes
    // back to the root of the tree, so the next two queries find nodes outside it.
    EXPECT_EQ(Texts(second, "b").size(), 0u);
    EXPECT_EQ(Texts(second, "//b").size(), 2u);
    EXPECT_EQ(Texts(second, "/a/b/c").size(), 1u);
    EXPECT_EQ(Texts(document, "//b[@id=5]").size(), 2u);      // as a number
    EXPECT_EQ(Texts(document, "//b[@id=\"5\"]").size(), 1u);  // as a text
    EXPECT_EQ(Texts(document, "//b[@f=2]").size(), 1u);

    CComPtr<IXMLDOMNode> node;
    CComPtr<IXMLDOMNodeList> list;
    // The last one, true(), is a correct expression but yields no nodes, so it is refused like the
    // broken ones.
    for (const char* malformed : {"a[", "a/b[@id=']", "", "1 +", "true()"}) {
        EXPECT_EQ(document->selectSingleNode(CComBSTR(malformed), &node), E_FAIL) << malformed;
        EXPECT_EQ(document->selectNodes(CComBSTR(malformed), &list), E_FAIL) << malformed;
    }
}

TEST_F(XmlDocuments, AQuoteInANameCannotChangeAQuery) {
    const auto document = Load(R"(<a><b n="x" v="1"/><b n="&quot; or &quot;1&quot;=&quot;1" v="2"/></a>)");
    CComPtr<IXMLDOMNode> found;
    const CComBSTR path("a/b"), name("n");
    // Pasted between double quotes, this value would turn the condition into @n="" or "1"="1",
    // which is true for both elements, and the first would be found. The result "2" shows that it
    // was compared as a plain text.
    EXPECT_EQ(SelectNodeByAttribute(document, path, name, CComBSTR("\" or \"1\"=\"1"), &found), S_OK);
    EXPECT_EQ(Texts(found, "@v"), Strings{"2"});
    EXPECT_EQ(SelectNodeByAttribute(document, path, name, CComBSTR("y"), &found), S_FALSE);
    // The pointer held the node found before, so a search without a match must clear it.
    EXPECT_EQ(found, nullptr);
}

// A node written alone needs the namespace declarations of its ancestors, or its prefixes could
// not be read again. Only those in use are added: in the second check q is needed by an attribute,
// while p is left out.
TEST_F(XmlDocuments, XmlOfANodeLoadsAlone) {
    const auto document = Load(kParameters);
    const auto element = Load(XmlOf(Find(document, "//fdt:DtmVariables[@name='B']")));
    EXPECT_EQ(Texts(element, "fdt:DtmVariables/@name"), Strings{"B"});

    // The default namespace comes along as well.
    EXPECT_EQ(XmlOf(Find(Load(R"(<a xmlns="u" xmlns:p="v" xmlns:q="w"><b q:c=""/></a>)"), "a/b")),
              R"(<b xmlns="u" xmlns:q="w" q:c=""/>)");
}

TEST_F(XmlDocuments, ValuesComeBackFromTheirOwnXml) {
    const auto document = Load("<a>x</a>");
    const CComPtr<IXMLDOMNode> root = Find(document, "a");
    // Holds the characters that markup uses, both kinds of quotes, the blanks that a reader may
    // change, and a character that takes two units in UTF-16.
    const std::string value = "a&b<\"c\">'\t\n\r\u00E4\U0001F600";
    CComQIPtr<IXMLDOMElement> element(root.p);
    ASSERT_EQ(element->setAttribute(CComBSTR("v"), CComVariant(std::string_view(value))), S_OK);
    ASSERT_EQ(root->put_text(CComBSTR(value)), S_OK);

    const auto again = Load(XmlOf(document));
    EXPECT_EQ(Texts(again, "a/@v"), Strings{value});
    EXPECT_EQ(Texts(again, "a"), Strings{value});
    // Loading drops texts made of blanks alone, so put_text and the writer must produce a form
    // that the reader keeps.
    for (const std::string blanks : {" ", "\n", " \t\r\n "}) {
        ASSERT_EQ(root->put_text(CComBSTR(blanks)), S_OK);
        EXPECT_EQ(Texts(Load(XmlOf(document)), "a"), Strings{blanks});
    }
    // A reader turns a bare tab or line break in an attribute into a space, so they are written as
    // character references. The apostrophe can stay, as the value stands in double quotes. Only
    // the start is compared, which leaves open how the last two characters are written.
    EXPECT_EQ(XmlOf(Find(document, "a/@v")).find("v=\"a&amp;b&lt;&quot;c&quot;&gt;'&#9;&#10;&#13;"), 0u);

    // What no document can hold is replaced where it would make the whole document unreadable.
    ASSERT_EQ(element->setAttribute(CComBSTR("v"), CComVariant(std::u16string_view(u"a\u0001b\0c", 5))),
              S_OK);
    // U+0001 and the zero each become U+FFFD, and the letters around them stay. The length of 5
    // above is what keeps the zero from ending the text.
    EXPECT_EQ(Texts(Load(XmlOf(document)), "a/@v"), Strings{"a\uFFFDb\uFFFDc"});
}

TEST_F(XmlDocuments, NumbersInAttributesDoNotDependOnTheUser) {
    const LCID before = GetUserDefaultLCID();
    // With German as the default, converting 1.5 to text in the usual way would give "1,5".
    SetDefaultLocale(1031);
    const auto document = Load("<a/>");
    CComQIPtr<IXMLDOMElement>(Find(document, "a").p)->setAttribute(CComBSTR("v"), CComVariant(1.5));
    // Set back before the check, so a failure can't leave the German locale to later tests.
    SetDefaultLocale(before);
    EXPECT_EQ(Texts(document, "a/@v"), Strings{"1.5"});
}

TEST_F(XmlDocuments, RefusesWhatIsNotWellFormed) {
    std::string deep;
    // Each tag takes 3 columns, so the expected column 769 = 3 * 256 + 1 is the start of the
    // 257th. Nesting is accepted to a depth of 256 and refused beyond, long before the text ends.
    for (int i = 0; i < 10000; ++i) deep += "<a>";
    const struct {
        std::string text;
        LONG line, column;
    } cases[] = {
        {"", 1, 1},
        {"text", 1, 1},
        {"<a/><b/>", 1, 5},
        {"<a>\n  <b c='1' d='2' c='3'/></a>", 2, 18},
        {"<a>&nbsp;</a>", 1, 4},
        {"<a b='&x;'/>", 1, 7},
        {"<a>&</a>", 1, 4},
        {"<a>&#0;</a>", 1, 4},
        {"<a>\r\n<p:b/></a>", 2, 2},
        {"<a xmlns:p='u'><b/></a><!-- -- -->", 1, 29},
        {"<a><b xmlns:p='u'/><b p:c=''/></a>", 1, 23},
        {"<!DOCTYPE a [<!ENTITY x 'y'>]><a/>", 1, 1},
        {"<a><b></a>", 1, 7},
        {"<a>", 1, 4},
        {"<a b=1/>", 1, 6},
        {"<a b='<'/>", 1, 7},
        {"<a b='1'c='2'/>", 1, 9},
        {"<a>\u00E4\U0001F600\x01</a>", 1, 7},
        {"<1a/>", 1, 2},
        {"<a/>text", 1, 5},
        {" <?xml version='1.0'?><a/>", 1, 4},
        {deep, 1, 769},
    };
    // The document starts with content, so each failed load must also throw away what was there.
    const auto document = Load("<old/>");
    for (const auto& [text, line, column] : cases) {
        // Starts as true, so the call has to write false itself.
        VARIANT_BOOL loaded = VARIANT_TRUE;
        // Malformed text gives S_FALSE, which the SUCCEEDED macro accepts. A caller has to look at
        // the flag or at the exact result.
        EXPECT_EQ(document->loadXML(CComBSTR(text), &loaded), S_FALSE) << text.substr(0, 80);
        EXPECT_EQ(loaded, VARIANT_FALSE);
        CComPtr<IXMLDOMParseError> error;
        ASSERT_EQ(document->get_parseError(&error), S_OK);
        LONG code = 0, actualLine = 0, actualColumn = 0;
        EXPECT_EQ(error->get_errorCode(&code), S_OK);
        EXPECT_EQ(code, XML_E_NOT_WELL_FORMED);
        error->get_line(&actualLine);
        error->get_linepos(&actualColumn);
        EXPECT_EQ(actualLine, line) << text.substr(0, 80) << ReasonOf(document);
        EXPECT_EQ(actualColumn, column) << text.substr(0, 80) << ReasonOf(document);
        EXPECT_NE(ReasonOf(document), "");
        CComPtr<IXMLDOMElement> root;
        EXPECT_EQ(document->get_documentElement(&root), S_FALSE);
        EXPECT_EQ(root, nullptr);
    }
    VARIANT_BOOL loaded;
    // The text is already UTF-16 when it gets here, so the byte order mark is skipped and the
    // declared encoding does no harm.
    EXPECT_EQ(
        document->loadXML(CComBSTR("\uFEFF<?xml version='1.0' encoding='utf-16'?><!-- c --><a/>"), &loaded),
        S_OK);
    CComPtr<IXMLDOMParseError> error;
    LONG code = -1;
    document->get_parseError(&error);
    // Without an error the result is S_FALSE and the code 0. Starting from -1 shows that the code
    // is really written.
    EXPECT_EQ(error->get_errorCode(&code), S_FALSE);
    EXPECT_EQ(code, 0);
}

TEST_F(XmlDocuments, BlankTextsAreDroppedOnLoading) {
    const auto document = Load("<a>\n  <b/>  <c> x </c><![CDATA[<y>]]></a>");
    const auto root = Find(document, "a");
    // The blanks around x belong to a text with other characters and stay. The CDATA section adds
    // its content as it is: " x " and "<y>" give " x <y>".
    EXPECT_EQ(TextOf(root), " x <y>");
    CComPtr<IXMLDOMNode> first;
    root->get_firstChild(&first);
    // The line break and the spaces before b are gone, so b is the first child and not a text.
    EXPECT_EQ(XmlOf(first), "<b/>");
    CComPtr<IXMLDOMNode> none;
    EXPECT_EQ(first->get_firstChild(&none), S_FALSE);
    CComVariant value;
    first->get_nodeValue(&value);
    // An element has no value of its own, which is told by VT_NULL and not by an empty text or
    // VT_EMPTY.
    EXPECT_EQ(value.vt, VT_NULL);
}

TEST_F(XmlDocuments, NodesMoveWhileTheirListIsWalked) {
    const auto source = Load(R"(<f xmlns="x-schema:A.xml"><b n="1"><c/></b><b n="2"/></f>)");
    const auto target = Load(R"(<FDT xmlns="x-schema:A.xml"><last/></FDT>)");
    const auto root = Find(target, "FDT"), last = Find(target, "FDT/last");
    const auto inner = Find(source, "f/b/c");
    CComPtr<IXMLDOMNodeList> list;
    ASSERT_EQ(source->selectNodes(CComBSTR("//f/*"), &list), S_OK);
    CComPtr<IXMLDOMNode> item;
    // Each step takes the current node out of the tree that the list was selected from. The list
    // must keep its own hold on the nodes, or the second b would be skipped.
    while (list->nextNode(&item) == S_OK) {
        CComPtr<IXMLDOMNode> parent, removed, moved;
        ASSERT_EQ(item->get_parentNode(&parent), S_OK);
        ASSERT_EQ(parent->removeChild(item, &removed), S_OK);
        EXPECT_EQ(item->get_parentNode(&parent), S_FALSE);
        // Inserting before the same last element each time keeps the order 1, 2. The cast selects
        // the variant constructor for an interface pointer.
        ASSERT_EQ(root->insertBefore(removed, CComVariant(static_cast<IUnknown*>(last)), &moved), S_OK);
        // The same object comes back, so the node was moved and not copied.
        EXPECT_TRUE(moved.IsEqualObject(item));
    }
    EXPECT_EQ(XmlOf(target), R"(<FDT xmlns="x-schema:A.xml"><b n="1"><c/></b><b n="2"/><last/></FDT>)");
    EXPECT_EQ(XmlOf(source), R"(<f xmlns="x-schema:A.xml"/>)");
    // Whoever held a node inside still holds it, in its new place.
    CComPtr<IXMLDOMNode> parent;
    ASSERT_EQ(inner->get_parentNode(&parent), S_OK);
    EXPECT_EQ(Texts(parent, "@n"), Strings{"1"});
    // A leading slash now leads to the root of the new tree, since the query follows the node's
    // present parents.
    EXPECT_EQ(Texts(inner, "/FDT/b/@n"), (Strings{"1", "2"}));
}

TEST_F(XmlDocuments, CreatedNodesKeepTheirNamespace) {
    const auto document = Load(R"(<FDT xmlns:fdt="x-schema:FDTDataTypesSchema.xml"><a/></FDT>)");
    const auto root = Find(document, "FDT");
    const auto append = [&](const char* name, const char* uri) {
        CComPtr<IXMLDOMNode> node, added;
        // Type 1 is an element in the DOM, and type 3 below is a text, which this call refuses.
        EXPECT_EQ(document->createNode(CComVariant(1), CComBSTR(name), CComBSTR(uri), &node), S_OK);
        EXPECT_EQ(root->appendChild(node, &added), S_OK);
        return added;
    };
    append("fdt:Known", "x-schema:FDTDataTypesSchema.xml");
    append("p:New", "urn:new");
    append("Plain", "");
    // The root already binds fdt to the same namespace, so that declaration isn't repeated. The
    // prefix p is unknown there, so the element brings its own.
    EXPECT_EQ(XmlOf(root), R"(<FDT xmlns:fdt="x-schema:FDTDataTypesSchema.xml"><a/><fdt:Known/>)"
                           R"(<p:New xmlns:p="urn:new"/><Plain/></FDT>)");
    CComPtr<IXMLDOMNode> node;
    // A blank can't be part of a name, so the node is refused when it is created and not when the
    // document is written.
    EXPECT_EQ(document->createNode(CComVariant(1), CComBSTR("a b"), CComBSTR(""), &node), E_INVALIDARG);
    EXPECT_EQ(document->createNode(CComVariant(3), CComBSTR("a"), CComBSTR(""), &node), E_INVALIDARG);
}

TEST_F(XmlDocuments, AttributesAreReplacedInTheirPlace) {
    const auto document = Load(R"(<a x="1" y="2" z="3"/>)");
    const auto root = Find(document, "a"), old = Find(root, "@y");
    CComPtr<IXMLDOMNamedNodeMap> map;
    ASSERT_EQ(root->get_attributes(&map), S_OK);
    CComPtr<IXMLDOMAttribute> attribute;
    ASSERT_EQ(document->createAttribute(CComBSTR("y"), &attribute), S_OK);
    ASSERT_EQ(attribute->put_nodeValue(CComVariant("new")), S_OK);
    CComPtr<IXMLDOMNode> set, found;
    // The map finds the old attribute by its name and puts the new one in its place, so y stays
    // between x and z.
    ASSERT_EQ(map->setNamedItem(attribute, &set), S_OK);
    EXPECT_EQ(XmlOf(root), R"(<a x="1" y="new" z="3"/>)");
    // The attribute handed in is now the one in the tree, so a later change shows in the element.
    attribute->put_nodeValue(CComVariant("newer"));
    EXPECT_EQ(XmlOf(root), R"(<a x="1" y="newer" z="3"/>)");
    // The replaced attribute is detached but still valid, and it keeps its own value.
    EXPECT_EQ(TextOf(old), "2");
    EXPECT_EQ(map->getNamedItem(CComBSTR("z"), &found), S_OK);
    EXPECT_EQ(TextOf(found), "3");
    EXPECT_EQ(map->getNamedItem(CComBSTR("q"), &found), S_FALSE);
    EXPECT_EQ(found, nullptr);
}

TEST_F(XmlDocuments, RefusesImpossibleMoves) {
    const auto document = Load("<a><b><c/></b></a>"), other = Load("<x/>");
    const auto a = Find(document, "a"), b = Find(document, "a/b"), c = Find(document, "a/b/c");
    // These two would make a node its own ancestor. Below, c is refused for removal since it is a
    // grandchild of a and not a child.
    EXPECT_TRUE(FAILED(c->appendChild(a, nullptr)));
    EXPECT_TRUE(FAILED(a->appendChild(a, nullptr)));
    EXPECT_TRUE(FAILED(document->appendChild(b, nullptr)));  // a second root element
    EXPECT_TRUE(FAILED(a->appendChild(other, nullptr)));
    EXPECT_TRUE(FAILED(a->removeChild(c, nullptr)));
    EXPECT_TRUE(FAILED(a->appendChild(nullptr, nullptr)));
    // A refused move must be found out before anything is detached; otherwise part of the tree
    // would be lost here.
    EXPECT_EQ(XmlOf(document), "<a><b><c/></b></a>");

    // The new node comes from inside the one it replaces. It has to leave its old parent first, so
    // a keeps b but no longer holds c.
    EXPECT_EQ(document->replaceChild(c, a, nullptr), S_OK);
    EXPECT_EQ(XmlOf(document), "<c/>");
    EXPECT_EQ(XmlOf(a), "<a><b/></a>");
}

TEST_F(XmlDocuments, NodesOutliveTheirDocument) {
    CComPtr<IXMLDOMNode> kept, copy;
    {
        const auto document = Load(R"(<a xmlns="u"><b><c n="1"/></b></a>)");
        kept = Find(document, "a/b");
        ASSERT_EQ(kept->cloneNode(VARIANT_TRUE, &copy), S_OK);
        VARIANT_BOOL loaded;
        // Loading again replaces the whole tree, and the document itself goes at the end of the
        // block. The nodes held outside must keep their part of the old tree alive, with the
        // namespace that b takes from its parent.
        document->loadXML(CComBSTR("<new/>"), &loaded);
    }
    EXPECT_EQ(XmlOf(kept), R"(<b xmlns="u"><c n="1"/></b>)");
    Find(copy, "c")->put_text(CComBSTR("changed"));
    EXPECT_EQ(XmlOf(copy), R"(<b xmlns="u"><c n="1">changed</c></b>)");
    // The clone is deep and separate, so changing its c leaves the c in the original empty.
    EXPECT_EQ(TextOf(kept), "");
}

TEST_F(XmlDocuments, LoadsFilesInTheirOwnEncoding) {
    const ScratchRoot root;
    root.Write("drives/c/Files/mark.xml", "\xEF\xBB\xBF<a>\u00E4</a>");
    root.Write("drives/c/Files/plain.xml", "<a>\u00E4</a>");
    root.Write("drives/c/Files/latin.xml", "<?xml version=\"1.0\" encoding=\"ISO-8859-1\"?><a>\xE4</a>");
    // The length is needed because of the zeros: 2 bytes of byte order mark and 8 characters of 2
    // bytes make 18.
    root.Write("drives/c/Files/wide.xml", std::string_view("\xFF\xFE<\0a\0>\0\xE4\0<\0/\0a\0>\0", 18));
    const auto document = NewDocument();
    VARIANT_BOOL loaded;
    // The names are spelled in other cases than the files and the path mixes both slashes, so
    // finding a file must depend on neither.
    for (const char* name : {"mark.xml", "PLAIN.XML", "latin.xml", "wide.xml"}) {
        const std::string path = std::string("C:\\files/") + name;
        EXPECT_EQ(document->load(CComVariant(std::string_view(path)), &loaded), S_OK) << ReasonOf(document);
        EXPECT_EQ(TextOf(document), "\u00E4") << name;
    }
    // The byte E4 followed by < is not valid UTF-8, and no declaration names another encoding. The
    // same byte loads from latin.xml, which does.
    root.Write("drives/c/Files/broken.xml", "<a>\n\xE4</a>");
    EXPECT_EQ(document->load(CComVariant(u"C:\\Files\\broken.xml"), &loaded), S_FALSE);
    CComPtr<IXMLDOMParseError> error;
    LONG number = 0;
    document->get_parseError(&error);
    error->get_line(&number);
    EXPECT_EQ(number, 2);
    // A missing file gives S_FALSE like a malformed one, so the error code is what tells them
    // apart.
    EXPECT_EQ(document->load(CComVariant(u"C:\\Files\\missing.xml"), &loaded), S_FALSE);
    document->get_parseError(&error);
    error->get_errorCode(&number);
    EXPECT_EQ(number, MakeResult(0x800C0006));
}
