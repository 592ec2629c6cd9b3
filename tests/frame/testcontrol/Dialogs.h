#pragma once

// The test control's windows: a frame with a tree and three pages that together have every kind of control.

inline constexpr int IDD_FRAME = 100;
inline constexpr int IDD_FIELDS = 101;
inline constexpr int IDD_LISTS = 102;
inline constexpr int IDD_DISPLAY = 103;

inline constexpr int IDC_APPLY = 1250;
inline constexpr int IDC_TREE = 1205;
inline constexpr int IDC_PAGES = 1206;

inline constexpr int IDC_TAG = 2001;
inline constexpr int IDC_SERIAL = 2002;
inline constexpr int IDC_LOCKED = 2003;
inline constexpr int IDC_UNIT = 2004;
inline constexpr int IDC_CHECK = 2005;
inline constexpr int IDC_RADIO_1 = 2006;
inline constexpr int IDC_RADIO_2 = 2007;
inline constexpr int IDC_ASK = 2008;
inline constexpr int IDC_TAG_ICON = 2009;
inline constexpr int IDC_REPORT = 2020;
inline constexpr int IDC_CHOICES = 2021;
inline constexpr int IDC_PICTURE = 2022;
inline constexpr int IDC_SCROLL = 2023;
inline constexpr int IDC_SCROLLED = 2024;
inline constexpr int IDC_FREE_CHOICE = 2025;
inline constexpr int IDC_BAR = 2030;

// Gives the library its dialogs and pictures.
void SetTestResources();
