#pragma once

#include <string>

#include "dtm/runtime/ComApartment.h"
#include "interfaces/UserInterface.h"
#include "platform/atl/AxWindow.h"
#include "platform/com/ClassObject.h"
#include "platform/window/StaticMessages.h"
#include "platform/window/WindowTest.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/testing/FindWindows.h"
#include "ui/framework/testing/TestDtm.h"

// The base of tests that use a user interface as a person does: a host shows the control of its module, and a
// test DTM answers. What stands on the page is found by what a person reads there.
class UserInterfaceTest : public WindowTest {
protected:
    // The DTM has the pages of a file such as EveryControl.xml, or none.
    UserInterfaceTest(const UserInterface& userInterface, const wchar_t* module,
                      const std::wstring& pages = {})
        : dtm(CTestDtm::Make(pages)), progId_(userInterface.progId) {
        ReadTexts();
        for (const LPCWSTR name : {module, L"Instruments.dll"}) EXPECT_EQ(RegisterModule(name), S_OK);
        frame_ = CreateWindowExW(0, L"#32770", L"Frame", WS_VISIBLE, 0, 0, 1000, 700, nullptr, nullptr,
                                 nullptr, nullptr);
    }
    ~UserInterfaceTest() override {
        control = nullptr;
        DestroyWindow(frame_);
        PumpMessages();
        dtm = nullptr;
        EXPECT_EQ(CTestDtm::living, 0) << "somebody still holds the DTM";
    }

    // Makes the control and gives it to the DTM.
    bool Open() {
        EXPECT_TRUE(host.Create(frame_, {0, 0, 1000, 700}));
        EXPECT_EQ(host.CreateControl(progId_), S_OK);
        host.QueryControl(&control);
        const bool isAccepted = Init(control, L"1");
        PumpMessages();
        return isAccepted;
    }
    bool Init(const IDtmActiveXControlPtr& which, const wchar_t* invokeId) {
        VARIANT_BOOL result = VARIANT_FALSE;
        EXPECT_EQ(which->Init(_bstr_t(invokeId).GetBSTR(), _bstr_t(functionCall).GetBSTR(), dtm, &result),
                  S_OK);
        return result == VARIANT_TRUE;
    }
    bool Close() {
        VARIANT_BOOL result = VARIANT_FALSE;
        EXPECT_EQ(control->PrepareToRelease(&result), S_OK);
        return result == VARIANT_TRUE;
    }

    // --- what is seen ---

    HWND Find(const std::wstring& text) const { return FindText(frame_, text); }
    // The parts of the row with this label.
    HWND Mark(const std::wstring& label) const { return GetWindow(Find(label), GW_HWNDNEXT); }
    HWND Field(const std::wstring& label) const { return GetWindow(Mark(label), GW_HWNDNEXT); }
    HWND Tree() const { return FindTree(frame_); }

    static std::wstring TextOf(HWND window) { return CWindow(window).GetWindowText(); }

    // What a tip says to the person who points at the middle of the window, or so far from its left edge.
    std::wstring TipOf(HWND window, int x = 0) {
        Mouse(frame_, 0, 0, WM_MOUSEMOVE);
        Advance(200);  // the one before goes
        RECT client;
        GetClientRect(window, &client);
        Mouse(window, x ? x : client.right / 2, client.bottom / 2, WM_MOUSEMOVE);
        PumpMessages();
        Advance(600);
        for (HWND tip = GetWindow(frame_, GW_HWNDFIRST); tip; tip = GetWindow(tip, GW_HWNDNEXT)) {
            if (IsWindowVisible(tip) && GetWindowLongPtrW(tip, GWL_EXSTYLE) & WS_EX_TOOLWINDOW)
                return TextOf(tip);
        }
        return {};
    }

    // That of the status bar.
    std::wstring Message() {
        RECT client;
        GetClientRect(host, &client);
        POINT point{client.right / 2, client.bottom - 5};
        ClientToScreen(host, &point);
        return TipOf(WindowFromPoint(point));
    }
    // Whether no part of the window is scrolled out of its page.
    bool IsSeen(HWND window) const {
        RECT place;
        RECT page;
        GetWindowRect(window, &place);
        GetWindowRect(GetParent(window), &page);
        return place.top >= page.top && place.bottom <= page.bottom;
    }

    // The values that the DTM was given, as "10=50".
    std::vector<std::wstring> Written() const {
        std::vector<std::wstring> values;
        for (std::wstring call : dtm->CallsOf(L"SetEngineeringValue")) {
            call.erase(0, call.find(L' ', call.find(L' ') + 1) + 1);
            values.push_back(call.replace(call.find(L' '), 1, L"="));
        }
        return values;
    }

    // --- what a person does ---

    static void Click(HWND window) { WindowTest::Click(window, 5, 5); }
    static void Replace(HWND field, std::wstring_view text) {
        Click(field);
        Press(VK_HOME);
        Press(VK_END, VK_SHIFT);
        Type(text);
    }
    // Goes through the tree to this entry.
    void Choose(const std::wstring& label) {
        SetFocus(Tree());
        Press(VK_HOME);
        for (int i = 0; i < 10 && SelectedEntry() != label; ++i) Press(VK_DOWN);
        EXPECT_EQ(SelectedEntry(), label);
    }
    std::wstring SelectedEntry() const { return ::SelectedEntry(Tree()); }

    std::wstring functionCall = L"<FDT xmlns='x-schema:DTMFunctionCallSchema.xml'/>";  // that opens it
    ComApartment apartment;
    TestDtmPtr dtm;
    CAxWindow host;
    IDtmActiveXControlPtr control;

private:
    // Those that users read.
    void ReadTexts() {
        const IXMLDOMDocument2Ptr document =
            CGlobalUtilities::LoadXmlFile(L"C:" SOURCE_FOLDER "/data/NLS/Language.xml");
        const IXMLDOMNodeListPtr items = document->selectNodes(L"//item");
        while (const IXMLDOMNodePtr item = items->nextNode()) {
            dtm->texts[CGlobalUtilities::GetNodeValue(item, L"@key")] =
                item->selectSingleNode(L"locale")->Gettext().str();
        }
    }

    const wchar_t* const progId_;
    HWND frame_ = nullptr;
};
