#pragma once

#include <string>

#include "platform/system/Types.h"

// Writes the offline memory's values to the device.
class IDownloadService {
public:
    virtual ~IDownloadService() = default;

    // One download, on the command worker and with the data-set lock held. False when it failed or was
    // cancelled; what has been written stays. Nothing is thrown.
    virtual bool PerformDownloadToDevice(bool& canceled) = 0;
    virtual void AddParameter(LONG id) = 0;  // at start-up, in the order of writing

    // From any thread. Ends the download that runs or waits, whatever its id.
    virtual void Cancel(const std::wstring& invokeId) = 0;
    virtual void SetInvokeId(const std::wstring& invokeId) = 0;
    // Whether a request may be queued. May ask the user, also whether edits that he has not applied may go:
    // DropEdits does that when nothing has come in the way of the request meanwhile.
    virtual bool PrepareDownload() = 0;
    virtual void DropEdits() = 0;
};
