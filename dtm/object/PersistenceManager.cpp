#include "dtm/object/PersistenceManager.h"

#include <algorithm>
#include <utility>

#include "dtm/documents/DeviceType.h"
#include "dtm/object/IContainerServices.h"
#include "dtm/object/IDTMStatus.h"
#include "dtm/object/IInternalPersistenceAdapter.h"
#include "dtm/runtime/AutoLock.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/IDTMNotification.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/LogicalThreadLock.h"
#include "platform/com/Apartment.h"
#include "platform/system/Clock.h"

namespace {

constexpr wchar_t marker[] = L"786733B6-1A38-4008-8279-35199C31106C";
constexpr DWORD currentVersion = 4;
constexpr DWORD frameThreadPatience = 1000;  // milliseconds

}  // namespace

CPersistenceManager::CPersistenceManager() : image_{CStreamWrapper::CreateMemoryStream()} {}

CPersistenceManager::~CPersistenceManager() {
    if (lockCount_ > 0) {
        GetLogger().Log(LogLevel::Error, {}, FormatSourceLocation(), L"Missing UnlockDataSet!");
    }
}

void CPersistenceManager::SetCollaborators(IDTMStatus* status, IDTMNotification* notification,
                                           IContainerServices* containerServices, IDTMBaseCallback* callback,
                                           IInternalPersistenceAdapter* adapter) {
    status_ = status;
    notification_ = notification;
    containerServices_ = containerServices;
    callback_ = callback;
    adapter_ = adapter;
}

void CPersistenceManager::AddItem(IPersistence* item) {
    items_.push_back(item);
}

void CPersistenceManager::TakeDeviceType(CDeviceType& deviceType) {
    if (std::exchange(hasTakenDeviceType_, true)) {
        items_.clear();
        adapter_->RemoveFunctions();
    }
    callback_->Callback_SetDeviceType(deviceType);
}

// --- The lock ---

bool CPersistenceManager::HoldsLock() {
    const Guard guard(lock_);
    return lockCount_ > 0 && !externallyLocked_;
}

bool CPersistenceManager::IsAtItsEnd() {
    const DtmState state = status_->GetState();
    return returned_ || state == DtmState::Destroyed || state == DtmState::Zombie;
}

// Somebody else asks the frame, and does not wait for the caller.
bool CPersistenceManager::MustWait() {
    const DWORD thread = GetCurrentThreadId();
    const GUID logicalThread = GetCurrentLogicalThreadId();
    return !askers_.empty() && std::ranges::none_of(askers_, [&](const Asker& asker) {
        return asker.thread == thread || asker.logicalThread == logicalThread;
    });
}

// A lock that was to be given back serves again.
void CPersistenceManager::AddCount() {
    if (!std::exchange(unlockDeferred_, false)) ++lockCount_;
}

bool CPersistenceManager::Lock() {
    const bool isFrameThread = GetCurrentThreadId() == frameThread_;
    const DWORD start = GetTickCount();
    Guard guard(lock_);
    while (!IsAtItsEnd()) {
        if (lockCount_ > 0) return AddCount(), true;
        // A release waits for nobody, since it has to save.
        if (!MustWait() || (releasing_ && isFrameThread)) return LockFrame(guard);
        const DWORD passed = GetTickCount() - start;
        if (releasing_ || (isFrameThread && passed >= frameThreadPatience)) return false;
        guard.unlock();
        const HANDLE handle = noQuestion_.Get();
        DWORD index = 0;
        const DWORD patience = isFrameThread ? frameThreadPatience - passed : INFINITE;
        if (CoWaitForMultipleHandles(0, patience, 1, &handle, &index) != S_OK) return false;
        guard.lock();
    }
    return false;
}

bool CPersistenceManager::LockForChange() {
    if (!Lock()) return false;
    if (HoldsLock()) return true;
    Unlock();
    return false;
}

bool CPersistenceManager::LockFrame(Guard& guard) {
    IFdtContainerPtr frame;
    const bool given = AskFrame(guard, [&] {
        frame = containerServices_->GetContainer();
        return containerServices_->LockDataSet();
    });
    if (IsAtItsEnd()) {
        // The frame has released the DTM meanwhile, which can no longer reach it in the usual way.
        const auto giveBack = [&] {
            VARIANT_BOOL unlocked = VARIANT_FALSE;
            LogFailures(status_->GetTag(),
                        [&] { frame->UnlockDataSet(_bstr_t(status_->GetSystemTag()).GetBSTR(), &unlocked); });
            return unlocked == VARIANT_TRUE;
        };
        if (given) AskFrame(guard, giveBack);
        return false;
    }
    if (given) ++frameLocks_;
    // A frame that refuses may have given its lock to somebody who has asked in the middle of the question.
    if (!given && lockCount_ == 0) return false;
    AddCount();
    return true;
}

void CPersistenceManager::Unlock() {
    Guard guard(lock_);
    if (lockCount_ == 0) return;
    if (lockCount_ > 1) {
        --lockCount_;
    } else if (!IsDirty()) {
        UnlockFrame(guard);
    } else {
        unlockDeferred_ = true;
        guard.unlock();
        AskForSave();
    }
}

