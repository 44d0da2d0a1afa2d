// Shows the pages with every control in a window on the display, to work in. Without a display it saves their
// pictures in a folder:
//
//     cmake --build --preset default --target TestPages && build/default/bin/TestPages [FOLDER]

#include <cstdio>

#include "dtm/runtime/ComApartment.h"
#include "platform/atl/AxWindow.h"
#include "platform/com/ClassObject.h"
#include "platform/system/Text.h"
#include "platform/window/Input.h"
#include "platform/window/Picture.h"
#include "platform/window/X11Screen.h"
#include "ui/framework/testing/FindWindows.h"
#include "ui/framework/testing/TestDtm.h"
#include "ui/framework/testui/TestUI.h"

namespace {

bool Open(CAxWindow& window, const TestDtmPtr& dtm) {
    window.Create(nullptr, {0, 0, 900, 640}, nullptr, WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_VISIBLE);
    IDtmActiveXControlPtr control;
    if (FAILED(window.CreateControl(testUI.progId)) || FAILED(window.QueryControl(&control))) return false;
    window.SetWindowText(L"Test pages");
    VARIANT_BOOL result = VARIANT_FALSE;
    control->Init(_bstr_t(L"1").GetBSTR(), _bstr_t(L"x-schema:DTMFunctionCallSchema.xml").GetBSTR(), dtm,
                  &result);
    return result == VARIANT_TRUE;
}

void Work(const CAxWindow& window) {
    MSG message;
    while (window.IsWindow() && GetMessageW(&message, nullptr, 0, 0) > 0) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
}

// Of each page in the order of the tree: "Page1.png", ...
void SavePictures(const CAxWindow& window, const std::wstring& folder) {
    const HWND tree = FindTree(window);
    const auto getSelected = [tree] { return SendMessageW(tree, TVM_GETNEXTITEM, TVGN_CARET, 0); };
    int page = 0;
    for (LRESULT shown = 0; shown != getSelected(); SendMessageW(tree, WM_KEYDOWN, VK_DOWN, 0)) {
        shown = getSelected();
        SaveWindowAsPng(window, folder + L"/Page" + std::to_wstring(++page) + L".png");
    }
}

}  // namespace

int main(int count, char** arguments) {
    const ComApartment apartment;
    const bool hasDisplay = ConnectToDisplay();
    for (const LPCWSTR module : {L"TestUI.dll", L"Instruments.dll"}) RegisterModule(module);
    const TestDtmPtr dtm = CTestDtm::Make(L"C:" SOURCE_FOLDER "/ui/framework/testing/EveryControl.xml");
    dtm->texts[L"BUTTON_LABEL_CLOSE"] = L"Close";
    CAxWindow window;
    if (!Open(window, dtm)) {
        std::fputs("The pages cannot be shown: is TestUI.so beside the program?\n", stderr);
        return 1;
    }
    if (hasDisplay) {
        Work(window);
    } else {
        SavePictures(window, FromUtf8(count > 1 ? arguments[1] : "."));
        window.DestroyWindow();
    }
    return 0;
}
