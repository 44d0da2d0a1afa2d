#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>

#include "frame/app/ActuatorSession.h"
#include "frame/app/NotificationControl.h"
#include "frame/app/StepReport.h"
#include "interfaces/Quorvane.h"

// Takes an actuator's DTM through its work from the connection to the stored data set, as a person would, and
// reports each step. It ends at the first one that fails.
class Tour {
public:
    Tour(ActuatorSession& session, StepReport& report);
    ~Tour();

    bool Run();
    // A picture of every page that can be opened, as "Observe.png" and so on in the session's folder, while
    // the valve moves.
    bool SavePictures();

private:
    struct Outcome {
        bool success;
        std::wstring text;
    };

    struct Page {
        std::wstring label;
        std::wstring invokeId;
    };

    bool Do(const wchar_t* step, const std::function<Outcome()>& work);
    Outcome Connect();
    bool RunTransfer(ActuatorSession::Transfer transfer);
    Outcome Upload();
    Outcome ChangeDeadband();
    Outcome Download();
    Outcome SaveDatalogger();
    Outcome SaveEeprom();
    Outcome SaveAndReopen();
    Outcome OpenPages();
    Outcome SavePicture(const Page& page);

    // What the DTM tells the user interface of this id, from Listen on until StopListening.
    void Listen(const std::wstring& controlId);
    void StopListening();
    bool WaitForNotice(std::initializer_list<LONG> kinds);
    Outcome SaveFile(const std::wstring& controlId, const wchar_t* extension, LONG done, LONG failed,
                     LONG cancelled, HRESULT (ITalvexActuatorDTMAccess::*request)(BSTR, VARIANT_BOOL*));
    bool Disconnect();

    // Of the stored data set.
    std::wstring ReadAttribute(LONG parameterId, const wchar_t* attribute) const;
    std::wstring ReadDeadband() const;

    ActuatorSession& session_;
    StepReport& report_;
    HostedDtm& dtm_;
    std::set<BYTE> read_;  // records, since the step began
    std::set<BYTE> written_;
    _com_ptr_t<CComObject<NotificationControl>> control_;
    std::vector<Page> pages_;               // that are open
    std::map<LONG, std::wstring> notices_;  // the last text of each kind
};
