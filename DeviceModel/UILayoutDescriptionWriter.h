#pragma once

#include <initializer_list>
#include <string>
#include <utility>

#include "platform/system/Types.h"
#include "platform/xml/Dom.h"

// Writes the pages of a user interface: a UILayoutDescription with an ApplicationArea, a GenericView for each
// page and an element for each control. What the document holds of these already is used. Without a document
// or a view a call raises E_POINTER.
class CUILayoutDescriptionWriter {
public:
    enum Layout : LONG { SingleColumn = 0, Dummy = 1 };

    explicit CUILayoutDescriptionWriter(IXMLDOMDocument2* document);

    // The new element becomes the current view or control, to which the next call adds.
    IXMLDOMElementPtr AddGenericView(ULONG viewId, LONG layout, bool autoSizeLabels, ULONG helpContextId);
    IXMLDOMElementPtr AddStaticTextControl(ULONG controlId, const std::wstring& tag,
                                           const std::wstring& label);
    IXMLDOMElementPtr AddButtonControl(ULONG controlId, const std::wstring& tag, const std::wstring& label,
                                       ULONG actionId);
    IXMLDOMElementPtr AddCaptionControl(ULONG controlId, const std::wstring& label);

    // These do nothing without a current control.
    void AddOverwriteSize(LONG width, LONG height);
    bool SetGroupType(LONG group);

    void SetCurrentView(IXMLDOMElement* view) { view_ = view; }
    void SetCurrentControl(IXMLDOMElement* control) { control_ = control; }
    std::wstring GetXml();

private:
    IXMLDOMElementPtr FindOrAppend(const wchar_t* name, IXMLDOMNode* parent);
    IXMLDOMElementPtr AddControl(const wchar_t* name, ULONG controlId, const std::wstring& label);

    IXMLDOMDocument2Ptr document_;
    IXMLDOMElementPtr root_;
    IXMLDOMElementPtr applicationArea_;
    IXMLDOMElementPtr view_;
    IXMLDOMElementPtr control_;
};

// A new element at the end of the parent.
IXMLDOMElementPtr AppendElement(
    IXMLDOMNode* parent, const wchar_t* name,
    std::initializer_list<std::pair<const wchar_t*, std::wstring>> attributes = {});

// What stands inside a control's element: the range of a value, and the entries of a list, one for each call.
void AppendValidatorElement(IXMLDOMNode* control, bool isDouble, const std::wstring& minimum,
                            const std::wstring& maximum);
void AppendChoiceCollection(IXMLDOMNode* control, const std::wstring& caption, const std::wstring& tag);
void AppendBitEnumeratorList(IXMLDOMNode* control, const std::wstring& label, const std::wstring& value,
                             const std::wstring& tooltip, const std::wstring& status);
