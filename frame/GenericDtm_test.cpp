#include "frame/GenericDtm.h"

#include <gtest/gtest.h>

#include "frame/FdtDocuments.h"
#include "platform/system/Module.h"

GenericDtmHost::GenericDtmHost(FrameVersion version) : Host(version) {
    const std::wstring program = GetModuleFileNameW(nullptr);
    SetSystemDirectory(program.substr(0, program.rfind(L'\\')));
    Offer(CGenericDtm::progId, [this]() -> IUnknownPtr {
        _com_ptr_t<CComObject<CGenericDtmObject>> object;
        if (FAILED(CComObject<CGenericDtmObject>::CreateInstance(object))) return nullptr;
        dtm = &object->GetDtm();
        return object->GetUnknown();
    });
}

HostedDtm& GenericDtmHost::AddRunningDtm() {
    HostedDtm& hosted = AddDtm(CGenericDtm::progId);
    EXPECT_TRUE(hosted.Enter());
    EXPECT_TRUE(hosted.Start(hosted.FindDeviceType(CGenericDtm::deviceTypeName)));
    return hosted;
}

namespace {

class DtmLife : public testing::TestWithParam<FrameVersion> {
protected:
    GenericDtmHost host{GetParam()};
};

INSTANTIATE_TEST_SUITE_P(BothVersions, DtmLife, testing::Values(FrameVersion::v1_2, FrameVersion::v1_2_1));

}  // namespace

TEST_P(DtmLife, LeadsFromCreationToTheReleaseAndBack) {
    HostedDtm& hosted = host.AddRunningDtm();
    EXPECT_EQ(host.dtm->GetState(), DtmState::Configured);
    EXPECT_NE(hosted.Read(&IDtmParameter::GetParameters, L""), L"");
    EXPECT_NE(hosted.Read(&IDtm::GetFunctions, OperationPhaseDocument(L"runtime")), L"");

    ASSERT_TRUE(hosted.Ask(&IDTMBaseServices::LockDataSet));
    host.dtm->first.SetString(L"edited");
    host.dtm->GetPersistenceManager()->Publish(true, false);
    ASSERT_TRUE(hosted.Ask(&IDTMBaseServices::UnlockDataSet));
    ASSERT_TRUE(host.RunUntil([&] { return hosted.lockCount == 0; }));
    EXPECT_EQ(hosted.As<IPersistStreamInit>()->IsDirty(), S_FALSE);

    ASSERT_TRUE(hosted.Release());
    EXPECT_EQ(hosted.lockCount, 0);

    ASSERT_TRUE(hosted.Load());
    EXPECT_EQ(host.dtm->GetState(), DtmState::Configured);
    EXPECT_EQ(host.dtm->first.GetString(), L"edited");
    ASSERT_TRUE(hosted.Ask(&IDtm::PrepareToDelete));
    ASSERT_TRUE(hosted.Release());
    EXPECT_EQ(hosted.lockCount, 0);
    EXPECT_TRUE(host.CallsOf(L"OnErrorMessage").empty());
}
