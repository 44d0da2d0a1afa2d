#include "DeviceModel/DirectoryHelper.h"

#include "dtm/runtime/Paths.h"

std::wstring CDirectoryHelper::GetModuleFolder() {
    return GetDtmDirectory();
}

std::wstring CDirectoryHelper::MakeAbsolutePath(const std::wstring& path) {
    return path.find(L":\\") != std::wstring::npos ? path : CombinePath(GetModuleFolder(), path);
}
