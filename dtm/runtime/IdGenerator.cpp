/*
 * Makes ids of two kinds: numbers from one atomic counter, which differ between threads until it
 * wraps around, and texts from new GUIDs.
 */
#include "dtm/runtime/IdGenerator.h"

#include <atomic>

#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/StringUtilities.h"
#include "platform/com/Guid.h"

ULONG CIdGenerator::GetId() {
    static std::atomic<ULONG> counter = 1;
    ULONG id = ++counter;
    while (id == 0) {
        GetLogger().Log(LogLevel::Warning, {}, FormatSourceLocation(), L"Id overflow -> 0");
        id = ++counter;
    }
    return id;
}

std::wstring CIdGenerator::GetGuidId() {
    GUID id;
    if (FAILED(CoCreateGuid(&id))) return {};
    const std::wstring text = GuidToText(id);
    // Cuts the braces off: 38 characters become 36.
    return CStringUtilities::ToLower(text.substr(1, text.size() - 2));
}
