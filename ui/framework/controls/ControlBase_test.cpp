#include "ui/framework/controls/ControlBase.h"

#include "dtm/runtime/ComApartment.h"
#include "platform/atl/WindowImpl.h"
#include "platform/system/Text.h"
#include "platform/window/EditMessages.h"
#include "platform/window/TextMeasures.h"
#include "platform/window/WindowTest.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/ICustomValidatorFactory.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/testing/TestController.h"
#include "ui/framework/testing/TestView.h"

namespace {

class RefuseLongTexts : public IValidator {
public:
    bool Validate(const _variant_t& value) override { return _bstr_t(value).length() <= 3; }
    std::wstring GetMessage() override { return L"Too long"; }
};

class TestValidators : public ICustomValidatorFactory {
public:
    std::unique_ptr<IValidator> CreateValidator(IXMLDOMNode*, ITextResource*) override {
        return std::make_unique<RefuseLongTexts>();
    }
};

// The smallest control: an edit that sends its text when it is told to.
class TestControl : public CWindowImpl<TestControl>, public CFdtControlBase {
public:
    static constexpr CWndClassInfo classInfo{.superclass = L"EDIT"};

    TestControl(IApplicationView* view, IUIController* controller)
        : CFdtControlBase(L"FdtTextControl", 7, view, controller, true) {}

    void Create() override {
        CreateRow([this](HWND parent, const RECT& place) { return CWindowImpl::Create(parent, place); });
    }
    bool Send() {
        CTextDataSetEvent event(GetWindowText(), !Validate());
        return SendEvent(event);
    }

    using CFdtControlBase::label_;
    using CFdtControlBase::mark_;
    using CFdtControlBase::unit_;

private:
    BOOL ProcessWindowMessage(HWND, UINT, WPARAM, LPARAM, LRESULT&, DWORD) override { return FALSE; }
    void ApplyValue(IXMLDOMNode* controlData) override {
        SetWindowText(CGlobalUtilities::GetNodeValue(controlData, L"./@value").c_str());
    }
    std::optional<std::wstring> Validate() override { return Check(GetWindowText().c_str()); }
};

class ControlBaseTest : public WindowTest {
protected:
    ControlBaseTest() {
        CSharedIcons::AddRef();
        view = std::make_unique<TestView>();
        control = std::make_unique<TestControl>(view.get(), &controller);
        control->SetTag(L"12");
        control->Create();
        controller.SetCustomValidatorFactory(&validators);
    }
    ~ControlBaseTest() override {
        view.reset();
        control.reset();
        CSharedIcons::Release();
    }

    void Update(const std::wstring& attributes) {
        const auto document = CGlobalUtilities::LoadXml(L"<ControlData " + attributes +
                                                        L"><Validator type='short'/></ControlData>");
        control->UpdateFromXml(document->GetdocumentElement());
    }

