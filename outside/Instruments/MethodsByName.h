#pragma once

#include <algorithm>
#include <functional>
#include <vector>

#include "platform/com/Object.h"
#include "platform/system/Text.h"

// IDispatch for callers that reach some of an object's methods by name.
template <class Interface>
class MethodsByName : public IDispatchImpl<Interface> {
public:
    HRESULT GetIDsOfNames(REFIID, LPWSTR* names, UINT count, LCID, DISPID* ids) override {
        if (!names || !ids) return E_POINTER;
        if (count != 1) return DISP_E_UNKNOWNNAME;
        const std::vector<Method> methods = Methods();
        const auto found = std::ranges::find_if(
            methods, [&](const Method& method) { return _wcsicmp(method.name, names[0]) == 0; });
        if (found == methods.end()) return DISP_E_UNKNOWNNAME;
        *ids = static_cast<DISPID>(found - methods.begin());
        return S_OK;
    }
    HRESULT Invoke(DISPID member, REFIID, LCID, WORD flags, DISPPARAMS* passed, VARIANT* result, void*,
                   UINT*) override {
        const std::vector<Method> methods = Methods();
        if (member < 0 || member >= std::ssize(methods) || !(flags & DISPATCH_METHOD))
            return DISP_E_MEMBERNOTFOUND;
        const Method& method = methods[static_cast<std::size_t>(member)];
        if (!passed || passed->cArgs != method.types.size()) return E_INVALIDARG;

        Arguments arguments;
        for (UINT i = 0; i < passed->cArgs; ++i) {
            const VARIANT& given = passed->rgvarg[passed->cArgs - 1 - i];
            const HRESULT converted =
                VariantChangeType(arguments.emplace_back().GetAddress(), &given, 0, method.types[i]);
            if (FAILED(converted)) return converted;
        }
        _variant_t answer;
        const HRESULT called = method.call(arguments, answer);
        if (SUCCEEDED(called) && result) *result = answer.Detach();
        return called;
    }

protected:
    using Arguments = std::vector<_variant_t>;  // first one first
    struct Method {
        LPCWSTR name;
        std::vector<VARTYPE> types;  // of its arguments, into which the caller's are converted
        std::function<HRESULT(Arguments& arguments, _variant_t& answer)> call;
    };
    virtual std::vector<Method> Methods() = 0;
};
