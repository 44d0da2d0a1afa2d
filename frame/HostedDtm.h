#pragma once

#include <map>
#include <memory>
#include <string>
#include <type_traits>
#include <vector>

#include "frame/DtmFunctions.h"
#include "interfaces/FdtCommunication.h"
#include "interfaces/FdtDtm.h"
#include "platform/com/Stream.h"

class Host;
class PageWindow;

// One DTM of a host's project, and what the host keeps for it. The DTM is called through its interfaces only.
class HostedDtm {
public:
    // Creates the DTM object, which Enter and Load do again after its release.
    HostedDtm(Host& host, std::wstring systemTag, std::wstring progId);
    ~HostedDtm();

    const std::wstring& SystemTag() const { return systemTag_; }

    // Empty when the DTM has no such interface or is gone.
    template <class Interface>
    _com_ptr_t<Interface> As() const {
        return object_.GetInterfacePtr();
    }

    // Calls a method that answers with a flag: dtm.Ask(&IDtm::SetLanguage, 1033).
    template <class Interface, class... Parameters, class... Arguments>
    bool Ask(HRESULT (Interface::*method)(Parameters...), const Arguments&... arguments) const {
        const auto object = As<Interface>();
        VARIANT_BOOL answer = VARIANT_FALSE;
        return object && SUCCEEDED(((*object).*method)(Pass(arguments)..., &answer)) &&
               answer == VARIANT_TRUE;
    }
    // Calls a method that answers with a text: dtm.Read(&IDtmInformation::GetInformation).
    template <class Interface, class... Parameters, class... Arguments>
    std::wstring Read(HRESULT (Interface::*method)(Parameters...), const Arguments&... arguments) const {
        const auto object = As<Interface>();
        _bstr_t answer;
        if (object) ((*object).*method)(Pass(arguments)..., answer.GetAddress());
        return answer.str();
    }

    // --- the steps of its life; each answers whether the DTM took it ---

    // A new DTM, up to the choice of its device type.
    bool Enter();
    // The device type of that name out of the DTM's information document, or an empty text.
    std::wstring FindDeviceType(const std::wstring& name) const;
    bool Start(const std::wstring& deviceType);
    // A stored DTM, from `dataSet`.
    bool Load();
    // Into `dataSet`, which keeps its old bytes when the DTM fails.
    HRESULT Save();

    bool SetCommunication(IFdtCommunication* channel);
    // Waits for the DTM to let go of the channel.
    bool ReleaseCommunication();
    // Waits until it is prepared, and drops it.
    bool Release();
    // Drops the last reference of the host, whatever the DTM thinks of it: one that is not released lives on.
    void Drop();
    // Releases it, however far it has come.
    void End();

    // --- its user interfaces ---

    // In their present state.
    std::vector<DtmFunction> GetFunctions() const;

    // Answers the new control's invoke id, or an empty text when there is no control or it refuses. The
    // control of an installed class gets a window of its own, one that the host offers stays without.
    std::wstring OpenControl(const std::wstring& functionCall);
    // False when the control refuses or is unknown. Its window goes from the message loop.
    bool CloseControl(const std::wstring& invokeId);
    IDtmActiveXControlPtr FindControl(const std::wstring& invokeId) const;
    bool IsOpen(LONG functionId) const;
    // The invoke ids of those that are open, and the window of one; null when it has none.
    std::vector<std::wstring> GetControls() const;
    HWND FindWindowOfControl(const std::wstring& invokeId) const;

    std::vector<BYTE> dataSet;
    int lockCount = 0;      // data-set locks that the DTM holds
    int borrowedCount = 0;  // how often other DTMs hold this one
    bool preparedToRelease = false;
    bool preparedToReleaseCommunication = false;

private:
    // Texts of every kind become a BSTR that lives as long as the call.
    struct TextArgument {
        _bstr_t text;
        operator BSTR() const { return text.GetBSTR(); }
    };
    template <class Value>
    static auto Pass(const Value& value) {
        if constexpr (std::is_convertible_v<const Value&, std::wstring>) {
            return TextArgument{std::wstring(value)};
        } else {
            return value;
        }
    }

    struct Page {
        IDtmActiveXControlPtr control;
        std::shared_ptr<PageWindow> window;
        LONG functionId = 0;
    };

    void Create();
    Page CreatePage(const std::wstring& progId, const std::wstring& functionCall,
                    const std::wstring& invokeId);
    bool EnterEnvironment();
    bool Configure();

    Host& host_;
    const std::wstring systemTag_;
    const std::wstring progId_;
    IUnknownPtr object_;
    std::map<std::wstring, Page> pages_;  // by invoke id
    int lastControl_ = 0;
    int lastSave_ = 0;
    int storedSave_ = 0;  // whose bytes `dataSet` has
};
