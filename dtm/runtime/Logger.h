#pragma once

#include <atomic>
#include <map>
#include <mutex>
#include <string>
#include <string_view>

#include "platform/system/File.h"

enum class LogLevel : int { Error = 1, Warning = 2, Info = 3, Trace = 4, LibraryTrace = 5 };

// "LOG_LEVEL_ERROR" to "LOG_LEVEL_LIBRARY_TRACE", or the number of a level. Anything else is Error.
LogLevel TextToLogLevel(std::wstring_view text);

// The log of the DTM library: a text file (UTF-8, CR LF) or, when no file is named, the debugger output.
// Usable from any thread. Nothing is written before it is configured; the first configuration stays.
//
// A record:
//   [2024-03-07  9:05:03.007] [TID=1234] Level: 1, Valve7
//   CDTMBase::_InitNew (DTMBase.cpp:42)
//   message
//   details
class CLogger {
public:
    CLogger() = default;
    ~CLogger() { Close(); }
    CLogger(const CLogger&) = delete;
    CLogger& operator=(const CLogger&) = delete;

    // <Configuration outFile='...' truncate='1' logLevel='LOG_LEVEL_TRACE' maxSize='...'/>, every attribute
    // optional: no outFile means the debugger output, truncate 1 empties the file, and beyond maxSize bytes
    // nothing more is written. Answers whether the logger is configured now.
    bool Configure(const std::wstring& xml);

    // The context is the tag of the DTM that writes, or empty. False when nothing was written. Never throws.
    // In a file the same error stands once a minute: an actuator that is away fails several times a second.
    bool Log(LogLevel level, std::wstring_view context, std::wstring_view location, std::wstring_view message,
             std::wstring_view details = {});
    // Whether records of that level are written, for those that take time to make.
    bool Writes(LogLevel level) const { return isConfigured_ && level <= level_; }
    // Whatever the level.
    bool WriteText(std::wstring_view text);

    // Back to the beginning: no file, not configured. For the unloading of the module.
    void Close();

private:
    bool Open(const std::wstring& path, bool truncate);
    bool Write(std::wstring_view text);  // with lock_ held, as the next one
    bool IsRepeated(std::wstring_view error);

    std::atomic<bool> isConfigured_ = false;
    std::atomic<LogLevel> level_ = LogLevel::Warning;

    std::mutex lock_;  // for the output; inside it only the debugger output is locked
    HANDLE file_ = INVALID_HANDLE_VALUE;
    ULONG maximumSize_ = 0;                    // 0: no limit
    std::map<std::size_t, DWORD> lastErrors_;  // when they were written, by their hashes
};

CLogger& GetLogger();

// The text for CLogger::Configure from the values of the DTM's settings; an empty path means no file.
std::wstring BuildLoggerConfiguration(std::wstring_view path, std::wstring_view truncate,
                                      std::wstring_view logLevel);
