/*
 * Edits a string through its selection and keeps one earlier state for undo. Typing, pasting and
 * deleting all end in Replace, which applies the limit, has Remember save the state and only then
 * changes the text. Changes of one kind that follow each other share a saved state until Select,
 * Undo or SetText ends the run.
 */
#include "platform/window/EditText.h"

#include <algorithm>
#include <cwctype>
#include <utility>

namespace {

bool IsSpace(wchar_t character) {
    return std::iswspace(static_cast<wint_t>(character)) != 0;
}

}  // namespace

void EditText::SetText(std::wstring text) {
    now_ = {std::move(text), 0, 0};
    before_ = {};
    canUndo_ = false;
    lastChange_ = Change::None;
}

EditText::Range EditText::Selection() const {
    return {std::min(now_.anchor, now_.caret), std::max(now_.anchor, now_.caret)};
}

std::wstring EditText::SelectedText() const {
    const Range selected = Selection();
    return now_.text.substr(selected.start, selected.end - selected.start);
}

void EditText::Select(std::size_t anchor, std::size_t caret) {
    const auto place = [this](std::size_t position) {
        // A position between "\r" and "\n" moves in front of the break: in "a\r\nb" 2 becomes 1.
        position = std::min(position, now_.text.size());
        const bool insideBreak = position > 0 && position < now_.text.size() &&
                                 now_.text[position - 1] == L'\r' && now_.text[position] == L'\n';
        return insideBreak ? position - 1 : position;
    };
    now_.anchor = place(anchor);
    now_.caret = place(caret);
    // Typing after the caret was placed anew is a separate step for undo.
    lastChange_ = Change::None;
}

std::size_t EditText::Next(std::size_t position) const {
    // The position must not lie behind the end, where compare throws; at the end itself nothing
    // matches and the result stays there.
    const std::size_t step = now_.text.compare(position, 2, L"\r\n") == 0 ? 2 : 1;
    return std::min(position + step, now_.text.size());
}

std::size_t EditText::Previous(std::size_t position) const {
    const bool afterBreak = position >= 2 && now_.text.compare(position - 2, 2, L"\r\n") == 0;
    return position - std::min<std::size_t>(position, afterBreak ? 2 : 1);
}

std::size_t EditText::NextWord(std::size_t position) const {
    const std::wstring& text = now_.text;
    while (position < text.size() && !IsSpace(text[position])) ++position;
    while (position < text.size() && IsSpace(text[position])) ++position;
    return position;
}

std::size_t EditText::PreviousWord(std::size_t position) const {
    const std::wstring& text = now_.text;
    while (position > 0 && IsSpace(text[position - 1])) --position;
    while (position > 0 && !IsSpace(text[position - 1])) --position;
    return position;
}

void EditText::Remember(Change change) {
    // While typing or deleting goes on, the state from before its first change is kept, so one
    // undo takes back the whole run. Other changes are never joined.
    if (change == Change::Other || change != lastChange_) before_ = now_;
    lastChange_ = change;
    canUndo_ = true;
}

bool EditText::Replace(std::wstring_view text, Change change) {
    const auto [start, end] = Selection();
    const std::size_t kept = now_.text.size() - (end - start);
    const bool inserts = !text.empty();
    // SetText ignores the limit, so what is kept may already exceed it; the test keeps the
    // unsigned subtraction from wrapping round. With "abcd", a limit of 5 and 1 to 4 selected, 1
    // character is kept and 4 may come in.
    text = text.substr(0, limit_ > kept ? limit_ - kept : 0);
    // The cut may have parted a "\r\n"; its "\r" must not stay behind alone.
    if (text.ends_with(L'\r')) text.remove_suffix(1);
    // An insertion that was cut to nothing must not delete the selection, while an empty text is a
    // request to do just that.
    if (inserts ? text.empty() : start == end) return false;

    Remember(change);
    now_.text.replace(start, end - start, text);
    now_.anchor = now_.caret = start + text.size();
    return true;
}

bool EditText::DeleteBack() {
    // Selects the character or line break before the caret for Replace to remove; at the start the
    // selection stays empty and nothing changes.
    if (now_.anchor == now_.caret) now_.anchor = Previous(now_.caret);
    return Replace({}, Change::Deleting);
}

bool EditText::DeleteForward() {
    if (now_.anchor == now_.caret) now_.anchor = Next(now_.caret);
    return Replace({}, Change::Deleting);
}

bool EditText::Undo() {
    if (!canUndo_) return false;
    // Swapping keeps the undone state, so the next call brings it back.
    std::swap(now_, before_);
    lastChange_ = Change::None;
    return true;
}
