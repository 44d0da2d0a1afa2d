/*
 * Turns a menu item into the XML of its page. BuildView finds or creates the view and walks
 * through the entries; BuildEntry picks a builder by the kind of the entry, and for a parameter
 * the class and then the value type decide on the control. The builders append to view_, and
 * AddLocation gives a control its place from the column and row flags, which the NextColumn and
 * NextRow entries move. These members belong to the page in progress, so one object must not build
 * two pages at the same time.
 */
#include "DeviceModel/MenuPageBuilder.h"

#include <algorithm>
#include <iterator>

#include "DeviceModel/BitEnumParameter.h"
#include "DeviceModel/BrandingManager.h"
#include "DeviceModel/CompoundParameter.h"
#include "DeviceModel/DirectoryHelper.h"
#include "DeviceModel/EnumParameter.h"
#include "DeviceModel/ICommonServices.h"
#include "DeviceModel/IMethod.h"
#include "DeviceModel/IOperations.h"
#include "DeviceModel/IVirtualMemory.h"
#include "DeviceModel/IndexParameter.h"
#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/StringParameter.h"
#include "DeviceModel/UILayoutDescriptionWriter.h"
#include "dtm/runtime/Conversions.h"
#include "dtm/runtime/LanguageSupport.h"

namespace {

// The controls that need nothing but their name, and what of an entry they heed.
constexpr struct GenericControl {
    // Both ends belong to the range, and a type between them matches too, so the rows depend on
    // the numeric order of the ValueType constants. The first matching row wins.
    LONG firstType;
    LONG lastType;
    const wchar_t* name;
    // Where this is false, the help id of an entry is dropped without notice.
    bool hasHelp;
    // Set for the combo boxes only; other controls ignore the width of an entry.
    bool hasWidth;
} genericControls[] = {
    {ValueType::Index8, ValueType::Index32, L"FdtCustomComboBoxControl", true, true},
    {ValueType::Enum8, ValueType::Enum32, L"FdtCustomComboBoxControl", true, true},
    {ValueType::PackedAscii, ValueType::PackedAscii, L"FdtPackedAsciiControl", false, false},
    {ValueType::Ascii, ValueType::BitString, L"FdtTextControl", true, false},
    {ValueType::OctetString, ValueType::OctetString, L"FdtTextControl", false, false},
    {ValueType::Date, ValueType::Date, L"FdtDatePickerControl", true, false},
    {ValueType::Time, ValueType::Time, L"FdtTextControl", true, false},
    {ValueType::CustomDate, ValueType::CustomDate, L"FdtDatePickerControl", true, false},
};

// The attributes appear in the text in the order in which they were first set, and the tests
// compare that text, so moving a call changes the expected result.
void Set(IXMLDOMElement* element, const wchar_t* name, const std::wstring& value) {
    element->setAttribute(name, _bstr_t(value));
}

void SetHelp(IXMLDOMElement* control, const MenuEntry& entry) {
    // Only -1 means no help; an id of 0 is written.
    if (entry.helpContextId != -1) Set(control, L"helpContextID", std::to_wstring(entry.helpContextId));
}

void SetIcon(IXMLDOMElement* control, const MenuEntry& entry) {
    // Written for 0 as well as for 1, unlike the help id, which is left out when there is none.
    Set(control, L"showInstanceDatasetIcon", CConversions::to_string(entry.instanceIcon));
}

}  // namespace

// --- Pages ---

void CMenuPageBuilder::BuildView(const CMenuItemBase& item, IXMLDOMNode* parent) {
    if (auto* container = dynamic_cast<const CTabContainerMenuItem*>(&item)) {
        // A container without tabs leaves no element at all.
        if (container->GetTabs().empty()) return;
        const IXMLDOMElementPtr tabs =
            AppendElement(parent, L"TabbedContainer", {{L"viewId", std::to_wstring(item.GetId())}});
        // Each tab is a page of its own and passes through the whole method again. A container
        // within a container works the same way.
        for (const auto& tab : container->GetTabs()) BuildView(*tab, tabs);
        return;
    }
    view_ = GetView(item, parent);
    // The place starts afresh for each page; otherwise a tab whose last control stood in the
    // second column would pass that on to the next tab.
    hasTwoColumns_ = item.HasTwoColumns();
    startsRow_ = true;
    isSecondColumn_ = false;
    const std::vector<MenuEntry>& entries = item.GetEntries();
    for (const MenuEntry& entry : entries) {
        // A hidden entry is skipped before it can touch the place, so when the first control of a
        // row is hidden, the next one shown still starts the row.
        if (entry.visible) BuildEntry(entry);
    }
    // Counts the entries as described, not as shown: a page whose entries are all hidden is not
    // empty and gets no picture, and a title followed by a column step is no longer alone.
    const bool isTitleOnly =
        entries.size() == 1 && entries[0].visible && entries[0].kind == MenuEntry::Caption;
    // A lone title gets the picture in any case; only the page without entries depends on the
    // setting.
    if (isTitleOnly || (entries.empty() && environment_.fillsEmptyPages)) BuildDevicePicture();
}

