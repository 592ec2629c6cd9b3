#pragma once

// Values from outside on their way into the data set: of an export, of the frame's parameter document, of
// another DTM of the device, of a single item. All are judged by one measure before the first is stored: a
// document is taken as a whole or not at all, unless its single values count (LeaveOutImpossible).
//
//     IncomingValues values(dtm);
//     values.Add(298, CComVariant(u"2.5"));
//     return values.Store();

#include <map>
#include <set>
#include <vector>

#include "toolkit/include/interfaces/Parameters.h"
#include "toolkit/parameters/ParamCollection.h"

namespace tables {
struct DeviceTables;
}

class IncomingValues {
public:
    explicit IncomingValues(IqoFdtParameterHandler4* dtm) : m_dtm(dtm) {}

    // Only what the data set exports counts: the state of the DTM object is nobody else's.
    bool Knows(DWORD id) const;
    // A text is read as a value of the parameter's type. told: the sender says that nobody has entered
    // this value, so that it may break its limits.
    void Add(DWORD id, const VARIANT& value, bool told = false);

    // False when one cannot be taken, which the user is told.
    bool Check();
    // Drops each that cannot be taken, and adds their parameters. Returns what the user is to be told; null
    // when all can be taken.
    CComBSTR LeaveOutImpossible(std::set<DWORD>* leftOut);
    // Where they bring a unit but not the numbers that are measured in it, those stay the same quantity. Not
    // for news of another DTM of the device, which has converted its own and tells what has changed.
    void ConvertWhatTheyLack(const tables::DeviceTables& tables) const;
    // S_FALSE, and nothing is stored, when the check fails.
    HRESULT Store();

private:
    struct Entry {
        DWORD id;
        CComVariant value;  // VT_EMPTY: the text is no value of the type
        CComBSTR text;
        bool told;
    };

    // To those that cannot be taken, by their places
    std::map<size_t, CComBSTR> Objections() const;
    CComBSTR ObjectionTo(const Entry& entry) const;
    CComBSTR NameOf(const Entry& entry) const;

    const CComPtr<IqoFdtParameterHandler4> m_dtm;
    std::vector<Entry> m_entries;
    bool m_checked = false;  // with success, and nothing was added since
};

// An upload or download is asked for and has not ended. Nothing from outside is entered then: the upload
// would go over it, and the download send one half of it.
bool IsTransferRunning(IqoFdtParameterHandler4* dtm);
// In the unit that the data set has. They are defined in the one which the unit's parameter begins with.
ParLimits LimitsOf(IqoFdtParameterHandler4* dtm, const ParInfo& info);
LONG LongestText(const ParInfo& info);  // 0: any
// Why the parameter does not take what somebody wrote, and what it takes, in the user's language.
CComBSTR ObjectionToText(IqoFdtParameterHandler4* dtm, const ParInfo& info, const ParLimits& limits,
                         std::u16string_view text);
// As a value of the parameter's type. A text means the same on every machine, and a fraction is no whole
// number.
HRESULT ConvertIncoming(const VARIANT& value, VARTYPE type, CComVariant* converted);
// Whether the data set may hold the value: its limits, choices and characters, the calendar of a date.
bool IsPossibleValue(IqoFdtParameterHandler4* dtm, DWORD id, const VARIANT& value);
