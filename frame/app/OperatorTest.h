#pragma once

#include <fstream>
#include <thread>

#include "frame/app/AppTest.h"
#include "frame/app/NotificationControl.h"
#include "frame/testing/CountThreads.h"
#include "interfaces/Instruments.h"
#include "interfaces/PlendorSatellite.h"
#include "interfaces/Plot.h"
#include "interfaces/UINotifications.h"
#include "platform/atl/AxWindow.h"
#include "platform/com/ClassObject.h"
#include "platform/com/HeldLocks.h"
#include "platform/window/ButtonMessages.h"
#include "platform/window/FileDialog.h"
#include "platform/window/MessageBox.h"
#include "platform/window/Rect.h"
#include "platform/window/StatusBarMessages.h"
#include "platform/window/SystemValues.h"
#include "platform/window/WindowTest.h"
#include "ui/actuatorcontrol/ControlTemplate.h"
#include "ui/framework/testing/FindWindows.h"

// The base of tests in which a person works with the pages of an actuator: by mouse and keys, finding things
// by what is written there. The valve, the pages' polls and answers that the actuator delays keep to the
// test's clock.
class OperatorTest : public AppTestOn<WindowTest> {
protected:
    enum Page : LONG { Offline = 2, Observe = 1000, Control = 1001, Torque = 1003, Eeprom = 1004 };

    OperatorTest() {
        // What one DTM has left behind, the next ones have to leave, too. It also brings the first thread,
        // with which a sanitizer starts its own.
        EXPECT_TRUE(session->StartNew());
        Dtm().End();
        resourcesBefore_ = ListResources();  // first, since it ends what nobody uses
        threadsBefore_ = CountThreads();
        host.onCallWithLock = [](const FrameCall& call) {
            ADD_FAILURE() << ToUtf8(call.method) << " came with a lock held";
        };
        SetFileDialogProvider([this](const FileDialogQuestion&) { return fileName; });
        SetMessageBoxProvider([](const MessageBoxQuestion& question) {
            return (question.type & MB_TYPEMASK) == MB_OK ? IDOK : IDYES;
        });
        CComObject<NotificationControl>::CreateInstance(watcher_);
        watcher_->onUpdate = [this](LONG kind, const std::wstring&) {
            (kind == UI_NOTIFY_METHOD_END ? hasEnded_ : isQuiet_) = kind == UI_NOTIFY_METHOD_END;
        };
    }
    ~OperatorTest() override {
        SetFileDialogProvider(nullptr);
        SetMessageBoxProvider(nullptr);
    }

    HostedDtm& Dtm() { return session->GetDtm(); }
    ActuatorChannel& Channel() { return session->GetChannel(); }
    Actuator& Device() { return Channel().actuator; }
    // Of the valve, in percent.
    double Position() { return ToNumber(Device().Read(0, 33)) / 10.0; }

    // --- time ---

    // Waits until the DTM has done all that it was asked for, and nobody wants more of what that has brought.
    void Settle() {
        constexpr wchar_t id[] = L"Watcher";
        EXPECT_TRUE(Dtm().Ask(&IDTMBaseServices::RegisterActiveXControl, id, id,
                              static_cast<IDtmActiveXControl*>(watcher_.GetInterfacePtr()), VARIANT_FALSE));
        do {
            isQuiet_ = true;
            hasEnded_ = false;
            // A method that does not exist ends as soon as it has its turn.
            EXPECT_TRUE(Dtm().Ask(&IMethodInteraction::QueueMethodRequest, id, L"none"));
            ASSERT_TRUE(Wait([this] { return hasEnded_; })) << "the DTM does not come to an end";
        } while (!isQuiet_);
        Dtm().Ask(&IDTMBaseServices::UnregisterActiveXControl, id, VARIANT_FALSE);
    }
    // Lets the clock go on; whatever the pages ask meanwhile is answered.
    void Pass(int seconds) {
        for (int i = 0; i < seconds; ++i) {
            Advance(1000);
            Settle();
        }
    }

    // --- pages ---

    void OpenPage(Page page) {
        EXPECT_TRUE(Wait([&] { return !(pages_[page] = session->Open(page)).empty(); })) << page;
        Settle();
    }
    bool ClosePage(Page page) { return Dtm().CloseControl(pages_[page]); }
    HWND WindowOf(Page page) { return Dtm().FindWindowOfControl(pages_[page]); }

    // --- what is seen ---

