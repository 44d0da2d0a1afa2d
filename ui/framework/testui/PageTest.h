#pragma once

#include "ui/framework/testing/UserInterfaceTest.h"
#include "ui/framework/testui/TestUI.h"

// The base of tests with the page that has every control.
class PageTest : public UserInterfaceTest {
protected:
    PageTest()
        : UserInterfaceTest(testUI, L"TestUI.dll",
                            L"C:" SOURCE_FOLDER "/ui/framework/testing/EveryControl.xml") {}
};
