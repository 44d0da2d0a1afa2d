#pragma once

#include <optional>
#include <string>
#include <vector>

#include "DeviceModel/SharedText.h"
#include "platform/system/Types.h"

class IVirtualMemory;

// One value of an enumeration, or one bit of a bit enumeration.
struct CPossibleEnumValue {
    ULONG value;
    CSharedText description;  // text keys
    CSharedText help;
    LONG status = 0;

    bool operator==(const CPossibleEnumValue&) const = default;
};

// The entries of an enumeration, in the order of adding. Where a value stands twice, the first one counts.
// Usable from any thread: the memory's critical section guards the list.
class CPossibleValues {
public:
    static constexpr wchar_t unknown[] = L"UNKNOWN_VALUE";  // in place of the texts of a value without entry

    explicit CPossibleValues(IVirtualMemory& memory) : memory_(memory) {}

    void Add(CPossibleEnumValue value);
    void Clear();
    bool Replace(std::vector<CPossibleEnumValue> values);  // the whole list; false when it is the same
    ULONG GetCount();
    std::optional<CPossibleEnumValue> GetAt(ULONG position);
    std::optional<CPossibleEnumValue> Find(ULONG value);
    ULONG GetPosition(ULONG value);  // 0 for a value without entry, too

private:
    IVirtualMemory& memory_;
    std::vector<CPossibleEnumValue> values_;
};
