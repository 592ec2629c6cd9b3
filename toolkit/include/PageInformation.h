#pragma once

// What the DTM object and the control that frames the pages ask of a page.

#include "platform/platform.h"

// Kinds for IqoFdtActiveXInfo::GetActiveXInformation
inline constexpr LONG kFunctionCall = 1;   // the document with which it was opened
inline constexpr LONG kParameterIds = 16;  // VT_ARRAY | VT_UI4
inline constexpr LONG kLiveValues =
    32;                                 // packed SParamUpdateInfo records: what is to be read again and again
inline constexpr LONG kDataState = 64;  // 0 unchanged, 1 modified, 2 invalid

// Code of a WM_COMMAND: the focus goes back to the field that had it.
inline constexpr WORD kTakeFocusBack = 0x430;
