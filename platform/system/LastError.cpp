#include "platform/system/LastError.h"

#include <cerrno>
#include <sys/stat.h>

namespace {

thread_local DWORD lastError = ERROR_SUCCESS;

bool ParentExists(const std::string& nativePath) {
    const std::size_t end = nativePath.find_last_not_of('/');
    const std::size_t slash = end == std::string::npos ? end : nativePath.rfind('/', end);
    if (slash == std::string::npos) return true;
    struct stat status;
    return stat(nativePath.substr(0, slash + 1).c_str(), &status) == 0;
}

}  // namespace

DWORD GetLastError() {
    return lastError;
}

void SetLastError(DWORD error) {
    lastError = error;
}

DWORD ErrorFromErrno(int error, const std::string& nativePath) {
    switch (error) {
        case 0: return ERROR_SUCCESS;
        case ENOENT: return ParentExists(nativePath) ? ERROR_FILE_NOT_FOUND : ERROR_PATH_NOT_FOUND;
        case ENOTDIR: return ERROR_PATH_NOT_FOUND;
        case EACCES:
        case EPERM:
        case EROFS:
        case EISDIR: return ERROR_ACCESS_DENIED;
        case EBUSY:
        case ETXTBSY: return ERROR_SHARING_VIOLATION;
        case EMFILE:
        case ENFILE: return ERROR_TOO_MANY_OPEN_FILES;
        case EBADF: return ERROR_INVALID_HANDLE;
        case ENOMEM: return ERROR_NOT_ENOUGH_MEMORY;
        case EEXIST: return ERROR_FILE_EXISTS;
        case EINVAL: return ERROR_INVALID_PARAMETER;
        case ENOSPC:
        case EDQUOT: return ERROR_DISK_FULL;
        case ENAMETOOLONG: return ERROR_FILENAME_EXCED_RANGE;
        default: return ERROR_GEN_FAILURE;
    }
}
