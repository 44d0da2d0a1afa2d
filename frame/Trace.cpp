/*
 * Writes one line to the debug output, with local time and thread id before the event and the
 * details after it, and returns at once when no debugger is present.
 */
#include "frame/Trace.h"

#include "platform/system/Clock.h"
#include "platform/system/DebugOutput.h"
#include "platform/system/FormatText.h"
#include "platform/system/Thread.h"

void Trace(const wchar_t* event, const std::wstring& what, const std::vector<std::wstring>& details) {
    if (!IsDebuggerPresent()) return;
    SYSTEMTIME now;
    GetLocalTime(&now);
    std::wstring line =
        FormatText(L"[%04d-%02d-%02d %2d:%02d:%02d.%03d] [TID=%u] %s %s", now.wYear, now.wMonth, now.wDay,
                   now.wHour, now.wMinute, now.wSecond, now.wMilliseconds, GetCurrentThreadId(), event, what);
    for (const std::wstring& detail : details) {
        // An empty detail is left out together with its comma.
        if (!detail.empty()) line += L", " + detail;
    }
    OutputDebugStringW((line + L"\n").c_str());
}
