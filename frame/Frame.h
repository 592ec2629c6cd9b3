#pragma once

// The frame application: its project of DTM instances and how it behaves.

#include <filesystem>

#include "frame/Instance.h"
#include "frame/ProjectFile.h"
#include "frame/Switches.h"
#include "frame/windows/Windows.h"

class Frame {
public:
    explicit Frame(FrameUser& terminal) : windows(*this, terminal) {}
    ~Frame();
    Frame(const Frame&) = delete;
    Frame& operator=(const Frame&) = delete;

    Switches switches;
    const std::shared_ptr<Transcript> transcript = std::make_shared<Transcript>();
    Windows windows;

    // Serves DTMs and timers, for `milliseconds` or until nothing waits. A frame does so whenever it is idle.
    void Serve(DWORD milliseconds = 0);

    // The user wants an end of what runs: the current DTM's transfer is cancelled or its line lost, and waits
    // end.
    void Cancel();
    bool cancelled = false;  // since the present command began

    // Until nothing has happened between frame and DTMs for the first time; at most for the second one.
    void ServeUntilQuiet(DWORD milliseconds, DWORD longest);

    // Creates a DTM object, which becomes the current instance. Throws when the name is taken or cannot be
    // stored, or the class is not registered.
    Instance& Add(const std::string& name, const std::string& systemTag, const std::string& progId);
    // Releases the DTM object.
    void Remove(Instance& instance);

    Instance& Current() const;                     // throws when there is none
    Instance& Get(const std::string& name) const;  // the same
    void Use(const std::string& name);
    std::shared_ptr<Instance> Find(const std::string& name) const;  // null when there is none
    const std::vector<std::shared_ptr<Instance>>& Instances() const { return m_instances; }

    // How numbers are written until somebody chooses the language of an instance. From then on they follow
    // the current one.
    const LCID locale = GetUserDefaultLCID();
    void FollowLocale() const;

    // What project files hold and could not be loaded. It goes into the next one.
    std::vector<UnloadedInstance> unloaded;

    // Those that were loaded or saved, with the hash of their content.
    std::map<std::filesystem::path, size_t> projectFiles;

    // The device on the line of this system tag stays there whatever becomes of the DTMs; null: none.
    void Plug(const std::string& systemTag, std::shared_ptr<Transmitter> device);
    std::shared_ptr<Transmitter> DeviceOf(const std::string& systemTag) const;

    // The names of those whose data set is not in the project file as it is now.
    std::vector<std::string> Unsaved() const;

    // The instances beside this one that serve the same device.
    std::vector<std::shared_ptr<Instance>> Siblings(const Instance& instance) const;

private:
    const HANDLE m_never = CreateEvent(nullptr, TRUE, FALSE, nullptr);
    std::vector<std::shared_ptr<Instance>> m_instances;
    std::weak_ptr<Instance> m_current;
    std::map<std::string, std::shared_ptr<Transmitter>> m_devices;  // by system tag
};
