// The texts that ship with the DTM: whether they fit the device's tables, and whether the DTM speaks them.

#include <algorithm>
#include <cstring>

#include "tests/dn7/device_fixture.h"
#include "toolkit/include/ToolkitMessages.h"
#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/include/qoFDT_ValueLists.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// Windows language ids keep the primary language in their low ten bits: 1031 is 0x407 and 3079,
// used further down, is 0xC07, so both are German (7) and differ only in the country.
constexpr LONG kEnglishId = 1033, kGermanId = 1031;

const DeviceDescription& description = dn7::Description();

// Evaluates the path relative to the given node and keeps a reference to each match, in the order
// of the list. A path that cannot be evaluated fails the test and yields an empty vector, so loops
// over the result simply do nothing.
std::vector<CComPtr<IXMLDOMNode>> Select(IXMLDOMNode* from, const char* path) {
    CComPtr<IXMLDOMNodeList> nodes;
    EXPECT_EQ(from->selectNodes(CComBSTR(path), &nodes), S_OK) << path;
    std::vector<CComPtr<IXMLDOMNode>> found;
    CComPtr<IXMLDOMNode> node;
    while (nodes && nodes->nextNode(&node) == S_OK) found.push_back(node);
    return found;
}

std::string TextOf(IXMLDOMNode* node) {
    CComBSTR text;
    node->get_text(&text);
    return ToUtf8(text.View());
}

// The set drops duplicates and sorts, so results can be compared without regard to their order in
// the document. Without a match it is empty, so callers that dereference begin() rely on the
// attribute being there.
std::set<std::string> TextsOf(IXMLDOMNode* from, const char* path) {
    std::set<std::string> texts;
    for (IXMLDOMNode* node : Select(from, path)) texts.insert(TextOf(node));
    return texts;
}

std::string MarkupOf(IXMLDOMNode* node) {
    CComBSTR xml;
    node->get_xml(&xml);
    return ToUtf8(xml.View());
}

// "%s" and the like, in their order.
std::string PlacesIn(const std::string& text) {
    std::string places;
    // "%d of %s, 50 %" gives "%d%s": a sign counts only with a letter or digit behind it. For a
    // sign at the very end c_str() supplies the terminating zero, which is neither. The cast is
    // needed because isalnum must not get the negative values that bytes of UTF-8 text can have.
    for (size_t at = text.find('%'); at != text.npos; at = text.find('%', at + 1)) {
        if (isalnum(static_cast<unsigned char>(text.c_str()[at + 1]))) places += text.substr(at, 2);
    }
    return places;
}

// The values of a parameter's enumeration, on all device types.
std::set<std::string> ValuesOf(DWORD id) {
    std::set<std::string> values;
    const auto add = [&](const tables::Choices& choices) {
        for (const tables::Choice& choice : choices) values.insert(std::to_string(choice.value));
    };
    // The id must be known to the description, as the result of Find is dereferenced unchecked;
    // FitsTheTables asserts that before it calls.
    const tables::Parameter::Details& details = description.Find(id)->row->details;
    add(details.choices);
    add(details.bits);
    for (const tables::Variant& variant : description.Tables().variants) {
        // A setup row covers count consecutive parameters: with parameter 100 and count 3 it holds
        // for 100, 101 and 102. Its choices join those of the parameter itself, because the file
        // has one enumeration for all device types.
        for (const tables::Setup& row : variant.setup)
            if (id >= row.parameter && id < row.parameter + row.count) add(row.choices);
    }
    return values;
}

}  // namespace

// Switches the language of a live DTM and reads names and labels back through its parameter
// interface, as a frame or page would see them. Nothing is cached here: each call asks the DTM
// again, so the same helper can be used before and after a change of language.
class Translation : public Dn7Test {
protected:
    bool Speak(LONG language) {
        VARIANT_BOOL done = VARIANT_FALSE;
        // The call can succeed and still report through the flag that the language was not taken;
        // both have to agree.
        return dtm.dtm->SetLanguage(language, &done) == S_OK && done;
    }
    CComVariant Attribute(DWORD id, DWORD attribute) {
        CComVariant value;
        dtm.As<IqoFdtParameterInfo>()->GetParameterAttribute(CComVariant(id), CComVariant(attribute), &value);
        return value;
    }
    std::string Name(DWORD id) { return ToUtf8(ViewOf(Attribute(id, PA_NAME).bstrVal)); }
    std::string Label(DWORD id, LONG value) {
        LONG index = 0;
        CComBSTR label;
        FindEnumEntryByValue(Attribute(id, PA_ENUM_RANGE), value, &index, &label);
        return ToUtf8(label.View());
    }
};

