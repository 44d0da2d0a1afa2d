#pragma once

#include <string>

#include "platform/atl/AxWindow.h"
#include "platform/com/ComError.h"
#include "ui/framework/FailureText.h"
#include "ui/framework/model/ParameterDescriptionFactory.h"
#include "ui/framework/views/ApplicationViewBase.h"

// The base of pages that are made by hand for the connected device: they ask the DTM to read and to write
// single parameters, and show what it then tells.
class COnlinePage : public CApplicationViewBase {
protected:
    COnlinePage(int dialogId, IParameterAccess* dtm);

    static bool HasTorque(ULONG actuatorType);  // measures torque and temperature

    // Another maker's control in the dialog.
    template <class Interface>
    _com_ptr_t<Interface> FindDisplay(int id) const {
        _com_ptr_t<Interface> display;
        _com_util_CheckError(CAxWindow(GetDlgItem(id)).QueryControl(&display));
        return display;
    }

    // For what windows and timers call: tells the user what goes wrong in the work. The frame cannot close
    // the page meanwhile; if it drops it all the same, the controller stays until the end.
    template <class Work>
    void Try(const Work& work) {
        const CBusyGuard busy(*controller_);
        try {
            work();
        } catch (...) {
            SetMessage(GetFailureText());
        }
    }
    // The page's own message in the status bar; an empty one takes it back.
    void SetMessage(const std::wstring& text);

    std::wstring GetValue(LONG parameter);  // as the DTM has it now
    bool IsPresent(LONG parameter);         // else that value is an old one, or another device's
    void RequestRead(LONG parameter);
    // Has the device take the value before anything else that waits. False when it will not; the user is told
    // why.
    bool WriteValue(LONG parameter, const std::wstring& value);

    const IParameterAccessPtr dtm_;

private:
    CParameterDescriptionFactory descriptions_;
    std::wstring message_;
};
