// The library of the actuators' DTM as a frame uses it: registered, created by its ProgID, and called through
// its interfaces only.

#include "interfaces/Quorvane.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

#include "frame/ActuatorChannel.h"
#include "frame/FdtDocuments.h"
#include "frame/Host.h"
#include "frame/testing/TestControl.h"
#include "interfaces/ActuatorParameters.h"
#include "interfaces/NorvixSatellite.h"
#include "interfaces/PlendorSatellite.h"
#include "interfaces/UINotifications.h"
#include "platform/com/ClassObject.h"
#include "platform/system/DebugOutput.h"
#include "platform/system/Module.h"
#include "platform/system/Path.h"
#include "platform/system/Text.h"
#include "platform/xml/Dom.h"

namespace {

using testing::HasSubstr;
using testing::Not;

constexpr wchar_t plain[] = L"TALVEX DP_V1 Device";
constexpr wchar_t simpleDual[] = L"TALVEX DP_V1 Simple Dual Device";
constexpr wchar_t lumcorDual[] = L"TALVEX DP_V1 Lumcor Dual Device";

std::wstring GetProgramFolder() {
    const std::wstring program = GetModuleFileNameW(nullptr);
    return program.substr(0, program.rfind(L'\\'));
}

class Quorvane : public testing::Test {
protected:
    Quorvane() {
        SetSystemDirectory(GetProgramFolder());
        EXPECT_EQ(RegisterModule(L"Quorvane.dll"), S_OK);
        host.onCallWithLock = [](const FrameCall& call) { ADD_FAILURE() << call.method << " with a lock"; };
    }

    HostedDtm& AddDtm(const std::wstring& deviceType) {
        HostedDtm& dtm = host.AddDtm(dtmCoreProgId);
        EXPECT_TRUE(dtm.Enter());
        EXPECT_TRUE(dtm.Start(dtm.FindDeviceType(deviceType)));
        return dtm;
    }

    // The page of the modules, which belongs to another product.
    _com_ptr_t<CComObject<CTestControl>> OpenModulesPage(HostedDtm& dtm) {
        _com_ptr_t<CComObject<CTestControl>> page;
        CComObject<CTestControl>::CreateInstance(page);
        page->controlId = L"TalvexDPV0Config.UICtrl";
        host.Offer(page->controlId, [&] { return IUnknownPtr(page->GetUnknown()); });
        EXPECT_NE(dtm.OpenControl(FunctionCallDocument(50)), L"");
        return page;
    }

    static std::wstring GetItem(const HostedDtm& dtm, const wchar_t* key) {
        _variant_t value;
        EXPECT_EQ(dtm.As<IDTMBaseServices>()->GetItem(_bstr_t(key).GetBSTR(), value.GetAddress()), S_OK);
        return _bstr_t(value).str();
    }

    Host host{FrameVersion::v1_2_1};
};

IXMLDOMNodePtr SelectNode(const std::wstring& text, const std::wstring& query) {
    IXMLDOMDocument2Ptr document;
    document.CreateInstance(CLSID_DOMDocument30);
    EXPECT_TRUE(document->loadXML(_bstr_t(text)));
    return document->selectSingleNode(_bstr_t(query));
}

std::wstring Select(const std::wstring& text, const std::wstring& query) {
    const IXMLDOMNodePtr node = SelectNode(text, query);
    return node ? node->Gettext().str() : L"";
}

// What its parameter document says about the device: tag, place on the bus, modules and channels.
std::wstring GetDevice(const HostedDtm& dtm) {
    const IXMLDOMNodePtr device = SelectNode(dtm.Read(&IDtmParameter::GetParameters, L""), L"//DtmDevice");
    return device ? device->Getxml().str() : L"";
}

}  // namespace

