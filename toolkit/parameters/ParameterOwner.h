#pragma once

// What the parameter handler asks of the object that it is a part of. The DTM object and the process channel
// have the same handler; where they differ, they say so here.
//
// All calls arrive on the object's thread, many of them in the middle of a change. They may read and change
// parameters.

#include "toolkit/dtm/DtmPart.h"

class ParameterOwner : public virtual DtmPart {
public:
    // A message for the frame's user.
    virtual void ReportParameterError(const std::string& text) = 0;
    // An entry in the audit trail, with plain texts. Without an audit trail nothing.
    virtual void AddAuditEvent(BSTR name, BSTR oldValue, BSTR newValue) = 0;
    // Holds the request back that asks the frame to save. Calls nest.
    virtual void DelaySaveRequests(bool delay) = 0;
    virtual void MarkDataSetModified() = 0;
    // show = false ends the display.
    virtual void ShowProgress(BSTR text, SHORT percent, bool show) = 0;
    virtual LCID GetLocale() = 0;

protected:
    ~ParameterOwner() = default;
};

// What it asks of the part that knows the documents of parameters: private properties, type information,
// translations, values.
class ParameterDocuments : public virtual DtmPart {
public:
    // S_FALSE and VT_EMPTY when the parameter has no such property.
    virtual HRESULT GetPrivateProperty(const VARIANT& id, const OLECHAR* name, VARIANT* value) = 0;
    virtual HRESULT PutPrivateProperty(const VARIANT& id, const OLECHAR* name, const VARIANT& value) = 0;
    // An attribute of the element "TypeInformation/Simple"; E_FAIL when there is none.
    virtual HRESULT GetTypeInfoSimpleAttributeValue(const VARIANT& id, const OLECHAR* name, BSTR* value) = 0;
    // Labels of an enumeration in the current language.
    virtual HRESULT TranslateEnumParameter(DWORD id) = 0;

    // Values as a document of our own; null when there is none to write. With a progress text the user sees
    // how far it is.
    virtual HRESULT ExportParamValuesAsXML(BSTR progressText, bool onlyDataSet, bool onlyChanged,
                                           BSTR* document) = 0;
    // S_FALSE when it cannot be taken as a whole, which the user has been told. userChange: 1 when the
    // frame's user imports it, 0 for news of other instances, which are stored already.
    virtual HRESULT ImportParamValuesAsXML(BSTR document, BSTR progressText, DWORD userChange) = 0;

protected:
    ~ParameterDocuments() = default;
};
