#pragma once

#include "DeviceModel/MenuItemBase.h"
#include "platform/xml/Dom.h"

class CBitEnumParameter;
class CBrandingManager;
class CEnumParameter;
class CNumericParameter;
class CParameterBase;
class CPrimitiveParameter;
class INameLookup;
class IOperations;
class IVirtualMemory;

// Writes the page of a menu item into a layout: a GenericView, or a TabbedContainer with one for each tab,
// and in it an element for each control, which depends on the kind of its parameter. Made for one request.
class CMenuPageBuilder {
public:
    struct Environment {
        IVirtualMemory& memory;
        INameLookup& names;
        IOperations* operations;           // without them there are no buttons of methods
        const CBrandingManager* branding;  // without it there are no pictures of the device
        bool fillsEmptyPages;              // with that picture
    };

    explicit CMenuPageBuilder(const Environment& environment) : environment_(environment) {}

    void BuildView(const CMenuItemBase& item, IXMLDOMNode* parent);

private:
    IXMLDOMElementPtr GetView(const CMenuItemBase& item, IXMLDOMNode* parent);
    void BuildEntry(const MenuEntry& entry);
    void BuildParameter(CParameterBase* parameter, const MenuEntry& entry);
    void BuildParameterControl(CPrimitiveParameter& parameter, const MenuEntry& entry);
    void BuildNumericControl(CNumericParameter& parameter, const MenuEntry& entry);
    void BuildOptionControl(CEnumParameter& parameter, const MenuEntry& entry);
    void BuildBitEnumControl(CBitEnumParameter& parameter, const MenuEntry& entry);
    void BuildGenericControl(CPrimitiveParameter& parameter, const MenuEntry& entry);
    void BuildFloatBar(const MenuEntry& entry);
    void BuildMethodControl(const std::wstring& name);
    void BuildImage(const std::wstring& path, const std::wstring& tag);
    void BuildDevicePicture();

    using Attributes = std::initializer_list<std::pair<const wchar_t*, std::wstring>>;
    IXMLDOMElementPtr AppendControl(const wchar_t* name, Attributes attributes);
    void AddLocation(IXMLDOMElement* control);

    const Environment environment_;
    // The page that is being built, and the place of its next control.
    IXMLDOMElementPtr view_;
    bool hasTwoColumns_ = false;
    bool startsRow_ = true;
    bool isSecondColumn_ = false;
};