TEST_F(Quorvane, OffersItsTwentyInterfaces) {
    HostedDtm& dtm = host.AddDtm(dtmCoreProgId);
    const IUnknownPtr object = dtm.As<IUnknown>();
    for (const IID& iid : {IDTMCore::iid,
                           IDispatch::iid,
                           IDtm::iid,
                           IDtmActiveXInformation::iid,
                           IDTMBaseServices::iid,
                           IDtmInformation::iid,
                           IDtmParameter::iid,
                           IFdtEvents::iid,
                           IPersistStreamInit::iid,
                           IDtmChannel::iid,
                           IDtmOnlineParameter::iid,
                           IDtmDocumentation::iid,
                           IFdtCommunicationEvents::iid,
                           IParameterAccess::iid,
                           IUserInteraction::iid,
                           IMethodInteraction::iid,
                           IDtmInformation2::iid,
                           IPlendorProfibusDPV0Access::iid,
                           ITalvexActuatorDTMAccess::iid,
                           IEnhancedDTMAccess::iid}) {
        IUnknownPtr found;
        EXPECT_EQ(object->QueryInterface(iid, reinterpret_cast<void**>(&found)), S_OK);
    }
    IUnknownPtr none;
    EXPECT_EQ(object->QueryInterface(IDtmEvents::iid, reinterpret_cast<void**>(&none)), E_NOINTERFACE);
    EXPECT_EQ(static_cast<IUnknown*>(IDispatchPtr(object).GetInterfacePtr()),
              static_cast<IUnknown*>(IDtmPtr(object).GetInterfacePtr()));
    EXPECT_EQ(dtm.As<IEnhancedDTMAccess>()->RequestReadParameterList(0, nullptr, nullptr, VARIANT_FALSE),
              E_NOTIMPL);
}

TEST_F(Quorvane, StartsWithEachDeviceTypeAndStoresIt) {
    for (const wchar_t* deviceType : {plain, simpleDual, lumcorDual}) {
        HostedDtm& dtm = AddDtm(deviceType);
        const std::wstring device = GetDevice(dtm);
        EXPECT_EQ(Select(device, L"//@fdt:tag"), deviceType);
        EXPECT_GT(Select(device, L"//@busMasterConfigurationPart").size(), 32u);

        ASSERT_EQ(dtm.Save(), S_OK);
        ASSERT_TRUE(dtm.Release());
        ASSERT_TRUE(dtm.Load());
        EXPECT_EQ(GetDevice(dtm), device);
        EXPECT_EQ(dtm.As<IPersistStreamInit>()->IsDirty(), S_FALSE);
        ASSERT_TRUE(dtm.Release());
        EXPECT_TRUE(host.CallsOf(L"SaveRequest").empty()) << "the first save had everything";
    }
    EXPECT_TRUE(host.CallsOf(L"OnErrorMessage").empty());
}

TEST_F(Quorvane, IsUnloadedWhenNothingOfItIsLeft) {
    for (int i = 0; i < 2; ++i) {
        HostedDtm& dtm = AddDtm(plain);
        const HMODULE module = LoadLibraryW(L"Quorvane.dll");
        FreeLibrary(module);
        CoFreeUnusedLibraries();
        EXPECT_NE(GetModuleFileNameW(module), L"");
        ASSERT_TRUE(dtm.Release());
        CoFreeUnusedLibraries();
        EXPECT_EQ(GetModuleFileNameW(module), L"");
    }
}

TEST_F(Quorvane, KeepsDtmsOfSeveralTypesApart) {
    HostedDtm& single = AddDtm(plain);
    HostedDtm& dual = AddDtm(simpleDual);
    EXPECT_EQ(Select(single.Read(&IDTMBaseServices::GetDTMInfo), L"/DTMInfo/@name"), plain);
    EXPECT_EQ(Select(dual.Read(&IDTMBaseServices::GetDTMInfo), L"/DTMInfo/@name"), simpleDual);

    const auto getOnlineLayout = [](const HostedDtm& dtm) {
        return dtm.Read(&IParameterAccess::GetLayoutDescription, L"TalvexOnline.UICtrl", 2);
    };
    EXPECT_THAT(getOnlineLayout(single), HasSubstr(L"Analogue input"));
    EXPECT_THAT(getOnlineLayout(dual), Not(HasSubstr(L"Analogue input")));
}

