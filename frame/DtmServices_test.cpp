// What a running DTM does for the frame and for its own user interfaces.

#include <gtest/gtest.h>

#include "dtm/documents/DTMParameterDocumentImpl.h"
#include "dtm/object/UserDialog.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "frame/FdtDocuments.h"
#include "frame/GenericDtm.h"

namespace {

class DtmServices : public testing::Test {
protected:
    ~DtmServices() override { EXPECT_TRUE(hosted.Release()); }

    bool SetParameters(const std::wstring& document) {
        return hosted.Ask(&IDtmParameter::SetParameters, L"FDT", document);
    }
    size_t CountErrors() { return host.CallsOf(L"OnErrorMessage").size(); }

    GenericDtmHost host;
    HostedDtm& hosted = host.AddRunningDtm();
};

}  // namespace

TEST_F(DtmServices, ListsItsFunctions) {
    const std::wstring phase = OperationPhaseDocument(L"runtime");
    const std::wstring functions = hosted.Read(&IDtm::GetFunctions, phase);
    EXPECT_NE(functions.find(L" functionId=\"2\""), std::wstring::npos);
    EXPECT_NE(functions.find(L" functionId=\"7\""), std::wstring::npos);

    const std::wstring control = FunctionCallDocument(CGenericDtm::controlFunction);
    EXPECT_EQ(hosted.Read(&IDtmActiveXInformation::GetActiveXProgId, control), CTestControl::progId);
    EXPECT_EQ(hosted.Read(&IDtmActiveXInformation::GetActiveXProgId, FunctionCallDocument(99)), L"");
}

TEST_F(DtmServices, ExecutesAFunctionAndTellsItsEnd) {
    const std::wstring plain = FunctionCallDocument(CGenericDtm::plainFunction);
    hosted.Read(&IDtm::GetFunctions, OperationPhaseDocument(L"runtime"));  // decides what is enabled
    EXPECT_TRUE(hosted.Ask(&IDtm::InvokeFunctionRequest, L"one", plain));
    host.dtm->failure = L"no";
    EXPECT_FALSE(hosted.Ask(&IDtm::InvokeFunctionRequest, L"two", plain));
    const std::vector<FrameCall> ends = host.CallsOf(L"OnInvokedFunctionFinished");
    ASSERT_EQ(ends.size(), 2u);
    EXPECT_EQ(ends[0].arguments, (std::vector<std::wstring>{L"one", L"1"}));
    EXPECT_EQ(ends[1].arguments, (std::vector<std::wstring>{L"two", L"0"}));

    EXPECT_FALSE(hosted.Ask(&IDtm::InvokeFunctionRequest, L"three", L"<no/>"));
    EXPECT_FALSE(hosted.Ask(&IDtm::InvokeFunctionRequest, L"four", FunctionCallDocument(99)));
}

TEST_F(DtmServices, TakesParametersWhole) {
    const std::wstring document = hosted.Read(&IDtmParameter::GetParameters, L"FDT");
    EXPECT_TRUE(SetParameters(document));
    EXPECT_EQ(host.dtm->GetDataSetState(), DataSetState::ValidModified);
    EXPECT_EQ(CountErrors(), 0u);

    EXPECT_FALSE(SetParameters(L"<FDT/>"));
    EXPECT_EQ(CountErrors(), 2u);

    host.dtm->failure = L"no";
    EXPECT_FALSE(SetParameters(document));
    host.dtm->failure.clear();

    ASSERT_TRUE(host.RunUntil([&] { return hosted.lockCount == 0; }));
    host.OnCall(L"LockDataSet", [](FrameCall& call) { call.accepted = false; });
    EXPECT_FALSE(SetParameters(document));
    host.OnCall(L"LockDataSet", nullptr);
}

