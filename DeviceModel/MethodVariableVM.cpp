/*
 * Puts a name index before the memory of a method run: a name leads to an id, and the base class
 * finds the parameter by that id. The three getters differ in the base-class lookup that they end
 * in.
 */
#include "DeviceModel/MethodVariableVM.h"

#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "platform/system/FormatText.h"

void CMethodVariableVM::AddParameter(std::unique_ptr<CParameterBase> parameter, LONG id) {
    if (!parameter) return;
    // emplace() leaves an existing entry alone, so the first variable keeps the name and the
    // second stays out of the base class's memory.
    if (!idsByName_.emplace(parameter->GetName(), id).second) {
        // Destroying it here would leave a dangling pointer with code that still uses it.
        refused_.push_back(std::move(parameter));
        return;
    }
    CVirtualMemory::AddParameter(std::move(parameter), id);
}

const LONG* CMethodVariableVM::FindId(const std::wstring& name) {
    const auto found = idsByName_.find(name);
    if (found != idsByName_.end()) return &found->second;
    commonServices_->GetLogger()->Log(0, L"Access violation!",
                                      FormatText(L"Local variable %s does not exist", name));
    return nullptr;
}

CParameterBase* CMethodVariableVM::GetVariable(const std::wstring& name) {
    const LONG* id = FindId(name);
    return id ? GetParameter(*id) : nullptr;
}

CPrimitiveParameter* CMethodVariableVM::GetPrimitiveVariable(const std::wstring& name) {
    const LONG* id = FindId(name);
    return id ? GetPrimitiveParameter(*id) : nullptr;
}

CPrimitiveParameter* CMethodVariableVM::GetNumericVariable(const std::wstring& name) {
    const LONG* id = FindId(name);
    return id ? GetNumericParameter(*id) : nullptr;
}
