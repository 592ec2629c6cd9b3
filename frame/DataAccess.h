#pragma once

// Single values of a DTM. A parameter is named by its number, its key or its name.

#include <optional>
#include <string>
#include <vector>

#include "frame/Instance.h"

struct Parameter {
    std::string id;
    std::string key;   // the same in every language
    std::string name;  // as people read it
    std::string value;
};

// What the DTM prints for its offline function: the data set with units and texts.
CComPtr<IXMLDOMDocument2> PrintDataSet(Instance& instance);
// What it shows of a DocumentVariable; dates and numbers as pages have them.
std::string DisplayOf(IXMLDOMNode* variable);
char DecimalSign();  // that people use

// The DTM's own export document. It gives and takes one only without communication.
CComBSTR ExportDataSet(Instance& instance);
void ImportDataSet(Instance& instance, const std::string& document);
std::vector<Parameter> ParametersOf(const CComBSTR& exported);
// The data set as it is now, also with communication.
std::vector<Parameter> ReadDataSet(Instance& instance);

// Values of the data set. Both answer the value that the DTM then holds, a choice or a date in words. For a
// value that it refuses, the text of a list's choice or a date as it is shown may be meant; the error says
// what is allowed.
std::string ReadItem(Instance& instance, const std::string& name);
std::string WriteItem(Instance& instance, const std::string& name, const std::string& value);

// The same in the device.
std::string ReadDeviceItem(Instance& instance, const std::string& name);
std::string WriteDeviceItem(Instance& instance, const std::string& name, const std::string& value);

// One value of the data set, exactly as the DTM has it, by its number.
struct StoredValue {
    std::string text;
    std::string type;  // as FDT calls it
};
bool IsFraction(const std::string& type);
bool HasStored(Instance& instance, const std::string& id);  // else this device does not have it
StoredValue ReadStored(Instance& instance, const std::string& id);
// The value that the DTM then holds; nothing when it refuses.
std::optional<std::string> WriteStored(Instance& instance, const std::string& id, const std::string& value);