// Examines the translation file by itself, loaded as plain XML, against the tables compiled into
// the library. These tests do not go through the DTM's own reading of the file.
class TranslationFile : public Translation {
protected:
    TranslationFile() {
        VARIANT_BOOL loaded = VARIANT_FALSE;
        EXPECT_EQ(file.CoCreateInstance(CLSID_DOMDocument), S_OK);
        constexpr char kPath[] = LIBRARY_FOLDER "/Tervin_Dn7_Dv7_Translation.xml";
        // load() returns S_FALSE for a document that cannot be parsed, so comparing with S_OK also
        // catches malformed XML.
        EXPECT_EQ(file->load(CComVariant(kPath), &loaded), S_OK);
    }
    ~TranslationFile() override { file.Release(); }

    // No element twice, every text in both languages and with the same places to fill.
    static void CheckTexts(IXMLDOMNode* element) {
        // Works down the tree: locale children are collected for the element they belong to, other
        // children are checked by a call of their own. All three sets therefore cover the direct
        // children of one element only, and the same tag may appear again under another parent.
        std::set<std::string> seen, languages, places;
        for (IXMLDOMNode* child : Select(element, "*")) {
            // Up to the first '>' is the start tag with its attributes. Siblings count as the same
            // element if that part is equal, whatever they contain, so a container without
            // attributes may appear once per parent.
            const std::string xml = MarkupOf(child), start = xml.substr(0, xml.find('>'));
            EXPECT_TRUE(seen.insert(start).second) << "twice: " << start;
            if (start.starts_with("<locale ")) {
                languages.merge(TextsOf(child, "@code"));
                // Texts without places add an empty string, so a pair without any still gives a
                // set of one. "%s" in one language and nothing in the other gives two, and so does
                // a different order such as "%s%d" against "%d%s".
                places.insert(PlacesIn(TextOf(child)));
                EXPECT_NE(TextOf(child), "") << MarkupOf(element);
            } else {
                CheckTexts(child);
            }
        }
        // An element without locale children is a mere container and has nothing to compare.
        if (languages.empty()) return;
        // The set is sorted, hence "de" before "en" whatever their order in the file.
        EXPECT_THAT(languages, ElementsAre("de", "en")) << MarkupOf(element);
        EXPECT_EQ(places.size(), 1u) << MarkupOf(element);
    }

    CComPtr<IXMLDOMDocument2> file;
};

TEST_F(TranslationFile, HasEveryTextInBothLanguages) {
    CComPtr<IXMLDOMElement> root;
    ASSERT_EQ(file->get_documentElement(&root), S_OK);
    CheckTexts(root);
}

