/*
 * Calls methods and properties of an IDispatch object by name. Call first asks the object for the
 * id of the name, then packs the arguments into DISPPARAMS and invokes that id; ids are not kept
 * between calls. A failing HRESULT from either step leaves as a _com_error.
 */
#include "ui/framework/displays/DispatchCaller.h"

#include <array>
#include <vector>

#include "platform/com/ComError.h"

namespace {

constexpr LCID systemDefaultLocale = 0x0800;

}  // namespace

DISPID CDispatchCaller::GetDispId(const wchar_t* name) const {
    std::wstring text = name;
    // GetIDsOfNames takes a writable string, hence the copy.
    LPWSTR names[] = {text.data()};
    DISPID id = 0;
    _com_util_CheckError(object_->GetIDsOfNames(GUID_NULL, names, 1, systemDefaultLocale, &id));
    return id;
}

_variant_t CDispatchCaller::Call(const wchar_t* name, WORD flags, std::span<_variant_t> arguments) const {
    const DISPID id = GetDispId(name);
    // VARIANT has no destructor, so dropping this flat copy frees no string or object a second
    // time.
    std::vector<VARIANT> passed(arguments.begin(), arguments.end());  // which stay the caller's
    DISPPARAMS parameters{};
    parameters.rgvarg = passed.data();
    parameters.cArgs = static_cast<UINT>(passed.size());
    _variant_t result;
    _com_util_CheckError(object_->Invoke(id, GUID_NULL, systemDefaultLocale, flags, &parameters,
                                         result.GetAddress(), nullptr, nullptr));
    return result;
}

_variant_t CDispatchCaller::GetProperty(const wchar_t* name) const {
    return Call(name, DISPATCH_PROPERTYGET, {});
}

_variant_t CDispatchCaller::Invoke0(const wchar_t* method) const {
    return Call(method, DISPATCH_METHOD, {});
}

_variant_t CDispatchCaller::Invoke1(const wchar_t* method, const _variant_t& argument) const {
    std::array arguments{argument};
    return Call(method, DISPATCH_METHOD, arguments);
}

_variant_t CDispatchCaller::Invoke2(const wchar_t* method, const _variant_t& first,
                                    const _variant_t& second) const {
    // IDispatch wants the arguments in reverse: Invoke2(L"AddXY", 2.0, 7.0) passes 7.0, then 2.0.
    std::array arguments{second, first};
    return Call(method, DISPATCH_METHOD, arguments);
}
