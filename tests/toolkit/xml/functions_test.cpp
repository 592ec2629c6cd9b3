/*
 * Checks the XML helpers: escaping, typed reading, adding elements and fragments, the fdt:Variant
 * element and the type descriptions used for HART data. A test loads a document into the fixture,
 * picks a node with Select, calls the helper there and compares the resulting XML or value.
 * Numbers are tested under the locales 1033 and 1031, because XML must read the same in every
 * language. Failures matter as much as results, since the helpers differ in which outputs they
 * keep and which they clear.
 */
#include "toolkit/xml/qoFDT_XmlFunctions.h"

#include <gtest/gtest.h>

#include <cmath>

#include "tests/toolkit/show_value.h"
#include "toolkit/include/qoFDT_Variant.h"
#include "toolkit/values/qoFDT_HartEncoding.h"

namespace {

class Xml : public testing::Test {
protected:
    void SetUp() override { CoInitialize(nullptr); }
    void TearDown() override {
        // The document is a COM object and has to be released before COM is closed; the destructor
        // of the member would run too late. The locale is put back for the tests that follow.
        m_document.Release();
        SetDefaultLocale(1033);
        CoUninitialize();
    }

    // The returned pointer is borrowed from m_document and is good until the next Load or the end
    // of the test.
    IXMLDOMDocument2* Load(const OLECHAR* xml) {
        EXPECT_TRUE(TryCreateXmlDocument(CComBSTR(xml), &m_document));
        return m_document;
    }
    static std::string TextOf(IXMLDOMNode* node) {
        CComBSTR xml;
        node->get_xml(&xml);
        return ToUtf8(xml.View());
    }
    // Where the helpers shall work.
    CComPtr<IXMLDOMNode> Select(const OLECHAR* path) {
        CComPtr<IXMLDOMNode> node;
        // A path that matches nothing gives S_FALSE, so a wrong path in a test shows up here and
        // not later as a null node.
        EXPECT_EQ(S_OK, m_document->selectSingleNode(CComBSTR(path), &node));
        return node;
    }

