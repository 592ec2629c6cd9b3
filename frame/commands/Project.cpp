// Whole instances and the project file.

#include <algorithm>

#include "frame/Documents.h"
#include "frame/HiddenFrame.h"
#include "frame/Libraries.h"
#include "frame/ProjectFile.h"
#include "frame/Table.h"
#include "frame/commands/Command.h"
#include "frame/windows/Patience.h"

namespace {

namespace fs = std::filesystem;

constexpr char kUserLevel[] = "maintenance";

// Releases an instance with which something went wrong on the way.
void Bring(Session& session, Instance& instance, void (*steps)(Instance& instance, Words words),
           Words words) {
    // The steps are a plain function pointer, so the lambdas given here cannot capture; what they
    // need comes through the words or the instance. Abandon comes before Remove, after which the
    // reference may point to nothing. The bare throw passes the error on unchanged.
    try {
        steps(instance, words);
    } catch (...) {
        instance.Abandon();
        session.frame.Remove(instance);
        throw;
    }
}

// Looks only at the instances that could not be loaded. Save writes them to the file beside the
// running ones, so the name would stand there twice.
void NeedNewName(const Session& session, const std::string& name) {
    if (std::ranges::count(session.frame.unloaded, name, &UnloadedInstance::name))
        throw Refused("there is an instance \"" + name + "\" that could not be loaded: delete it first");
}

// The DTMs with their device types, for people.
std::string DescribeChoice() {
    Table table;
    for (const DtmClass& each : RegisteredDtms()) {
        std::string types;
        // Each DTM gets a hidden frame of its own, inside the try: one that refuses shows its
        // reason in place of its types, and the list goes on with the next.
        try {
            HiddenFrame hidden;
            for (const std::string& type : hidden.DeviceTypes(each.progId))
                types += (types.empty() ? "\"" : ", \"") + type + "\"";
        } catch (const Refused& refused) {
            types = refused.what();
        }
        table.Add({"  " + each.progId, types});
    }
    return table.Empty() ? "no DTM is registered: \"register\" its library first"
                         : "there are these DTMs, each with its device types:\n" + table.Text();
}

std::string Create(Session& session, Words words) {
    NeedNewName(session, words[0]);
    CLSID clsid;
    // The size is tested first, so words[1] is read only when it exists. The CLSID itself is not
    // used; the lookup just finds out whether the name is registered before an instance is added.
    if (words.size() < 2 || FAILED(CLSIDFromProgID(ToUtf16(words[1]).c_str(), &clsid)))
        throw Refused((words.size() < 2 ? "name the DTM; " : "there is no DTM \"" + words[1] + "\"; ") +
                      DescribeChoice());
    // The name serves as system tag too. A twin has a name of its own but shares the tag of its
    // original.
    Instance& instance = session.frame.Add(words[0], words[0], words[1]);
    Bring(
        session, instance,
        [](Instance& each, Words arguments) {
            each.InitNew();
            each.Environment();
            each.ChooseDeviceType(arguments.size() > 2 ? arguments[2] : "");
            each.Configure(kUserLevel);
        },
        words);
    return {};
}

// Gives an instance its stored data set, and makes it ready for work.
Instance& Restore(Session& session, const StoredInstance& stored) {
    Instance& instance = session.frame.Add(stored.name, stored.systemTag, stored.progId);
    // Must stand before Bring: the lambda cannot capture the stored instance and loads from this
    // one.
    instance.dataSet = stored.dataSet;
    Bring(session, instance,
          [](Instance& each, Words) {
              each.Load(Bytes(each.dataSet));
              each.Environment();
              each.Configure(kUserLevel);
          },
          {});
    instance.hasSettings = stored.hasSettings;
    return instance;
}

std::string Twin(Session& session, Words words) {
    NeedNewName(session, words[0]);
    Instance& original = session.frame.Current();
    // Braces evaluate from left to right, so hasSettings is read after Save(). The twin starts
    // with what Save() gives now, not with what the project file has.
    Restore(session, {words[0], original.systemTag, original.progId, original.Save(), original.hasSettings});
    return {};
}

std::string Count(size_t number) {
    return std::to_string(number) + (number == 1 ? " instance" : " instances");
}

void AddLine(std::string& list, const std::string& name, const std::string& why) {
    list += "\n  " + name + ": " + why;
}

// Without anything in it, or no file at all.
bool IsEmpty(const std::string& path) {
    // With the error_code neither call throws for a path it cannot look at. A directory counts as
    // empty too; a file whose size cannot be read does not, as is_empty then gives false.
    std::error_code ignored;
    return !fs::is_regular_file(path, ignored) || fs::is_empty(path, ignored);
}

void Remember(Frame& frame, const std::string& path, size_t hash) {
    // canonical throws for a path that does not exist, hence the test. It gives one key to
    // different spellings of a path, such as "a" and "./a". An empty file needs no entry, since
    // MayReplace lets it go unasked.
    if (!IsEmpty(path)) frame.projectFiles[fs::canonical(path)] = hash;
}

// What is in no project of this run may be nowhere else.
bool MayReplace(const Session& session, const std::string& path) {
    if (IsEmpty(path)) return true;
    const auto& files = session.frame.projectFiles;
    const auto known = files.find(fs::canonical(path));
    // Content that is still the same is replaced without a question. std::hash promises equal
    // values only within one run of the program, so these hashes must not be stored for a later
    // one.
    if (known != files.end() && known->second == std::hash<std::string>()(TextOfFile(path))) return true;
    return Agrees(session,
                  "\"" + path +
                      (known == files.end() ? "\" exists, and was neither loaded nor saved in this run."
                                            : "\" has changed since it was loaded or saved here."),
                  "Replace it?");
}

// Also when it cannot be told.
bool HoldsInstances(const std::string& path) {
    if (IsEmpty(path)) return false;
    try {
        const Project project = ReadProjectFile(path);
        // Damaged and missing entries count as well: an empty project written over them would lose
        // what is left.
        return !project.instances.empty() || !project.damaged.empty() || project.missing;
    } catch (const std::exception&) {
        return true;
    }
}

// One that cannot be saved now goes as it was saved last.
std::string Save(Session& session, Words words) {
    Frame& frame = session.frame;
    // auto makes a copy, so the loops go on over the same instances even if the frame's list
    // changes meanwhile.
    const auto instances = frame.Instances();
    for (const auto& instance : instances) WaitForClosed(frame, *instance);
    std::vector<StoredInstance> stored;
    std::string failures;
    for (const auto& instance : instances) {
        // Only Refused is collected; any other error ends the command before the file is touched.
        try {
            instance->Save();
        } catch (const Refused& refused) {
            AddLine(failures, instance->name,
                    refused.what() + std::string(instance->dataSet.empty()
                                                     ? "; it is not in the file"
                                                     : "; the file has what it saved last"));
        }
        if (!instance->dataSet.empty())
            stored.push_back({instance->name, instance->systemTag, instance->progId, instance->dataSet,
                              instance->hasSettings});
    }
    const bool hasNothing = stored.empty() && frame.unloaded.empty();
    // With nothing to write, a file that holds instances is refused outright. One that holds none
    // is written as an empty project without a question, since the next line asks only when there
    // is something to save.
    if (hasNothing && HoldsInstances(words[0]))
        throw Refused("there is no instance to save: \"" + words[0] + "\" stays as it is" + failures);
    if (!hasNothing && !MayReplace(session, words[0])) return "not saved";
    const size_t hash = WriteProjectFile(words[0], stored, frame.unloaded);
    Remember(frame, words[0], hash);
    // The mark is taken from what was written, not from what the instance holds by now; one
    // released since is passed over.
    for (const StoredInstance& each : stored)  // the question may have stood for long
        if (const auto instance = frame.Find(each.name)) instance->dataSetInProject = each.dataSet;
    std::string answer = Count(stored.size()) + " saved";
    if (!session.frame.unloaded.empty())
        answer += ", " + std::to_string(session.frame.unloaded.size()) + " more as they could not be loaded";
    if (!failures.empty()) throw Refused(answer + ", but:" + failures);
    return answer;
}

// When it could not be loaded before.
void Forget(Frame& frame, const UnloadedInstance& instance) {
    std::erase_if(frame.unloaded, [&](const auto& known) { return known.line == instance.line; });
}

// What cannot be brought back is named and stays for the next project file.
std::string Load(Session& session, Words words) {
    Frame& frame = session.frame;
    const Project project = ReadProjectFile(words[0]);
    // All names are checked before the first instance is made, so a clash leaves the frame as it
    // was.
    for (const StoredInstance& instance : project.instances)
        if (frame.Find(instance.name))
            throw Refused("there is an instance \"" + instance.name + "\" already: release it first");
    Remember(frame, words[0], project.hash);
    std::vector<UnloadedInstance> unloaded = project.damaged;
    for (const StoredInstance& instance : project.instances) {
        try {
            // Tested for each instance inside the try: after a cancel the rest fail one by one and
            // are kept for the next project file.
            if (frame.cancelled) throw Refused("cancelled");
            Instance& restored = Restore(session, instance);
            restored.SaveIfPossible();  // a DTM keeps what it has loaded with other marks
            restored.dataSetInProject = restored.dataSet;
            Forget(frame, KeepUnloaded(instance, ""));
        } catch (const std::exception& error) {
            unloaded.push_back(KeepUnloaded(instance, error.what()));
        }
    }
    // Damaged ones are among the unloaded from the start, so they must be added here as well: with
    // 5 instances, 1 damaged and 2 that failed, 5 + 1 - 3 = 3 were loaded.
    const size_t loaded = project.instances.size() + project.damaged.size() - unloaded.size();
    std::string failures;
    for (UnloadedInstance& instance : unloaded) {
        AddLine(failures, instance.name, instance.reason);
        // Takes out an equal entry from an earlier load first, so the same file loaded twice
        // leaves one. It needs the line, so the move comes last.
        Forget(frame, instance);
        frame.unloaded.push_back(std::move(instance));
    }
    if (!failures.empty()) failures += "\nThey stay as they are for the next \"save\".";
    // Of missing ones only the number is known, so they are added after the sentence about what
    // stays.
    if (project.missing) failures += "\n" + Count(project.missing) + " missing: the file is cut short.";
    if (!failures.empty()) throw Refused(Count(loaded) + " loaded, but not:" + failures);
    return Count(loaded) + " loaded";
}

// Ends the named instance, or the current one. The windows go first: with the line they can still apply what
// was typed, and read what that has changed.
std::string End(Session& session, Words words, void (Instance::*step)()) {
    Frame& frame = session.frame;
    // The condition does the work: erase_if gives the number taken out, so a name known only as
    // not loaded is dropped without a question. With none taken out, Get is left to deal with the
    // name.
    if (!words.empty() && !frame.Find(words[0]) &&
        std::erase_if(frame.unloaded, [&](const auto& each) { return each.name == words[0]; }))
        return {};
    Instance& instance = words.empty() ? frame.Current() : frame.Get(words[0]);
    // Noted before the line is released, so that a "no" to the question can give it back.
    const bool connected = instance.HasCommunication();
    CloseAllOf(frame, instance);
    if (connected) WhenUsable(frame, [&] { instance.ReleaseCommunication(); });
    if (!instance.IsInProject() &&
        !frame.windows.Confirm("Not saved: " + instance.name + ". Let it go all the same?")) {
        if (connected) instance.SetCommunication();
        return instance.name + " stays";
    }
    (instance.*step)();
    // Comes last, as the step still works on the instance.
    frame.Remove(instance);
    return {};
}

std::string Instances(Session& session, Words) {
    Table table;
    for (const auto& instance : std::vector(session.frame.Instances())) {
        const bool current = instance.get() == &session.frame.Current();
        table.Add({current ? "*" : "", instance->name, instance->ChosenDeviceType(), instance->State(),
                   instance->progId});
    }
    for (const UnloadedInstance& instance : session.frame.unloaded)
        table.Add({"", instance.name, "", "not loaded", instance.reason});
    return table.Text();
}

constexpr Command kCommands[] = {
    {"create", "NAME [DTM [TYPE]]",
     "create a DTM with a new data set, ready for work; without DTM it says which there are", Create},
    {"new", "NAME DTM", "create the DTM object only: its life cycle is yours to play call by call",
     [](Session& session, Words words) {
         session.frame.Add(words[0], words[0], words[1]);
         return std::string();
     }},
    {"twin", "NAME", "create a second DTM for the same device, with the same data set", Twin},
    {"instances", "", "list the DTMs of the project with device type and state; * marks the current one",
     Instances},
    {"use", "NAME", "work with this DTM from now on",
     [](Session& session, Words words) {
         session.frame.Use(words[0]);
         return std::string();
     }},
    {"save", "FILE", "save the project", Save},
    {"load", "FILE", "load the instances of a project", Load},
    {"release", "[NAME]", "release the DTM; its data set is lost unless it was saved",
     [](Session& session, Words words) { return End(session, words, &Instance::PrepareToRelease); }},
    {"delete", "[NAME]", "the same, and tell the DTM that its device is taken out of the project",
     [](Session& session, Words words) { return End(session, words, &Instance::Delete); }},
};

}  // namespace

const CommandGroup kProjectCommands{"Project", kCommands};
