#pragma once

#include "ui/framework/views/ApplicationViewBase.h"

// What a user interface shows while the DTM reads the device: a line of text and how far it is.
class CConsistencyView : public CApplicationViewBase {
public:
    CConsistencyView() : CApplicationViewBase(emptyViewDialog) {}

    void SetStatusText(const std::wstring& text);
    void SetProgress(int percent);

private:
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;
    void OnInitDialog(LPARAM) override;
    LRESULT OnSize(UINT message, WPARAM, LPARAM, BOOL& handled);
    void Arrange();

    CWindow status_;
    CWindow progress_;
};
