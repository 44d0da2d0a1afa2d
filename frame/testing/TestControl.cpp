/*
 * Acts as the user interface of a function: it registers with the DTM, records the updates that
 * the DTM sends, and unregisters with the lock state that it got when it registered.
 */
#include "frame/testing/TestControl.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "platform/com/HeldLocks.h"

HRESULT CTestControl::Init(BSTR invokeId, BSTR, IDtm* dtm, VARIANT_BOOL* result) {
    dtm_ = dtm;
    invokeId_ = invokeId;
    VARIANT_BOOL locked = VARIANT_FALSE;
    dtm_->RegisterActiveXControl(_bstr_t(controlId).GetBSTR(), invokeId, this, ToVariantBool(locksDataSet),
                                 &locked);
    // True only if the lock was both wanted and granted. A refused lock does not keep the control
    // from opening.
    locked_ = locksDataSet && locked == VARIANT_TRUE;
    *result = VARIANT_TRUE;
    return S_OK;
}

HRESULT CTestControl::PrepareToRelease(VARIANT_BOOL* result) {
    if (const IDTMBaseServicesPtr dtm = std::move(dtm_)) {
        dtm->UnregisterActiveXControl(invokeId_.GetBSTR(), ToVariantBool(locked_), result);
    }
    *result = VARIANT_TRUE;
    return S_OK;
}

std::size_t CTestControl::CountUpdates(LONG kind, const std::wstring& text) const {
    return std::ranges::count(allUpdates, std::pair(kind, text));
}

HRESULT CTestControl::UpdateUI(LONG kind, VARIANT payload) {
    EXPECT_EQ(GetHeldLocks(), 0) << "the control may call back";
    updates.emplace_back(BstrView(payload.bstrVal));
    allUpdates.emplace_back(kind, updates.back());
    // The update is recorded before the hook runs, and the hook is taken out first, so a further
    // update that it causes does not call it again.
    if (onUpdate) std::exchange(onUpdate, nullptr)();
    return S_OK;
}
