#pragma once

#include <atomic>
#include <memory>
#include <source_location>
#include <vector>

#include "DeviceModel/ParameterBase.h"
#include "DeviceModel/UpdaterBase.h"
#include "DeviceModel/ValueWrapper.h"

class CPrimitiveParameter;
class IMenuBuilder;
class IOperations;

// Methods that run around editing, reading and writing a parameter; 0 is none.
class IParameterAction {
public:
    virtual ~IParameterAction() = default;
    virtual void SetPreEditAction(LONG method, IOperations* executor) = 0;
    virtual LONG GetPreEditAction() = 0;
    virtual void SetPostEditAction(LONG method, IOperations* executor) = 0;
    virtual LONG GetPostEditAction() = 0;
    virtual void SetPreReadAction(LONG method) = 0;
    virtual LONG GetPreReadAction() = 0;
    virtual void SetPreWriteAction(LONG method) = 0;
    virtual LONG GetPreWriteAction() = 0;
    virtual void SetPostReadAction(LONG method) = 0;
    virtual LONG GetPostReadAction() = 0;
    virtual void SetPostWriteAction(LONG method) = 0;
    virtual LONG GetPostWriteAction() = 0;
};

class IParameterObserver {
public:
    virtual ~IParameterObserver() = default;
    virtual void ParameterChanged(LONG id, LONG dataSet) = 0;
    virtual void ParameterRefreshed(LONG id, LONG dataSet) = 0;
};

// Decides whether a parameter may have the value that it has. Both answer whether it is in order now.
class IValueChecker {
public:
    virtual ~IValueChecker() = default;
    virtual bool Check(CPrimitiveParameter& parameter, std::wstring& message) = 0;  // else with the reason
    virtual bool Correct(CPrimitiveParameter& parameter) = 0;
};

// A parameter that holds one value, with everything that user interfaces, commands and methods ask of it.
class CPrimitiveParameter : public CParameterBase, public IParameterAction {
public:
    enum Handling : LONG { Read = 0, Write = 1, ReadWrite = 2, None = 3 };
    // What last happened to the value.
    enum ValueStatus : LONG { Untouched = 0, Edited = 1, RawDataSet = 4 };

    // The wrapper places the value in the memory.
    CPrimitiveParameter(LONG valueType, std::unique_ptr<CValueWrapper> wrapper, const std::wstring& name,
                        IVirtualMemory& memory, LONG id);

    void SetRawData(const BYTE* bytes) override;
    ULONG GetSize() override { return wrapper_->GetSize(); }
    BYTE* GetRawData() override { return wrapper_->GetRawData(); }
    BYTE* GetValueData() override { return wrapper_->GetRawData(); }
    CValueWrapper* GetValueWrapper() override { return wrapper_.get(); }
    std::wstring GetEngineeringValue() override { return wrapper_->GetString(); }
    std::wstring GetDisplayUnit() override;

    virtual LONG GetValueType() { return valueType_; }
    virtual void AddUpdater(std::unique_ptr<CUpdaterBase> updater);
    virtual void SetValueChecker(std::unique_ptr<IValueChecker> checker);
    virtual bool OnValueChanged();    // true: its relations changed something
    virtual bool OnValueRefreshed();  // the same
    virtual std::wstring GetUnit();   // a text key
    virtual void ApplyDefaultValue() = 0;
    virtual bool ValidateValue(std::wstring& message);

    void SetVisible(bool visible);
    bool IsVisible() const { return visible_; }
    void SetHandling(LONG handling);
    LONG GetHandling() const { return handling_; }
    // What its handling allows, unless it is hidden.
    bool CanBeRead() const { return visible_ && (handling_ == Read || handling_ == ReadWrite); }
    bool CanBeWritten() const { return visible_ && (handling_ == Write || handling_ == ReadWrite); }
    void SetUnit(const std::wstring& key);
    void SetOptionAndNotify(bool refreshing);  // whether the user interfaces mark it as refreshing
    bool IsRefreshing() const { return refreshing_; }
    void SetReadOnly(bool readOnly) { readOnly_ = readOnly; }
    bool IsReadOnly() const { return readOnly_; }
    // In the cyclic data of the bus: 0 none, 1 input, 2 output.
    void SetProcessDataDirection(LONG direction) { processDataDirection_ = direction; }
    LONG GetProcessDataDirection() const { return processDataDirection_; }
    bool KeepsByteOrder() const { return keepsByteOrder_; }
    LONG GetValueStatus() const { return valueStatus_; }
    // Not valid before the device has sent it over this connection, nor after the change of a parameter that
    // it depends on, until it is sent again.
    bool IsValueValid() const { return valueValid_; }
    void SetValueValid(bool valid) { valueValid_ = valid; }

