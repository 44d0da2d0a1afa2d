#pragma once

#include "interfaces/UserInterface.h"

// The user interface of tests: pages of the framework's controls, as the DTM describes them, with device
// methods, a question and a dialog. After every event it reads the values of its page anew, as the offline
// one does.
inline constexpr UserInterface testUI{L"Test.UICtrl", "1E0E7B5C-26D2-4E0F-9E0B-6C1D3D0B7A11"_guid,
                                      "1E0E7B5C-26D2-4E0F-9E0B-6C1D3D0B7A12"_guid,
                                      "1E0E7B5C-26D2-4E0F-9E0B-6C1D3D0B7A13"_guid};

// The actions that its pages may have; others go to the running device method.
enum : LONG {
    ACTION_CLOSE_TEST = 100,  // the button below the page
    ACTION_PICTURE = 43,      // a click on the picture that does nothing
    ACTION_METHOD = 44,       // starts the method of the control's tag
    ACTION_ASK = 45,          // asks the user something
};
