#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "frame/ActuatorChannel.h"
#include "frame/Host.h"
#include "frame/app/UserDialogs.h"

// One actuator of a host's project: its DTM, which is driven through its interfaces only, and the simulated
// actuator behind it. It does not know how it is shown. Whoever shows it sets the functions below; they are
// called on the host's thread, often in the middle of a call of the DTM, so they call the DTM from posted
// work only.
class ActuatorSession {
public:
    static constexpr wchar_t deviceType[] = L"TALVEX DP_V1 Device";

    struct Progress {
        std::wstring title;
        int percent = 0;
        bool isShown = false;
    };
    enum class Transfer { None, Upload, Download };

    // A new DTM of that ProgID, not started yet. Its files go into the folder, which is made.
    ActuatorSession(Host& host, const std::wstring& progId, std::wstring tag, std::wstring folder);
    ~ActuatorSession();

    std::function<void(const std::wstring& text)> onMessage;  // of the DTM, and about its files
    std::function<void(const Progress&)> onProgress;
    std::function<void()> onChange;  // what can be asked below

    Host& GetHost() { return host_; }
    HostedDtm& GetDtm() { return dtm_; }
    ActuatorChannel& GetChannel() { return *channel_; }
    UserDialogs& GetDialogs() { return dialogs_; }
    const std::wstring& GetTag() const { return dtm_.SystemTag(); }
    std::wstring GetPath(const std::wstring& fileName) const { return folder_ + L"\\" + fileName; }

    // --- the stored data set ---

    // Each answers whether the DTM, and for the last two the file, allowed it.
    bool StartNew(const std::wstring& deviceType = ActuatorSession::deviceType);
    bool Load();
    bool Save();
    bool HasDataSet() const;  // that can be loaded
    bool IsModified() const;
    // Also when the DTM asks for it, at the latest while it is released.
    bool savesOnRequest = true;

    // --- the device; what is accepted goes on by itself ---

    bool Connect();
    bool Disconnect();
    bool IsConnected() const { return connection_ != Connection::None; }

    // One at a time.
    bool Request(Transfer transfer);
    Transfer GetTransfer() const { return transfer_; }
    bool HasTransferSucceeded() const { return hasTransferSucceeded_; }  // the last one
    // "Download failed", until one succeeds: the actuator may have a part of it.
    const std::wstring& GetFailure() const { return failure_; }

    // --- the functions ---

    struct Function : DtmFunction {
        std::wstring obstacle;  // why it cannot be opened; empty when it can
    };
    std::vector<Function> GetFunctions() const;
    // The page's invoke id; empty when the DTM or the page has refused.
    std::wstring Open(LONG functionId);

private:
    enum class Connection { None, Connected, Releasing };

    // Posted work, unless this object has gone before its turn.
    void Later(std::function<void()> work);
    void Tell(const std::wstring& text) const;
    void TellChange() const;
    void FinishTransfer(const FrameCall& call);
    void FinishDisconnecting();
    void Print(const std::wstring& functionCall);

    Host& host_;
    const std::wstring folder_;
    HostedDtm& dtm_;
    const ActuatorChannelPtr channel_;
    UserDialogs dialogs_;
    Connection connection_ = Connection::None;
    Transfer transfer_ = Transfer::None;
    bool hasTransferSucceeded_ = false;
    bool isFileOld_ = false;        // the last save has not reached it, though the DTM takes it for done
    bool isActuatorKnown_ = false;  // a transfer has succeeded since it was connected
    std::wstring failure_;
    int lastInvoke_ = 0;
    std::shared_ptr<void> lifetime_ = std::make_shared<char>();
};
