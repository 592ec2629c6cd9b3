#pragma once

// Single values of a DTM. A parameter is named by its number, its key or its name.

#include <string>
#include <vector>

#include "frame/Instance.h"

struct Parameter {
    std::string id;
    std::string key;   // the same in every language
    std::string name;  // as people read it
    std::string value;
};

// The DTM's own export document. It gives and takes one only without communication.
CComBSTR ExportDataSet(Instance& instance);
void ImportDataSet(Instance& instance, const std::string& document);
std::vector<Parameter> ReadDataSet(Instance& instance);
// Keeps the names for the time when the DTM has communication.
void LearnNames(Instance& instance);

// Values of the data set. Both answer the value that the DTM then holds.
std::string ReadItem(Instance& instance, const std::string& name);
std::string WriteItem(Instance& instance, const std::string& name, const std::string& value);

// The same in the device.
std::string ReadDeviceItem(Instance& instance, const std::string& name);
std::string WriteDeviceItem(Instance& instance, const std::string& name, const std::string& value);
