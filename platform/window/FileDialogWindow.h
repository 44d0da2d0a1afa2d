#pragma once

#include "platform/window/Dialog.h"
#include "platform/window/FileChoice.h"

inline constexpr LPCWSTR fileDialogClass = L"#FileDialog";

// The dialog in which the user looks through folders and names a file.
class FileDialogWindow : public Dialog {
public:
    using Dialog::Dialog;

    // The whole path; empty when the user has cancelled. The choice keeps the filter that the user took.
    static std::wstring Ask(FileChoice& choice, const OPENFILENAMEW& dialog);

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    struct Request {
        FileChoice& choice;
        const DWORD flags;
        std::wstring path;
    };

    void Initialize();
    LRESULT OnCommand(int id, WORD code);
    void ShowEntries();
    void ShowName(const std::wstring& name);
    void TakeChosenEntry();
    void Accept(const std::wstring& typed);
    bool IsConfirmed(const std::wstring& path) const;

    Request* request_ = nullptr;
    std::vector<std::wstring> entries_;
};
