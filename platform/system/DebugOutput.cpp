#include "platform/system/DebugOutput.h"

#include <cstdio>
#include <cstdlib>
#include <mutex>

#include "platform/system/NeverDestroyed.h"
#include "platform/system/Text.h"

namespace {

struct DebugOutput {
    std::mutex lock;
    std::function<void(const std::wstring&)> sink;
};

DebugOutput& GetDebugOutput() {
    static NeverDestroyed<DebugOutput> output;
    return *output;
}

}  // namespace

void OutputDebugStringW(LPCWSTR text) {
    DebugOutput& output = GetDebugOutput();
    const std::lock_guard guard(output.lock);
    if (output.sink) {
        output.sink(text);
    } else {
        std::fputs(ToUtf8(text).c_str(), stderr);
    }
}

bool IsDebuggerPresent() {
    const char* const value = std::getenv("DEBUG_OUTPUT");
    return value && *value;
}

void SetDebugOutput(std::function<void(const std::wstring&)> sink) {
    DebugOutput& output = GetDebugOutput();
    const std::lock_guard guard(output.lock);
    output.sink = std::move(sink);
}
