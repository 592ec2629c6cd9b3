#pragma once

// Calls from a DTM into the frame, written down in the transcript. No exception leaves them.
//
//     HRESULT Channel::GetSupportedProtocols(BSTR* protocols) {
//         return Receive(*m_transcript, m_name, "IFdtCommunication.GetSupportedProtocols", protocols, [&] {
//             *protocols = ...;
//             return S_OK;
//         });
//     }

#include <new>

#include "frame/Transcript.h"

// For methods without out argument.
inline constexpr std::nullptr_t kNoOut = nullptr;

// `out` is cleared before `work` runs; a null pointer there is the caller's fault. The arguments behind the
// work are for the transcript only.
template <class Out, class Work, class... Arguments>
HRESULT Receive(Transcript& transcript, const std::string& name, const char* method, Out out, Work work,
                const Arguments&... arguments) {
    std::string list;
    ((list += (list.empty() ? "" : ", ") + Describe(arguments)), ...);
    const auto call = transcript.Begin('<', name + " " + method + "(" + list + ")");
    constexpr bool answers = !std::is_same_v<Out, std::nullptr_t>;
    HRESULT result = E_POINTER;
    try {
        bool complete = true;
        if constexpr (answers) {
            complete = out != nullptr;
            if (complete) *out = {};
        }
        if (complete) result = work();
    } catch (const std::bad_alloc&) {
        result = E_OUTOFMEMORY;
    } catch (const std::exception&) {
        result = E_FAIL;
    }
    std::string answer = DescribeResult(result);
    if constexpr (answers) {
        if (out) answer += " " + DescribeOut(*out);
    }
    transcript.End(call, answer);
    return result;
}

inline VARIANT_BOOL ToFlag(bool value) {
    return value ? VARIANT_TRUE : VARIANT_FALSE;
}
