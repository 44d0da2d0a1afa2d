/*
 * Reads a whole file into a string, in steps of 64 KiB until a read brings nothing more, and
 * reports failure by the system's error code.
 */
#include "platform/xml/SourceFile.h"

#include "platform/system/File.h"
#include "platform/system/Handle.h"
#include "platform/system/LastError.h"

namespace xml {

DWORD ReadSourceFile(const std::wstring& path, std::string& bytes) {
    constexpr DWORD step = 1 << 16;

    const HANDLE file = CreateFileW(path.c_str(), GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr,
                                    OPEN_EXISTING, 0, nullptr);
    if (file == INVALID_HANDLE_VALUE) return GetLastError();
    DWORD error = 0;
    DWORD read = 0;
    // Cleared only once the file is open, so a failed open leaves the caller's bytes as they were.
    bytes.clear();
    do {
        const std::size_t size = bytes.size();
        bytes.resize(size + step);
        if (!ReadFile(file, bytes.data() + size, step, &read, nullptr)) {
            error = GetLastError();
            // Ends the loop; what was read before the error stays in `bytes`.
            read = 0;
        }
        bytes.resize(size + read);
    } while (read > 0);
    CloseHandle(file);
    return error;
}

}  // namespace xml
