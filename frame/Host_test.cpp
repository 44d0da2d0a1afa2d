/*
 * Plays the part of DTMs towards a real Host and checks what it answers, records and does later.
 * The fixture offers two fakes under ProgIDs, so the host creates them without the registry, and
 * keeps pointers to the latest ones for the tests to inspect. Calls go in through the container's
 * interfaces, as a DTM would make them. Many checks come in pairs: first that a request was only
 * accepted, then that the message loop has carried it out.
 */
#include "frame/Host.h"

#include <gtest/gtest.h>
#include <thread>

#include "platform/com/Apartment.h"
#include "platform/com/Object.h"
#include "platform/com/TestApartment.h"
#include "platform/system/File.h"
#include "platform/system/Text.h"
#include "platform/xml/Dom.h"

namespace {

// A DTM with one text as its data set, which says yes to everything.
class SmallDtm
    : public CComObjectRoot<IDispatchImpl<IDtm>, IPersistStreamInit, IDispatchImpl<IDtmActiveXInformation>> {
public:
    HRESULT Environment(BSTR systemTag, IFdtContainer* container, VARIANT_BOOL* result) override {
        systemTag_ = systemTag;
        container_ = container;
        return Yes(result);
    }
    HRESULT InitNew(BSTR, VARIANT_BOOL* result) override { return Yes(result); }
    HRESULT Config(BSTR, VARIANT_BOOL* result) override { return Yes(result); }
    HRESULT SetCommunication(IFdtCommunication*, VARIANT_BOOL* result) override { return Yes(result); }
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override {
        // The notice has to go out before the next line drops the container, since it travels
        // through another interface of the same object.
        IDtmEventsPtr(container_)->OnPreparedToRelease(systemTag_.GetBSTR());
        container_ = nullptr;
        return Yes(result);
    }
    // A refusal is S_OK with a false flag, not a failed HRESULT, so callers have to look at both.
    HRESULT PrepareToReleaseCommunication(VARIANT_BOOL* result) override { return No(result); }
    HRESULT ReleaseCommunication(VARIANT_BOOL* result) override { return No(result); }
    HRESULT PrepareToDelete(VARIANT_BOOL* result) override { return Yes(result); }
    HRESULT SetLanguage(LONG, VARIANT_BOOL* result) override { return Yes(result); }
    HRESULT GetFunctions(BSTR, BSTR*) override { return E_NOTIMPL; }
    HRESULT InvokeFunctionRequest(BSTR, BSTR, VARIANT_BOOL* result) override { return No(result); }
    HRESULT PrivateDialogEnabled(VARIANT_BOOL, VARIANT_BOOL* result) override { return Yes(result); }

    HRESULT GetClassID(CLSID*) override { return E_NOTIMPL; }
    // S_FALSE counts as a success too, so a caller has to compare with S_OK and not use SUCCEEDED.
    HRESULT IsDirty() override { return dirty ? S_OK : S_FALSE; }
    HRESULT Load(IStream* stream) override {
        ULONG size = 0;
        // Makes room for at most 100 bytes; afterwards the string shrinks to what was read, so
        // "second" comes back with 6 bytes.
        data.resize(100);
        const HRESULT result = stream->Read(data.data(), 100, &size);
        data.resize(size);
        return result;
    }
    HRESULT Save(IStream* stream, BOOL clearDirty) override {
        const HRESULT result = stream->Write(data.data(), static_cast<ULONG>(data.size()), nullptr);
        // The mark goes only when the caller asks for it and the write succeeded. Tests take its
        // going as the sign that the host has stored the DTM.
        if (clearDirty && SUCCEEDED(result)) dirty = false;
        return result;
    }
    HRESULT GetSizeMax(ULONGLONG*) override { return E_NOTIMPL; }
    HRESULT InitNew() override { return S_OK; }

    HRESULT GetActiveXGuid(BSTR, BSTR*) override { return E_NOTIMPL; }
    // This is the name under which HostTest offers SmallControl, which leads the host from this
    // DTM to the fake control. The caller owns the returned string.
    HRESULT GetActiveXProgId(BSTR, BSTR* progId) override {
        *progId = SysAllocString(L"Small.Control");
        return S_OK;
    }

    std::string data = "new";
    bool dirty = true;

private:
    // The comma sets the flag first and then makes S_OK the value that is returned.
    static HRESULT Yes(VARIANT_BOOL* result) { return *result = VARIANT_TRUE, S_OK; }
    static HRESULT No(VARIANT_BOOL* result) { return *result = VARIANT_FALSE, S_OK; }

    _bstr_t systemTag_;
    IFdtContainerPtr container_;
};

class SmallControl : public CComObjectRoot<IDispatchImpl<IDtmActiveXControl>> {
public:
    HRESULT Init(BSTR, BSTR call, IDtm* dtm, VARIANT_BOOL* result) override {
        // The BSTR belongs to the caller, so a copy is kept for the test to compare after the
        // call.
        functionCall = call;
        *result = ToVariantBool(dtm != nullptr);
        return S_OK;
    }
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override { return *result = VARIANT_TRUE, S_OK; }