TEST_F(Quorvane, AnswersTheItemsOfItsUserInterfaces) {
    HostedDtm& dtm = AddDtm(plain);
    const std::wstring folder = GetProgramFolder() + L"\\";
    const std::pair<const wchar_t*, std::wstring> items[] = {
        {L"CompanyLogoPath", folder + L"Image\\Talvex_Logo.bmp"},
        {L"DeviceImagePathOnline", folder + L"Image\\Talvex_Logo.bmp"},
        {L"DeviceImagePathOffline", folder + L"Image\\Talvex_Logo.bmp"},
        {L"ABOUT_VIEW_URL", folder + L"About.html"},
        {L"DeviceName", plain},
        {L"DeviceCategory", L"Actuator"},
        {L"Manufacturer", L"Talvex Doderuve Limited"},
        {L"DTMVersion", L"1.0"},
        {L"IsIdentityCheckNeeded", L"1"},
        {L"IsConsistencyUploadNeeded", L"1"},
        {L"HasUnappliedEdits", L"0"},
        {L"IsUploading", L"0"},
        {L"IsDownloading", L"0"},
        {L"CyclicTimeInterval", L"10000"},
        {L"cyclicTimeInterval", L""},
    };
    for (const auto& [key, value] : items) EXPECT_EQ(GetItem(dtm, key), value) << ToUtf8(key);

    const auto services = dtm.As<IDTMBaseServices>();
    const auto set = [&](const wchar_t* key, const wchar_t* value) {
        VARIANT_BOOL result = VARIANT_FALSE;
        const HRESULT outcome = services->SetItem(_bstr_t(key).GetBSTR(), _variant_t(value), &result);
        return result == VARIANT_TRUE ? S_OK : outcome;
    };
    EXPECT_EQ(set(L"MaxNumberOfWorkerQueueItems", L"5"), S_OK);
    EXPECT_TRUE(FAILED(set(L"MaxNumberOfWorkerQueueItems", L"five")));
    EXPECT_EQ(set(L"Unknown", L"1"), static_cast<HRESULT>(0x80040000 | 524));
}

TEST_F(Quorvane, FallsBackToEnglish) {
    HostedDtm& dtm = AddDtm(plain);
    const auto page = OpenModulesPage(dtm);
    host.ForgetCalls();
    EXPECT_FALSE(dtm.Ask(&IDtm::SetLanguage, 4711));
    EXPECT_EQ(GetItem(dtm, L"DeviceCategory"), L"Actuator");
    EXPECT_EQ(host.CallsOf(L"OnFunctionChanged").size(), 1u) << "the functions have other names";
    EXPECT_TRUE(host.RunUntil(
        [&] { return page->CountUpdates(UI_NOTIFY_DTMINFO, L"<DTMInfo languageChanged='1'/>") == 1; }));
    EXPECT_TRUE(dtm.Ask(&IDtm::SetLanguage, 1033));
}

TEST_F(Quorvane, TakesAParameterDocumentAsAWholeOrNotAtAll) {
    HostedDtm& dtm = AddDtm(plain);
    const std::wstring before = dtm.Read(&IDtmParameter::GetParameters, L"");
    const auto change = [](std::wstring text, const wchar_t* attribute, const wchar_t* value) {
        const std::size_t begin = text.find(std::wstring(attribute) + L"=\"") + wcslen(attribute) + 2;
        return text.replace(begin, text.find(L'"', begin) - begin, value);
    };
    const auto set = [&](const std::wstring& document) {
        return dtm.Ask(&IDtmParameter::SetParameters, L"", document);
    };
    const std::wstring moved = change(change(before, L"fdt:tag", L"{Pump 3}"), L"busAddress", L"17");

    EXPECT_FALSE(set(change(moved, L"busMasterConfigurationPart", L"0003FF")));
    EXPECT_EQ(dtm.Read(&IDtmParameter::GetParameters, L""), before);

    // Without bus information the device keeps its place.
    std::wstring place = moved;
    const std::size_t begin = place.find(L"<BusInformation");
    place.erase(begin, place.find(L"</BusInformation>") + 17 - begin);
    EXPECT_TRUE(set(place));
    const std::wstring after = dtm.Read(&IDtmParameter::GetParameters, L"");
    EXPECT_EQ(Select(after, L"//DtmDevice/@fdt:tag"), L"{Pump 3}");
    EXPECT_EQ(Select(after, L"//@busAddress"), L"1");

    dtm.As<IFdtEvents>()->OnLockDataSet(nullptr, nullptr);
    EXPECT_FALSE(set(moved));
    EXPECT_EQ(dtm.Read(&IDtmParameter::GetParameters, L""), after) << "somebody else has the data set";
    dtm.Ask(&IFdtEvents::OnUnlockDataSet, L"", L"");

    EXPECT_TRUE(set(moved));
    EXPECT_EQ(Select(dtm.Read(&IDtmParameter::GetParameters, L""), L"//@busAddress"), L"17");
}

