#pragma once

#include <map>

#include "platform/system/Types.h"

// Which picture of an image list stands for which state, and the other way round. What is unknown is 0.
class CIconMapping {
public:
    void SetMapping(LONG state, int index) {
        indexes_[state] = index;
        states_[index] = state;
    }
    int GetIndex(LONG state) const { return Find(indexes_, state); }
    LONG GetKey(int index) const { return Find(states_, index); }
    void Clear() {
        indexes_.clear();
        states_.clear();
    }

private:
    static int Find(const std::map<int, int>& map, int key) {
        const auto found = map.find(key);
        return found == map.end() ? 0 : found->second;
    }

    std::map<int, int> indexes_;
    std::map<int, int> states_;
};
