#include "DeviceModel/Profibus/GsdExtractor.h"

#include <algorithm>
#include <sstream>
#include <utility>

#include "DeviceModel/Profibus/GsdNumber.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/StringUtilities.h"
#include "platform/system/File.h"
#include "platform/system/Number.h"
#include "platform/system/Text.h"

namespace {

constexpr LONG maximumModulesOfRange = 65536;
constexpr LONG maximumImplicitSlots = 255;

// What a slave does not say about itself is 0, with two exceptions.
constexpr const wchar_t* keywordsWithDefault0[] = {
    L"fms_supp",
    L"redundancy",
    L"repeater_ctrl_sig",
    L"24v_pins",
    L"master_freeze_mode_supp",
    L"master_sync_mode_supp",
    L"master_fail_safe_supp",
    L"download_supp",
    L"upload_supp",
    L"act_para_brct_supp",
    L"act_param_supp",
    L"dpv1_master",
    L"c1_master_read_write_supp",
    L"master_dpv1_alarm_supp",
    L"master_extra_alarm_sap_supp",
    L"isochron_mode_synchronised",
    L"dxb_master_supp",
    L"x_master_prm_sap_supp",
    L"freeze_mode_supp",
    L"sync_mode_supp",
    L"auto_baud_supp",
    L"set_slave_add_supp",
    L"user_prm_data_len",
    L"modular_station",
    L"fail_safe",
    L"modul_offset",
    L"diag_update_delay",
    L"fail_safe_required",
    L"jokerblock_location",
    L"dpv1_slave",
    L"c1_read_write_supp",
    L"c2_read_write_supp",
    L"c1_read_write_required",
    L"c2_read_write_required",
    L"diagnostic_alarm_supp",
    L"process_alarm_supp",
    L"pull_plug_alarm_supp",
    L"status_alarm_supp",
    L"update_alarm_supp",
    L"manufacturer_specific_alarm_supp",
    L"extra_alarm_sap_supp",
    L"alarm_sequence_mode_count",
    L"diagnostic_alarm_required",
    L"process_alarm_required",
    L"pull_plug_alarm_required",
    L"status_alarm_required",
    L"update_alarm_required",
    L"manufacturer_specific_alarm_required",
    L"wd_base_1ms_supp",
    L"check_cfg_mode",
    L"publisher_supp",
    L"subscriber_supp",
    L"dxb_subscribertable_block_location",
    L"isochron_mode_supp",
    L"isochron_mode_required",
    L"x_prm_sap_supp",
};
constexpr const wchar_t* keywordsWithDefault1[] = {L"alarm_type_mode_supp", L"max_module"};

// A text cut in two at a separator, which belongs to neither part.
struct Parts {
    bool found;
    std::wstring before;  // the whole text when there is no separator
    std::wstring after;
};
Parts SplitAt(const std::wstring& text, wchar_t separator) {
    const std::size_t position = text.find(separator);
    if (position == std::wstring::npos) return {false, text, {}};
    return {true, text.substr(0, position), text.substr(position + 1)};
}

bool IsKeyword(const std::wstring& line, std::wstring_view keyword) {
    return CStringUtilities::IsEqual(std::wstring_view(line).substr(0, keyword.size()), keyword, true);
}

// The digits at the beginning, 0 without any.
LONG ReadLeadingNumber(const std::wstring& text) {
    return ParseLong(text).value;
}

LONG ReadTrimmedNumber(const std::wstring& text) {
    return ParseWholeNumber(CStringUtilities::Trim(text), 10);
}

std::wstring WithoutQuotes(std::wstring text) {
    if (text.starts_with(L'"')) text.erase(0, 1);
    if (text.ends_with(L'"')) text.pop_back();
    return text;
}

// What stands in the parentheses of "Slot(1)" or "Text(1)"; empty for a key of another name.
std::wstring ReadIndex(const std::wstring& key, std::wstring_view name) {
    if (!CStringUtilities::Contains(CStringUtilities::ToLower(key), std::wstring(name) + L"(")) return {};
    const Parts index = SplitAt(SplitAt(key, L'(').after, L')');
    return index.found ? index.before : L"";
}

// "1-9" or "1,2,5". False for a range that no slave has.
bool ReadModuleNumbers(const std::wstring& text, std::vector<LONG>& numbers) {
    const std::size_t dash = text.find(L'-', 1);
    if (dash == std::wstring::npos) {
        std::wistringstream list(text);
        for (std::wstring number; std::getline(list, number, L',');) {
            numbers.push_back(ReadTrimmedNumber(number));
        }
        return true;
    }
    const LONGLONG first = ReadTrimmedNumber(text.substr(0, dash));
    const LONGLONG last = ReadTrimmedNumber(text.substr(dash + 1));
    if (last - first >= maximumModulesOfRange) return false;
    for (LONGLONG number = first; number <= last; ++number) numbers.push_back(static_cast<LONG>(number));
    return true;
}

template <class Map>
auto FindValue(const Map& map, const std::wstring& key) {
    const auto found = map.find(key);
    return found == map.end() ? typename Map::mapped_type() : found->second;
}

}  // namespace

