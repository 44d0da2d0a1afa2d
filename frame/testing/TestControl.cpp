#include "frame/testing/TestControl.h"

#include <gtest/gtest.h>

#include "platform/com/HeldLocks.h"

HRESULT CTestControl::Init(BSTR invokeId, BSTR, IDtm* dtm, VARIANT_BOOL* result) {
    dtm_ = dtm;
    invokeId_ = invokeId;
    VARIANT_BOOL locked = VARIANT_FALSE;
    dtm_->RegisterActiveXControl(_bstr_t(progId).GetBSTR(), invokeId, this, VARIANT_TRUE, &locked);
    locked_ = locked == VARIANT_TRUE;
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

HRESULT CTestControl::UpdateUI(LONG, VARIANT payload) {
    EXPECT_EQ(GetHeldLocks(), 0) << "the control may call back";
    updates.emplace_back(BstrView(payload.bstrVal));
    if (onUpdate) std::exchange(onUpdate, nullptr)();
    return S_OK;
}