    ComApartment apartment;
    FixedTextMeasures measures;
    TestController controller;
    TestValidators validators;
    std::unique_ptr<TestView> view;
    std::unique_ptr<TestControl> control;
};

TEST_F(ControlBaseTest, MeasuresAndMovesTheWholeRow) {
    // label 160, mark 16, gap 10, edit 150, gap 10, unit 40
    EXPECT_EQ(control->GetSize().cx, 386);
    EXPECT_EQ(control->GetSize().cy, 32);
    control->MoveTo(22, 60);
    EXPECT_EQ(control->GetPosition().x, 22);
    EXPECT_EQ(control->GetPosition().y, 60);
    EXPECT_EQ(control->GetSize().cx, 386);
    RECT edit;
    control->GetWindowRect(&edit);
    view->ScreenToClient(&edit);
    EXPECT_EQ(edit.left, 22 + 186);
    EXPECT_EQ(edit.top, 60);

    control->Destroy();
    EXPECT_EQ(GetWindow(*view, GW_CHILD), nullptr);
    EXPECT_EQ(control->GetSize().cx, 0);
}

TEST_F(ControlBaseTest, ShowsTheWorstStateWithItsReason) {
    const struct {
        const wchar_t* attributes;
        LONG state;
        const wchar_t* reason;
    } cases[] = {
        {L"value='1'", ControlState::Normal, L""},
        {L"value='1' modified='1'", ControlState::Modified, L"Text 30"},
        {L"value='1' modified='true'", ControlState::Normal, L""},
        {L"value='1' modified='1' semanticError='Too hot'", ControlState::Error, L"Too hot"},
        {L"value='1' semanticError=''", ControlState::Error, L""},
        {L"value='1234' semanticError='Too hot'", ControlState::Error, L"Too long"},
        {L"value='1234' refreshing='1'", ControlState::Refreshing, L"Text 29"},
        {L"value='1' refreshing='1' available='0'", ControlState::NotAvailable, L"Text 28"},
        {L"value='1' enabled='maybe'", ControlState::Error, L"Input format is not valid"},
        {L"value='1' helpContextID='x'", ControlState::Error, L"Input format is not valid"},
    };
    LONG before = ControlState::Normal;
    for (const auto& [attributes, state, reason] : cases) {
        SCOPED_TRACE(ToUtf8(attributes));
        const int changes = view->stateChanges;
        Update(attributes);
        EXPECT_EQ(control->GetState(), state);
        EXPECT_EQ(view->toolTips.contains(control->mark_) ? view->toolTips[control->mark_] : L"", reason);
        EXPECT_EQ(view->stateChanges - changes, before != state);
        before = state;
    }
    EXPECT_EQ(control->GetWindowText(), L"1") << "the value is shown all the same";
}

TEST_F(ControlBaseTest, KeepsTextsThatAControlDataDoesNotHave) {
    Update(L"label='Speed &amp; torque' unit='%' tooltip='Of the motor'");
    Update(L"value='1'");
    EXPECT_EQ(CWindow(control->label_).GetWindowText(), L"Speed & torque");
    EXPECT_EQ(CWindow(control->unit_).GetWindowText(), L"%");
    EXPECT_EQ(view->toolTips[control->label_], L"Of the motor");
    Update(L"tooltip='' visible='0'");
    EXPECT_FALSE(view->toolTips.contains(control->label_));
    EXPECT_FALSE(control->IsWindowVisible());
    EXPECT_FALSE(IsWindowVisible(control->unit_));
}

TEST_F(ControlBaseTest, IsDisabledByRightsLayoutAndControlData) {
    const auto isEnabled = [&] {
        control->UpdateReadOnly();
        return control->IsWindowEnabled() != FALSE;
    };
    EXPECT_TRUE(isEnabled());
    controller.editAllowed = false;
    EXPECT_FALSE(isEnabled());
    controller.editAllowed = true;
    Update(L"enabled='0'");
    EXPECT_FALSE(isEnabled());
    Update(L"");
    EXPECT_TRUE(isEnabled());
    control->SetFixedReadOnly(true);
    EXPECT_FALSE(isEnabled());
}

TEST_F(ControlBaseTest, ShowsARefusalUntilTheNextControlData) {
    controller.refusal = L"Not while the motor runs";
    controller.onEvent = [&] { Update(L"value='5'"); };  // as an edit model that refreshes its page
    control->SetWindowText(L"6");
    EXPECT_TRUE(control->Send());
    EXPECT_EQ(controller.events, std::vector<std::wstring>{L"text 12=6"});
    EXPECT_EQ(control->GetState(), ControlState::Error);
    EXPECT_EQ(view->toolTips[control->mark_], L"Not while the motor runs");
    Update(L"value='5'");
    EXPECT_EQ(control->GetState(), ControlState::Normal);
}

TEST_F(ControlBaseTest, MayEndInItsOwnEvent) {
    controller.onEvent = [&] {
        view->DestroyWindow();
        control.reset();
    };
    EXPECT_FALSE(control->Send());
}

}  // namespace
