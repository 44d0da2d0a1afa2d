// The frame's services for the parts of the DTM object.

#include "dtm/object/DTMBaseImpl.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/MessageDecoupler.h"

namespace {

bool IsAccepted(HRESULT result, VARIANT_BOOL answer) {
    return SUCCEEDED(result) && answer == VARIANT_TRUE;
}

// DTM objects of others that the DTMs of this process have not handed back.
std::atomic<LONG> dtmForSystemTagCount = 0;

}  // namespace

bool CDTMBaseImpl::OpenActiveXRequest(const std::wstring& functionCall) {
    VARIANT_BOOL answer = VARIANT_FALSE;
    HRESULT result = E_FAIL;
    LogFailures(GetTag(), [&] {
        VerifyOutgoingCondition(OutgoingCall::FdtActiveX);
        const IFdtActiveXPtr frame = GetContainer();
        if (!frame) return;
        result = frame->OpenActiveXControlRequest(_bstr_t(GetSystemTag()).GetBSTR(),
                                                  _bstr_t(functionCall).GetBSTR(), &answer);
    });
    return IsAccepted(result, answer);
}

bool CDTMBaseImpl::CloseActiveXRequest(const std::wstring& invokeId, bool decoupled) {
    const std::wstring tag = GetTag();
    bool accepted = false;
    LogFailures(tag, [&] {
        VerifyOutgoingCondition(OutgoingCall::FdtActiveX);
        if (decoupler_ && decoupled) {
            accepted = decoupler_->PostMessage([this, invokeId] { CloseActiveXRequest(invokeId, false); });
            return;
        }
        const IFdtActiveXPtr frame = GetContainer();
        if (!frame) return;
        VARIANT_BOOL answer = VARIANT_FALSE;
        const HRESULT result = frame->CloseActiveXControlRequest(_bstr_t(invokeId).GetBSTR(), &answer);
        accepted = IsAccepted(result, answer);
        if (!accepted) {
            GetLogger().Log(LogLevel::Warning, tag, FormatSourceLocation(),
                            L"IFdtActiveX::CloseActiveXControlRequest failed!", std::to_wstring(result));
        }
    });
    return accepted;
}

bool CDTMBaseImpl::AskForDataSet(OutgoingCall call, bool lock) {
    VARIANT_BOOL answer = VARIANT_FALSE;
    HRESULT result = E_FAIL;
    LogFailures(GetTag(), [&] {
        VerifyOutgoingCondition(call);
        const IFdtContainerPtr frame = GetContainer();
        if (!frame) return;
        const _bstr_t systemTag(GetSystemTag());
        result = lock ? frame->LockDataSet(systemTag.GetBSTR(), &answer)
                      : frame->UnlockDataSet(systemTag.GetBSTR(), &answer);
    });
    return IsAccepted(result, answer);
}

bool CDTMBaseImpl::LockDataSet() {
    const bool locked = AskForDataSet(OutgoingCall::FdtContainerLockDataSet, true);
    if (locked) {
        GetLogger().Log(LogLevel::LibraryTrace, GetTag(), FormatSourceLocation(),
                        L"DataSet was successfully locked", GetSystemTag());
    } else {
        GetLogger().Log(LogLevel::Warning, GetTag(), FormatSourceLocation(), L"Cannot lock DTM dataset");
    }
    return locked;
}

bool CDTMBaseImpl::UnlockDataSet() {
    const bool unlocked = AskForDataSet(OutgoingCall::FdtContainerUnlockDataSet, false);
    if (unlocked) {
        GetLogger().Log(LogLevel::LibraryTrace, GetTag(), FormatSourceLocation(),
                        L"DataSet was successfully unlocked", GetSystemTag());
    } else {
        GetLogger().Log(LogLevel::Warning, GetTag(), FormatSourceLocation(), L"UnlockDataSet failed!");
    }
    return unlocked;
}

std::wstring CDTMBaseImpl::UserDialog(const std::wstring& message) {
    const std::wstring tag = GetTag();
    _bstr_t reply;
    LogFailures(tag, [&] {
        VerifyOutgoingCondition(OutgoingCall::FdtDialog);
        const IFdtDialogPtr frame = GetContainer();
        _bstr_t answer;
        if (frame && SUCCEEDED(frame->UserDialog(_bstr_t(GetSystemTag()).GetBSTR(),
                                                 _bstr_t(message).GetBSTR(), answer.GetAddress()))) {
            reply = answer;
        } else {
            GetLogger().Log(LogLevel::Warning, tag, FormatSourceLocation(), L"UserDialog failed!");
        }
    });
    return reply.str();
}

// A DTM that the frame does not have is no failure of the caller: it gets nothing.
IUnknownPtr CDTMBaseImpl::GetDTMForSystemTag(const std::wstring& systemTag) {
    const std::wstring tag = GetTag();
    GetLogger().Log(LogLevel::LibraryTrace, tag, FormatSourceLocation(), {});
    IUnknownPtr dtm;
    try {
        if (const IFdtTopologyPtr frame = GetTopology()) {
            if (SUCCEEDED(frame->GetDtmForSystemTag(_bstr_t(systemTag).GetBSTR(), &dtm))) {
                ++dtmForSystemTagCount;
            } else {
                GetLogger().Log(LogLevel::Warning, tag, FormatSourceLocation(), L"SystemTag not found!");
            }
        }
    } catch (...) {
    }
    return dtm;
}

bool CDTMBaseImpl::ReleaseDTMForSystemTag(const std::wstring& systemTag) {
    const std::wstring tag = GetTag();
    GetLogger().Log(LogLevel::LibraryTrace, tag, FormatSourceLocation(), {});
    bool released = false;
    try {
        if (const IFdtTopologyPtr frame = GetTopology()) {
            VARIANT_BOOL answer = VARIANT_FALSE;
            released =
                IsAccepted(frame->ReleaseDtmForSystemTag(_bstr_t(systemTag).GetBSTR(), &answer), answer);
        }
    } catch (...) {
    }
    if (released) {
        --dtmForSystemTagCount;
    } else {
        GetLogger().Log(LogLevel::Warning, tag, FormatSourceLocation(), L"ReleaseDTMForSystemTag failed!");
    }
    return released;
}

void CDTMBaseImpl::LogDtmImbalance() {
    if (dtmForSystemTagCount == 0) return;
    GetLogger().Log(LogLevel::Warning, GetTag(), FormatSourceLocation(),
                    L"Imbalance between GetDTMForSystemTag and ReleaseDTMForSystemTag detected!");
}
