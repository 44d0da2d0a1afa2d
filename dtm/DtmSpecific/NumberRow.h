#pragma once

#include "dtm/DtmSpecific/ParameterTable.h"

class CNumericParameter;
class CParameterFactory;

// A number of the cyclic data or of the user parameters. Value and range are raw values; without a range
// every value of the type is allowed.
struct NumberRow {
    LONG id;
    const wchar_t* name;
    LONG type;  // a ValueType
    ValueRange range;
    double scale;
    LONG value;  // that it begins with
    LONG handling;
    const wchar_t* label = L"";  // text keys
    const wchar_t* help = L"";
    const wchar_t* unit = L"";
    const wchar_t* format = nullptr;
    const wchar_t* editFormat = nullptr;
};

CNumericParameter& AddNumber(CParameterFactory& factory, const NumberRow& row);