TEST_F(Quorvane, TakesFunctionCallsAndParametersWithAnyPrefixes) {
    HostedDtm& dtm = AddDtm(plain);
    const auto rename = [](std::wstring text, const std::wstring& prefix) {
        for (const wchar_t end : {L':', L'='}) {
            for (std::size_t i = 0; (i = text.find(prefix + end, i)) != text.npos; i += 2) {
                text.replace(i, prefix.size(), L"p" + prefix.substr(0, 1));
            }
        }
        return text;
    };
    std::wstring parameters = dtm.Read(&IDtmParameter::GetParameters, L"");
    const std::wstring tag = L"fdt:tag=\"" + std::wstring(plain);
    parameters.replace(parameters.find(tag), tag.size(), L"fdt:tag=\"Pump 3");
    EXPECT_TRUE(dtm.Ask(&IDtmParameter::SetParameters, L"", rename(parameters, L"fdt")));
    EXPECT_EQ(Select(dtm.Read(&IDtmParameter::GetParameters, L""), L"//DtmDevice/@fdt:tag"), L"Pump 3");

    const std::wstring call = FunctionCallDocument(2);
    const std::wstring documentation = dtm.Read(&IDtmDocumentation::GetDocumentation, call);
    EXPECT_THAT(documentation, HasSubstr(L"Deadband"));
    EXPECT_EQ(dtm.Read(&IDtmDocumentation::GetDocumentation, rename(call, L"func")), documentation);
}

TEST_F(Quorvane, BuildsTheBusmasterPartOfItsOwnModules) {
    HostedDtm& dtm = AddDtm(plain);
    const auto getPart = [&] {
        return Select(dtm.Read(&IDtmParameter::GetParameters, L""), L"//@busMasterConfigurationPart");
    };
    const auto setPart = [&](const std::wstring& part) {
        std::wstring document = dtm.Read(&IDtmParameter::GetParameters, L"");
        const std::wstring present = getPart();
        document.replace(document.find(present), present.size(), part);
        EXPECT_TRUE(dtm.Ask(&IDtmParameter::SetParameters, L"", document));
    };
    const std::wstring first = getPart();
    std::wstring configuration = dtm.Read(&IPlendorProfibusDPV0Access::GetDPV0ConfigurationXML);
    configuration.replace(configuration.find(L"selModuleID=\"1\""), 15, L"selModuleID=\"3\"");
    EXPECT_TRUE(dtm.Ask(&IPlendorProfibusDPV0Access::SetDPV0ConfigurationXML, configuration));
    const std::wstring third = getPart();
    ASSERT_NE(third, first);
    setPart(first);
    EXPECT_EQ(getPart(), third);

    ASSERT_TRUE(host.RunUntil([&] { return dtm.lockCount == 0; }));
    ASSERT_EQ(dtm.Save(), S_OK);
    setPart(ToLower(third));
    EXPECT_EQ(getPart(), third);
    EXPECT_EQ(dtm.As<IPersistStreamInit>()->IsDirty(), S_FALSE) << "nothing has changed";
}

