/*
 * Runs message boxes by queued keys and compares the button they return, on the test's thread and
 * on a worker. The fixture's provider leaves each question open, which brings up the real dialog;
 * one test removes it to reach the answer given without a user.
 */
#include "platform/window/MessageBox.h"

#include <gmock/gmock.h>
#include <thread>

#include "platform/system/DebugOutput.h"
#include "platform/window/WindowTest.h"

namespace {

class MessageBoxTest : public WindowTest {
protected:
    // Boxes are shown in memory.
    MessageBoxTest() {
        SetMessageBoxProvider([](const MessageBoxQuestion&) { return std::nullopt; });
    }
    // The provider is shared by the whole process and would otherwise outlast the test.
    ~MessageBoxTest() override { SetMessageBoxProvider(nullptr); }
};

TEST_F(MessageBoxTest, KeysAnswer) {
    // Retry/Cancel has no third button, so MB_DEFBUTTON3 settles on the last one. In the Tab case
    // the focus starts on No and moves to Cancel.
    const struct {
        UINT type;
        std::vector<UINT> keys;
        int answer;
    } cases[] = {
        {MB_OK, {VK_RETURN}, IDOK},
        {MB_OK, {VK_ESCAPE}, IDOK},
        {MB_OKCANCEL, {VK_ESCAPE}, IDCANCEL},
        {MB_YESNO | MB_ICONQUESTION, {VK_ESCAPE, VK_RETURN}, IDYES},  // Escape means nothing there
        {MB_YESNOCANCEL | MB_DEFBUTTON2, {VK_RETURN}, IDNO},
        {MB_YESNOCANCEL | MB_DEFBUTTON2 | MB_ICONERROR, {VK_TAB, VK_RETURN}, IDCANCEL},
        {MB_RETRYCANCEL | MB_DEFBUTTON3, {VK_RETURN}, IDCANCEL},
        {MB_ABORTRETRYIGNORE, {VK_RIGHT, VK_RIGHT, VK_RETURN}, IDIGNORE},
    };
    for (const auto& item : cases) {
        TestWindow frame({.rect = {0, 0, 300, 200}});
        // Queued first, since MessageBoxW returns only once the box is answered.
        for (const UINT key : item.keys) KeyDown(key), KeyUp(key);
        EXPECT_EQ(MessageBoxW(frame, L"Overwrite the settings?", L"Actuator", item.type), item.answer)
            << item.type;
    }
}

TEST_F(MessageBoxTest, AWorkerWaitsForItsAnswer) {
    int answer = 0;
    std::thread worker([&] {
        KeyDown(VK_RETURN);
        answer = MessageBoxW(nullptr, L"Actuator is busy", L"Message", MB_OK);
    });
    // This thread takes no messages while it waits, so the worker has to run its box by itself.
    worker.join();
    EXPECT_EQ(answer, IDOK);
}

TEST_F(MessageBoxTest, WithoutUsersTheMostCarefulAnswerIsGivenAndLogged) {
    SetMessageBoxProvider(nullptr);
    std::wstring log;
    SetDebugOutput([&](const std::wstring& text) { log += text; });
    const std::pair<UINT, int> cases[] = {
        {MB_OK, IDOK},
        {MB_OKCANCEL, IDCANCEL},
        {MB_ABORTRETRYIGNORE, IDABORT},
        {MB_YESNOCANCEL, IDCANCEL},
        {MB_YESNO, IDNO},
        {MB_RETRYCANCEL, IDCANCEL},
        {7, 0},
    };
    for (const auto& [type, answer] : cases) {
        log.clear();
        EXPECT_EQ(MessageBoxW(nullptr, L"Write to the device?", L"Service", type), answer) << type;
        EXPECT_EQ(log.find(L"Write to the device?") != std::wstring::npos, answer != 0);
    }
    // The sink refers to the local `log` and must be gone before it.
    SetDebugOutput(nullptr);
}

}  // namespace
