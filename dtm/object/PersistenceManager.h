#pragma once

#include <vector>

#include "dtm/object/IDTMBaseCallback.h"
#include "dtm/object/IPersistence.h"
#include "dtm/runtime/LogicalThreadLock.h"
#include "dtm/runtime/Repository.h"
#include "platform/com/Stream.h"
#include "platform/system/Thread.h"

class IContainerServices;
class IDTMNotification;
class IDTMStatus;
class IInternalPersistenceAdapter;

// The data set of one DTM object, always held as the bytes that the frame stores, and its lock.
//
// Whoever changes values of the data set calls Lock, changes them, Publish, Unlock. The frame's lock is taken
// with the first count and given back after the last one, once the frame has saved what changed. Any thread
// may do so.
//
// The bytes, in the frame's stream from its position on; a text is its number of bytes and then UTF-16LE,
// numbers have 32 bits:
//   marker text "786733B6-1A38-4008-8279-35199C31106C"      absent in version 0
//   version                                                 4 is written; a later one is read as 4
//   number of items
//   device type, a text
//   data-set state                                          from version 2
//   modified in device, 0 or 1                              from version 3
//   repository                                              from version 4
//   each item's text, in the order of AddItem
class CPersistenceManager {
public:
    CPersistenceManager();
    virtual ~CPersistenceManager();

    // All of the same DTM object.
    void SetCollaborators(IDTMStatus* status, IDTMNotification* notification,
                          IContainerServices* containerServices, IDTMBaseCallback* callback,
                          IInternalPersistenceAdapter* adapter);

    // An item lives as long as the DTM object, and is there before the first values are read or written: it
    // is added when the DTM takes its device type.
    void AddItem(IPersistence* item);
    IRepository* GetRepository() { return &repository_; }

    bool Lock();  // false when the frame refuses it, or the DTM is at its end
    void Unlock();
    // Builds the bytes anew when something is modified or `force` is set, and asks the frame to save them. To
    // notify the frame needs the lock; without it nothing happens but a log record. Throws when an item
    // cannot be written; the bytes before are kept.
    void Publish(bool notifyFrame, bool force);

    // The frame's Save and Load; both throw.
    void WriteToStream(IStream* stream, bool clearDirty);
    void ReadFromStream(IStream* stream);

    LONG IsDirty();  // 1 or 0
    void SetDirty();
    ULONG GetImageSize();
    void SetExternallyLocked(bool locked);

    // The end of the DTM object: the frame gets its lock back, whoever still counts on it.
    void ReturnFrameLock();

private:
    struct Image {
        IStreamPtr stream;
        ULONG size = 0;
    };
    struct Header {
        DWORD version = 0;
        DWORD count = 0;
    };

    bool HoldsLock();
    void ExecuteUnlock();
    void UnlockFrame();
    bool HasModifications();
    void WriteImage();
    IStreamPtr CopyImageTo(IStream* stream, bool clearDirty);  // what it has copied
    bool IsPresentImage(const IStreamPtr& stream);

    void HandleReadStream(IStream* stream);
    static Header ReadHeader(CStreamWrapper& stream);
    bool ApplyLoadedDeviceType(CDeviceType& deviceType);
    void ReadDataSetValues(CStreamWrapper& stream, const Header& header, CDeviceType& deviceType);
    void ReadItems(CStreamWrapper& stream, const Header& header);

    void FireDataSetEvent(DataSetEvent event);

    IDTMStatus* status_ = nullptr;
    IDTMNotification* notification_ = nullptr;
    IContainerServices* containerServices_ = nullptr;
    IDTMBaseCallback* callback_ = nullptr;
    IInternalPersistenceAdapter* adapter_ = nullptr;
    std::vector<IPersistence*> items_;
    CRepository repository_;

    // Guards the three below. Held while the frame is asked for its lock, its unlock or a save: the frame may
    // call back on behalf of the owner. imageGuard_ may be entered inside it.
    Threading::CLogicalThreadLock lockGuard_;
    ULONG lockCount_ = 0;
    bool unlockDeferred_ = false;  // the last count has gone, the frame's lock is held until the frame saves
    bool externallyLocked_ = false;

    // Guards the three below and the reading and writing of the data set. lockGuard_ is never taken inside
    // it.
    CRITICAL_SECTION imageGuard_;
    Image image_;
    bool dirty_ = true;
    bool mustRebuild_ = false;  // building or loading failed half-way: no flag tells what has changed
};
