/*
 * Tests how parameter values travel as XML, and how the XML texts kept in a parameter's own
 * columns are read and changed. The fixture starts COM and creates one document object; a test
 * adds rows to it, exports or imports a document and looks at the stored rows. An import judges
 * the whole document before it writes, so one bad value changes nothing, while entries that match
 * no parameter are passed over.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "tests/toolkit/fixtures/DocumentObject.h"
#include "tests/toolkit/show_value.h"
#include "toolkit/values/qoFDT_DeviceBytes.h"

namespace {

class ParameterDocument : public testing::Test {
protected:
    ParameterDocument() {
        CoInitialize(nullptr);
        object = New();
    }
    ~ParameterDocument() override {
        // Members are destroyed only after this body, so the object has to be released by hand
        // before COM goes down.
        object.Release();
        CoUninitialize();
    }

    static CComPtr<CComObject<DocumentObject>> New() {
        auto object = NewObject<DocumentObject>();
        object->m_savesAreNoted = false;
        return object;
    }
    CComBSTR Export(bool onlyDataSet = false, bool onlyChanged = false) {
        CComBSTR document;
        EXPECT_EQ(object->ExportParamValuesAsXML(nullptr, onlyDataSet, onlyChanged, &document), S_OK);
        return document;
    }
    CComPtr<CComObject<DocumentObject>> object;
};

// --- Values ---------------------------------------------------------------------------------------------

// A digit that is lost here is a wrong instrument there.
TEST_F(ParameterDocument, KeepsEveryValue) {
    CComVariant bytes;
    ASSERT_EQ(HexStringToByteArray(&bytes, u"00FF7E", true), S_OK);
    // The values lie where text easily loses something: 16777215 is 2^24 - 1, close to the end of
    // the range in which a float holds every whole number, and 5e-324 is the smallest double above
    // zero. The longer text has characters that XML takes as markup or turns into blanks within an
    // attribute, such as quotes, tab and line break.
    const CComVariant values[] = {
        1.25e-7f,
        0.1f,
        -3.4e38f,
        16777215.0f,
        1.25e-7,
        0.1,
        1e300,
        5e-324,
        -HUGE_VALF,
        HUGE_VAL,
        -2.5,
        CHAR{-128},
        BYTE{255},
        SHORT{-32768},
        USHORT{65535},
        LONG{-2147483647},
        DWORD{4294967295u},
        true,
        u"",
        u" <PT-101 & \"B\">\t'ä'\r\n 中 ",
        bytes,
    };
    const auto other = New();
    for (DWORD id = 0; const CComVariant& value : values) {
        ParInfo info = StoredColumn(++id, value.vt);
        info.m_vValue = value;
        object->AddParameter(info);
        // The second object gets the same column without its value, so what is compared below can
        // only come from the import.
        info.m_vValue = SharedValue();
        other->AddParameter(info);
    }
    ASSERT_EQ(other->ImportParamValuesAsXML(Export(), nullptr, 0), S_OK);
    for (DWORD id = 0; const CComVariant& value : values) {
        const CComVariant& imported = other->Parameters().Find(++id)->m_vValue;
        EXPECT_TRUE(VariantValuesEqual(imported, value))
            << ShowValue(imported) << " for " << ShowValue(value);
    }
}

TEST_F(ParameterDocument, HoldsWhatWasAskedFor) {
    ParInfo info = StoredColumn(1, VT_I4);
    info.m_vValue = CComVariant(LONG{5});
    info.m_dwStatus = PS_CHANGED;
    object->AddParameter(info);
    info = StoredColumn(2, VT_I4);
    object->AddParameter(info);
    info = StoredColumn(3, VT_I4);
    info.m_dwStatus = PS_CHANGED;
    info.m_bDataSet = FALSE;
    object->AddParameter(info);
    const auto count = [](const CComBSTR& document) {
        size_t found = 0;
        for (size_t at = 0; (at = document.View().find(u"<Parameter ", at)) != std::u16string_view::npos;
             ++at)
            ++found;
        return found;
    };
    // Row 3 is outside the data set and row 2 is unchanged, so the flags leave three entries, then
    // two, then one.
    EXPECT_EQ(count(Export()), 3u);
    EXPECT_EQ(count(Export(true, false)), 2u);
    EXPECT_EQ(ToUtf8(Export(true, true).View()),
              "<PARAMETERS> \r\n<Parameter \r\n\tid    =\"1\" \r\n\tstr_id=\"\" \r\n\tname  =\"P1\" \r\n"
              "\ttype  =\"VT_I4\" \r\n\tvalue =\"5\" \r\n/> \r\n</PARAMETERS> \r\n");
    object->DeleteParameter(1);
    // With no entry left there is no document at all, but a null string, still with S_OK.
    EXPECT_EQ(Export(true, true).m_str, nullptr);
}

TEST_F(ParameterDocument, IsTakenWholeOrNotAtAll) {
    for (const DWORD id : {1u, 2u, 3u, 4u}) {
        ParInfo info = StoredColumn(id, VT_R4);
        info.m_vValue = CComVariant(1.5f);
        object->AddParameter(info);
    }
    const auto import = [&](const char16_t* text) {
        return object->ImportParamValuesAsXML(CComBSTR(text), nullptr, 0);
    };
    const auto value = [&](DWORD id) { return object->Parameters().Find(id)->m_vValue->fltVal; };
    // The first entry is fine by itself, but it isn't written because the value of the second is
    // no number. S_FALSE tells such a document from one that can't be parsed, which gives E_FAIL
    // below.
    EXPECT_EQ(import(u"<PARAMETERS><Parameter id=\"1\" type=\"VT_R4\" value=\"2.5\"/>"
                     u"<Parameter id=\"3\" type=\"VT_R4\" value=\"much\"/></PARAMETERS>"),
              S_FALSE);
    EXPECT_EQ(value(1), 1.5f);
    // A repeated id, an id whose text id differs, an unknown id and an empty entry are skipped
    // without spoiling the rest.
    EXPECT_EQ(import(u"<PARAMETERS><Parameter id=\"1\" type=\"VT_R4\" value=\"2.5\"/>"
                     u"<Parameter id=\"1\" type=\"VT_R4\" value=\"3.5\"/>"
                     u"<Parameter id=\"2\" str_id=\"other\" type=\"VT_R4\" value=\"2.5\"/>"
                     u"<Parameter id=\"9\" type=\"VT_R4\" value=\"2.5\"/><Parameter/></PARAMETERS>"),
              S_OK);
    EXPECT_EQ(value(1), 2.5f) << "the first of two";
    EXPECT_EQ(value(2), 1.5f) << "the number means another parameter";
    EXPECT_EQ(import(u"<PARAMETERS><Parameter id=\"4\" type=\"VT_R4\" value=\"2.5\"/>"), E_FAIL);
    EXPECT_EQ(value(4), 1.5f);
}

// --- Private properties ---------------------------------------------------------------------------------

TEST_F(ParameterDocument, PropertiesKeepTheirType) {
    ParamDictionary dictionary;
    dictionary.AddNumericParam(StoredColumn(1, VT_R4), {0, 0, 0, 0});
    object->AddDefinitions(dictionary);
    CComVariant value;
    // S_FALSE stands for a missing property, whereas a parameter with no property text at all
    // gives E_NOTIMPL, as the next test shows.
    EXPECT_EQ(object->GetPrivateProperty(Id(1), u"Offset", &value), S_FALSE);
    ASSERT_EQ(object->PutPrivateProperty(Id(1), u"Offset", CComVariant(1.25e-7f)), S_OK);
    // Quotes, an ampersand and angle brackets have to be escaped in the XML and come back
    // unchanged.
    ASSERT_EQ(object->PutPrivateProperty(Id(1), u"a \"b\" 'c' &", CComVariant(u"<x/>")), S_OK);
    ASSERT_EQ(object->GetPrivateProperty(Id(1), u"Offset", &value), S_OK);
    EXPECT_EQ(value, CComVariant(1.25e-7f));

    // The first write settled the type as float: 3 is converted to 3.0, and a text that is no
    // number is refused and leaves 3.0 there.
    ASSERT_EQ(object->PutPrivateProperty(Id(1), u"Offset", CComVariant(LONG{3})), S_OK);
    EXPECT_TRUE(FAILED(object->PutPrivateProperty(Id(1), u"Offset", CComVariant(u"three"))));
    ASSERT_EQ(object->GetPrivateProperty(Id(1), u"Offset", &value), S_OK);
    EXPECT_EQ(value, CComVariant(3.0f));
    ASSERT_EQ(object->GetPrivateProperty(Id(1), u"a \"b\" 'c' &", &value), S_OK);
    EXPECT_EQ(value, CComVariant(u"<x/>"));
}

TEST_F(ParameterDocument, ReadsPropertiesAndTypeInformation) {
    ParInfo info = StoredColumn(1, VT_R4);
    info.m_vPrivateProperties = CComVariant(
        u"<PrivateProperties><Property name=\"Multiplier\" type=\"VT_R8\" value=\"2.5\"/>"
        u"<Property name=\"Plain\" value=\"7\"/><Property name=\"Tree\"><a/></Property>"
        u"</PrivateProperties>");
    info.m_vTypeInformation = CComVariant(u"<TypeInformation><Simple type=\"VT_UI1\"/></TypeInformation>");
    object->AddParameter(info);
    object->AddParameter(StoredColumn(2, VT_R4));
    // A property without a type is taken as text, and one without a value gives the XML of its
    // whole element.
    const std::pair<const char16_t*, const char*> cases[] = {
        {u"Multiplier", "R8 2.5"},
        {u"Plain", "BSTR 7"},
        {u"Tree", "BSTR <Property name=\"Tree\"><a/></Property>"},
    };
    CComVariant value;
    for (const auto& [name, expected] : cases) {
        EXPECT_EQ(object->GetPrivateProperty(Id(1), name, &value), S_OK);
        EXPECT_EQ(ShowValue(value), expected);
    }
    EXPECT_EQ(object->GetPrivateProperty(Id(2), u"Plain", &value), E_NOTIMPL) << "no text at all";

    CComBSTR type;
    EXPECT_EQ(object->GetTypeInfoSimpleAttributeValue(Id(1), u"type", &type), S_OK);
    EXPECT_EQ(type, u"VT_UI1");
    // A missing attribute and a parameter without type information fail alike.
    EXPECT_EQ(object->GetTypeInfoSimpleAttributeValue(Id(1), u"unit", &type), E_FAIL);
    EXPECT_EQ(object->GetTypeInfoSimpleAttributeValue(Id(2), u"type", &type), E_FAIL);
}

}  // namespace
