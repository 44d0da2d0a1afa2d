/*
 * Implements the interfaces through which DTMs call the frame. The interface methods turn their
 * arguments into a FrameCall and pass it to Serve, directly or through Tell or Ask. Serve checks
 * the thread and the host, lets the host take the call and then runs the method's own work on it.
 * Whatever calls back into a DTM, such as saving or opening and closing a control, is posted to
 * the host, so that it does not run inside the DTM's call.
 */
#include "frame/FrameContainer.h"

#include "frame/FdtDocuments.h"
#include "frame/Host.h"
#include "frame/Trace.h"
#include "platform/system/Thread.h"

namespace {

// Copies the text, so that a FrameCall stays valid after the caller has freed its BSTR.
std::wstring Text(BSTR text) {
    return std::wstring(BstrView(text));
}
// VARIANT_TRUE is -1, and no other value counts as set: a flag of 1 becomes "0".
std::wstring Flag(VARIANT_BOOL flag) {
    return flag == VARIANT_TRUE ? L"1" : L"0";
}

// The frame's part of a call in which it only says yes.
constexpr auto agree = [](FrameCall&) {};

}  // namespace

// The creating thread is the one on which calls are accepted. The host is not owned.
FrameContainer::FrameContainer(Host& host, std::wstring schemaPath)
    : host_(&host), threadId_(GetCurrentThreadId()), schemaPath_(std::move(schemaPath)) {}

// A withheld interface is denied here, so a test can play a frame that lacks it. The out pointer
// is cleared, as COM requires of a failed query. A null pointer, or a container without a host,
// goes on to the base class.
HRESULT FrameContainer::InternalQueryInterface(REFIID iid, void** object) {
    if (object && host_ && host_->Withholds(iid)) {
        *object = nullptr;
        return E_NOINTERFACE;
    }
    return CComObjectRoot::InternalQueryInterface(iid, object);
}

// Carries out a call and returns it with its answer. The work runs just when the host's Take
// returns true, so a host can answer in place of the container.
template <class Work>
FrameCall FrameContainer::Serve(const wchar_t* method, std::vector<std::wstring> arguments, Work work) {
    FrameCall call(method, std::move(arguments));
    Trace(L"The frame is called:", call.method, call.arguments);
    // The thread is checked before the host is touched. In this case and without a host, accepted
    // stays true, but the failed result makes Refused() true, so a flag answer still becomes
    // false.
    if (GetCurrentThreadId() != threadId_) {
        call.result = RPC_E_WRONG_THREAD;  // somebody has carried a bare pointer to another thread
    } else if (!host_) {
        call.result = RPC_E_DISCONNECTED;
    } else if (host_->Take(call)) {
        work(call);
    }
    Trace(call.Refused() ? L"The frame refuses:" : L"The frame answers:", call.method, {call.text});
    return call;
}

// For methods without an out parameter: the HRESULT is all that the DTM gets, and the accepted
// flag is dropped.
HRESULT FrameContainer::Tell(const wchar_t* method, std::vector<std::wstring> arguments) {
    return Serve(method, std::move(arguments), agree).result;
}

template <class Work>
HRESULT FrameContainer::Ask(const wchar_t* method, std::vector<std::wstring> arguments, VARIANT_BOOL* answer,
                            Work work) {
    // Without a place for the answer the call fails before Serve, so it is neither traced nor
    // given to the host. Otherwise the answer is written even on failure, and a plain refusal is a
    // false flag together with S_OK.
    if (!answer) return E_POINTER;
    const FrameCall call = Serve(method, std::move(arguments), work);
    *answer = ToVariantBool(!call.Refused());
    return call.result;
}

template <class Work>
HRESULT FrameContainer::Ask(const wchar_t* method, std::vector<std::wstring> arguments, BSTR* answer,
                            Work work) {
    if (!answer) return E_POINTER;
    // The text is copied into a BSTR that the caller has to free, also when the result is a
    // failure.
    const FrameCall call = Serve(method, std::move(arguments), work);
    *answer = _bstr_t(call.text).copy();
    return call.result;
}

// --- IFdtContainer ---

