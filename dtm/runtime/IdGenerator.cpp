#include "dtm/runtime/IdGenerator.h"

#include <atomic>

#include "dtm/runtime/BaseException.h"
#include "dtm/runtime/Logger.h"

ULONG CIdGenerator::GetId() {
    static std::atomic<ULONG> counter = 1;
    ULONG id = ++counter;
    while (id == 0) {
        GetLogger().Log(LogLevel::Warning, {}, FormatSourceLocation(), L"Id overflow -> 0");
        id = ++counter;
    }
    return id;
}