// Takes the lines of a file one by one, comments and continuations resolved, and remembers the blocks that it
// is in. Each function answers false for a line that is malformed.
class CGsdExtractor::CParser {
public:
    explicit CParser(Content& content) : content_(content) {}

    bool ParseBlock(const std::wstring& line) {
        if (IsKeyword(line, L"PrmText")) return BeginPrmText(line);
        if (inPrmText_) return ParsePrmText(line);
        if (IsKeyword(line, L"ExtUserPrmData")) return BeginExtUserPrmData(line);
        if (inExtUserPrmData_) return ParseExtUserPrmData(line);
        if (IsKeyword(line, L"SlotDefinition")) return !std::exchange(inSlotDefinition_, true);
        if (inSlotDefinition_) return ParseSlot(line);
        if (IsKeyword(line, L"Module")) return BeginModule(line);
        if (inModule_) return ParseModule(line);
        ParseKeyword(line);
        return true;
    }

private:
    bool BeginPrmText(const std::wstring& line) {
        const Parts parts = SplitAt(line, L'=');
        prmText_ = {ParseWholeNumber(parts.after, 10), {}};
        return !std::exchange(inPrmText_, true) && parts.found;
    }

    bool ParsePrmText(const std::wstring& line) {
        if (IsKeyword(line, L"EndPrmText")) {
            content_.prmTexts.try_emplace(prmText_.number, prmText_);
            inPrmText_ = false;
            return true;
        }
        const Parts parts = SplitAt(line, L'=');
        const std::wstring value = ReadIndex(parts.before, L"text");
        if (!parts.found || value.empty()) return false;
        prmText_.texts.try_emplace(ReadLeadingNumber(value), WithoutQuotes(parts.after));
        return true;
    }

    bool BeginExtUserPrmData(const std::wstring& line) {
        const Parts parts = SplitAt(SplitAt(line, L'=').after, L' ');
        extUserPrmData_ = {};
        extUserPrmData_.number = ParseWholeNumber(parts.before, 10);
        extUserPrmData_.name = CStringUtilities::Trim(parts.after);
        return !std::exchange(inExtUserPrmData_, true) && parts.found;
    }

    bool ParseExtUserPrmData(const std::wstring& line) {
        CExtUserPrmData& data = extUserPrmData_;
        if (IsKeyword(line, L"EndExtUserPrmData")) {
            content_.extUserPrmData.try_emplace(data.number, data);
            inExtUserPrmData_ = false;
            return true;
        }
        const Parts parts = SplitAt(line, L'=');
        if (parts.found && parts.before == L"Prm_Text_Ref") {
            data.prmText = ParseWholeNumber(parts.after, 10);
            return true;
        }
        if (parts.found && parts.before == L"Changeable") {
            data.changeable = parts.after;
            return true;
        }
        if (parts.found && parts.before == L"Visible") {
            data.visible = parts.after;
            return true;
        }
        // Unsigned8 0 0-3
        const Parts type = SplitAt(line, L' ');
        const Parts value = SplitAt(CStringUtilities::Trim(type.after), L' ');
        data.dataType = type.before;
        data.defaultValue = value.before;
        data.valueRange = value.found ? CStringUtilities::Trim(value.after) : value.before;
        return type.found;
    }

