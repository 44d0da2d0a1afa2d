#pragma once

#include <string>
#include <string_view>

// The text of an edit control with its selection, its limit and what can be undone. The caret never stands
// between "\r" and "\n".
class EditText {
public:
    struct Range {
        std::size_t start = 0;
        std::size_t end = 0;
    };

    const std::wstring& Text() const { return now_.text; }
    void SetText(std::wstring text);  // with the caret at its start and nothing to undo
    void SetLimit(std::size_t limit) { limit_ = limit; }

    Range Selection() const;
    std::wstring SelectedText() const;
    std::size_t Caret() const { return now_.caret; }
    // What is outside the text is taken to its end.
    void Select(std::size_t anchor, std::size_t caret);
    void MoveCaret(std::size_t caret, bool extend) { Select(extend ? now_.anchor : caret, caret); }

    std::size_t Next(std::size_t position) const;
    std::size_t Previous(std::size_t position) const;
    std::size_t NextWord(std::size_t position) const;
    std::size_t PreviousWord(std::size_t position) const;

    // Changes by the user; false when nothing has changed. What is inserted replaces the selection and is cut
    // to the limit.
    bool Type(std::wstring_view text) { return Replace(text, Change::Typing); }
    bool Paste(std::wstring_view text) { return Replace(text, Change::Other); }
    bool DeleteSelection() { return Replace({}, Change::Other); }
    bool DeleteBack();
    bool DeleteForward();
    bool CanUndo() const { return canUndo_; }
    bool Undo();  // what was typed or deleted in one go

private:
    enum class Change { None, Typing, Deleting, Other };
    struct State {
        std::wstring text;
        std::size_t anchor = 0;
        std::size_t caret = 0;
    };

    bool Replace(std::wstring_view text, Change change);
    void Remember(Change change);

    State now_;
    State before_;                      // the last change
    Change lastChange_ = Change::None;  // None: `before_` is not to be joined with what comes
    bool canUndo_ = false;
    std::size_t limit_ = 32767;
};
