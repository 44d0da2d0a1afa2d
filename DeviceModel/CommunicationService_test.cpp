#include "DeviceModel/CommunicationService.h"

#include "DeviceModel/CommandAssembler.h"
#include "DeviceModel/IOperations.h"
#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/ServiceTest.h"
#include "dtm/object/TestStatus.h"
#include "dtm/runtime/BaseException.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Notes the methods that run, and how they end.
class NotedOperations : public IOperations {
public:
    bool StartMethod(LONG id, const std::wstring&) override {
        methods.push_back(id);
        if (id == 13) throw std::runtime_error("unlucky");
        return id != 12;
    }
    bool StartMethodByName(const std::wstring&, const std::wstring&) override { return false; }
    bool CancelMethod() override { return false; }
    bool CanCancelMethod() override { return true; }
    bool SetResponse(const std::wstring&) override { return false; }
    IMethod* GetMethod(LONG) override { return nullptr; }
    IMethod* GetMethodByName(const std::wstring&) override { return nullptr; }
    bool IsMethodRunning() override { return false; }

    std::vector<LONG> methods;
};

// A bus that notes its commands: 100 + id reads a parameter, 200 + id writes it.
class TestBus : public CCommunicationService {
public:
    TestBus(IParameters& parameters, NotedFrame& frame, IDTMStatus& status, ICommonServices& services)
        : CCommunicationService(parameters, frame, status, services) {
        assembler_ = std::make_unique<CCommandAssembler>(&services, this);
    }
    void Add(LONG id, bool write, std::initializer_list<LONG> ids) {
        auto command = std::make_unique<CCommand>(L"");
        command->AddTransaction(0);
        const LONG commandId = (write ? 200 : 100) + id;
        for (const LONG item : ids) {
            write ? command->AddRequestParameter(item, 0, 0, -1, 0)
                  : command->AddResponseParameter(item, 0, 0, -1, 0);
            selector_.AddCommandForParameter(item, commandId, write);
        }
        assembler_->AddCommand(std::move(command), commandId);
    }
    void UseOptimizer() {
        SetCommunicationOptimizer(std::make_unique<CCommunicationOptimizer>(&selector_, assembler_.get()));
    }

    void AddDeviceCommunication(CBaseLibraryInterfaces&) override {}
    void ExecuteReadCommand(const CCommandIdentifier& command) override {
        ExecutePossiblePreReadActions(*assembler_->FindCommand(command.command), 0);
        log.push_back(command.command);
        if (command.command == broken) SignalSyncronizerCommunicationError({L"", L"no answer", L""});
        ExecutePossiblePostReadActions(*assembler_->FindCommand(command.command), 0);
    }
    void ExecuteWriteCommand(const CCommandIdentifier& command) override {
        ExecutePossiblePreWriteActions(*assembler_->FindCommand(command.command), 0);
        log.push_back(command.command);
        ExecutePossiblePostWriteActions(*assembler_->FindCommand(command.command), 0);
    }

    std::vector<LONG> log;
    LONG broken = 0;
};

class CommunicationServiceTest : public ModelTest {
protected:
    CommunicationServiceTest() {
        for (const LONG id : {1, 2, 3, 4, 5}) Add(id);
        service.Add(1, false, {1, 2});
        service.Add(3, false, {3});
        service.Add(4, false, {4});
        service.Add(1, true, {1});
        service.Add(3, true, {3});
    }

    CPrimitiveParameter& Add(LONG id) { return *factory.CreateNumericParameter(id, L"", ValueType::UInt8); }
    CPrimitiveParameter& Get(LONG id) { return *online.GetPrimitiveParameter(id); }
    std::vector<LONG> Read(LONG id) {
        service.log.clear();
        service.ReadParameter(id);
        return service.log;
    }
    std::vector<LONG> Write(LONG id) {
        service.log.clear();
        service.WriteParameter(id, true);
        return service.log;
    }

    NotedFrame frame;
    TestStatus status;
    NotedOperations operations;
    TestBus service{parameters, frame, status, services};
};

}  // namespace

TEST_F(CommunicationServiceTest, PassesOverWhatTheParameterDoesNotAllow) {
    EXPECT_THAT(Read(2), ElementsAre(101));
    EXPECT_THAT(Read(5), IsEmpty());  // without command
    Get(2).SetHandling(CPrimitiveParameter::Write);
    EXPECT_THAT(Read(2), IsEmpty());
    Get(3).SetVisible(false);
    EXPECT_THAT(Read(3), IsEmpty());
    EXPECT_THAT(Write(3), IsEmpty());
    service.Add(9, false, {9});  // a command without parameter
    EXPECT_THAT(Read(9), ElementsAre(109));
    EXPECT_THAT(frame.errors, IsEmpty());
}

TEST_F(CommunicationServiceTest, TellsAndThrowsFailures) {
    EXPECT_THROW(service.ReadParameter(77), CBaseException);
    EXPECT_THROW(service.WriteParameter(5, true), CBaseException);  // without command
    EXPECT_THAT(frame.errors,
                ElementsAre(L"##COMMUNICATION_SERVICE_PARAM_NOT_EXIST", L"##ERROR_WRITING_PARAM"));
    frame.errors.clear();
    service.broken = 103;
    EXPECT_THROW(service.ReadParameter(3), CBaseException);
    EXPECT_THAT(frame.errors,
                ElementsAre(L"##DEVICE_COMMUNICATION_ERROR", L"##COMMUNICATION_SERVICE_ERROR_READING_PARAM"));
}

TEST_F(CommunicationServiceTest, ReadsWhatBelongsToAValueAndWhatDependsOnIt) {
    Get(3).SetAssociatedParameter(&Get(4));
    Get(1).SetAssociatedParameter(&Get(2));  // the same command brings it
    EXPECT_THAT(Read(3), ElementsAre(104, 103));
    EXPECT_THAT(Read(1), ElementsAre(101));

    Get(1).GetDependentParameters() = {&Get(3), nullptr, &Get(2), &Get(1)};
    EXPECT_THAT(Write(1), ElementsAre(201, 103, 101, 101));
    service.UseOptimizer();  // each record once
    EXPECT_THAT(Write(1), ElementsAre(201, 101, 103));
}

TEST_F(CommunicationServiceTest, RunsTheActionsOfParameters) {
    Get(3).SetPreReadAction(1);
    Get(3).SetPostReadAction(2);
    Get(3).SetPreWriteAction(3);
    Get(3).SetPostWriteAction(4);
    Read(3);
    EXPECT_THAT(operations.methods, IsEmpty());
    service.SetOperations(&operations);
    Read(3);
    Write(3);
    EXPECT_THAT(operations.methods, ElementsAre(1, 2, 3, 4));
    for (const LONG failing : {12, 13}) {
        service.log.clear();
        Get(3).SetPreReadAction(failing);
        EXPECT_THROW(service.ReadParameter(3), CBaseException);
        EXPECT_THAT(service.log, IsEmpty());
    }
}
