#pragma once

#include <functional>
#include <optional>
#include <string>

#include "interfaces/PlendorSatellite.h"
#include "ui/framework/IUIController.h"

// Follows the checks that the DTM makes before somebody works on the connected actuator: whether it is the
// right one, and what values it has. Meanwhile a progress view takes the place of the pages.
class CConsistencyUploaderProxy {
public:
    // `showPages` brings the normal layout back.
    void Init(IUIController* controller, IParameterAccess* dtm, std::function<void()> showPages);
    void Release();  // cancels what runs, and forgets the DTM

    // Asks the DTM for the checks. While it says no, the pages stay.
    void RequestChecks();
    // Every notification comes here first. True when it is not for the pages.
    bool OnConsistencyUploadEvent(LONG kind, const std::wstring& payload);
    bool IsIdle() const { return state_ == State::Idle; }

private:
    enum class State { Idle, Started, Running };

    void Begin();
    void Finish();
    void OnResult(const std::wstring& result);
    void TellFailure();
    void ShowProgress(const wchar_t* textKey, std::optional<int> percent = {});

    IUIController* controller_ = nullptr;
    IParameterAccessPtr dtm_;
    std::function<void()> showPages_;
    State state_ = State::Idle;
};
