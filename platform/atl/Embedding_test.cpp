#include <gmock/gmock.h>

#include "platform/atl/AxWindow.h"
#include "platform/atl/ComCompositeControl.h"
#include "platform/com/Apartment.h"
#include "platform/com/ClassObject.h"
#include "platform/com/Registry.h"
#include "platform/com/RegistryTree.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/Resource.h"
#include "platform/window/WindowTest.h"

namespace {

using testing::ElementsAre;

constexpr LPCWSTR lampClass = L"{5F1C5E00-7B1D-4C53-9C2E-3A6B1D0F7A01}";
constexpr LPCWSTR missingClass = L"{5F1C5E00-7B1D-4C53-9C2E-3A6B1D0F7AFF}";

constexpr DialogControl paneControls[] = {
    {.id = 11, .className = L"EDIT", .width = 20, .height = 10, .style = WS_TABSTOP},
    {.id = 12, .className = L"EDIT", .x = 20, .width = 20, .height = 10, .style = WS_TABSTOP},
};
constexpr DialogControl lampControls[] = {
    {.id = 21, .width = 8, .height = 8},
    {.id = 22, .className = lampClass, .x = 8, .width = 16, .height = 16, .properties = "red"},
};
constexpr DialogControl missingControls[] = {{.id = 21, .className = lampClass},
                                             {.id = 22, .className = missingClass}};
constexpr DialogControl faultyControls[] = {{.id = 21, .className = lampClass},
                                            {.id = 22, .className = lampClass, .properties = "faulty"}};
constexpr DialogTemplate dialogs[] = {
    {.id = 104, .width = 200, .height = 100, .style = WS_CHILD, .exStyle = WS_EX_CONTROLPARENT},
    {.id = 105,
     .width = 60,
     .height = 20,
     .style = WS_CHILD | WS_VISIBLE,
     .exStyle = WS_EX_CONTROLPARENT,
     .controls = paneControls},
    {.id = 207, .width = 60, .height = 20, .style = WS_CHILD, .controls = lampControls},
    {.id = 208, .width = 60, .height = 20, .style = WS_CHILD, .controls = missingControls},
    {.id = 209, .width = 60, .height = 20, .style = WS_CHILD, .controls = faultyControls},
    {.id = 210, .caption = L"Question", .width = 60, .height = 20, .controls = paneControls},
};
const ModuleResources resources({.dialogs = dialogs});

int lampsAlive = 0;

struct ILamp : IUnknown {
    static constexpr GUID iid = "5F1C5E00-7B1D-4C53-9C2E-3A6B1D0F7A02"_guid;
    using Parent = IUnknown;
    virtual std::string Properties() = 0;
    virtual OLE_COLOR Background() = 0;
};

// A small control as another maker would write it.
class CLamp : public CComControl<CLamp, CWindowImpl<CLamp>, ILamp> {
public:
    static constexpr CLSID classId = "5F1C5E00-7B1D-4C53-9C2E-3A6B1D0F7A01"_guid;

    CLamp() { ++lampsAlive; }
    ~CLamp() override { --lampsAlive; }

    BOOL ProcessWindowMessage(HWND, UINT message, WPARAM, LPARAM, LRESULT&, DWORD) override {
        if (message != WM_CLOSE) return FALSE;
        ::DestroyWindow(::GetParent(::GetParent(m_hWnd)));  // the dialog that shows it
        properties_ = "ended";
        return TRUE;
    }
    HRESULT Load(IStream* stream) override {
        char text[16] = {};
        ULONG read = 0;
        stream->Read(text, sizeof text - 1, &read);
        properties_ = text;
        return properties_ == "faulty" ? E_INVALIDARG : S_OK;
    }
    std::string Properties() override { return properties_; }
    OLE_COLOR Background() override { return BackColor(); }

private:
    std::string properties_ = "new";
};

template <int id>
class Page : public CAxDialogImpl<Page<id>> {
public:
    static constexpr int IDD = id;
    BOOL ProcessWindowMessage(HWND, UINT, WPARAM, LPARAM, LRESULT&, DWORD) override { return FALSE; }
};

class EmbeddingTest : public WindowTest {
protected:
    struct Apartment {
        Apartment() { CoInitialize(nullptr); }
        ~Apartment() { CoUninitialize(); }
    } apartment;
    const com::OfferedClass<CLamp> lampOffer{CLamp::classId};
    const DWORD windowsBefore = GetGuiResources(GetCurrentProcess(), GR_USEROBJECTS);
    const DWORD drawingBefore = GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS);

