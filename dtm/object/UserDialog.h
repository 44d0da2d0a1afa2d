#pragma once

#include <string>

#include "platform/system/Types.h"

class IContainerServices;

// Messages and questions to the user, which the frame shows in its own style. The values are those of
// MessageType, MessageButtons and MessageButton (dtm/runtime/FdtEnumerations.h).
class CUserDialog {
public:
    explicit CUserDialog(IContainerServices* containerServices) : containerServices_(containerServices) {}
    virtual ~CUserDialog() = default;

    // With an OK button. Throws when the message is not valid; what the frame makes of it is only logged.
    void ShowDialog(LONG messageType, const std::wstring& title, const std::wstring& text);
    // The pressed button as a MessageAnswer; None after any failure, which is logged.
    LONG ShowDialog(LONG messageType, const std::wstring& title, const std::wstring& text, LONG buttons,
                    LONG defaultButton);

private:
    IContainerServices* containerServices_;
};
