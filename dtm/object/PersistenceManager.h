#pragma once

#include <string>
#include <vector>

#include "dtm/object/IPersistence.h"
#include "dtm/runtime/LogicalThreadLock.h"
#include "dtm/runtime/Repository.h"
#include "platform/com/Stream.h"
#include "platform/system/Thread.h"

class IContainerServices;
class IDTMBaseCallback;
class IDTMNotification;
class IDTMStatus;
class IInternalPersistenceAdapter;

// The data set of one DTM object, always held as the bytes that the frame stores, and its lock.
//
// Whoever changes values of the data set calls Lock, changes them, Publish, Unlock. The frame's lock is taken
// with the first count and given back after the last one, once the frame has saved what changed.
class CPersistenceManager {
public:
    CPersistenceManager();
    virtual ~CPersistenceManager();

    void SetCollaborators(IDTMStatus* status, IDTMNotification* notification,
                          IContainerServices* containerServices, IDTMBaseCallback* callback,
                          IInternalPersistenceAdapter* adapter);

    // The order of the items is their order in the stream. An item lives as long as the DTM object.
    void AddItem(IPersistence* item);
    IRepository* GetRepository();

    bool Lock();
    void Unlock();
    // Builds the image anew when something is modified or `force` is set, and asks the frame to save it.
    void Publish(bool notifyFrame, bool force);

    // The frame's Save and Load; both throw.
    void WriteToStream(IStream* stream, bool clearDirty);
    void ReadFromStream(IStream* stream);

    LONG IsDirty();  // 1 or 0
    void SetDirty();
    ULONG GetImageSize();
    void SetExternallyLocked(bool locked);
};