    _bstr_t functionCall;
};

template <class Object>
IUnknownPtr Make(_com_ptr_t<CComObject<Object>>& object) {
    // Each creation replaces the pointer in the fixture. It then shows the latest object, and an
    // earlier one lives on only while the host or a DTM holds it.
    CComObject<Object>::CreateInstance(object);
    return object->GetUnknown();
}

class HostTest : public testing::Test {
protected:
    HostTest() {
        // The host keeps these functions, which write to members of the fixture; they run when a
        // DTM or a control is created, not here.
        host.Offer(L"Small.Dtm", [this] { return Make(object); });
        host.Offer(L"Small.Control", [this] { return Make(control); });
    }

    HostedDtm& AddDtm(const std::wstring& systemTag) {
        HostedDtm& dtm = host.AddDtm(L"Small.Dtm", systemTag);
        // Only entered: a test that needs a started DTM calls Start itself.
        EXPECT_TRUE(dtm.Enter());
        return dtm;
    }

    // What the container answers to a DTM.
    template <class Interface, class... Parameters, class... Arguments>
    bool Answer(HRESULT (Interface::*method)(Parameters...), Arguments... arguments) {
        VARIANT_BOOL answer = VARIANT_FALSE;
        // The conversion queries the container for the interface to which the method belongs, so
        // one helper serves them all.
        const _com_ptr_t<Interface> frame = host.Container();
        // The temporary strings live until the end of this statement, so their BSTRs stay valid
        // throughout the call.
        const HRESULT result = ((*frame).*method)(_bstr_t(arguments).GetBSTR()..., &answer);
        // A failed call and a polite no both come out as false.
        return SUCCEEDED(result) && answer == VARIANT_TRUE;
    }

    // Declared first, so it goes last: the two pointers below are released while the host is still
    // in its COM apartment.
    Host host{FrameVersion::v1_2_1};
    _com_ptr_t<CComObject<SmallDtm>> object;
    _com_ptr_t<CComObject<SmallControl>> control;
};

}  // namespace

TEST_F(HostTest, StoresADtmWhenItAsksAndLoadsItAgain) {
    HostedDtm& dtm = AddDtm(L"tag");
    ASSERT_TRUE(dtm.Start(L"<DtmDeviceType/>"));

    object->data = "first";
    EXPECT_TRUE(Answer(&IFdtContainer::SaveRequest, L"tag"));
    EXPECT_TRUE(dtm.dataSet.empty());  // not in the middle of the request
    // The accepted request is carried out by the loop; SmallDtm::Save then clears the mark.
    ASSERT_TRUE(host.RunUntil([&] { return !object->dirty; }));

    object->data = "second";
    // This time the handler stores the DTM itself, in the middle of its own request.
    host.OnCall(L"SaveRequest", [&](FrameCall&) { EXPECT_EQ(dtm.Save(), S_OK); });
    // The first save cleared the mark. Without setting it again, the check after the request would
    // pass even if nothing had been stored.
    object->dirty = true;
    EXPECT_TRUE(Answer(&IFdtContainer::SaveRequest, L"tag"));
    // No loop has run since the request, so only the handler's save can have cleared the mark.
    EXPECT_FALSE(object->dirty);
    ASSERT_TRUE(dtm.Release());
    EXPECT_FALSE(dtm.As<IDtm>());

    ASSERT_TRUE(dtm.Load());
    // Loading puts a fresh SmallDtm in `object`, whose text starts as "new"; "second" can come
    // only from the stored data set.
    EXPECT_EQ(object->data, "second");
}

