#pragma once

#include <string>

#include "platform/window/Image.h"

// Those of Veltrane.dll.
namespace SharedIcon {
enum : int {
    Aborted = 1,
    Disconnected = 2,
    GoingOffline = 3,
    GoingOnline = 4,
    Connected = 5,
    DataSet = 6,
    DataSetLocked = 7,
    Device = 8,
    DeviceLocked = 9,
    MaintenanceRequired = 11,
    Failure = 12,
    FunctionalCheck = 13,
    DirectMode = 15,
    Communication = 16,  // a value that is read again and again, too
    NavigationTree = 20,
    NotAvailable = 29,
    Invalid = 30,
    Modified = 31,
    Normal = 34,
    OffSpecification = 35,
    Ok = 36,
    ModifiedInDevice = 37,
};
}

// The icons that all controls of a module share, 16 x 16. They are there while somebody uses them. Whoever
// gets one draws or copies it, and never destroys it.
class CSharedIcons {
public:
    // The first user loads the icons from the library beside the module. Without it there are none.
    static void AddRef();
    static void Release();

    static HICON GetIcon(int id);  // null when there is none
    // Takes the icon over under this id, or the next free one for 0. Returns the id; 0 when it is taken, and
    // the icon is then still the caller's.
    static int AddIcon(HICON icon, int id);
    static int AddIconFromFile(const std::wstring& path, int id);  // -1 when it cannot be loaded
};
