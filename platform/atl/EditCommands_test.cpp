#include "platform/atl/EditCommands.h"

#include "platform/atl/WindowImpl.h"
#include "platform/window/EditMessages.h"
#include "platform/window/WindowTest.h"

namespace {

class Field : public CWindowImpl<Field>, private CEditCommands {
public:
    static constexpr CWndClassInfo classInfo{.name = L"Test field", .superclass = L"EDIT"};
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override {
        return CEditCommands::ProcessWindowMessage(window, message, wParam, lParam, result, map);
    }
};

class EditCommandsTest : public WindowTest {};

TEST_F(EditCommandsTest, DoWhatTheirMenuSays) {
    const TestWindow frame({.rect = {0, 0, 300, 100}});
    Field field;
    field.Create(frame, {0, 0, 100, 20});
    field.SetFocus();
    Type(L"abc");
    field.SendMessage(EM_SETSEL, 1, 2);

    struct Step {
        WORD command;
        LPCWSTR text;
    };
    const Step steps[] = {
        {ID_EDIT_CUT, L"ac"}, {ID_EDIT_PASTE, L"abc"}, {ID_EDIT_UNDO, L"ac"}, {ID_EDIT_SELECT_ALL, L"ac"},
        {ID_EDIT_CLEAR, L""}, {ID_EDIT_UNDO, L"ac"},   {ID_EDIT_COPY, L"ac"}, {ID_EDIT_CLEAR_ALL, L""},
    };
    for (const Step& step : steps) {
        field.SendMessage(WM_COMMAND, step.command);
        EXPECT_EQ(field.GetWindowText(), step.text) << std::hex << step.command;
    }
}

}  // namespace