    HWND Find(Page page, const std::wstring& text) { return FindText(WindowOf(page), text); }
    static std::wstring TextOf(HWND window) { return CWindow(window).GetWindowText(); }
    // The window so many places behind the one with this label, in the order of the row.
    HWND Behind(Page page, const std::wstring& label, int places) {
        HWND window = Find(page, label);
        EXPECT_TRUE(window) << ToUtf8(label);
        while (places-- > 0) window = GetWindow(window, GW_HWNDNEXT);
        return window;
    }
    bool IsEnabled(Page page, const std::wstring& text) { return IsWindowEnabled(Find(page, text)) != FALSE; }
    // What the status bar says: its first part of the connection, its last one whatever the page has to say.
    enum StatusPart { Connection = 0, Message = 8 };
    std::wstring Status(Page page, StatusPart part) {
        HWND bar = WindowOf(page);
        RECT client{};
        GetClientRect(bar, &client);
        POINT bottom{client.right / 2, client.bottom - 5};
        ClientToScreen(bar, &bottom);
        for (HWND child = GetWindow(bar, GW_CHILD); child;) {
            RECT place;
            GetWindowRect(child, &place);
            const bool isThere = IsWindowVisible(child) && PtInRect(&place, bottom);
            if (isThere) bar = child;
            child = GetWindow(child, isThere ? GW_CHILD : GW_HWNDNEXT);
        }
        std::wstring text(static_cast<std::size_t>(SendMessageW(bar, SB_GETTEXTLENGTHW, part, 0)), L' ');
        SendMessageW(bar, SB_GETTEXTW, part, reinterpret_cast<LPARAM>(text.data()));
        return text;
    }
    bool IsChecked(Page page, const std::wstring& text) {
        return SendMessageW(Find(page, text), BM_GETCHECK, 0, 0) == BST_CHECKED;
    }
    // The text to which the toggle of this row points, or none as long as there is no value.
    std::wstring Toggle(Page page, const std::wstring& label) {
        const HWND toggle = Behind(page, label, 1);
        VARIANT_BOOL isOn = VARIANT_FALSE;
        Display<ISwitchToggle>(toggle)->GetOn(&isOn);
        if (!IsWindowVisible(toggle)) return {};
        return TextOf(Behind(page, label, isOn ? 3 : 2));
    }
    double Number(Page page, const std::wstring& label) {
        double value = -1;
        Display<ISevenSegmentAnalog>(Behind(page, label, 1))->GetValue(&value);
        return value;
    }
    template <class Interface>
    static _com_ptr_t<Interface> Display(HWND window) {
        _com_ptr_t<Interface> display;
        CAxWindow(window).QueryControl(&display);
        return display;
    }

    // --- what is done ---

    static void ClickOn(HWND window) { Click(window, 5, 5); }
    // On a button, as soon as it can be used.
    void ClickOn(Page page, const std::wstring& text) {
        EXPECT_TRUE(Wait([&] { return IsEnabled(page, text); })) << ToUtf8(text);
        ClickOn(Find(page, text));
    }
    // Goes through the navigation tree to this entry.
    void Choose(Page page, const std::wstring& label) {
        const HWND tree = FindTree(WindowOf(page));
        Click(tree, 60, 8);  // its first entry
        Press(VK_HOME);
        for (int i = 0; i < 20 && SelectedEntry(tree) != label; ++i) Press(VK_DOWN);
        EXPECT_EQ(SelectedEntry(tree), label);
    }
    static void Replace(HWND field, std::wstring_view text) {
        ClickOn(field);
        Press(VK_HOME);
        Press(VK_END, VK_SHIFT);
        Type(text);
    }
    HWND Track() { return GetDlgItem(GetParent(Find(Control, L"Stop")), PositionTrack); }
    // Sends the valve to a position.
    void GoTo(int percent) {
        if (!IsChecked(Control, L"Position enabled")) ClickOn(Control, L"Position enabled");
        ClickOn(Track());
        Press(VK_HOME);
        for (int i = 0; i < percent; ++i) Press(VK_RIGHT);
        ClickOn(Control, L"Go to:");
    }

    std::optional<std::wstring> fileName;  // what the person enters in a file dialog

    // Closes everything, after which there is no window, thread, lock or request any more.
    void ExpectNothingLeft() {
        Dtm().End();
        EXPECT_THAT(Dtm().GetControls(), testing::IsEmpty());
        EXPECT_EQ(Dtm().lockCount, 0);
        EXPECT_EQ(GetHeldLocks(), 0);
        EXPECT_EQ(Channel().GetConnectionCount(), 0u);
        // One of the threads before may have been about to end.
        Wait([this] { return CountThreads() <= threadsBefore_ && ListResources() == resourcesBefore_; });
        EXPECT_LE(CountThreads(), threadsBefore_);
        EXPECT_EQ(ListResources(), resourcesBefore_);
    }

private:
    // What else the process has now that could stay behind. Modules are there as long as somebody uses them.
    static std::string ListResources() {
        CoFreeUnusedLibraries();
        std::string text =
            std::to_string(GetGuiResources(GetCurrentProcess(), GR_USEROBJECTS)) + " windows, " +
            std::to_string(GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS)) + " drawing objects";
        std::ifstream file("/proc/self/maps");
        std::string code;  // a sanitizer may still read the files of the others
        for (std::string line; std::getline(file, line);) {
            if (line.find(" r-xp ") != line.npos) code += line;
        }
        for (const char* module :
             {"Quorvane.so", "Dravik.so", "Vintrel.so", "Harnoth.so", "Pemrith.so", "Simbrel.so"}) {
            if (code.find(module) != code.npos) text += std::string(", ") + module;
        }
        return text;
    }

    std::ptrdiff_t threadsBefore_ = 0;
    std::string resourcesBefore_;
    std::map<Page, std::wstring> pages_;  // their invoke ids
    _com_ptr_t<CComObject<NotificationControl>> watcher_;
    bool hasEnded_ = false;
    bool isQuiet_ = false;
};
