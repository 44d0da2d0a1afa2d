#include "dtm/DtmSpecific/CardVersion.h"

#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/StringUtilities.h"

namespace {

constexpr std::size_t minorPosition = 7;  // behind "VORT 1."

bool Contains(const std::wstring& text, const wchar_t* part) {
    return CStringUtilities::Contains(text, part);
}

unsigned ReadMinor(const std::wstring& version) {
    return CConversions::to_unsigned(CStringUtilities::Trim(version.substr(minorPosition)), 16);
}

}  // namespace

bool IsOldDevice(bool singleDevice, const std::wstring& version) {
    if (Contains(version, L"v")) return false;  // a card of the newest kind
    if (version.size() <= minorPosition) return true;
    try {
        const unsigned major = CConversions::to_unsigned(CStringUtilities::Trim(version.substr(5, 1)));
        return major <= 1 && ReadMinor(version) <= (singleDevice ? 0x22u : 0x41u);
    } catch (const std::exception& error) {
        throw CBaseException(FormatSourceLocation(), error);
    }
}

CardFeatures GetCardFeatures(const std::wstring& version) {
    if (!Contains(version, L"VORT")) {
        const bool isNewest = Contains(version, L"v") || Contains(version, L"V");
        return {isNewest, isNewest};
    }
    if (version.size() <= minorPosition) return {};
    try {
        const unsigned minor = ReadMinor(version);
        return {.isNewer = (Contains(version, L"VORT 1.2") && minor >= 0x23) ||
                           (Contains(version, L"VORT 1.4") && minor >= 0x42)};
    } catch (const std::exception&) {
        GetLogger().Log(LogLevel::Warning, {}, FormatSourceLocation(),
                        L"The version of the interface card cannot be read", version);
        return {};
    }
}
