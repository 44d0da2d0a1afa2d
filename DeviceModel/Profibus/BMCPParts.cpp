#include "DeviceModel/Profibus/BMCPParts.h"

#include <algorithm>
#include <map>
#include <vector>

#include "DeviceModel/BinaryBuffer.h"
#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "DeviceModel/Profibus/GsdExtractor.h"
#include "DeviceModel/Profibus/GsdNumber.h"
#include "DeviceModel/Profibus/IProfibusModuleManager.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/Logger.h"
#include "interfaces/ActuatorParameters.h"

namespace {

using namespace ActuatorParameter;

// The user parameters of the device variants, by the number of their bytes: from the first to the last id in
// the list of the user parameters.
struct UserParameterLayout {
    std::size_t size;
    BYTE lumcor;
    BYTE prmcmd;
    LONG first;
    LONG last;
};
constexpr UserParameterLayout layouts[] = {
    {20, 0, 0, 1001, 1019},
    {24, 1, 0, 1120, 1019},
    {28, 0, 1, 1001, 1039},
    {32, 1, 1, 1120, 1039},
};

const UserParameterLayout* FindLayout(std::size_t size) {
    const auto found = std::ranges::find(layouts, size, &UserParameterLayout::size);
    return found == std::end(layouts) ? nullptr : found;
}

std::wstring FormatLength(std::size_t length) {
    return FormatNumber(static_cast<LONG>(length), 4, 16, false);
}

std::wstring ToHexString(const std::vector<BYTE>& bytes) {
    return CConversions::to_hex_string(bytes.data(), static_cast<ULONG>(bytes.size()));
}

// The lowest bit of a keyword's value, moved to its place.
class GsdBits {
public:
    explicit GsdBits(const CGsdExtractor& gsd) : gsd_(gsd) {}

    BYTE operator()(const wchar_t* keyword, int place) const {
        return static_cast<BYTE>((gsd_.GetIntValue(keyword) & 1) << place);
    }

private:
    const CGsdExtractor& gsd_;
};

// "Ext_User_Prm_Data_Const(10)" stands at byte 10.
LONG ReadOffset(const std::wstring& key) {
    const std::size_t begin = key.find(L'(') + 1;
    return ParseWholeNumber(std::wstring_view(key).substr(begin, key.find(L')', begin) - begin), 10);
}

bool IsSent(CPrimitiveParameter& parameter) {
    const LONG type = parameter.GetValueType();
    const bool isWholeNumber = (type >= ValueType::UInt8 && type <= ValueType::Int32) ||
                               (type >= ValueType::Enum8 && type <= ValueType::BitEnum32);
    return isWholeNumber && parameter.IsTransmittable() && parameter.IsVisible() && !parameter.IsReadOnly();
}

template <class Work>
void ForEachSelectedModule(IProfibusModuleManager& modules, Work work) {
    for (const auto& [number, slot] : modules.GetSlots()) {
        const CProfibusModule* const module = modules.GetModule(slot.GetSelectedModule());
        if (slot.HasSelectedModule() && module) work(*module);
    }
}

}  // namespace

std::size_t ReadBMCPLength(const std::wstring& text, std::size_t byte) {
    if (byte > text.size() / 2 || text.size() - byte * 2 < 4) return 0;
    const std::wstring digits = text.substr(byte * 2, 4);
    const bool isNumber = digits.find_first_not_of(L"0123456789ABCDEFabcdef") == std::wstring::npos;
    return isNumber ? ParseWholeNumber(digits, 16) : 0;
}

// --- 1: the slave's abilities ---

CBMCPPart1::CBMCPPart1(const CGsdExtractor& gsd) {
    const GsdBits bit(gsd);
    const BYTE diagnosticLength = static_cast<BYTE>(gsd.GetIntValue(L"Max_Diag_Data_Len"));
    const ULONG timeout = gsd.GetIntValue(L"C1_Response_Timeout");
    text_ = ToHexString({
        0,
        0,  // the length of all
        static_cast<BYTE>(0x80 | bit(L"Fail_Safe", 5) | bit(L"Publisher_supp", 4) | bit(L"DPV1_Slave", 3) |
                          bit(L"DPV1_Data_Types", 2) | bit(L"Extra_Alarm_SAP_supp", 1)),
        0,  // slave type
        diagnosticLength,
        static_cast<BYTE>(std::clamp(diagnosticLength - 6, 4, 64)),  // longest alarm
        244,                                                         // longest record of a channel
        static_cast<BYTE>(gsd.GetIntValue(L"Diag_Update_Delay")),
        static_cast<BYTE>(gsd.GetIntValue(L"Alarm_Sequence_Mode_Count")),
        0,  // more flags
        static_cast<BYTE>(timeout),
        static_cast<BYTE>(timeout >> 8),  // unlike the lengths, low byte first
        0,
        0,
        0,
        0,
    });
}

// --- 2: the parameter telegram ---

