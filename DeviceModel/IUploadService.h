#pragma once

#include <string>

#include "platform/system/Types.h"

// Reads the device's data set into the offline memory.
class IUploadService {
public:
    virtual ~IUploadService() = default;

    // One upload, on the command worker and with the data-set lock held. False when it failed or was
    // cancelled; the values and the unapplied edits are then those from before. Nothing is thrown.
    virtual bool PerformUploadFromDevice(bool& canceled) = 0;
    virtual void AddParameter(LONG id) = 0;  // at start-up, in the order of reading

    // From any thread. Ends the upload that runs or waits, whatever its id.
    virtual void Cancel(const std::wstring& invokeId) = 0;
    virtual void SetInvokeId(const std::wstring& invokeId) = 0;
    virtual bool PrepareUpload() = 0;  // before the request is queued; true when it may be
};
