#pragma once

#include "dtm/runtime/ComApartment.h"
#include "platform/atl/MessageMap.h"
#include "platform/window/TextMeasures.h"
#include "platform/window/WindowTest.h"
#include "ui/framework/SharedIcons.h"
#include "ui/framework/testing/TestController.h"

// The base of tests of one area: a window that hands notifications back, as the control's window does.
class AreaTest : public WindowTest {
protected:
    AreaTest() { CSharedIcons::AddRef(); }
    ~AreaTest() override { CSharedIcons::Release(); }

    std::vector<std::wstring> TakeEvents() { return std::exchange(controller.events, {}); }

    ComApartment apartment;
    FixedTextMeasures measures;
    TestController controller;
    TestWindow frame{{.rect = {0, 0, 500, 400}}, [this](UINT message, WPARAM wParam, LPARAM lParam) {
                         LRESULT result = 0;
                         return ReflectNotification(frame, message, wParam, lParam, result)
                                    ? std::optional(result)
                                    : std::nullopt;
                     }};
};

using Events = std::vector<std::wstring>;