CBMCPPart2::CBMCPPart2(const CGsdExtractor& gsd, IVirtualMemory& userParameters,
                       IProfibusModuleManager& modules)
    : userParameters_(userParameters), modules_(modules) {
    const GsdBits bit(gsd);
    const auto number = [&](const wchar_t* keyword) { return static_cast<ULONG>(gsd.GetIntValue(keyword)); };
    const ULONG ident = number(L"Ident_Number");
    // Whoever reads or writes records, or has alarms, is a DP-V1 slave.
    const BYTE isDPV1 = bit(L"C1_Read_Write_supp", 7) | bit(L"Diagnostic_Alarm_supp", 7) |
                        bit(L"Process_Alarm_supp", 7) | bit(L"Pull_Plug_Alarm_supp", 7) |
                        bit(L"Status_Alarm_supp", 7) | bit(L"Update_Alarm_supp", 7) |
                        bit(L"Manufacturer_Specific_Alarm_supp", 7);
    header_ = ToHexString({
        0,
        headerSize,
        static_cast<BYTE>((number(L"Sync_Mode_supp") * 2 + number(L"Freeze_Mode_supp")) << 4),
        1,
        1,   // watchdog factors
        11,  // shortest delay of the station
        static_cast<BYTE>(ident >> 8),
        static_cast<BYTE>(ident),
        0,  // group
        static_cast<BYTE>(isDPV1 | bit(L"Fail_Safe", 6) | bit(L"WD_Base_1ms_supp", 2)),
        static_cast<BYTE>(bit(L"Pull_Plug_Alarm_supp", 7) | bit(L"Process_Alarm_supp", 6) |
                          bit(L"Diagnostic_Alarm_supp", 5) | bit(L"Manufacturer_Specific_Alarm_supp", 4) |
                          bit(L"Status_Alarm_supp", 3) | bit(L"Update_Alarm_supp", 2) |
                          bit(L"Check_Cfg_Mode", 0)),
        static_cast<BYTE>(bit(L"PrmCmd_supp", 7) | bit(L"Isochron_Mode_supp", 4) |
                          bit(L"Prm_Block_Structure_supp", 3) | number(L"Alarm_Sequence_Mode_Count") % 8),
    });
}

bool CBMCPPart2::IsValidBMCP(const std::wstring& text) {
    return text.size() / 2 >= headerSize && FindLayout(text.size() / 2 - headerSize);
}

void CBMCPPart2::ReadBMCPPart(const std::wstring& text) {
    ConvertFailures([&] {
        SetUserParametersValue(text.substr(headerSize * 2));
        header_ = text.substr(0, headerSize * 2);
    });
}

void CBMCPPart2::SetUserParametersValue(const std::wstring& text) {
    std::vector<BYTE> bytes = CConversions::to_byte_array(text);
    const UserParameterLayout& layout = *FindLayout(bytes.size());

    // All parameters are found before the first one changes.
    CPrimitiveParameter& lumcor = *userParameters_.GetPrimitiveParameter(lumcorFlag);
    CPrimitiveParameter& prmcmd = *userParameters_.GetPrimitiveParameter(prmcmdFlag);
    const std::vector<LONG>& ids = modules_.GetUserParameters();
    std::vector<CPrimitiveParameter*> parameters;
    std::size_t size = 0;
    for (auto id = std::ranges::find(ids, layout.first); id != ids.end(); ++id) {
        if (*id == prmcmdFlag) continue;
        parameters.push_back(userParameters_.GetPrimitiveParameter(*id));
        size += parameters.back()->GetSize();
        if (*id == layout.last) break;
    }
    if (size != bytes.size()) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::InternalError,
                             L"The user parameters have " + std::to_wstring(size) + L" bytes in place of " +
                                 std::to_wstring(bytes.size()));
    }

    lumcor.GetValueWrapper()->SetUInt8(layout.lumcor);
    prmcmd.GetValueWrapper()->SetUInt8(layout.prmcmd);
    userParameters_.GetBufferAdministration()->CommitWorkingCopy();
    BYTE* next = bytes.data();
    for (CPrimitiveParameter* parameter : parameters) {
        ReverseBytes(next, parameter->GetSize());  // high byte first in the telegram
        userParameters_.SetParameterRawData(parameter->GetID(), next);
        next += parameter->GetSize();
    }
}

std::wstring CBMCPPart2::BuildUserParameterBytes() {
    std::vector<BYTE> bytes;
    {
        // Of the data set, since edits that nobody has applied yet are no matter of the master.
        const CParametersLock lock(userParameters_);
        for (const LONG id : modules_.GetUserParameters()) {
            CPrimitiveParameter& parameter = *userParameters_.GetPrimitiveParameter(id);
            if (!IsSent(parameter)) continue;
            const BYTE* const value = parameter.GetRawData();
            bytes.insert(bytes.end(), std::reverse_iterator(value + parameter.GetSize()),
                         std::reverse_iterator(value));
        }
    }
    std::wstring text = ToHexString(bytes);
    ForEachSelectedModule(modules_, [&](const CProfibusModule& module) {
        if (module.GetParameterDataLength() <= 0) return;
        std::multimap<LONG, std::wstring> constants;
        for (const auto& [key, value] : module.GetConstantData()) constants.emplace(ReadOffset(key), value);
        for (const auto& [offset, value] : constants) text += NormalizeConfiguration(value);
    });
    return text;
}

std::wstring CBMCPPart2::WriteBMCPPart() {
    return ConvertFailures([&] {
        const std::wstring userParameters = BuildUserParameterBytes();
        return FormatLength(userParameters.size() / 2 + headerSize) + header_.substr(4) + userParameters;
    });
}

// --- 3: the modules ---

std::wstring CBMCPPart3::WriteBMCPPart() {
    std::wstring configuration;
    ForEachSelectedModule(modules_, [&](const CProfibusModule& module) {
        configuration += module.GetNormalizedConfiguration();
    });
    return FormatLength(configuration.size() / 2 + 2) + configuration;
}

// --- 4: the frame's blocks ---

bool CBMCPPart4::IsValidBMCP(const std::wstring& text) {
    std::size_t end = 0;
    for (int block = 0; block < 3; ++block) end += ReadBMCPLength(text, end);
    if (!text.empty() && end == text.size() / 2) return true;
    GetLogger().Log(LogLevel::LibraryTrace, {}, FormatSourceLocation(), L"Update of BMCP",
                    L"Part 4 not valid!");
    return false;
}
