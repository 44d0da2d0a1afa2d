// A frame and its pages that do whatever comes to their minds, on a bus that drops, with locks that are
// refused and streams that break. The same seed does the same.

#include <gtest/gtest.h>
#include <random>
#include <thread>

#include "frame/FdtDocuments.h"
#include "frame/testing/ActuatorDtmHost.h"
#include "frame/testing/CountThreads.h"
#include "frame/testing/FaultyStream.h"
#include "interfaces/PlendorSatellite.h"
#include "interfaces/Quorvane.h"
#include "platform/com/ClassObject.h"
#include "platform/system/Clock.h"
#include "platform/system/Module.h"

namespace {

constexpr LONG offline = 1;
constexpr LONG online = 2;
constexpr LONG firstParameter = 5;
constexpr LONG lastParameter = 17;
constexpr wchar_t harnoth[] = L"Harnoth.UICtrl";

class ActuatorDtmSession : public testing::TestWithParam<unsigned> {
protected:
    ActuatorDtmSession() {
        host.channel->onRequest = [this](DeviceRequest& request) {
            request.duringCall = isLoopBlocked;
            if (isBusBad && Chance(5)) request.errorCode = L"00A0";
            if (isBusBad && Chance(3)) request.communicationError = L"timeout";
        };
        for (const wchar_t* method :
             {L"OnErrorMessage", L"OnProgress", L"OnUploadFinished", L"OnDownloadFinished",
              L"OnFunctionChanged", L"OnPrint", L"UserDialog", L"UnlockDataSet", L"SaveRequest"}) {
            host.OnCall(method, [this](FrameCall&) { ActInCall(); });
        }
        host.OnCall(L"LockDataSet", [this](FrameCall& call) {
            call.accepted = !refusesLock;
            ActInCall();
        });
    }

    int Pick(int count) { return std::uniform_int_distribution(0, count - 1)(random); }
    bool Chance(int percent) { return Pick(100) < percent; }

    void ActInCall() {
        if (isSettling || depth >= 2 || !Chance(15)) return;
        ++depth;
        Act();
        --depth;
    }

    void Act() {
        if (Chance(30)) {
            ActAsFrame();
        } else {
            ActAsPage();
        }
    }

    void ActAsFrame() {
        switch (Pick(14)) {
            case 0: host.Connect(); return;
            case 1: dtm.Ask(&IDtm::PrepareToReleaseCommunication); return;
            case 2: dtm.Ask(&IDtm::ReleaseCommunication); return;
            case 3: dtm.Ask(&IDtmOnlineParameter::UploadRequest, L"up", L"FDT"); return;
            case 4: dtm.Ask(&IDtmOnlineParameter::DownloadRequest, L"down", L"FDT"); return;
            case 5: dtm.Ask(&IDtmOnlineParameter::CancelAction, Chance(50) ? L"up" : L"down"); return;
            case 6: dtm.Read(&IDtm::GetFunctions, OperationPhaseDocument(L"runtime")); return;
            case 7:
                host.channel->SetBusCut(false);  // else it waits for the worker's attempts to connect
                isLoopBlocked = true;
                dtm.Read(&IDtmDocumentation::GetDocumentation, FunctionCallDocument(2));
                isLoopBlocked = false;
                return;
            case 8: dtm.Save(); return;
            case 9: SaveIntoBrokenStream(); return;
            case 10: refusesLock = !refusesLock; return;
            case 11: isBusBad = !isBusBad; return;
            case 12: host.channel->SetBusCut(Chance(30)); return;
            case 13: {
                const std::wstring parameters = dtm.Read(&IDtmParameter::GetParameters, L"FDT");
                dtm.Ask(&IDtmParameter::SetParameters, L"FDT", parameters);
                return;
            }
        }
    }

    void SaveIntoBrokenStream() {
        const auto dataSet = dtm.As<IPersistStreamInit>();
        IStreamPtr memory;
        CreateStreamOnHGlobal(nullptr, true, &memory);
        _com_ptr_t<CComObject<FaultyStream>> stream;
        CComObject<FaultyStream>::CreateInstance(stream, memory, Pick(500), Chance(50) ? S_OK : E_FAIL);
        if (dataSet) {
            EXPECT_TRUE(FAILED(dataSet->Save(stream, TRUE)));
        }
    }