HRESULT FrameContainer::GetXMLSchemaPath(BSTR* path) {
    return Ask(L"GetXMLSchemaPath", {}, path, [this](FrameCall& call) { call.text = schemaPath_; });
}

HRESULT FrameContainer::LockDataSet(BSTR systemTag, VARIANT_BOOL* locked) {
    // Locks are counted, so two granted locks need two unlocks. An unknown system tag is refused.
    return Ask(L"LockDataSet", {Text(systemTag)}, locked, [this](FrameCall& call) {
        HostedDtm* dtm = host_->FindDtm(call.arguments[0]);
        call.accepted = dtm != nullptr;
        if (dtm) ++dtm->lockCount;
    });
}

HRESULT FrameContainer::UnlockDataSet(BSTR systemTag, VARIANT_BOOL* unlocked) {
    return Ask(L"UnlockDataSet", {Text(systemTag)}, unlocked, [this](FrameCall& call) {
        HostedDtm* dtm = host_->FindDtm(call.arguments[0]);
        // An unlock without a lock is refused, which keeps the count from falling below zero.
        call.accepted = dtm && dtm->lockCount > 0;
        if (call.accepted) --dtm->lockCount;
    });
}

HRESULT FrameContainer::SaveRequest(BSTR systemTag, VARIANT_BOOL* accepted) {
    return Ask(L"SaveRequest", {Text(systemTag)}, accepted, [this](FrameCall& call) {
        // The request is still accepted then; there is just no save after it.
        if (!host_->savesOnRequest) return;
        // The lambda keeps the tag instead of a pointer to the DTM, since the DTM may be gone when
        // the posted work runs.
        host_->Post([host = host_, tag = call.arguments[0]] {
            HostedDtm* dtm = host->FindDtm(tag);
            const auto persist = dtm ? dtm->As<IPersistStreamInit>() : nullptr;
            // IsDirty returns S_OK for changed and S_FALSE for unchanged data. Both are success
            // codes, so the comparison has to be with S_OK itself. A second request finds nothing
            // left to save if the first save cleared the state.
            if (persist && persist->IsDirty() == S_OK) dtm->Save();
        });
    });
}

// --- IDtmEvents ---

HRESULT FrameContainer::OnApplicationClosed(BSTR invokeId) {
    return Tell(L"OnApplicationClosed", {Text(invokeId)});
}

HRESULT FrameContainer::OnDownloadFinished(BSTR invokeId, VARIANT_BOOL success) {
    return Tell(L"OnDownloadFinished", {Text(invokeId), Flag(success)});
}

HRESULT FrameContainer::OnErrorMessage(BSTR systemTag, BSTR message) {
    return Tell(L"OnErrorMessage", {Text(systemTag), Text(message)});
}

HRESULT FrameContainer::OnFunctionChanged(BSTR systemTag) {
    return Tell(L"OnFunctionChanged", {Text(systemTag)});
}

HRESULT FrameContainer::OnChannelFunctionChanged(BSTR systemTag, BSTR channelPath) {
    return Tell(L"OnChannelFunctionChanged", {Text(systemTag), Text(channelPath)});
}

HRESULT FrameContainer::OnInvokedFunctionFinished(BSTR invokeId, VARIANT_BOOL success) {
    return Tell(L"OnInvokedFunctionFinished", {Text(invokeId), Flag(success)});
}

HRESULT FrameContainer::OnNavigation(BSTR systemTag) {
    return Tell(L"OnNavigation", {Text(systemTag)});
}

HRESULT FrameContainer::OnOnlineStateChanged(BSTR systemTag, VARIANT_BOOL online) {
    return Tell(L"OnOnlineStateChanged", {Text(systemTag), Flag(online)});
}

HRESULT FrameContainer::OnParameterChanged(BSTR systemTag, BSTR parameter) {
    return Tell(L"OnParameterChanged", {Text(systemTag), Text(parameter)});
}