TEST_F(Quorvane, StoresTheModulesOfItsConfigurationPage) {
    HostedDtm& dtm = AddDtm(plain);
    const std::wstring first = dtm.Read(&IPlendorProfibusDPV0Access::GetDPV0ConfigurationXML);
    const auto select = [&](const wchar_t* module) {
        std::wstring text = first;
        const std::size_t begin = text.find(L"selModuleID=\"") + 13;
        return text.replace(begin, text.find(L'"', begin) - begin, module);
    };
    const auto set = [&](const std::wstring& configuration) {
        return dtm.Ask(&IPlendorProfibusDPV0Access::SetDPV0ConfigurationXML, configuration);
    };

    EXPECT_TRUE(set(select(L"2")));
    const std::wstring device = GetDevice(dtm);
    EXPECT_EQ(Select(device, L"//Module/@moduleId"), L"2");

    // A module that there is not: everything stays.
    EXPECT_FALSE(set(select(L"77")));
    EXPECT_FALSE(set(L"no document"));
    EXPECT_EQ(GetDevice(dtm), device);

    ASSERT_TRUE(host.RunUntil([&] { return dtm.lockCount == 0; }));
    ASSERT_TRUE(dtm.Release());
    ASSERT_TRUE(dtm.Load());
    EXPECT_EQ(GetDevice(dtm), device);
}

TEST_F(Quorvane, TellsThatItsStoredModulesAreDamaged) {
    HostedDtm& dtm = AddDtm(plain);
    ASSERT_EQ(dtm.Save(), S_OK);
    ASSERT_TRUE(dtm.Release());
    const std::string whole(dtm.dataSet.begin(), dtm.dataSet.end());
    const struct {
        const wchar_t* stored;
        const wchar_t* damaged;
    } cases[] = {{L"<Slot slotID", L"<Slot slotID"},  // none
                 {L"<Slot slotID", L"<Slut slotID"},
                 {L"selModuleID=\"1\"", L"selModuleID=\"0\""}};
    for (const auto& [stored, damaged] : cases) {
        SCOPED_TRACE(damaged);
        std::string bytes = whole;
        bytes.replace(bytes.find(ToUtf16Le(stored)), ToUtf16Le(stored).size(), ToUtf16Le(damaged));
        dtm.dataSet.assign(bytes.begin(), bytes.end());
        host.ForgetCalls();
        ASSERT_TRUE(dtm.Load());
        EXPECT_EQ(host.CallsOf(L"OnErrorMessage").size(), std::wstring_view(stored) == damaged ? 0u : 1u);
        ASSERT_TRUE(dtm.Release());
    }
}

TEST_F(Quorvane, StoresLaterWhatTheFrameDoesNotLetItStoreNow) {
    HostedDtm& dtm = AddDtm(plain);
    const std::wstring first = dtm.Read(&IPlendorProfibusDPV0Access::GetDPV0ConfigurationXML);
    const std::pair<const wchar_t*, std::function<void(FrameCall&)>> cases[] = {
        {L"3", [](FrameCall& call) { call.accepted = false; }},
        {L"4", [&](FrameCall&) { dtm.As<IFdtEvents>()->OnLockDataSet(nullptr, nullptr); }},
    };
    for (const auto& [module, onLock] : cases) {
        SCOPED_TRACE(module);
        std::wstring configuration = first;
        configuration.replace(configuration.find(L"selModuleID=\"1\"") + 13, 1, module);
        host.ForgetCalls();
        host.OnCall(L"LockDataSet", onLock);
        EXPECT_TRUE(dtm.Ask(&IPlendorProfibusDPV0Access::SetDPV0ConfigurationXML, configuration));
        EXPECT_EQ(host.CallsOf(L"OnErrorMessage").size(), 1u);

        host.OnCall(L"LockDataSet", nullptr);
        dtm.Ask(&IFdtEvents::OnUnlockDataSet, L"", L"");
        ASSERT_TRUE(dtm.Release());
        ASSERT_TRUE(dtm.Load());
        EXPECT_EQ(Select(GetDevice(dtm), L"//Module/@moduleId"), module);
    }
}

TEST_F(Quorvane, TellsHowItsDevicesAreRecognisedOnTheBus) {
    HostedDtm& dtm = AddDtm(plain);
    const auto identify = [&](const std::wstring& deviceType) {
        return dtm.Read(&IDtmInformation2::GetDeviceIdentificationInformation, deviceType,
                        L"036D1499-387B-11D4-86E1-00E0987270B9");
    };
    EXPECT_EQ(Select(identify(dtm.FindDeviceType(lumcorDual)), L"//@profibusident:identNumber"), L"0AB3");
    EXPECT_TRUE(host.CallsOf(L"OnErrorMessage").empty());
}

