#pragma once

#include <source_location>
#include <string_view>
#include <utility>

#include "dtm/runtime/BaseException.h"

// What the DTM does with exceptions. Inside it a function may convert whatever its body throws into the one
// exception type; at its boundaries (calls of the frame and of user interfaces, threads) every failure is
// logged and goes no further.

// These two may only be called in a catch block. `place` comes in front of the trace.
CBaseException GetCaughtException(const std::source_location& place = std::source_location::current());
void LogCaughtException(std::wstring_view context,
                        const std::source_location& place = std::source_location::current());

// Does the work. A failure is written to the log and ends here; the answer is then false. The context is the
// DTM's tag, or empty where no DTM is at hand.
template <class Work>
bool LogFailures(std::wstring_view context, Work&& work,
                 const std::source_location& place = std::source_location::current()) {
    try {
        std::forward<Work>(work)();
        return true;
    } catch (...) {
        LogCaughtException(context, place);
        return false;
    }
}

// Does the work and returns its result. A failure is thrown on as a CBaseException.
template <class Work>
decltype(auto) ConvertFailures(Work&& work,
                               const std::source_location& place = std::source_location::current()) {
    try {
        return std::forward<Work>(work)();
    } catch (...) {
        throw GetCaughtException(place);
    }
}
