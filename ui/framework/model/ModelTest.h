#pragma once

#include <string>
#include <vector>

#include "dtm/runtime/ComApartment.h"
#include "platform/window/TextMeasures.h"
#include "platform/window/WindowTest.h"
#include "ui/framework/FailureText.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/IUIEditModel.h"
#include "ui/framework/areas/ActionArea.h"
#include "ui/framework/testing/TestController.h"
#include "ui/framework/testing/TestDtm.h"
#include "ui/framework/views/ApplicationViewBase.h"

class TestPage : public CApplicationViewBase {
public:
    TestPage() : CApplicationViewBase(emptyViewDialog) {}
};

// A controller that hands events to an edit model, and shows the views that it makes.
class ModelTestController : public TestController {
public:
    IUIEditModel* model = nullptr;
    std::vector<std::wstring> layouts;
    bool isToolbarHidden = false;
    std::wstring viewData;              // as some view has got it last
    std::function<void()> onTranslate;  // the DTM is asked for each text

    // Selects the first entry of a navigation tree.
    void ApplyLayoutDescription(const std::wstring& layout) override {
        layouts.push_back(layout);
        const auto document = CGlobalUtilities::LoadXml(layout);
        const std::wstring first =
            CGlobalUtilities::GetNodeValue(document, L"//Entry/@assignedApplicationViewId");
        if (!first.empty()) ActivateView(std::stoi(first));
        if (document->selectSingleNode(L"//GenericView")) {
            AddPage(std::stoi(CGlobalUtilities::GetNodeValue(document, L"//GenericView/@viewId")));
        }
    }
    void AddPage(LONG viewId) {
        RemoveView(viewId);
        auto page = MakeWindowPtr<TestPage>();
        page->SetController(this);
        page->CreateView(hostWindow);
        RegisterView(viewId, std::move(page));
    }

    bool FireEvent(CUIEventBase& event) override {
        const CBusyGuard busy(*this);
        try {
            return model->HandleEvent(event);
        } catch (...) {
            event.SetError(GetFailureText());
            return false;
        }
    }
    void ActivateView(LONG viewId) override {
        TestController::ActivateView(viewId);
        CViewRequestEvent request(viewId);
        if (!FindView(viewId)) FireEvent(request);
        if (!FindView(viewId)) return;
        activeViewId = viewId;
        CViewActivatedEvent activated(viewId);
        FireEvent(activated);
    }
    std::wstring Translate(const std::wstring& key) override {
        if (onTranslate) onTranslate();
        return key;
    }
    void SetViewState(LONG, const std::wstring& data) override { viewData = data; }
    void SetToolbarHidden(bool hidden) override { isToolbarHidden = hidden; }
};

class ModelTest : public WindowTest {
protected:
    ModelTest() {
        actions.Create(host);
        controller.hostWindow = host;
        controller.actionArea = &actions;
    }
    ~ModelTest() override { controller.RemoveAllViews(); }

    ComApartment apartment;
    FixedTextMeasures measures;
    TestWindow host{{.rect = {0, 0, 500, 400}}};
    CActionArea actions;
    ModelTestController controller;
    TestDtmPtr dtm = CTestDtm::Make();
};
