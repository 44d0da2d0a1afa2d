/*
 * Throws _com_error with a description attached; should CreateErrorInfo fail, the code is still
 * thrown, without it.
 */
#include "platform/xml/Failure.h"

namespace xml {

void Fail(HRESULT code, const std::wstring& description) {
    ICreateErrorInfoPtr info;
    if (SUCCEEDED(CreateErrorInfo(&info))) {
        info->SetSource(_bstr_t(L"platform_xml").GetBSTR());
        info->SetDescription(_bstr_t(description).GetBSTR());
    }
    throw _com_error(code, IErrorInfoPtr(info));
}

}  // namespace xml
