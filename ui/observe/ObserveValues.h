#pragma once

#include <span>

#include "platform/window/DialogTemplate.h"

// What the observe page shows, and in which of its controls.

enum class DisplayKind { Number, Lamp, Toggle };

struct ObserveValue {
    DisplayKind kind;
    LONG parameter;
    const wchar_t* name;  // with "_LABEL" and "_HELP" the keys of its texts
    const wchar_t* caption;
    // Control ids, 0 for none: the first text is a number's unit or stands left of a toggle, the second one
    // right of it.
    int label;
    int display;
    int firstText = 0;
    int secondText = 0;
    const wchar_t* unit = nullptr;  // until the first value comes
    const wchar_t* firstKey = nullptr;
    const wchar_t* secondKey = nullptr;
    wchar_t secondValue = L'0';  // the one that turns a toggle to its second text
};

struct ObserveGroup {
    int id;
    const wchar_t* caption;
    const wchar_t* captionKey;
    int x, y, width, height;  // in dialog units
    std::span<const ObserveValue> values;
};

inline constexpr int observeDialog = 207;
inline constexpr int chartGroup = 299;

std::span<const ObserveGroup> GetObserveGroups();
const ObserveValue* FindObserveValue(LONG parameter);  // null for one that the page does not show

template <class Work>
void ForEachObserveValue(const Work& work) {
    for (const ObserveGroup& group : GetObserveGroups()) {
        for (const ObserveValue& value : group.values) work(value);
    }
}
