#include "dtm/actuator/DeviceRecords.h"

#include "dtm/Profibus/ProfibusPAUtilities.h"
#include "dtm/runtime/BaseException.h"

void RequireConnection(CProfibusPAUtilities& device) {
    if (!device.IsConnected()) device.QuickConnect();
    if (!device.IsConnected()) throw CBaseException(FormatSourceLocation(), L"No connection", L"");
}

CBinaryData ReadRecord(CProfibusPAUtilities& device, BYTE slot, BYTE index, ULONG smallestSize) {
    RequireConnection(device);
    CBinaryData record;
    record.SetFromText(device.ReadFromDevice(slot, index), false);
    if (record.GetSize() < smallestSize)
        throw CBaseException(FormatSourceLocation(), ErrorCode::NotSupported);
    return record;
}
