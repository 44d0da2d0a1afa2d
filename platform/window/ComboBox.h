#pragma once

#include <string>
#include <vector>

#include "platform/window/DropDownField.h"

// The class "COMBOBOX": a field that shows one of several choices and opens a list of them.
class ComboBox : public DropDownField {
public:
    using DropDownField::DropDownField;

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    void Paint(HDC dc) override;

private:
    enum class Ending {
        Chosen,
        Left,      // what the keys have chosen stays
        Restored,  // the choice from before the opening
    };

    void Reset();
    LRESULT Add(LPCWSTR text);
    void Choose(int index);
    void ChooseAsUser(int index);
    int Marked() const;  // in the open list the mouse marks another one than is chosen

    bool OnKey(WPARAM key);
    void OnList(WORD code);

    void Open();
    void Close(Ending ending);
    RECT PlaceOfList() const;
    void KeepClosedHeight(WINDOWPOS& position);

    std::vector<std::wstring> choices_;
    int chosen_ = -1;
    HWND list_ = nullptr;    // while it is open
    int chosenBefore_ = -1;  // when it was opened
    bool opening_ = false;   // CBN_DROPDOWN is being handled
    int openedHeight_ = 0;   // of field and list together; 0: as high as its lines
};
