// Functions that an installation adds to those of the library.

#include <fstream>

#include "tests/habits/every_device_fixture.h"
#include "toolkit/functions/FunctionMenu.h"

using testing::ElementsAre;

namespace {

// Tests the functions that settings add to a library's menu. Describe writes the settings,
// Configure brings up the DTM, and then Added reads the function list while UserInterfaceOf asks
// for the control behind a number. The settings have to be written before Configure, as the test
// does.
constexpr LONG kEnglish = 1033, kGerman = 1031;

class Functions : public EveryDevice {
protected:
    // For all libraries: each reads its own.
    static void Describe(const std::string& function, const char* name, const std::string& text) {
        // The text is stored with its closing zero, hence one byte more than its length: 14 for
        // "Plant.Archive".
        for (const char* product : {"Tervin Dn7/Dv7 DTM", "TervinDq7LevelDTM", "TervinDq7DTM"})
            SetSetting(product + ("\\Functions\\" + function), name, REG_SZ, {text.c_str(), text.size() + 1});
    }
    static void Describe(const std::string& function, const char* name, DWORD number) {
        // The value is handed over as the raw bytes of the DWORD, not as digits.
        const std::string_view data(reinterpret_cast<const char*>(&number), sizeof number);
        for (const char* product : {"Tervin Dn7/Dv7 DTM", "TervinDq7LevelDTM", "TervinDq7DTM"})
            SetSetting(product + ("\\Functions\\" + function), name, REG_DWORD, data);
    }
    // Those that the library lacks, as "id name|label|help|has a window|printable|resizable|enabled".
    std::vector<std::string> Added(LONG language) {
        // The language is set first, because the labels in the list follow it.
        VARIANT_BOOL done = VARIANT_FALSE;
        dtm.dtm->SetLanguage(language, &done);
        CComBSTR text;
        dtm.dtm->GetFunctions(CComBSTR(u"<?xml version=\"1.0\"?><FDT operationPhase=\"runtime\"/>"), &text);
        CComPtr<IXMLDOMDocument2> document;
        CComPtr<IXMLDOMNodeList> functions;
        // A failure becomes a line of its own, so the comparison in the test shows the text that
        // could not be read.
        if (!TryCreateXmlDocument(text, &document) ||
            document->selectNodes(CComBSTR(u"FDT/Functions/Function"), &functions) != S_OK)
            return {"no document: " + ToUtf8(text.View())};
        std::vector<std::string> added;
        CComPtr<IXMLDOMNode> function;
        while (functions->nextNode(&function) == S_OK) {
            std::string& line = added.emplace_back();
            for (const char16_t* value : {u"@functionId", u"@fdt:name", u"@label", u"@help", u"@hasGUI",
                                          u"@printable", u"@resizable", u"Status/@enabled"}) {
                CComBSTR part;
                GetXmlNodeText(&part, function, value);
                // An empty value keeps its place between the bars: Trend has no help and therefore
                // shows two bars in a row.
                line += (line.empty() ? "" : "|") + ToUtf8(part.View());
            }
        }
        return added;
    }
    std::string UserInterfaceOf(LONG function) {
        CComBSTR progId;
        dtm.As<IDtmActiveXInformation>()->GetActiveXProgId(CreateFunctionCallDoc(function), &progId);
        return ToUtf8(progId.View());
    }
};

}  // namespace

TEST_P(Functions, OfTheInstallationFollowThoseOfTheLibrary) {
    // The process id keeps test processes that run side by side from sharing one file.
    const std::string texts = testing::TempDir() + "function_texts_" + std::to_string(getpid());
    // The text is a template in printf style, so the doubled percent sign is shown as one. The
    // unnamed stream closes at the end of the statement, and the file is complete before the DTM
    // reads it.
    std::ofstream(texts) << "<Function id=\"%d\"><Label><locale code=\"en\">Trend, 100 %%</locale>"
                            "<locale code=\"de\">Verlauf für <![CDATA[R&D]]></locale></Label></Function>";
    Describe("Archive", "ProgID", "Plant.Archive");
    Describe("Archive", "Help", "\"R&D\" <für alle>");
    Describe("Archive", "Printable", 1);
    Describe("Archive", "Resizeable", 0);
    Describe("Hidden", "ProgID", "Plant.Hidden");
    Describe("Hidden", "Concealed", 1);
    // Without a ProgID the entry gets no number: Hidden is 5 and Service, the next one, is already
    // 6.
    Describe("Incomplete", "Label", "It names no user interface");
    Describe("Service", "ProgID", "Plant.Service");
    Describe("Service", "OperationPhase", 8);
    Describe("Trend", "ProgID", "Plant.Trend");
    Describe("Trend", "Label", "The template has another");
    Describe("Trend", "Translation", texts);
    Describe("Trend", "FunctionType", 1);
    Configure();
    const char* archive = "4|Archive|Archive|\"R&D\" <für alle>|1|1|0|1";
    EXPECT_THAT(Added(kEnglish), ElementsAre(archive, "7|Trend|Trend, 100 %||0|0|1|1"));
    EXPECT_THAT(Added(kGerman), ElementsAre(archive, "7|Trend|Verlauf für R&D||0|0|1|1"));
    // Hidden and Service are missing from the list above, yet they keep their numbers and can be
    // asked for. 8 is beyond the last one and gives an empty text.
    for (const auto& [function, control] : {std::pair{4, "Plant.Archive"},
                                            {5, "Plant.Hidden"},
                                            {6, "Plant.Service"},
                                            {7, "Plant.Trend"},
                                            {8, ""}})
        EXPECT_EQ(UserInterfaceOf(function), control);
    std::filesystem::remove(texts);
}

FOR_EVERY_DEVICE(Functions);
