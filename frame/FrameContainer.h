/*
 * Declares the COM object on which DTMs make their calls back to the frame. Its nine dispatch
 * interfaces belong to one object, so a DTM that has the container can query it for events,
 * dialogs or topology. A host's handler sees a call first and may refuse it. The object is counted
 * by reference and can outlive its host, so the link to the host can be cut.
 */
#pragma once

#include <string>
#include <vector>

#include "frame/FrameCall.h"
#include "interfaces/FdtFrame.h"
#include "platform/com/Object.h"

class Host;

// The object that a host gives to its DTMs. It turns each call into a FrameCall for the host and does what a
// frame does by itself.
class FrameContainer
    : public CComObjectRoot<
          IDispatchImpl<IFdtContainer>, IDispatchImpl<IDtmEvents>, IDispatchImpl<IDtmEvents2>,
          IDispatchImpl<IDtmAuditTrailEvents>, IDispatchImpl<IDtmScanEvents>, IDispatchImpl<IFdtExplorer>,
          IDispatchImpl<IFdtActiveX>, IDispatchImpl<IFdtDialog>, IDispatchImpl<IFdtTopology>> {
public:
    // A host calls this from its own constructor: its members exist by then, but its pointer to
    // this container is still empty.
    FrameContainer(Host& host, std::wstring schemaPath);
    // The host is gone; a DTM may still hold this object.
    void Detach() { host_ = nullptr; }

    // Answers a directory without a separator at its end; the caller appends one and the name of a
    // schema.
    HRESULT GetXMLSchemaPath(BSTR* path) override;
    HRESULT LockDataSet(BSTR systemTag, VARIANT_BOOL* locked) override;
    HRESULT UnlockDataSet(BSTR systemTag, VARIANT_BOOL* unlocked) override;
    HRESULT SaveRequest(BSTR systemTag, VARIANT_BOOL* accepted) override;

    HRESULT OnApplicationClosed(BSTR invokeId) override;
    HRESULT OnDownloadFinished(BSTR invokeId, VARIANT_BOOL success) override;
    HRESULT OnErrorMessage(BSTR systemTag, BSTR message) override;
    HRESULT OnFunctionChanged(BSTR systemTag) override;
    HRESULT OnChannelFunctionChanged(BSTR systemTag, BSTR channelPath) override;
    HRESULT OnInvokedFunctionFinished(BSTR invokeId, VARIANT_BOOL success) override;
    HRESULT OnNavigation(BSTR systemTag) override;
    HRESULT OnOnlineStateChanged(BSTR systemTag, VARIANT_BOOL online) override;
    HRESULT OnParameterChanged(BSTR systemTag, BSTR parameter) override;
    HRESULT OnPreparedToRelease(BSTR systemTag) override;
    HRESULT OnPreparedToReleaseCommunication(BSTR systemTag) override;
    HRESULT OnPrint(BSTR systemTag, BSTR functionCall) override;
    HRESULT OnProgress(BSTR systemTag, BSTR title, SHORT percentage, VARIANT_BOOL show) override;
    HRESULT OnScanResponse(BSTR invokeId, BSTR response) override;
    HRESULT OnUploadFinished(BSTR invokeId, VARIANT_BOOL success) override;

    HRESULT OnStateChanged(BSTR systemTag, BSTR transition) override;

    HRESULT OnStartTransaction(BSTR systemTag, VARIANT_BOOL* accepted) override;
    HRESULT OnEndTransaction(BSTR systemTag, VARIANT_BOOL* accepted) override;
    HRESULT OnAuditTrailEvent(BSTR systemTag, BSTR event) override;

    HRESULT OnDtmScanResponse(BSTR invokeId, BSTR response) override;

    HRESULT View1(BSTR first, BSTR second) override;
    HRESULT View2(BSTR first, BSTR second) override;
    HRESULT View3(BSTR first, BSTR second) override;
    HRESULT View4(BSTR first, BSTR second) override;

    // A yes only means that the control will be opened; this happens later, from the host's
    // message loop.
    HRESULT OpenActiveXControlRequest(BSTR systemTag, BSTR functionCall, VARIANT_BOOL* accepted) override;
    HRESULT CloseActiveXControlRequest(BSTR invokeId, VARIANT_BOOL* accepted) override;

    HRESULT UserDialog(BSTR systemTag, BSTR userMessage, BSTR* answer) override;

    HRESULT GetChildNodes(BSTR systemTag, BSTR channelPath, BSTR* children) override;
    HRESULT CreateChild(BSTR description, BSTR channelPath, BSTR* childSystemTag) override;
    HRESULT DeleteChild(BSTR childSystemTag, BSTR channelPath, VARIANT_BOOL* deleted) override;
    // A DTM lent here counts as borrowed until ReleaseDtmForSystemTag gives it back; giving back
    // more than was lent is answered with no.
    HRESULT GetDtmForSystemTag(BSTR systemTag, IUnknown** dtm) override;
    HRESULT ReleaseDtmForSystemTag(BSTR systemTag, VARIANT_BOOL* released) override;

protected:
    // IDtmEvents2 is among the bases, yet a query for it has to fail when the host withholds it,
    // as with FDT 1.2.
    HRESULT InternalQueryInterface(REFIID iid, void** object);

private:
    // Records the call and asks the host's handler; unless that refuses it, `work` does the frame's own part.
    template <class Work>
    FrameCall Serve(const wchar_t* method, std::vector<std::wstring> arguments, Work work);
    // Calls without an answer, with a flag and with a text as the answer.
    HRESULT Tell(const wchar_t* method, std::vector<std::wstring> arguments);
    template <class Work>
    HRESULT Ask(const wchar_t* method, std::vector<std::wstring> arguments, VARIANT_BOOL* answer, Work work);
    template <class Work>
    HRESULT Ask(const wchar_t* method, std::vector<std::wstring> arguments, BSTR* answer, Work work);

    // Null after Detach, so look at it before use.
    Host* host_;
    // The host keeps its records without a lock, so a call made directly on another thread gets
    // RPC_E_WRONG_THREAD and is not recorded.
    const DWORD threadId_;
    const std::wstring schemaPath_;
};
