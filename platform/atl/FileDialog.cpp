#include "platform/atl/FileDialog.h"

namespace {

constexpr std::size_t maximumPath = 260;  // with the terminating zero

}  // namespace

CFileDialog::CFileDialog(BOOL open, LPCWSTR defaultExtension, LPCWSTR fileName, DWORD flags, LPCWSTR filter)
    : open_(open != FALSE), path_(fileName ? fileName : L"") {
    path_.resize(maximumPath - 1);  // a longer name is cut, so that a zero ends it
    path_.resize(maximumPath);
    m_ofn.lpstrFilter = filter;
    m_ofn.lpstrFile = path_.data();
    m_ofn.nMaxFile = maximumPath;
    m_ofn.Flags = flags | OFN_EXPLORER | OFN_ENABLEHOOK | OFN_ENABLESIZING;
    m_ofn.lpstrDefExt = defaultExtension;
}

std::intptr_t CFileDialog::DoModal(HWND owner) {
    m_ofn.hwndOwner = owner;
    return (open_ ? GetOpenFileNameW(&m_ofn) : GetSaveFileNameW(&m_ofn)) ? IDOK : IDCANCEL;
}
