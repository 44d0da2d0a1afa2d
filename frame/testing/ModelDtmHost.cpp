/*
 * Creates the DTM and enters it, but leaves starting and connecting to the test, which can still
 * exchange the DTM's model before that.
 */
#include "frame/testing/ModelDtmHost.h"

#include "platform/system/Module.h"

ModelDtmHost::ModelDtmHost() {
    // The library of the satellite lies beside the program.
    const std::wstring program = GetModuleFileNameW(nullptr);
    SetSystemDirectory(program.substr(0, program.rfind(L'\\')));
    Offer(CModelDtm::progId, [this]() -> IUnknownPtr {
        _com_ptr_t<CComObject<CModelDtmObject>> object;
        if (FAILED(CComObject<CModelDtmObject>::CreateInstance(object))) return nullptr;
        dtm = &object->GetDtm();
        return object->GetUnknown();
    });
    Offer(CTestControl::progId, [this]() -> IUnknownPtr {
        CComObject<CTestControl>::CreateInstance(control);
        return control->GetUnknown();
    });
    hosted = &AddDtm(CModelDtm::progId);
    EXPECT_TRUE(hosted->Enter());
    channel->actuator.SetCard("v2.0");  // which has all records of the small device
}

// The marker is queued behind the work already requested, so that work is done when it runs. It
// sets the flag through Post instead of directly, so that the host's own loop in RunUntil carries
// the change out.
void ModelDtmHost::WaitForWorker() {
    bool done = false;
    ASSERT_TRUE(dtm->RequestWork([&] { Post([&] { done = true; }); }));
    EXPECT_TRUE(RunUntil([&] { return done; }));
}
