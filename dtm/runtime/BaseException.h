#pragma once

#include <exception>
#include <source_location>
#include <string>
#include <string_view>

#include "dtm/runtime/ErrorCode.h"
#include "platform/com/ComError.h"
#include "platform/com/Guid.h"

// The place where this is called, as "Class::Method (File.cpp:42)", for exceptions and log records:
//     throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
std::wstring FormatSourceLocation(const std::source_location& place = std::source_location::current());
std::wstring FormatSourceLocation(std::wstring_view function, const std::source_location& place);

// Description, message and source of a COM error, on lines of their own.
std::wstring FormatComErrorReport(const _com_error& error);

// An exception of another library that comes with a code.
class IBaseExceptionAdapter {
public:
    virtual ~IBaseExceptionAdapter() = default;
    virtual WORD GetErrorCode() const = 0;
    virtual std::wstring GetLocation() const = 0;
    virtual std::wstring GetDescription() const = 0;
};

// The exception of the DTM: what went wrong, a technical description, and the way it took: one location per
// line, the newest first. Functions that guard their body use the ladders of dtm/runtime/CatchLadder.h.
class CBaseException {
public:
    CBaseException() = default;  // says that nothing has happened
    CBaseException(std::wstring location, ErrorCode code, std::wstring description = {});
    CBaseException(std::wstring location, std::wstring text, std::wstring description);
    CBaseException(std::wstring location, const _com_error& error);
    CBaseException(std::wstring location, const std::exception& error);
    CBaseException(std::wstring location, const IBaseExceptionAdapter& error);
    CBaseException(std::wstring location, const CBaseException& inner);

    // The text for the user, in the chosen language.
    std::wstring GetErrorText() const;
    // Throws a copy with this location in front.
    [[noreturn]] void Rethrow(const std::wstring& location) const;

    bool IsSet() const { return isSet_; }
    ErrorCode GetErrorCode() const { return code_; }
    const std::wstring& GetLocation() const { return location_; }
    const std::wstring& GetDescription() const { return description_; }
    void PrependLocation(const std::wstring& location);

    // The first "%m" becomes the error text, then the first "%d" the description and the first "%s" the
    // location.
    std::wstring FormatMessage(const std::wstring& pattern) const;

    // Leaves the exception as the thread's COM error information and returns its HRESULT.
    HRESULT PublishErrorInfo(REFCLSID classId, REFIID interfaceId) const;

private:
    std::wstring location_;
    std::wstring description_;
    std::wstring text_;  // the error text of code 512
    ErrorCode code_ = ErrorCode::NotSpecified;
    bool isSet_ = false;
};
