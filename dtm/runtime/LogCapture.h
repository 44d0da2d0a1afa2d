#pragma once

#include <gtest/gtest.h>
#include <mutex>
#include <string>
#include <vector>

#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/Logger.h"
#include "platform/system/DebugOutput.h"

// For tests: the records that are logged while this lives, each without its time and thread.
class LogCapture {
public:
    explicit LogCapture(const std::wstring& level = L"LOG_LEVEL_LIBRARY_TRACE") {
        SetDebugOutput([this](const std::wstring& record) {
            const std::lock_guard guard(lock_);
            records_.push_back(record.substr(record.find(L"] ", record.find(L"[TID=")) + 2));
        });
        EXPECT_TRUE(GetLogger().Configure(L"<Configuration logLevel='" + level + L"'/>"));
    }
    ~LogCapture() {
        GetLogger().Close();
        SetDebugOutput({});
    }
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    std::vector<std::wstring> GetRecords() {
        const std::lock_guard guard(lock_);
        return records_;
    }

private:
    ComApartment apartment_;
    std::mutex lock_;  // for records_
    std::vector<std::wstring> records_;
};
