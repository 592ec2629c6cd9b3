#pragma once

// What pages, connections, channels and the DTM's threads tell the DTM object (IqoFdtDtmEvents::OnDtmEvent).

#include "platform/platform.h"

enum DtmEvent : DWORD {
    EVENT_OPENED = 1,               // a user interface, named by its invoke id
    EVENT_CLOSED = 2,               // likewise
    EVENT_LIVE_VALUES_CHANGED = 3,  // likewise
    EVENT_LOCK_STATE = 4,
    EVENT_VALUE_ANSWERED = 9,  // id of the parameter, or what pages subscribed to
    EVENT_GO_ONLINE = 10,
    EVENT_GO_OFFLINE = 11,
    EVENT_ERROR = 16,              // text
    EVENT_NOT_CONNECTED = 17,      // text: why
    EVENT_PROGRESS_RECORD = 18,    // SProgressEvent
    EVENT_PROGRESS = 20,           // SqoFDT_ProgressMsgInfo
    EVENT_READ_PAGE = 37,          // its menu id
    EVENT_CANCELLED = 48,          // VT_BOOL
    EVENT_UPLOAD = 49,             // invoke id
    EVENT_DOWNLOAD = 50,           // invoke id
    EVENT_AUDIT_TRANSACTION = 52,  // VT_BOOL: begins
    EVENT_UPLOAD_LIST = 53,        // invoke id
    EVENT_STATE_REACHED = 64,      // to 68
    EVENT_ONLINE_REACHED = 67,
    EVENT_ERROR_TEXT = 10004,
    EVENT_UNIT_PICKED = 10498,   // goes on to all pages as message of the same number
    EVENT_UNIT_WRITTEN = 10499,  // likewise
    EVENT_SAVE_DELAY = 65559,    // VT_BOOL
};
