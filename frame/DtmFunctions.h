#pragma once

#include <string>
#include <vector>

#include "platform/system/Types.h"

// A function that a DTM offers, as its function list tells it.
struct DtmFunction {
    LONG id = 0;
    std::wstring label;
    bool isEnabled = false;  // at the moment
};

// Hidden functions are left out; one without a label of its own has the name of its purpose. Empty when the
// text is no function list.
std::vector<DtmFunction> ReadDtmFunctions(const std::wstring& functionList);

// Of a function call document; 0 when it names none.
LONG ReadFunctionId(const std::wstring& functionCall);
