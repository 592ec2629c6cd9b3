/*
 * Keeps a project's instances, steers the current one and serves the messages they depend on. The
 * list owns the instances, while the current one is held weakly, so that choosing it does not keep
 * it alive. Loops that call into DTMs go over a copy of the list, because such a call can serve
 * messages that change it. Devices stand in a map of their own by system tag and so outlast the
 * instances.
 */
#include "frame/Frame.h"

#include <algorithm>

Frame::~Frame() {
    // WaitFor refuses at once while this is set, so a leftover cancel would cut short each DTM's
    // preparation for release.
    cancelled = false;  // the release takes its time
    for (const auto& instance : std::vector(m_instances)) {
        windows.Abandon(*instance);
        instance->Abandon();
    }
    // Lines close after all DTMs have ended, since one may still need its line while it prepares.
    for (const auto& instance : std::vector(m_instances)) instance->channel->Close();
    CloseHandle(m_never);
}

void Frame::Serve(DWORD milliseconds) {
    WaitWithMessagePump(m_never, milliseconds);
    for (const auto& instance : std::vector(m_instances)) instance->SaveIfAsked();
}

void Frame::ServeUntilQuiet(DWORD milliseconds, DWORD longest) {
    const DWORD begin = GetTickCount();
    // SIZE_MAX makes the first round run. The limit is checked between rounds: with rounds of 300
    // and a limit of 1000, the last begins near 900 and ends near 1200.
    for (size_t seen = SIZE_MAX; seen != transcript->Count() && GetTickCount() - begin < longest;) {
        seen = transcript->Count();
        Serve(milliseconds);
    }
}

void Frame::Cancel() {
    cancelled = true;
    // The flag is set before anybody is woken, because a woken WaitFor looks at it.
    if (const auto current = m_current.lock()) current->Cancel();
    transcript->WakeWaiting();
}

Instance& Frame::Add(const std::string& name, const std::string& systemTag, const std::string& progId) {
    if (!IsStorable(name))
        throw Refused("no project file can hold this name: it has control characters or is not UTF-8");
    if (Find(name)) throw Refused("there is an instance \"" + name + "\" already");
    // If the constructor throws, neither the list nor the current instance has changed.
    m_instances.push_back(std::make_shared<Instance>(*this, name, systemTag, progId));
    m_current = m_instances.back();
    return *m_instances.back();
}

void Frame::Remove(Instance& instance) {
    windows.Abandon(instance);
    // Another owner can keep the instance alive, so the weak pointer would not expire by itself.
    if (m_current.lock().get() == &instance) m_current.reset();
    std::erase_if(m_instances, [&](const auto& each) { return each.get() == &instance; });
    if (m_current.expired() && !m_instances.empty()) m_current = m_instances.back();
}

Instance& Frame::Current() const {
    const auto current = m_current.lock();
    if (!current) throw Refused("there is no instance yet: create one or load a project");
    return *current;
}

Instance& Frame::Get(const std::string& name) const {
    const auto found = Find(name);
    if (!found) throw Refused("there is no instance \"" + name + "\"; \"instances\" lists them");
    return *found;
}

void Frame::Use(const std::string& name) {
    m_current = Get(name).weak_from_this();
}

void Frame::FollowLocale() const {
    const auto current = m_current.lock();
    SetDefaultLocale(current ? current->locale : locale);
}

std::shared_ptr<Instance> Frame::Find(const std::string& name) const {
    const auto found =
        std::ranges::find_if(m_instances, [&](const auto& instance) { return instance->name == name; });
    return found == m_instances.end() ? nullptr : *found;
}

void Frame::Plug(const std::string& systemTag, std::shared_ptr<Transmitter> device) {
    m_devices[systemTag] = std::move(device);
}

std::shared_ptr<Transmitter> Frame::DeviceOf(const std::string& systemTag) const {
    const auto found = m_devices.find(systemTag);
    return found == m_devices.end() ? nullptr : found->second;
}

std::vector<std::string> Frame::Unsaved() const {
    std::vector<std::string> names;
    for (const auto& instance : std::vector(m_instances))
        if (!instance->IsInProject()) names.push_back(instance->name);
    return names;
}

std::vector<std::shared_ptr<Instance>> Frame::Siblings(const Instance& instance) const {
    std::vector<std::shared_ptr<Instance>> siblings;
    std::ranges::copy_if(m_instances, std::back_inserter(siblings), [&](const auto& other) {
        return other.get() != &instance && other->systemTag == instance.systemTag;
    });
    return siblings;
}
