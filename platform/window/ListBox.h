#pragma once

#include <string>
#include <vector>

#include "platform/window/FieldControl.h"

// The class "LISTBOX": lines of text of which one is chosen.
class ListBox : public FieldControl {
public:
    using FieldControl::FieldControl;

    LRESULT OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    void Paint(HDC dc) override;

    int Chosen() const { return chosen_; }
    void Choose(int index);          // tells nobody
    int IndexAt(POINT point) const;  // -1 where there is no line

private:
    void ChooseAsUser(int index);
    void ScrollTo(int first);
    int LineHeight() const;
    int VisibleLines() const;  // whole ones; what is left below them stays empty
    int EndOfSeen() const;     // behind the last line that is seen

    std::vector<std::wstring> lines_;
    int chosen_ = -1;
    int first_ = 0;  // the first line that is seen
};

// Where the arrows, Page Up and Down, Home and End lead in a list; other keys to `index` itself.
int IndexAfterKey(WPARAM key, int index, int count, int page);
// The next line behind `index` that begins with the character; `index` itself when there is no other.
int IndexAfterCharacter(wchar_t character, int index, const std::vector<std::wstring>& lines);