void CPersistenceManager::UnlockFrame(Guard& guard) {
    lockCount_ = 0;
    unlockDeferred_ = false;
    if (frameLocks_ == 0) return;
    bool unlocked = false;
    // What is given or taken back in the middle of these calls is not ours.
    for (ULONG count = frameLocks_; count > 0 && frameLocks_ > 0; --count) {
        --frameLocks_;
        if (AskFrame(guard, [this] { return containerServices_->UnlockDataSet(); })) unlocked = true;
    }
    if (unlocked) return;
    guard.unlock();
    notification_->SignalError(
        CBaseException(FormatSourceLocation(), ErrorCode::DataSetNotUnlocked).GetErrorText());
    guard.lock();
}

bool CPersistenceManager::AskFrame(Guard& guard, const std::function<bool()>& ask) {
    const auto asker = askers_.insert(askers_.end(), {GetCurrentThreadId(), GetCurrentLogicalThreadId()});
    if (!releasing_) noQuestion_.Reset();
    guard.unlock();
    const bool answer = ask();
    guard.lock();
    askers_.erase(asker);
    if (askers_.empty()) noQuestion_.Set();
    return answer;
}

void CPersistenceManager::BeginRelease() {
    const Guard guard(lock_);
    releasing_ = true;
    noQuestion_.Set();
}

void CPersistenceManager::EndRelease() {
    const Guard guard(lock_);
    releasing_ = false;
    returned_ = false;
    if (!askers_.empty()) noQuestion_.Reset();
}

void CPersistenceManager::ReturnFrameLock() {
    Guard guard(lock_);
    returned_ = true;
    UnlockFrame(guard);
}

void CPersistenceManager::SetExternallyLocked(bool locked) {
    const Guard guard(lock_);
    externallyLocked_ = locked;
}

bool CPersistenceManager::IsExternallyLocked() {
    const Guard guard(lock_);
    return externallyLocked_;
}

// --- The bytes ---

bool CPersistenceManager::HasModifications() {
    if (mustRebuild_ || adapter_->IsModified() || repository_.IsModified()) return true;
    for (IPersistence* item : items_) {
        if (item->IsModified()) return true;
    }
    return false;
}

bool CPersistenceManager::Publish(const Publishing& how) {
    if (how.notifyFrame && !HoldsLock()) {
        GetLogger().Log(LogLevel::Error, status_->GetTag(), L"CPersistenceManager::Publish()",
                        L"Publish was called without having a lock!");
        return false;
    }
    {
        CAutoLock lock(imageGuard_);
        if (how.force || HasModifications()) {
            WriteImage();
        } else if (!dirty_) {
            return true;
        }
    }
    if (how.notifyFrame) AskForSave();
    return true;
}

void CPersistenceManager::AskForSave() {
    if (!notification_->SignalSaveRequest()) return;
    CAutoLock lock(imageGuard_);
    saveAccepted_ = dirty_;
}

bool CPersistenceManager::IsSaveExpected() {
    CAutoLock lock(imageGuard_);
    return dirty_ && saveAccepted_;
}

void CPersistenceManager::WriteImage() {
    const IStreamPtr stream = CStreamWrapper::CreateMemoryStream();
    CStreamWrapper out(stream);
    mustRebuild_ = true;

    // Another thread may change a value at any moment. Each is marked as written before it is read, so such a
    // change is either in these bytes or counts for the next ones.
    out.WriteString(marker);
    out.WriteDWORD(currentVersion);
    out.WriteDWORD(static_cast<DWORD>(items_.size()));
    adapter_->ClearModified();
    out.WriteString(adapter_->GetDeviceTypeXML());
    out.WriteDWORD(static_cast<DWORD>(adapter_->GetDataSetState()));
    out.WriteDWORD(adapter_->GetModifiedInDevice() ? 1 : 0);
    repository_.ClearModified();
    repository_.Save(out);
    for (IPersistence* item : items_) {
        item->ClearModified();
        out.WriteString(item->WriteToXML());
    }

    image_ = {stream, static_cast<ULONG>(out.GetSize())};
    SetDirty();
    mustRebuild_ = false;
}

void CPersistenceManager::WriteToStream(IStream* stream, bool clearDirty) {
    const bool wasDirty = IsDirty();
    FireDataSetEvent(DataSetEvent::BeginExport);
    CBaseException failure;
    try {
        // The frame's stream may let the frame call back, and another thread publish, while it writes.
        const Image saved = CopyImage();
        CopyStreamData(saved.stream, stream, saved.size);
        if (clearDirty) {
            CAutoLock lock(imageGuard_);
            if (IsUnchangedSince(saved)) dirty_ = saveAccepted_ = false;
        }
        if (wasDirty && clearDirty) notification_->SignalParameterChanged();
        Guard guard(lock_);
        // What has changed meanwhile has a save of its own to wait for.
        if (unlockDeferred_ && IsUnchangedSince(saved)) UnlockFrame(guard);
    } catch (...) {
        failure = GetCaughtException();
    }
    FireDataSetEvent(DataSetEvent::EndExport);
    if (failure.IsSet()) throw failure;
}

