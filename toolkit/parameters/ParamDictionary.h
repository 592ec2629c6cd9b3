#pragma once

// Parameters as the code of a library defines them. A dictionary is made once in a process and copied into
// every object that has these parameters (CqoFDT_ParameterHandlerImpl::AddDefinitions).

#include <string>
#include <utility>

#include "toolkit/parameters/ParamCollection.h"

class ParamDictionary {
public:
    // Of texts (VT_BSTR) the limits are lengths in characters, of byte arrays in bytes; the values of byte
    // arrays are hex texts.
    struct Texts {
        std::string min, max, defaultValue, value;
    };
    // min = max: no limits.
    struct Numbers {
        double min, max, defaultValue, value;
    };

    // Each adds a parameter. `info` holds all its columns but limits and values, which are converted to the
    // data type here. A faulty definition is added all the same: PS_LOCKED for texts that do not convert,
    // PS_INVALID for numbers that do not, or that break the limits. An id that is there already keeps its
    // first definition. An address given as VT_I4 becomes VT_UI4; -1 means none.
    void AddStringParam(ParInfo info, Texts values);
    // A byte array whose fields the type information describes: their first values stand in the value.
    void AddTransactionGroupParam(ParInfo info, Texts values);
    void AddNumericParam(ParInfo info, const Numbers& values);
    void AddEnumParam(ParInfo info, DWORD defaultValue, DWORD value);

    const CParamCollection& Parameters() const { return m_parameters; }
    // References with their targets.
    const std::vector<std::pair<DWORD, DWORD>>& References() const { return m_references; }
    // What was wrong; every object that takes the parameters reports it.
    const std::vector<std::string>& Reports() const { return m_reports; }

private:
    void Add(ParInfo info);

    CParamCollection m_parameters;
    std::vector<std::pair<DWORD, DWORD>> m_references;
    std::vector<std::string> m_reports;
};