TEST_F(TranslationFile, FitsTheTables) {
    std::map<std::string, std::set<std::string>> entries;  // of the parameters that refer to an enumeration
    for (IXMLDOMNode* parameter : Select(file, "localization/DTM/ParameterList/Parameter")) {
        const DWORD id = std::stoul(*TextsOf(parameter, "@parId").begin());
        // Has to come before ValuesOf, which dereferences what Find returns.
        ASSERT_TRUE(description.Find(id)) << id;
        // Several parameters may refer to one enumeration; it then needs the values of all of
        // them, so the sets are merged under its name.
        for (const std::string& name : TextsOf(parameter, "Enumeration/@idRef"))
            entries[name].merge(ValuesOf(id));
    }
    std::map<std::string, std::set<std::string>> defined;
    for (IXMLDOMNode* enumeration : Select(file, "localization/DTM/EnumerationList/Enumeration"))
        defined[*TextsOf(enumeration, "@id").begin()] = TextsOf(enumeration, "EnumerationEntry/@id");
    // Equality works in both directions: an entry missing from the file fails, and so does one
    // that no device type has, or an enumeration that no parameter refers to. Values are compared
    // as decimal strings.
    EXPECT_EQ(defined, entries);

    std::set<std::string> functions, texts;
    for (const tables::Function& function : description.Tables().functions)
        functions.insert(std::to_string(function.id));
    EXPECT_EQ(TextsOf(file, "localization/DTM/FunctionList/Function/@id"), functions);
    // Message ids come from the engine's texts, the device's texts and the response texts. An id
    // that occurs in more than one of them counts once, and the file must hold exactly their
    // union.
    const std::span<const ResourceString> textTables[] = {EngineTexts(), description.Tables().texts};
    for (const std::span<const ResourceString> table : textTables)
        for (const ResourceString& text : table) texts.insert(std::to_string(text.id));
    for (const tables::ResponseText& text : description.Tables().responseTexts)
        texts.insert(std::to_string(text.text));
    EXPECT_EQ(TextsOf(file, "localization/UserMessages/Message/@resId"), texts);

    for (IXMLDOMNode* message : Select(file, "localization/ToolkitMessages/Message")) {
        // Asked without a DTM, the toolkit has no translation to consult. The file's English
        // wording must equal that text; messages which the file leaves out are not reported here.
        const CComBSTR builtIn = GetToolkitMessage(nullptr, std::stol(*TextsOf(message, "@id").begin()));
        EXPECT_EQ(TextOf(Select(message, "locale[@code = \"en\"]").front()), ToUtf8(builtIn.View()));
    }

    // What is printed has a name.
    const std::set<std::string> named =
        TextsOf(file, "localization/DTM/ParameterList/Parameter[Name]/@parId");
    // Each device type has document groups of its own, so a parameter printed for just one of them
    // needs a name too.
    for (const tables::Variant& variant : description.Tables().variants) {
        for (const tables::DocumentGroup& group : variant.documentation)
            for (const DWORD id : group.parameters) EXPECT_TRUE(named.contains(std::to_string(id))) << id;
    }
}

// Of two pages with one title the later takes the other's place in the tree. A control without text of its
// own shows the name that the library gives it.
TEST_F(TranslationFile, NamesEveryPageAndItsControls) {
    // Keyed by language and title together, as in "enDamping", so that an English title may equal
    // a German one. The value is the page that had the title first.
    std::map<std::string, std::string> titles;
    for (const pages::PageEntry& entry : dn7::PageClasses()) {
        const pages::PageDef& page = *entry.page;
        if (entry.position < 0) continue;
        // The file finds a page by its class name. Without a description that is the page's word
        // with " Ctrl" appended.
        const std::string name = page.description ? page.description : std::string(page.word) + " Ctrl";
        const std::string path = "localization/ActiveXList/ActiveX[@classname = \"" + name + "\"]";
        for (const char* language : {"en", "de"}) {
            const auto title = Select(file, (path + "/Title/locale[@code = \"" + language + "\"]").c_str());
            // Exactly one title per language; the assertion also guards the front() below.
            ASSERT_EQ(title.size(), 1u) << name;
            // emplace leaves an existing entry alone and returns it, which lets the failure name
            // the page that already has this title.
            const auto [other, isNew] = titles.emplace(language + TextOf(title.front()), name);
            EXPECT_TRUE(isNew) << name << " has the title of " << other->second;
        }

        std::set<std::string> known = TextsOf(file, (path + "/Control/@name").c_str());
        for (const pages::ControlRow& row : page.dialog) {
            for (const DialogItem& item : std::span(row.items, static_cast<size_t>(row.count))) {
                if (std::strlen(item.text) < 4) continue;  // "X12" and "mA" are the same everywhere
                // The dialog knows its controls by number, the file by name; the page's name table
                // links the two. An item with visible text but no name there could not be
                // translated at all.
                const auto control = std::ranges::find(page.names, item.id, &pages::ControlName::control);
                ASSERT_NE(control, page.names.end()) << name << ' ' << item.id;
                EXPECT_TRUE(known.contains(control->name)) << name << ' ' << control->name;
            }
        }
    }
}