TEST_F(HostTest, CountsLocksUnlessTheyAreRefused) {
    HostedDtm& dtm = AddDtm(L"tag");
    // The count is still 0, so there is nothing to unlock.
    EXPECT_FALSE(Answer(&IFdtContainer::UnlockDataSet, L"tag"));
    EXPECT_FALSE(Answer(&IFdtContainer::LockDataSet, L"somebody else"));
    EXPECT_TRUE(Answer(&IFdtContainer::LockDataSet, L"tag"));
    EXPECT_EQ(dtm.lockCount, 1);

    host.OnCall(L"LockDataSet", [](FrameCall& call) { call.accepted = false; });
    EXPECT_FALSE(Answer(&IFdtContainer::LockDataSet, L"tag"));
    // The handler can stop a call in two ways, by a false answer as above or by a failed result as
    // here.
    host.OnCall(L"UnlockDataSet", [](FrameCall& call) { call.result = E_FAIL; });
    EXPECT_FALSE(Answer(&IFdtContainer::UnlockDataSet, L"tag"));
    // The refused lock did not raise the count to 2, and the refused unlock did not lower it to 0.
    EXPECT_EQ(dtm.lockCount, 1);
    // The unknown tag, the granted lock and the refused one: a call is logged before it is judged.
    EXPECT_EQ(host.CallsOf(L"LockDataSet").size(), 3u);
}

TEST_F(HostTest, AnswersLateWhileItsMessageLoopRuns) {
    AddDtm(L"tag");
    bool ran = false;
    host.Post([&] { ran = true; });
    // The posted work can run only if the loop turns inside the handler. Otherwise RunUntil gives
    // up after its 5 seconds, returns false and the lock is refused.
    host.OnCall(L"LockDataSet", [&](FrameCall& call) { call.accepted = host.RunUntil([&] { return ran; }); });
    EXPECT_TRUE(Answer(&IFdtContainer::LockDataSet, L"tag"));
}

TEST_F(HostTest, OpensAndClosesUserInterfacesFromItsMessageLoop) {
    HostedDtm& dtm = AddDtm(L"tag");
    ASSERT_TRUE(Answer(&IFdtActiveX::OpenActiveXControlRequest, L"tag", L"call"));
    // The yes came before the control was created, which waits for the loop.
    EXPECT_FALSE(control);
    ASSERT_TRUE(host.RunUntil([&] { return control != nullptr; }));
    EXPECT_EQ(control->functionCall, L"call");

    EXPECT_FALSE(Answer(&IFdtActiveX::CloseActiveXControlRequest, L"unknown"));
    // An invoke id is the system tag, a # and a number. The host finds the DTM by what stands
    // before the last #.
    ASSERT_TRUE(Answer(&IFdtActiveX::CloseActiveXControlRequest, L"tag#1"));
    // Closing waits for the loop as well, so the control is still there right after the answer.
    EXPECT_TRUE(dtm.FindControl(L"tag#1"));
    EXPECT_TRUE(host.RunUntil([&] { return !dtm.FindControl(L"tag#1"); }));
}

