#include "dtm/actuator/ExportFile.h"

#include "platform/system/File.h"

namespace {

// Does the work with the open file; false when it cannot be opened.
template <class Work>
bool WithFile(const std::wstring& path, DWORD disposition, Work work) {
    const HANDLE file = CreateFileW(path.c_str(), GENERIC_WRITE, FILE_SHARE_READ, nullptr, disposition,
                                    FILE_ATTRIBUTE_NORMAL, nullptr);
    if (file == INVALID_HANDLE_VALUE) return false;
    const bool success = work(file);
    return CloseHandle(file) && success;
}

}  // namespace

CExportFile::CExportFile(const std::wstring& path)
    : path_(path), canBeWritten_(WithFile(path, OPEN_ALWAYS, [](HANDLE) { return true; })) {}

bool CExportFile::Write(const std::string& bytes) const {
    return WithFile(path_, CREATE_ALWAYS, [&](HANDLE file) {
        DWORD written = 0;
        return WriteFile(file, bytes.data(), static_cast<DWORD>(bytes.size()), &written, nullptr) &&
               written == bytes.size();
    });
}
