// The generic DTM object, driven by the host through its whole life.

#include <atomic>
#include <gtest/gtest.h>
#include <thread>

#include "dtm/runtime/CommunicationErrorXML.h"
#include "dtm/runtime/FdtEnumerations.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/LogCapture.h"
#include "dtm/runtime/StringUtilities.h"
#include "dtm/runtime/XMLLoader.h"
#include "dtm/runtime/XMLUtilities.h"
#include "frame/FdtDocuments.h"
#include "frame/testing/GenericDtmHost.h"
#include "platform/window/Window.h"

namespace {

// Runs each of its tests once for every frame version, with a host built anew each time. Tests
// whose expectations differ between the versions ask GetParam().
class DtmLife : public testing::TestWithParam<FrameVersion> {
protected:
    GenericDtmHost host{GetParam()};
};

INSTANTIATE_TEST_SUITE_P(BothVersions, DtmLife, testing::Values(FrameVersion::v1_2, FrameVersion::v1_2_1));

}  // namespace

// Goes through the life twice: once from a new DTM, and once from the data that the first life
// left behind. The edited value is the proof that the data made the journey.
TEST_P(DtmLife, LeadsFromCreationToTheReleaseAndBack) {
    HostedDtm& hosted = host.AddRunningDtm();
    EXPECT_EQ(host.dtm->GetState(), DtmState::Configured);
    EXPECT_NE(hosted.Read(&IDtmParameter::GetParameters, L""), L"");
    EXPECT_NE(hosted.Read(&IDtm::GetFunctions, OperationPhaseDocument(L"runtime")), L"");

    ASSERT_TRUE(hosted.Ask(&IDTMBaseServices::LockDataSet));
    host.dtm->first.SetString(L"edited");
    host.dtm->GetPersistenceManager()->Publish();
    ASSERT_TRUE(hosted.Ask(&IDTMBaseServices::UnlockDataSet));
    // The answer to UnlockDataSet need not mean that the frame has its lock back, so the message
    // loop runs until the count is 0.
    ASSERT_TRUE(host.RunUntil([&] { return hosted.lockCount == 0; }));
    // S_FALSE means that nothing is left to save, although the value was edited just before.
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

// The kept reference holds the object alive beyond its release, as a slow client might. Every call
// must still come back with a result, and none may reach the frame.
TEST_P(DtmLife, AnswersEveryCallAfterItsRelease) {
    HostedDtm& hosted = host.AddRunningDtm();
    const IUnknownPtr kept = hosted.As<IUnknown>();
    ASSERT_TRUE(hosted.Release());
    host.ForgetCalls();

    const IDtmPtr dtm = kept;
    const _bstr_t text = L"<a/>";
    VARIANT_BOOL flag = VARIANT_TRUE;
    _bstr_t answer;
    // A refusal is a call that succeeds and answers VARIANT_FALSE. The flag goes back to
    // VARIANT_TRUE after each check, so that in a row of checks a method that leaves it untouched
    // is not taken for one that refuses.
    const auto refuses = [&](HRESULT result) {
        const bool refused = result == S_OK && flag == VARIANT_FALSE;
        flag = VARIANT_TRUE;
        return refused;
    };
    EXPECT_TRUE(refuses(dtm->Environment(text.GetBSTR(), host.Container(), &flag)));
    EXPECT_TRUE(refuses(dtm->InitNew(text.GetBSTR(), &flag)));
    EXPECT_TRUE(refuses(dtm->Config(text.GetBSTR(), &flag)));
    EXPECT_TRUE(refuses(dtm->SetCommunication(nullptr, &flag)));
    EXPECT_TRUE(refuses(dtm->PrepareToRelease(&flag)));
    EXPECT_TRUE(refuses(dtm->PrepareToReleaseCommunication(&flag)));
    EXPECT_TRUE(refuses(dtm->ReleaseCommunication(&flag)));
    EXPECT_TRUE(refuses(dtm->PrepareToDelete(&flag)));
    EXPECT_TRUE(refuses(dtm->SetLanguage(1033, &flag)));
    EXPECT_TRUE(refuses(dtm->InvokeFunctionRequest(text.GetBSTR(), text.GetBSTR(), &flag)));
    EXPECT_TRUE(refuses(dtm->PrivateDialogEnabled(VARIANT_TRUE, &flag)));
    EXPECT_EQ(dtm->GetFunctions(text.GetBSTR(), answer.GetAddress()), S_OK);

    const IPersistStreamInitPtr persist = kept;
    IStreamPtr stream;
    CreateStreamOnHGlobal(nullptr, TRUE, &stream);
    // These methods have no flag to answer with, so they refuse with an error code. The size, the
    // dirty state and the class id are still told.
    EXPECT_EQ(persist->InitNew(), E_FAIL);
    EXPECT_EQ(persist->Load(stream), E_FAIL);
    EXPECT_EQ(persist->Save(stream, TRUE), E_FAIL);
    ULONGLONG size = 0;
    EXPECT_EQ(persist->GetSizeMax(&size), S_OK);
    EXPECT_GT(size, 0u);
    EXPECT_EQ(persist->IsDirty(), S_FALSE);
    CLSID classId;
    EXPECT_EQ(persist->GetClassID(&classId), S_OK);

    const IDtmParameterPtr parameters = kept;
    EXPECT_EQ(parameters->GetParameters(text.GetBSTR(), answer.GetAddress()), S_OK);
    // GetAddress lets go of the string held before, so what is tested here is what this call has
    // put there.
    EXPECT_FALSE(answer);
    EXPECT_TRUE(refuses(parameters->SetParameters(text.GetBSTR(), text.GetBSTR(), &flag)));
    const IDtmInformationPtr information = kept;
    EXPECT_EQ(information->GetInformation(answer.GetAddress()), S_OK);
    EXPECT_FALSE(answer);
    const IDtmInformation2Ptr identification = kept;
    EXPECT_EQ(identification->GetDeviceIdentificationInformation(text.GetBSTR(), text.GetBSTR(),
                                                                 answer.GetAddress()),
              S_OK);
    EXPECT_FALSE(answer);
    const IDtmActiveXInformationPtr controls = kept;
    EXPECT_EQ(controls->GetActiveXGuid(text.GetBSTR(), answer.GetAddress()), S_OK);
    EXPECT_FALSE(answer);
    EXPECT_EQ(controls->GetActiveXProgId(text.GetBSTR(), answer.GetAddress()), S_OK);
    EXPECT_FALSE(answer);
    const IDtmChannelPtr channel = kept;
    IFdtChannelCollectionPtr channels;
    EXPECT_EQ(channel->GetChannels(&channels), S_OK);
    EXPECT_FALSE(channels);
    const IFdtEventsPtr events = kept;
    EXPECT_EQ(events->OnChildParameterChanged(text.GetBSTR()), S_OK);
    EXPECT_EQ(events->OnParameterChanged(text.GetBSTR(), text.GetBSTR()), S_OK);
    EXPECT_EQ(events->OnLockDataSet(text.GetBSTR(), text.GetBSTR()), S_OK);
    EXPECT_TRUE(refuses(events->OnUnlockDataSet(text.GetBSTR(), text.GetBSTR(), &flag)));

    const IDTMBaseServicesPtr services = kept;
    EXPECT_EQ(services->CloseRequest(text.GetBSTR()), S_OK);
    EXPECT_TRUE(refuses(services->LockDataSet(&flag)));
    // Unlike the lock, which is refused, the unlock only has to return S_OK; its flag is not
    // checked.
    EXPECT_EQ(services->UnlockDataSet(&flag), S_OK);
    EXPECT_EQ(services->GetDTMInfo(answer.GetAddress()), S_OK);
    EXPECT_EQ(services->GetVersionInfo(answer.GetAddress()), S_OK);
    EXPECT_EQ(services->TranslateText(text.GetBSTR(), answer.GetAddress()), S_OK);
    _variant_t item;
    EXPECT_EQ(services->GetItem(text.GetBSTR(), &item), S_OK);
    EXPECT_EQ(services->SetItem(text.GetBSTR(), item, &flag), S_OK);
    EXPECT_TRUE(refuses(
        services->RegisterActiveXControl(text.GetBSTR(), text.GetBSTR(), nullptr, VARIANT_TRUE, &flag)));
    EXPECT_EQ(services->UnregisterActiveXControl(text.GetBSTR(), VARIANT_TRUE, &flag), S_OK);
    EXPECT_TRUE(host.Calls().empty());
}

// Makes one step after the other fail, and checks each time that the state has not moved and that
// the proper step still works afterwards.
TEST_P(DtmLife, StaysWhereItIsWhenAStepFails) {
    HostedDtm& hosted = host.AddDtm(CGenericDtm::progId);
    // Called directly, before Enter has led the DTM to this step. The tag "early" must not stick.
    EXPECT_FALSE(hosted.Ask(&IDtm::Environment, L"early", host.Container().GetInterfacePtr()));
    EXPECT_EQ(host.dtm->GetSystemTag(), L"");
    ASSERT_TRUE(hosted.Enter());
    std::wstring deviceType = hosted.FindDeviceType(CGenericDtm::deviceTypeName);
    // Only the name in a valid document is changed, from Small to Large, so it is the device type
    // that is refused and not the document.
    EXPECT_FALSE(hosted.Start(CStringUtilities::Replace(deviceType, L"Small", L"Large")));
    EXPECT_EQ(host.CallsOf(L"OnErrorMessage").at(0).arguments[1], L"Device type not supported");
    EXPECT_EQ(host.dtm->GetState(), DtmState::NewEnabled);

    // Makes one start fail. The test does not reset it, and yet the second Start succeeds.
    host.dtm->stumbles = true;
    EXPECT_FALSE(hosted.Start(deviceType));
    ASSERT_TRUE(hosted.Start(deviceType)) << "it begins anew";
    // A null channel is accepted in other tests, so it is this text that makes the call fail. It
    // stays in force until it is cleared.
    host.dtm->failure = L"no communication";
    EXPECT_FALSE(hosted.SetCommunication(nullptr));
    EXPECT_EQ(host.dtm->GetState(), DtmState::Configured);
    host.dtm->failure.clear();

    const std::wstring invokeId = host.OpenControl(hosted);
    EXPECT_FALSE(hosted.Ask(&IDtm::PrepareToDelete)) << "it has an open view";
    // A missing place for the answer is an error of the caller, told as E_POINTER and not as a
    // refusal.
    EXPECT_EQ(hosted.As<IDtm>()->PrepareToDelete(nullptr), E_POINTER);
    host.dtm->SetBusy(true);
    // A busy DTM refuses before it touches its views, so the control must still be there.
    EXPECT_FALSE(hosted.Ask(&IDtm::PrepareToRelease));
    EXPECT_TRUE(hosted.FindControl(invokeId));
    host.dtm->SetBusy(false);
    EXPECT_EQ(host.dtm->GetState(), DtmState::Configured);
    // The view is still open. That stops PrepareToDelete, but not the release.
    EXPECT_TRUE(hosted.Release());
}

TEST_P(DtmLife, TellsChangesOnce) {
    HostedDtm& hosted = host.AddRunningDtm();
    host.ForgetCalls();
    // The second round repeats the values of the first and must add nothing: one call for the
    // language and one for the dialogs make the 2 that are expected below.
    for (int i = 0; i < 2; ++i) {
        EXPECT_TRUE(hosted.Ask(&IDtm::SetLanguage, -7));
        EXPECT_TRUE(hosted.Ask(&IDtm::PrivateDialogEnabled, VARIANT_TRUE));
    }
    EXPECT_EQ(host.dtm->GetLanguage(), L"-7");
    EXPECT_TRUE(host.dtm->IsPrivateDialogEnabled());
    EXPECT_EQ(host.Calls().size(), 2u);
    EXPECT_EQ(host.CallsOf(L"OnFunctionChanged").size(), 2u);
    // VARIANT_TRUE is -1. The DTM takes no other value for true, so a 1 switches the dialogs off.
    EXPECT_TRUE(hosted.Ask(&IDtm::PrivateDialogEnabled, VARIANT_BOOL{1}));
    EXPECT_FALSE(host.dtm->IsPrivateDialogEnabled());
}

// Every log record of every thread asks for the tag.
TEST_P(DtmLife, TellsItsTextsOnEveryThread) {
    HostedDtm& hosted = host.AddRunningDtm();
    std::atomic<bool> done = false;
    std::thread reader([&] {
        while (!done) {
            // One text that is not empty is enough for this check. What counts is that all three
            // are read while the loop below replaces two of them.
            EXPECT_NE(host.dtm->GetSystemTag() + host.dtm->GetLanguage() + host.dtm->GetStatusText(), L"");
        }
    });
    for (int i = 0; i < 500; ++i) {
        hosted.Ask(&IDtm::SetLanguage, i);
        host.dtm->SetStatusText(std::to_wstring(i));
    }
    // The reader ends only when it sees this, so it has to come before the join.
    done = true;
    reader.join();
}

// The two versions hear of the same three changes in different ways: 1.2 only that the DTM is
// online or no longer so, 1.2.1 of each state.
TEST_P(DtmLife, TellsTheFrameOfItsOnlineState) {
    HostedDtm& hosted = host.AddRunningDtm();
    const std::wstring invokeId = host.OpenControl(hosted);
    ASSERT_TRUE(hosted.SetCommunication(nullptr));
    host.ForgetCalls();
    for (const DtmState state : {DtmState::GoingOnline, DtmState::Online, DtmState::CommunicationSet}) {
        host.dtm->SetState(state);
    }
    EXPECT_TRUE(host.Calls().empty());  // not from inside the change
    // Three updates come from the changes above, so at least one is older: ForgetCalls drops the
    // frame's calls, not the updates of the control.
    ASSERT_TRUE(host.RunUntil([&] { return host.control->updates.size() >= 4; }));
    EXPECT_EQ(host.control->updates.back(), L"<DTMInfo state='CommunicationSet' />");
    if (GetParam() == FrameVersion::v1_2) {
        // GoingOnline makes no call here. The first one tells of Online with "1", the second of
        // the way back with "0".
        ASSERT_TRUE(host.WaitForCall(L"OnOnlineStateChanged", 2));
        const std::vector<FrameCall> calls = host.CallsOf(L"OnOnlineStateChanged");
        EXPECT_EQ(calls[0].arguments[1], L"1");
        EXPECT_EQ(calls[1].arguments[1], L"0");
    } else {
        ASSERT_TRUE(host.WaitForCall(L"OnStateChanged", 3));
        const std::vector<FrameCall> calls = host.CallsOf(L"OnStateChanged");
        EXPECT_NE(calls[0].arguments[1].find(L"\"goingOnline\""), std::wstring::npos);
        EXPECT_NE(calls[2].arguments[1].find(L"<CurrentState fdt:dtmStateMachine=\"communicationSet\"/>"),
                  std::wstring::npos);
    }
    EXPECT_TRUE(hosted.CloseControl(invokeId));
}

// Breaks the connection twice, with a readable communication error and with nonsense. The control
// shows "Aborted" both times, but only the readable error reaches a 1.2.1 frame.
TEST_P(DtmLife, TellsWhyItsConnectionWasAborted) {
    HostedDtm& hosted = host.AddRunningDtm();
    const std::wstring invokeId = host.OpenControl(hosted);
    // The condition in abort looks at the last update, which must not be done on an empty list.
    host.control->updates = {L"none yet"};
    ASSERT_TRUE(hosted.SetCommunication(nullptr));
    const auto abort = [&](const std::wstring& info) {
        host.dtm->SetState(DtmState::GoingOnline);
        host.dtm->SetState(DtmState::Online);
        EXPECT_TRUE(
            host.RunUntil([&] { return host.control->updates.back() == L"<DTMInfo state='Online' />"; }));
        // Without this, the call that tells of Online could arrive after ForgetCalls and be
        // returned below as the first one.
        host.RunFor(0);  // the frame hears of it, too
        host.ForgetCalls();
        host.control->updates.clear();
        host.dtm->SetState(DtmState::CommunicationSet, StateChange::Checked, info);
        const bool isFdt12 = GetParam() == FrameVersion::v1_2;
        EXPECT_TRUE(host.WaitForCall(isFdt12 ? L"OnOnlineStateChanged" : L"OnStateChanged"));
        EXPECT_TRUE(host.RunUntil([&] { return !host.control->updates.empty(); }));
        EXPECT_EQ(host.control->updates.back(), L"<DTMInfo state='Aborted' />");
        return host.Calls()[0].arguments[1];
    };
    const std::wstring told =
        abort(CreateCommunicationErrorXML(CommunicationError::Abort, L"small", L"", L"", L""));
    // The control has been left with "Aborted" from the first round, so the wait for "Online"
    // cannot end too early.
    const std::wstring toldOfNonsense = abort(L"nonsense");
    if (GetParam() == FrameVersion::v1_2) {
        EXPECT_EQ(told, L"0");
    } else {
        const IXMLDOMDocument2Ptr document =
            GetXMLLoader().LoadFromString(told, true, GetFdtCommonNamespaceManager());
        // The error is the last child of the transition that it explains.
        const IXMLDOMNodePtr error = document->selectSingleNode(L"//DtmStateTransition")->GetlastChild();
        EXPECT_EQ(CXMLUtilities::GetNodeValue(error, L"./@communicationError", false), L"abort");
        EXPECT_EQ(toldOfNonsense.find(L"CommunicationError"), std::wstring::npos);
    }
    EXPECT_TRUE(hosted.CloseControl(invokeId));
}

namespace {

// Fails in the middle of its start, when some of it stands already.
class CStumblingDtm : public CGenericDtm {
protected:
    // The exception must not leave CreateInstance, which turns it into E_FAIL.
    IChannelDictionaryPtr OnCreateChannelCollection() override {
        throw CBaseException(FormatSourceLocation(), ErrorCode::ComObjectNotCreated);
    }
};

}  // namespace

// A DTM that fails in its start must still log the failure under its tag, and must not count among
// the living DTMs. The count shows in the shared texts, which go with the last of them.
TEST(DtmStart, LeavesNothingBehindWhenItFails) {
    // Has to stand before the failure, whose records it collects.
    LogCapture log(L"LOG_LEVEL_ERROR");
    GenericDtmHost host;
    host.Offer(L"Test.StumblingDtm", []() -> IUnknownPtr {
        _com_ptr_t<CComObject<CDTMObject<CStumblingDtm>>> object;
        EXPECT_EQ(CComObject<CDTMObject<CStumblingDtm>>::CreateInstance(object), E_FAIL);
        return object;
    });
    EXPECT_FALSE(host.AddDtm(L"Test.StumblingDtm").Enter());
    ASSERT_FALSE(log.GetRecords().empty());
    EXPECT_EQ(log.GetRecords()[0].find(L"Level: 1, small\n"), 0u);

    // The last DTM of the process takes the texts with it, and that one does not count.
    HostedDtm& first = host.AddRunningDtm();
    HostedDtm& last = host.AddRunningDtm();
    GetLanguageSupport().SetText(L"KEY", L"text");
    EXPECT_TRUE(first.Release());
    EXPECT_TRUE(GetLanguageSupport().FindText(L"KEY"));
    EXPECT_TRUE(last.Release());
    // If the failed DTM still counted, the release of the last running one would not be the end,
    // and the text would still be found.
    EXPECT_FALSE(GetLanguageSupport().FindText(L"KEY"));
}

// Without the window nothing would ever let go of the DTM.
TEST(DtmStart, NeedsItsHiddenWindow) {
    GenericDtmHost host;
    const auto create = [](DWORD style, HWND parent) {
        return CreateWindowExW(0, L"STATIC", nullptr, style, 0, 0, 0, 0, parent, nullptr, nullptr, nullptr);
    };
    // Only the parents are kept, because destroying a parent destroys its children as well. Each
    // takes up to 500 of them along, and the loop ends when not even a parent can be created.
    std::vector<HWND> windows;  // all that the system has, in groups
    while (const HWND window = create(0, nullptr)) {
        windows.push_back(window);
        for (int i = 0; i < 500; ++i) create(WS_CHILD, window);
    }
    _com_ptr_t<CComObject<CGenericDtmObject>> object;
    EXPECT_EQ(CComObject<CGenericDtmObject>::CreateInstance(object), E_FAIL);
    for (const HWND window : windows) DestroyWindow(window);
    // With the windows given back, a DTM starts as usual, so the failed attempt has done no
    // lasting harm.
    EXPECT_TRUE(host.AddRunningDtm().Release());
}

TEST(DtmStart, FindsTheSatelliteBesideItself) {
    GenericDtmHost host;
    // Set before the DTM is created, to a directory where no satellite can be found.
    SetSystemDirectory(L"C:\\nowhere");
    EXPECT_TRUE(host.AddRunningDtm().Release());
}

// A DTM that is left alive would keep the schemas of its frame for all that come after it.
TEST(DtmStart, MayStopAnywhere) {
    // Each step leaves the DTM at another stage of its life, and nothing releases it in an orderly
    // way. The end of the host has to be enough.
    const std::pair<const char*, std::function<void(HostedDtm&)>> steps[] = {
        {"created", [](HostedDtm&) {}},
        {"not loaded", [](HostedDtm& hosted) { EXPECT_FALSE(hosted.Load()); }},
        {"new", [](HostedDtm& hosted) { hosted.As<IPersistStreamInit>()->InitNew(); }},
        {"enabled", [](HostedDtm& hosted) { EXPECT_TRUE(hosted.Enter()); }},
        {"running",
         [](HostedDtm& hosted) {
             EXPECT_TRUE(hosted.Enter());
             EXPECT_TRUE(hosted.Ask(&IDtm::InitNew, hosted.FindDeviceType(CGenericDtm::deviceTypeName)));
         }},
    };
    for (const auto& [name, step] : steps) {
        // Stands outside the block to outlive the host. A weak pointer does not keep the DTM
        // alive, so it expires only if nobody else holds on to it.
        std::weak_ptr<void> lifetime;
        {
            GenericDtmHost host;
            HostedDtm& hosted = host.AddDtm(CGenericDtm::progId);
            // Taken before the step, so that it watches the DTM from its creation on.
            lifetime = host.dtm->GetLifetime();
            step(hosted);
        }
        EXPECT_TRUE(lifetime.expired()) << name;
    }
}
