#include "platform/window/ExceptionSink.h"

#include <cstdio>
#include <exception>
#include <mutex>

#include "platform/com/ComError.h"
#include "platform/system/NeverDestroyed.h"
#include "platform/system/Text.h"

namespace {

// The lock guards the sink; it is called without it.
struct SinkHolder {
    std::mutex lock;
    ExceptionSink sink;
};

SinkHolder& Holder() {
    static NeverDestroyed<SinkHolder> holder;
    return *holder;
}

std::string TextOfException() {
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
    SinkHolder& holder = Holder();
    std::lock_guard guard(holder.lock);
    return std::exchange(holder.sink, std::move(sink));
}

void ReportException(HWND window, UINT message) {
    const std::string text = TextOfException();
    ExceptionSink sink;
    {
        SinkHolder& holder = Holder();
        std::lock_guard guard(holder.lock);
        sink = holder.sink;
    }
    if (sink) {
        sink(window, message, text);
    } else {
        std::fprintf(stderr, "Exception in window message 0x%04X: %s\n", message, text.c_str());
    }
}