    void ActAsPage() {
        const std::wstring parameter = std::to_wstring(PickParameter());
        const LONG dataSet = Chance(50) ? offline : online;
        const VARIANT_BOOL flag = Chance(50) ? VARIANT_TRUE : VARIANT_FALSE;
        const auto access = dtm.As<IParameterAccess>();
        if (!access) return;
        switch (Pick(14)) {
            case 0:
            case 1:
            case 2:
                dtm.Read(&IParameterAccess::SetEngineeringValue, dataSet, PickParameter(),
                         std::to_wstring(Pick(120)));
                return;
            case 3: dtm.Ask(&IParameterAccess::ManageEditSession, offline, Chance(80) ? 2 : 3, L""); return;
            case 4: dtm.Ask(&IParameterAccess::ManageEditSession, dataSet, Pick(16), parameter); return;
            case 5:
                dtm.Ask(&IParameterAccess::ManageEditSession, online, 1, L"CancelConsistencyUpload");
                return;
            case 6: access->RequestParameterRead(online, requester.GetBSTR(), PickParameter(), flag); return;
            case 7: access->RequestParameterWrite(online, requester.GetBSTR(), PickParameter(), flag); return;
            case 8: dtm.Ask(&IParameterAccess::CancelParameterReadRequests, harnoth, flag); return;
            case 9: dtm.Ask(&IParameterAccess::CancelParameterWriteRequests, harnoth, flag); return;
            case 10: {
                const _bstr_t list(
                    L"<List><Parameter id='" + parameter +
                    L"' engineeringValue='7'/><Parameter id='7' engineeringValue='5'/></List>");
                dtm.As<IEnhancedDTMAccess>()->RequestWriteParameterList(online, requester.GetBSTR(),
                                                                        list.GetBSTR(), flag);
                return;
            }
            case 11:
                dtm.Ask(&IMethodInteraction::QueueMethodRequest, harnoth, L"method_set_calibrate");
                return;
            case 12:
                if (Chance(50)) {
                    dtm.Ask(&IMethodInteraction::CancelMethod, L"");
                } else {
                    dtm.Ask(&IMethodInteraction::SendMethodAnswer,
                            L"<MethodPage><Response clicked='ok'/></MethodPage>");
                }
                return;
            case 13:
                dtm.Read(&IParameterAccess::GetViewData, dataSet,
                         L"<ListOfControls><Control tag='" + parameter + L"'/></ListOfControls>");
                return;
        }
    }

    LONG PickParameter() { return firstParameter + Pick(lastParameter - firstParameter + 1); }

    std::wstring ReadValues() {
        std::wstring values;
        for (LONG id = firstParameter; id <= lastParameter; ++id) {
            LONG type = 0;
            _bstr_t text;
            dtm.As<IParameterAccess>()->GetParameterDescription(offline, id, &type, text.GetAddress());
            const std::wstring description = text.str();
            const std::size_t begin = description.find(L" value=\"") + 8;
            values += description.substr(begin, description.find(L'"', begin) - begin) + L" ";
        }
        return values;
    }

    bool IsConnected() const {
        return dtm.Read(&IDTMBaseServices::GetDTMInfo).find(L"state=\"Configured\"") == std::wstring::npos;
    }

    // The frame closes the DTM and opens it again. What the DTM does not call dirty has been saved.
    void Reopen() {
        isSettling = true;
        refusesLock = isBusBad = false;
        host.channel->SetBusCut(false);
        dtm.Ask(&IMethodInteraction::CancelMethod, L"");
        const DWORD start = GetTickCount();
        while (IsConnected() && GetTickCount() - start < 20000) dtm.ReleaseCommunication();
        ASSERT_FALSE(IsConnected());
        // What is only typed may go; what was applied may not.
        ASSERT_TRUE(host.RunUntil(
            [&] {
                return dtm.Ask(&IParameterAccess::ManageEditSession, offline, 3, L"") && host.WaitForWorker();
            },
            20000));
        ASSERT_TRUE(host.RunUntil([&] { return dtm.lockCount == 0; }, 10000));
        if (dtm.As<IPersistStreamInit>()->IsDirty() == S_OK) {
            ASSERT_EQ(dtm.Save(), S_OK);
        }
        const std::wstring values = ReadValues();
        ASSERT_TRUE(host.RunUntil([&] { return dtm.Release(); }, 20000));
        EXPECT_EQ(dtm.lockCount, 0);
        ASSERT_TRUE(host.Load());
        EXPECT_EQ(ReadValues(), values);
        isSettling = false;
    }

    std::mt19937 random{GetParam()};
    std::thread first{[] {}};  // with which a sanitizer starts its own
    const std::ptrdiff_t threads = (first.join(), CountThreads());
    ActuatorDtmHost host;
    HostedDtm& dtm = host.dtm;
    const _bstr_t requester = harnoth;
    bool refusesLock = false;
    bool isBusBad = false;
    bool isSettling = false;
    bool isLoopBlocked = false;  // so the answers of the channel cannot come from there
    int depth = 0;
};

}  // namespace

TEST_P(ActuatorDtmSession, LosesNothingAndComesToItsEnd) {
    const HMODULE module = LoadLibraryW(L"Quorvane.dll");
    FreeLibrary(module);
    const DWORD start = GetTickCount();
    while (GetTickCount() - start < 2000 && !HasFatalFailure()) {
        host.Connect();
        for (int i = 0; i < 150; ++i) {
            Act();
            host.RunFor(Pick(3));
        }
        Reopen();
    }
    ASSERT_TRUE(host.RunUntil([&] { return dtm.Release(); }, 20000));
    // Whoever takes the channel back before the DTM is ready keeps a connection that came up late.
    host.channel->AbortConnections();
    EXPECT_TRUE(host.RunUntil(
        [&] {
            CoFreeUnusedLibraries();
            return GetModuleFileNameW(module).empty();
        },
        2000));
    EXPECT_TRUE(host.RunUntil([&] { return CountThreads() <= threads; }, 2000));
}

INSTANTIATE_TEST_SUITE_P(Seeds, ActuatorDtmSession, testing::Values(1, 2, 3));
