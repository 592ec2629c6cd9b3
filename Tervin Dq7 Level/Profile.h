/*
 * Fixes the ids of the library's COM classes and declares the access to its profile. Registration,
 * profile and class templates refer to the same constants.
 */
#pragma once

#include "toolkit/include/DtmProfile.h"

// Classes of this library
inline constexpr CLSID CLSID_Tervin_Dq7_Level = MakeGuid("E4BBA187-9D2C-422F-B41D-36DE4D1D39D0");
// Being inline, each id has one address in the whole library, which the templates rely on when
// they take &CLSID_DtmThread as an argument.
inline constexpr CLSID CLSID_DtmThread = MakeGuid("06B09DAB-C2B9-4D07-85BD-AD4C9216676F");
inline constexpr CLSID CLSID_MyConnection = MakeGuid("266A2384-F0B7-4F39-A455-CF243FB444C9");
inline constexpr CLSID CLSID_HartProcessChannel = MakeGuid("D798142A-F958-4E42-8EFB-46F1FAC1DC3A");
inline constexpr CLSID CLSID_OnlineParameterize = MakeGuid("86FDD637-06AB-432F-A285-1FAD99731EC9");

namespace level {

const DtmProfile& Profile();

}  // namespace level
