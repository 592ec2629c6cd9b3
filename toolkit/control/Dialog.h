#pragma once

// The window of the online parameterization. What is not in its template, the control makes itself.

#include "platform/window/dialog.h"

inline constexpr int IDD_PARAMETERIZATION = 203;
inline constexpr int IDC_APPLY = 1250;
inline constexpr int IDC_PAGE_TREE = 1205;
inline constexpr int IDC_PAGE_CONTAINER = 0xFFF4;
inline constexpr int IDC_STATUS_LINE = 3004;
inline constexpr int IDC_IDENTIFICATION = 3006;

extern const DialogTemplate kParameterizationDialog;
