// Whole instances and the project file.

#include <algorithm>

#include "frame/ProjectFile.h"
#include "frame/Table.h"
#include "frame/commands/Command.h"

namespace {

constexpr char kUserLevel[] = "maintenance";

// Releases an instance with which something went wrong on the way.
void Bring(Session& session, Instance& instance, void (*steps)(Instance& instance, Words words),
           Words words) {
    try {
        steps(instance, words);
    } catch (...) {
        instance.Abandon();
        session.frame.Remove(instance);
        throw;
    }
}

std::string Create(Session& session, Words words) {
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
    instance.dataSet = stored.dataSet;
    Bring(session, instance,
          [](Instance& each, Words) {
              each.Load(Bytes(each.dataSet));
              each.Environment();
              each.Configure(kUserLevel);
          },
          {});
    return instance;
}

std::string Twin(Session& session, Words words) {
    Instance& original = session.frame.Current();
    Restore(session, {words[0], original.systemTag, original.progId, original.Save()});
    return {};
}

std::string Save(Session& session, Words words) {
    std::vector<StoredInstance> stored;
    const auto instances = session.frame.Instances();
    for (const auto& instance : instances)
        stored.push_back({instance->name, instance->systemTag, instance->progId, instance->Save()});
    WriteProjectFile(words[0], stored);
    for (size_t i = 0; i < instances.size(); ++i) instances[i]->dataSetInProject = stored[i].dataSet;
    return std::to_string(stored.size()) + (stored.size() == 1 ? " instance saved" : " instances saved");
}

std::string Load(Session& session, Words words) {
    const auto stored = ReadProjectFile(words[0]);
    const auto before = session.frame.Instances();
    const std::string current = before.empty() ? "" : session.frame.Current().name;
    try {
        for (const StoredInstance& instance : stored)
            Restore(session, instance).dataSetInProject = instance.dataSet;
    } catch (...) {  // all of it or nothing
        for (const auto& instance : std::vector(session.frame.Instances())) {
            if (std::ranges::count(before, instance)) continue;
            instance->Abandon();
            session.frame.Remove(*instance);
        }
        if (!current.empty()) session.frame.Use(current);
        throw;
    }
    return std::to_string(stored.size()) + (stored.size() == 1 ? " instance loaded" : " instances loaded");
}

std::string Release(Session& session, Words) {
    Instance& instance = session.frame.Current();
    if (instance.HasCommunication()) instance.ReleaseCommunication();
    instance.PrepareToRelease();
    session.frame.Remove(instance);
    return {};
}

std::string Delete(Session& session, Words) {
    Instance& instance = session.frame.Current();
    if (instance.HasCommunication()) instance.ReleaseCommunication();
    instance.Delete();
    session.frame.Remove(instance);
    return {};
}

std::string Instances(Session& session, Words) {
    Table table;
    for (const auto& instance : std::vector(session.frame.Instances())) {
        const bool current = instance.get() == &session.frame.Current();
        table.Add({current ? "*" : "", instance->name, instance->ChosenDeviceType(), instance->State(),
                   instance->progId});
    }
    return table.Text();
}

constexpr Command kCommands[] = {
    {"create", "NAME PROGID [TYPE]", "create a DTM with a new data set, ready for work", Create},
    {"new", "NAME PROGID", "create the DTM object only: its life cycle is yours to play call by call",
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
    {"release", "", "release the DTM; its data set is lost unless it was saved", Release},
    {"delete", "", "the same, and tell the DTM that its device is taken out of the project", Delete},
};

}  // namespace

const CommandGroup kProjectCommands{"Project", kCommands};