TEST_F(HostTest, KeepsTheDtmsBelowAChannel) {
    // The apostrophe checks that a tag is escaped when it goes into the XML; unescaped within
    // single quotes it would end the attribute and loadXML would fail.
    HostedDtm& dtm = AddDtm(L"it's");
    host.children[L"path"] = {L"it's"};
    const IFdtTopologyPtr topology = host.Container();

    _bstr_t created, list;
    EXPECT_EQ(topology->CreateChild(nullptr, _bstr_t(L"path").GetBSTR(), created.GetAddress()), S_OK);
    EXPECT_EQ(topology->GetChildNodes(nullptr, _bstr_t(L"path").GetBSTR(), list.GetAddress()), S_OK);
    IXMLDOMDocument2Ptr document;
    document.CreateInstance(CLSID_DOMDocument30);
    ASSERT_TRUE(document->loadXML(list));
    const IXMLDOMNodeListPtr tags = document->selectNodes(L"//DtmSystemTag/@systemTag");
    ASSERT_EQ(tags->Getlength(), 2);
    // The new child stands behind the one that was there, and the parser gives the tag back with
    // its plain apostrophe.
    EXPECT_EQ(tags->Getitem(0)->Gettext(), L"it's");
    EXPECT_EQ(tags->Getitem(1)->Gettext(), created);

    IUnknownPtr borrowed;
    EXPECT_EQ(topology->GetDtmForSystemTag(_bstr_t(L"it's").GetBSTR(), &borrowed), S_OK);
    EXPECT_EQ(borrowed, dtm.As<IUnknown>());
    EXPECT_EQ(dtm.borrowedCount, 1);
    EXPECT_TRUE(Answer(&IFdtTopology::ReleaseDtmForSystemTag, L"it's"));
    // The one loan is already given back, so the count of 0 allows no further release.
    EXPECT_FALSE(Answer(&IFdtTopology::ReleaseDtmForSystemTag, L"it's"));
}

TEST_F(HostTest, HearsEveryCallFromAnotherThread) {
    AddDtm(L"tag");
    _com_ptr_t<IGlobalInterfaceTable> table;
    table.CreateInstance(CLSID_StdGlobalInterfaceTable);
    DWORD cookie = 0;
    // An interface pointer may not simply be carried into another apartment. The global table
    // takes it in here and hands out a proxy there, whose calls come back to the host's thread.
    ASSERT_EQ(table->RegisterInterfaceInGlobal(host.Container(), IFdtContainer::iid, &cookie), S_OK);

    // The host's thread has to dispatch messages while this runs, or the calls through the proxy
    // would never be answered.
    TestApartment().Run([&] {
        IFdtContainerPtr container;
        table->GetInterfaceFromGlobal(cookie, IFdtContainer::iid, reinterpret_cast<void**>(&container));
        const _bstr_t a = L"a", b = L"b", tag = L"tag";
        const auto text = [](const _bstr_t& value) { return value.GetBSTR(); };
        VARIANT_BOOL flag;
        _bstr_t answer;
        container->GetXMLSchemaPath(answer.GetAddress());
        container->LockDataSet(text(tag), &flag);
        container->UnlockDataSet(text(tag), &flag);
        container->SaveRequest(text(tag), &flag);

        // A query that fails skips its calls instead of using a null pointer; the missing lines
        // then fail the comparison at the end.
        if (const IDtmEventsPtr events = container) {
            events->OnApplicationClosed(text(a));
            events->OnDownloadFinished(text(a), VARIANT_TRUE);
            events->OnErrorMessage(text(a), text(b));
            events->OnFunctionChanged(text(a));
            events->OnChannelFunctionChanged(text(a), text(b));
            events->OnInvokedFunctionFinished(text(a), VARIANT_TRUE);
            events->OnNavigation(text(a));
            events->OnOnlineStateChanged(text(a), VARIANT_TRUE);
            events->OnParameterChanged(text(a), text(b));
            events->OnPreparedToRelease(text(a));
            events->OnPreparedToReleaseCommunication(text(a));
            events->OnPrint(text(a), text(b));
            // Numbers and flags are recorded as text: 50 and VARIANT_TRUE become "50 1".
            events->OnProgress(text(a), text(b), 50, VARIANT_TRUE);
            events->OnScanResponse(text(a), text(b));
            events->OnUploadFinished(text(a), VARIANT_FALSE);
        }
        if (const IDtmEvents2Ptr events = container) events->OnStateChanged(text(a), text(b));
        if (const IDtmAuditTrailEventsPtr events = container) {
            events->OnStartTransaction(text(a), &flag);
            events->OnEndTransaction(text(a), &flag);
            events->OnAuditTrailEvent(text(a), text(b));
        }
        if (const IDtmScanEventsPtr events = container) events->OnDtmScanResponse(text(a), text(b));
        if (const IFdtExplorerPtr explorer = container) {
            explorer->View1(text(a), text(b));
            explorer->View2(text(a), text(b));
            explorer->View3(text(a), text(b));
            explorer->View4(text(a), text(b));
        }
        if (const IFdtActiveXPtr controls = container) {
            controls->OpenActiveXControlRequest(text(a), text(b), &flag);
            controls->CloseActiveXControlRequest(text(a), &flag);
        }
        if (const IFdtDialogPtr dialog = container) dialog->UserDialog(text(a), text(b), answer.GetAddress());
        if (const IFdtTopologyPtr topology = container) {
            IUnknownPtr other;
            topology->GetChildNodes(text(a), text(b), answer.GetAddress());
            // No DTM has the tag a, but what the frame answers does not matter here: the call is
            // recorded before the frame does its part.
            topology->CreateChild(text(a), text(b), answer.GetAddress());
            topology->DeleteChild(text(a), text(b), &flag);
            topology->GetDtmForSystemTag(text(tag), &other);
            topology->ReleaseDtmForSystemTag(text(tag), &flag);
        }
    });
    // The table holds a reference to the container until it is revoked.
    table->RevokeInterfaceFromGlobal(cookie);

    std::wstring heard;
    for (const FrameCall& call : host.Calls()) {
        heard += call.method;
        // Each argument follows a space, so OnErrorMessage with a and b gives the line
        // "OnErrorMessage a b".
        for (const std::wstring& argument : call.arguments) heard += L" " + argument;
        heard += L"\n";
    }
    // One text for all calls checks their order, their arguments and that none came twice.
    EXPECT_EQ(heard,
              LR"(GetXMLSchemaPath
LockDataSet tag
UnlockDataSet tag
SaveRequest tag
OnApplicationClosed a
OnDownloadFinished a 1
OnErrorMessage a b
OnFunctionChanged a
OnChannelFunctionChanged a b
OnInvokedFunctionFinished a 1
OnNavigation a
OnOnlineStateChanged a 1
OnParameterChanged a b
OnPreparedToRelease a
OnPreparedToReleaseCommunication a
OnPrint a b
OnProgress a b 50 1
OnScanResponse a b
OnUploadFinished a 0
OnStateChanged a b
OnStartTransaction a
OnEndTransaction a
OnAuditTrailEvent a b
OnDtmScanResponse a b
View1 a b
View2 a b
View3 a b
View4 a b
OpenActiveXControlRequest a b
CloseActiveXControlRequest a
UserDialog a b
GetChildNodes a b
CreateChild a b
DeleteChild a b
GetDtmForSystemTag tag
ReleaseDtmForSystemTag tag
)");
}