    // Slot(1) = "Name" 1 1-9
    bool ParseSlot(const std::wstring& line) {
        if (IsKeyword(line, L"EndSlotDefinition")) {
            inSlotDefinition_ = false;
            return true;
        }
        const Parts parts = SplitAt(line, L'=');
        const std::wstring number = ReadIndex(parts.before, L"slot");
        const Parts name = SplitAt(SplitAt(parts.after, L'"').after, L'"');
        const Parts modules = SplitAt(CStringUtilities::Trim(name.after), L' ');
        std::vector<LONG> possible;
        if (number.empty() || !name.found || !modules.found ||
            !ReadModuleNumbers(CStringUtilities::Trim(modules.after), possible)) {
            return false;
        }
        const LONG slot = ParseWholeNumber(number, 10);
        content_.slots.try_emplace(slot, slot, name.before, possible, ParseWholeNumber(modules.before, 10));
        return true;
    }

    // Module = "Name" 0x62,0x55
    bool BeginModule(const std::wstring& line) {
        const Parts name = SplitAt(SplitAt(line, L'"').after, L'"');
        moduleName_ = name.found ? name.before : L"";
        moduleConfiguration_ = name.found ? name.after : line;
        ++moduleNumber_;
        moduleParameterDataLength_ = 0;
        moduleConstantData_.clear();
        expectsModuleNumber_ = true;
        return !std::exchange(inModule_, true);
    }

    bool ParseModule(const std::wstring& line) {
        if (IsKeyword(line, L"EndModule")) {
            const LONG number = static_cast<LONG>(moduleNumber_);
            CProfibusModule module(moduleName_, number, moduleConfiguration_);
            module.SetParameterDataLength(moduleParameterDataLength_);
            module.SetConstantData(moduleConstantData_);
            content_.modules.try_emplace(number, module);
            inModule_ = false;
            return true;
        }
        const Parts parts = SplitAt(line, L'=');
        if (std::exchange(expectsModuleNumber_, false)) {
            if (!parts.found) moduleNumber_ = ReadLeadingNumber(line);
            return true;
        }
        if (IsKeyword(line, L"Ext_Module_Prm_Data_Len")) {
            moduleParameterDataLength_ = ParseWholeNumber(parts.after, 10);
            return parts.found;
        }
        if (IsKeyword(line, L"Ext_User_Prm_Data_Const(")) {
            moduleConstantData_[parts.before] = parts.after;
            return parts.found;
        }
        return true;
    }

    void ParseKeyword(const std::wstring& line) {
        const Parts parts = SplitAt(line, L'=');
        if (!parts.found) return;
        const std::wstring lineInLowerCase = CStringUtilities::ToLower(line);
        const auto contains = [&](const wchar_t* text) {
            return CStringUtilities::Contains(lineInLowerCase, text);
        };
        const std::wstring key = CStringUtilities::ToLower(parts.before);
        if (contains(L"=\"")) {
            content_.texts[key] = WithoutQuotes(parts.after);
        } else if (contains(L"ext_user_prm_data_const(") || contains(L"user_prm_data=") ||
                   contains(L"ext_user_prm_data_ref(")) {
            content_.userPrmData[parts.before] = parts.after;
        } else {
            const bool isHexadecimal = CStringUtilities::Contains(parts.after, L"0x");
            content_.numbers[key] = ParseLong(parts.after, isHexadecimal ? 16 : 10).value;
        }
    }

    Content& content_;

    bool inPrmText_ = false;
    CPrmText prmText_;
    bool inExtUserPrmData_ = false;
    CExtUserPrmData extUserPrmData_;
    bool inSlotDefinition_ = false;

    bool inModule_ = false;
    bool expectsModuleNumber_ = false;  // the next line is the module's number, if there is one
    ULONG moduleNumber_ = 0;            // counts on from module to module
    std::wstring moduleName_;
    std::wstring moduleConfiguration_;
    LONG moduleParameterDataLength_ = 0;
    CProfibusModule::ConstantData moduleConstantData_;
};

