#pragma once

#include "platform/com/Guid.h"

namespace com {

// The id of the thread whose call this thread serves, through any number of hops; else the thread's own.
const GUID& CurrentLogicalThread();

// While it lives, the current thread works for the logical thread `id`.
class LogicalThreadScope {
public:
    explicit LogicalThreadScope(const GUID& id);
    ~LogicalThreadScope();
    LogicalThreadScope(const LogicalThreadScope&) = delete;
    LogicalThreadScope& operator=(const LogicalThreadScope&) = delete;

private:
    const GUID previous_;
};

}  // namespace com
