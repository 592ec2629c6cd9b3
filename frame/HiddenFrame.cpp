#include "frame/HiddenFrame.h"

Instance& HiddenFrame::Copy(const Instance& original, const Bytes& dataSet) {
    Instance& copy = m_frame.Add(original.name, original.systemTag, original.progId);
    copy.Load(dataSet);
    copy.Environment();
    copy.language = original.language;
    copy.Configure("maintenance");
    return copy;
}

std::vector<std::string> HiddenFrame::DeviceTypes(const std::string& progId) {
    Instance& dtm = m_frame.Add(progId, progId, progId);
    dtm.InitNew();
    dtm.Environment();
    return dtm.DeviceTypes();
}
