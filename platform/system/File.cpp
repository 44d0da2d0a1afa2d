#include "platform/system/File.h"

#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <memory>
#include <sys/stat.h>
#include <unistd.h>

namespace {

class File : public HandleObject {
public:
    explicit File(int descriptor) : descriptor_(descriptor) {}
    ~File() override { close(descriptor_); }

    int Descriptor() const { return descriptor_; }

private:
    const int descriptor_;
};

// The flags of open(); -1 for a disposition that does not exist.
int OpenFlags(DWORD access, DWORD disposition) {
    const int mode = access == FILE_APPEND_DATA  ? O_WRONLY | O_APPEND
                     : !(access & GENERIC_WRITE) ? O_RDONLY
                     : access & GENERIC_READ     ? O_RDWR
                                                 : O_WRONLY;
    switch (disposition) {
        case CREATE_NEW: return mode | O_CREAT | O_EXCL | O_CLOEXEC;
        case CREATE_ALWAYS: return mode | O_CREAT | O_TRUNC | O_CLOEXEC;
        case OPEN_EXISTING: return mode | O_CLOEXEC;
        case OPEN_ALWAYS: return mode | O_CREAT | O_CLOEXEC;
        default: return -1;
    }
}

// Moves all the bytes with read() or write(), which may move fewer at a time. False on failure.
template <class Move, class Bytes>
bool MoveAll(Move move, int descriptor, Bytes* data, DWORD size, DWORD* moved) {
    DWORD total = 0;
    bool failed = false;
    while (total < size) {
        const ssize_t count = move(descriptor, data + total, size - total);
        if (count < 0 && errno == EINTR) continue;
        failed = count < 0;
        if (count <= 0) break;
        total += static_cast<DWORD>(count);
    }
    if (failed) SetLastError(ErrorFromErrno(errno));
    if (moved) *moved = total;
    return !failed;
}

}  // namespace

DWORD GetFileAttributesW(LPCWSTR path) {
    const std::string native = ToNativePath(path);
    struct stat status;
    if (stat(native.c_str(), &status) != 0) {
        SetLastError(ErrorFromErrno(errno, native));
        return INVALID_FILE_ATTRIBUTES;
    }
    const bool writable = status.st_mode & (S_IWUSR | S_IWGRP | S_IWOTH);
    const DWORD attributes =
        (S_ISDIR(status.st_mode) ? FILE_ATTRIBUTE_DIRECTORY : 0) | (writable ? 0 : FILE_ATTRIBUTE_READONLY);
    return attributes ? attributes : FILE_ATTRIBUTE_NORMAL;
}

HANDLE CreateFileW(LPCWSTR path, DWORD access, DWORD, void*, DWORD disposition, DWORD, HANDLE) {
    const int flags = OpenFlags(access, disposition);
    if (flags < 0) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return INVALID_HANDLE_VALUE;
    }
    const std::string native = ToNativePath(path);
    const int descriptor = open(native.c_str(), flags, 0666);
    if (descriptor < 0) {
        SetLastError(ErrorFromErrno(errno, native));
        return INVALID_HANDLE_VALUE;
    }
    auto file = std::make_shared<File>(descriptor);
    struct stat status;
    if (fstat(descriptor, &status) == 0 && S_ISDIR(status.st_mode)) {
        SetLastError(ERROR_ACCESS_DENIED);
        return INVALID_HANDLE_VALUE;
    }
    return NewHandle(std::move(file));
}

BOOL ReadFile(HANDLE file, void* data, DWORD size, DWORD* read, void*) {
    const auto object = ObjectOf<File>(file);
    return object && MoveAll(::read, object->Descriptor(), static_cast<char*>(data), size, read);
}

BOOL WriteFile(HANDLE file, const void* data, DWORD size, DWORD* written, void*) {
    const auto object = ObjectOf<File>(file);
    return object && MoveAll(::write, object->Descriptor(), static_cast<const char*>(data), size, written);
}

DWORD GetFileSize(HANDLE file, DWORD* high) {
    const auto object = ObjectOf<File>(file);
    if (!object) return INVALID_FILE_SIZE;
    struct stat status;
    if (fstat(object->Descriptor(), &status) != 0) {
        SetLastError(ErrorFromErrno(errno));
        return INVALID_FILE_SIZE;
    }
    const auto size = static_cast<ULONGLONG>(status.st_size);
    if (high) *high = static_cast<DWORD>(size >> 32);
    SetLastError(ERROR_SUCCESS);  // the low part of a size may look like a failure
    return static_cast<DWORD>(size);
}

BOOL MoveFileExW(LPCWSTR from, LPCWSTR to, DWORD flags) {
    const std::string native = ToNativePath(from);
    const unsigned way = flags & MOVEFILE_REPLACE_EXISTING ? 0 : RENAME_NOREPLACE;
    if (renameat2(AT_FDCWD, native.c_str(), AT_FDCWD, ToNativePath(to).c_str(), way) == 0) return TRUE;
    SetLastError(errno == EEXIST ? ERROR_ALREADY_EXISTS : ErrorFromErrno(errno, native));
    return FALSE;
}

BOOL DeleteFileW(LPCWSTR path) {
    const std::string native = ToNativePath(path);
    if (unlink(native.c_str()) == 0) return TRUE;
    SetLastError(ErrorFromErrno(errno, native));
    return FALSE;
}

DWORD ReadWholeFile(const std::wstring& path, std::string& bytes) {
    bytes.clear();
    const HANDLE file = CreateFileW(path.c_str(), GENERIC_READ, FILE_SHARE_READ | FILE_SHARE_WRITE, nullptr,
                                    OPEN_EXISTING, 0, nullptr);
    if (file == INVALID_HANDLE_VALUE) return GetLastError();
    const std::unique_ptr<void, decltype(&CloseHandle)> closer(file, CloseHandle);
    constexpr DWORD largestStep = 1 << 16;
    DWORD high = 0;
    const DWORD low = GetFileSize(file, &high);
    const DWORD step = high == 0 && low < largestStep ? low + 1 : largestStep;  // most files are small
    DWORD read = 0;
    do {
        const std::size_t size = bytes.size();
        bytes.resize(size + step);
        const BOOL done = ReadFile(file, bytes.data() + size, step, &read, nullptr);
        bytes.resize(size + (done ? read : 0));
        if (!done) return ERROR_READ_FAULT;
    } while (read > 0);
    return 0;
}

DWORD WriteWholeFile(const std::wstring& path, std::string_view bytes) {
    const HANDLE file =
        CreateFileW(path.c_str(), GENERIC_WRITE, FILE_SHARE_READ, nullptr, CREATE_ALWAYS, 0, nullptr);
    if (file == INVALID_HANDLE_VALUE) return GetLastError();
    DWORD written = 0;
    const BOOL done = WriteFile(file, bytes.data(), static_cast<DWORD>(bytes.size()), &written, nullptr);
    return CloseHandle(file) && done && written == bytes.size() ? 0 : ERROR_WRITE_FAULT;
}
