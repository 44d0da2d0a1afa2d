#pragma once

#include "platform/com/Object.h"
#include "platform/system/Text.h"

// IDispatch with one method that callers reach by its name, with one argument.
template <class Interface>
class MethodByName : public IDispatchImpl<Interface> {
public:
    HRESULT GetIDsOfNames(REFIID, LPWSTR* names, UINT count, LCID, DISPID* ids) override {
        if (!names || !ids) return E_POINTER;
        if (count != 1 || _wcsicmp(names[0], MethodName()) != 0) return DISP_E_UNKNOWNNAME;
        *ids = methodId;
        return S_OK;
    }
    HRESULT Invoke(DISPID member, REFIID, LCID, WORD flags, DISPPARAMS* arguments, VARIANT* result, void*,
                   UINT*) override {
        if (member != methodId || !(flags & DISPATCH_METHOD)) return DISP_E_MEMBERNOTFOUND;
        if (!arguments || arguments->cArgs != 1 || !arguments->rgvarg) return E_INVALIDARG;
        _variant_t answer;
        const HRESULT called = CallMethod(arguments->rgvarg[0], answer);
        if (SUCCEEDED(called) && result) *result = answer.Detach();
        return called;
    }

protected:
    virtual LPCWSTR MethodName() const = 0;
    virtual HRESULT CallMethod(const VARIANT& argument, _variant_t& answer) = 0;

private:
    static constexpr DISPID methodId = 1;
};
