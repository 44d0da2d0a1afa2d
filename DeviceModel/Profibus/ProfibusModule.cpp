#include "DeviceModel/Profibus/ProfibusModule.h"

#include "DeviceModel/Profibus/GsdNumber.h"

CProfibusModule::CProfibusModule(const std::wstring& name, LONG number, const std::wstring& configuration)
    : name_(name),
      number_(number),
      configuration_(configuration),
      normalizedConfiguration_(NormalizeConfiguration(configuration)) {}
