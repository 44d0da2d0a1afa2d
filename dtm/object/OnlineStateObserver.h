#pragma once

#include <string>
#include <vector>

#include "dtm/object/IStateObserver.h"
#include "platform/system/Types.h"

class CMessageDecoupler;
class CStateTracker;
class CUIManager;
class IContainerServices;
class IDTMStatus;

// Tells the open user interfaces and the frame of the DTM's online state. A frame of FDT 1.2 hears whether
// the DTM is online, a frame of FDT 1.2.1 every transition, as a document.
//
// The state changes on any thread, perhaps under locks, so the frame is called later, from its own thread.
class COnlineStateObserver : public IStateObserver {
public:
    // Without a decoupler the frame is called at once.
    void Subscribe(CStateTracker* tracker, IContainerServices* containerServices, IDTMStatus* status,
                   CUIManager* userInterfaces, CMessageDecoupler* decoupler);
    void Unsubscribe();

    void OnStateChanged(DtmState oldState, DtmState newState, const std::wstring& info) override;

private:
    void TellOnline(bool online);
    void TellTransition(const std::wstring& document);
    std::wstring MakeTransitionDocument(DtmState oldState, DtmState newState, const std::wstring& info);

    CStateTracker* tracker_ = nullptr;
    IContainerServices* containerServices_ = nullptr;
    IDTMStatus* status_ = nullptr;
    CUIManager* userInterfaces_ = nullptr;
    CMessageDecoupler* decoupler_ = nullptr;
    std::vector<ULONG> cookies_;
};
