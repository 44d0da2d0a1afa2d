// What a running DTM does for the frame and for its own user interfaces.

#include <gtest/gtest.h>

#include "dtm/communication/ProtocolId.h"
#include "dtm/documents/DTMParameterDocumentImpl.h"
#include "dtm/object/UserDialog.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "frame/FdtDocuments.h"
#include "frame/testing/GenericDtmHost.h"
#include "platform/system/Text.h"

namespace {

// The destructor releases the DTM while the host still exists and expects that to succeed. A test
// therefore has to leave it in a state in which it can be released, for example with broken data
// repaired.
class DtmServices : public testing::Test {
protected:
    ~DtmServices() override { EXPECT_TRUE(hosted.Release()); }

    bool SetParameters(const std::wstring& document) {
        return hosted.Ask(&IDtmParameter::SetParameters, L"FDT", document);
    }
    // The count runs from the start of the test or the last ForgetCalls, so later expectations
    // include earlier errors.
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
    // An unknown function is answered with an empty text rather than a failure of the test's call.
    EXPECT_EQ(hosted.Read(&IDtmActiveXInformation::GetActiveXProgId, FunctionCallDocument(99)), L"");

    // This function names a program id whose class is registered, so the DTM can turn it into a
    // class id. It answers without the braces that GuidToText writes, and they are added for the
    // comparison. The control function has a program id too, but no class behind it, so its class
    // id is empty.
    host.dtm->GetFunctionManager()->AddFunction(20, L"KEY", L"Norvix.ChannelDictionary",
                                                FunctionAvailability::Always, false);
    const std::wstring classId = GuidToText(CLSID_ChannelDictionary);
    EXPECT_EQ(L"{" + hosted.Read(&IDtmActiveXInformation::GetActiveXGuid, FunctionCallDocument(20)) + L"}",
              classId);
    EXPECT_EQ(hosted.Read(&IDtmActiveXInformation::GetActiveXGuid, control), L"") << "no such class";
}

TEST_F(DtmServices, OffersAFunctionWhenItCanBeUsed) {
    // Reads the function list anew each time, because the DTM works out the enabled state when it
    // is asked. For 21 the path finds the element with functionId 21 and reads the enabled
    // attribute of its Status child, where "1" means enabled.
    const auto isEnabled = [&](LONG functionId) {
        IXMLDOMDocument2Ptr list;
        list.CreateInstance(CLSID_DOMDocument30);
        EXPECT_TRUE(list->loadXML(hosted.Read(&IDtm::GetFunctions, OperationPhaseDocument(L"runtime"))));
        const std::wstring status =
            L"//*[@functionId='" + std::to_wstring(functionId) + L"']/Status/@enabled";
        return list->selectSingleNode(_bstr_t(status))->Gettext() == L"1";
    };
    CFunctionManager& functions = *host.dtm->GetFunctionManager();
    functions.AddFunctionsElement(21, L"", FunctionAvailability::WhileCommunicating, false);
    functions.AddFunctionsElement(22, L"", FunctionAvailability::WhileNotCommunicating, false);
    // An id can be added once. The second attempt throws and leaves the first entry as it was,
    // which the checks of 22 below show.
    EXPECT_THROW(functions.AddFunctionsElement(22, L"", FunctionAvailability::Always, false), CBaseException);
    EXPECT_FALSE(isEnabled(21));
    EXPECT_TRUE(isEnabled(22));
    // Setting communication counts as communicating even without a communication object, so 21 and
    // 22 swap their states.
    ASSERT_TRUE(hosted.SetCommunication(nullptr));
    EXPECT_TRUE(isEnabled(21));
    EXPECT_FALSE(isEnabled(22));
    ASSERT_TRUE(hosted.ReleaseCommunication());

    EXPECT_TRUE(isEnabled(CGenericDtm::controlFunction));
    const std::wstring invokeId = host.OpenControl(hosted);
    // The control function can be open once at a time; closing the control enables it again.
    EXPECT_FALSE(isEnabled(CGenericDtm::controlFunction)) << "it is open";
    ASSERT_TRUE(hosted.CloseControl(invokeId));
    EXPECT_TRUE(isEnabled(CGenericDtm::controlFunction));
}

TEST_F(DtmServices, ExecutesAFunctionAndTellsItsEnd) {
    const std::wstring plain = FunctionCallDocument(CGenericDtm::plainFunction);
    hosted.Read(&IDtm::GetFunctions, OperationPhaseDocument(L"runtime"));  // decides what is enabled
    EXPECT_TRUE(hosted.Ask(&IDtm::InvokeFunctionRequest, L"one", plain));
    // From here on the function itself fails. The request is answered with no, and yet its end is
    // reported with "0", since it did begin.
    host.dtm->failure = L"no";
    EXPECT_FALSE(hosted.Ask(&IDtm::InvokeFunctionRequest, L"two", plain));

    // What never begins has no end: a function with a user interface, no function, an unknown one.
    for (const std::wstring& call : {FunctionCallDocument(CGenericDtm::controlFunction),
                                     std::wstring(L"<no/>"), FunctionCallDocument(99)}) {
        EXPECT_FALSE(hosted.Ask(&IDtm::InvokeFunctionRequest, L"three", call));
    }
    const std::vector<FrameCall> ends = host.CallsOf(L"OnInvokedFunctionFinished");
    ASSERT_EQ(ends.size(), 2u);
    EXPECT_EQ(ends[0].arguments, (std::vector<std::wstring>{L"one", L"1"}));
    EXPECT_EQ(ends[1].arguments, (std::vector<std::wstring>{L"two", L"0"}));
}

TEST_F(DtmServices, TakesParametersWhole) {
    const std::wstring document = hosted.Read(&IDtmParameter::GetParameters, L"FDT");
    EXPECT_TRUE(SetParameters(document));
    // The document holds the values that the DTM already had, but taking it counts as a change all
    // the same.
    EXPECT_EQ(host.dtm->GetDataSetState(), DataSetState::ValidModified);
    EXPECT_EQ(CountErrors(), 0u);

    EXPECT_FALSE(SetParameters(L"<FDT/>"));
    // A refused document produces two messages. The observer test below shows such a pair: first
    // the reason, then that the document was not accepted.
    EXPECT_EQ(CountErrors(), 2u);

    host.dtm->failure = L"no";
    EXPECT_FALSE(SetParameters(document));
    host.dtm->failure.clear();

    // The accepted document took the lock. Once it is back, the next attempt has to ask the frame
    // for it again and meets the refusal set here.
    ASSERT_TRUE(host.RunUntil([&] { return hosted.lockCount == 0; }));
    host.OnCall(L"LockDataSet", [](FrameCall& call) { call.accepted = false; });
    EXPECT_FALSE(SetParameters(document));
    host.OnCall(L"LockDataSet", nullptr);
}

TEST_F(DtmServices, RefusesParametersThatCannotBePublished) {
    const std::wstring document = hosted.Read(&IDtmParameter::GetParameters, L"FDT");
    host.OnCall(L"SaveRequest", [](FrameCall& call) { call.result = E_FAIL; });
    // The document itself is the DTM's own and valid; it is refused because the data can no longer
    // be written out again.
    host.dtm->first.broken = true;
    EXPECT_FALSE(SetParameters(document));
    EXPECT_EQ(CountErrors(), 2u);
    host.dtm->first.broken = false;
    host.OnCall(L"SaveRequest", nullptr);
}

TEST_F(DtmServices, LetsAnObserverChangeNothing) {
    // The level is set before the second DTM starts and applies to that one; the first was started
    // without it.
    host.userLevel = L"observer";
    HostedDtm& observed = host.AddRunningDtm();
    EXPECT_FALSE(observed.Ask(&IDtmParameter::SetParameters, L"FDT",
                              observed.Read(&IDtmParameter::GetParameters, L"FDT")));
    ASSERT_EQ(CountErrors(), 2u);
    EXPECT_EQ(host.CallsOf(L"OnErrorMessage")[0].arguments[1], L"Permission not granted due to user level");
    EXPECT_EQ(host.CallsOf(L"OnErrorMessage")[1].arguments[1], L"The parameter document was not accepted");
    // The user's right is checked before the lock is requested, so the frame sees no lock call at
    // all.
    EXPECT_TRUE(host.CallsOf(L"LockDataSet").empty());
    EXPECT_NE(observed.Read(&IDTMBaseServices::GetDTMInfo).find(L" userLevel=\"observer\""),
              std::wstring::npos);
    EXPECT_TRUE(observed.Release());
}

TEST_F(DtmServices, AnswersAnUploadWhoseDataCannotBePublished) {
    ASSERT_TRUE(hosted.Ask(&IDTMBaseServices::LockDataSet));
    host.dtm->first.broken = true;
    // The upload is signalled as a success, but the data it brought cannot be written out, so the
    // frame is told "0". A download changes nothing in the data set and keeps its "1".
    host.dtm->SignalUploadFinished(L"up", true);
    host.dtm->SignalDownloadFinished(L"down", true);
    EXPECT_EQ(host.CallsOf(L"OnUploadFinished").at(0).arguments, (std::vector<std::wstring>{L"up", L"0"}));
    EXPECT_EQ(host.CallsOf(L"OnDownloadFinished").at(0).arguments,
              (std::vector<std::wstring>{L"down", L"1"}));
    EXPECT_EQ(CountErrors(), 2u);
    // The data is repaired before the lock goes back, as returning it may involve saving.
    host.dtm->first.broken = false;
    EXPECT_TRUE(hosted.Ask(&IDTMBaseServices::UnlockDataSet));
}

TEST_F(DtmServices, AsksTheUser) {
    CUserDialog dialog(host.dtm);
    // The default button is No, so that a Yes can come from the frame's answer alone.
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
    const std::wstring question = host.CallsOf(L"UserDialog").at(0).arguments[1];
    // The enumerations must appear under the names of the schema and in this order. The text "Text
    // <&>" has to be escaped, or the question would not be well-formed XML.
    for (const wchar_t* part : {L" messageType=\"messageQuestion\" messageButtons=\"buttonsYesNo\" "
                                L"messageDefault=\"buttonNo\" title=\"Title\"",
                                L" fdt:string=\"Text &lt;&amp;&gt;\""}) {
        EXPECT_NE(question.find(part), std::wstring::npos) << ToUtf8(question);
    }
    // An unreadable answer and a failed call both give None, not the default button, so a caller
    // can tell them from a decision of the user.
    host.OnCall(L"UserDialog", [](FrameCall& call) { call.text = L"nonsense"; });
    EXPECT_EQ(ask(), MessageAnswer::None);
    host.OnCall(L"UserDialog", [](FrameCall& call) { call.result = E_FAIL; });
    EXPECT_EQ(ask(), MessageAnswer::None);
}

TEST_F(DtmServices, BorrowsOtherDtmsAndGivesThemBack) {
    HostedDtm& other = host.AddRunningDtm();
    IContainerServices& services = *host.dtm;  // of the other one
    const std::wstring& tag = hosted.SystemTag();
    // To answer, the DTM borrows the other one from the frame through its system tag. The frame
    // counts each loan, so a count of 0 afterwards shows that it was returned.
    EXPECT_TRUE(services.IsProtocolRequired(tag, ProtocolId::ProfibusDPV1));
    EXPECT_FALSE(services.IsProtocolRequired(tag, L"00000000-0000-0000-0000-000000000000"));
    EXPECT_EQ(hosted.borrowedCount, 0);
    // The frame answers an unknown tag with E_INVALIDARG, which arrives here as an empty pointer.
    EXPECT_FALSE(services.GetDTMForSystemTag(L"unknown"));
    EXPECT_TRUE(other.Release());
}

TEST_F(DtmServices, LooksForProtocolSchemasInTheirFolderOnly) {
    const IDtmInformation2Ptr information = hosted.As<IDtmInformation2>();
    const std::wstring known = ProtocolId::ProfibusDPV1;
    const std::wstring deviceType = hosted.FindDeviceType(CGenericDtm::deviceTypeName);
    // Puts the protocol id into both the device type document and the argument, so that the two
    // agree and just the lookup of the schema can fail. The method returns S_OK in each case; a
    // missing schema shows as an error message to the frame.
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
    // An id with a path in front is treated like an unknown one, although its last part is a known
    // id.
    EXPECT_EQ(ask(L"../fdt1.2.1/" + known), 1u);
    EXPECT_EQ(ask(L"unknown"), 1u);
}

TEST_F(DtmServices, TellsItsUserInterfacesWhatItIs) {
    // Calls the interface directly, because the test needs the HRESULT as well as the document.
    const auto ask = [](const HostedDtm& dtm, std::wstring& document) {
        _bstr_t answer;
        const HRESULT result = dtm.As<IDTMBaseServices>()->GetDTMInfo(answer.GetAddress());
        document = answer.str();
        return result;
    };
    std::wstring document;
    EXPECT_EQ(ask(hosted, document), S_OK);
    EXPECT_EQ(document.substr(0, document.find(L"/>")),
              L"<DTMInfo state=\"Configured\" dataSetState=\"default\" tag=\"small\" deviceDescription=\"\" "
              L"name=\"Small Device\" userLevel=\"planningEngineer\" isPrivateDialogEnabled=\"0\" "
              L"modifiedInDevice=\"0\"");

    // This DTM has been entered but was given no device type. The call fails and still returns an
    // empty DTMInfo, so the caller has a document to read.
    HostedDtm& unfinished = host.AddDtm(CGenericDtm::progId);
    ASSERT_TRUE(unfinished.Enter());
    EXPECT_EQ(ask(unfinished, document), static_cast<HRESULT>(0x80040210)) << "it has no device type";
    EXPECT_EQ(document, L"<DTMInfo/>");
    IErrorInfoPtr error;
    _bstr_t text;
    // GetErrorInfo hands over the error object of the current thread and clears it, so it has to
    // be read before another COM call replaces it.
    ASSERT_EQ(GetErrorInfo(0, &error), S_OK);
    error->GetDescription(text.GetAddress());
    EXPECT_EQ(text, L"Class is not initialized");
    EXPECT_TRUE(unfinished.Release());
}

TEST_F(DtmServices, KeepsItemsForItsUserInterfaces) {
    const IDTMBaseServicesPtr services = hosted.As<IDTMBaseServices>();
    const _bstr_t key = L"key";
    // The value starts as a number, so VT_EMPTY proves that GetItem has overwritten it for an
    // unknown key.
    _variant_t value = 1;
    EXPECT_EQ(services->GetItem(key.GetBSTR(), &value), S_OK);
    EXPECT_EQ(value.vt, VT_EMPTY) << "unknown";
    VARIANT_BOOL taken = VARIANT_FALSE;
    EXPECT_EQ(services->SetItem(key.GetBSTR(), value, &taken), S_OK);
    EXPECT_EQ(taken, VARIANT_TRUE);
    host.dtm->failure = L"no";
    // The flag was true from the call before, so this also checks that a failing SetItem resets
    // it.
    EXPECT_EQ(services->SetItem(key.GetBSTR(), value, &taken), static_cast<HRESULT>(0x80040205));
    EXPECT_EQ(taken, VARIANT_FALSE);
}

TEST(DtmInformation, FitsTheFrame) {
    // Each version needs a host of its own, so the test builds them here instead of using the
    // fixture.
    for (const FrameVersion version : {FrameVersion::v1_2, FrameVersion::v1_2_1}) {
        GenericDtmHost host(version);
        HostedDtm& hosted = host.AddRunningDtm();
        const std::wstring usual = hosted.Read(&IDtmInformation::GetInformation);
        EXPECT_EQ(usual, host.dtm->Callback_GetInformationXML()) << "valid as it is";

        std::wstring later = usual;
        // The attribute release goes in front of minor. A v1_2 frame gets the document without it;
        // a v1_2_1 frame finds it at the same position. The rest, such as the device name, has to
        // survive either way.
        later.insert(later.find(L" minor='2'"), L" release='1'");
        host.dtm->information = later;
        const std::wstring answer = hosted.Read(&IDtmInformation::GetInformation);
        EXPECT_EQ(answer.find(L"release="),
                  version == FrameVersion::v1_2 ? std::wstring::npos : later.find(L"release="));
        EXPECT_NE(answer.find(L"Small Device"), std::wstring::npos);

        host.dtm->information = L"<FDT xmlns=\"x-schema:DTMInformationSchema.xml\"/>";
        // The answer has to begin with the document as the DTM gave it.
        EXPECT_EQ(hosted.Read(&IDtmInformation::GetInformation).find(host.dtm->information), 0u)
            << "the frame decides about a document that fits no version";
    }
}