// The frame has assigned the channels of the modules: they cannot be changed any more.
TEST_F(Quorvane, KeepsModulesWhoseChannelsAreAssigned) {
    HostedDtm& dtm = AddDtm(plain);
    const auto page = OpenModulesPage(dtm);

    constexpr wchar_t protocol[] = L"036D1499-387B-11D4-86E1-00E0987270B9";
    IFdtChannelCollectionPtr channels;
    ASSERT_EQ(dtm.As<IDtmChannel>()->GetChannels(&channels), S_OK);
    const auto assign = [&](LONG position, bool assigned) {
        IUnknownPtr item;
        channels->GetItem(_variant_t(position), &item);
        const IFdtChannelPtr channel = item;
        _bstr_t document;
        channel->GetChannelParameters(nullptr, _bstr_t(protocol).GetBSTR(), document.GetAddress());
        std::wstring text = document.str();
        const std::size_t place = text.find(L"protectedByChannelAssignment=\"");
        text.replace(place + 30, 1, assigned ? L"1" : L"0");
        VARIANT_BOOL accepted = VARIANT_FALSE;
        channel->SetChannelParameters(nullptr, _bstr_t(protocol).GetBSTR(), _bstr_t(text).GetBSTR(),
                                      &accepted);
        return accepted == VARIANT_TRUE;
    };
    const auto select = [&](const wchar_t* module) {
        std::wstring text = dtm.Read(&IPlendorProfibusDPV0Access::GetDPV0ConfigurationXML);
        text.replace(text.find(L"selModuleID=\"") + 13, 1, module);
        return dtm.Ask(&IPlendorProfibusDPV0Access::SetDPV0ConfigurationXML, text);
    };
    const auto isTold = [&](const wchar_t* changeable, std::size_t count) {
        return host.RunUntil(
            [&] { return page->CountUpdates(UI_NOTIFY_CHANNEL_PROTECTION, changeable) == count; });
    };

    EXPECT_TRUE(assign(1, true));
    EXPECT_TRUE(assign(2, true));
    EXPECT_TRUE(isTold(L"0", 2));
    EXPECT_FALSE(select(L"2"));
    EXPECT_TRUE(assign(1, false));
    EXPECT_FALSE(select(L"2"));
    EXPECT_TRUE(assign(2, false));
    EXPECT_TRUE(isTold(L"1", 1));
    EXPECT_TRUE(select(L"2"));
}

TEST_F(Quorvane, KeepsWhatThePagesApply) {
    HostedDtm& dtm = AddDtm(plain);
    using ActuatorParameter::deadband;
    const auto getDeadband = [&] {
        return Select(dtm.Read(&IParameterAccess::GetViewData, 1,
                               L"<ListOfControls><Control tag='7'/></ListOfControls>"),
                      L"//@value");
    };
    ASSERT_NE(getDeadband(), L"6.5");
    EXPECT_EQ(dtm.Read(&IParameterAccess::SetEngineeringValue, 1, deadband, L"6.5"), L"");
    ASSERT_TRUE(dtm.Ask(&IParameterAccess::ManageEditSession, 1, 2, L""));
    ASSERT_TRUE(dtm.Release());  // carries out what is accepted
    ASSERT_TRUE(dtm.Load());
    EXPECT_EQ(getDeadband(), L"6.5");
}

