#include "interfaces/FdtFrame.h"

#include "platform/com/Proxy.h"

// The proxies of those interfaces that other threads call.
namespace {

class FdtContainerProxy : public com::Proxy<IFdtContainer> {
public:
    using Proxy::Proxy;
    HRESULT GetXMLSchemaPath(BSTR* path) override { return Call(&IFdtContainer::GetXMLSchemaPath, path); }
    HRESULT LockDataSet(BSTR systemTag, VARIANT_BOOL* locked) override {
        return Call(&IFdtContainer::LockDataSet, systemTag, locked);
    }
    HRESULT UnlockDataSet(BSTR systemTag, VARIANT_BOOL* unlocked) override {
        return Call(&IFdtContainer::UnlockDataSet, systemTag, unlocked);
    }
    HRESULT SaveRequest(BSTR systemTag, VARIANT_BOOL* accepted) override {
        return Call(&IFdtContainer::SaveRequest, systemTag, accepted);
    }
};

class DtmEventsProxy : public com::Proxy<IDtmEvents> {
public:
    using Proxy::Proxy;
    HRESULT OnApplicationClosed(BSTR invokeId) override {
        return Call(&IDtmEvents::OnApplicationClosed, invokeId);
    }
    HRESULT OnDownloadFinished(BSTR invokeId, VARIANT_BOOL success) override {
        return Call(&IDtmEvents::OnDownloadFinished, invokeId, success);
    }
    HRESULT OnErrorMessage(BSTR systemTag, BSTR message) override {
        return Call(&IDtmEvents::OnErrorMessage, systemTag, message);
    }
    HRESULT OnFunctionChanged(BSTR systemTag) override {
        return Call(&IDtmEvents::OnFunctionChanged, systemTag);
    }
    HRESULT OnChannelFunctionChanged(BSTR systemTag, BSTR channelPath) override {
        return Call(&IDtmEvents::OnChannelFunctionChanged, systemTag, channelPath);
    }
    HRESULT OnInvokedFunctionFinished(BSTR invokeId, VARIANT_BOOL success) override {
        return Call(&IDtmEvents::OnInvokedFunctionFinished, invokeId, success);
    }
    HRESULT OnNavigation(BSTR systemTag) override { return Call(&IDtmEvents::OnNavigation, systemTag); }
    HRESULT OnOnlineStateChanged(BSTR systemTag, VARIANT_BOOL online) override {
        return Call(&IDtmEvents::OnOnlineStateChanged, systemTag, online);
    }
    HRESULT OnParameterChanged(BSTR systemTag, BSTR parameter) override {
        return Call(&IDtmEvents::OnParameterChanged, systemTag, parameter);
    }
    HRESULT OnPreparedToRelease(BSTR systemTag) override {
        return Call(&IDtmEvents::OnPreparedToRelease, systemTag);
    }
    HRESULT OnPreparedToReleaseCommunication(BSTR systemTag) override {
        return Call(&IDtmEvents::OnPreparedToReleaseCommunication, systemTag);
    }
    HRESULT OnPrint(BSTR systemTag, BSTR functionCall) override {
        return Call(&IDtmEvents::OnPrint, systemTag, functionCall);
    }
    HRESULT OnProgress(BSTR systemTag, BSTR title, SHORT percentage, VARIANT_BOOL show) override {
        return Call(&IDtmEvents::OnProgress, systemTag, title, percentage, show);
    }
    HRESULT OnScanResponse(BSTR invokeId, BSTR response) override {
        return Call(&IDtmEvents::OnScanResponse, invokeId, response);
    }
    HRESULT OnUploadFinished(BSTR invokeId, VARIANT_BOOL success) override {
        return Call(&IDtmEvents::OnUploadFinished, invokeId, success);
    }
};

class DtmEvents2Proxy : public com::Proxy<IDtmEvents2> {
public:
    using Proxy::Proxy;
    HRESULT OnStateChanged(BSTR systemTag, BSTR transition) override {
        return Call(&IDtmEvents2::OnStateChanged, systemTag, transition);
    }
};

class DtmAuditTrailEventsProxy : public com::Proxy<IDtmAuditTrailEvents> {
public:
    using Proxy::Proxy;
    HRESULT OnStartTransaction(BSTR systemTag, VARIANT_BOOL* accepted) override {
        return Call(&IDtmAuditTrailEvents::OnStartTransaction, systemTag, accepted);
    }
    HRESULT OnEndTransaction(BSTR systemTag, VARIANT_BOOL* accepted) override {
        return Call(&IDtmAuditTrailEvents::OnEndTransaction, systemTag, accepted);
    }
    HRESULT OnAuditTrailEvent(BSTR systemTag, BSTR event) override {
        return Call(&IDtmAuditTrailEvents::OnAuditTrailEvent, systemTag, event);
    }
};

class DtmScanEventsProxy : public com::Proxy<IDtmScanEvents> {
public:
    using Proxy::Proxy;
    HRESULT OnDtmScanResponse(BSTR invokeId, BSTR response) override {
        return Call(&IDtmScanEvents::OnDtmScanResponse, invokeId, response);
    }
};

class FdtExplorerProxy : public com::Proxy<IFdtExplorer> {
public:
    using Proxy::Proxy;
    HRESULT View1(BSTR first, BSTR second) override { return Call(&IFdtExplorer::View1, first, second); }
    HRESULT View2(BSTR first, BSTR second) override { return Call(&IFdtExplorer::View2, first, second); }
    HRESULT View3(BSTR first, BSTR second) override { return Call(&IFdtExplorer::View3, first, second); }
    HRESULT View4(BSTR first, BSTR second) override { return Call(&IFdtExplorer::View4, first, second); }
};

class FdtActiveXProxy : public com::Proxy<IFdtActiveX> {
public:
    using Proxy::Proxy;
    HRESULT OpenActiveXControlRequest(BSTR systemTag, BSTR functionCall, VARIANT_BOOL* accepted) override {
        return Call(&IFdtActiveX::OpenActiveXControlRequest, systemTag, functionCall, accepted);
    }
    HRESULT CloseActiveXControlRequest(BSTR invokeId, VARIANT_BOOL* accepted) override {
        return Call(&IFdtActiveX::CloseActiveXControlRequest, invokeId, accepted);
    }
};

class FdtDialogProxy : public com::Proxy<IFdtDialog> {
public:
    using Proxy::Proxy;
    HRESULT UserDialog(BSTR systemTag, BSTR userMessage, BSTR* answer) override {
        return Call(&IFdtDialog::UserDialog, systemTag, userMessage, answer);
    }
};

class FdtTopologyProxy : public com::Proxy<IFdtTopology> {
public:
    using Proxy::Proxy;
    HRESULT GetChildNodes(BSTR systemTag, BSTR channelPath, BSTR* children) override {
        return Call(&IFdtTopology::GetChildNodes, systemTag, channelPath, children);
    }
    HRESULT CreateChild(BSTR description, BSTR channelPath, BSTR* childSystemTag) override {
        return Call(&IFdtTopology::CreateChild, description, channelPath, childSystemTag);
    }
    HRESULT DeleteChild(BSTR childSystemTag, BSTR channelPath, VARIANT_BOOL* deleted) override {
        return Call(&IFdtTopology::DeleteChild, childSystemTag, channelPath, deleted);
    }
    HRESULT GetDtmForSystemTag(BSTR systemTag, IUnknown** dtm) override {
        return Call(&IFdtTopology::GetDtmForSystemTag, systemTag, dtm);
    }
    HRESULT ReleaseDtmForSystemTag(BSTR systemTag, VARIANT_BOOL* released) override {
        return Call(&IFdtTopology::ReleaseDtmForSystemTag, systemTag, released);
    }
};

const com::ProxyRegistration<IFdtContainer, FdtContainerProxy> fdtContainerProxy;
const com::ProxyRegistration<IDtmEvents, DtmEventsProxy> dtmEventsProxy;
const com::ProxyRegistration<IDtmEvents2, DtmEvents2Proxy> dtmEvents2Proxy;
const com::ProxyRegistration<IDtmAuditTrailEvents, DtmAuditTrailEventsProxy> dtmAuditTrailEventsProxy;
const com::ProxyRegistration<IDtmScanEvents, DtmScanEventsProxy> dtmScanEventsProxy;
const com::ProxyRegistration<IFdtExplorer, FdtExplorerProxy> fdtExplorerProxy;
const com::ProxyRegistration<IFdtActiveX, FdtActiveXProxy> fdtActiveXProxy;
const com::ProxyRegistration<IFdtDialog, FdtDialogProxy> fdtDialogProxy;
const com::ProxyRegistration<IFdtTopology, FdtTopologyProxy> fdtTopologyProxy;

}  // namespace
