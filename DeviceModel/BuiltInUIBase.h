#pragma once

#include <optional>
#include <span>
#include <stdexcept>
#include <string>

#include "platform/system/Types.h"
#include "platform/system/Wait.h"
#include "platform/xml/Dom.h"

class CMethodEnvironment;
class CUILayoutDescriptionWriter;
class ILocalVariableAccess;

// A page of a method, as the user interfaces get it:
//   <MethodPage>
//     <UILayoutDescription>...</UILayoutDescription>     the layout of the page
//     <ControlData tag="static_control" label="..."/>    its message
//     <Response clicked="ok"/>                           the answer that is expected
//   </MethodPage>
// The user interface answers with a document that has the attribute "clicked" and, on pages that ask for one,
// the value as //Response/Value/@value.
class CBuiltInUIBase {
public:
    enum Response : LONG { Cancel = 0, Ok = 1, Yes = 2, No = 3, Other = 4 };

    explicit CBuiltInUIBase(const std::wstring& title);  // a text key
    virtual ~CBuiltInUIBase() = default;

    virtual bool WaitsForResponse() { return true; }
    virtual void Execute() {}  // after an answer that is no cancel

    // A page may change while it waits: after each interval it is shown again with a new message, until there
    // is none.
    virtual DWORD GetRefreshInterval() { return INFINITE; }
    virtual std::optional<std::wstring> GetNextMessage() { return {}; }

    // The title alone, which is a whole page where nobody shall answer. What comes next goes below it.
    CUILayoutDescriptionWriter BuildCaption();
    std::wstring GetPageXml() { return document_->Getxml().str(); }
    void SetMessage(const std::wstring& message);  // without one leading line feed
    // Throws, and keeps the page, when the text is no XML.
    void SetResponse(const std::wstring& response);
    LONG GetResponseCode() const { return response_; }
    std::wstring GetResponseValue();  // raises E_POINTER when the answer has none

protected:
    // A caption, the message and two buttons.
    void BuildPage(const std::wstring& message);

private:
    std::wstring title_;
    IXMLDOMDocument2Ptr document_;  // the page, then the answer
    LONG response_ = Other;
};

class invalid_message_exception : public std::runtime_error {
public:
    invalid_message_exception() : std::runtime_error("Input message is invalid!") {}
};

// Puts values into a message: "%{0}" is the online value of the first parameter id, "%{name}" that of a local
// variable. What stands between "%" and "{" is ignored; "%%{0}" gives a "%" in front of the value.
class CBuiltInEmbedVarBase {
public:
    CBuiltInEmbedVarBase(CMethodEnvironment& environment, ILocalVariableAccess* variables,
                         std::span<const LONG> parameterIds)
        : environment_(environment), variables_(variables), parameterIds_(parameterIds) {}
    virtual ~CBuiltInEmbedVarBase() = default;

    // Throws invalid_message_exception when there is no such value.
    std::wstring ExpandMessage(const std::wstring& message);

protected:
    bool readFromDevice_ = false;  // each parameter, before its value is taken

    ILocalVariableAccess* GetVariables() { return variables_; }

private:
    std::wstring GetValue(const std::wstring& key);
    std::wstring GetParameterValue(ULONG index);

    CMethodEnvironment& environment_;
    ILocalVariableAccess* variables_;
    std::span<const LONG> parameterIds_;
};

// A message that the user confirms.
class CBuiltInAcknowledge : public CBuiltInUIBase, public CBuiltInEmbedVarBase {
public:
    CBuiltInAcknowledge(const std::wstring& title, CMethodEnvironment& environment,
                        ILocalVariableAccess* variables, const std::wstring& message,
                        std::span<const LONG> parameterIds);
};

// A message whose values follow the device.
class CBuiltInRefreshMessage : public CBuiltInAcknowledge {
public:
    CBuiltInRefreshMessage(const std::wstring& title, CMethodEnvironment& environment,
                           ILocalVariableAccess* variables, const std::wstring& message,
                           std::span<const LONG> parameterIds)
        : CBuiltInAcknowledge(title, environment, variables, message, parameterIds), message_(message) {
        readFromDevice_ = true;
    }

    DWORD GetRefreshInterval() override { return 1000; }
    std::optional<std::wstring> GetNextMessage() override { return ExpandMessage(message_); }

private:
    std::wstring message_;
};

// A message that counts seconds down and then goes by itself.
class CBuiltInDelayMessage : public CBuiltInAcknowledge {
public:
    CBuiltInDelayMessage(const std::wstring& title, CMethodEnvironment& environment,
                         ILocalVariableAccess* variables, const std::wstring& message,
                         std::span<const LONG> parameterIds, ULONG seconds)
        : CBuiltInAcknowledge(title, environment, variables, message, parameterIds),
          message_(message),
          seconds_(seconds) {}

    bool WaitsForResponse() override { return seconds_ > 0; }
    DWORD GetRefreshInterval() override { return 1000; }
    std::optional<std::wstring> GetNextMessage() override;

private:
    std::wstring message_;
    ULONG seconds_;  // that remain
};

// A message with a field, whose value goes into a local variable.
class CBuiltInInputValue : public CBuiltInAcknowledge {
public:
    CBuiltInInputValue(const std::wstring& title, CMethodEnvironment& environment,
                       ILocalVariableAccess* variables, const std::wstring& message,
                       std::span<const LONG> parameterIds, const std::wstring& variable)
        : CBuiltInAcknowledge(title, environment, variables, message, parameterIds), variable_(variable) {}

    void Execute() override;
    LONG GetStatus() const { return status_; }  // 3 until the value was taken, then 0

private:
    std::wstring variable_;
    LONG status_ = 3;
};
