#include "ui/framework/FailureText.h"

#include "dtm/runtime/CatchLadder.h"
#include "platform/system/Text.h"

std::wstring GetFailureText() {
    try {
        throw;
    } catch (const _com_error& error) {
        const _bstr_t description = error.Description();
        return !description ? error.ErrorMessage().str() : description.str();
    } catch (const std::exception& error) {
        return FromUtf8(error.what());
    } catch (...) {
        return GetCaughtException().GetErrorText();
    }
}
