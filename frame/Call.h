#pragma once

// Calls from the frame into a DTM, written down in the transcript.
//
//     const Answer answer = CallDtm(transcript, "P1", dtm, DTM_METHOD(IDtm, SetLanguage), 1031);
//     if (!answer.Done()) ...
//
// The out argument, which is always the last, comes back in the answer.

#include <tuple>

#include "fdt/fdt.h"
#include "frame/Transcript.h"

template <class Interface, class... Parameters>
struct Method {
    const char* name;
    HRESULT (Interface::*function)(Parameters...);
};
// Methods may be declared in a base of the interface that is asked for.
template <class Interface, class Declaring, class... Parameters>
constexpr Method<Interface, Parameters...> MethodOf(const char* name,
                                                    HRESULT (Declaring::*function)(Parameters...)) {
    return {name, function};
}

#define DTM_METHOD(Interface, Name) MethodOf<Interface>(#Interface "." #Name, &Interface::Name)

struct Answer {
    HRESULT result = E_NOINTERFACE;
    VARIANT_BOOL flag = VARIANT_TRUE;  // stays TRUE for methods without one
    CComBSTR text;
    CComPtr<IUnknown> object;

    // S_OK with FALSE is a refusal too.
    bool Done() const { return result == S_OK && flag != VARIANT_FALSE; }
    std::string Text() const { return ToUtf8(text.View()); }
    std::string Describe() const {
        return DescribeResult(result) + (hasFlag ? " " + DescribeOut(flag) : "") +
               (text.m_str ? " " + DescribeOut(text.m_str) : "");
    }

    bool hasFlag = false;
    VARIANT_BOOL* Out(VARIANT_BOOL*) {
        hasFlag = true;
        flag = VARIANT_FALSE;
        return &flag;
    }
    BSTR* Out(BSTR*) { return &text; }
    IUnknown** Out(IUnknown**) { return &object; }
};

// Answers E_NOINTERFACE when the object lacks the interface.
template <class Interface, class... Parameters, class... Arguments>
Answer CallDtm(Transcript& transcript, const std::string& name, IUnknown* dtm,
               const Method<Interface, Parameters...>& method, const Arguments&... arguments) {
    std::string list;
    ((list += (list.empty() ? "" : ", ") + Describe(arguments)), ...);
    const auto call = transcript.Begin('>', name + " " + method.name + "(" + list + ")");
    Answer answer;
    const CComQIPtr<Interface> target(dtm);
    if (target) {
        if constexpr (sizeof...(Arguments) < sizeof...(Parameters)) {
            using Last = std::tuple_element_t<sizeof...(Parameters) - 1, std::tuple<Parameters...>>;
            answer.result = (target->*method.function)(arguments..., answer.Out(Last()));
        } else {
            answer.result = (target->*method.function)(arguments...);
        }
    }
    transcript.End(call, answer.Describe());
    return answer;
}
