#pragma once

#include <memory>
#include <source_location>

#include "DeviceModel/Command.h"
#include "DeviceModel/CommandDataDisassembler.h"
#include "DeviceModel/CommunicationOptimizer.h"
#include "DeviceModel/ICommunication.h"

class CBaseException;
class CPrimitiveParameter;
class ICommonServices;
class IDTMNotification;
class IDTMStatus;
class IParameterAction;
class IParameters;
class IVirtualMemory;

// Finds the command that carries a parameter, runs the parameters' actions around it, and tells the frame
// what fails. The bus derives from it and exchanges the commands with the device.
class CCommunicationService : public ICommunication, public ICommandBasedCommunication, public IReadNotice {
public:
    // Everything stays the caller's.
    CCommunicationService(IParameters& parameters, IDTMNotification& notification, IDTMStatus& dtmStatus,
                          ICommonServices& commonServices);
    ~CCommunicationService() override;

    void ReadParameter(LONG parameterId) override;
    void WriteParameter(LONG parameterId, bool readDependents) override;
    void HandleCommunicationRequest(const CommunicationRequest& request) override;
    ICommunicationOptimizer* GetCommunicationOptimizer() override { return optimizer_.get(); }
    void SetCommunicationOptimizer(std::unique_ptr<ICommunicationOptimizer> optimizer);  // null for none
    void SetOperations(IOperations* operations) override { operations_ = operations; }

    CCommandAssembler* GetCommandAssembler() override { return assembler_.get(); }
    CCommandSelector* GetCommandSelector() override { return &selector_; }
    CCommandIdentifier GetReadCommandIdentifier(LONG parameterId) override;
    CCommandIdentifier GetWriteCommandIdentifier(LONG parameterId) override;

    void ForgetInOptimizer(LONG parameterId) override;

protected:
    // The actions of a transaction's parameters, for the command execution; each throws when one fails.
    void ExecutePossiblePreReadActions(const CCommand& command, LONG transaction);
    void ExecutePossiblePostReadActions(const CCommand& command, LONG transaction);
    void ExecutePossiblePreWriteActions(const CCommand& command, LONG transaction);
    void ExecutePossiblePostWriteActions(const CCommand& command, LONG transaction);

    void SetIsCommunicating(bool communicating);  // tells the user interfaces of a change; nothing is thrown
    void ClearOptimizer();
    void LogError(const std::wstring& message, const std::wstring& details);
    // Every exchange that failed ends here: it is logged and told, then thrown as a failure of this service.
    [[noreturn]] void SignalSyncronizerCommunicationError(const CBaseException& error);

    IParameters& parameters_;
    IDTMNotification& notification_;
    ICommonServices& commonServices_;
    CCommandSelector selector_;
    std::unique_ptr<CCommandAssembler> assembler_;  // the bus's constructor makes it

private:
    using ActionOf = LONG (IParameterAction::*)();

    template <class Work>
    void ReportFailure(LONG parameterId, const wchar_t* message, const wchar_t* textKey, Work work,
                       const std::source_location& place = std::source_location::current());
    bool ExecuteAction(LONG parameterId, ActionOf actionOf);
    void ExecuteActions(const CTransaction::Items& items, ActionOf actionOf);
    void ReadAssociatedParameters(const CTransaction::Items& items);
    bool CarriesSeveral(const CCommandIdentifier& command) const;
    void WriteBesideOthers(IVirtualMemory& memory, LONG parameterId, const CCommandIdentifier& command);
    void ReadDependentParameters(LONG parameterId);
    bool IsReadNeeded(const CPrimitiveParameter& parameter);

    IDTMStatus& dtmStatus_;
    std::unique_ptr<ICommunicationOptimizer> optimizer_;
    IOperations* operations_ = nullptr;
    bool readingDependents_ = false;  // their reads do not read associated parameters
};
