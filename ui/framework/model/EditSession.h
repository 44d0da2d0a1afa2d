#pragma once

#include <string>

#include "interfaces/PlendorSatellite.h"

namespace DataSet {
enum : LONG { Offline = 1, Online = 2 };  // the stored one, and that of the connected device
}

// What a user interface tells the DTM of its work on a data set.
namespace EditSession {
enum : LONG {
    Begin = 0,  // online, the DTM then checks the device
    End = 1,    // online, with the text "CancelConsistencyUpload"
    Apply = 2,
    Discard = 3,
    Read = 4,  // the text is a parameter's id
    Write = 5,
    Report = 11,  // a text for the audit trail
};
}

// True when the DTM has accepted it, and will do it. Throws when the call fails.
bool ManageEditSession(const IParameterAccessPtr& dtm, LONG dataSet, LONG code,
                       const std::wstring& text = {});
