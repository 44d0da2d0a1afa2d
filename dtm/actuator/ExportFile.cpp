#include "dtm/actuator/ExportFile.h"

#include "platform/system/File.h"

namespace {

bool CanBeOpened(const std::wstring& path) {
    const HANDLE file = CreateFileW(path.c_str(), GENERIC_WRITE, FILE_SHARE_READ, nullptr, OPEN_ALWAYS,
                                    FILE_ATTRIBUTE_NORMAL, nullptr);
    return file != INVALID_HANDLE_VALUE && CloseHandle(file);
}

}  // namespace

CExportFile::CExportFile(const std::wstring& path) : path_(path), canBeWritten_(CanBeOpened(path)) {}

bool CExportFile::Write(const std::string& bytes) const {
    return WriteWholeFile(path_, bytes) == 0;
}
