#include "dtm/runtime/Logger.h"

#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"
#include "platform/system/Clock.h"
#include "platform/system/DebugOutput.h"
#include "platform/system/NeverDestroyed.h"
#include "platform/system/Number.h"
#include "platform/system/Text.h"
#include "platform/system/Thread.h"
#include "platform/system/Wait.h"

namespace {

constexpr struct {
    const wchar_t* name;
    LogLevel level;
} levelNames[] = {
    {L"LOG_LEVEL_LIBRARY_TRACE", LogLevel::LibraryTrace},
    {L"LOG_LEVEL_TRACE", LogLevel::Trace},
    {L"LOG_LEVEL_INFO", LogLevel::Info},
    {L"LOG_LEVEL_WARNING", LogLevel::Warning},
    {L"LOG_LEVEL_ERROR", LogLevel::Error},
};

// 0 for a text that is no number.
ULONG ToNumberOrZero(std::wstring_view text) {
    try {
        return CConversions::to_unsigned_long(text);
    } catch (const std::exception&) {
        return 0;
    }
}

std::wstring FormatPrefix() {
    SYSTEMTIME now;
    GetLocalTime(&now);
    return FormatText(L"[%04d-%02d-%02d %2d:%02d:%02d.%03d] [TID=%u] ", now.wYear, now.wMonth, now.wDay,
                      now.wHour, now.wMinute, now.wSecond, now.wMilliseconds, GetCurrentThreadId());
}

std::string ToFileText(std::wstring_view text) {
    std::string bytes;
    for (const char c : ToUtf8(text)) {
        if (c == '\n' && !bytes.ends_with('\r')) bytes += '\r';
        bytes += c;
    }
    return bytes;
}

}  // namespace

LogLevel TextToLogLevel(std::wstring_view text) {
    for (const auto& entry : levelNames) {
        if (text == entry.name) return entry.level;
    }
    const ULONG number = ToNumberOrZero(text);
    return number >= 1 && number <= 5 ? static_cast<LogLevel>(number) : LogLevel::Error;
}

bool CLogger::Configure(const std::wstring& xml) {
    if (isConfigured_) return true;
    // The loader logs too, so the document is read before the lock is taken.
    IXMLDOMNodePtr path, level;
    std::wstring truncate, maximumSize;
    try {
        const IXMLDOMDocument2Ptr document =
            GetXMLLoader().LoadFromString(xml, false, GetNullNamespaceManager());
        path = document->selectSingleNode(L"//Configuration/@outFile");
        level = document->selectSingleNode(L"//Configuration/@logLevel");
        truncate = CXMLUtilities::GetNodeValue(document, L"//@truncate", false);
        maximumSize = CXMLUtilities::GetNodeValue(document, L"//@maxSize", false);
    } catch (...) {
        return isConfigured_;  // there is no log yet to tell it to
    }

    const std::lock_guard guard(lock_);
    if (isConfigured_) return true;
    if (level) level_ = TextToLogLevel(level->Gettext().view());
    maximumSize_ = ToNumberOrZero(maximumSize);
    if (path && !Open(path->Gettext().str(), truncate == L"1")) return false;
    isConfigured_ = true;
    return true;
}

bool CLogger::Log(LogLevel level, std::wstring_view context, std::wstring_view location,
                  std::wstring_view message, std::wstring_view details) {
    if (!isConfigured_ || level > level_) return false;
    try {
        std::wstring record = FormatText(L"Level: %d", static_cast<int>(level));
        if (!context.empty()) record.append(L", ").append(context);
        for (const std::wstring_view line : {location, message, details}) record.append(L"\n").append(line);
        const std::lock_guard guard(lock_);
        if (file_ != INVALID_HANDLE_VALUE && level == LogLevel::Error && IsRepeated(record)) return false;
        return Write(record);
    } catch (...) {
        return false;
    }
}

bool CLogger::WriteText(std::wstring_view text) {
    const std::lock_guard guard(lock_);
    return Write(text);
}

bool CLogger::IsRepeated(std::wstring_view error) {
    constexpr DWORD minute = 60000;
    const DWORD now = GetTickCount();
    std::erase_if(lastErrors_, [&](const auto& last) { return now - last.second >= minute; });
    return !lastErrors_.emplace(std::hash<std::wstring_view>()(error), now).second;
}

bool CLogger::Write(std::wstring_view text) {
    if (!isConfigured_) return false;

    const std::wstring record = FormatPrefix().append(text).append(L"\n");
    if (file_ == INVALID_HANDLE_VALUE) {
        OutputDebugStringW(record.c_str());
        return true;
    }
    DWORD high = 0;
    const DWORD low = GetFileSize(file_, &high);
    if (maximumSize_ != 0 && (high != 0 || low > maximumSize_)) return false;

    const std::string bytes = ToFileText(record);
    DWORD written = 0;
    return WriteFile(file_, bytes.data(), static_cast<DWORD>(bytes.size()), &written, nullptr) &&
           written == bytes.size();
}

bool CLogger::Open(const std::wstring& path, bool truncate) {
    // Other hosts may write to the same file.
    file_ = CreateFileW(path.c_str(), FILE_APPEND_DATA, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr,
                        truncate ? CREATE_ALWAYS : OPEN_ALWAYS, FILE_ATTRIBUTE_NORMAL, nullptr);
    return file_ != INVALID_HANDLE_VALUE;
}

void CLogger::Close() {
    const std::lock_guard guard(lock_);
    isConfigured_ = false;
    if (file_ != INVALID_HANDLE_VALUE) CloseHandle(file_);
    file_ = INVALID_HANDLE_VALUE;
    maximumSize_ = 0;
    lastErrors_.clear();
    level_ = LogLevel::Warning;
}

CLogger& GetLogger() {
    static NeverDestroyed<CLogger> logger;
    return *logger;
}

std::wstring BuildLoggerConfiguration(std::wstring_view path, std::wstring_view truncate,
                                      std::wstring_view logLevel) {
    return L"<Configuration " + (path.empty() ? L"" : L"outFile='" + EscapeXmlAttribute(path) + L"' ") +
           L"truncate='" + EscapeXmlAttribute(truncate) + L"' logLevel='" + EscapeXmlAttribute(logLevel) +
           L"'/>";
}
