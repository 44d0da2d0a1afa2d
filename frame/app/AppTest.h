#pragma once

#include <filesystem>
#include <gmock/gmock.h>

#include "frame/app/ActuatorSession.h"
#include "frame/app/Installation.h"
#include "interfaces/Quorvane.h"
#include "platform/system/Path.h"
#include "platform/system/Text.h"

// What tests with the installed DTM of the actuators on a simulated one stand on.
template <class Base>
class AppTestOn : public Base {
protected:
    using Transfer = ActuatorSession::Transfer;

    AppTestOn() {
        std::filesystem::remove_all(nativeFolder);
        InstallModules();
        session.emplace(host, dtmCoreProgId, L"Valve 12", FromNativePath(nativeFolder));
        session->onMessage = [this](const std::wstring& text) { messages.push_back(ToUtf8(text)); };
    }
    ~AppTestOn() override {
        session->onChange = nullptr;  // of the test, which has ended
        session->GetChannel().onRequest = nullptr;
        session->GetDtm().End();
        session.reset();
        std::filesystem::remove_all(nativeFolder);
    }

    bool Wait(const std::function<bool()>& done) { return host.RunUntil(done, 30000); }
    bool Run(Transfer transfer) {
        return session->Request(transfer) &&
               Wait([this] { return session->GetTransfer() == Transfer::None; }) &&
               session->HasTransferSucceeded();
    }

    const std::string nativeFolder =
        testing::TempDir() + "app " + testing::UnitTest::GetInstance()->current_test_info()->name();
    Host host;
    std::optional<ActuatorSession> session;
    std::vector<std::string> messages;
};

using AppTest = AppTestOn<testing::Test>;
