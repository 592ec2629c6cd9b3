#pragma once

// How the methods of the frame refuse.
//
//     HRESULT CFoo::PrepareToDelete(VARIANT_BOOL* result) {
//         return FdtMethod(*this, result, {E_POINTER, StatesFrom(dsCONFIGURED, dsCONFIGURED)}, [&] {
//             return IsFree() ? S_OK : S_FALSE;
//         });
//     }
//
// A refusal is S_FALSE with FALSE in the out flag: the frame's call came at the wrong time, from a user who
// may not do this, or a step of it failed. The body answers S_OK for TRUE, S_FALSE for a refusal, or an
// error. The object is held while the body runs, which may wait and let everything in.

#include "toolkit/dtm/DtmSession.h"
#include "toolkit/include/DeviceWork.h"

using DtmStates = DWORD;  // one bit for each DtmState

constexpr DtmStates StatesOf(std::initializer_list<DtmState> states) {
    DtmStates set = 0;
    for (const DtmState state : states) set |= 1u << state;
    return set;
}
constexpr DtmStates StatesFrom(DtmState first, DtmState last) {
    return (2u << last) - (1u << first);
}
inline constexpr DtmStates kAnyState = ~0u;

// From a body: the call itself went well (S_OK), but the out flag is FALSE.
inline constexpr HRESULT kDoneButFalse = 2;

struct FdtRule {
    HRESULT withoutResult;  // for a null out flag
    DtmStates states = kAnyState;
    DWORD userLevel = 0;  // the least one that may call
};

template <class Body>
HRESULT FdtMethod(DtmSession& dtm, VARIANT_BOOL* result, const FdtRule& rule, Body body) {
    if (!result) return rule.withoutResult;
    *result = VARIANT_FALSE;
    if (!(rule.states >> dtm.State() & 1) || dtm.UserLevel() < rule.userLevel) return S_FALSE;
    const CComPtr<IUnknown> alive(dtm.GetControllingUnknown());
    const HRESULT answer = FromFrame(body);
    if (answer == S_OK) *result = VARIANT_TRUE;
    return answer == kDoneButFalse ? S_OK : answer;
}