    // Gives the unit where this parameter has none of its own.
    void SetAssociatedParameter(CPrimitiveParameter* parameter) { associated_ = parameter; }
    bool HasAssociatedParameter() const { return associated_ != nullptr; }
    CPrimitiveParameter* GetAssociatedParameter() const { return associated_; }
    // Those whose values this one's changes make invalid; some may be null.
    bool HasDependentParameters() const { return !dependents_.empty(); }
    std::vector<CPrimitiveParameter*>& GetDependentParameters() { return dependents_; }
    bool HasUpdaters() const { return !updaters_.empty(); }
    bool HasValueChecker() const { return checker_ != nullptr; }
    void EnableUpdaters(bool enabled) { updatersEnabled_ = enabled; }
    void EnableChecking(bool enabled) { checkingEnabled_ = enabled; }
    void AllowCorrection(bool allowed) { correctionAllowed_ = allowed; }

    // Whoever observes removes itself before it goes.
    void AddObserver(IParameterObserver* observer);
    void RemoveObserver(IParameterObserver* observer);

    // False while updaters are disabled.
    bool RunUpdaters();
    bool RunUpdatersWithContext(IMenuBuilder* context);
    bool RunRefreshUpdaters();

    bool ExecutePreEditAction();
    bool ExecutePostEditAction();

    void SetPreEditAction(LONG method, IOperations* executor) override;
    LONG GetPreEditAction() override { return preEdit_; }
    void SetPostEditAction(LONG method, IOperations* executor) override;
    LONG GetPostEditAction() override { return postEdit_; }
    void SetPreReadAction(LONG method) override { preRead_ = method; }
    LONG GetPreReadAction() override { return preRead_; }
    void SetPreWriteAction(LONG method) override { preWrite_ = method; }
    LONG GetPreWriteAction() override { return preWrite_; }
    void SetPostReadAction(LONG method) override { postRead_ = method; }
    LONG GetPostReadAction() override { return postRead_; }
    void SetPostWriteAction(LONG method) override { postWrite_ = method; }
    LONG GetPostWriteAction() override { return postWrite_; }

protected:
    // A value that is sent to the device with its bytes reversed.
    void ReverseOnTheWire() { keepsByteOrder_ = false; }
    void SetValueStatus(LONG status) { valueStatus_ = status; }

    // Steps in the handling of a changed value: after the dependent parameters, and when the value checker
    // has refused it.
    virtual void OnDependentsInvalidated() {}
    virtual void OnValueRefused(const std::wstring&) {}

private:
    bool RunUpdaterList(void (CUpdaterBase::*update)());
    bool ExecuteEditAction(LONG method, const std::source_location& place = std::source_location::current());

    LONG valueType_;
    std::unique_ptr<CValueWrapper> wrapper_;
    bool keepsByteOrder_ = true;
    std::atomic<LONG> valueStatus_ = Untouched;

    std::vector<std::unique_ptr<CUpdaterBase>> updaters_;
    std::unique_ptr<IValueChecker> checker_;
    bool updatersEnabled_ = true;
    bool checkingEnabled_ = true;
    bool correctionAllowed_ = false;
    LONG preEdit_ = 0;
    LONG postEdit_ = 0;
    LONG preRead_ = 0;
    LONG preWrite_ = 0;
    LONG postRead_ = 0;
    LONG postWrite_ = 0;
    bool refreshing_ = false;
    std::vector<CPrimitiveParameter*> dependents_;
    // Updaters change these on the thread that talks to the device while user interfaces read them.
    std::atomic<LONG> handling_ = ReadWrite;
    std::atomic<bool> visible_ = true;
    std::atomic<bool> readOnly_ = false;

    CSharedText unit_;
    CPrimitiveParameter* associated_ = nullptr;
    LONG processDataDirection_ = 0;
    IOperations* executor_ = nullptr;
    std::atomic<bool> valueValid_ = true;
    std::vector<IParameterObserver*> observers_;
};
