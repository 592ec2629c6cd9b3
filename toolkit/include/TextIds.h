#pragma once

// Texts that several places say, by their numbers in toolkit/texts/toolkit_messages.cpp.

#include "platform/platform.h"

inline constexpr UINT kCommunicationText = 103;  // while it runs
inline constexpr UINT kVerifyingText = 104;
inline constexpr UINT kTransactionFailed = 840;
inline constexpr UINT kLinearText = 973;
inline constexpr LONG kLockFailed = 2003;
inline constexpr LONG kOtherDeviceType = 2005;
inline constexpr LONG kNoAnswerMessage = 7005;
