/*
 * Runs a method of the device model. Execute prepares the values and the library, RunBody calls
 * Run and turns whatever it throws into an outcome, and after a broken run the abort methods
 * follow, each executed with this method as its parent. Abort and SetResponse come from other
 * threads while that goes on and are passed down to the method that is active.
 */
#include "DeviceModel/MethodBase.h"

#include "DeviceModel/BaseLibraryInterfaces.h"
#include "DeviceModel/BuiltInLibraryBase.h"
#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IDeviceDescription.h"
#include "DeviceModel/IParameters.h"
#include "DeviceModel/MethodEnvironment.h"
#include "DeviceModel/MethodVariableVM.h"
#include "DeviceModel/ParameterBase.h"
#include "dtm/object/UIManager.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/LanguageSupport.h"

CMethodBase::CMethodBase(CMethodEnvironment& environment, LONG id, const std::wstring& name,
                         const std::wstring& label, const std::wstring& help, bool onCopy, DataSet dataSet)
    : environment_(environment),
      id_(id),
      name_(name),
      label_(label),
      help_(help),
      onCopy_(onCopy),
      dataSet_(dataSet) {}

CMethodBase::~CMethodBase() = default;

void CMethodBase::SetLabel(const std::wstring& label) {
    label_ = label;
    GetLibrary().SetTitle(label);
}

// --- A run ---

std::wstring CMethodBase::Execute(const std::wstring& argument, const std::wstring& userInterface,
                                  IMethod* parent) {
    parent_ = parent;
    // A method started by another one uses the interface of its parent, whatever was passed in.
    userInterface_ = parent ? parent->GetUIId() : userInterface;
    // Read and cleared in one step, so the mark holds for this run only, even if the run throws.
    const bool isAbortRun = std::exchange(abortRun_, false);

    IVirtualMemory* target = nullptr;
    memory_ = PrepareMemory(target);
    CMethodVariableVM variables(nullptr, &environment_.GetCommonServices(), L"MethodLocalVariables", false);
    GetLibrary().PrepareRun(memory_, target, &variables, userInterface_);

    std::wstring result;
    const Outcome outcome = RunBody(argument, isAbortRun, result);
    // Thrown outside RunBody so that it reaches RunAbortMethods of the parent, where it ends the
    // rest of the list.
    if (outcome == Outcome::EndsAbortList) {
        throw std::runtime_error("Abort method list processing is terminated by method_abort() builtin.");
    }
    if (outcome == Outcome::Finished) {
        GetLibrary().OnMethodEnd();
    } else {
        RunAbortMethods();
    }
    // The list belongs to one run; the next one starts without the methods registered here.
    abortMethods_.clear();
    hasAbortMethods_ = false;

    // Only the outermost run reports its end, since the interface is still in use by the parent of
    // an inner one.
    if (!parent && !userInterface_.empty()) {
        environment_.GetBaseLibraryInterfaces().GetUIManager()->NotifyControl(userInterface_,
                                                                              UI_NOTIFY_METHOD_END, L"");
    }
    return result;
}

CMethodBase::Outcome CMethodBase::RunBody(const std::wstring& argument, bool isAbortRun,
                                          std::wstring& result) {
    try {
        // Inside the try, so a cancellation at the start screen is treated like one during the
        // run.
        if (showStartScreen_ && !userInterface_.empty() && !isAbortRun) ShowStartScreen();
        result = Run(argument, parent_);
        return Outcome::Finished;
    } catch (const cancel_exception&) {
        return Outcome::Broken;
    } catch (const CBuiltInAbortException& abort) {
        // Outside an abort run the same code is an ordinary abort: it is logged and the run counts
        // as broken.
        if (abort.code == CBuiltInAbortException::EndAbortList && isAbortRun) return Outcome::EndsAbortList;
        environment_.GetCommonServices().GetLogger()->Log(0, L"Method aborted: " + name_, abort.message);
    } catch (...) {
        LogCaughtException({});
    }
    return Outcome::Broken;
}

void CMethodBase::ShowStartScreen() {
    GetLibrary().Acknowledge(TranslateText(help_.empty() ? L"METHOD_START_NO_HELP_AVAILABLE" : help_) +
                                 L"\n\n" + TranslateText(L"METHOD_START_SCREEN_NOTE"),
                             {});
}

// The values for this run. Those of a copy are given up with the next run; the target is then the data set.
IVirtualMemory* CMethodBase::PrepareMemory(IVirtualMemory*& target) {
    IParameters& parameters = environment_.GetParameters();
    IVirtualMemory* dataSet = dataSet_ == Offline  ? parameters.GetVirtualMemory(DATASET_OFFLINE)
                              : dataSet_ == Online ? parameters.GetVirtualMemory(DATASET_ONLINE)
                                                   : parameters.GetSelectedVirtualMemory();
    // Without a copy the run works directly on the data set, and target stays null.
    if (!onCopy_) return dataSet;

    target = dataSet;
    copy_ = std::make_unique<CVirtualMemory>(nullptr, &environment_.GetCommonServices(), L"WorkingVM",
                                             dataSet->IsOnline());
    // The copy needs its parameters before the current data can be loaded into them; the updaters
    // follow once the values are there.
    environment_.GetDeviceDescription()
        .CreateParameterInitializer(copy_.get(), nullptr, environment_.GetOperations())
        ->Initialize();
    CBinaryBuffer values;
    dataSet->GetBufferAdministration()->GetCurrentData(values);
    copy_->SetCurrentData(values);
    copy_->RunAllUpdaters();
    copy_->AddNotificationTarget(userInterface_);
    copy_->SetUIManager(environment_.GetBaseLibraryInterfaces().GetUIManager());
    return copy_.get();
}

// --- After a run that was not finished ---

LONG CMethodBase::AddAbortMethod(IMethod* method) {
    constexpr std::size_t most = 20;
    // The 21st method is refused with 3; 0 means accepted.
    if (abortMethods_.size() >= most) return 3;
    abortMethods_.push_back(method);
    hasAbortMethods_ = true;
    return 0;
}

void CMethodBase::RunAbortMethods() {
    try {
        for (IMethod* method : abortMethods_) {
            // Set before the start, so that an abort or a response from another thread reaches the
            // method from its first step.
            activeSubMethod_ = method;
            method->SetAbortRun(true);
            // Without arguments of its own it takes the interface from this parent.
            method->Execute({}, {}, this);
        }
    } catch (...) {
        environment_.GetCommonServices().GetLogger()->Log(
            0, L"There is an exception while processing abort method list.",
            GetCaughtException().GetDescription());
    }
    // Stands after the try block, so it is also reset when an exception cut the list short.
    activeSubMethod_ = nullptr;
}

// --- From other threads ---

void CMethodBase::Abort() {
    GetLibrary().SignalAbort();
    // Takes the pointer once, because the running thread may reset it between the test and the
    // call.
    if (IMethod* method = activeSubMethod_) method->Abort();
}

void CMethodBase::SetResponse(const std::wstring& response) {
    // The response goes to one receiver only: the innermost active method, reached step by step,
    // or else the own library.
    if (IMethod* method = activeSubMethod_) {
        method->SetResponse(response);
    } else {
        GetLibrary().SetResponse(response);
    }
}

void CMethodBase::ForgetEvents() {
    GetLibrary().ForgetEvents();
}
