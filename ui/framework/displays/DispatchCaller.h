#pragma once

#include <span>

#include "platform/com/ComPtr.h"
#include "platform/com/Variant.h"

// Calls an object of another maker by the names of its methods. A failure, an unknown name too, is a
// _com_error.
class CDispatchCaller {
public:
    explicit CDispatchCaller(IDispatch* object) : object_(object) {}

    DISPID GetDispId(const wchar_t* name) const;
    _variant_t GetProperty(const wchar_t* name) const;
    _variant_t Invoke0(const wchar_t* method) const;
    _variant_t Invoke1(const wchar_t* method, const _variant_t& argument) const;
    _variant_t Invoke2(const wchar_t* method, const _variant_t& first, const _variant_t& second) const;

private:
    // The last argument comes first.
    _variant_t Call(const wchar_t* name, WORD flags, std::span<_variant_t> arguments) const;

    IDispatchPtr object_;
};
