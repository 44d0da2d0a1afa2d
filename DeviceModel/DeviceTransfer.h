#pragma once

#include <string>

#include "DeviceModel/BinaryBuffer.h"
#include "DeviceModel/ServiceEnvironments.h"
#include "dtm/documents/AuditTrailEvent.h"
#include "platform/system/Types.h"

class IVirtualMemory;

// What upload, download and synchronisation have in common. One transfer at a time, on the command worker.
class CDeviceTransfer {
protected:
    explicit CDeviceTransfer(const CUpDownLoadEnvironment& environment) : environment_(environment) {}

    // The frame shows the progress until 100.
    void ReportProgress(const std::wstring& title, int percentage);
    // Whether it is the right device that answers; if not, the frame is told.
    bool IdentifyDevice();

    enum Direction { FromDevice, ToDevice };
    // Reads or writes one parameter. A failure is logged with the parameter's name, and thrown on.
    void Exchange(LONG id, Direction direction);
    // Stores the data set. A failure is logged and told to the frame.
    bool PublishDataSet();

    // Both texts of a transfer go to the audit trail in one transaction, if the frame keeps a trail.
    bool LogStarted(const wchar_t* text);
    void LogEnded(const wchar_t* text);

    const CUpDownLoadEnvironment environment_;

private:
    void LogEvent(const wchar_t* text);
};

// Selects a memory for its lifetime, then the one before.
class CMemorySelection {
public:
    CMemorySelection(IParameters& parameters, LONG dataSet);
    ~CMemorySelection();
    CMemorySelection(const CMemorySelection&) = delete;
    CMemorySelection& operator=(const CMemorySelection&) = delete;

private:
    IParameters& parameters_;
    const LONG before_;
};

// The values of a memory, applied and not applied, as they were when it was taken.
class CBeforeImage {
public:
    explicit CBeforeImage(IVirtualMemory& memory);
    // What has changed meanwhile counts as modified, so that the next publish stores the old values. Nothing
    // is thrown.
    void Restore();

private:
    IVirtualMemory& memory_;
    CBinaryBuffer dataSet_;
    CBinaryBuffer workingCopy_;
};