TEST_F(Quorvane, OffersWhatTheActuatorHas) {
    HostedDtm& dtm = AddDtm(plain);
    std::wstring functions;
    const auto isEnabled = [&](LONG id) {
        return Select(functions, L"//*[@functionId='" + std::to_wstring(id) + L"']/Status/@enabled");
    };
    const auto readFunctions = [&] {
        functions = dtm.Read(&IDtm::GetFunctions, OperationPhaseDocument(L"runtime"));
    };
    readFunctions();
    for (const LONG id : {2, 10, 50}) EXPECT_EQ(isEnabled(id), L"1") << id;
    for (const LONG id : {3, 1000, 1001, 1002, 1003, 1004, 1005, 1006}) EXPECT_EQ(isEnabled(id), L"0") << id;

    const ActuatorChannelPtr channel = MakeActuatorChannel(host, FrameVersion::v1_2_1);
    channel->actuator.busAddress = 1;
    channel->actuator.SetCard("VORT 1.23");
    ASSERT_TRUE(dtm.SetCommunication(channel.GetInterfacePtr()));
    EXPECT_TRUE(host.RunUntil([&] {
        readFunctions();
        return isEnabled(1003) == L"1";
    }));
    for (const LONG id : {2, 3, 10, 1000, 1001, 1002, 1004, 1005, 1006}) EXPECT_EQ(isEnabled(id), L"1") << id;
    EXPECT_EQ(isEnabled(50), L"0");
    EXPECT_EQ(GetItem(dtm, L"IsIdentityCheckNeeded"), L"0");
    EXPECT_THAT(GetItem(dtm, L"DeviceImagePathOnline"), HasSubstr(L"Actuator_8.bmp"));
    EXPECT_TRUE(dtm.ReleaseCommunication());
}

// --- Damaged installations ---

namespace {

// The module with its data in a folder of its own, where files can be missing.
class DamagedInstallation : public Quorvane {
protected:
    DamagedInstallation() {
        for (const char* name : {"Quorvane.so", "XML", "NLS", "Talvex.gsd"}) {
            std::filesystem::copy(program_ / name, folder_ / name, std::filesystem::copy_options::recursive);
        }
        SetDebugOutput([this](const std::wstring& record) { log += record; });
    }
    ~DamagedInstallation() override {
        if (dtm) dtm->End();
        CoFreeUnusedLibraries();
        SetDebugOutput({});
        std::filesystem::remove_all(folder_);
    }

    void Write(const char* name, const std::string& text) { std::ofstream(folder_ / name) << text; }
    void Remove(const char* name) { std::filesystem::remove(folder_ / name); }
    // So that the test sees the log.
    void LogToDebugger() {
        Write("XML/DTMSettings.xml",
              "<DTMSettings><add key='Logger' LogLevel='1' LogFilename='' Truncate='1'/></DTMSettings>");
    }
    // Up to the choice of the device type, which the DTM may not offer.
    void Create() {
        EXPECT_EQ(RegisterModule(FromNativePath(folder_ / "Quorvane.so").c_str()), S_OK);
        dtm = &host.AddDtm(dtmCoreProgId);
        EXPECT_TRUE(dtm->Enter());
    }

    std::wstring log;
    HostedDtm* dtm = nullptr;

private:
    const std::filesystem::path program_ = ToNativePath(GetProgramFolder());
    const std::filesystem::path folder_ = [] {
        std::string path = testing::TempDir() + "QuorvaneXXXXXX";
        return std::filesystem::path(mkdtemp(path.data()));
    }();
};

}  // namespace

TEST_F(DamagedInstallation, WorksWithoutSettings) {
    for (const char* text : {"", "<DTMSettings><add key='Logger' LogLevel='1'/></DTMSettings>"}) {
        log.clear();
        Write("XML/DTMSettings.xml", text);
        Create();
        EXPECT_TRUE(dtm->Start(dtm->FindDeviceType(plain)));
        EXPECT_EQ(GetItem(*dtm, L"CyclicTimeInterval"), L"10000");
        EXPECT_THAT(log, HasSubstr(L"DTMSettings.xml"));
        ASSERT_TRUE(dtm->Release());
        CoFreeUnusedLibraries();
    }
}

TEST_F(DamagedInstallation, RefusesDeviceTypesWithoutTheirDescription) {
    HostedDtm& whole = AddDtm(plain);
    const std::wstring deviceType = whole.FindDeviceType(plain);
    ASSERT_EQ(whole.Save(), S_OK);
    ASSERT_TRUE(whole.Release());

    LogToDebugger();
    Write("XML/DTMInfo.xml", "<DTMBrandingData>");
    Create();
    EXPECT_THAT(log, HasSubstr(L"DTMInfo.xml"));
    EXPECT_FALSE(dtm->Start(deviceType));
    EXPECT_FALSE(host.CallsOf(L"OnErrorMessage").empty());
    ASSERT_TRUE(dtm->Release());

    dtm->dataSet = whole.dataSet;
    EXPECT_FALSE(dtm->Load());
    dtm->Drop();
}

