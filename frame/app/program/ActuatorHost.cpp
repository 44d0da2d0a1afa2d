// Shows the DTM of the actuators at work on a simulated one:
//
//     ActuatorHost [FOLDER]
//
// Its files go into the folder. Without a display it takes the DTM through its work, tells each step as text
// and saves a picture of every page.

#include "frame/app/Installation.h"
#include "frame/app/MainWindow.h"
#include "frame/app/Tour.h"
#include "interfaces/Quorvane.h"
#include "platform/com/ComError.h"
#include "platform/system/Console.h"
#include "platform/system/File.h"
#include "platform/system/Text.h"
#include "platform/window/DialogKeys.h"
#include "platform/window/X11Screen.h"

namespace {

constexpr wchar_t tag[] = L"Valve 12";

constexpr LONG observe = 1000;
constexpr LONG actuatorControl = 1001;

void Complain(const std::wstring& text) {
    std::fputs(ToUtf8(text + L"\n").c_str(), stderr);
}

bool ShowWindows(ActuatorSession& session, bool isNew) {
    SetCurrentProcessExplicitAppUserModelID(L"Actuator Host");
    MainWindow window(session);
    if (!window.Create(nullptr)) return false;
    window.ShowWindow(SW_SHOW);
    window.OpenWhenReady(actuatorControl, observe);
    // A stored data set may have changes that the actuator does not know yet.
    if (session.Connect() && isNew) session.Request(ActuatorSession::Transfer::Upload);

    MSG message;
    while (window.IsWindow() && GetMessageW(&message, nullptr, 0, 0) > 0) {
        if (IsDialogMessageW(window, &message)) continue;
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
    return true;
}

bool TellSteps(ActuatorSession& session) {
    StepReport report(stdout, _isatty(1));
    report.Title(session.GetTag() + L"   " + ActuatorSession::deviceType + L", simulated actuator");
    Tour tour(session, report);
    return tour.Run() && tour.SavePictures();
}

bool Run(const std::wstring& folder) {
    const bool hasDisplay = ConnectToDisplay();
    Host host;
    for (const std::wstring& module : InstallModules()) Complain(module + L" is not installed.");
    ActuatorSession session(host, dtmCoreProgId, tag, folder);
    session.onMessage = Complain;
    const bool isNew = !hasDisplay || !session.HasDataSet();
    bool isDone = isNew ? session.StartNew() : session.Load();
    if (isDone)
        isDone = hasDisplay ? ShowWindows(session, isNew) : TellSteps(session);
    else
        Complain(L"The DTM could not be started with the data set in " + folder);
    session.GetDtm().End();
    return isDone;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        const std::wstring folder =
            count > 1 ? FromNativePath(arguments[1]) : GetApplicationDataFolder() + L"\\Actuator Host";
        return Run(folder) ? 0 : 1;
    } catch (const _com_error& error) {
        Complain(error.ErrorMessage().str());
        return 1;
    }
}
