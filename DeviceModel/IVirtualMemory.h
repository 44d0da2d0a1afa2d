#pragma once

#include <memory>
#include <string>
#include <vector>

#include "interfaces/UINotifications.h"
#include "platform/system/Thread.h"
#include "platform/system/Types.h"

class CBinaryBuffer;
class CParameterBase;
class CPrimitiveParameter;
class CUIManager;
class IMenuBuilder;
class IParameters;
class IUINotificationOptimizer;

// The working copy of a memory's bytes, which holds edited values until they are committed, and the mark of
// changed data.
class IParameterBufferAdministration {
public:
    virtual ~IParameterBufferAdministration() = default;

    virtual void CreateWorkingCopy() = 0;
    virtual bool ResetWorkingCopy() = 0;   // drops the edits; false without a working copy
    virtual bool CommitWorkingCopy() = 0;  // true when it changed the data set
    virtual bool IsWorkingCopyChanged() = 0;
    // The bytes of the working copy, or of the data set while there is none.
    virtual void GetCurrentData(CBinaryBuffer& buffer) = 0;
    virtual void SetCurrentData(const CBinaryBuffer& buffer) = 0;
    virtual bool IsModified() = 0;
    virtual void ClearModified() = 0;
};

// One data set of the device model: its parameters by id, the bytes of their values, and the reports of
// changes.
class IVirtualMemory {
public:
    virtual ~IVirtualMemory() = default;

    virtual void AddParameter(std::unique_ptr<CParameterBase> parameter, LONG id) = 0;
    virtual bool HasParameter(LONG id) = 0;
    virtual CParameterBase* GetParameter(LONG id) = 0;   // null and a log record for an unknown id
    virtual CParameterBase* FindParameter(LONG id) = 0;  // null for an unknown id
    virtual LONG GetParameterCount() = 0;
    // These never answer null: they throw for an unknown parameter and for one of another kind. Values that
    // are stored as numbers, such as enumerations, are numeric too. "Get" and "Require" do the same.
    virtual CPrimitiveParameter* GetPrimitiveParameter(LONG id) = 0;
    virtual CPrimitiveParameter* RequirePrimitiveParameter(LONG id) = 0;
    virtual CPrimitiveParameter* GetNumericParameter(LONG id) = 0;
    virtual CPrimitiveParameter* RequireNumericParameter(LONG id) = 0;

    virtual void SetBuffer(CBinaryBuffer* buffer) = 0;  // never null; stays the caller's
    // The working copy when asked for and there is one, else the data set. Whoever uses its bytes holds the
    // critical section.
    virtual CBinaryBuffer* GetBuffer(bool workingCopy) = 0;

    virtual void OnParameterValueChanged(LONG id) = 0;
    virtual void SetParameterRawData(LONG id, const BYTE* bytes) = 0;

    virtual void SetUIManager(CUIManager* manager) = 0;
    virtual CUIManager* GetUIManager() = 0;
    virtual std::wstring GetName() = 0;
    virtual IParameterBufferAdministration* GetBufferAdministration() = 0;
    // Guards the bytes of all memories of a device model, and the entries of their enumerations. Null for a
    // memory outside of a device model, which belongs to one thread.
    virtual CRITICAL_SECTION* GetCriticalSection() = 0;
    virtual void SetParameters(IParameters* parameters) = 0;
    virtual bool IsOnline() = 0;

    // Ids are listed and updaters run in ascending order of the ids, unless it says otherwise.
    virtual std::vector<LONG> GetDifferingParameters(IVirtualMemory& other) = 0;
    virtual std::vector<LONG> GetEditedParameters() = 0;
    virtual std::vector<LONG> GetParameterIds() = 0;  // in the order of adding
    virtual void RunUpdaters(IMenuBuilder* context) = 0;
    virtual void RunAllUpdaters() = 0;
    virtual std::vector<LONG> GetParametersWithUpdaters() = 0;
    virtual std::vector<LONG> GetReadableParameters() = 0;

    // Tell the notification targets, which are user interfaces by their ProgIDs. With an optimizer only those
    // hear of a parameter that show it. Without a manager nobody hears anything. A text of digits counts as a
    // parameter's id.
    virtual void Notify(LONG code, LONG id) = 0;
    virtual void NotifyText(LONG code, const std::wstring& text) = 0;
    virtual void SetDataSetNumber(LONG number) = 0;
    virtual LONG GetDataSetNumber() = 0;
    virtual void AddNotificationTarget(const std::wstring& userInterface) = 0;
    virtual const std::vector<std::wstring>& GetNotificationTargets() = 0;
    virtual void SetNotificationOptimizer(IUINotificationOptimizer* optimizer) = 0;
};

// Holds a memory's critical section, if it has one.
class CParametersLock {
public:
    explicit CParametersLock(IVirtualMemory& memory) : section_(memory.GetCriticalSection()) {
        if (section_) EnterCriticalSection(section_);
    }
    ~CParametersLock() {
        if (section_) LeaveCriticalSection(section_);
    }
    CParametersLock(const CParametersLock&) = delete;
    CParametersLock& operator=(const CParametersLock&) = delete;

private:
    CRITICAL_SECTION* section_;
};
