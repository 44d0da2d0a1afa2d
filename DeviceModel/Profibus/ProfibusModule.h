#pragma once

#include <atomic>
#include <map>
#include <string>
#include <vector>

#include "platform/system/Types.h"

// The DP-V0 configuration of a modular slave, as its GSD file describes it.

inline constexpr LONG NO_MODULE = -1;  // a slot in which no module is selected

// A module. Everything but its parameters comes from the GSD file.
class CProfibusModule {
public:
    // Key and value of each Ext_User_Prm_Data_Const line. The key ends in the offset, in parentheses.
    using ConstantData = std::map<std::wstring, std::wstring>;

    CProfibusModule(const std::wstring& name, LONG number, const std::wstring& configuration);

    const std::wstring& GetName() const { return name_; }
    LONG GetNumber() const { return number_; }
    const std::wstring& GetConfiguration() const { return configuration_; }  // as the file writes it
    const std::wstring& GetNormalizedConfiguration() const { return normalizedConfiguration_; }

    // The parameters of the device model that the module's cyclic data hold, in the order of the data.
    void AddParameter(LONG id) { parameters_.push_back(id); }
    const std::vector<LONG>& GetParameters() const { return parameters_; }

    void SetConstantData(const ConstantData& data) { constantData_ = data; }
    const ConstantData& GetConstantData() const { return constantData_; }
    void SetParameterDataLength(LONG length) { parameterDataLength_ = length; }  // Ext_Module_Prm_Data_Len
    LONG GetParameterDataLength() const { return parameterDataLength_; }

private:
    std::wstring name_;
    LONG number_;
    std::wstring configuration_;
    std::wstring normalizedConfiguration_;
    std::vector<LONG> parameters_;
    ConstantData constantData_;
    LONG parameterDataLength_ = 0;
};

// A slot and the module selected for it, which one thread may change while another one reads it.
class CProfibusModuleSlot {
public:
    CProfibusModuleSlot(LONG number, const std::wstring& name, const std::vector<LONG>& possibleModules,
                        LONG selectedModule)
        : selectedModule_(selectedModule), number_(number), name_(name), possibleModules_(possibleModules) {}

    LONG GetNumber() const { return number_; }
    const std::wstring& GetName() const { return name_; }
    const std::vector<LONG>& GetPossibleModules() const { return possibleModules_; }

    bool HasSelectedModule() const { return selectedModule_ != NO_MODULE; }
    LONG GetSelectedModule() const { return selectedModule_; }
    void SetSelectedModule(LONG module) { selectedModule_ = module; }  // whether possible or not

private:
    std::atomic<LONG> selectedModule_;
    LONG number_;
    std::wstring name_;
    std::vector<LONG> possibleModules_;
};

// By their numbers.
using CProfibusModules = std::map<LONG, CProfibusModule>;
using CProfibusModuleSlots = std::map<LONG, CProfibusModuleSlot>;
