#pragma once

#include <map>

#include "DeviceModel/IParameters.h"

// The memories of one device model. It is also a memory itself: the one that is selected at the moment of
// each call. Whoever does several things with it fetches the selected memory once.
class CParameters : public IParameters, public IVirtualMemory {
public:
    // IParameters
    bool AddVirtualMemory(IVirtualMemory* memory, LONG dataSet) override;
    void SelectVirtualMemory(LONG dataSet) override;
    void SelectMatchingVirtualMemory(IVirtualMemory* memory) override;
    IVirtualMemory* GetVirtualMemory(LONG dataSet) override;
    IVirtualMemory* GetSelectedVirtualMemory() override;
    LONG GetSelectedDataSetNumber() override;
    CRITICAL_SECTION* GetCriticalSection() override { return &lock_; }
    bool IsDataSetModified(LONG dataSet) override;

    // IVirtualMemory
    void AddParameter(std::unique_ptr<CParameterBase> parameter, LONG id) override;
    bool HasParameter(LONG id) override { return Selected().HasParameter(id); }
    CParameterBase* GetParameter(LONG id) override { return Selected().GetParameter(id); }
    CParameterBase* FindParameter(LONG id) override { return Selected().FindParameter(id); }
    LONG GetParameterCount() override { return Selected().GetParameterCount(); }
    CPrimitiveParameter* GetPrimitiveParameter(LONG id) override {
        return Selected().GetPrimitiveParameter(id);
    }
    CPrimitiveParameter* RequirePrimitiveParameter(LONG id) override {
        return Selected().RequirePrimitiveParameter(id);
    }
    CPrimitiveParameter* GetNumericParameter(LONG id) override { return Selected().GetNumericParameter(id); }
    CPrimitiveParameter* RequireNumericParameter(LONG id) override {
        return Selected().RequireNumericParameter(id);
    }
    void SetBuffer(CBinaryBuffer* buffer) override { Selected().SetBuffer(buffer); }
    CBinaryBuffer* GetBuffer(bool workingCopy) override { return Selected().GetBuffer(workingCopy); }
    void OnParameterValueChanged(LONG id) override { Selected().OnParameterValueChanged(id); }
    void SetParameterRawData(LONG id, const BYTE* bytes) override {
        Selected().SetParameterRawData(id, bytes);
    }
    void SetUIManager(CUIManager* manager) override { Selected().SetUIManager(manager); }
    CUIManager* GetUIManager() override { return Selected().GetUIManager(); }
    std::wstring GetName() override { return Selected().GetName(); }
    IParameterBufferAdministration* GetBufferAdministration() override {
        return Selected().GetBufferAdministration();
    }
    void SetParameters(IParameters*) override {}
    bool IsOnline() override { return Selected().IsOnline(); }
    std::vector<LONG> GetDifferingParameters(IVirtualMemory& other) override {
        return Selected().GetDifferingParameters(other);
    }
    std::vector<LONG> GetEditedParameters() override { return Selected().GetEditedParameters(); }
    std::vector<LONG> GetParameterIds() override { return Selected().GetParameterIds(); }
    void RunUpdaters(IMenuBuilder* context) override { Selected().RunUpdaters(context); }
    void RunAllUpdaters() override { Selected().RunAllUpdaters(); }
    std::vector<LONG> GetParametersWithUpdaters() override { return Selected().GetParametersWithUpdaters(); }
    std::vector<LONG> GetReadableParameters() override { return Selected().GetReadableParameters(); }
    void Notify(LONG code, LONG id) override { Selected().Notify(code, id); }
    void NotifyText(LONG code, const std::wstring& text) override { Selected().NotifyText(code, text); }
    void SetDataSetNumber(LONG number) override { Selected().SetDataSetNumber(number); }
    LONG GetDataSetNumber() override { return Selected().GetDataSetNumber(); }
    void AddNotificationTarget(const std::wstring& userInterface) override {
        Selected().AddNotificationTarget(userInterface);
    }
    const std::vector<std::wstring>& GetNotificationTargets() override {
        return Selected().GetNotificationTargets();
    }
    void SetNotificationOptimizer(IUINotificationOptimizer* optimizer) override {
        Selected().SetNotificationOptimizer(optimizer);
    }

private:
    using Memories = std::map<LONG, IVirtualMemory*>;

    IVirtualMemory& Selected();  // throws while nothing is selected
    Memories::iterator FindByName(const std::wstring& name);

    // Guards the two below, the bytes of the memories and the entries of their enumerations. No other lock is
    // taken inside it but those of the log and the language, nobody outside the device model is called.
    CRITICAL_SECTION lock_;
    Memories memories_;
    IVirtualMemory* selected_ = nullptr;
};
