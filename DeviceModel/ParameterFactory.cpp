#include "DeviceModel/ParameterFactory.h"

#include "DeviceModel/BitEnumParameter.h"
#include "DeviceModel/EnumParameter.h"
#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/StringParameter.h"

template <class Parameter, class... Arguments>
Parameter* CParameterFactory::Register(LONG id, const std::wstring& name, Arguments... arguments) {
    auto parameter = std::make_unique<Parameter>(name, memory_, arguments..., id);
    Parameter* registered = parameter.get();
    memory_.AddParameter(std::move(parameter), id);
    return registered;
}

void CParameterFactory::AddName(LONG id, const std::wstring& name) {
    if (commonServices_) commonServices_->GetNameLookup()->AddName(id, name);
}

CNumericParameter* CParameterFactory::CreateNumericParameter(LONG id, const std::wstring& name,
                                                             LONG valueType) {
    CNumericParameter* parameter = nullptr;
    switch (valueType) {
        case ValueType::UInt8: parameter = Register<CUInt8Parameter>(id, name); break;
        case ValueType::UInt16: parameter = Register<CUInt16Parameter>(id, name); break;
        case ValueType::UInt24: parameter = Register<CUInt24Parameter>(id, name); break;
        case ValueType::UInt32: parameter = Register<CUInt32Parameter>(id, name); break;
        case ValueType::Int8: parameter = Register<CInt8Parameter>(id, name); break;
        case ValueType::Int16: parameter = Register<CInt16Parameter>(id, name); break;
        case ValueType::Int24: parameter = Register<CInt24Parameter>(id, name); break;
        case ValueType::Int32: parameter = Register<CInt32Parameter>(id, name); break;
        case ValueType::Float: parameter = Register<CFloatParameter>(id, name); break;
        case ValueType::Double: parameter = Register<CDoubleParameter>(id, name); break;
        default: return nullptr;
    }
    if (valueType <= ValueType::UInt32) {
        parameter->SetDisplayFormat(L"%u");
    } else if (valueType <= ValueType::Int32) {
        parameter->SetDisplayFormat(L"%d");
    }
    if (!name.empty()) AddName(id, name);
    return parameter;
}

CNumericParameter* CParameterFactory::CreateNumericParameterWithRange(LONG id, const std::wstring& name,
                                                                      LONG valueType, double minimum,
                                                                      double maximum) {
    CNumericParameter* parameter = CreateNumericParameter(id, name, valueType);
    if (parameter) parameter->AddRange(minimum, maximum);
    return parameter;
}

CNumericParameter* CParameterFactory::CreateScaledNumericParameter(LONG id, const std::wstring& name,
                                                                   LONG valueType, double minimum,
                                                                   double maximum, double factor) {
    CNumericParameter* parameter = CreateNumericParameterWithRange(id, name, valueType, minimum, maximum);
    if (parameter) parameter->SetScalingFactor(factor);
    return parameter;
}

CEnumParameter* CParameterFactory::CreateEnumParameter(LONG id, const std::wstring& name, LONG valueType) {
    CEnumParameter* parameter = nullptr;
    switch (valueType) {
        case ValueType::Enum8: parameter = Register<CEnum8Parameter>(id, name); break;
        case ValueType::Enum16: parameter = Register<CEnum16Parameter>(id, name); break;
        case ValueType::Enum24: parameter = Register<CEnum24Parameter>(id, name); break;
        case ValueType::Enum32: parameter = Register<CEnum32Parameter>(id, name); break;
        default: return nullptr;
    }
    AddName(id, name);
    return parameter;
}

CBitEnumParameter* CParameterFactory::CreateBitEnumParameter(LONG id, const std::wstring& name,
                                                             LONG valueType) {
    CBitEnumParameter* parameter = nullptr;
    switch (valueType) {
        case ValueType::BitEnum8: parameter = Register<CBitEnum8Parameter>(id, name); break;
        case ValueType::BitEnum16: parameter = Register<CBitEnum16Parameter>(id, name); break;
        case ValueType::BitEnum24: parameter = Register<CBitEnum24Parameter>(id, name); break;
        case ValueType::BitEnum32: parameter = Register<CBitEnum32Parameter>(id, name); break;
        default: return nullptr;
    }
    AddName(id, name);
    return parameter;
}

CStringParameter* CParameterFactory::CreateStringParameter(LONG id, const std::wstring& name, LONG valueType,
                                                           ULONG length) {
    CStringParameter* parameter = nullptr;
    switch (valueType) {
        case ValueType::PackedAscii:
            parameter = Register<CStringPackedAsciiParameter>(id, name, length);
            break;
        case ValueType::Ascii: parameter = Register<CStringAsciiParameter>(id, name, length); break;
        case ValueType::BitString: parameter = Register<CStringBitStringParameter>(id, name, length); break;
        case ValueType::OctetString: parameter = Register<COctetStringParameter>(id, name, length); break;
        default: return nullptr;
    }
    parameter->ApplyDefaultValue();
    if (valueType != ValueType::OctetString) AddName(id, name);
    return parameter;
}