    // At the end of each test: nothing may be left behind.
    void TearDown() override {
        EXPECT_EQ(lampsAlive, 0);
        EXPECT_EQ(GetGuiResources(GetCurrentProcess(), GR_USEROBJECTS), windowsBefore);
        EXPECT_EQ(GetGuiResources(GetCurrentProcess(), GR_GDIOBJECTS), drawingBefore);
    }
};

TEST_F(EmbeddingTest, ATemplateCreatesItsControlsWithTheirStoredProperties) {
    const TestWindow frame({.rect = {0, 0, 300, 200}});
    Page<207> page;
    ASSERT_TRUE(page.Create(frame));
    _com_ptr_t<ILamp> lamp;
    ASSERT_EQ(page.GetDlgControl(22, &lamp), S_OK);
    EXPECT_EQ(lamp->Properties(), "red");
    EXPECT_EQ(page.GetDlgControl(21, &lamp), E_FAIL);  // a static
    EXPECT_FALSE(lamp);

    const CAxWindow host(page.GetDlgItem(22));
    RECT inner;
    GetClientRect(host.GetControlWindow(), &inner);
    EXPECT_EQ(inner.right, DialogUnitsToX(16));
    ::MoveWindow(host, 0, 0, 50, 40, TRUE);
    GetClientRect(host.GetControlWindow(), &inner);
    EXPECT_EQ(inner.right, 50);
    EXPECT_EQ(inner.bottom, 40);
}

TEST_F(EmbeddingTest, ADialogWhoseControlIsMissingOrFailsIsNotCreated) {
    const TestWindow frame({.rect = {0, 0, 300, 200}});
    Page<208> missing;
    EXPECT_FALSE(missing.Create(frame));
    EXPECT_EQ(GetLastError(), static_cast<DWORD>(REGDB_E_CLASSNOTREG));
    EXPECT_FALSE(missing.IsWindow());
    Page<209> faulty;
    EXPECT_FALSE(faulty.Create(frame));
    EXPECT_EQ(GetLastError(), static_cast<DWORD>(E_INVALIDARG));
    EXPECT_FALSE(GetWindow(frame, GW_CHILD));
    EXPECT_EQ(lampsAlive, 0);
}

TEST_F(EmbeddingTest, AHostCreatesControlsByNameAndTellsThemTheirSurroundings) {
    com::RegistryTree::Shared().SetValue(L"HKEY_CLASSES_ROOT\\Test.Lamp\\CLSID", L"",
                                         std::wstring(lampClass));
    const TestWindow frame({.rect = {0, 0, 300, 200}});
    CAxWindow host;
    ASSERT_TRUE(host.Create(frame, {10, 10, 30, 30}));
    EXPECT_EQ(host.CreateControl(L"Test.Nothing"), CO_E_CLASSSTRING);
    ASSERT_EQ(host.CreateControl(L"Test.Lamp"), S_OK);
    ASSERT_EQ(host.CreateControl(L"Test.Lamp"), S_OK);  // in place of the first
    EXPECT_EQ(lampsAlive, 1);

    _com_ptr_t<ILamp> lamp;
    ASSERT_EQ(host.QueryControl(&lamp), S_OK);
    EXPECT_EQ(lamp->Properties(), "new");
    EXPECT_EQ(lamp->Background(), GetSysColor(COLOR_BTNFACE));
    host.SetBackColor(RGB(255, 255, 255));
    EXPECT_EQ(lamp->Background(), RGB(255, 255, 255));

    // The program's reference keeps the object, not its window.
    const HWND inner = host.GetControlWindow();
    EXPECT_TRUE(IsWindow(inner));
    host.DestroyWindow();
    EXPECT_FALSE(IsWindow(inner));
    EXPECT_EQ(lamp->Properties(), "new");
    lamp.Release();
    EXPECT_EQ(lampsAlive, 0);
}

