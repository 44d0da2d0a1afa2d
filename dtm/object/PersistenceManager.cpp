#include "dtm/object/PersistenceManager.h"

#include "dtm/documents/DeviceType.h"
#include "dtm/object/IContainerServices.h"
#include "dtm/object/IDTMStatus.h"
#include "dtm/object/IInternalPersistenceAdapter.h"
#include "dtm/runtime/AutoLock.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/IDTMNotification.h"
#include "dtm/runtime/Logger.h"

namespace {

constexpr wchar_t marker[] = L"786733B6-1A38-4008-8279-35199C31106C";
constexpr DWORD currentVersion = 4;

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

bool CPersistenceManager::HoldsLock() {
    Threading::CScopedLock lock(&lockGuard_);
    return lockCount_ > 0 && !externallyLocked_;
}

bool CPersistenceManager::Lock() {
    Threading::CScopedLock lock(&lockGuard_);
    const DtmState state = status_->GetState();
    if (state == DtmState::Destroyed || state == DtmState::Zombie) return false;
    if (unlockDeferred_) {
        unlockDeferred_ = false;
        return true;
    }
    if (lockCount_ == 0 && !containerServices_->LockDataSet()) return false;
    ++lockCount_;
    return true;
}

void CPersistenceManager::Unlock() {
    Threading::CScopedLock lock(&lockGuard_);
    if (lockCount_ == 0) return;
    if (lockCount_ > 1) {
        --lockCount_;
    } else if (!IsDirty()) {
        ExecuteUnlock();
    } else {
        unlockDeferred_ = true;
        notification_->SignalSaveRequest();
    }
}

void CPersistenceManager::ExecuteUnlock() {
    --lockCount_;
    unlockDeferred_ = false;
    UnlockFrame();
}

void CPersistenceManager::ReturnFrameLock() {
    Threading::CScopedLock lock(&lockGuard_);
    if (lockCount_ == 0) return;
    lockCount_ = 0;
    unlockDeferred_ = false;
    UnlockFrame();
}

void CPersistenceManager::UnlockFrame() {
    if (containerServices_->UnlockDataSet()) return;
    notification_->SignalError(
        CBaseException(FormatSourceLocation(), ErrorCode::DataSetNotUnlocked).GetErrorText());
}

void CPersistenceManager::SetExternallyLocked(bool locked) {
    Threading::CScopedLock lock(&lockGuard_);
    externallyLocked_ = locked;
}

bool CPersistenceManager::HasModifications() {
    if (mustRebuild_ || adapter_->IsModified() || repository_.IsModified()) return true;
    for (IPersistence* item : items_) {
        if (item->IsModified()) return true;
    }
    return false;
}

void CPersistenceManager::Publish(bool notifyFrame, bool force) {
    if (notifyFrame && !HoldsLock()) {
        GetLogger().Log(LogLevel::Error, status_->GetTag(), L"CPersistenceManager::Publish()",
                        L"Publish was called without having a lock!");
        return;
    }
    {
        CAutoLock lock(imageGuard_);
        if (force || HasModifications()) {
            WriteImage();
        } else if (!dirty_) {
            return;
        }
    }
    if (notifyFrame) notification_->SignalSaveRequest();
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
    dirty_ = true;
    mustRebuild_ = false;
}

void CPersistenceManager::WriteToStream(IStream* stream, bool clearDirty) {
    const bool wasDirty = IsDirty();
    FireDataSetEvent(DataSetEvent::BeginExport);
    CBaseException failure;
    try {
        const IStreamPtr saved = CopyImageTo(stream, clearDirty);
        if (wasDirty && clearDirty) notification_->SignalParameterChanged();
        Threading::CScopedLock lock(&lockGuard_);
        // What was published meanwhile has a save of its own to wait for.
        if (unlockDeferred_ && IsPresentImage(saved)) ExecuteUnlock();
    } catch (...) {
        failure = GetCaughtException();
    }
    FireDataSetEvent(DataSetEvent::EndExport);
    if (failure.IsSet()) throw failure;
}

IStreamPtr CPersistenceManager::CopyImageTo(IStream* stream, bool clearDirty) {
    CAutoLock lock(imageGuard_);
    if (mustRebuild_ && image_.size == 0) {
        throw CBaseException(FormatSourceLocation(), ErrorCode::StreamError,
                             L"The data set could not be built");
    }
    // The frame's stream may let the frame call back and publish while it writes.
    const Image image = image_;
    CStreamWrapper(image.stream).ResetSeekPointer();
    CopyStreamData(image.stream, stream, image.size);
    if (clearDirty && IsPresentImage(image.stream)) dirty_ = false;
    return image.stream;
}

bool CPersistenceManager::IsPresentImage(const IStreamPtr& stream) {
    CAutoLock lock(imageGuard_);
    return stream == image_.stream;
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
    FireDataSetEvent(DataSetEvent::BeginImport);

    CAutoLock lock(imageGuard_);
    dirty_ = !isFirst;
    mustRebuild_ = true;
    ReadDataSetValues(in, header, deviceType);
    ReadItems(in, header);

    const auto size = static_cast<ULONG>(in.GetSize() - start);
    in.RestoreSeekPointer();
    const IStreamPtr copy = CStreamWrapper::CreateMemoryStream();
    CopyStreamData(stream, copy, size);
    image_ = {copy, size};
    mustRebuild_ = false;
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
    callback_->Callback_SetDeviceType(deviceType);
    return true;
}

void CPersistenceManager::ReadDataSetValues(CStreamWrapper& stream, const Header& header,
                                            CDeviceType& deviceType) {
    adapter_->SetDeviceType(deviceType);
    if (header.version >= 2) adapter_->SetDataSetState(static_cast<LONG>(stream.ReadDWORD()));
    if (header.version >= 3) adapter_->SetModifiedInDevice(stream.ReadDWORD() != 0);
    if (header.version >= 4) repository_.Load(stream);
    adapter_->ClearModified();
}

void CPersistenceManager::ReadItems(CStreamWrapper& stream, const Header& header) {
    DWORD number = 0;
    for (IPersistence* item : items_) {
        if (header.version > 0 && ++number > header.count) break;
        item->LoadFromXML(stream.ReadString());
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
}

ULONG CPersistenceManager::GetImageSize() {
    CAutoLock lock(imageGuard_);
    return image_.size;
}

void CPersistenceManager::FireDataSetEvent(DataSetEvent event) {
    LogFailures(status_->GetTag(), [&] { callback_->Callback_OnDataSetEvent(event); });
}