HRESULT FrameContainer::OnPreparedToRelease(BSTR systemTag) {
    // Calls Serve directly, because Tell has no room for work of its own. The flag set here is
    // what a waiting host can look at; an unknown tag changes nothing and still gives S_OK.
    return Serve(L"OnPreparedToRelease", {Text(systemTag)},
                 [this](FrameCall& call) {
                     if (HostedDtm* dtm = host_->FindDtm(call.arguments[0])) dtm->preparedToRelease = true;
                 })
        .result;
}

HRESULT FrameContainer::OnPreparedToReleaseCommunication(BSTR systemTag) {
    return Serve(L"OnPreparedToReleaseCommunication", {Text(systemTag)},
                 [this](FrameCall& call) {
                     HostedDtm* dtm = host_->FindDtm(call.arguments[0]);
                     if (dtm) dtm->preparedToReleaseCommunication = true;
                 })
        .result;
}

HRESULT FrameContainer::OnPrint(BSTR systemTag, BSTR functionCall) {
    return Tell(L"OnPrint", {Text(systemTag), Text(functionCall)});
}

HRESULT FrameContainer::OnProgress(BSTR systemTag, BSTR title, SHORT percentage, VARIANT_BOOL show) {
    return Tell(L"OnProgress", {Text(systemTag), Text(title), std::to_wstring(percentage), Flag(show)});
}

HRESULT FrameContainer::OnScanResponse(BSTR invokeId, BSTR response) {
    return Tell(L"OnScanResponse", {Text(invokeId), Text(response)});
}

HRESULT FrameContainer::OnUploadFinished(BSTR invokeId, VARIANT_BOOL success) {
    return Tell(L"OnUploadFinished", {Text(invokeId), Flag(success)});
}

// --- IDtmEvents2, IDtmAuditTrailEvents, IDtmScanEvents, IFdtExplorer ---

HRESULT FrameContainer::OnStateChanged(BSTR systemTag, BSTR transition) {
    return Tell(L"OnStateChanged", {Text(systemTag), Text(transition)});
}

HRESULT FrameContainer::OnStartTransaction(BSTR systemTag, VARIANT_BOOL* accepted) {
    // The work adds nothing, so the answer is yes unless the host has set another one.
    return Ask(L"OnStartTransaction", {Text(systemTag)}, accepted, agree);
}

HRESULT FrameContainer::OnEndTransaction(BSTR systemTag, VARIANT_BOOL* accepted) {
    return Ask(L"OnEndTransaction", {Text(systemTag)}, accepted, agree);
}

HRESULT FrameContainer::OnAuditTrailEvent(BSTR systemTag, BSTR event) {
    return Tell(L"OnAuditTrailEvent", {Text(systemTag), Text(event)});
}

HRESULT FrameContainer::OnDtmScanResponse(BSTR invokeId, BSTR response) {
    return Tell(L"OnDtmScanResponse", {Text(invokeId), Text(response)});
}

HRESULT FrameContainer::View1(BSTR first, BSTR second) {
    return Tell(L"View1", {Text(first), Text(second)});
}
HRESULT FrameContainer::View2(BSTR first, BSTR second) {
    return Tell(L"View2", {Text(first), Text(second)});
}
HRESULT FrameContainer::View3(BSTR first, BSTR second) {
    return Tell(L"View3", {Text(first), Text(second)});
}
HRESULT FrameContainer::View4(BSTR first, BSTR second) {
    return Tell(L"View4", {Text(first), Text(second)});
}

// --- IFdtActiveX, IFdtDialog ---

HRESULT FrameContainer::OpenActiveXControlRequest(BSTR systemTag, BSTR functionCall, VARIANT_BOOL* accepted) {
    return Ask(L"OpenActiveXControlRequest", {Text(systemTag), Text(functionCall)}, accepted,
               [this](FrameCall& call) {
                   // Yes means that the DTM is known, not that the control could be opened: the
                   // opening comes later and its outcome is not part of this answer.
                   call.accepted = host_->FindDtm(call.arguments[0]) != nullptr;
                   if (!call.accepted) return;
                   // The arguments are copied because the FrameCall no longer exists when the
                   // posted work runs.
                   host_->Post([host = host_, arguments = call.arguments] {
                       if (HostedDtm* dtm = host->FindDtm(arguments[0])) dtm->OpenControl(arguments[1]);
                   });
               });
}

