#include "DeviceModel/DeviceModelBase.h"

#include "DeviceModel/EnumParameter.h"
#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IExportService.h"
#include "DeviceModel/IIdentificationService.h"
#include "DeviceModel/IUIService.h"
#include "DeviceModel/ModelTest.h"

namespace {

using testing::HasSubstr;

std::wstring notes;

// What the bus's model makes; its end is noted.
class NotedCommunication : public ICommunication {
public:
    ~NotedCommunication() override { notes += L'o'; }
    void ReadParameter(LONG) override {}
    void WriteParameter(LONG, bool) override {}
    void HandleCommunicationRequest(const CommunicationRequest&) override {}
    ICommunicationOptimizer* GetCommunicationOptimizer() override { return nullptr; }
    void AddDeviceCommunication(CBaseLibraryInterfaces&) override {}
    void SetOperations(IOperations*) override {}
};
class NotedIdentification : public IIdentificationService {
public:
    ~NotedIdentification() override { notes += L'i'; }
    bool IdentifyDevice() override { return true; }
    std::wstring GetErrorText() override { return {}; }
};
class NotedExport : public IExportService {
public:
    ~NotedExport() override { notes += L'e'; }
    bool AddExportedParameter(ULONG) override { return true; }
    void WriteExportedVariables(CDTMParameterDocumentImpl&) override {}
    void ReadExportedParameters(CDTMParameterDocumentImpl&) override {}
};

class NotedDtm : public CDTMBase {
public:
    void SignalError(const std::wstring& message) override { errors += message + L" "; }
    std::wstring errors;
};

class StartNoter : public CUpdaterBase {
public:
    explicit StartNoter(IVirtualMemory* memory) : CUpdaterBase(memory, nullptr, nullptr) {}
    void UpdateOnChange() override { notes += memory_->IsOnline() ? L'2' : L'1'; }
    void UpdateOnRefresh() override {}
};

class TestModel : public CDeviceModelBase {
public:
    explicit TestModel(NotedDtm& dtm) {
        baseLibraryInterfaces_ = std::make_unique<CBaseLibraryInterfaces>(dtm);
    }

    void ForgetInterfaces() { baseLibraryInterfaces_ = nullptr; }

    wchar_t failingStep = 0;

protected:
    void Callback_CreateCommunicationLayer() override {
        Step(L'O');
        communicationService_ = std::make_unique<NotedCommunication>();
    }
    void Callback_CreateIdentificationService() override {
        Step(L'I');
        identificationService_ = std::make_unique<NotedIdentification>();
    }
    void Callback_CreateUpDownloadServices(const CUpDownLoadEnvironment& environment) override {
        Step(L'F');
        CDeviceModelBase::Callback_CreateUpDownloadServices(environment);
    }
    void Callback_CreateMethodLayer() override { Step(L'M'); }
    void Callback_UIServiceCreated() override { Step(L'U'); }
    void Callback_CreateExportService(CDTMBase*) override {
        Step(L'E');
        exportService_ = std::make_unique<NotedExport>();
    }
    void Callback_RunInitializers(CDeviceType*) override {
        Step(L'R');
        for (const LONG dataSet : {DATASET_ONLINE, DATASET_OFFLINE}) {
            IVirtualMemory* memory = GetParameters()->GetVirtualMemory(dataSet);
            CParameterFactory(memory, nullptr)
                .CreateEnumParameter(1, L"", ValueType::Enum8)
                ->AddUpdater(std::make_unique<StartNoter>(memory));
        }
    }

private:
    void Step(wchar_t note) {
        notes += note;
        if (note == failingStep) throw std::runtime_error("failed");
    }
};

class DeviceModelBaseTest : public testing::Test {
protected:
    DeviceModelBaseTest() { notes.clear(); }

    // The steps and the end of a model, whose start fails in a step.
    std::wstring Run(wchar_t failingStep) {
        notes.clear();
        dtm.errors.clear();
        TestModel model(dtm);
        model.failingStep = failingStep;
        if (failingStep) {
            failure = Fail(model, &dtm);
        } else {
            model.Initialize(&dtm, CDeviceModelBase::GeneratedMenus, L"Offline", L"Online");
            EXPECT_EQ(model.GetParameters()->GetSelectedDataSetNumber(), DATASET_ONLINE);
            IVirtualMemory* offline = model.GetParameters()->GetVirtualMemory(DATASET_OFFLINE);
            EXPECT_NE(offline->GetBuffer(true), offline->GetBuffer(false));
        }
        notes += L" ";
        return notes;
    }

    static CBaseException Fail(TestModel& model, CDTMBase* dtmBase) {
        try {
            model.Initialize(dtmBase, CDeviceModelBase::GeneratedMenus, L"Offline", L"Online");
        } catch (const CBaseException& failure) {
            return failure;
        }
        return {};
    }

    NotedDtm dtm;
    CBaseException failure;
};

}  // namespace

TEST_F(DeviceModelBaseTest, StartsAndEndsInOrder) {
    Run(0);
    EXPECT_EQ(notes, L"OIFMEUR12 ieo");
    EXPECT_EQ(dtm.errors, L"");
}

TEST_F(DeviceModelBaseTest, ReportsTheStepThatFails) {
    const struct {
        wchar_t step;
        const wchar_t* errors;
        const wchar_t* notes;
        const wchar_t* place;
    } cases[] = {
        {L'O', L"##ERROR_CREATING_DEVICE_MODEL ", L"O ", L"CreateCommunicationService"},
        {L'I', L"##ERROR_CREATING_DEVICE_MODEL ", L"OI o", L"CreateIdentificationService"},
        {L'F', L"##ERROR_CREATING_DEVICE_MODEL ", L"OIF io", L"CreateFDTServices"},
        {L'M', L"##ERROR_CREATING_OPERATIONS ##ERROR_CREATING_DEVICE_MODEL ", L"OIFM io",
         L"CreateOperations"},
        {L'E', L"##ERROR_CREATING_EXPORT_SERVICE ##ERROR_CREATING_DEVICE_MODEL ", L"OIFME io",
         L"CreateExportService"},
        {L'R', L"##ERROR_CREATING_DEVICE_MODEL ", L"OIFMEUR ieo", L"Initialize"},
    };
    for (const auto& [step, errors, expected, place] : cases) {
        Run(step);
        EXPECT_THAT(failure.GetLocation(), HasSubstr(place));
        EXPECT_EQ(dtm.errors, errors);
        EXPECT_EQ(notes, expected);
    }
}

TEST_F(DeviceModelBaseTest, NeedsTheDtm) {
    TestModel model(dtm);
    EXPECT_EQ(Fail(model, nullptr).GetDescription(), L"pDTMBase is NULL");
    model.ForgetInterfaces();
    EXPECT_EQ(Fail(model, &dtm).GetDescription(), L"m_pBaseLibraryInterfaces is NULL");
    EXPECT_EQ(dtm.errors + notes, L"");
}

TEST_F(DeviceModelBaseTest, TellsOfAMissingLayoutFile) {
    TestModel model(dtm);
    model.Initialize(&dtm, CDeviceModelBase::LayoutFile, L"Offline", L"Online");
    EXPECT_EQ(dtm.errors, L"Error Loading UI Description! DTM's User Interfaces won't work! ");
    EXPECT_EQ(model.GetUIService()->GetLayoutDescription(CUserInfo(), L"Online", DATASET_ONLINE),
              L"<UILayoutDescription />");
    EXPECT_ANY_THROW(model.GetUIService()->GetLayoutDescription(CUserInfo(), L"Online", 5));
}