// The layout has an empty page 0 from the start.
IXMLDOMElementPtr CMenuPageBuilder::GetView(const CMenuItemBase& item, IXMLDOMNode* parent) {
    const std::wstring id = std::to_wstring(item.GetId());
    if (const IXMLDOMElementPtr view = parent->selectSingleNode(L"./GenericView[@viewId='" + id + L"']")) {
        // An existing view is used as it stands; the label, layout and help id of the item are not
        // written to it.
        return view;
    }
    const IXMLDOMElementPtr view = AppendElement(
        parent, L"GenericView",
        {{L"viewId", id},
         {L"label", item.GetLabel()},
         {L"layoutManager", item.HasTwoColumns() ? L"DoubleColumnLayout" : L"SingleColumnLayout"}});
    if (item.HasTwoColumns()) {
        Set(view, L"verticalDivider", CConversions::to_string(item.HasVerticalDivider()));
    }
    // The view spells this attribute helpContextId, while its controls have helpContextID. XML
    // names are case-sensitive, so the two must not be unified on one side only.
    if (item.GetHelpContextId() >= 0) Set(view, L"helpContextId", std::to_wstring(item.GetHelpContextId()));
    return view;
}

void CMenuPageBuilder::BuildEntry(const MenuEntry& entry) {
    switch (entry.kind) {
        case MenuEntry::Parameter: BuildParameter(environment_.memory.GetParameter(entry.id), entry); break;
        case MenuEntry::NestedParameter:
            BuildParameter(ResolveNestedParameter(environment_.memory, entry.id, entry.indexPath), entry);
            break;
        case MenuEntry::Method: BuildMethodControl(entry.text); break;
        case MenuEntry::Caption:
            AddLocation(AppendControl(L"FdtCaptionControl", {{L"label", entry.text}}));
            break;
        case MenuEntry::StaticText:
            AddLocation(AppendControl(L"FdtStaticTextControl", {{L"label", entry.text}}));
            break;
        case MenuEntry::Image: BuildImage(entry.text, L""); break;
        case MenuEntry::FloatBar: BuildFloatBar(entry); break;
        case MenuEntry::CustomDialog:
            AddLocation(AppendControl(L"FdtCustomDialogControl", {{L"tag", std::to_wstring(entry.id)}}));
            break;
        // Holds until the next NextRow, for any number of controls. The start of a row is left
        // alone: NextRow followed by NextColumn puts the next control at newRow 1, column 1.
        case MenuEntry::NextColumn: isSecondColumn_ = true; return;
        case MenuEntry::NextRow:
            startsRow_ = true;
            isSecondColumn_ = false;
            return;
    }
    // Reached by the kinds that leave the switch with break. The two steps return earlier, so the
    // row start that NextRow sets lasts until the next entry.
    startsRow_ = false;
}

IXMLDOMElementPtr CMenuPageBuilder::AppendControl(const wchar_t* name, Attributes attributes) {
    return AppendElement(view_, name, attributes);
}

// The last step of every control.
void CMenuPageBuilder::AddLocation(IXMLDOMElement* control) {
    // The reader of a page with one column gets the controls in document order alone, without
    // places.
    if (!hasTwoColumns_) return;
    AppendElement(control, L"Location",
                  {{L"newRow", CConversions::to_string(startsRow_)},
                   {L"column", CConversions::to_string(isSecondColumn_)}});
}

// --- Parameters ---

