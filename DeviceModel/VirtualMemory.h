#pragma once

#include <atomic>
#include <map>
#include <memory>

#include "DeviceModel/BinaryBuffer.h"
#include "DeviceModel/IVirtualMemory.h"

class ICommonServices;

// One data set: the parameters, owned, and one block of bytes with all their values, one behind the other in
// the order in which the parameters were made.
//
// The list of parameters is filled by one thread before others use the memory.
class CVirtualMemory : public IVirtualMemory, public IParameterBufferAdministration {
public:
    // Without a buffer the memory has one of its own; a given one stays the caller's.
    CVirtualMemory(CBinaryBuffer* buffer, ICommonServices* commonServices, const std::wstring& name,
                   bool online);
    ~CVirtualMemory() override;

    // A second parameter with the same id takes the place of the first one, which its users may still hold.
    void AddParameter(std::unique_ptr<CParameterBase> parameter, LONG id) override;
    bool HasParameter(LONG id) override { return parameters_.contains(id); }
    CParameterBase* GetParameter(LONG id) override;
    CParameterBase* FindParameter(LONG id) override;
    LONG GetParameterCount() override { return static_cast<LONG>(ids_.size()); }
    CPrimitiveParameter* GetPrimitiveParameter(LONG id) override;
    CPrimitiveParameter* RequirePrimitiveParameter(LONG id) override { return GetPrimitiveParameter(id); }
    CPrimitiveParameter* GetNumericParameter(LONG id) override;
    CPrimitiveParameter* RequireNumericParameter(LONG id) override { return GetNumericParameter(id); }

    void SetBuffer(CBinaryBuffer* buffer) override;
    CBinaryBuffer* GetBuffer(bool workingCopy) override;

    void OnParameterValueChanged(LONG id) override;
    void SetParameterRawData(LONG id, const BYTE* bytes) override;

    void SetUIManager(CUIManager* manager) override { uiManager_ = manager; }
    CUIManager* GetUIManager() override { return uiManager_; }
    std::wstring GetName() override { return name_; }
    IParameterBufferAdministration* GetBufferAdministration() override { return this; }
    CRITICAL_SECTION* GetCriticalSection() override;
    void SetParameters(IParameters* parameters) override { memories_ = parameters; }
    bool IsOnline() override { return online_; }

    std::vector<LONG> GetDifferingParameters(IVirtualMemory& other) override;
    std::vector<LONG> GetEditedParameters() override;
    std::vector<LONG> GetParameterIds() override { return ids_; }
    void RunUpdaters(IMenuBuilder* context) override;
    void RunAllUpdaters() override;
    std::vector<LONG> GetParametersWithUpdaters() override;
    std::vector<LONG> GetReadableParameters() override;

    void Notify(LONG code, LONG id) override;
    void NotifyText(LONG code, const std::wstring& text) override;
    void SetDataSetNumber(LONG number) override { dataSetNumber_ = number; }
    LONG GetDataSetNumber() override { return dataSetNumber_; }
    void AddNotificationTarget(const std::wstring& userInterface) override {
        targets_.push_back(userInterface);
    }
    const std::vector<std::wstring>& GetNotificationTargets() override { return targets_; }
    void SetNotificationOptimizer(IUINotificationOptimizer* optimizer) override { optimizer_ = optimizer; }

    // IParameterBufferAdministration
    void CreateWorkingCopy() override;
    bool ResetWorkingCopy() override;
    bool CommitWorkingCopy() override;
    bool IsWorkingCopyChanged() override;
    void GetCurrentData(CBinaryBuffer& buffer) override;
    void SetCurrentData(const CBinaryBuffer& buffer) override;
    bool IsModified() override { return modified_; }
    void ClearModified() override { modified_ = false; }

protected:
    ICommonServices* const commonServices_;

private:
    void LogAccess(ULONG level, const std::wstring& message, const wchar_t* key, LONG id);
    template <class Work>
    void ForEachPrimitive(Work work);
    template <class Test>
    std::vector<LONG> FindPrimitives(Test test);

    const std::wstring name_;
    const bool online_;

    CBinaryBuffer ownBuffer_;
    CBinaryBuffer* buffer_;
    std::unique_ptr<CBinaryBuffer> workingCopy_;
    std::atomic<bool> modified_ = false;

    std::map<LONG, std::unique_ptr<CParameterBase>> parameters_;
    std::vector<std::unique_ptr<CParameterBase>> replaced_;
    std::vector<LONG> ids_;

    IParameters* memories_ = nullptr;  // of the device model that this one belongs to
    LONG dataSetNumber_ = 0;
    CUIManager* uiManager_ = nullptr;
    std::vector<std::wstring> targets_;
    IUINotificationOptimizer* optimizer_ = nullptr;
};
