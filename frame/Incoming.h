#pragma once

// Calls from a DTM into the frame, written down in the transcript.
//
//     HRESULT Container::LockDataSet(BSTR tag, VARIANT_BOOL* result) {
//         Incoming call(*m_transcript, m_name, "IFdtContainer.LockDataSet", tag);
//         ...
//         return call.Answer(result, granted);
//     }

#include "frame/Transcript.h"

class Incoming {
public:
    template <class... Arguments>
    Incoming(Transcript& transcript, const std::string& name, const char* method,
             const Arguments&... arguments)
        : m_transcript(transcript) {
        std::string list;
        ((list += (list.empty() ? "" : ", ") + Describe(arguments)), ...);
        m_call = transcript.Begin('<', name + " " + method + "(" + list + ")");
    }
    ~Incoming() { m_transcript.End(m_call, m_answer); }
    Incoming(const Incoming&) = delete;
    Incoming& operator=(const Incoming&) = delete;

    HRESULT Answer(HRESULT result = S_OK) {
        m_answer = DescribeResult(result);
        return result;
    }
    HRESULT Answer(VARIANT_BOOL* out, bool flag) {
        if (!out) return Answer(E_POINTER);
        *out = flag ? VARIANT_TRUE : VARIANT_FALSE;
        m_answer = "S_OK " + DescribeFlag(*out);
        return S_OK;
    }
    HRESULT Answer(BSTR* out, const CComBSTR& text) {
        if (!out) return Answer(E_POINTER);
        *out = text.Copy();
        m_answer = "S_OK " + Describe(text);
        return S_OK;
    }

private:
    Transcript& m_transcript;
    Transcript::Open m_call;
    std::string m_answer = "no answer";
};