    CComPtr<IXMLDOMDocument2> m_document;
};

TEST_F(Xml, EscapedTextComesBackFromADocument) {
    const struct {
        const char16_t* text;
        const char16_t* escaped;
    } cases[] = {
        {u"plain größer 😀", u"plain größer 😀"},
        {u"a&b<c>\"d\"'e'", u"a&amp;b&lt;c&gt;&quot;d&quot;'e'"},
        {u"1\t2\r\n3", u"1&#9;2&#13;&#10;3"},
        {u"", u""},
    };
    for (const auto& row : cases) {
        CComBSTR escaped;
        EXPECT_EQ(S_OK, XmlEscapeValue(CComVariant(row.text), &escaped));
        EXPECT_EQ(escaped, row.escaped);
        CComBSTR read;
        // The escaped text goes through a real parser, so the test shows that the original comes
        // back and not just that the escapes look right.
        Load((u"<a b=\"" + std::u16string(escaped.View()) + u"\"/>").c_str());
        EXPECT_EQ(S_OK, GetXmlNodeText(&read, m_document, u"a/@b"));
        EXPECT_EQ(read, row.text);
    }
    // No document can hold these.
    std::u16string document;
    // The length 6 is given because the text contains a zero. The literal is split since the "a"
    // would otherwise be taken as a further hexadecimal digit. Half surrogate pairs and control
    // characters are each replaced by U+FFFD, while the "a" in between stays.
    AppendXmlEscaped(document, {u"\x01\0\xD800"
                                u"a\xDC00\xFFFF",
                                6});
    EXPECT_EQ(u"\uFFFD\uFFFD\uFFFDa\uFFFD\uFFFD", document);

    CComBSTR number;
    EXPECT_EQ(S_OK, XmlEscapeValue(CComVariant(5), &number));
    EXPECT_EQ(number, u"5");
    EXPECT_EQ(19u, GetTimeStampString().Length());
}

TEST_F(Xml, ReadsTypedValues) {
    Load(u"<a n='4294967295' point='1.5' comma='1,5' empty='' yes='1' text='x' neg='-5'><b>inner</b></a>");
    // A point and a comma are both taken as the decimal sign, whichever of the two the locale
    // prefers.
    for (const LCID locale : {1033u, 1031u}) {
        SetDefaultLocale(locale);
        CComVariant value;
        EXPECT_EQ(S_OK, GetXmlNodeValue(m_document, u"a/@point", &value, VT_R8));
        EXPECT_EQ("R8 1.5", ShowValue(value)) << locale;
        EXPECT_EQ(S_OK, GetXmlNodeValue(m_document, u"a/@comma", &value, VT_R4));
        EXPECT_EQ("R4 1.5", ShowValue(value)) << locale;
    }

    DWORD number = 7;
    EXPECT_EQ(S_OK, GetXmlNodeULong(&number, m_document, u"a/@n"));
    EXPECT_EQ(4294967295u, number);
    EXPECT_EQ(S_OK, GetXmlNodeULong(&number, m_document, u"a/@empty"));
    EXPECT_EQ(0u, number);
    // Set once for the four failing calls below: text, a negative number, a missing node and a
    // missing document must all leave the 7 alone.
    number = 7;
    EXPECT_EQ(DISP_E_TYPEMISMATCH, GetXmlNodeULong(&number, m_document, u"a/@text"));
    EXPECT_EQ(DISP_E_OVERFLOW, GetXmlNodeULong(&number, m_document, u"a/@neg"));
    EXPECT_EQ(E_FAIL, GetXmlNodeULong(&number, m_document, u"a/@none"));
    EXPECT_EQ(E_FAIL, GetXmlNodeULong(&number, nullptr, u"a/@n"));
    EXPECT_EQ(7u, number);

    bool flag = false, found = false;
    EXPECT_EQ(S_OK, GetXmlNodeBoolFlag(&flag, &found, m_document, u"a/@yes"));
    EXPECT_TRUE(flag && found);
    // A missing attribute is no error. The flag keeps its value, so a caller can set the default
    // beforehand, and found tells the difference.
    EXPECT_EQ(S_OK, GetXmlNodeBoolFlag(&flag, &found, m_document, u"a/@none"));
    EXPECT_TRUE(flag && !found);
    EXPECT_EQ(DISP_E_TYPEMISMATCH, GetXmlNodeBoolFlag(&flag, &found, m_document, u"a/@text"));
    EXPECT_FALSE(found);

    CComVariant value(u"old");
    // A bad path is refused before the value is touched, but text that cannot be converted clears
    // it, as the next call shows.
    EXPECT_EQ(E_INVALIDARG, GetXmlNodeValue(m_document, u"", &value, VT_I4));
    EXPECT_EQ("BSTR old", ShowValue(value));
    EXPECT_EQ(DISP_E_TYPEMISMATCH, GetXmlNodeValue(m_document, u"a/@text", &value, VT_I4));
    EXPECT_EQ("EMPTY", ShowValue(value));

    CComBSTR text;
    EXPECT_EQ(S_OK, GetNodeTextByXPath(m_document, u"a/b", &text));
    EXPECT_EQ(text, u"inner");
    EXPECT_TRUE(XmlNodeExists(m_document, u"a/b"));
    EXPECT_FALSE(XmlNodeExists(m_document, u"a/c"));
    EXPECT_FALSE(XmlNodeExists(m_document, u""));
}

// Creating the document and loading the text are reported separately: the call succeeds and hands
// out a usable, empty document, and only the flag says that the text was not well formed.
TEST_F(Xml, TextThatIsNoXmlGivesAnEmptyDocument) {
    CComPtr<IXMLDOMDocument2> document;
    VARIANT_BOOL loaded = VARIANT_TRUE;
    EXPECT_EQ(S_OK, CreateXmlDocument(CComBSTR(u"<a>"), &document, &loaded));
    EXPECT_EQ(VARIANT_FALSE, loaded);
    ASSERT_TRUE(document);
    EXPECT_FALSE(XmlNodeExists(document, u"*"));
}

TEST_F(Xml, AddsElementsAndAttributes) {
    Load(u"<a><b/></a>");
    CComPtr<IXMLDOMNode> node;
    EXPECT_EQ(S_OK, AppendXmlElement(m_document, u"a/b", u"c", &node));
    EXPECT_EQ(S_OK, SetXmlAttribute(node, u"n", CComVariant(1)));
    // Setting the attribute a second time replaces its value. The caller passes plain text, and
    // the escaping happens on writing.
    EXPECT_EQ(S_OK, SetXmlAttribute(node, u"n", CComVariant(u"\"2\" & 3")));
    EXPECT_EQ("<a><b><c n=\"&quot;2&quot; &amp; 3\"/></b></a>", TextOf(Select(u"a")));

    // Without the parent there is nothing to append to, and the node from the call before is
    // cleared. AppendChildElementAt reports the same case as S_FALSE, so testing for failure alone
    // would miss it.
    EXPECT_EQ(E_FAIL, AppendXmlElement(m_document, u"a/x", u"c", &node));
    EXPECT_EQ(nullptr, node.p);
    EXPECT_EQ(S_FALSE, AppendChildElementAt(m_document, u"a/x", u"c", u"", &node));
    EXPECT_EQ(S_OK, CreateChildElement(m_document, Select(u"a"), u"fdt:d", u"x-schema:Some.xml", &node));
    EXPECT_TRUE(XmlNodeExists(m_document, u"a/fdt:d"));
    EXPECT_EQ(E_INVALIDARG, CreateChildElement(m_document, Select(u"a"), u"", u"", &node));
    // A comment in front of the element does not keep the element from being added.
    EXPECT_EQ(S_OK, AppendParsedXmlNode(Select(u"a/b"), u"<!-- note --><e f='1'/>", &node));
    EXPECT_TRUE(XmlNodeExists(m_document, u"a/b/e/@f"));
    EXPECT_EQ(E_FAIL, AppendParsedXmlNode(Select(u"a/b"), u"<e>", &node));
}

// The three functions share one signature and so one table. A fragment with several elements must
// keep its order, x before y, even when it is inserted after a node, where adding one by one
// behind the same target would turn it round. Inserting after a/v covers a target without a next
// sibling.
TEST_F(Xml, MovesFragmentsInTheirOrder) {
    const struct {
        HRESULT (*place)(IXMLDOMNode*, const OLECHAR*, const OLECHAR*, IXMLDOMNode**);
        const char16_t* target;
        const char* expected;
    } cases[] = {
        {AppendXmlFragment, u"a/t", "<a><s/><t><u/><x/><y/></t><v/></a>"},
        {InsertXmlFragmentAfter, u"a/t", "<a><s/><t><u/></t><x/><y/><v/></a>"},
        {InsertXmlFragmentAfter, u"a/v", "<a><s/><t><u/></t><v/><x/><y/></a>"},
        {InsertXmlFragmentBefore, u"a/s", "<a><x/><y/><s/><t><u/></t><v/></a>"},
    };
    for (const auto& row : cases) {
        Load(u"<a><s/><t><u/></t><v/></a>");
        CComPtr<IXMLDOMNode> last;
        EXPECT_EQ(S_OK, row.place(Select(row.target), u"<x/><y/>", u"", &last));
        EXPECT_EQ(row.expected, TextOf(Select(u"a")));
        // The node handed out is the last one of the fragment.
        EXPECT_EQ("<y/>", TextOf(last));
        // A fragment that is not well formed must leave the document as it was.
        EXPECT_EQ(E_FAIL, row.place(Select(row.target), u"<x>", u"", &last));
        EXPECT_EQ(row.expected, TextOf(Select(u"a")));
    }
}

TEST_F(Xml, FragmentsGetTheirNamespace) {
    CComPtr<IXMLDOMNodeList> elements;
    EXPECT_EQ(S_OK, LoadXmlFragment(u"<x><f><y/></f></x><y/>", u"x-schema:R&D.xml", &elements));
    LONG count = 0;
    elements->get_length(&count);
    // Counts the top level of the fragment: the y inside x is not an element of the list.
    EXPECT_EQ(2, count);
    CComPtr<IXMLDOMNode> first;
    elements->get_item(0, &first);
    // The namespace is passed as plain text and has to be escaped when it becomes an attribute.
    EXPECT_NE(std::string::npos, TextOf(first).find("xmlns=\"x-schema:R&amp;D.xml\"")) << TextOf(first);
}

TEST_F(Xml, FdtVariantElements) {
    CComVariant date(u"2024-02-29 01:02:03");
    date.ChangeType(VT_DATE);
    // The element knows fewer types than a variant, so some values return as another one: true is
    // written as the int -1 and comes back as I4, and a USHORT returns as UI4. Where readBack is
    // null, the value must come back unchanged.
    const struct {
        CFdtVariant value;
        const char* element;
        const char* readBack;
    } cases[] = {
        {5, "dataType=\"int\"> <fdt:NumberData number=\"5\" />", "I4 5"},
        {true, "dataType=\"int\"> <fdt:NumberData number=\"-1\" />", "I4 -1"},
        {USHORT{5}, "dataType=\"unsigned\"> <fdt:NumberData number=\"5\" />", "UI4 5"},
        {BYTE{5}, "dataType=\"byte\"> <fdt:NumberData number=\"5\" />", "UI1 5"},
        {3.5, "dataType=\"double\"> <fdt:NumberData number=\"3.5\" />", "R8 3.5"},
        {3.5f, "dataType=\"float\"> <fdt:NumberData number=\"3.5\" />", "R4 3.5"},
        {u"a\"&", "dataType=\"ascii\"> <fdt:StringData string=\"a&quot;&amp;\" />", "BSTR a\"&"},
        {ArrayOf(VT_UI1, BYTE{171}), "dataType=\"hexString\"> <fdt:StringData string=\"AB\" />", "[UI1 171]"},
        {ArrayOf(VT_UI1), "dataType=\"hexString\"> <fdt:StringData string=\"\" />", "[] of UI1"},
        {date, "dataType=\"dateAndTime\"> <fdt:TimeData time=\"29.02.2024 01:02:03\" />", nullptr},
    };
    // Set after the date was made. The numbers below must still be written with a point.
    SetDefaultLocale(1031);  // numbers with a comma
    for (const auto& row : cases) {
        CComBSTR xml;
        EXPECT_EQ(S_OK, row.value.ToFdtVariantXml(&xml));
        EXPECT_EQ(std::string("<fdt:Variant xmlns:fdt=\"x-schema:FDTDataTypesSchema.xml\" ") + row.element +
                      "</fdt:Variant>",
                  ToUtf8(xml.View()));
        CFdtVariant read;
        Load(xml);
        EXPECT_EQ(S_OK, read.FromFdtVariantXml(Select(u"fdt:Variant")));
        EXPECT_EQ(row.readBack ? row.readBack : ShowValue(row.value), ShowValue(read));
    }
    CComBSTR xml;
    // An empty value and NaN have no form in XML. That is S_FALSE and not an error, and no text is
    // given out.
    EXPECT_EQ(S_FALSE, CFdtVariant().ToFdtVariantXml(&xml));
    EXPECT_EQ(S_FALSE, CFdtVariant(std::nanf("")).ToFdtVariantXml(&xml));
    EXPECT_EQ(nullptr, xml.m_str);
}

// The value starts as 7 and must still be 7 after every row. Type names are compared with their
// case, so "INT" is unknown, which gives S_FALSE. For an int 30.5 is refused instead of rounded,
// and a hex string needs an even number of digits.
TEST_F(Xml, BadFdtVariantElementsKeepTheValue) {
    const struct {
        const char16_t* attributes;
        const char16_t* content;
        HRESULT expected;
    } cases[] = {
        {u"", u"<fdt:NumberData number='1'/>", E_FAIL},
        {u"dataType='INT'", u"<fdt:NumberData number='1'/>", S_FALSE},
        {u"dataType='int'", u"", E_FAIL},
        {u"dataType='int'", u"<fdt:NumberData number='x'/>", DISP_E_TYPEMISMATCH},
        {u"dataType='int'", u"<fdt:NumberData number='30.5'/>", DISP_E_TYPEMISMATCH},
        {u"dataType='float'", u"<fdt:NumberData number='inf'/>", DISP_E_TYPEMISMATCH},
        {u"dataType='double'", u"<fdt:NumberData number='-inf'/>", DISP_E_TYPEMISMATCH},
        {u"dataType='hexString'", u"<fdt:StringData string='123'/>", E_INVALIDARG},
    };
    for (const auto& row : cases) {
        CFdtVariant value(7);
        Load(FormatText(u"<fdt:Variant xmlns:fdt='x' %s>%s</fdt:Variant>", row.attributes, row.content)
                 .c_str());
        EXPECT_EQ(row.expected, value.FromFdtVariantXml(Select(u"fdt:Variant"))) << ToUtf8(row.content);
        EXPECT_EQ("I4 7", ShowValue(value));
    }
}

TEST_F(Xml, WholeNumbersAreTheSameInEveryLanguage) {
    const struct {
        const char16_t* number;
        const char* value;
    } cases[] = {{u"30.0", "UI4 30"}, {u"30,0", "UI4 30"}, {u"1,234.0", "UI4 1234"}};
    for (const LCID language : {1033, 1031}) {
        SetDefaultLocale(language);
        for (const auto& c : cases) {
            CFdtVariant value;
            Load(FormatText(u"<fdt:Variant xmlns:fdt='x' dataType='unsigned'><fdt:NumberData number='%s'/>"
                            u"</fdt:Variant>",
                            c.number)
                     .c_str());
            EXPECT_EQ(S_OK, value.FromFdtVariantXml(Select(u"fdt:Variant")));
            EXPECT_EQ(c.value, ShowValue(value));
        }
    }
}

// The bytes of each Simple are reversed within its own bit range. With three elements of 16 bits,
// 010203040506 becomes 020104030605, and the last two bytes, which nothing describes, stay. In an
// array of structs the positions start anew for each element: 8 and 24 bits turn 01020304 into
// 01040302.
TEST_F(Xml, TypeInformationOrdersBytes) {
    const struct {
        const char16_t* description;
        const char16_t* expected;
        HRESULT result;
    } cases[] = {
        {u"<Struct><Simple bitLength='32' bitPosition='0'/><Simple bitLength='32' "
         u"bitPosition='32'/></Struct>",
         u"0403020108070605", S_OK},
        {u"<Array elementCount='3'><Simple bitLength='16'/></Array>", u"0201040306050708", S_OK},
        {u"<Array elementCount='2'><Struct><Simple bitLength='8' bitPosition='0'/>"
         u"<Simple bitLength='24' bitPosition='8'/></Struct></Array>",
         u"0104030205080706", S_OK},
        {u"<Simple bitLength='16' bitPosition='56'/>", u"0102030405060708", E_INVALIDARG},
        {u"<Array elementCount='4294967295'><Simple bitLength='8'/></Array>", u"0102030405060708",
         E_INVALIDARG},
        {u"<Array elementCount='2'/>", u"0102030405060708", E_UNEXPECTED},
        {u"<Other/>", u"0102030405060708", E_POINTER},
        {u"<Struct", u"0102030405060708", E_POINTER},
    };
    for (const auto& row : cases) {
        // Made anew for each row, because the bytes are changed in place.
        auto data = *BytesOfHex(u"0102030405060708");
        const auto text = FormatText(u"<TypeInformation>%s</TypeInformation>", row.description);
        EXPECT_EQ(row.result, hart::ApplyTypeInfo(text.c_str(), data)) << ToUtf8(text);
        EXPECT_EQ(ToUtf8(row.expected), ToUtf8(HexOf(data))) << ToUtf8(text);
    }
}

TEST_F(Xml, TypeInformationNamesASimpleType) {
    VARTYPE type = VT_I4;
    EXPECT_EQ(S_OK,
              hart::GetSimpleDataType(u"<TypeInformation><Simple type='VT_R4'/></TypeInformation>", &type));
    EXPECT_EQ(VT_R4, type);
    // Text that is no XML counts as having no type: the call succeeds and resets the type to
    // VT_EMPTY. A proper description without a Simple directly inside is an error instead.
    EXPECT_EQ(S_OK, hart::GetSimpleDataType(u"no XML at all", &type));
    EXPECT_EQ(VT_EMPTY, type);
    EXPECT_EQ(E_FAIL, hart::GetSimpleDataType(u"<TypeInformation><Struct/></TypeInformation>", &type));
    EXPECT_EQ(E_FAIL, hart::GetSimpleDataType(u"", &type));
}

}  // namespace
