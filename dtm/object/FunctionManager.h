#pragma once

#include <map>
#include <memory>
#include <string>

#include "dtm/object/Functions.h"
#include "platform/xml/Dom.h"

class CUIManager;
class IDTMBaseCallback;
class IDTMNotification;
class IDTMStatus;

// The DTM's functions: the document that the frame reads, and an entry for each function.
//
// Documents come and go as texts. A function call names a function by its "func:functionId"; an operation
// phase document holds one "operationPhase". It belongs to the frame's thread.
class CFunctionManager {
public:
    // Comes first. All of the same DTM object.
    void CreateFunctionsDocument(IDTMStatus* status, IDTMNotification* notification,
                                 CUIManager* userInterfaces, IDTMBaseCallback* callback);

    // The user interface of a called function. These throw FunctionNotFound for a function without one.
    std::wstring FindActiveXClassId(const std::wstring& functionCall);  // without braces
    std::wstring FindActiveXProgId(const std::wstring& functionCall);
    // Executes a function without a user interface; throws when it is not available.
    void ExecuteFunction(const std::wstring& invokeId, const std::wstring& functionCall);

    LONG GetOperationPhase(const std::wstring& document);
    void UpdateFunctionStatus(LONG operationPhase);
    // The function list with each function's present status.
    std::wstring GetXML(const std::wstring& operationPhaseDocument);
    IXMLDOMDocument2Ptr GetFunctionsDocument() const { return document_; }

    // Replaces the document; the entries stay.
    void LoadTemplate(const std::wstring& xml);
    void LoadTemplateFromFile(const std::wstring& path);

    // Throws FunctionNotFound unless the function is enabled, or printable.
    void CheckFunctionAvailable(LONG functionId, bool printing);
    std::wstring GetFunctionCall(LONG functionId, bool check, LONG operationPhase, LONG applicationId);
    std::wstring GetPrintFunctionCall(LONG functionId, bool check, LONG operationPhase, LONG applicationId);

    // The list is empty again, as in the beginning.
    void RemoveFunctions();
    // An id that is there already throws InvalidKey. The functions belong to this object.
    void RegisterFunction(std::unique_ptr<IFunction> function);
    CFunctionBase* AddFunctionsElement(LONG functionId, const std::wstring& labelKey,
                                       FunctionAvailability availability, bool printable);
    CFunctionActiveX* AddFunction(LONG functionId, const std::wstring& labelKey, const std::wstring& progId,
                                  FunctionAvailability availability, bool printable);
    CFunctionActiveX* AddStandardFunction(LONG functionId, LONG applicationId, const std::wstring& progId,
                                          FunctionAvailability availability, bool printable);

private:
    struct Attribute {
        const wchar_t* name;
        const wchar_t* value;
    };

    LONG GetFunctionId(const std::wstring& functionCall);
    IFunction* FindFunctionById(LONG functionId);
    void CheckNew(LONG functionId);
    IXMLDOMElementPtr AppendElement(const wchar_t* name, LONG functionId,
                                    std::initializer_list<Attribute> attributes);
    template <class Function>
    Function* Add(std::unique_ptr<Function> function, const std::wstring& labelKey,
                  FunctionAvailability availability);
    std::wstring BuildFunctionCall(LONG functionId, LONG operationPhase, LONG applicationId);
    void TakeTemplate(const IXMLDOMDocument2Ptr& document);

    std::map<LONG, std::unique_ptr<IFunction>> functions_;
    IXMLDOMDocument2Ptr document_;
    IDTMStatus* status_ = nullptr;
    IDTMNotification* notification_ = nullptr;
    CUIManager* userInterfaces_ = nullptr;
    IDTMBaseCallback* callback_ = nullptr;
};
