#pragma once

#include "platform/com/Bstr.h"
#include "platform/com/ComPtr.h"
#include "platform/com/ErrorInfo.h"
#include "platform/com/Unknown.h"

// The exception of every failed COM call; a clause of its own in the catch ladders.
class _com_error {
public:
    explicit _com_error(HRESULT error, IErrorInfoPtr info = nullptr)
        : error_(error), info_(std::move(info)) {}
    virtual ~_com_error() = default;

    HRESULT Error() const { return error_; }
    // The system's text for the code, or "Unknown error 0x%08X".
    _bstr_t ErrorMessage() const;
    // From the attached error info; empty without one.
    _bstr_t Description() const;
    _bstr_t Source() const;

private:
    HRESULT error_;
    IErrorInfoPtr info_;
};

// Raises a _com_error when `result` is a failure, with the thread's error info, which this clears.
void _com_util_CheckError(HRESULT result);