namespace {

// Up to the first ";" outside of quotes.
std::wstring WithoutComment(const std::wstring& line) {
    bool inQuotes = false;
    const auto end = std::ranges::find_if(line, [&](wchar_t character) {
        if (character == L'"') inQuotes = !inQuotes;
        return character == L';' && !inQuotes;
    });
    return {line.begin(), end};
}

// Without the blanks at both ends and around the first "=".
std::wstring NormalizeLine(const std::wstring& line) {
    const Parts parts = SplitAt(line, L'=');
    if (!parts.found) return line;
    return CStringUtilities::Trim(parts.before) + L"=" + CStringUtilities::Trim(parts.after);
}

}  // namespace

bool CGsdExtractor::ReadGsdFile(const std::wstring& path) {
    hasRead_ = true;
    content_ = {};
    for (const wchar_t* keyword : keywordsWithDefault0) content_.numbers[keyword] = 0;
    for (const wchar_t* keyword : keywordsWithDefault1) content_.numbers[keyword] = 1;

    std::string bytes;
    if (const DWORD error = ReadWholeFile(path, bytes)) {
        GetLogger().Log(LogLevel::Error, {}, FormatSourceLocation(), L"The GSD file cannot be read",
                        path + L", error " + std::to_wstring(error));
        return false;
    }
    CParser parser(content_);
    std::wstring logicalLine;
    std::wistringstream file(FromWindows1252(bytes));
    int number = 0;
    for (std::wstring physicalLine; std::getline(file, physicalLine);) {
        ++number;
        std::ranges::replace(physicalLine, L'\t', L' ');  // both separate
        std::wstring line = WithoutComment(physicalLine);
        line.erase(0, line.find_first_not_of(L"\f\r "));
        if (line.empty()) continue;
        const Parts continued = SplitAt(line, L'\\');
        logicalLine += continued.before;
        if (continued.found) continue;
        if (!parser.ParseBlock(NormalizeLine(logicalLine))) {
            GetLogger().Log(LogLevel::Error, {}, FormatSourceLocation(),
                            L"A line of the GSD file is malformed",
                            path + L"(" + std::to_wstring(number) + L"): " + logicalLine);
            return false;
        }
        logicalLine.clear();
    }
    AddDefaultModuleAndSlots();
    return true;
}

void CGsdExtractor::AddDefaultModuleAndSlots() {
    LONG defaultModule = NO_MODULE;
    for (const auto& [number, module] : content_.modules) {
        if (module.GetNormalizedConfiguration() == L"00") defaultModule = number;
    }
    if (defaultModule == NO_MODULE) {
        content_.modules.try_emplace(NO_MODULE, L"<Empty>", NO_MODULE, L"0x00");
    }
    if (!content_.slots.empty()) return;
    std::vector<LONG> modules;
    for (const auto& [number, module] : content_.modules) modules.push_back(number);
    const LONG count = std::min(GetIntValue(L"Max_Module"), maximumImplicitSlots);
    for (LONG slot = 1; slot <= count; ++slot) {
        content_.slots.try_emplace(slot, slot, L"Slot " + std::to_wstring(slot), modules, defaultModule);
    }
}

// --- What was read ---

std::wstring CGsdExtractor::GetValue(const std::wstring& key) const {
    return FindValue(content_.texts, CStringUtilities::ToLower(key));
}

bool CGsdExtractor::HasKey(const std::wstring& key) const {
    return content_.texts.contains(CStringUtilities::ToLower(key));
}

LONG CGsdExtractor::GetIntValue(const std::wstring& key) const {
    return FindValue(content_.numbers, CStringUtilities::ToLower(key));
}

bool CGsdExtractor::HasIntKey(const std::wstring& key) const {
    return content_.numbers.contains(CStringUtilities::ToLower(key));
}

std::wstring CGsdExtractor::GetUserPrmDataValue(const std::wstring& key) const {
    return FindValue(content_.userPrmData, key);
}

bool CGsdExtractor::HasUserPrmDataKey(const std::wstring& key) const {
    return content_.userPrmData.contains(key);
}

void CGsdExtractor::CopySlots(CProfibusModuleSlots& target) const {
    if (!hasRead_) return;
    target.clear();
    for (const auto& [number, slot] : content_.slots) {
        target.try_emplace(number, number, slot.GetName(), slot.GetPossibleModules(),
                           slot.GetSelectedModule());
    }
}

void CGsdExtractor::CopyModules(CProfibusModules& target) const {
    if (hasRead_) target = content_.modules;
}
