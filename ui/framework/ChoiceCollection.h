#pragma once

#include <vector>

#include "ui/framework/Choice.h"

// The choices of a parameter in the order in which they are shown, and which of them is the current one.
class CChoiceCollection {
public:
    int Add(CChoice choice);  // returns its index
    void Clear();             // the current index stays
    int GetCount() const { return static_cast<int>(choices_.size()); }
    const CChoice& GetAt(int index) const;  // the empty choice outside the list

    int GetSelectedIndex() const { return selected_; }  // -1: none
    void SetSelectedIndex(int index);                   // ignored behind the end of the list
    const CChoice& GetSelected() const { return GetAt(selected_); }

    // The first choice with this tag becomes the current one. Both return its index, or -1; the current one
    // is then none, or stays.
    int SelectByTag(const std::wstring& tag);
    int SelectByTagIfPresent(const std::wstring& tag);

    // The same choices in the same order, whichever is the current one.
    friend bool operator==(const CChoiceCollection& a, const CChoiceCollection& b) {
        return a.choices_ == b.choices_;
    }

private:
    std::vector<CChoice> choices_;
    int selected_ = -1;
};
