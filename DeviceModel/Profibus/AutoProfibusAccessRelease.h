#pragma once

#include "dtm/Profibus/ProfibusPAUtilities.h"

// Owns the device for its lifetime, unless another thread kept it for longer than it may wait.
class CAutoProfibusAccessRelease {
public:
    static constexpr DWORD patience = 5000;

    explicit CAutoProfibusAccessRelease(CProfibusPAUtilities& device, DWORD milliseconds = patience)
        : device_(device), isOwned_(device.ObtainOwnership(milliseconds)) {}
    ~CAutoProfibusAccessRelease() { Release(); }
    CAutoProfibusAccessRelease(const CAutoProfibusAccessRelease&) = delete;
    CAutoProfibusAccessRelease& operator=(const CAutoProfibusAccessRelease&) = delete;

    bool IsOwned() const { return isOwned_; }
    void Release() {
        if (std::exchange(isOwned_, false)) device_.ReleaseOwnership();
    }

private:
    CProfibusPAUtilities& device_;
    bool isOwned_;
};
