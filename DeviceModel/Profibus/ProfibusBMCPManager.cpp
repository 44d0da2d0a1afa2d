#include "DeviceModel/Profibus/ProfibusBMCPManager.h"

#include "DeviceModel/Profibus/GsdNumber.h"
#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/IDTMNotification.h"
#include "dtm/runtime/Logger.h"
#include "platform/system/Text.h"

namespace {

constexpr std::size_t part1Size = 16;

void LogBMCP(const std::wstring& message, const std::wstring& details,
             const std::source_location& place = std::source_location::current()) {
    GetLogger().Log(LogLevel::LibraryTrace, {}, FormatSourceLocation(place), message, details);
}

}  // namespace

CProfibusBMCPManager::CProfibusBMCPManager(const CGsdExtractor& gsd, IVirtualMemory& userParameters,
                                           IProfibusModuleManager& modules, IDTMNotification& notification)
    : notification_(notification),
      parts_{std::make_unique<CBMCPPart1>(gsd), std::make_unique<CBMCPPart2>(gsd, userParameters, modules),
             std::make_unique<CBMCPPart3>(modules), std::make_unique<CBMCPPart4>()} {}

std::wstring CProfibusBMCPManager::CreateBMCPBinHex() {
    const std::lock_guard guard(lock_);
    std::wstring text;
    for (std::size_t i = 0; i < parts_.size(); ++i) {
        const std::wstring part = parts_[i]->WriteBMCPPart();
        LogBMCP(L"Creation of BMCP Part" + std::to_wstring(i + 1), part);
        text += part;
    }
    const std::size_t length = text.size() / 2;
    if (length > 0xFFFF) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidCommunicationData,
                             L"The busmaster configuration part has " + std::to_wstring(length) + L" bytes");
    }
    text = ToUpper(FormatNumber(static_cast<LONG>(length), 4, 16, false) + text.substr(4));
    LogBMCP(L"Creation of BMCP", text);
    return text;
}

bool CProfibusBMCPManager::SplitBinHex(const std::wstring& text, Sections& sections) {
    const auto refuse = [](const wchar_t* reason) {
        LogBMCP(L"Update of BMCP", reason);
        return false;
    };
    const std::size_t length = text.size() / 2;
    if (text.empty()) return false;
    if (text.size() % 2 != 0) return refuse(L"BMCP length not an even number");
    if (ReadBMCPLength(text, 0) != length) {
        notification_.SignalError(
            L"The length of the busmaster configuration part provided is inconsistent.");
        return refuse(L"The length of the BMCP is inconsistent.");
    }
    const std::size_t part2Size = ReadBMCPLength(text, part1Size);
    const std::size_t part3 = part1Size + part2Size;
    const std::size_t part3Size = ReadBMCPLength(text, part3);
    const std::size_t part4 = part3 + part3Size;
    if (text.find_first_not_of(L"0123456789ABCDEFabcdef") != std::wstring::npos ||
        part2Size < CBMCPPart2::headerSize || part3Size == 0 || part4 >= length) {
        return refuse(L"Splitting of BMCP into parts not valid!");
    }
    sections = {text.substr(0, part1Size * 2), text.substr(part1Size * 2, part2Size * 2),
                text.substr(part3 * 2, part3Size * 2), text.substr(part4 * 2)};
    return true;
}

bool CProfibusBMCPManager::UpdateBMCP(const std::wstring& text) {
    LogBMCP(L"Update of BMCP", text);
    Sections sections;
    bool isValid = SplitBinHex(text, sections);
    if (isValid) {
        const std::lock_guard guard(lock_);
        for (std::size_t i = 0; i < parts_.size() && isValid; ++i) {
            isValid = parts_[i]->IsValidBMCP(sections[i]);
        }
        if (isValid) {
            // The second one may still fail, and the others must not have changed then.
            for (const std::size_t i : {1, 0, 2, 3}) parts_[i]->ReadBMCPPart(sections[i]);
        }
    }
    LogBMCP(L"Update of BMCP", isValid ? L"BMCP is valid" : L"BMCP is NOT valid");
    return isValid;
}
