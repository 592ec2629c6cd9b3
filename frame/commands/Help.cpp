// What a new user reads first.

#include <algorithm>

#include "frame/Table.h"
#include "frame/commands/Command.h"

namespace {

constexpr const CommandGroup* kUsual[] = {&kProjectCommands, &kDeviceCommands, &kParameterCommands,
                                          &kWindowCommands};

// Last, where the terminal shows it.
constexpr char kFirstSteps[] = R"(
From nothing to a transmitter that is changed, downloaded and saved:
  create PT-1 TervinDn7DTM.Tervin_Dn7   a DTM for it; "create PT-1" alone says which there are
  plug Dn7                              a simulated transmitter on its line; "plug" alone says which there are
  connect
  upload
  parameters range                      what the data set says of the range; alone it shows all
  set "Upper range value" 10            names with blanks stand in quotes
  download
  save my.project                       "load my.project" brings it back
The same with the mouse: "desktop" and "open 3" after "connect", where Apply writes to the transmitter.
Up brings the last command back, Ctrl-C cancels what runs, "quit" ends.)";

bool Contains(std::string_view text, const std::string& word) {
    return ToUpper(text).find(ToUpper(word)) != std::string::npos;
}

// Those of the group with the word in their name, or all when it stands in the title.
void Describe(const CommandGroup& group, const std::string& word, std::string& text) {
    Table table;
    for (const Command& command : group.commands)
        if (Contains(group.title, word) || Contains(command.name, word))
            table.Add({"  " + std::string(command.name) + " " + std::string(command.arguments),
                       std::string(command.help)});
    if (!table.Empty()) text += (text.empty() ? "" : "\n\n") + std::string(group.title) + "\n" + table.Text();
}

}  // namespace

std::string Help(Session&, Words words) {
    std::string text;
    if (!words.empty()) {
        const std::string word = words[0] == "all" ? "" : words[0];
        for (const CommandGroup* group : CommandGroups()) Describe(*group, word, text);
        return text.empty() ? "there is no such command; \"help all\" lists them" : text;
    }
    std::string more;
    for (const CommandGroup* group : CommandGroups()) {
        if (std::ranges::count(kUsual, group))
            Describe(*group, "", text);
        else
            more += (more.empty() ? "" : ", ") + std::string(group->title);
    }
    return text + "\n\nMore, by \"help WORD\" or \"help all\": " + more + "\n" + kFirstSteps;
}
