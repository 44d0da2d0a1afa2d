#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "interfaces/FdtDtm.h"
#include "interfaces/NorvixSatellite.h"
#include "interfaces/PlendorSatellite.h"
#include "interfaces/Quorvane.h"
#include "platform/com/Object.h"

// A DTM for tests of user interfaces. It answers from texts and notes every call; a test may have it refuse,
// fail or be gone. It belongs to the thread of the user interfaces.
//
//     const TestDtmPtr dtm = CTestDtm::Make(L"C:" SOURCE_FOLDER "/ui/framework/testing/EveryControl.xml");
//     dtm->refusals[10] = L"Too fast";
class CTestDtm
    : public CComObjectRoot<IDispatchImpl<IDtm>, IDispatchImpl<IDTMBaseServices>,
                            IDispatchImpl<IParameterAccess>, IDispatchImpl<IUserInteraction>,
                            IDispatchImpl<IMethodInteraction>, IDispatchImpl<ITalvexActuatorDTMAccess>,
                            IDispatchImpl<IEnhancedDTMAccess>> {
public:
    // With the pages of a file such as EveryControl.xml, or none.
    static _com_ptr_t<CComObject<CTestDtm>> Make(const std::wstring& pages = {});
    static inline int living = 0;  // how many there are: 0 when nobody holds one any more

    // --- what happened: each call as "SetEngineeringValue 2 10 50", without out arguments ---

    std::vector<std::wstring> calls;
    std::vector<std::wstring> CallsOf(const std::wstring& operation) const;
    // In the middle of every call.
    std::function<void(const std::wstring& operation)> onCall;

    // --- what it answers ---

    // A UILayoutDescription with all entries and views, and the ControlData of all tags. A value that is
    // taken stands there afterwards.
    std::wstring layout = L"<UILayoutDescription/>";
    std::wstring viewData = L"<ViewData/>";
    std::wstring info =
        L"<DTMInfo name='Actuator' deviceDescription='' state='Online' dataSetState='default' "
        L"userLevel='planningEngineer' isPrivateDialogEnabled='1'/>";
    std::map<std::wstring, std::wstring> texts;  // by key; "##" and the key for others
    // By name; no value for others. "HasUnappliedEdits" follows the edits.
    std::map<std::wstring, std::wstring> items;
    LONG answer = 0;           // to every question, a MessageAnswer
    LONG functionDataSet = 2;  // that a function call edits

    std::map<std::wstring, std::wstring> files;  // what those to view hold, by path; others are refused

    std::map<LONG, std::wstring> refusals;          // why a parameter's value is not taken
    std::set<std::wstring> refused;                 // operations that answer no
    std::map<std::wstring, std::wstring> failures;  // operations that fail, with their error's description
    bool isGone = false;                            // all fail, as those of a process that has ended

    // Tells all controls that are registered. A failure of theirs is the result.
    HRESULT Notify(LONG kind, const std::wstring& payload);
    bool HasControls() const { return !controls_.empty(); }

    // IDtm
    HRESULT Environment(BSTR systemTag, IFdtContainer* container, VARIANT_BOOL* result) override;
    HRESULT InitNew(BSTR deviceType, VARIANT_BOOL* result) override;
    HRESULT Config(BSTR userInformation, VARIANT_BOOL* result) override;
    HRESULT SetCommunication(IFdtCommunication* communication, VARIANT_BOOL* result) override;
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override;
    HRESULT PrepareToReleaseCommunication(VARIANT_BOOL* result) override;
    HRESULT ReleaseCommunication(VARIANT_BOOL* result) override;
    HRESULT PrepareToDelete(VARIANT_BOOL* result) override;
    HRESULT SetLanguage(LONG languageId, VARIANT_BOOL* result) override;
    HRESULT GetFunctions(BSTR operationPhase, BSTR* functions) override;
    HRESULT InvokeFunctionRequest(BSTR invokeId, BSTR functionCall, VARIANT_BOOL* result) override;
    HRESULT PrivateDialogEnabled(VARIANT_BOOL enabled, VARIANT_BOOL* result) override;

    // IDTMBaseServices
    HRESULT CloseRequest(BSTR invokeId) override;
    HRESULT TranslateText(BSTR key, BSTR* text) override;
    HRESULT LockDataSet(VARIANT_BOOL* result) override;
    HRESULT UnlockDataSet(VARIANT_BOOL* result) override;
    HRESULT GetVersionInfo(BSTR* text) override;
    HRESULT GetDTMInfo(BSTR* document) override;
    HRESULT GetItem(BSTR key, VARIANT* value) override;
    HRESULT SetItem(BSTR key, VARIANT value, VARIANT_BOOL* result) override;
    HRESULT RegisterActiveXControl(BSTR controlId, BSTR invokeId, IDtmActiveXControl* control,
                                   VARIANT_BOOL lockDataSet, VARIANT_BOOL* result) override;
    HRESULT UnregisterActiveXControl(BSTR invokeId, VARIANT_BOOL unlockDataSet,
                                     VARIANT_BOOL* result) override;

    // IParameterAccess
    HRESULT GetLayoutDescription(BSTR progId, LONG dataSet, BSTR* layout) override;
    HRESULT GetViewDataForControls(BSTR progId, LONG dataSet, LONG viewId, BSTR* viewData) override;
    HRESULT GetViewData(LONG dataSet, BSTR controls, BSTR* viewData) override;
    HRESULT GetParameterDescription(LONG dataSet, LONG parameterId, LONG* parameterType,
                                    BSTR* controlData) override;
    HRESULT SetEngineeringValue(LONG dataSet, LONG parameterId, BSTR value, BSTR* errorText) override;
    HRESULT RequestParameterRead(LONG dataSet, BSTR requester, LONG parameterId, VARIANT_BOOL front) override;
    HRESULT RequestParameterWrite(LONG dataSet, BSTR requester, LONG parameterId,
                                  VARIANT_BOOL front) override;
    HRESULT CancelParameterReadRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result) override;
    HRESULT CancelParameterWriteRequests(BSTR requester, VARIANT_BOOL all, VARIANT_BOOL* result) override;
    HRESULT ManageEditSession(LONG dataSet, LONG code, BSTR text, VARIANT_BOOL* result) override;
    HRESULT EvaluateFunctionXML(BSTR functionCall, LONG* dataSet) override;
    HRESULT GetLayoutDescriptionAlt(BSTR progId, LONG dataSet, LONG viewId, BSTR* layout) override;

    // IUserInteraction
    HRESULT ShowUserMessage(LONG messageType, BSTR title, BSTR text) override;
    HRESULT AskUserQuestion(LONG messageType, BSTR title, BSTR text, LONG buttons, LONG defaultButton,
                            LONG* answer) override;

    // IMethodInteraction
    HRESULT QueueMethodRequest(BSTR requester, BSTR method, VARIANT_BOOL* result) override;
    HRESULT CancelMethod(BSTR method, VARIANT_BOOL* result) override;
    HRESULT SendMethodAnswer(BSTR page, VARIANT_BOOL* result) override;

    // ITalvexActuatorDTMAccess
    HRESULT UploadDataloggerRequest(BSTR filename, VARIANT_BOOL* result) override;
    HRESULT ResetDataloggerRequest(VARIANT_BOOL* result) override;
    HRESULT UploadEepromRequest(BSTR filename, VARIANT_BOOL* result) override;
    HRESULT ViewDataloggerFileRequest(BSTR filename, BSTR* fileContent, VARIANT_BOOL* result) override;
    HRESULT ViewEepromFileRequest(BSTR filename, BSTR* fileContent, VARIANT_BOOL* result) override;
    HRESULT RequestDefaultDataloggerFilename(VARIANT_BOOL* result) override;
    HRESULT RequestDefaultEepromFilename(VARIANT_BOOL* result) override;
    HRESULT CancelUploadDatalogger(VARIANT_BOOL* result) override;
    HRESULT CancelUploadEeprom(VARIANT_BOOL* result) override;

    // IEnhancedDTMAccess
    HRESULT RequestReadParameterList(LONG, BSTR, BSTR, VARIANT_BOOL) override { return E_NOTIMPL; }
    HRESULT RequestWriteParameterList(LONG dataSet, BSTR requester, BSTR list, VARIANT_BOOL front) override;

protected:
    CTestDtm() { ++living; }
    ~CTestDtm() { --living; }

private:
    template <class Work, class... Arguments>
    HRESULT Answer(const wchar_t* operation, Work work, const Arguments&... arguments);
    template <class... Arguments>
    HRESULT AnswerYes(const wchar_t* operation, VARIANT_BOOL* result, const Arguments&... arguments);
    HRESULT AnswerFile(const wchar_t* operation, BSTR filename, BSTR* fileContent, VARIANT_BOOL* result);
    HRESULT Enter(const std::wstring& operation, const std::wstring& call);

    std::map<std::wstring, IUpdateUIPtr> controls_;  // by invoke id
};

using TestDtmPtr = _com_ptr_t<CComObject<CTestDtm>>;