TEST_F(DamagedInstallation, KeepsTheStoredPlaceOnTheBusWithoutGsdFile) {
    HostedDtm& whole = AddDtm(plain);
    const std::wstring configuration = whole.Read(&IPlendorProfibusDPV0Access::GetDPV0ConfigurationXML);
    const auto getPart = [](const HostedDtm& hosted) {
        return Select(hosted.Read(&IDtmParameter::GetParameters, L""), L"//@busMasterConfigurationPart");
    };
    const std::wstring part = getPart(whole);
    ASSERT_EQ(whole.Save(), S_OK);
    ASSERT_TRUE(whole.Release());

    Remove("Talvex.gsd");
    Create();
    EXPECT_TRUE(dtm->Start(dtm->FindDeviceType(plain)));
    EXPECT_EQ(getPart(*dtm), L"");
    EXPECT_THAT(host.CallsOf(L"OnErrorMessage").back().arguments[1], HasSubstr(L"Talvex.gsd"));
    ASSERT_TRUE(dtm->Release());
    const std::vector<BYTE> withoutPart = dtm->dataSet;

    host.ForgetCalls();
    dtm->dataSet = whole.dataSet;
    ASSERT_TRUE(dtm->Load());
    EXPECT_EQ(getPart(*dtm), part);
    EXPECT_EQ(host.CallsOf(L"OnErrorMessage").size(), 1u);
    ASSERT_EQ(dtm->Save(), S_OK);
    ASSERT_TRUE(dtm->Release());

    whole.dataSet = dtm->dataSet;
    EXPECT_EQ(RegisterModule(L"Quorvane.dll"), S_OK);
    ASSERT_TRUE(whole.Load());
    EXPECT_EQ(getPart(whole), part);
    EXPECT_EQ(whole.Read(&IPlendorProfibusDPV0Access::GetDPV0ConfigurationXML), configuration);
    ASSERT_TRUE(whole.Release());

    // What was never there is made when the file is.
    whole.dataSet = withoutPart;
    host.ForgetCalls();
    for (const HRESULT isModified : {S_OK, S_FALSE}) {
        ASSERT_TRUE(whole.Load());
        EXPECT_EQ(getPart(whole), part);
        EXPECT_EQ(whole.Read(&IPlendorProfibusDPV0Access::GetDPV0ConfigurationXML), configuration);
        EXPECT_EQ(whole.As<IPersistStreamInit>()->IsDirty(), isModified);
        ASSERT_EQ(whole.Save(), S_OK);
        ASSERT_TRUE(whole.Release());
    }
    EXPECT_TRUE(host.CallsOf(L"OnErrorMessage").empty());
}

TEST_F(DamagedInstallation, ShowsKeysWithoutTexts) {
    LogToDebugger();
    Remove("NLS/Language.xml");
    Create();
    EXPECT_THAT(log, HasSubstr(L"Language.xml"));
    EXPECT_TRUE(dtm->Start(dtm->FindDeviceType(plain)));
    EXPECT_EQ(GetItem(*dtm, L"DeviceCategory"), L"##ID_CATEGORY_OF_DEVICE");
}

// All DTMs share the texts, and the first one to change them is not the only one that has pages.
TEST_F(DamagedInstallation, TellsThePagesOfEachDtmOfANewLanguage) {
    Write("NLS/Language.xml",
          "<Texts><languages><language lcid='1033' code='en'/><language lcid='1031' code='de'/></languages>"
          "</Texts>");
    Create();
    EXPECT_TRUE(dtm->Start(dtm->FindDeviceType(plain)));
    for (HostedDtm* each : {dtm, &AddDtm(plain)}) {
        const auto page = OpenModulesPage(*each);
        EXPECT_TRUE(each->Ask(&IDtm::SetLanguage, 1031));
        EXPECT_TRUE(host.RunUntil(
            [&] { return page->CountUpdates(UI_NOTIFY_DTMINFO, L"<DTMInfo languageChanged='1'/>") == 1; }));
    }
}
