#pragma once

#include <memory>
#include <string>

#include "dtm/runtime/ComApartment.h"
#include "platform/system/Text.h"
#include "platform/window/StaticMessages.h"
#include "platform/window/TextMeasures.h"
#include "platform/window/WindowTest.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/controls/ControlBase.h"
#include "ui/framework/testing/TestController.h"
#include "ui/framework/testing/TestView.h"

// The base of tests of one control: a view for it, a button that can take the focus from it, and its
// ControlData.
class ControlTest : public WindowTest {
protected:
    ControlTest() {
        CSharedIcons::AddRef();
        view = std::make_unique<TestView>();
        other = CreateWindowExW(0, L"BUTTON", L"Other", WS_CHILD | WS_VISIBLE, 500, 400, 100, 24, *view,
                                nullptr, nullptr, nullptr);
    }
    ~ControlTest() override {
        if (view && view->IsWindow()) view->DestroyWindow();
        control.reset();
        view.reset();
        CSharedIcons::Release();
    }

    // A control of this kind with the tag 12, in the place of the one before.
    template <class T, class Prepare = void (*)(T&)>
    T& Make(const Prepare& prepare = [](T&) {}) {
        if (control) control->Destroy();
        T* made = nullptr;
        if constexpr (std::is_constructible_v<T, ULONG, IApplicationView*, IUIController*, bool>) {
            made = new T(7, view.get(), &controller, true);
        } else {
            made = new T(7, view.get(), &controller);
        }
        control.reset(made);
        prepare(*made);
        made->SetTag(L"12");
        made->Create();
        controller.events.clear();
        return *made;
    }

    // `<ControlData` and the attributes; children if there are some.
    void Update(const std::wstring& attributes, const std::wstring& children = {}) {
        const auto document =
            CGlobalUtilities::LoadXml(L"<ControlData " + attributes + L">" + children + L"</ControlData>");
        ASSERT_NE(document, nullptr);
        control->UpdateFromXml(document->GetdocumentElement());
    }

    // What the mark says to a person who points at it.
    std::wstring Reason() const {
        for (const auto& [window, text] : view->toolTips) {
            if ((GetWindowLongPtrW(window, GWL_STYLE) & SS_TYPEMASK) == SS_ICON && IsWindow(window))
                return text;
        }
        return {};
    }

    std::vector<std::wstring> TakeEvents() { return std::exchange(controller.events, {}); }

    ComApartment apartment;
    FixedTextMeasures measures;
    TestController controller;
    std::unique_ptr<TestView> view;
    std::unique_ptr<CFdtControlBase> control;
    HWND other = nullptr;
};

using Events = std::vector<std::wstring>;
