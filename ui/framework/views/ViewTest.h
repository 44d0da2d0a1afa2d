#pragma once

#include <string>

#include "dtm/runtime/ComApartment.h"
#include "platform/system/Text.h"
#include "platform/window/TextMeasures.h"
#include "platform/window/WindowTest.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/testing/TestController.h"

// The base of tests of views: a controller with a window for them.
class ViewTest : public WindowTest {
protected:
    ViewTest() {
        CSharedIcons::AddRef();
        controller.hostWindow = host;
    }
    ~ViewTest() override {
        controller.RemoveAllViews();
        CSharedIcons::Release();
    }

    // A view with its window, registered under this id.
    template <class T>
    T& Make(LONG viewId = 1) {
        auto view = MakeWindowPtr<T>();
        T& made = *view;
        made.SetController(&controller);
        made.SetViewId(viewId);
        made.CreateView(host);
        made.SetWindowPos(nullptr, 0, 0, 500, 400, SWP_SHOWWINDOW);
        controller.RegisterView(viewId, std::move(view));
        return made;
    }

    static IXMLDOMElementPtr Element(const std::wstring& xml) {
        return CGlobalUtilities::LoadXml(xml)->GetdocumentElement();
    }

    ComApartment apartment;
    FixedTextMeasures measures;
    TestWindow host{{.rect = {0, 0, 500, 400}}};
    TestController controller;
};