TEST_F(DtmServices, RefusesParametersThatCannotBePublished) {
    const std::wstring document = hosted.Read(&IDtmParameter::GetParameters, L"FDT");
    host.OnCall(L"SaveRequest", [](FrameCall& call) { call.result = E_FAIL; });
    host.dtm->first.broken = true;
    EXPECT_FALSE(SetParameters(document));
    EXPECT_EQ(CountErrors(), 2u);
    host.dtm->first.broken = false;
    host.OnCall(L"SaveRequest", nullptr);
}

TEST_F(DtmServices, AnswersAnUploadWhoseDataCannotBePublished) {
    ASSERT_TRUE(hosted.Ask(&IDTMBaseServices::LockDataSet));
    host.dtm->first.broken = true;
    host.dtm->SignalUploadFinished(L"up", true);
    host.dtm->SignalDownloadFinished(L"down", true);
    EXPECT_EQ(host.CallsOf(L"OnUploadFinished").at(0).arguments, (std::vector<std::wstring>{L"up", L"0"}));
    EXPECT_EQ(host.CallsOf(L"OnDownloadFinished").at(0).arguments,
              (std::vector<std::wstring>{L"down", L"1"}));
    EXPECT_EQ(CountErrors(), 2u);
    host.dtm->first.broken = false;
    EXPECT_TRUE(hosted.Ask(&IDTMBaseServices::UnlockDataSet));
}

TEST_F(DtmServices, AsksTheUser) {
    CUserDialog dialog(host.dtm);
    const auto ask = [&] {
        return dialog.ShowDialog(MessageType::Question, L"Title", L"Text <&>", MessageButtons::YesNo,
                                 MessageButton::No);
    };
    host.OnCall(L"UserDialog", [](FrameCall& call) {
        call.text =
            L"<FDT xmlns='x-schema:FDTUserMessageSchema.xml'><FDTUserMessage "
            L"resultMessage='buttonYes'/></FDT>";
    });
    EXPECT_EQ(ask(), MessageAnswer::Yes);
    host.OnCall(L"UserDialog", [](FrameCall& call) { call.text = L"nonsense"; });
    EXPECT_EQ(ask(), MessageAnswer::None);
    host.OnCall(L"UserDialog", [](FrameCall& call) { call.result = E_FAIL; });
    EXPECT_EQ(ask(), MessageAnswer::None);
}

TEST_F(DtmServices, BorrowsOtherDtmsAndGivesThemBack) {
    HostedDtm& other = host.AddRunningDtm();
    IContainerServices& services = *host.dtm;  // of the other one
    const std::wstring& tag = hosted.SystemTag();
    EXPECT_TRUE(services.IsProtocolRequired(tag, CGenericDtm::protocolId));
    EXPECT_FALSE(services.IsProtocolRequired(tag, L"00000000-0000-0000-0000-000000000000"));
    EXPECT_EQ(hosted.borrowedCount, 0);
    EXPECT_FALSE(services.GetDTMForSystemTag(L"unknown"));
    EXPECT_TRUE(other.Release());
}

TEST_F(DtmServices, LooksForProtocolSchemasInTheirFolderOnly) {
    const IDtmInformation2Ptr information = hosted.As<IDtmInformation2>();
    const std::wstring known = CGenericDtm::protocolId;
    const std::wstring deviceType = hosted.FindDeviceType(CGenericDtm::deviceTypeName);
    const auto ask = [&](const std::wstring& protocolId) {
        host.ForgetCalls();
        std::wstring type = deviceType;
        type.replace(type.find(known), known.size(), protocolId);
        _bstr_t document;
        EXPECT_EQ(information->GetDeviceIdentificationInformation(
                      _bstr_t(type).GetBSTR(), _bstr_t(protocolId).GetBSTR(), document.GetAddress()),
                  S_OK);
        return CountErrors();
    };
    EXPECT_EQ(ask(known), 0u);
    EXPECT_EQ(ask(L"../fdt1.2.1/" + known), 1u);
    EXPECT_EQ(ask(L"unknown"), 1u);
}
