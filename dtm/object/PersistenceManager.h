#pragma once

#include <atomic>
#include <functional>
#include <list>
#include <mutex>
#include <vector>

#include "dtm/object/IDTMBaseCallback.h"
#include "dtm/object/IPersistence.h"
#include "dtm/runtime/Handles.h"
#include "dtm/runtime/Repository.h"
#include "platform/com/Stream.h"
#include "platform/system/Thread.h"

class IContainerServices;
class IDTMNotification;
class IDTMStatus;
class IInternalPersistenceAdapter;

// The data set of one DTM object, always held as the bytes that the frame stores, and its lock.
//
// Whoever changes values of the data set calls LockForChange, changes them, Publish, Unlock. The frame's lock
// is taken with the first count and given back after the last one, once the frame has saved what changed. Any
// thread may do so.
//
// The frame serves other calls while it is asked, and may lock, unlock, save or release in the middle of
// them. So no lock is held then. Who wants the data set while another thread asks for it waits for that
// answer; whoever comes out of the very call that asks cannot wait, and asks the frame, too.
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
    // Has the DTM take it, which registers the items and the functions. After an attempt that has failed it
    // begins anew.
    void TakeDeviceType(CDeviceType& deviceType);
    IRepository* GetRepository() { return &repository_; }

    // False when the frame refuses it, the DTM is at its end, or its release begins during the wait. The
    // frame's thread waits for a second at most: the call that it waits for may stand below it on its stack.
    bool Lock();
    // False, and not locked, also while the frame tells that somebody else has the data set.
    bool LockForChange();
    void Unlock();
    struct Publishing {
        bool notifyFrame = true;  // ask it to save them
        bool force = false;       // also when nothing is modified
    };
    // Builds the bytes anew when something is modified. To notify the frame needs the lock; without it
    // nothing happens but a log record, and the answer is false. Throws when an item cannot be written; the
    // bytes before are kept.
    bool Publish(const Publishing& how);
    bool Publish() { return Publish(Publishing{}); }

    // The frame's Save and Load; both throw.
    void WriteToStream(IStream* stream, bool clearDirty);
    void ReadFromStream(IStream* stream);

    // Loading has failed after the device type was taken; the next good load mends it.
    bool IsHalfRead() const { return halfRead_; }

    LONG IsDirty();         // 1 or 0
    bool IsSaveExpected();  // the frame has accepted a request for what is dirty
    void SetDirty();
    ULONG GetImageSize();
    void SetExternallyLocked(bool locked);
    bool IsExternallyLocked();

    // Around the release or the deletion of the DTM object: whoever waits in Lock is refused, and nobody
    // begins to wait.
    void BeginRelease();
    void EndRelease();
    // The end of the DTM object: the frame gets its lock back, whoever still counts on it. From here to
    // EndRelease nobody gets a new one.
    void ReturnFrameLock();

private:
    struct Image {
        IStreamPtr stream;
        ULONG size = 0;
        ULONG change = 0;  // the last one before it was copied
    };
    struct Asker {
        DWORD thread;
        GUID logicalThread;
    };
    using Guard = std::unique_lock<std::mutex>;
    struct Header {
        DWORD version = 0;
        DWORD count = 0;
    };

    bool HoldsLock();
    // These are called with lock_ held, and leave it while they ask the frame.
    bool LockFrame(Guard& guard);
    void UnlockFrame(Guard& guard);
    bool AskFrame(Guard& guard, const std::function<bool()>& ask);
    // With lock_ held.
    bool IsAtItsEnd();
    bool MustWait();
    void AddCount();

    void AskForSave();
    bool HasModifications();
    void WriteImage();
    Image CopyImage();
    bool IsUnchangedSince(const Image& image);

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
    bool hasTakenDeviceType_ = false;  // or tried to
    bool halfRead_ = false;

    const DWORD frameThread_ = GetCurrentThreadId();

    std::mutex lock_;  // guards those up to the blank line; imageGuard_ may be entered inside it
    ULONG lockCount_ = 0;
    ULONG frameLocks_ = 0;         // that the frame has given: one, or one for each part that had to ask
    bool unlockDeferred_ = false;  // the last count has gone, the frame's lock is held until the frame saves
    bool externallyLocked_ = false;
    bool releasing_ = false;
    bool returned_ = false;    // the release has given everything back
    std::list<Asker> askers_;  // who locks or unlocks at the frame at this moment
    EventHandle noQuestion_{EventHandle::ManualReset, true};  // nobody does, or nobody may wait for it

    // Guards those below and the reading and writing of the data set. lock_ is never taken inside it. The
    // items are written inside it and take the lock of the parameters: nobody who holds that one may call
    // this object.
    CRITICAL_SECTION imageGuard_;
    Image image_;
    ULONG lastChange_ = 0;  // counts the new images and the calls of SetDirty
    bool dirty_ = true;
    bool saveAccepted_ = false;  // by the frame, since it has saved last
    bool mustRebuild_ = false;   // building or loading failed half-way: no flag tells what has changed
};
