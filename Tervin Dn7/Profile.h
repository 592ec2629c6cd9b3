/*
 * Names the COM classes of this library and gives access to its profile. The ids are inline
 * constants with one address in the whole library, which lets templates such as CComCoClass take
 * them by pointer. Registered clients find the classes by these values, so they must not change.
 */
#pragma once

#include "toolkit/include/DtmProfile.h"

// Classes of this library
inline constexpr CLSID CLSID_Tervin_Dn7 = MakeGuid("5D2CCFE5-2F9D-47EE-9D55-91D5F07372DA");
inline constexpr CLSID CLSID_DtmThread = MakeGuid("325794B1-9333-4143-BE07-A84A8DE748A0");
inline constexpr CLSID CLSID_MyConnection = MakeGuid("F9E4F2B8-9194-4FB1-A48B-C8E80CFA4212");
inline constexpr CLSID CLSID_HartProcessChannel = MakeGuid("2256A877-C08D-44F5-B1C3-9845B1A61D67");
inline constexpr CLSID CLSID_OnlineParameterize = MakeGuid("C2691FCE-8D39-4942-9616-A750435F265E");

namespace dn7 {

// Built on the first call, so static objects in other files can use it while the library is still
// loading.
const DtmProfile& Profile();

}  // namespace dn7
