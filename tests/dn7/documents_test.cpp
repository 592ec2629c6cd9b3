// What a Dn7 and a Dv7 tell the frame about themselves.

#include "tests/dn7/device_fixture.h"
#include "tests/fdt/schemas.h"
#include "toolkit/include/interfaces/Translation.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

// Asks a DTM for its documents and checks each against the FDT schemas before a query picks out
// the texts to compare. The texts have gone through the parser, so escaped characters appear as
// themselves.
class DeviceDocuments : public Dn7Test {
protected:
    // The texts that the query finds in a document, which must be valid.
    std::vector<std::string> Texts(const CComBSTR& document, const char16_t* query) {
        CComPtr<IXMLDOMDocument2> loaded;
        const std::string reason = m_schemas.Check(ToUtf8(document.View()), &loaded);
        EXPECT_EQ(reason, "") << ToUtf8(document.View());
        CComPtr<IXMLDOMNodeList> nodes;
        CComPtr<IXMLDOMNode> node;
        std::vector<std::string> texts;
        // A query that fails counts as one that finds nothing.
        if (FAILED(loaded->selectNodes(CComBSTR(query), &nodes))) return texts;
        while (nodes->nextNode(&node) == S_OK) {
            CComBSTR text;
            node->get_text(&text);
            texts.push_back(ToUtf8(text.View()));
        }
        return texts;
    }

    // Asks for the documentation of one function by its number. S_FALSE is expected where the DTM
    // has none to give.
    CComBSTR Document(int function, HRESULT expected = S_OK) {
        const CComBSTR call(
            FormatText(u"<?xml version=\"1.0\"?><FDT xmlns=\"x-schema:DTMFunctionCallSchema.xml\" "
                       u"xmlns:func=\"x-schema:DTMFunctionsSchema.xml\"><FDTFunctionCall "
                       u"func:functionId=\"%d\"/></FDT>",
                       function));
        CComBSTR document;
        EXPECT_EQ(dtm.As<IDtmDocumentation>()->GetDocumentation(call, &document), expected) << function;
        return document;
    }

    std::string Text(DWORD id, const CComVariant& value) {
        CComBSTR text;
        EXPECT_EQ(parameters->FormatParameterValue(CComVariant(id), value, &text), S_OK) << id;
        return ToUtf8(text.View());
    }

    FdtSchemas m_schemas;
};

TEST_F(DeviceDocuments, InformationNamesBothDeviceTypes) {
    // The ampersand must be escaped in the document, or it would not be valid XML.
    SetFileSetting("Tervin Dn7/Dv7 DTM", "IconPath", "C:\\R&D");
    // One round with each interface of the environment, each with a new DTM, because the
    // information depends on which one it was given.
    for (const bool frame121 : {false, true}) {
        dtm = DtmInstance(CLSID_Tervin_Dn7, frame, u"P1");
        ASSERT_TRUE(dtm.Create() && dtm.InitNew() && (frame121 ? dtm.Environment2() : dtm.Environment()));
        CComBSTR information;
        ASSERT_EQ(dtm.As<IDtmInformation>()->GetInformation(&information), S_OK);
        EXPECT_THAT(Texts(information, u"//fdt:DtmDeviceType/fdt:VersionInformation/@name"),
                    ElementsAre("TERVIN Dn7", "Dv7"));
        EXPECT_THAT(Texts(information, u"//fdt:DeviceIcon/@path"),
                    ElementsAre("C:\\R&D\\device.ico", "C:\\R&D\\Dv7_Icon.ico"));
        // The date of the Dv7 is the one thing here that differs: 2018-12-12 with the older
        // interface, and that of the Dn7 with the newer.
        EXPECT_THAT(Texts(information, u"//fdt:DtmDeviceType/fdt:VersionInformation/@date"),
                    ElementsAre("2018-12-05", frame121 ? "2018-12-05" : "2018-12-12"));
        ASSERT_TRUE(dtm.ChooseDeviceType(1)) << "with the document that the DTM gave";
        ASSERT_TRUE(dtm.Config() && dtm.PrepareToRelease());
    }
}

TEST_F(DeviceDocuments, InformationSurvivesAFaultyTranslationFile) {
    Configure();
    // Loads a translation file with German and a second language, and returns the languages that
    // the information then names. The query keeps to one device type, as the list of another would
    // be mixed in.
    const auto languages = [&](const char16_t* second) {
        VARIANT_BOOL loaded = VARIANT_FALSE;
        dtm.As<IqoFdtTranslation>()->SetLanguageDocument(
            CComBSTR(FormatText(u"<localization><general><languages><language lcid=\"1031\" code=\"de\"/>"
                                u"<language lcid=\"%s\" code=\"fr\"/></languages></general></localization>",
                                second)),
            &loaded);
        CComBSTR information;
        EXPECT_EQ(dtm.As<IDtmInformation>()->GetInformation(&information), S_OK);
        return Texts(information, u"//fdt:DtmDeviceType[@nodeId='ID_1']//fdt:LanguageId/@languageId");
    };
    EXPECT_THAT(languages(u"1036"), ElementsAre("1031", "1036"));
    // A language id that is no number spoils the whole list: 1031 goes too, and 1033 alone
    // remains. The information itself must still be given and be valid.
    EXPECT_THAT(languages(u"French"), ElementsAre("1033"));
}

