#pragma once

// The file in which the frame keeps a project: the instances with their data sets.

#include <string>
#include <vector>

#include "platform/automation/types.h"

struct StoredInstance {
    std::string name;
    std::string systemTag;
    std::string progId;
    std::vector<BYTE> dataSet;
};

// Replaces the file in one step, so that a failure leaves the old one. Throws std::runtime_error.
void WriteProjectFile(const std::string& path, const std::vector<StoredInstance>& instances);

// Throws std::runtime_error when the file is missing, damaged or of a later format.
std::vector<StoredInstance> ReadProjectFile(const std::string& path);