void CMenuPageBuilder::BuildParameter(CParameterBase* parameter, const MenuEntry& entry) {
    // A null pointer stays null through both casts, so an id that the data set does not know
    // builds nothing.
    if (auto* primitive = dynamic_cast<CPrimitiveParameter*>(parameter)) {
        // The parameter has its own visibility besides that of the entry, and both must allow the
        // control.
        if (primitive->IsVisible()) BuildParameterControl(*primitive, entry);
    } else if (auto* image = dynamic_cast<CImageParameter*>(parameter)) {
        // The path of an image parameter is translated first, so it can differ by language, and
        // its id becomes the tag. A picture entry passes its path unchanged and has an empty tag.
        BuildImage(CDirectoryHelper::MakeAbsolutePath(TranslateText(image->GetImagePath())),
                   std::to_wstring(image->GetID()));
    }
}

void CMenuPageBuilder::BuildParameterControl(CPrimitiveParameter& parameter, const MenuEntry& entry) {
    // The entries of an enumeration may be refilled meanwhile.
    const CParametersLock lock(environment_.memory);
    auto* enumeration = dynamic_cast<CEnumParameter*>(&parameter);
    if (enumeration && enumeration->GetDisplayStyle() == CEnumParameter::OPTION_BUTTONS) {
        BuildOptionControl(*enumeration, entry);
    } else if (auto* bits = dynamic_cast<CBitEnumParameter*>(&parameter)) {
        BuildBitEnumControl(*bits, entry);
    } else if (auto* number = dynamic_cast<CNumericParameter*>(&parameter);
               number && !dynamic_cast<IIndexParameter*>(&parameter)) {
        // An index parameter is kept out even if it is numeric, so that it falls through to the
        // table and gets a combo box.
        BuildNumericControl(*number, entry);
    } else {
        // Enumerations with another display style than option buttons arrive here too, and their
        // value type leads to the combo box.
        BuildGenericControl(parameter, entry);
    }
}

void CMenuPageBuilder::BuildNumericControl(CNumericParameter& parameter, const MenuEntry& entry) {
    const IXMLDOMElementPtr control =
        AppendControl(L"FdtNumericControl", {{L"tag", std::to_wstring(parameter.GetID())}});
    // The attribute is written only to switch the control off; the option control below always
    // carries it.
    if (entry.readOnly) Set(control, L"enabled", L"0");
    SetHelp(control, entry);
    SetIcon(control, entry);
    const std::wstring& format = parameter.GetOptions().GetEditFormat();
    if (!format.empty()) Set(control, L"editFormat", format);
    AddLocation(control);
}

void CMenuPageBuilder::BuildOptionControl(CEnumParameter& parameter, const MenuEntry& entry) {
    const IXMLDOMElementPtr control =
        AppendControl(L"FdtOptionControl", {{L"tag", std::to_wstring(parameter.GetID())}});
    SetHelp(control, entry);
    Set(control, L"enabled", CConversions::to_string(!entry.readOnly));
    SetIcon(control, entry);
    bool isHorizontal = false;
    LONG itemsPerLine = 0;
    parameter.GetOptionLayout(isHorizontal, itemsPerLine);
    Set(control, L"horizontal", CConversions::to_string(isHorizontal));
    // The count is written unsigned: -1 becomes 4294967295, as the test of the controls expects.
    Set(control, L"itemsEachLine", std::to_wstring(static_cast<ULONG>(itemsPerLine)));
    ULONG value = 0;
    // The end of the list is known only by the false that the call returns for an index past it.
    for (ULONG i = 0; parameter.GetPossibleValueAt(i, value); ++i) {
        AppendChoiceCollection(control, TranslateText(parameter.GetValueDescription(value)),
                               std::to_wstring(value));
    }
    AddLocation(control);
}

void CMenuPageBuilder::BuildBitEnumControl(CBitEnumParameter& parameter, const MenuEntry& entry) {
    // The display style changes only the name of the element; the list of bits is the same for
    // both.
    const bool isLed = parameter.GetDisplayStyle() == CBitEnumParameter::LED;
    const IXMLDOMElementPtr control = AppendControl(isLed ? L"FdtLEDControl" : L"FdtBitEnumeratedControl",
                                                    {{L"tag", std::to_wstring(parameter.GetID())}});
    if (entry.readOnly) Set(control, L"enabled", L"0");
    // No help id is written for this control, even when the entry has one.
    SetIcon(control, entry);
    const IXMLDOMElementPtr list = AppendElement(control, L"BitEnumeratorList");
    ULONG mask = 0;
    // Each value is the mask of a bit, not its position, and it also serves as the key for the
    // label and the help text.
    for (ULONG i = 0; parameter.TryGetPossibleValueAt(i, mask); ++i) {
        const IXMLDOMElementPtr bit =
            AppendElement(list, L"BitEnumerator",
                          {{L"label", TranslateText(parameter.GetValueDescription(mask))},
                           {L"value", std::to_wstring(mask)}});
        const std::wstring help = parameter.GetValueHelp(mask);
        if (!help.empty()) Set(bit, L"tooltip", TranslateText(help));
        Set(bit, L"status", L"ok");
    }
    AddLocation(control);
}

