#include <gmock/gmock.h>

#include "platform/atl/gallery/GalleryDialog.h"
#include "platform/atl/gallery/GalleryTemplate.h"
#include "platform/com/Apartment.h"
#include "platform/com/ClassObject.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/Picture.h"
#include "platform/window/TreeViewMessages.h"
#include "platform/window/WindowTest.h"

namespace {

using testing::ElementsAre;

// A person in front of the gallery.
class GalleryTest : public WindowTest {
protected:
    GalleryTest() {
        CoInitialize(nullptr);
        EXPECT_EQ(RegisterModule(CGalleryDialog::instruments), S_OK);
    }
    ~GalleryTest() override { CoUninitialize(); }

    static void ClickMiddle(HWND window) {
        RECT client;
        GetClientRect(window, &client);
        Click(window, client.right / 2, client.bottom / 2);
    }

    // Gives a key to the dialog as its message loop does.
    static void PressInDialog(HWND dialog, UINT key, UINT modifier = 0) {
        if (modifier) KeyDown(modifier);
        KeyDown(key);
        KeyUp(key);
        if (modifier) KeyUp(modifier);
        MSG message;
        while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
            if (!IsDialogMessageW(dialog, &message)) DispatchMessageW(&message);
        }
    }
};

// Notes what reaches a window, in order with what reaches others.
class Witness {
public:
    Witness(HWND window, std::function<void(UINT message, WPARAM wParam, LPARAM lParam)> note)
        : window_(window), note_(std::move(note)) {
        SetWindowSubclass(window, &Procedure, Id(), Id());
    }
    ~Witness() { RemoveWindowSubclass(window_, &Procedure, Id()); }
    Witness(const Witness&) = delete;
    Witness& operator=(const Witness&) = delete;

private:
    std::uintptr_t Id() const { return reinterpret_cast<std::uintptr_t>(this); }
    static LRESULT Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam, std::uintptr_t,
                             std::uintptr_t reference) {
        reinterpret_cast<Witness*>(reference)->note_(message, wParam, lParam);
        return DefSubclassProc(window, message, wParam, lParam);
    }

    const HWND window_;
    const std::function<void(UINT message, WPARAM wParam, LPARAM lParam)> note_;
};

}  // namespace

TEST_F(GalleryTest, AClickMovesTheFocusBeforeItSelectsOrCommands) {
    CGalleryDialog gallery;
    ASSERT_TRUE(gallery.Create(nullptr));
    gallery.ShowWindow(SW_SHOW);
    const HWND edit = gallery.GetDlgItem(gallery::NameEdit);
    const HWND pane = gallery.GetDlgItem(gallery::TreePane);
    const HWND tree = GetWindow(GetWindow(pane, GW_CHILD), GW_CHILD);

    std::vector<std::string> seen;
    const Witness field(edit, [&](UINT message, WPARAM, LPARAM) {
        if (message == WM_KILLFOCUS) seen.push_back("field left");
    });
    const Witness treesParent(pane, [&](UINT message, WPARAM, LPARAM lParam) {
        if (message == WM_NOTIFY && reinterpret_cast<NMHDR*>(lParam)->code == TVN_SELCHANGEDW)
            seen.push_back("selected");
    });
    const Witness dialog(gallery, [&](UINT message, WPARAM wParam, LPARAM) {
        if (message == WM_COMMAND && wParam == gallery::ApplyButton) seen.push_back("command");
    });

    ClickMiddle(edit);
    Type(L"x");
    Click(tree, 70, 45);  // the item below the selected one
    EXPECT_THAT(seen, ElementsAre("field left", "selected"));
    EXPECT_EQ(GetFocus(), tree);

    seen.clear();
    ClickMiddle(edit);
    ClickMiddle(gallery.GetDlgItem(gallery::ApplyButton));
    EXPECT_THAT(seen, ElementsAre("field left", "command"));
}

TEST_F(GalleryTest, TabWalksAroundThroughAllPanesAndBack) {
    CGalleryDialog gallery;
    ASSERT_TRUE(gallery.Create(nullptr));
    gallery.ShowWindow(SW_SHOW);
    const HWND first = gallery.GetDlgItem(gallery::NameEdit);
    const auto walk = [&](UINT modifier) {
        std::vector<HWND> stops;
        SetFocus(first);
        do {
            stops.push_back(GetFocus());
            PressInDialog(gallery, VK_TAB, modifier);
        } while (GetFocus() != first && stops.size() < 100);
        return stops;
    };
    const std::vector<HWND> forwards = walk(0);
    std::vector<HWND> backwards = walk(VK_SHIFT);
    std::reverse(backwards.begin() + 1, backwards.end());
    EXPECT_EQ(forwards, backwards);

    const HWND splitter = GetWindow(gallery.GetDlgItem(gallery::TreePane), GW_CHILD);
    EXPECT_EQ(std::ranges::count_if(forwards, [&](HWND stop) { return GetParent(stop) == splitter; }), 2);
    EXPECT_TRUE(std::ranges::all_of(forwards, [](HWND stop) { return IsWindowEnabled(stop); }));
}

TEST_F(GalleryTest, AHundredGalleriesLeaveNothing) {
    const auto counts = [] {
        return std::pair(GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS),
                         GetGuiResources(GetCurrentProcess(), GR_USEROBJECTS));
    };
    const auto show = [] {
        CGalleryDialog gallery;
        ASSERT_TRUE(gallery.Create(nullptr));
        gallery.ShowWindow(SW_SHOW);
        gallery.UpdateWindow();
    };
    show();  // registers the window classes
    const auto before = counts();
    for (int i = 0; i < 100; ++i) show();
    EXPECT_EQ(counts(), before);
}