// Who picks a text must get the value that he means.
TEST_F(Translation, TellsParametersAndChoicesApart) {
    Configure();
    for (const LONG language : {kEnglishId, kGermanId}) {
        ASSERT_TRUE(Speak(language));
        // Built anew for each language. The built-in names go in first, so a translated name that
        // equals the built-in name of a different parameter is found as well.
        std::map<std::string, std::u16string> parameters;  // what a name stands for; the built-in ones stay
        for (const DeviceDescription::Parameter& parameter : description.Parameters())
            parameters.emplace(ToUtf8(parameter.name), parameter.name);
        for (const DeviceDescription::Parameter& parameter : description.Parameters()) {
            // emplace returns the entry that was there before, if any. If "Range" already stands
            // for parameter A and B is now called "Range" too, the entry still holds A's built-in
            // name and the comparison fails. Parameters that share a built-in name may share the
            // translation.
            const auto same = parameters.emplace(Name(parameter.id), parameter.name).first;
            EXPECT_EQ(same->second, parameter.name) << same->first;

            // The same check within one parameter: a label may occur again only for the same
            // built-in text. Choices and bits share the map, so they must not clash with each
            // other either.
            std::map<std::string, std::string> meanings;
            const tables::Parameter::Details& details = parameter.row->details;
            for (const tables::Choices& choices : {details.choices, details.bits}) {
                for (const tables::Choice& choice : choices) {
                    const std::string label = Label(parameter.id, choice.value);
                    EXPECT_EQ(meanings.emplace(label, choice.text).first->second, choice.text)
                        << parameter.id << ' ' << label;
                }
            }
        }
    }
}

TEST_F(Translation, IsSpoken) {
    Configure();
    EXPECT_THAT(frame->Take(), Not(Contains(HasSubstr("translation file"))));
    // Fetches the menu document anew on each call, so it shows the language that was chosen last.
    const auto functions = [&] {
        const CComBSTR phase(
            u"<?xml version=\"1.0\"?><FDT xmlns=\"x-schema:FDTOperationPhaseSchema.xml\" "
            u"operationPhase=\"runtime\"/>");
        CComBSTR menu;
        EXPECT_EQ(dtm.dtm->GetFunctions(phase, &menu), S_OK);
        return ToUtf8(menu.View());
    };
    constexpr DWORD kDisplayLanguage = 213, kDamping = 298, kAlarmCurrent = 858;

    // No texts are filed under 3079 itself; the ones for "de" have to serve.
    ASSERT_TRUE(Speak(3079)) << "German of Austria";
    EXPECT_THAT(functions(), HasSubstr("\"Offline-Parametrierung\""));
    EXPECT_EQ(Name(kDamping), "Dämpfung");
    // The number inside the label follows the language too: decimal comma here, decimal point in
    // the English label below.
    EXPECT_EQ(Label(kAlarmCurrent, 0), "hoch (>21,0 mA)");
    EXPECT_EQ(GetToolkitMessage(dtm.dtm, 3001),
              u"Es bestehen aktive Verbindungen zum DTM.\nSollen sie jetzt beendet werden?");
    // Pages would show it as a tip.
    EXPECT_EQ(SysStringLen(Attribute(kAlarmCurrent, PA_DESCRIPTION).bstrVal), 0u);
    // Where other devices keep the name of a file
    EXPECT_EQ(GetParamValueInt(parameters, kDisplayLanguage), 0);

    // Going back must replace the German texts everywhere they were seen above: in the menu, in
    // names and in labels.
    ASSERT_TRUE(Speak(kEnglishId));
    EXPECT_THAT(functions(), HasSubstr("\"Offline Parameterization\""));
    EXPECT_EQ(Name(kDamping), "Damping");
    EXPECT_EQ(Label(kAlarmCurrent, 0), "high (>21.0 mA)");
}

// A Dv7 gets its own choices when it is configured, after the language was chosen.
TEST_F(Translation, HoldsForTheChoicesOfTheDeviceType) {
    constexpr DWORD kMainValue = 225;
    // The steps are taken one by one instead of through Configure(), because the language has to
    // be chosen between the device type and Config().
    ASSERT_TRUE(dtm.Create() && dtm.InitNew() && dtm.Environment2() && dtm.ChooseDeviceType(kDv7));
    ASSERT_TRUE(Speak(kGermanId));
    ASSERT_TRUE(dtm.Config());
    EXPECT_EQ(Label(kMainValue, 16), "Temperatur");
    // The choices are in place by now, so this covers the other order: a change of language after
    // the configuration.
    ASSERT_TRUE(Speak(kEnglishId));
    EXPECT_EQ(Label(kMainValue, 16), "Temperature");
}
