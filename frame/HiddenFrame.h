#pragma once

// A frame that nobody sees, for what only another DTM object can tell.

#include "frame/Frame.h"

class HiddenFrame {
public:
    // A DTM with this data set of `original`, without line and for a user who may do everything.
    Instance& Copy(const Instance& original, const Bytes& dataSet);
    // The same with a new data set of its device type, in place of the copy.
    Instance& Renew(Instance& copy);
    // The names of the device types that a DTM has.
    std::vector<std::string> DeviceTypes(const std::string& progId);

private:
    struct Nobody : FrameUser {
        void ShowProgress(const std::string&, const std::string&, int, bool) override {}
        void ShowError(const std::string&, const std::string&) override {}
        std::string Ask(const std::string&, const std::string&) override { return "buttonCancel"; }
    };
    Nobody m_nobody;
    Frame m_frame{m_nobody};
};
