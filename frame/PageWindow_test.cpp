// The pages of a DTM in windows of the host.

#include <gmock/gmock.h>

#include "frame/FdtDocuments.h"
#include "frame/testing/GenericDtmHost.h"
#include "platform/atl/ComControl.h"
#include "platform/com/ClassObject.h"
#include "platform/com/RegistryTree.h"
#include "platform/window/Input.h"

namespace {

using testing::ElementsAre;

constexpr LONG pageFunction = 1000;
constexpr wchar_t progId[] = L"Test.Page";

// A page as an installed module brings it.
class CPage : public CComControl<CPage, CWindowImpl<CPage>, IDispatchImpl<IDtmActiveXControl>> {
public:
    static constexpr CLSID classId = "5F1C5E00-7B1D-4C53-9C2E-3A6B1D0F7A11"_guid;

    // Counts the living controls, so that a test can see whether a page is really gone and not
    // just out of the list.
    static inline int alive = 0;
    static inline bool accepts = true;     // both calls
    static inline bool hadWindow = false;  // when Init came
    static inline std::function<void()> onRelease;

    CPage() { ++alive; }
    ~CPage() override { --alive; }

    // Both calls return S_OK in either case; a refusal stands in `result` alone.
    HRESULT Init(BSTR, BSTR, IDtm*, VARIANT_BOOL* result) override {
        hadWindow = IsWindow();
        *result = ToVariantBool(accepts);
        return S_OK;
    }
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override {
        if (onRelease) onRelease();
        *result = ToVariantBool(accepts);
        return S_OK;
    }
    BOOL ProcessWindowMessage(HWND, UINT, WPARAM, LPARAM, LRESULT&, DWORD) override { return FALSE; }
};

class PageWindows : public testing::Test {
protected:
    PageWindows() {
        CPage::accepts = true;
        // The registry leads from the name to the class number, and `offer` below serves that
        // number, so the window can create the page by name without an installed module.
        com::RegistryTree::Shared().SetValue(std::wstring(L"HKEY_CLASSES_ROOT\\") + progId + L"\\CLSID", L"",
                                             GuidToText(CPage::classId));
        host.dtm->GetFunctionManager()->AddFunction(pageFunction, L"Test page", progId,
                                                    FunctionAvailability::Always, false);
    }
    // The lambdas capture locals of a test that has ended by now. This runs before `host` is
    // destroyed, so a page that is released that late calls nothing.
    ~PageWindows() override { CPage::onRelease = nullptr; }

    std::wstring Open() { return hosted.OpenControl(FunctionCallDocument(pageFunction)); }

    GenericDtmHost host;
    HostedDtm& hosted = host.AddRunningDtm();
    const com::OfferedClass<CPage> offer{CPage::classId};
};

}  // namespace

TEST_F(PageWindows, AreThereBeforeTheirPageBegins) {
    const std::wstring page = Open();
    ASSERT_NE(page, L"");
    EXPECT_TRUE(CPage::hadWindow);
    const CWindow window = hosted.FindWindowOfControl(page);
    EXPECT_TRUE(window.IsWindowVisible());
    EXPECT_EQ(window.GetWindowText(), L"Test page - DTM1");

    // A refused page must leave nothing behind: the list still has just the first one, and `alive`
    // is 1 and not 2.
    CPage::accepts = false;
    EXPECT_EQ(Open(), L"");
    EXPECT_THAT(hosted.GetControls(), ElementsAre(page));
    EXPECT_EQ(CPage::alive, 1);
    CPage::accepts = true;
}

TEST_F(PageWindows, StayUntilThePageHasAgreedAndItsMessageIsDone) {
    const std::wstring page = Open();
    const CWindow window = hosted.FindWindowOfControl(page);
    CPage::accepts = false;
    int asked = 0;
    CPage::onRelease = [&] {
        ++asked;
        // Sent on the same thread, so it arrives inside the first WM_CLOSE, while the page is
        // still being asked. It must not ask a second time, hence `asked` stays 1.
        window.SendMessage(WM_CLOSE);  // an impatient person
    };
    window.SendMessage(WM_CLOSE);
    EXPECT_EQ(asked, 1);
    // Lets posted work run, so that a window that was wrongly given up would be gone by the next
    // line.
    host.RunFor(0);
    EXPECT_TRUE(window.IsWindow());

    CPage::accepts = true;
    window.SendMessage(WM_CLOSE);
    EXPECT_TRUE(window.IsWindow()) << "the page may still be in the middle of a message";
    EXPECT_TRUE(host.RunUntil([&] { return !window.IsWindow(); }));
    EXPECT_THAT(hosted.GetControls(), ElementsAre());
    EXPECT_EQ(CPage::alive, 0);
}

TEST_F(PageWindows, AreClosedBeforeTheirDtmEnds) {
    Open();
    bool wasThere = false;
    // The page may still need its DTM while it is asked, so the question has to come before End()
    // takes the DTM apart.
    CPage::onRelease = [&] { wasThere = hosted.As<IDtm>() != nullptr; };
    hosted.End();
    EXPECT_TRUE(wasThere);
    host.RunFor(0);
    EXPECT_EQ(CPage::alive, 0);
}
