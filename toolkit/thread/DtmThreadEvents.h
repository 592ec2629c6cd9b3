#pragma once

// What the DTM object can ask of its DTM thread: a number, and data that depends on it.

#include <string>

#include "toolkit/dtm/DtmPart.h"

enum DtmThreadEvent : DWORD {
    ETM_POINTER_DTM = 1,       // interface pointer
    ETM_POINTER_APP = 2,       // interface pointer of the frame's container
    ETM_UPLOAD = 3,            // SOnlineParamData
    ETM_DOWNLOAD = 4,          // SOnlineParamData
    ETM_CANCELUPDOWNLOAD = 5,  // invoke id
    ETM_UPDATE_ADD = 6,        // SParamUpdateInfo
    ETM_UPDATE_REMOVE = 7,     // SParamUpdateInfo
    ETM_UPDATE_CHANGE = 8,     // SParamUpdateInfo
    ETM_PARAMRESPONSE = 9,     // parameter id
    ETM_GO_ONLINE = 10,        // handle of an event, set when done
    ETM_GO_OFFLINE = 11,
    ETM_FRAMEEVENT_FUNCTIONCHANGED = 12,
    ETM_FRAMEEVENT_NAVIGATION = 13,
    ETM_FRAMEEVENT_PREPAREDTORELEASE = 14,
    ETM_FRAMEEVENT_PREPAREDTORELEASECOMMUNICATION = 15,
    ETM_FRAMEEVENT_PARAMETERCHANGED = 16,        // document
    ETM_FRAMEEVENT_ERRORMESSAGE = 17,            // text
    ETM_FRAMEEVENT_CHANNELFUNCTIONCHANGED = 18,  // text
    ETM_FRAMEEVENT_PRINT = 19,                   // text
    ETM_FRAMEEVENT_PROGRESS = 20,                // SqoFDT_ProgressMsgInfo
    ETM_FRAMEEVENT_ONLINESTATECHANGED = 21,      // number, not 0: online
    ETM_FRAMEEVENT_APPLICATIONCLOSED = 22,       // invoke id
    ETM_FRAMEEVENT_INVOKEDFUNCTIONFINISHED = 23,
    ETM_DEVDATA_LIST = 24,    // invoke id
    ETM_DEVDATA_READ = 25,    // SqoFDT_InstanceDataRequest
    ETM_DEVDATA_WRITE = 26,   // SqoFDT_InstanceDataRequest
    ETM_DEVDATA_CANCEL = 27,  // invoke id
    ETM_STATEREACHED_RUNNING = 28,
    ETM_STATEREACHED_CONFIGURED = 29,
    ETM_STATEREACHED_COMMUNICATIONSET = 30,
    ETM_STATEREACHED_ONLINE = 31,
    ETM_STATEREACHED_DESTROYED = 32,
    ETM_FRAMEEVENT_ONSTATECHANGED = 33,  // document
    ETM_POINTER_DTM2 = 34,               // [handle of an event, interface pointer or null]
    ETM_POINTER_APP2 = 35,               // [handle of an event, interface pointer or null]
    ETM_ONLINEPARAMACTION = 37,
};

// The name as above, or the number of a code that has none.
std::u16string EventCodeName(DWORD code);

// For the parts of the DTM object that send events to its thread.
class DtmThreadClient : public virtual DtmPart {
public:
    // What IqoFdtDtmThread::HandleEvent answers; E_FAIL without a thread.
    virtual HRESULT SendThreadEvent(DWORD code, const VARIANT& data) = 0;

protected:
    ~DtmThreadClient() = default;
};
