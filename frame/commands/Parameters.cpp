// The data set of a DTM, as people read and change it.

#include <algorithm>

#include "frame/DataAccess.h"
#include "frame/Documents.h"
#include "frame/ReplaceFile.h"
#include "frame/Table.h"
#include "frame/commands/Command.h"

namespace {

// Only the first word counts, and without one everything matches. Both sides are put in upper
// case, so "temp" finds "Upper Temperature".
bool Matches(const std::string& text, Words words) {
    return words.empty() || ToUpper(text).find(ToUpper(words[0])) != std::string::npos;
}

// The groups below `node` with their variables; groups that hold none of the wanted ones are left out.
void AddGroups(Table& table, IXMLDOMNode* node, const std::string& path, Words words) {
    for (const auto& group : SelectNodes(node, u"DocumentVariables")) {
        const std::string title = path + SelectText(group, u"@fdt:name");
        bool titled = false;
        for (const auto& variable : SelectNodes(group, u"DocumentVariable")) {
            const std::string name = SelectText(variable, u"@fdt:name");
            if (!Matches(name, words)) continue;
            // The title waits for the first variable that matches. std::exchange gives the old
            // value of the flag, so the title is added just once.
            if (!std::exchange(titled, true)) table.AddTitle(title);
            table.Add({"  " + name, DisplayOf(variable)});
        }
        // Runs whether or not this group got a title: a match further down still appears, under
        // its whole path, such as "Device / Sensor".
        AddGroups(table, group, title + " / ", words);
    }
}

std::string Parameters(Session& session, Words words) {
    const auto document = PrintDataSet(session.frame.Current());
    Table table;
    // The outermost groups only give the starting point. AddGroups looks at the groups inside
    // them, so their own names stand in no title.
    for (const auto& all : SelectNodes(document, u"FDT/DocumentVariables")) AddGroups(table, all, "", words);
    const std::string text = table.Text();
    // An empty table has two causes, and the presence of a word tells which message fits.
    if (!text.empty()) return text;
    return words.empty() ? "the DTM prints no values of this device; \"values\" lists them"
                         : "nothing that the DTM prints has \"" + words[0] + "\" in its name";
}

std::string Values(Session& session, Words words) {
    Table table;
    for (const Parameter& parameter : ReadDataSet(session.frame.Current())) {
        // The number of a parameter is shown but not searched.
        if (Matches(parameter.key, words) || Matches(parameter.name, words))
            table.Add({parameter.id, parameter.key, parameter.name, parameter.value});
    }
    return table.Text();
}

constexpr Command kCommands[] = {
    {"parameters", "[TEXT]", "show the data set with units and texts, or what has TEXT in its name",
     Parameters},
    {"values", "[TEXT]", "list all stored values with their numbers and keys, as the DTM keeps them", Values},
    {"get", "NAME",
     "the stored value of a parameter; NAME may also be its number or key, as \"values\" lists them",
     [](Session& session, Words words) { return ReadItem(session.frame.Current(), words[0]); }, true},
    {"set", "NAME VALUE",
     "change it; VALUE may also be the text of a list's choice, or a date as it is shown",
     [](Session& session, Words words) { return WriteItem(session.frame.Current(), words[0], words[1]); }},
    {"read", "NAME", "read a value from the device",
     [](Session& session, Words words) { return ReadDeviceItem(session.frame.Current(), words[0]); }},
    {"write", "NAME VALUE", "write a value to the device",
     [](Session& session, Words words) {
         return WriteDeviceItem(session.frame.Current(), words[0], words[1]);
     }},
    {"export", "FILE", "write the DTM's own export document",
     [](Session& session, Words words) {
         // The document is complete before ReplaceFile is entered, so an export that throws leaves
         // the file as it was. ReplaceFile reports by its return value: an empty text is success.
         const std::string failure =
             ReplaceFile(words[0], ToUtf8(ExportDataSet(session.frame.Current()).View()));
         if (!failure.empty()) throw Refused("the file \"" + words[0] + "\" cannot be written: " + failure);
         return std::string();
     }},
    {"import", "FILE", "take the values of such a document",
     [](Session& session, Words words) {
         const std::string document = TextOfFile(words[0]);
         // The result is dropped; the call serves to refuse a file that does not parse before
         // ImportDataSet hands anything over.
         ParseDocument(CComBSTR(document), "the file \"" + words[0] + "\"");  // the DTM would say less
         ImportDataSet(session.frame.Current(), document);
         return std::string();
     }},
};

}  // namespace

const CommandGroup kParameterCommands{"Parameters", kCommands};
