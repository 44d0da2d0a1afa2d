#include "dtm/runtime/MessageDecoupler.h"

#include <memory>
#include <utility>

#include "dtm/runtime/CatchLadder.h"
#include "platform/atl/WindowImplSafe.h"

namespace {

constexpr UINT WM_DECOUPLER_CLOSE = WM_APP + 99;     // ends the hidden window
constexpr UINT WM_DECOUPLED_MESSAGE = WM_APP + 100;  // the next piece of posted work is due

}  // namespace

class CMessageDecoupler::HiddenWindow : public CWindowImplSafe<HiddenWindow> {
public:
    explicit HiddenWindow(CMessageDecoupler* owner) : owner_(owner) {}

    void ForgetOwner() { owner_ = nullptr; }

    BOOL ProcessWindowMessage(HWND, UINT message, WPARAM, LPARAM, LRESULT& result, DWORD) override {
        if (message != WM_DECOUPLER_CLOSE && message != WM_DECOUPLED_MESSAGE) return FALSE;
        if (message == WM_DECOUPLER_CLOSE)
            SendMessage(WM_CLOSE);
        else if (owner_)
            owner_->RunNext();
        result = 1;
        return TRUE;
    }

    void OnFinalMessage(HWND) override {
        const std::unique_ptr<HiddenWindow> self(this);
        if (owner_) owner_->WindowClosed();
    }

private:
    CMessageDecoupler* owner_;
};

CMessageDecoupler::~CMessageDecoupler() {
    if (!hiddenWindow_) return;
    hiddenWindow_->ForgetOwner();
    hiddenWindow_->DestroyWindow();
}

bool CMessageDecoupler::CreateHiddenWindow(std::function<void()> released) {
    auto hiddenWindow = std::make_unique<HiddenWindow>(this);
    const HWND window = hiddenWindow->Create(nullptr);
    if (!window) return false;
    hiddenWindow_ = hiddenWindow.release();
    released_ = std::move(released);
    std::lock_guard lock(lock_);
    window_ = window;
    return true;
}

bool CMessageDecoupler::PostMessage(std::function<void()> work) {
    std::lock_guard lock(lock_);
    if (!PostMessageW(window_, WM_DECOUPLED_MESSAGE, 0, 0)) return false;
    work_.push_back(std::move(work));
    return true;
}

bool CMessageDecoupler::PostReleaseMessage() {
    std::lock_guard lock(lock_);
    return PostMessageW(window_, WM_DECOUPLER_CLOSE, 0, 0);
}

void CMessageDecoupler::RunNext() {
    std::function<void()> work;
    {
        std::lock_guard lock(lock_);
        if (work_.empty()) return;
        work = std::move(work_.front());
        work_.pop_front();
    }
    LogFailures(L"", work);  // may destroy this object
}

void CMessageDecoupler::WindowClosed() {
    hiddenWindow_ = nullptr;
    std::deque<std::function<void()>> dropped;
    {
        std::lock_guard lock(lock_);
        window_ = nullptr;
        dropped.swap(work_);
    }
    dropped.clear();
    if (const auto released = std::move(released_)) released();  // may destroy this object
}