HRESULT FrameContainer::CloseActiveXControlRequest(BSTR invokeId, VARIANT_BOOL* accepted) {
    return Ask(L"CloseActiveXControlRequest", {Text(invokeId)}, accepted, [this](FrameCall& call) {
        // The call brings no system tag, so the DTM is found through the invoke id of its control.
        call.accepted = host_->FindDtmOfControl(call.arguments[0]) != nullptr;
        if (!call.accepted) return;
        host_->Post([host = host_, id = call.arguments[0]] {
            // The search is repeated, as the control may have been closed since: of two requests
            // for one control, the second then finds nothing to do.
            if (HostedDtm* dtm = host->FindDtmOfControl(id)) dtm->CloseControl(id);
        });
    });
}

HRESULT FrameContainer::UserDialog(BSTR systemTag, BSTR userMessage, BSTR* answer) {
    // The answer is the text that the host has put into the call, or an empty one.
    return Ask(L"UserDialog", {Text(systemTag), Text(userMessage)}, answer, agree);
}

// --- IFdtTopology ---

HRESULT FrameContainer::GetChildNodes(BSTR systemTag, BSTR channelPath, BSTR* children) {
    return Ask(L"GetChildNodes", {Text(systemTag), Text(channelPath)}, children, [this](FrameCall& call) {
        // The children are found by the channel path alone; the system tag is just recorded. A
        // path without an entry gets an empty one and gives a document without nodes.
        call.text = ChildNodesDocument(host_->children[call.arguments[1]]);
    });
}

HRESULT FrameContainer::CreateChild(BSTR description, BSTR channelPath, BSTR* childSystemTag) {
    return Ask(L"CreateChild", {Text(description), Text(channelPath)}, childSystemTag,
               [this](FrameCall& call) {
                   // A reference, so that the new tag lands in the host's own list. A text already
                   // set in the call is kept as the tag; otherwise the path and the next number
                   // form it: a path "t/c" with one child gives "t/c/2".
                   std::vector<std::wstring>& children = host_->children[call.arguments[1]];
                   if (call.text.empty())
                       call.text = call.arguments[1] + L"/" + std::to_wstring(children.size() + 1);
                   children.push_back(call.text);
               });
}

HRESULT FrameContainer::DeleteChild(BSTR childSystemTag, BSTR channelPath, VARIANT_BOOL* deleted) {
    return Ask(L"DeleteChild", {Text(childSystemTag), Text(channelPath)}, deleted, [this](FrameCall& call) {
        // The number of erased entries decides the answer: deleting the same tag twice gives yes
        // and then no, both with S_OK.
        call.accepted = std::erase(host_->children[call.arguments[1]], call.arguments[0]) > 0;
    });
}

HRESULT FrameContainer::GetDtmForSystemTag(BSTR systemTag, IUnknown** dtm) {
    if (!dtm) return E_POINTER;
    *dtm = nullptr;
    return Serve(L"GetDtmForSystemTag", {Text(systemTag)},
                 [this, dtm](FrameCall& call) {
                     HostedDtm* found = host_->FindDtm(call.arguments[0]);
                     // Detach passes the reference on to the caller, who has to release it.
                     if (found) *dtm = found->As<IUnknown>().Detach();
                     // A loan is counted just when a pointer is really handed out. An unknown tag
                     // leaves the pointer null and fails with E_INVALIDARG.
                     if (*dtm)
                         ++found->borrowedCount;
                     else
                         call.result = E_INVALIDARG;
                 })
        .result;
}

HRESULT FrameContainer::ReleaseDtmForSystemTag(BSTR systemTag, VARIANT_BOOL* released) {
    return Ask(L"ReleaseDtmForSystemTag", {Text(systemTag)}, released, [this](FrameCall& call) {
        HostedDtm* dtm = host_->FindDtm(call.arguments[0]);
        // This settles the count of loans and refuses a return without a loan. The COM reference
        // from GetDtmForSystemTag is not touched; the borrower releases it separately.
        call.accepted = dtm && dtm->borrowedCount > 0;
        if (call.accepted) --dtm->borrowedCount;
    });
}
