/*
 * Prepares DTM objects in a frame of its own, whose user cancels every question. None of its roads
 * reaches SetCommunication, so the objects stay without a line.
 */
#include "frame/HiddenFrame.h"

Instance& HiddenFrame::Copy(const Instance& original, const Bytes& dataSet) {
    Instance& copy = m_frame.Add(original.name, original.systemTag, original.progId);
    copy.Load(dataSet);
    copy.Environment();
    copy.language = original.language;
    copy.Configure("maintenance");
    return copy;
}

Instance& HiddenFrame::Renew(Instance& copy) {
    // Remove drops the list's reference, but the name, tag and language are still read below.
    const auto old = copy.shared_from_this();
    const std::string type = old->ChosenDeviceType();
    old->Abandon();
    // This comes before Add, which refuses a name that is taken.
    m_frame.Remove(*old);
    Instance& dtm = m_frame.Add(old->name, old->systemTag, old->progId);
    dtm.InitNew();
    dtm.Environment();
    dtm.ChooseDeviceType(type);
    dtm.language = old->language;
    dtm.Configure("maintenance");
    return dtm;
}

std::vector<std::string> HiddenFrame::DeviceTypes(const std::string& progId) {
    Instance& dtm = m_frame.Add(progId, progId, progId);
    dtm.InitNew();
    dtm.Environment();
    return dtm.DeviceTypes();
}
