#pragma once

#include "platform/system/Types.h"

// Makes the online memory agree with the connected device.
class IOnlineConsistencyService {
public:
    virtual ~IOnlineConsistencyService() = default;

    // On the command worker; nothing is thrown. A silent run tells neither frame nor user interfaces.
    virtual bool CreateConsistentOnlineDataSet(bool silent) = 0;

    // Whether that has ended because of Cancel. On the command worker, too.
    virtual bool WasCanceled() = 0;

    // From any thread.
    virtual bool IsConsistent() = 0;
    virtual void SetNotConsistent() = 0;  // forgets a cancel, too, that no run has heard
    virtual void SetConsistent() = 0;
    virtual void Cancel() = 0;  // the run ends at its next parameter

    // 0 reads the parameters with updaters, any other mode all that can be read.
    virtual LONG GetReadMode() = 0;
    virtual void SetReadMode(LONG mode) = 0;
};
