#pragma once

#include <gmock/gmock.h>
#include <mutex>
#include <string>
#include <vector>

#include "DeviceModel/CommonServices.h"
#include "DeviceModel/IAuditService.h"
#include "DeviceModel/IOperations.h"
#include "DeviceModel/ParameterFactory.h"
#include "DeviceModel/Parameters.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "DeviceModel/VirtualMemory.h"
#include "dtm/object/UIManager.h"

// Notes what a memory tells its user interface: "100:7" for code 100 of parameter 7.
class NotedNotifications : public CUIManager {
public:
    void NotifyControl(const std::wstring&, LONG code, const std::wstring& payload) override {
        notes.push_back(std::to_wstring(code) + L":" + payload);
    }
    // Leaves the list empty, so the next call returns just the notes made since this one.
    std::vector<std::wstring> Take() { return std::exchange(notes, {}); }

    std::vector<std::wstring> notes;
};

// Counts value changes and ignores refreshes, which lets a test tell an edit that altered
// something from one that did not.
struct CountedChanges : IParameterObserver {
    void ParameterChanged(LONG, LONG) override { ++count; }
    void ParameterRefreshed(LONG, LONG) override {}

    int count = 0;
};

// Notes the methods that it is asked to start. Method 9 fails.
struct NotedOperations : IOperations {
    bool StartMethod(LONG methodId, const std::wstring& userInterface) override {
        // Thrown before the note is made, so a failed start leaves no trace in notes.
        if (methodId == 9) throw std::runtime_error("failed");
        // Starting method 3 for "UI" adds "3UI " to the text; the order of the starts can be read
        // from it.
        notes += std::to_wstring(methodId) + userInterface + L" ";
        return true;
    }
    bool StartMethodByName(const std::wstring&, const std::wstring&) override { return false; }
    bool CancelMethod() override { return false; }
    bool CanCancelMethod() override { return false; }
    bool SetResponse(const std::wstring&) override { return false; }
    IMethod* GetMethod(LONG) override { return nullptr; }
    IMethod* GetMethodByName(const std::wstring&) override { return nullptr; }
    bool IsMethodRunning() override { return false; }

    std::wstring notes;
};

struct NotedAudit : IAuditService {
    void Start() override {}
    void Stop() override {}
    bool IsStarted() override { return true; }
    bool BeginTransaction() override { return true; }
    bool EndTransaction() override { return true; }
    void LogEvent(const std::wstring&) override {}
    void LogStandardEvent(const std::wstring&) override {}
    void CacheEvent(const std::wstring& event, LONG) override {
        // Events may come from another thread; a test that reads them while such a thread runs has
        // to take the same lock.
        const std::lock_guard guard(lock);
        events.push_back(event);
    }
    void AcceptCachedEvents(LONG) override {}
    void DiscardCachedEvents(LONG) override {}
    void CommitCachedEvents() override {}

    std::mutex lock;  // for the events
    std::vector<std::wstring> events;
};

// An offline memory with a working copy and an online memory, which is selected, as a device model has them.
class ModelTest : public testing::Test {
protected:
    ModelTest() {
        parameters.AddVirtualMemory(&offline, DATASET_OFFLINE);
        parameters.AddVirtualMemory(&online, DATASET_ONLINE);
        parameters.SelectVirtualMemory(DATASET_ONLINE);
        online.SetUIManager(&notifications);
        online.AddNotificationTarget(L"UI");
    }

    std::wstring Bytes() { return online.GetBuffer(true)->ToHexString(); }
    // What the text reads as after it was edited in, and all bytes: "AB=4142". The reason when it was
    // refused.
    std::wstring EditToBytes(CPrimitiveParameter& parameter, const std::wstring& text) {
        // Kept for the refusal below, which must leave all bytes as they were.
        const std::wstring before = Bytes();
        if (parameter.SetFromEngineeringValue(text, error)) {
            // The value is read back from the parameter, so the result shows what was stored and
            // not the text that was passed in.
            return parameter.GetEngineeringValue() + L"=" + Bytes();
        }
        EXPECT_EQ(Bytes(), before);
        return error;
    }

    // Declared before the memories and the factory, which hold its address, so that it is built
    // first and destroyed last.
    CCommonServices services;
    CVirtualMemory offline{nullptr, &services, L"OfflineParameters", false};
    CVirtualMemory online{nullptr, &services, L"OnlineParameters", true};
    CParameters parameters;
    NotedNotifications notifications;
    CParameterFactory factory{&online, &services};
    std::wstring error;
};
