// The data set in the frame's hands: its stream, its lock.

#include "dtm/object/DTMBase.h"

HRESULT CDTMBase::_InitNew() {
    // In the log it must not look like the method of IDtm.
    const RunningMethod method(*this, L"CDTMBase::_InitNew (IPersistInit)", Place::current());
    const bool done = LogFailures(GetTag(), [&] {
        VerifyCondition(DtmOperation::PersistInitNew);
        SetState(DtmState::NewCreated);
    });
    return done ? S_OK : E_FAIL;
}

HRESULT CDTMBase::_Load(IStream* stream) {
    return AnswerResult([&] {
        VerifyCondition(DtmOperation::PersistLoad);
        GetPersistenceManager()->ReadFromStream(stream);
        SetState(DtmState::ExistingCreated);
    });
}

HRESULT CDTMBase::_Save(IStream* stream, BOOL clearDirty) {
    return AnswerResult([&] {
        VerifyCondition(DtmOperation::PersistSave);
        GetPersistenceManager()->WriteToStream(stream, clearDirty != 0);
    });
}

HRESULT CDTMBase::_GetClassID(CLSID* classId) {
    if (!classId) return E_POINTER;
    return AnswerResult([&] { *classId = Callback_GetClassId(); });
}

HRESULT CDTMBase::_GetSizeMax(ULONGLONG* size) {
    if (!size) return E_POINTER;
    *size = 0;
    return AnswerResult([&] { *size = GetPersistenceManager()->GetImageSize(); });
}

HRESULT CDTMBase::_IsDirty() {
    bool dirty = false;
    const HRESULT result = AnswerResult([&] { dirty = GetPersistenceManager()->IsDirty(); });
    return SUCCEEDED(result) && dirty ? S_OK : S_FALSE;
}

HRESULT CDTMBase::_LockDataSet(VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] { return GetPersistenceManager()->Lock(); });
}

HRESULT CDTMBase::_UnlockDataSet(VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        GetPersistenceManager()->Unlock();
        return true;
    });
}

HRESULT CDTMBase::_OnLockDataSet(BSTR, BSTR) {
    return Answer([&] { GetPersistenceManager()->SetExternallyLocked(true); });
}

HRESULT CDTMBase::_OnUnlockDataSet(BSTR, BSTR, VARIANT_BOOL* result) {
    return AnswerFlag(result, [&] {
        GetPersistenceManager()->SetExternallyLocked(false);
        return false;
    });
}
