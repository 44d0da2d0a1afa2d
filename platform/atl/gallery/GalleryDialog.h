#pragma once

#include <vector>

#include "platform/atl/DialogImpl.h"
#include "platform/atl/OwnedHandles.h"
#include "platform/atl/ScrollImpl.h"
#include "platform/atl/SplitterWindow.h"

// One scrolling dialog with every control in most of its states. The instruments come from a module that must
// be registered before.
class CGalleryDialog : public CAxDialogImpl<CGalleryDialog>, public CScrollImpl {
public:
    static constexpr int IDD = 100;
    static constexpr LPCWSTR instruments = L"Instruments.dll";

    CGalleryDialog();
    ~CGalleryDialog() override;

    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override;

private:
    LRESULT OnInitDialog(UINT message, WPARAM wParam, LPARAM lParam, BOOL& handled);
    LRESULT OnMenu(WORD code, WORD id, HWND control, BOOL& handled);
    LRESULT OnQuestion(WORD code, WORD id, HWND control, BOOL& handled);
    LRESULT OnFile(WORD code, WORD id, HWND control, BOOL& handled);
    LRESULT OnCancel(WORD code, WORD id, HWND control, BOOL& handled);
    LRESULT OnTipText(int id, NMHDR* header, BOOL& handled);

    void FillButtonsAndLabels();
    void FillChoices();
    void FillValuesAndTabs();
    void FillTree();
    void FillBars();
    void FillInstruments();

    HICON LoadIcon(int picture);

    std::vector<IconPtr> icons_;
    GdiObjectPtr valve_;
    GdiObjectPtr downwards_;  // of the tabs at the side
    ImageListPtr images_;
    CSplitterWindow splitter_;
};
