#include "ui/datalogger/TorqueRecord.h"

#include "platform/system/File.h"
#include "platform/system/Text.h"

namespace {

// The fields are written as they are: no text of the DTM has a ";" in it.
std::wstring Line(std::wstring text, const std::array<std::wstring, 11>& fields) {
    for (const std::wstring& field : fields) text += L";" + field;
    return text + L"\r\n";
}

std::wstring Line(const std::wstring& text, const std::wstring& field) {
    return text + L";" + field + L"\r\n";
}

}  // namespace

bool CTorqueRecord::WriteCsv(const std::wstring& path, const SYSTEMTIME& time) const {
    constexpr wchar_t emptyLine[] = L"\r\n";
    std::array<std::wstring, 11> positions;
    for (std::size_t i = 0; i < positions.size(); ++i) positions[i] = std::to_wstring(10 * i) + L"%";

    const std::wstring text = FormatDate(L"Talvex Actuator Torque Record %Y %b %d %I:%M:%S %p\r\n", time) +
                              emptyLine +                                                 //
                              Line(L"Close Torque Setting", closing.setting) +            //
                              Line(L"Open Torque Setting", opening.setting) +             //
                              emptyLine +                                                 //
                              Line(L"Close Contactor Counts", closing.contactorCounts) +  //
                              Line(L"Open Contactor Counts", opening.contactorCounts) +   //
                              emptyLine +                                                 //
                              Line(L"Actuator Position", positions) +                     //
                              Line(L"Measured Closing Torque", closing.measured) +        //
                              Line(L"Measured Opening Torque", opening.measured) + emptyLine;
    return WriteWholeFile(path, ToWindows1252(text)) == ERROR_SUCCESS;
}
