// People who click and type wherever they like, on all pages, while the plant does what it likes. The same
// seed does the same.

#include <random>

#include "frame/app/OperatorTest.h"

namespace {

constexpr int acts = 1500;

class RandomOperator : public OperatorTest, public testing::WithParamInterface<unsigned> {
protected:
    RandomOperator() {
        SetFileDialogProvider([this](const FileDialogQuestion&) {
            ActMeanwhile();
            return Chance(50) ? session->GetPath(L"File " + std::to_wstring(Pick(3))) : L"";
        });
        SetMessageBoxProvider([this](const MessageBoxQuestion& question) {
            ActMeanwhile();
            switch (question.type & MB_TYPEMASK) {
                case MB_OK: return IDOK;
                case MB_OKCANCEL: return Chance(50) ? IDOK : IDCANCEL;
                default: return Chance(50) ? IDYES : IDNO;
            }
        });
        Channel().onRequest = [this](DeviceRequest& request) {
            if (answersToLose_ == 0) return;
            --answersToLose_;
            request.communicationError = L"timeout";
        };
    }

    int Pick(int count) { return std::uniform_int_distribution(0, count - 1)(random_); }
    bool Chance(int percent) { return Pick(100) < percent; }

    void Act() {
        const std::vector<std::wstring> pages = Dtm().GetControls();
        if (pages.empty() || Chance(8)) return OpenSomething();
        const std::wstring& page = pages[static_cast<std::size_t>(Pick(static_cast<int>(pages.size())))];
        switch (Pick(20)) {
            case 0: Dtm().CloseControl(page); return;
            case 1: ActAsPlant(); return;
            case 2: Advance(static_cast<DWORD>(Pick(8000))); return;
            case 3: session->Request(Chance(50) ? Transfer::Upload : Transfer::Download); return;
            case 4: {
                const RECT place{0, 0, 300 + Pick(1000), 200 + Pick(800)};
                MoveWindow(Dtm().FindWindowOfControl(page), 0, 0, place.right, place.bottom, TRUE);
                return;
            }
            case 5: TurnWheel(SomeWindow(page), 3, 3, Pick(7) - 3); return;
            case 6:
            case 7: Type(std::to_wstring(Pick(200))); return;
            case 8:
            case 9: {
                constexpr UINT keys[] = {VK_TAB,  VK_RETURN, VK_ESCAPE, VK_SPACE, VK_UP,
                                         VK_DOWN, VK_BACK,   VK_HOME,   VK_RIGHT, VK_NEXT};
                Press(keys[Pick(std::size(keys))], Chance(10) ? VK_SHIFT : 0);
                return;
            }
            default: {
                const HWND window = SomeWindow(page);
                RECT client{};
                GetClientRect(window, &client);
                Click(window, Pick(std::max<int>(client.right, 1)), Pick(std::max<int>(client.bottom, 1)));
                return;
            }
        }
    }

private:
    // The program goes on behind a dialog.
    void ActMeanwhile() {
        if (depth_ == 2 || Chance(50)) return;
        ++depth_;
        Act();
        --depth_;
    }
    void OpenSomething() {
        constexpr Page functions[] = {Offline, Observe, Control, Torque, Eeprom};
        session->Open(functions[Pick(std::size(functions))]);
    }
    void ActAsPlant() {
        constexpr Actuator::Selector selectors[] = {Actuator::Selector::Local, Actuator::Selector::Remote};
        constexpr BYTE types[] = {5, 8, 17, 20};
        constexpr const char* cards[] = {"VORT 1.22", "VORT 1.23", "VORT 1.42"};
        switch (Pick(9)) {
            case 0: Channel().SetBusCut(true); return;
            case 1: Device().SetSelector(selectors[Pick(2)]); return;
            case 2: Device().SetJammed(Chance(30)); return;
            case 3: Device().SetRelay(1 + Pick(4), Chance(50)); return;
            case 4: session->Disconnect(); return;
            case 5: Device().SetType(types[Pick(4)]); return;
            case 6: Device().SetCard(cards[Pick(3)]); return;
            case 7: answersToLose_ = 1 + Pick(3); return;
            default:
                Channel().SetBusCut(false);
                session->Connect();
                return;
        }
    }
    // One that a person sees on this page, most often one that can be used.
    HWND SomeWindow(const std::wstring& page) {
        HWND window = Dtm().FindWindowOfControl(page);
        while (true) {
            std::vector<HWND> children;
            for (HWND child = GetWindow(window, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT)) {
                const bool isUsable =
                    IsWindowEnabled(child) && !(SendMessageW(child, WM_GETDLGCODE, 0, 0) & DLGC_STATIC);
                if (IsWindowVisible(child) && (isUsable || Chance(5))) children.push_back(child);
            }
            if (children.empty()) return window;
            window = children[static_cast<std::size_t>(Pick(static_cast<int>(children.size())))];
        }
    }

    std::mt19937 random_{GetParam()};
    int depth_ = 0;
    std::atomic<int> answersToLose_ = 0;
};

}  // namespace

TEST_P(RandomOperator, LeavesNothingBehind) {
    ASSERT_TRUE(session->StartNew());
    ASSERT_TRUE(session->Connect());
    for (int i = 0; i < acts; ++i) {
        Act();
        host.RunFor(static_cast<DWORD>(Pick(3)));
    }
    Channel().SetBusCut(false);
    ExpectNothingLeft();
}

INSTANTIATE_TEST_SUITE_P(Seeds, RandomOperator, testing::Values(1, 2, 3));
