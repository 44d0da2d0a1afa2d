/*
 * Answers the Open and Save calls: it checks the proposed name, obtains a path and writes it to
 * the caller's buffer. A provider is asked first; what it leaves open goes to the dialog window,
 * which without a provider appears only if the screen is seen. The error code is kept per thread
 * and cleared at the start of a call, so cancelling reads as 0.
 */
#include "platform/window/FileDialog.h"

#include "platform/system/DebugOutput.h"
#include "platform/system/NeverDestroyed.h"
#include "platform/window/FileDialogWindow.h"
#include "platform/window/Screen.h"
#include "platform/window/SharedFunction.h"

namespace {

using SharedProvider = SharedFunction<std::optional<std::wstring>(const FileDialogQuestion&)>;

SharedProvider& Provider() {
    static NeverDestroyed<SharedProvider> provider;
    return *provider;
}

thread_local DWORD extendedError = 0;

// Empty for cancelled.
std::wstring Ask(FileChoice& choice, const OPENFILENAMEW& dialog) {
    const FileDialogProvider provider = Provider().Get();
    if (provider) {
        // An empty text cancels, whereas no value at all passes the question on to the window.
        if (const auto typed = provider({choice.save, choice.folder, choice.name, dialog}))
            return typed->empty() ? L"" : choice.PathOf(*typed);
    }
    if (provider || TheScreen().IsSeen()) return FileDialogWindow::Ask(choice, dialog);
    OutputDebugStringW(
        (L"File dialog without a user, cancelled: " + choice.folder + choice.name + L"\n").c_str());
    return {};
}

BOOL Fail(DWORD error) {
    extendedError = error;
    return FALSE;
}

BOOL GetFileName(OPENFILENAMEW& dialog, bool save) {
    extendedError = 0;
    FileChoice choice(dialog, save);
    if (!choice.name.empty() && !IsFileName(choice.name)) return Fail(FNERR_INVALIDFILENAME);
    const std::wstring path = Ask(choice, dialog);
    if (path.empty()) return FALSE;
    // Equal sizes fail too, because the zero needs a place: 9 characters take a buffer of 10.
    if (!dialog.lpstrFile || path.size() >= dialog.nMaxFile) return Fail(FNERR_BUFFERTOOSMALL);
    path.copy(dialog.lpstrFile, path.size());
    dialog.lpstrFile[path.size()] = 0;
    dialog.nFilterIndex = static_cast<DWORD>(choice.filter + 1);
    return TRUE;
}

}  // namespace

FileDialogProvider SetFileDialogProvider(FileDialogProvider provider) {
    return Provider().Exchange(std::move(provider));
}

BOOL GetOpenFileNameW(OPENFILENAMEW* dialog) {
    return GetFileName(*dialog, false);
}

BOOL GetSaveFileNameW(OPENFILENAMEW* dialog) {
    return GetFileName(*dialog, true);
}

DWORD CommDlgExtendedError() {
    return extendedError;
}
