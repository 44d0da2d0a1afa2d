// A page of the user interfaces and the thread on which a DTM tells it what has happened.

#include <gtest/gtest.h>

#include "frame/FdtDocuments.h"
#include "frame/testing/GenericDtmHost.h"
#include "platform/com/ClassObject.h"
#include "platform/window/EditMessages.h"
#include "platform/window/MessageBox.h"
#include "ui/framework/testing/FindWindows.h"
#include "ui/framework/testing/TestDtm.h"
#include "ui/framework/testui/TestUI.h"

namespace {

constexpr LONG pageFunction = 1000;

// The DTM of the tests, and the pages of another one.
class CDtmWithPages : public CGenericDtmObject {
public:
    HRESULT InternalQueryInterface(REFIID iid, void** object) {
        return iid == IParameterAccess::iid ? pages->QueryInterface(iid, object)
                                            : CGenericDtmObject::InternalQueryInterface(iid, object);
    }

    const TestDtmPtr pages = CTestDtm::Make(L"C:" SOURCE_FOLDER "/ui/framework/testing/EveryControl.xml");
};

class NotifiedPage : public testing::Test {
protected:
    NotifiedPage() {
        EXPECT_EQ(RegisterModule(L"TestUI.dll"), S_OK);
        EXPECT_EQ(RegisterModule(L"Instruments.dll"), S_OK);
        host.Offer(CGenericDtm::progId, [this]() -> IUnknownPtr {
            _com_ptr_t<CComObject<CDtmWithPages>> object;
            if (FAILED(CComObject<CDtmWithPages>::CreateInstance(object))) return nullptr;
            host.dtm = &object->GetDtm();
            pages = object->pages;
            return object->GetUnknown();
        });
        hosted = &host.AddRunningDtm();
        host.dtm->GetFunctionManager()->AddFunction(pageFunction, L"Test page", testUI.progId,
                                                    FunctionAvailability::Always, false);
    }
    ~NotifiedPage() override { SetMessageBoxProvider(nullptr); }

    // Shows the first page of the tree, or the one behind it.
    static void ShowPage(HWND window, bool first) {
        const HWND tree = FindTree(window);
        LRESULT item = SendMessageW(tree, TVM_GETNEXTITEM, TVGN_ROOT, 0);
        if (!first) item = SendMessageW(tree, TVM_GETNEXTITEM, TVGN_NEXT, item);
        SendMessageW(tree, TVM_SELECTITEM, TVGN_CARET, item);
    }
    static bool IsEditable(HWND window) {
        const HWND field = GetWindow(GetWindow(FindText(window, L"Speed"), GW_HWNDNEXT), GW_HWNDNEXT);
        return !(GetWindowLongPtrW(field, GWL_STYLE) & ES_READONLY);
    }

    GenericDtmHost host;
    HostedDtm* hosted = nullptr;
    TestDtmPtr pages;
};

TEST_F(NotifiedPage, HearsInOrderWhatHasHappenedDuringAQuestion) {
    const std::wstring page = hosted->OpenControl(FunctionCallDocument(pageFunction));
    const HWND window = hosted->FindWindowOfControl(page);
    ASSERT_TRUE(window);
    EXPECT_TRUE(IsEditable(window));
    host.OpenControl(*hosted);  // is told each time after the page

    std::size_t during = 0;
    SetMessageBoxProvider([&](const MessageBoxQuestion&) {
        const std::size_t before = pages->calls.size();
        CUIManager& manager = *host.dtm->GetUIManager();
        manager.NotifyAll(UI_NOTIFY_DTMINFO, L"<DTMInfo userLevel='operator'/>");
        manager.NotifyAll(UI_NOTIFY_VALUE_CHANGED, L"10");
        manager.NotifyAll(UI_NOTIFY_DTMINFO, L"<DTMInfo userLevel='observer'/>");
        EXPECT_TRUE(host.RunUntil([&] { return host.control->updates.size() == 3; }));
        EXPECT_FALSE(hosted->CloseControl(page));
        during = pages->calls.size() - before;
        return IDYES;
    });
    ShowPage(window, false);
    const HWND button = FindText(window, L"Open && close");
    SendMessageW(button, WM_LBUTTONDOWN, 0, 0);
    SendMessageW(button, WM_LBUTTONUP, 0, 0);

    EXPECT_EQ(during, 0u);
    EXPECT_TRUE(host.RunUntil([&] { return pages->CallsOf(L"GetLayoutDescription").size() == 2; }));
    ShowPage(window, true);
    EXPECT_TRUE(host.RunUntil([&] { return !IsEditable(window); }));
    EXPECT_TRUE(hosted->CloseControl(page));
}

}  // namespace
