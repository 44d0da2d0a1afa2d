#include "DeviceModel/Profibus/ProfibusMethodBase.h"

#include "DeviceModel/ICommunication.h"
#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/MethodEnvironment.h"
#include "dtm/runtime/CatchLadder.h"

namespace {

class CPROFIBUSBuiltInWriteCommand : public CBuiltinComBase {
public:
    CPROFIBUSBuiltInWriteCommand(IVirtualMemory* memory, ICommunication* communication,
                                 const CCommandIdentifier& command)
        : CBuiltinComBase(memory), communication_(communication), command_(command) {}

    void Execute() override {
        Exchange([&] {
            auto* commands = dynamic_cast<ICommandBasedCommunication*>(communication_);
            if (!commands) {
                throw CBuiltInAbortException{CBuiltInAbortException::WrongProtocol,
                                             L"Wrong communication protocol selected"};
            }
            commands->ExecuteWriteCommand(command_);
        });
    }

private:
    ICommunication* communication_;
    CCommandIdentifier command_;
};

}  // namespace

LONG CPROFIBUSBuiltInLibrary::SendCommand(const CCommandIdentifier& command) {
    GetMemory()->GetBufferAdministration()->CommitWorkingCopy();
    CPROFIBUSBuiltInWriteCommand builtIn(GetMemory(), GetEnvironment().GetCommunication(), command);
    RunBuiltIn(builtIn);
    return builtIn.GetStatus();
}

void CPROFIBUSBuiltInLibrary::RunBuiltIn(CBuiltinComBase& builtIn) {
    for (LONG attempt = 0;; ++attempt) {
        try {
            builtIn.Execute();
            return;
        } catch (...) {
            const CBaseException failure = GetCaughtException();
            if (attempt < masks_.GetRetryLimit()) continue;
            throw CBuiltInAbortException{CBuiltInAbortException::CommunicationFailed, failure.GetErrorText()};
        }
    }
}

void CPROFIBUSBuiltInLibrary::OnMethodEnd() {
    if (!GetTarget()) return;  // the method has worked on the data set itself
    if (methodEnd_ == SaveValues) {
        CBuiltInSaveValues(GetMemory(), GetTarget()).Execute();
    } else if (methodEnd_ == SendValues) {
        CBuiltInSendAllValues(GetMemory(), GetTarget(), GetEnvironment().GetCommunication()).Execute();
    }
}
