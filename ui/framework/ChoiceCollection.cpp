#include "ui/framework/ChoiceCollection.h"

#include <algorithm>

int CChoiceCollection::Add(CChoice choice) {
    choices_.push_back(std::move(choice));
    return GetCount() - 1;
}

void CChoiceCollection::Clear() {
    choices_.clear();
}

const CChoice& CChoiceCollection::GetAt(int index) const {
    static const CChoice empty;
    return index >= 0 && index < GetCount() ? choices_[static_cast<std::size_t>(index)] : empty;
}

void CChoiceCollection::SetSelectedIndex(int index) {
    if (index < GetCount()) selected_ = std::max(index, -1);
}

int CChoiceCollection::SelectByTag(const std::wstring& tag) {
    selected_ = -1;
    return SelectByTagIfPresent(tag);
}

int CChoiceCollection::SelectByTagIfPresent(const std::wstring& tag) {
    const auto found = std::ranges::find(choices_, tag, &CChoice::GetTag);
    if (found == choices_.end()) return -1;
    return selected_ = static_cast<int>(found - choices_.begin());
}