// Parameters of other types have no control.
void CMenuPageBuilder::BuildGenericControl(CPrimitiveParameter& parameter, const MenuEntry& entry) {
    const LONG type = parameter.GetValueType();
    const auto generic = std::ranges::find_if(genericControls, [&](const GenericControl& row) {
        return type >= row.firstType && type <= row.lastType;
    });
    // Leaves before anything is appended, so an unsupported type puts no empty element on the
    // page.
    if (generic == std::end(genericControls)) return;

    const IXMLDOMElementPtr control =
        AppendControl(generic->name, {{L"tag", std::to_wstring(parameter.GetID())}});
    if (generic->hasWidth && entry.controlWidth != -1) {
        AppendElement(control, L"OverwriteSize", {{L"controlWidth", std::to_wstring(entry.controlWidth)}});
    }
    if (generic->hasHelp) SetHelp(control, entry);
    auto* text = dynamic_cast<CStringParameter*>(&parameter);
    // The length can come only from a string parameter, so the wish for automatic size has no
    // effect on a combo box.
    if (text && entry.autoSize) {
        Set(control, L"autoSize", L"1");
        Set(control, L"stringLength", std::to_wstring(text->GetStringLength()));
    }
    if (entry.readOnly) Set(control, L"enabled", L"0");
    SetIcon(control, entry);
    AddLocation(control);
}

void CMenuPageBuilder::BuildFloatBar(const MenuEntry& entry) {
    // A missing parameter and one that is not numeric are both turned away by this cast. The bar
    // shares its tag with the numeric control of the same parameter, so both may stand on one
    // page.
    if (!dynamic_cast<CNumericParameter*>(environment_.memory.GetParameter(entry.id))) return;
    const IXMLDOMElementPtr control = AppendControl(
        L"FdtFloatBarControl",
        {{L"tag", std::to_wstring(entry.id)}, {L"horizontalBar", CConversions::to_string(entry.horizontal)}});
    SetIcon(control, entry);
    AddLocation(control);
}

// --- Methods and pictures ---

void CMenuPageBuilder::BuildMethodControl(const std::wstring& name) {
    // Without operations each method counts as unknown, and its entry gives no button.
    IMethod* method = environment_.operations ? environment_.operations->GetMethodByName(name) : nullptr;
    if (!method || !method->IsVisible()) return;
    // An icon or a text of its own, either one is enough, calls for the label button; the plain
    // one gets only the tag and the action id.
    const bool isPlain = !method->HasIcon() && !method->HasButtonText();
    const IXMLDOMElementPtr control =
        AppendControl(isPlain ? L"FdtButtonControl" : L"FdtLabelButtonControl", {{L"tag", name}});
    if (method->HasIcon()) {
        Set(control, L"icon", CDirectoryHelper::MakeAbsolutePath(TranslateText(method->GetIcon())));
    }
    if (method->HasButtonText()) Set(control, L"buttonText", TranslateText(method->GetButtonText()));
    // The tag carries the name and this the number that the lookup gives for it. It is asked for
    // only after the method has proved to exist and to be visible.
    Set(control, L"actionId", std::to_wstring(environment_.names.GetIDForName(name)));
    AddLocation(control);
}

void CMenuPageBuilder::BuildImage(const std::wstring& path, const std::wstring& tag) {
    AddLocation(AppendControl(L"FdtImageControl", {{L"tag", tag}, {L"imagePath", path}}));
}

void CMenuPageBuilder::BuildDevicePicture() {
    // Goes through BuildImage like any picture, so it lands after the entries built so far and
    // gets a place on a page with two columns.
    if (environment_.branding) BuildImage(environment_.branding->GetLargeDevicePicturePath(L""), L"");
}
