#pragma once

// What the DTM object tells its open user interfaces (IqoFdtActiveXContainer::FireActiveXMessage) and, as far
// as it concerns them, its channels.

#include "platform/platform.h"

enum PageMessage : DWORD {
    AXM_LANGUAGE = 9984,               // LCID
    AXM_VALUE_CHANGED = 9985,          // [id, stored value]
    AXM_COMMUNICATION_ENABLED = 9986,  // asked of a channel
    AXM_WHO_IS_THE_DTM = 9987,         // asked of a channel
    AXM_USER_LEVEL = 9988,
    AXM_TERMINATE_CONNECTIONS = 9989,  // asked of a channel
    AXM_CONFIGURED = 9991,
    AXM_SCHEMA_FOLDER = 9992,
    AXM_DATA_SET_LOCKED = 9993,     // VT_BOOL: by this DTM
    AXM_STATUS_CHANGED = 9994,      // [id, [old status, new status]]
    AXM_TRANSLATION_FOLDER = 9995,  // which has the pictures too
    AXM_DEVICE_TYPE = 9996,
    AXM_DISPLAY_VALUE_CHANGED = 9997,  // [id, display value]
    AXM_PRIVATE_DIALOGS = 9998,
    AXM_DATA_SET_STATE = 9999,        // VT_UI2
    AXM_DATA_SET_SAVED = 10000,       // VT_BOOL
    AXM_ENUMERATION_CHANGED = 10002,  // [id, VT_EMPTY]
    AXM_STATE_REACHED = 10003,
    AXM_FRAME_VERSION = 10006,       // 1: FDT 1.2.1
    AXM_PARAMETER_RELATION = 10010,  // id
    AXM_PAGE_TREE_CHANGED = 10011,   // page number
    AXM_UPLOAD_FINISHED = 10012,     // VT_BOOL success
    AXM_DOWNLOAD_FINISHED = 10013,   // VT_BOOL success
    AXM_VERIFIED = 10015,            // VT_BOOL passed
    AXM_PAGE_WAS_READ = 10497,       // its menu id
    AXM_UNIT_PICKED = 10498,         // CUnitChangeInfo
    AXM_UNIT_WRITTEN = 10499,        // the unit's parameter
    AXM_CHOICES_CHANGED = 10500,     // [id, VT_EMPTY]
    AXM_CHANGE_ENDED = 10501,        // [id, VT_BOOL accepted], from the control that has written it
};
