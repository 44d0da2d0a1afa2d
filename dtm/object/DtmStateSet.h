#pragma once

#include "dtm/object/DtmState.h"

// Sets of DTM states for the tables of what is allowed when: one bit each.

template <class... States>
constexpr unsigned In(States... states) {
    return ((1u << static_cast<int>(states)) | ... | 0u);
}

constexpr bool Contains(unsigned states, DtmState state) {
    const auto position = static_cast<unsigned>(state);
    return position < 32 && ((states >> position) & 1);
}
