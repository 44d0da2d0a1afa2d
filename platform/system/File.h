#pragma once

#include <string>
#include <string_view>

#include "platform/system/Handle.h"
#include "platform/system/LastError.h"
#include "platform/system/Path.h"
#include "platform/system/Types.h"

// Files and folders by Windows path text (platform/system/Path.h). Functions fail with GetLastError.

inline constexpr DWORD INVALID_FILE_ATTRIBUTES = 0xFFFFFFFF;
inline constexpr DWORD FILE_ATTRIBUTE_READONLY = 0x1;
inline constexpr DWORD FILE_ATTRIBUTE_DIRECTORY = 0x10;
inline constexpr DWORD FILE_ATTRIBUTE_NORMAL = 0x80;
inline constexpr DWORD FILE_ATTRIBUTE_REPARSE_POINT = 0x400;  // a link, in the entries of a folder
DWORD GetFileAttributesW(LPCWSTR path);

inline constexpr DWORD GENERIC_READ = 0x80000000;
inline constexpr DWORD GENERIC_WRITE = 0x40000000;
inline constexpr DWORD FILE_APPEND_DATA = 0x4;  // alone: each write goes to the end, whoever else writes
inline constexpr DWORD FILE_SHARE_READ = 1;
inline constexpr DWORD FILE_SHARE_WRITE = 2;
inline constexpr DWORD CREATE_NEW = 1;
inline constexpr DWORD CREATE_ALWAYS = 2;
inline constexpr DWORD OPEN_EXISTING = 3;
inline constexpr DWORD OPEN_ALWAYS = 4;
inline constexpr DWORD INVALID_FILE_SIZE = 0xFFFFFFFF;

// INVALID_HANDLE_VALUE on failure; closed with CloseHandle. Files are shared whatever `share` says. Of
// `security`, `flags` and `templateFile` nothing is used.
HANDLE CreateFileW(LPCWSTR path, DWORD access, DWORD share, void* security, DWORD disposition, DWORD flags,
                   HANDLE templateFile);
BOOL ReadFile(HANDLE file, void* data, DWORD size, DWORD* read,
              void* overlapped);  // fewer bytes only at the end
BOOL WriteFile(HANDLE file, const void* data, DWORD size, DWORD* written, void* overlapped);
DWORD GetFileSize(HANDLE file, DWORD* high);

// A file that has the new name gives way at once and whole.
inline constexpr DWORD MOVEFILE_REPLACE_EXISTING = 1;
BOOL MoveFileExW(LPCWSTR from, LPCWSTR to, DWORD flags);
BOOL DeleteFileW(LPCWSTR path);

// All bytes of a file that others may have open. 0, ERROR_READ_FAULT, or why it cannot be opened.
DWORD ReadWholeFile(const std::wstring& path, std::string& bytes);
// In place of what the file had. 0, ERROR_WRITE_FAULT, or why it cannot be opened.
DWORD WriteWholeFile(const std::wstring& path, std::string_view bytes);

struct WIN32_FIND_DATAW {
    DWORD dwFileAttributes = 0;
    std::wstring cFileName;
};

// The entries come ordered by name, "." and ".." among them. The pattern is a folder and a name with "*" and
// "?".
HANDLE FindFirstFileW(LPCWSTR pattern, WIN32_FIND_DATAW* data);
BOOL FindNextFileW(HANDLE find, WIN32_FIND_DATAW* data);
BOOL FindClose(HANDLE find);

// The user's folder for application data; empty on failure.
std::wstring GetApplicationDataFolder();

// Creates the folder and its missing parents: 0, ERROR_ALREADY_EXISTS, or what went wrong.
DWORD SHCreateDirectoryExW(HWND owner, LPCWSTR path, void* security);
