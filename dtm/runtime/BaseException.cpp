/*
 * Builds the DTM's exceptions and turns them into text or COM error information. Errors of other
 * kinds go through the constructor that takes a code, with their own report as the description,
 * while an inner exception is copied and only its trace grows. GetErrorText chooses the text for
 * the user, and both FormatMessage and PublishErrorInfo rely on it.
 */
#include "dtm/runtime/BaseException.h"

#include <algorithm>

#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/StringUtilities.h"
#include "platform/com/Registry.h"
#include "platform/system/Number.h"
#include "platform/system/Text.h"

namespace {

// The compiler gives the whole signature: "static bool CThing::Find(const Key&) [with Key = int]".
std::wstring GetQualifiedName(std::string_view signature) {
    // Without a parenthesis find returns npos, which min turns into the whole length. In the
    // example above the name ends before "(const" and begins after "static bool ", which leaves
    // "CThing::Find".
    const std::size_t end = std::min(signature.find('('), signature.size());
    std::size_t begin = 0;
    int depth = 0;  // of template arguments, which may hold blanks
    for (std::size_t i = 0; i < end; ++i) {
        if (signature[i] == '<') ++depth;
        if (signature[i] == '>') --depth;
        // The last blank outside template arguments wins, so specifiers and the return type drop
        // away.
        if (signature[i] == ' ' && depth == 0) begin = i + 1;
    }
    return FromUtf8(signature.substr(begin, end - begin));
}

}  // namespace

std::wstring FormatSourceLocation(const std::source_location& place) {
    return FormatSourceLocation(GetQualifiedName(place.function_name()), place);
}

std::wstring FormatSourceLocation(std::wstring_view function, const std::source_location& place) {
    const std::string_view path = place.file_name();
    // Without a slash rfind returns npos, and adding 1 wraps to 0, so the whole path is kept.
    return FormatText(L"%s (%s:%u)", std::wstring(function), FromUtf8(path.substr(path.rfind('/') + 1)),
                      place.line());
}

std::wstring FormatComErrorReport(const _com_error& error) {
    return L"Report:\nDescription: " + error.Description().str() + L"\nError Message: " +
           error.ErrorMessage().str() + L"\nSource: " + error.Source().str() + L"\n";
}

CBaseException::CBaseException(std::wstring location, ErrorCode code, std::wstring description)
    : location_(std::move(location)), description_(std::move(description)), code_(code), isSet_(true) {}

CBaseException::CBaseException(std::wstring location, std::wstring text, std::wstring description)
    : location_(std::move(location)),
      description_(std::move(description)),
      text_(std::move(text)),
      isSet_(true) {}

CBaseException::CBaseException(std::wstring location, const _com_error& error)
    : CBaseException(std::move(location), ErrorCode::ComException, FormatComErrorReport(error)) {}

CBaseException::CBaseException(std::wstring location, const std::exception& error)
    : CBaseException(std::move(location), ErrorCode::StandardException, FromUtf8(error.what())) {}

// The adapter's number becomes the ErrorCode as it stands: 565 is Timeout.
CBaseException::CBaseException(std::wstring location, const IBaseExceptionAdapter& error)
    : CBaseException(std::move(location) + L"\n", ErrorCode{error.GetErrorCode()}, error.GetDescription()) {}

// The copy comes first, so code, texts and the set flag are those of the inner exception.
CBaseException::CBaseException(std::wstring location, const CBaseException& inner) : CBaseException(inner) {
    PrependLocation(location);
}

std::wstring CBaseException::GetErrorText() const {
    // This code stands for an exception with a text of its own. A description alone does not
    // replace a missing text.
    if (code_ == ErrorCode::NotSpecified) return text_;
    const std::wstring key = CLanguageSupport::GetErrorText(code_);
    // A text in the language table takes precedence; the built-in one serves when the key has no
    // entry.
    return GetLanguageSupport().FindText(key).value_or(GetDefaultErrorText(code_));
}

void CBaseException::Rethrow(const std::wstring& location) const {
    throw CBaseException(location, *this);
}

void CBaseException::PrependLocation(const std::wstring& location) {
    location_ = location + L"\n" + location_;
}

std::wstring CBaseException::FormatMessage(const std::wstring& pattern) const {
    std::wstring message = CStringUtilities::Replace(pattern, L"%m", GetErrorText());
    message = CStringUtilities::Replace(message, L"%d", description_);
    return CStringUtilities::Replace(message, L"%s", location_);
}

HRESULT CBaseException::PublishErrorInfo(REFCLSID classId, REFIID interfaceId) const {
    // A failure of the interface-specific facility with the code in the low bits: 529, which is
    // 0x211, gives 0x80040211.
    const auto result = static_cast<HRESULT>(0x80040000 | static_cast<DWORD>(code_));
    ICreateErrorInfoPtr info;
    // Without an error object the caller still gets the HRESULT and loses only the texts.
    if (FAILED(CreateErrorInfo(&info))) return result;

    info->SetGUID(interfaceId);
    // A class without a ProgID leaves the source unset. The string belongs to the caller, who has
    // to free it with CoTaskMemFree.
    LPWSTR progId = nullptr;
    if (SUCCEEDED(ProgIDFromCLSID(classId, &progId))) {
        info->SetSource(progId);
        CoTaskMemFree(progId);
    }
    // SetDescription takes a pointer to non-const characters, hence the local string.
    std::wstring description = GetErrorText();
    info->SetDescription(description.data());
    SetErrorInfo(0, IErrorInfoPtr(info));
    return result;
}
