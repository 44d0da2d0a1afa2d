#pragma once

// What a thread that sends many requests does at its start and at its end.
class IOptimizable {
public:
    virtual ~IOptimizable() = default;

    virtual void CacheParentInterface() = 0;
    virtual void ReleaseParentInterface() = 0;
};
