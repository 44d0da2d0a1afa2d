/*
 * Turns failed results into thrown _com_error objects and error codes into readable text.
 * _com_util_CheckError takes the thread's error info along, while _com_raise_error throws without
 * any. Description and Source query that info only when they are called.
 */
#include "platform/com/ComError.h"

#include "platform/system/Number.h"

namespace {

struct Message {
    HRESULT error;
    const wchar_t* text;
};

constexpr Message messages[] = {
    {E_FAIL, L"Unspecified error"},
    {E_POINTER, L"Invalid pointer"},
    {REGDB_E_CLASSNOTREG, L"Class not registered"},
    {E_NOINTERFACE, L"No such interface supported"},
    {E_OUTOFMEMORY, L"Not enough memory resources"},
    {E_NOTIMPL, L"Not implemented"},
    {E_INVALIDARG, L"The parameter is incorrect."},
    {E_ACCESSDENIED, L"Access is denied."},
    {E_ABORT, L"Operation aborted"},
    {E_UNEXPECTED, L"Catastrophic failure"},
    {DISP_E_TYPEMISMATCH, L"Type mismatch."},
    {DISP_E_OVERFLOW, L"Out of present range."},
    {RPC_E_DISCONNECTED, L"The object invoked has disconnected from its clients."},
    {CO_E_NOTINITIALIZED, L"CoInitialize has not been called."},
};

}  // namespace

_bstr_t _com_error::ErrorMessage() const {
    for (const Message& message : messages) {
        if (message.error == error_) return message.text;
    }
    // A code that the table lacks is shown in hex: 0x80040001 becomes "Unknown error 0x80040001".
    return FormatText(L"Unknown error 0x%08X", error_);
}

_bstr_t _com_error::Description() const {
    _bstr_t text;
    // The result is ignored: when the call fails and writes nothing, the text stays empty.
    if (info_) info_->GetDescription(text.GetAddress());
    return text;
}

_bstr_t _com_error::Source() const {
    _bstr_t text;
    if (info_) info_->GetSource(text.GetAddress());
    return text;
}

void _com_util_CheckError(HRESULT result) {
    // Returns before touching the error info, so a success leaves the thread's info in place.
    if (SUCCEEDED(result)) return;
    IErrorInfoPtr info;
    GetErrorInfo(0, &info);
    throw _com_error(result, info);
}

void _com_raise_error(HRESULT result) {
    throw _com_error(result);
}