// The handler goes on in an object that nobody else holds any more.
TEST_F(EmbeddingTest, AControlMayEndInItsOwnHandler) {
    const TestWindow frame({.rect = {0, 0, 300, 200}});
    Page<207> page;
    ASSERT_TRUE(page.Create(frame));
    const HWND inner = CAxWindow(page.GetDlgItem(22)).GetControlWindow();
    SendMessageW(inner, WM_CLOSE, 0, 0);
    EXPECT_FALSE(page.IsWindow());
    EXPECT_EQ(lampsAlive, 0);
}

class CPanel : public CComCompositeControl<CPanel> {
public:
    static constexpr CLSID classId = "5F1C5E00-7B1D-4C53-9C2E-3A6B1D0F7A03"_guid;
    static constexpr int IDD = 104;

    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD map) override {
        const MessageRouter route(this, window, message, wParam, lParam, result);
        return route.Message(WM_INITDIALOG, &CPanel::OnInitDialog) ||
               CComCompositeControl::ProcessWindowMessage(window, message, wParam, lParam, result, map) ||
               route.Reflect();
    }

private:
    LRESULT OnInitDialog(UINT, WPARAM, LPARAM, BOOL&) {
        upper_.Create(m_hWnd);
        lower_.Create(m_hWnd);
        lower_.MoveWindow(0, 50, 100, 40);
        return TRUE;
    }

    Page<105> upper_;
    Page<105> lower_;
};

TEST_F(EmbeddingTest, TabWalksThroughTheNestedPanesOfACompositeControl) {
    const com::OfferedClass<CPanel> offer(CPanel::classId);
    const TestWindow frame({.rect = {0, 0, 400, 300}});
    const TestWindow before(
        {.parent = frame, .style = WS_VISIBLE | WS_TABSTOP, .className = L"EDIT", .id = 1});
    CAxWindow host;
    ASSERT_TRUE(host.Create(frame, {0, 30, 300, 200}, GuidToText(CPanel::classId).c_str()));
    const TestWindow after(
        {.parent = frame, .style = WS_VISIBLE | WS_TABSTOP, .className = L"EDIT", .id = 2});
    EXPECT_TRUE(IsWindowVisible(host.GetControlWindow()));

    IOleInPlaceActiveObject* active = nullptr;  // one of those that only answer
    ASSERT_EQ(host.QueryControl(&active), S_OK);
    HWND window = nullptr;
    EXPECT_EQ(active->GetWindow(&window), S_OK);
    EXPECT_EQ(window, host.GetControlWindow());
    active->Release();

    const auto walk = [&](UINT modifier) {
        std::vector<int> ids;
        for (int i = 0; i < 6; ++i) {
            if (modifier) KeyDown(modifier);
            KeyDown(VK_TAB, L'\t');
            KeyUp(VK_TAB);
            if (modifier) KeyUp(modifier);
            MSG message;
            while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) IsDialogMessageW(frame, &message);
            ids.push_back(GetDlgCtrlID(GetFocus()));
        }
        return ids;
    };
    SetFocus(before);
    EXPECT_THAT(walk(0), ElementsAre(11, 12, 11, 12, 2, 1));
    EXPECT_THAT(walk(VK_SHIFT), ElementsAre(2, 12, 11, 12, 11, 1));

    // With the focus itself, the host gives it on to the control.
    SetFocus(host);
    EXPECT_EQ(GetDlgCtrlID(GetFocus()), 11);
}

class Question : public CDialogImpl<Question> {
public:
    static constexpr int IDD = 210;
    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result,
                              DWORD) override {
        const MessageRouter route(this, window, message, wParam, lParam, result);
        return route.Message(WM_INITDIALOG, &Question::OnInitDialog) ||
               route.CommandIds(IDOK, IDCANCEL, &Question::OnButton);
    }

private:
    LRESULT OnInitDialog(UINT, WPARAM, LPARAM parameter, BOOL&) {
        EXPECT_EQ(parameter, 5);
        PostMessage(WM_KEYDOWN, VK_RETURN);
        return TRUE;
    }
    LRESULT OnButton(WORD, WORD id, HWND, BOOL&) { return EndDialog(id + 40); }
};

TEST_F(EmbeddingTest, ADialogRunsModallyUntilItsHandlerEndsIt) {
    const TestWindow frame({.rect = {0, 0, 300, 200}});
    Question question;
    EXPECT_EQ(question.DoModal(frame, 5), 41);
    EXPECT_FALSE(question.IsWindow());
    EXPECT_EQ(question.DoModal(frame, 5), 41);  // the object may be used again
}

}  // namespace
