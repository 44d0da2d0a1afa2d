/*
 * Turns the exception in flight into text and hands it to one sink shared by the process, or to
 * standard error if none is set.
 */
#include "platform/window/ExceptionSink.h"

#include <cstdio>
#include <exception>

#include "platform/com/ComError.h"
#include "platform/system/NeverDestroyed.h"
#include "platform/system/Text.h"
#include "platform/window/SharedFunction.h"

namespace {

SharedFunction<void(HWND, UINT, const std::string&)>& Sink() {
    static NeverDestroyed<SharedFunction<void(HWND, UINT, const std::string&)>> sink;
    return *sink;
}

std::string TextOfException() {
    // Rethrowing gives the exception its type back. This works only while a handler is active;
    // otherwise the program terminates.
    try {
        throw;
    } catch (const _com_error& error) {
        return "COM error " + std::to_string(error.Error()) + ": " + ToUtf8(error.ErrorMessage().view());
    } catch (const std::exception& error) {
        return error.what();
    } catch (const _bstr_t& text) {
        return ToUtf8(text.view());
    } catch (...) {
        return "unknown exception";
    }
}

}  // namespace

ExceptionSink SetExceptionSink(ExceptionSink sink) {
    return Sink().Exchange(std::move(sink));
}

void ReportException(HWND window, UINT message) {
    const std::string text = TextOfException();
    // Held as a local copy, so that the call survives another sink being set meanwhile.
    if (const ExceptionSink sink = Sink().Get()) {
        sink(window, message, text);
    } else {
        std::fprintf(stderr, "Exception in window message 0x%04X: %s\n", message, text.c_str());
    }
}
