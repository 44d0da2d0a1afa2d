#pragma once

#include <string>

#include "platform/system/Types.h"

// The list of values that the DTM writes to the device in one job:
//
//     <ParameterIDAndValueList><Parameter id='30' engineeringValue='1'/></ParameterIDAndValueList>
//
// Values are numbers; they go in as they are.
class CParameterIDAndValueXMLBuilder {
public:
    void AddParameter(LONG id, const std::wstring& value) {
        parameters_ += L"<Parameter id='" + std::to_wstring(id) + L"' engineeringValue='" + value + L"'/>";
    }
    std::wstring GetXml() const {
        return L"<ParameterIDAndValueList>" + parameters_ + L"</ParameterIDAndValueList>";
    }

private:
    std::wstring parameters_;
};
