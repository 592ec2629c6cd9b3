/*
 * Answers interface queries from a class's map and looks up dispatch ids by name. Each map entry
 * brings its own answer function, which returns S_FALSE to send the search on to the next entry.
 */
#include "platform/com/object.h"

#include "platform/system/text.h"

HRESULT SearchInterfaceMap(void* object, std::span<const InterfaceEntry> map, REFIID iid, void** out) {
    if (!out) return E_POINTER;
    *out = nullptr;
    if (iid == IID_IUnknown) {
        // The first interface of the map is the object's identity; a chain in front passes the question on.
        const InterfaceEntry& first = map.front();
        // An entry without id, such as a chain, gets IID_IUnknown itself; the base map then
        // answers with its own first entry.
        return first.answer(object, first, first.iid ? *first.iid : iid, out);
    }
    for (const InterfaceEntry& entry : map) {
        const HRESULT result = entry.answer(object, entry, iid, out);
        if (result != S_FALSE) return result;
    }
    return E_NOINTERFACE;
}

HRESULT AnswerByFunction(void* object, const InterfaceEntry& entry, REFIID iid, void** out) {
    return !entry.iid || iid == *entry.iid ? entry.function(object, iid, out, entry.data) : S_FALSE;
}

HRESULT FindDispatchIds(std::span<const DispatchName> table, LPOLESTR* names, UINT count, DISPID* ids) {
    if (!names || !ids) return E_POINTER;
    HRESULT result = S_OK;
    for (UINT i = 0; i < count; ++i) {
        ids[i] = -1;
        // One unknown name does not stop the lookup; the others still get their ids.
        for (const DispatchName& known : table)
            if (EqualIgnoringCase(known.name, names[i])) ids[i] = known.id;
        if (ids[i] == -1) result = DISP_E_UNKNOWNNAME;
    }
    return result;
}
