/*
 * Decides by FDT version and DTM state which calls to the frame are allowed, and supplies the
 * matching tag filter. The factory picks one of two implementations: the one for 1.2 allows
 * everything, the one for 1.2.1 looks the call up in a table and tests the current state against
 * the row's set of states. The names in the same table serve both versions.
 */
#include "dtm/documents/FdtVersionExtender.h"

#include "dtm/documents/XMLTagFilter.h"
#include "dtm/object/DtmStateSet.h"
#include "dtm/object/IDTMStatus.h"
#include "dtm/runtime/FdtEnumerations.h"

namespace {

using enum DtmState;

// Each set contains the one before it, so a state added here also reaches configured, running and
// every row built on them.
constexpr unsigned communicating = In(GoingOffline, Online, GoingOnline, CommunicationSet);
constexpr unsigned configured = communicating | In(Configured);
constexpr unsigned running = configured | In(Running);

// A row is found by its position alone. A new OutgoingCall therefore needs its row at the same
// place, or later calls get the names and states of their neighbours.
struct CallRow {
    const wchar_t* name;
    unsigned allowedIn;  // by a frame of FDT 1.2.1
};

// In the order of OutgoingCall.
constexpr CallRow callTable[] = {
    {L"IFdtContainer::GetXMLSchemaPath", running | In(NewEnabled, ExistingCreated)},
    {L"IFdtContainer::LockDataSet", running},
    {L"IFdtContainer::SaveRequest", running},
    {L"IFdtContainer::UnlockDataSet", running},
    {L"IDtmEvents::OnApplicationClosed", running},
    {L"IDtmEvents::OnDownloadFinished", In(Online)},
    {L"IDtmEvents::OnErrorMessage", running | In(NewEnabled, ExistingCreated)},
    {L"IDtmEvents::OnFunctionChanged", running},
    {L"IDtmEvents::OnChannelFunctionChanged", running},
    {L"IDtmEvents::OnInvokedFunctionFinished", running},
    {L"IDtmEvents::OnNavigation", configured},
    {L"IDtmEvents::OnOnlineStateChanged", communicating},
    {L"IDtmEvents::OnParameterChanged", running},
    {L"IDtmEvents::OnPreparedToRelease", In(Zombie)},
    {L"IDtmEvents::OnPreparedToReleaseCommunication", communicating},
    {L"IDtmEvents::OnPrint", running},
    {L"IDtmEvents::OnProgress", configured},
    {L"IDtmEvents::OnScanResponse", In(Online)},
    {L"IDtmEvents::OnUploadFinished", In(Online)},
    {L"IDtmAuditTrailEvents", configured},
    {L"IFdtActiveX", running},
    {L"IFdtActiveX2", running},
    {L"IFdtBulkData", running | In(NewEnabled)},
    {L"IFdtDialog", running},
    {L"IFdtTopology", configured},
    {L"IDtmSingleDeviceDataAccessEvents::OnItemListResponse", configured},
    {L"IDtmSingleDeviceDataAccessEvents::OnDeviceItemListChanged", configured},
    {L"IDtmSingleDeviceDataAccessEvents::OnReadResponse", In(Online, GoingOnline, CommunicationSet)},
    {L"IDtmSingleDeviceDataAccessEvents::OnWriteResponse", In(Online, GoingOnline, CommunicationSet)},
    {L"IDtmSingleInstanceDataAccessEvents", configured},
};

const CallRow* Find(OutgoingCall call) {
    // A negative number turns into a very large one, so a single comparison rejects numbers on
    // both sides of the table.
    const auto position = static_cast<std::size_t>(call);
    return position < std::size(callTable) ? &callTable[position] : nullptr;
}

class CFdtVersionExtender_1_2 : public CFdtVersionExtenderBase {
public:
    explicit CFdtVersionExtender_1_2(IDTMStatus* status) : filter_(status) {}

    LONG GetFdtVersion() override { return FdtVersion::Fdt_1_2; }
    CXMLTagFilter* GetTagFilter() override { return &filter_; }
    // Does not consult the table, so even a call without a row is allowed.
    bool IsOutgoingCallAllowed(OutgoingCall) override { return true; }

private:
    CXMLTagFilter_1_2 filter_;
};

class CFdtVersionExtender_1_2_1 : public CFdtVersionExtenderBase {
public:
    explicit CFdtVersionExtender_1_2_1(IDTMStatus* status) : status_(status) {}

    LONG GetFdtVersion() override { return FdtVersion::Fdt_1_2_1; }
    CXMLTagFilter* GetTagFilter() override { return &filter_; }
    bool IsOutgoingCallAllowed(OutgoingCall call) override {
        const CallRow* row = Find(call);
        // The state is read anew at each question. In ExistingCreated, GetXMLSchemaPath is allowed
        // because its row adds that state, while LockDataSet is refused. A call without a row is
        // refused in each state.
        return row && Contains(row->allowedIn, status_->GetState());
    }

private:
    // Not owned, and dereferenced for each call that has a row, so it must not be null and must
    // outlive this object.
    IDTMStatus* status_;
    CXMLTagFilter filter_;
};

}  // namespace

std::wstring CFdtVersionExtenderBase::GetConditionName(OutgoingCall call) {
    const CallRow* row = Find(call);
    // The fallback lets a caller put any number into a message without checking it first.
    return row ? row->name : L"? Unknown Condition ?";
}

std::unique_ptr<CFdtVersionExtenderBase> CreateFdtVersionExtender(LONG fdtVersion, IDTMStatus* status) {
    if (fdtVersion == FdtVersion::Fdt_1_2_1) return std::make_unique<CFdtVersionExtender_1_2_1>(status);
    return std::make_unique<CFdtVersionExtender_1_2>(status);
}
