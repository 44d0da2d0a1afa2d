#pragma once

#include <optional>
#include <string>

#include "platform/system/Types.h"
#include "ui/framework/ChoiceCollection.h"

// What the user does, as it goes through IUIController::FireEvent to the edit model. An event lives on its
// sender's stack; nobody keeps it. The model's answer stands in it afterwards.

class IUIEventCallback;

class CUIEventBase {
public:
    virtual ~CUIEventBase() = default;
    // Calls the operation for this kind; true when it has handled the event.
    virtual bool Accept(IUIEventCallback& handler) = 0;

    void SetError(std::wstring text) {
        failed = true;
        message = std::move(text);
    }

    bool failed = false;   // refused, or it went wrong
    std::wstring message;  // why, for the user
};

// --- the user has changed the value of a control, which fills these in ---

class CValueEvent : public CUIEventBase {
public:
    // The value as the DTM reads it; none when it is not valid.
    virtual std::optional<std::wstring> GetValidValue() const { return std::nullopt; }

    LONG viewId = 0;
    ULONG controlId = 0;
    std::wstring tag;
};

// A value that is not valid is sent too: the model does not write it.
class CTextDataSetEvent : public CValueEvent {
public:
    CTextDataSetEvent(std::wstring text, bool valid) : text(std::move(text)), valid(valid) {}
    bool Accept(IUIEventCallback& handler) override;
    std::optional<std::wstring> GetValidValue() const override {
        return valid ? std::optional(text) : std::nullopt;
    }

    std::wstring text;
    bool valid;
};

class CGenericSetEvent : public CValueEvent {  // a date, as "2024-03-05"
public:
    CGenericSetEvent(std::wstring text, bool valid) : text(std::move(text)), valid(valid) {}
    bool Accept(IUIEventCallback& handler) override;
    std::optional<std::wstring> GetValidValue() const override {
        return valid ? std::optional(text) : std::nullopt;
    }

    std::wstring text;
    bool valid;
};

class CBitEnumSetEvent : public CValueEvent {
public:
    CBitEnumSetEvent(ULONG value, bool valid) : value(value), valid(valid) {}
    bool Accept(IUIEventCallback& handler) override;
    std::optional<std::wstring> GetValidValue() const override {
        return valid ? std::optional(std::to_wstring(value)) : std::nullopt;
    }

    ULONG value;  // all bits; goes out as an unsigned number
    bool valid;
};

class CComboBoxSetEvent : public CValueEvent {
public:
    CComboBoxSetEvent(CChoice choice, int index) : choice(std::move(choice)), index(index) {}
    bool Accept(IUIEventCallback& handler) override;
    std::optional<std::wstring> GetValidValue() const override {
        return choice.IsEmpty() ? std::nullopt : std::optional(choice.GetTag());
    }

    CChoice choice;  // the empty one is never written
    int index;
};

class COptionSetEvent : public CValueEvent {
public:
    explicit COptionSetEvent(CChoice choice) : choice(std::move(choice)) {}
    bool Accept(IUIEventCallback& handler) override;

    CChoice choice;
};

// --- the user wants something done or shown ---

class CActionEvent : public CUIEventBase {
public:
    explicit CActionEvent(LONG actionId, std::wstring tag = {}) : actionId(actionId), tag(std::move(tag)) {}
    bool Accept(IUIEventCallback& handler) override;

    LONG actionId;     // -1: none
    std::wstring tag;  // of the control that sends it
    LONG status = 2;   // of a toggle in the toolbar: 0 pressed, 1 released
};

// Asks for a view that is not registered: the model may create it.
class CViewRequestEvent : public CUIEventBase {
public:
    explicit CViewRequestEvent(LONG viewId) : viewId(viewId) {}
    bool Accept(IUIEventCallback& handler) override;

    LONG viewId;
};

class CViewActivatedEvent : public CUIEventBase {
public:
    explicit CViewActivatedEvent(LONG viewId) : viewId(viewId) {}
    bool Accept(IUIEventCallback& handler) override;

    LONG viewId;
};

// --- for controls that ask for their content; no control does, and no operation takes them ---

class CValueGetEvent : public CValueEvent {
public:
    bool Accept(IUIEventCallback&) override { return false; }

    bool answered = false;
};

class CTextDataGetEvent : public CValueGetEvent {
public:
    std::wstring text;
};

class CComboBoxGetEvent : public CValueGetEvent {
public:
    CChoiceCollection choices;
};

class CBitEnumGetEvent : public CValueGetEvent {
public:
    ULONG value = 0;
};

class COptionGetEvent : public CValueGetEvent {
public:
    CChoiceCollection choices;
};

// Each operation tells whether the event has been handled.
class IUIEventCallback {
public:
    virtual ~IUIEventCallback() = default;

    virtual bool OnAction(CActionEvent& event) = 0;
    virtual bool OnViewActivated(CViewActivatedEvent& event) = 0;
    virtual bool OnViewRequest(CViewRequestEvent& event) = 0;
    virtual bool OnBitEnumSet(CBitEnumSetEvent& event) = 0;
    virtual bool OnComboBoxSet(CComboBoxSetEvent& event) = 0;
    virtual bool OnTextDataSet(CTextDataSetEvent& event) = 0;
    virtual bool OnGenericSet(CGenericSetEvent& event) = 0;
    virtual bool OnOptionSet(COptionSetEvent& event) = 0;
};

inline bool CTextDataSetEvent::Accept(IUIEventCallback& handler) {
    return handler.OnTextDataSet(*this);
}
inline bool CGenericSetEvent::Accept(IUIEventCallback& handler) {
    return handler.OnGenericSet(*this);
}
inline bool CBitEnumSetEvent::Accept(IUIEventCallback& handler) {
    return handler.OnBitEnumSet(*this);
}
inline bool CComboBoxSetEvent::Accept(IUIEventCallback& handler) {
    return handler.OnComboBoxSet(*this);
}
inline bool COptionSetEvent::Accept(IUIEventCallback& handler) {
    return handler.OnOptionSet(*this);
}
inline bool CActionEvent::Accept(IUIEventCallback& handler) {
    return handler.OnAction(*this);
}
inline bool CViewRequestEvent::Accept(IUIEventCallback& handler) {
    return handler.OnViewRequest(*this);
}
inline bool CViewActivatedEvent::Accept(IUIEventCallback& handler) {
    return handler.OnViewActivated(*this);
}
