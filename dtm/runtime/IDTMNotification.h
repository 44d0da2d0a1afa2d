#pragma once

#include <string>

#include "platform/system/Types.h"

// What the DTM object tells the frame; declared down here because the progress ticker reports through it.
// Usable from any thread; a frame that does not want to hear something is not told, and its failures are
// logged. The invoke ids are those of the frame's calls that are answered.
class IDTMNotification {
public:
    virtual ~IDTMNotification() = default;

    virtual void SignalParameterChanged() = 0;
    virtual bool SignalSaveRequest() = 0;  // the frame accepted
    virtual void SignalFunctionChanged() = 0;
    virtual void SignalFunctionFinished(const std::wstring& invokeId, bool success) = 0;
    virtual void SingalApplicationClosed(const std::wstring& invokeId) = 0;
    virtual void SignalPreparedToRelease() = 0;
    virtual void SignalScanResponse(const std::wstring& invokeId, const std::wstring& response) = 0;
    virtual void SignalError(const std::wstring& message) = 0;
    virtual void SignalOnlineStateChanged(bool online) = 0;
    virtual void SignalPreparedToReleaseCommunication() = 0;
    virtual void SignalProgress(const std::wstring& title, SHORT percentage, bool show) = 0;
    // After a success the data set counts as equal to the device's, and the frame is asked to save it.
    virtual void SignalUploadFinished(const std::wstring& invokeId, bool success) = 0;
    virtual void SignalDownloadFinished(const std::wstring& invokeId, bool success) = 0;
    virtual void SignalPrint(LONG functionId, bool checkPrintable) = 0;  // on the frame's thread only

    virtual bool SignalAuditTrailTransaction(bool start) = 0;           // or its end; the frame accepted
    virtual void SignalAuditTrailEvent(const std::wstring& event) = 0;  // a DTMAuditTrailSchema document

    // Both texts go to the method of that number of the frame's explorer, the second one also to the DTM's
    // explorer view.
    virtual void SignalExplorerView1(const std::wstring& first, const std::wstring& second) = 0;
    virtual void SignalExplorerView4(const std::wstring& first, const std::wstring& second) = 0;
    virtual void SignalExplorerView3(const std::wstring& first, const std::wstring& second) = 0;
};
