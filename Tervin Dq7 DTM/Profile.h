/*
 * Gives the classes of this library their fixed CLSIDs and declares the profile they share. The
 * ids are inline constants, so their addresses are the same in each source file and can serve as
 * template arguments.
 */
#pragma once

#include "toolkit/include/DtmProfile.h"

// Classes of this library
inline constexpr CLSID CLSID_Tervin_Dq7 = MakeGuid("BD7F140B-82AA-499C-B82B-B0D160A1BD19");
inline constexpr CLSID CLSID_DtmThread = MakeGuid("35F74FB4-04A3-4EA9-B343-8EA7BF9DF357");
inline constexpr CLSID CLSID_MyConnection = MakeGuid("2DCE3D7E-6CD0-490E-8198-6D6A02D0905A");
inline constexpr CLSID CLSID_HartProcessChannel = MakeGuid("977DC7DC-8269-4521-BBAF-D824C2B4E61F");
inline constexpr CLSID CLSID_OnlineParameterize = MakeGuid("F370DE2B-0C0A-4DB6-8DFE-F9E3629B4331");

namespace dq7 {

// The reference stays valid until the process ends; callers need not copy the profile.
const DtmProfile& Profile();

}  // namespace dq7
