#pragma once

// The parameters that every DTM has, under the same numbers. Pages, engines and outside tools rely on them.

#include "platform/platform.h"

namespace common {

inline constexpr DWORD Tag = 1;
inline constexpr DWORD FrameLabel = 2;

// States of the DTM object
inline constexpr DWORD OnlineHolds = 10;       // how many need the device online
inline constexpr DWORD UploadRuns = 11;        // 1 while it does
inline constexpr DWORD DownloadRuns = 12;      // likewise
inline constexpr DWORD Connection = 13;        // a name for the communication that the frame gave
inline constexpr DWORD OnlinePagesOpen = 893;  // 1 while they are
inline constexpr DWORD Progress = 894;
inline constexpr DWORD DataSetState = 895;  // 2 while pages hold changes, else 1
inline constexpr DWORD DeviceName = 990;
inline constexpr DWORD DeviceKind = 991;  // its enumeration has one entry, the kind's name

// How the device is reached
inline constexpr DWORD LongFrameRequired = 120;
inline constexpr DWORD ShortAddress = 121;
inline constexpr DWORD LongAddress = 122;  // and the four behind it

// What the device told last
inline constexpr DWORD StatusWord = 128;
inline constexpr DWORD DeviceStatus = 749;
inline constexpr DWORD DeviceType = 753;    // its code; a data set has it from the start
inline constexpr DWORD ResponseCode = 814;  // methods and pages judge their last command by it
inline constexpr DWORD DeviceId = 821;      // 0 until it has told it
inline constexpr DWORD LoopCurrent = 856;

}  // namespace common
