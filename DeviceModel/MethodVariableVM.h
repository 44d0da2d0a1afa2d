#pragma once

#include "DeviceModel/VirtualMemory.h"

// A method's local variables by name. An unknown name is logged and gives null.
class ILocalVariableAccess {
public:
    virtual ~ILocalVariableAccess() = default;
    virtual CParameterBase* GetVariable(const std::wstring& name) = 0;
    virtual CPrimitiveParameter* GetPrimitiveVariable(const std::wstring& name) = 0;
    virtual CPrimitiveParameter* GetNumericVariable(const std::wstring& name) = 0;
};

// The memory of one run of a method.
class CMethodVariableVM : public CVirtualMemory, public ILocalVariableAccess {
public:
    using CVirtualMemory::CVirtualMemory;

    // A second variable of the same name is only kept for whoever holds it.
    void AddParameter(std::unique_ptr<CParameterBase> parameter, LONG id) override;

    CParameterBase* GetVariable(const std::wstring& name) override;
    CPrimitiveParameter* GetPrimitiveVariable(const std::wstring& name) override;
    CPrimitiveParameter* GetNumericVariable(const std::wstring& name) override;

private:
    const LONG* FindId(const std::wstring& name);

    std::map<std::wstring, LONG> idsByName_;
    std::vector<std::unique_ptr<CParameterBase>> refused_;
};