TEST_F(HostTest, RefusesACallThatDidNotComeThroughAProxy) {
    HRESULT result = S_OK;
    const IDtmEventsPtr events = host.Container();
    // A bare pointer takes no proxy along, so the call runs directly on the new thread. Joining it
    // before `result` is read keeps the two threads from using the variable at once.
    std::thread([&, bare = events.GetInterfacePtr()] { result = bare->OnFunctionChanged(nullptr); }).join();
    EXPECT_EQ(result, RPC_E_WRONG_THREAD);
    // The refusal has to come before the call is recorded, since the log belongs to the host's
    // thread.
    EXPECT_TRUE(host.Calls().empty());
}

TEST(Host, OffersWhatItsFdtVersionHas) {
    for (const FrameVersion version : {FrameVersion::v1_2, FrameVersion::v1_2_1}) {
        Host host(version);
        // The conversion yields null when the query fails, which it has to do for FDT 1.2 only.
        EXPECT_EQ(IDtmEvents2Ptr(host.Container()) != nullptr, version == FrameVersion::v1_2_1);
        _bstr_t schemas;
        host.Container()->GetXMLSchemaPath(schemas.GetAddress());
        const std::wstring dataTypes = schemas.str() + L"\\FDTDataTypesSchema.xml";
        // Asking for the attributes shows that the file exists without opening it. Each version
        // has a directory of its own, so both are checked.
        EXPECT_NE(GetFileAttributesW(dataTypes.c_str()), INVALID_FILE_ATTRIBUTES);
    }
}
