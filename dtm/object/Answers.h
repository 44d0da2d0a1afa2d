#pragma once

#include <string>

#include "dtm/runtime/CatchLadder.h"
#include "platform/com/Variant.h"

// How the methods of the frame's interfaces answer: with S_OK and an out argument that tells. Whatever the
// work throws is logged. A missing out argument is E_POINTER.

inline std::wstring ToText(BSTR text) {
    return std::wstring(BstrView(text));
}

// True when the work returns true.
template <class Work>
HRESULT AnswerFlag(const std::wstring& context, VARIANT_BOOL* flag, Work work,
                   const std::source_location& place = std::source_location::current()) {
    if (!flag) return E_POINTER;
    *flag = VARIANT_FALSE;
    LogFailures(
        context, [&] { *flag = ToVariantBool(work()); }, place);
    return S_OK;
}

// The work fills a text; the answer is what it has come to, also after a failure.
template <class Work>
HRESULT AnswerText(const std::wstring& context, BSTR* text, Work work,
                   const std::source_location& place = std::source_location::current()) {
    if (!text) return E_POINTER;
    *text = nullptr;
    std::wstring answer;
    LogFailures(
        context, [&] { work(answer); }, place);
    if (!answer.empty()) *text = _bstr_t(answer).copy();
    return S_OK;
}
