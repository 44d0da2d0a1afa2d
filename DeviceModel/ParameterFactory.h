#pragma once

#include <string>

#include "platform/system/Types.h"

class CNumericParameter;
class CEnumParameter;
class CBitEnumParameter;
class CStringParameter;
class ICommonServices;
class IVirtualMemory;

// Makes parameters by their ValueType and registers them in a memory, which owns them. With common services
// the name lookup gets their names, but neither those of octet strings nor empty ones of numbers. A type of
// another kind gives null, and nothing is made.
class CParameterFactory {
public:
    CParameterFactory(IVirtualMemory* memory, ICommonServices* commonServices)
        : memory_(*memory), commonServices_(commonServices) {}

    CNumericParameter* CreateNumericParameter(LONG id, const std::wstring& name, LONG valueType);
    CNumericParameter* CreateNumericParameterWithRange(LONG id, const std::wstring& name, LONG valueType,
                                                       double minimum, double maximum);
    CNumericParameter* CreateScaledNumericParameter(LONG id, const std::wstring& name, LONG valueType,
                                                    double minimum, double maximum, double factor);
    CEnumParameter* CreateEnumParameter(LONG id, const std::wstring& name, LONG valueType);
    CBitEnumParameter* CreateBitEnumParameter(LONG id, const std::wstring& name, LONG valueType);
    // The length counts what GetStringLength counts.
    CStringParameter* CreateStringParameter(LONG id, const std::wstring& name, LONG valueType, ULONG length);

private:
    template <class Parameter, class... Arguments>
    Parameter* Register(LONG id, const std::wstring& name, Arguments... arguments);
    void AddName(LONG id, const std::wstring& name);

    IVirtualMemory& memory_;
    ICommonServices* commonServices_;
};
