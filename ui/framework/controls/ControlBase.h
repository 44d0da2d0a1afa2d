#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/window/Gdi.h"
#include "ui/framework/IApplicationView.h"
#include "ui/framework/IFdtControl.h"
#include "ui/framework/IUIController.h"
#include "ui/framework/IValidator.h"
#include "ui/framework/UIEvents.h"

// How wide the labels of new controls are. The layout parser changes it while it builds a view whose labels
// have a common width.
inline int DefaultLabelWidth = 160;

// What each kind of control has of what they share; the table is in ControlBase.cpp.
struct ControlKind {
    LPCWSTR typeName;  // of its elements in the layout

    // In pixels, from left to right. Between label and control stands the state mark, 16 x 16.
    int labelWidth;  // -1: DefaultLabelWidth
    int labelHeight;
    int labelToMark;
    int markToControl;
    int controlWidth;
    int controlHeight;
    int controlToUnit;
    int unitWidth;
    int unitHeight;

    unsigned attributes;  // of a ControlData that count for it; see the table
};

// Holds back what a control would send because its own windows change.
class CBlockEvents {
public:
    explicit CBlockEvents(bool& blocked) : blocked_(blocked), before_(blocked) { blocked_ = true; }
    ~CBlockEvents() { blocked_ = before_; }
    CBlockEvents(const CBlockEvents&) = delete;
    CBlockEvents& operator=(const CBlockEvents&) = delete;

private:
    bool& blocked_;
    const bool before_;
};

// The base of all controls: a row of windows with a label, a state mark, the control's own window and a unit,
// as far as its kind has them. A class adds its own window, its value and what is special about it:
//
//     class CFdtTextControl : public CWindowImpl<CFdtTextControl>, public CFdtControlBase {
//     public:
//         void Create() override;  // CreateRow, with the edit in its place
//     protected:
//         void ApplyValue(IXMLDOMNode* controlData) override;
//         std::optional<std::wstring> Validate() override;
//     };
//
// The windows belong to the view's window, in which they are created, and go with it.
class CFdtControlBase : public IFdtControl {
public:
    void Destroy() override;
    void SetLabel(const std::wstring& text) override;  // of the control's own window where there is no label
    std::wstring GetTypeName() override { return kind_.typeName; }
    ULONG GetControlId() override { return controlId_; }
    std::wstring GetTag() override { return tag_; }
    void SetViewId(LONG id) override { viewId_ = id; }
    void UpdateFromXml(IXMLDOMNode* controlData) override;
    LONG GetState() override { return state_; }
    bool HasWrongInput() override { return hasWrongInput_; }
    void UpdateReadOnly() override;

    SIZE GetSize() override;
    POINT GetPosition() override;
    void MoveTo(int x, int y) override;
    void SetColumnWidth(int width) override { columnWidth_ = width; }

    // --- what the layout says; the first four before Create ---
    void SetControlWidth(int width) { kind_.controlWidth = width; }
    void SetControlHeight(int height) { kind_.controlHeight = height; }
    void SetLabelLines(int lines);
    void SetHelpContextId(DWORD id);
    void SetTag(const std::wstring& tag) { tag_ = tag; }
    void SetUnitText(const std::wstring& text);
    void SetEnabled(bool enabled) { enabled_ = enabled; }  // until the next ControlData
    void SetFixedReadOnly(bool readOnly) { fixedReadOnly_ = readOnly; }
    // May be null.
    void SetValidator(std::unique_ptr<IValidator> validator) { validator_ = std::move(validator); }

protected:
    // `typeName` is one of the table. `stateToolTips`: the mark explains every state, not only errors.
    CFdtControlBase(LPCWSTR typeName, ULONG controlId, IApplicationView* view, IUIController* controller,
                    bool stateToolTips = false);

    // --- making the row ---

    // `create` makes the control's own window in the view's window at this place. It may be null for a
    // control that has several or none; these add their windows themselves.
    void CreateRow(const std::function<HWND(HWND parent, const RECT& place)>& create);
    // Where the control's own window belongs.
    RECT GetControlPlace() const;
    // Further windows that are measured, moved, shown and ended with the row.
    void AddWindow(HWND window);
    HWND AddText(const RECT& place, const std::wstring& text, DWORD style = 0);
    void AddMark(int x, int y);
    SIZE MeasureText(const std::wstring& text, HFONT font = nullptr) const;  // as one line
    // Of all windows of the row, in client coordinates of the view's window.
    RECT GetBounds() const;
    void Show(bool visible);

    // --- taking a ControlData; what these throw is shown as the control's error ---

    virtual void ApplyValue(IXMLDOMNode*) {}
    // Makes the windows of the control editable or not.
    virtual void ApplyEditable(bool editable);
    // Whose tip the ControlData has: the label, or the control's own window.
    virtual HWND GetToolTipWindow() const { return label_ ? label_ : control_; }
    void SetToolTip(HWND window, const std::wstring& text);  // empty: none

    // --- the state ---

    // Why the present value is not valid; nothing when it is.
    virtual std::optional<std::wstring> Validate() { return std::nullopt; }
    // What the validator has against the value, if there is one.
    std::optional<std::wstring> Check(const _variant_t& value);
    virtual bool IsModified() const { return modified_; }
    // Whether the user has put there what stands there, and the DTM has not taken it.
    virtual bool HasInput() const { return false; }
    bool IsAvailable() const { return available_; }
    // By layout, ControlData and the user's rights.
    bool IsEditable() const;
    // An error of the DTM; it stands until the next ControlData.
    void SetSemanticError(const std::wstring& text);
    void ClearSemanticError();
    bool HasSemanticError() const { return hasSemanticError_; }
    // Shows the state with mark and tip, and tells the view of a change.
    void UpdateState();

    // --- sending; nothing is sent while a ControlData is applied, or in the middle of the control's own
    // event: a question that it leads to takes the focus, and the same value would be sent again ---

    // Shows a refusal. False when the control has ended meanwhile: its caller then touches nothing of it.
    [[nodiscard]] bool SendEvent(CValueEvent& event);
    [[nodiscard]] bool SendAction(LONG actionId, const std::wstring& tag = {});
    bool AreEventsBlocked() const { return eventsBlocked_ || isSending_; }
    CBlockEvents BlockEvents() { return CBlockEvents(eventsBlocked_); }

    IApplicationView* const view_;
    IUIController* const controller_;
    ControlKind kind_;
    HWND label_ = nullptr;
    HWND mark_ = nullptr;
    HWND control_ = nullptr;
    HWND unit_ = nullptr;
    int columnWidth_ = 0;  // 0 until the layout manager has told it

private:
    bool Heeds(unsigned attribute) const { return (kind_.attributes & attribute) != 0; }
    void ApplyAttributes(IXMLDOMNode* controlData);
    void ApplyFlags(IXMLDOMNode* controlData);  // throws for what is none
    std::wstring GetStateToolTip(LONG state);
    bool Fire(CUIEventBase& event);  // false when the control has ended

    const ULONG controlId_;
    const bool stateToolTips_;
    LONG viewId_ = 0;
    std::wstring tag_;
    std::vector<HWND> windows_;
    DWORD helpContextId_ = 0;

    bool enabled_ = true;
    bool fixedReadOnly_ = false;
    bool available_ = true;
    bool refreshing_ = false;
    bool modified_ = false;
    bool hasSemanticError_ = false;
    std::wstring semanticError_;
    std::unique_ptr<IValidator> validator_;

    LONG state_ = ControlState::Normal;
    bool hasWrongInput_ = false;
    bool eventsBlocked_ = false;
    bool isSending_ = false;
};