CPersistenceManager::Image CPersistenceManager::CopyImage() {
    CAutoLock lock(imageGuard_);
    if (mustRebuild_ && image_.size == 0) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::StreamError,
                             L"The data set could not be built");
    }
    const Image copy{CStreamWrapper::CreateMemoryStream(), image_.size, lastChange_};
    CStreamWrapper(image_.stream).ResetSeekPointer();
    CopyStreamData(image_.stream, copy.stream, copy.size);
    CStreamWrapper(copy.stream).ResetSeekPointer();
    return copy;
}

bool CPersistenceManager::IsUnchangedSince(const Image& image) {
    CAutoLock lock(imageGuard_);
    return image.change == lastChange_;
}

void CPersistenceManager::ReadFromStream(IStream* stream) {
    CBaseException failure;
    try {
        HandleReadStream(stream);
    } catch (...) {
        failure = GetCaughtException();
    }
    FireDataSetEvent(DataSetEvent::EndImport);
    if (failure.IsSet()) throw failure;
}

void CPersistenceManager::HandleReadStream(IStream* stream) {
    CStreamWrapper in(stream);
    in.FindInitialReadPosition();
    const ULONGLONG start = in.GetSize();

    const Header header = ReadHeader(in);
    CDeviceType deviceType;
    deviceType.LoadFromXML(in.ReadString());
    if (!callback_->Callback_AcceptDeviceType(deviceType)) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::DeviceTypeNotSupported);
    }
    const bool isFirst = ApplyLoadedDeviceType(deviceType);
    halfRead_ = true;
    FireDataSetEvent(DataSetEvent::BeginImport);

    CAutoLock lock(imageGuard_);
    dirty_ = !isFirst;
    mustRebuild_ = true;
    ReadDataSetValues(in, header, deviceType);
    ReadItems(in, header);
    // An item that is damaged may have set the data set's state. What is stored stays as it is all the same.
    adapter_->ClearModified();

    const auto size = static_cast<ULONG>(in.GetSize() - start);
    in.RestoreSeekPointer();
    const IStreamPtr copy = CStreamWrapper::CreateMemoryStream();
    CopyStreamData(stream, copy, size);
    image_ = {copy, size};
    mustRebuild_ = false;
    halfRead_ = false;
}

// Stores the start of the data set as the position to return to.
CPersistenceManager::Header CPersistenceManager::ReadHeader(CStreamWrapper& stream) {
    Header header;
    stream.StoreSeekPointer();
    std::wstring text;
    try {
        text = stream.ReadString();
    } catch (...) {
        // An old data set begins with other bytes, which need not be a text at all.
    }
    if (text == marker) {
        header.version = stream.ReadDWORD();
        header.count = stream.ReadDWORD();
    } else {
        stream.RestoreSeekPointer();
    }
    return header;
}

// True when the DTM had no device type yet and has taken this one.
bool CPersistenceManager::ApplyLoadedDeviceType(CDeviceType& deviceType) {
    if (!adapter_->HasNoDeviceType()) return false;
    if (status_->GetState() == DtmState::Zombie) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::OperationRejected,
                             L"Reload in state Zombie not allowed!");
    }
    TakeDeviceType(deviceType);
    return true;
}

void CPersistenceManager::ReadDataSetValues(CStreamWrapper& stream, const Header& header,
                                            CDeviceType& deviceType) {
    adapter_->SetDeviceType(deviceType);
    if (header.version >= 2) adapter_->SetDataSetState(static_cast<LONG>(stream.ReadDWORD()));
    if (header.version >= 3) adapter_->SetModifiedInDevice(stream.ReadDWORD() != 0);
    if (header.version >= 4) repository_.Load(stream);
}

void CPersistenceManager::ReadItems(CStreamWrapper& stream, const Header& header) {
    DWORD number = 0;
    for (IPersistence* item : items_) {
        if (header.version > 0 && ++number > header.count) break;
        const ULONGLONG start = stream.GetSize();
        const std::wstring text = stream.ReadString();
        // At the end of a stream a text is empty. From version 1 on the header tells that there is one.
        if (header.version > 0 && stream.GetSize() == start) {
            throw CBaseException(FormatSourceLocation(), ErrorCode::StreamError, L"An item is missing");
        }
        item->LoadFromXML(text);
        item->ClearModified();
    }
}

LONG CPersistenceManager::IsDirty() {
    CAutoLock lock(imageGuard_);
    return dirty_ || mustRebuild_ ? 1 : 0;
}

void CPersistenceManager::SetDirty() {
    CAutoLock lock(imageGuard_);
    dirty_ = true;
    ++lastChange_;
}

ULONG CPersistenceManager::GetImageSize() {
    CAutoLock lock(imageGuard_);
    return image_.size;
}

void CPersistenceManager::FireDataSetEvent(DataSetEvent event) {
    LogFailures(status_->GetTag(), [&] { callback_->Callback_OnDataSetEvent(event); });
}
