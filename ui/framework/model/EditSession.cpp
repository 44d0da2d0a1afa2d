#include "ui/framework/model/EditSession.h"

#include "platform/com/ComError.h"

bool ManageEditSession(const IParameterAccessPtr& dtm, LONG dataSet, LONG code, const std::wstring& text) {
    VARIANT_BOOL accepted = VARIANT_FALSE;
    _com_util_CheckError(dtm->ManageEditSession(dataSet, code, _bstr_t(text).GetBSTR(), &accepted));
    return accepted != VARIANT_FALSE;
}
