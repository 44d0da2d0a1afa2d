/*
 * Sorts the exception being handled by its type, either into a CBaseException or into a log
 * record. Both functions throw it again with a bare throw and catch it in a ladder of handlers;
 * outside a catch block that throw would end the program.
 */
#include "dtm/runtime/CatchLadder.h"

#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/Logger.h"
#include "platform/system/Text.h"

CBaseException GetCaughtException(const std::source_location& place) {
    std::wstring location = FormatSourceLocation(place);
    try {
        // The first matching handler wins, so an exception that is both a std::exception and an
        // adapter counts as a std::exception.
        throw;
    } catch (const CBaseException& error) {
        // Keeps the code and the texts and puts this location in front of the trace.
        return {std::move(location), error};
    } catch (const _com_error& error) {
        return {std::move(location), error};
    } catch (const _bstr_t& text) {
        // The thrown text itself becomes the error text, under the code NotSpecified.
        return {std::move(location), text.str(), L""};
    } catch (const std::exception& error) {
        return {std::move(location), error};
    } catch (const IBaseExceptionAdapter& error) {
        return {std::move(location), error};
    } catch (...) {
        return {std::move(location), ErrorCode::UnknownError};
    }
}

void LogCaughtException(std::wstring_view context, const std::source_location& place) {
    // What was thrown inside the DTM brings its own trace; for the rest the file and the line of the catch
    // have to do.
    const std::wstring location = FormatSourceLocation(L"", place);
    const auto log = [&](std::wstring_view where, std::wstring_view message, std::wstring_view details) {
        GetLogger().Log(LogLevel::Error, context, where, message, details);
    };
    try {
        throw;
    } catch (const CBaseException& error) {
        log(error.GetLocation(), error.GetErrorText(), error.GetDescription());
    } catch (const _com_error& error) {
        log(location, L"COM exception", FormatComErrorReport(error));
    } catch (const _bstr_t& text) {
        log(location, text.view(), L"");
    } catch (const std::exception& error) {
        log(location, L"C++ Exception", FromUtf8(error.what()));
    } catch (const IBaseExceptionAdapter& error) {
        // The adapter's own location is logged in place of the catch's, and its number is written
        // out as it is, without a lookup of its text.
        log(error.GetLocation(),
            L"IBaseExceptionAdapter Exception, ErrorCode=" + CConversions::to_string(error.GetErrorCode()),
            error.GetDescription());
    } catch (...) {
        log(location, L"Unhandled Exception", L"");
    }
}