TEST_F(DeviceDocuments, DocumentationShowsTheDataSet) {
    Configure();
    Document(2, S_FALSE);  // nothing is installed
    SetFileSetting("Tervin Dn7/Dv7 DTM", "IconPath", "C:\\R&D");
    CComBSTR document = Document(2);
    EXPECT_THAT(Texts(document, u"//GraphicReference/@path"), ElementsAre("C:\\R&D\\Device.bmp"));
    // The path starts at the root and takes the outer groups alone, without the groups nested in
    // them.
    EXPECT_THAT(
        Texts(document, u"/FDT/DocumentVariables/DocumentVariables/@fdt:name"),
        ElementsAre("Info / Device", "Representation device manager", "Measurement / Output", "Adjustment",
                    "Diagnosis", "Communication", "Display module", "Module information"));

    // A text with markup, three points of the table, one of them locked, no display
    SetParamValueString(parameters, u"<A&B>", 829);
    SetParamValueInt(parameters, 3, 345);
    // The locked parameter must vanish from the table: below, point 2 has an input but no output.
    parameters->PutParameterStatus(413, PS_READABLE | PS_LOCKED);
    SetParamValueInt(parameters, 0, 211);
    SetParamValueFloat(parameters, 16.0f, 10266);
    SetParamValueFloat(parameters, 20.0f, 10282);
    SetParamValueInt(parameters, 240, 862);
    document = Document(2);
    // The last three are compared loosely or not at all, so their exact decimals are left open.
    EXPECT_THAT(
        Texts(document, u"//DocumentVariables[@fdt:name='Measuring range']/DocumentVariable/@fdt:display"),
        ElementsAre("Pressure", "0.000 bar", "16.000 bar", StartsWith("3.8"), StartsWith("20.0"), testing::_))
        << "what uploads read and downloads write";
    EXPECT_THAT(
        Texts(document,
              u"/FDT/DocumentVariables/DocumentVariables/DocumentVariables[@fdt:name='Transfer function']/"
              u"DocumentVariable/@fdt:display"),
        ElementsAre("inverse"));
    // The text comes back just as it was set, so it was escaped exactly once.
    EXPECT_THAT(Texts(document, u"//DocumentVariable[@fdt:name='HART long tag']/@fdt:display"),
                ElementsAre("<A&B>"));
    EXPECT_THAT(Texts(document, u"//DocumentVariables[@fdt:name='Table']/DocumentVariable/@fdt:name"),
                ElementsAre("Number of table points", "Table point 1 input", "Table point 1 output",
                            "Table point 2 input", "Table point 3 input", "Table point 3 output"));
    EXPECT_THAT(Texts(document, u"//DocumentVariable[@fdt:name='Upper sensor limit']/@fdt:display"),
                ElementsAre("1.000 bar"));
    // The double slash also finds the name of the group itself, so a single variable is left in
    // it.
    EXPECT_THAT(
        Texts(document, u"/FDT/DocumentVariables/DocumentVariables[@fdt:name='Display module']//@fdt:name"),
        ElementsAre("Display module", "Display module present"));

    // The call succeeds with an empty document, unlike function 7, which is answered with S_FALSE.
    EXPECT_EQ(Document(3).Length(), 0u) << "not printable";
    Document(7, S_FALSE);
}

TEST_F(DeviceDocuments, NewDataSetIsValid) {
    for (const int deviceType : {kDn7, kDv7}) {
        Configure(deviceType);
        // Starts as false, so Verify has to set it.
        VARIANT_BOOL valid = VARIANT_FALSE;
        EXPECT_EQ(dtm.As<IDtmDiagnosis>()->Verify(&valid), S_OK);
        EXPECT_EQ(valid, VARIANT_TRUE);
    }
}

TEST_F(DeviceDocuments, DocumentationOfADv7HasNoVariables) {
    Configure(kDv7);
    // Any setting but the icon path: the document is given, and a blank stands for the path of the
    // picture.
    SetFileSetting("Tervin Dn7/Dv7 DTM", "LoggingPath", "");
    const CComBSTR document = Document(2);
    EXPECT_THAT(Texts(document, u"//DocumentVariables/@fdt:name"), ElementsAre("Device Parameters"));
    EXPECT_THAT(Texts(document, u"//GraphicReference/@path"), ElementsAre(" "));
}

TEST_F(DeviceDocuments, ValuesAreShownAsTheirParametersWant) {
    Configure();
    SetParamValueInt(parameters, 2, 221);
    // Packs the bytes into a safe array. The variant owns it and frees it along with itself.
    const auto bytes = [](std::vector<BYTE> content) {
        CComVariant value;
        value.vt = VT_ARRAY | VT_UI1;
        value.parray = SafeArrayCreateVector(VT_UI1, 0, static_cast<ULONG>(content.size()));
        for (LONG n = 0; n < static_cast<LONG>(content.size()); ++n)
            SafeArrayPutElement(value.parray, &n, &content[static_cast<size_t>(n)]);
        return value;
    };
    // 846 is a date of day, month and years since 1900: 5, 3, 119 is 05-03-2019. If the third byte
    // is missing, the year is 1900. Numbers are rounded to the decimals of their parameter, so
    // 1.26 becomes 1.3.
    const struct {
        DWORD id;
        CComVariant value;
        const char* text;
    } cases[] = {
        {284, 1.23456f, "1.23"},  // as many decimals as 221 says
        {298, 1.26f, "1.3"},
        {348, 12.345f, "12.35"},
        {412, 4.0f, "4.000"},
        {846, bytes({5, 3, 119}), "05-03-2019"},
        {846, bytes({25, 10}), "25-10-1900"},
        {247, DWORD{1234}, "1234 Hours"},
        {286, BYTE{7}, "bar"},
        {829, u"a<b", "a&lt;b"},
    };
    for (const auto& [id, value, text] : cases) EXPECT_EQ(Text(id, value), text) << id;
    // 16 decimals are not taken at their word. The text falls back to three, and 1.23456 becomes
    // 1.235.
    SetParamValueInt(parameters, 16, 221);
    EXPECT_EQ(Text(284, 1.23456f), "1.235") << "a senseless number of decimals";
}
