#include "ui/framework/controls/LEDControl.h"

#include <algorithm>

#include "dtm/runtime/Conversions.h"
#include "ui/framework/GlobalUtilities.h"
#include "ui/framework/controls/LEDIndicator.h"

namespace {

constexpr int rowHeight = 25;
constexpr int markSize = 16;
constexpr int markInset =
    (CLEDIndicator::size - markSize) / 2;  // the mark stands in the middle of the first row

ULONG ReadBit(IXMLDOMNode* element) {
    return CConversions::to_unsigned_long(CGlobalUtilities::GetNodeValue(element, L"./@value", L"0"));
}

}  // namespace

CFdtLEDControl::CFdtLEDControl(ULONG controlId, IApplicationView* view, IUIController* controller,
                               bool stateToolTips)
    : CFdtControlBase(L"FdtLEDControl", controlId, view, controller, stateToolTips) {}

CFdtLEDControl::~CFdtLEDControl() = default;

void CFdtLEDControl::Destroy() {
    leds_.clear();
    CFdtControlBase::Destroy();
}

// --- size and place ---

SIZE CFdtLEDControl::GetSize() {
    if (!IsWindow(label_)) return {};
    if (leds_.empty()) return {CFdtControlBase::GetSize().cx, kind_.labelHeight};
    int width = 0;
    for (const auto& led : leds_) width = std::max(width, led->GetWidth());
    const int gap = rowHeight - CLEDIndicator::size;
    return {GetControlPlace().left + width, static_cast<int>(leds_.size()) * rowHeight - gap};
}

POINT CFdtLEDControl::GetPosition() {
    POINT position = CFdtControlBase::GetPosition();
    if (IsWindow(label_)) position.y -= markInset;
    return position;
}

void CFdtLEDControl::MoveTo(int x, int y) {
    CFdtControlBase::MoveTo(x, y);
    Arrange();
}

void CFdtLEDControl::Arrange() {
    const POINT position = GetPosition();
    int top = position.y;
    for (const auto& led : leds_) {
        led->MoveTo(position.x + GetControlPlace().left, top);
        top += rowHeight;
    }
}

// --- a ControlData ---

void CFdtLEDControl::ApplyValue(IXMLDOMNode* controlData) {
    const ULONG value = ReadBit(controlData);
    std::vector<IXMLDOMNodePtr> bits;
    const IXMLDOMNodeListPtr nodes = controlData->selectNodes(L".//BitEnumerator");
    while (const IXMLDOMNodePtr node = nodes->nextNode()) bits.push_back(node);

    const bool isSame = bits.size() == leds_.size() &&
                        std::ranges::all_of(bits, [&](const auto& bit) { return Find(ReadBit(bit)); });
    if (!isSame) RemoveAll();
    for (const IXMLDOMNodePtr& element : bits) {
        const ULONG bit = ReadBit(element);
        CLEDIndicator* led = Find(bit);
        if (!led) {
            led = leds_.emplace_back(std::make_unique<CLEDIndicator>(view_->GetWindowHandle(), bit)).get();
        }
        const std::wstring label = CGlobalUtilities::GetNodeValue(element, L"./@label");
        led->SetLabel(label, MeasureText(label, GetStockObject(DEFAULT_GUI_FONT)));
        led->SetStatus(CGlobalUtilities::GetNodeValue(element, L"./@status"));
        led->SetOn(bit == 0 ? value == 0 : (value & bit) != 0);
        if (const IXMLDOMNodePtr tip = element->selectSingleNode(L"./@tooltip")) {
            SetToolTip(led->GetLamp(), tip->Gettext().str());
            SetToolTip(led->GetLabel(), tip->Gettext().str());
        }
    }
    Arrange();
}

void CFdtLEDControl::RemoveAll() {
    for (const auto& led : leds_) {
        SetToolTip(led->GetLamp(), {});
        SetToolTip(led->GetLabel(), {});
    }
    leds_.clear();
}

CLEDIndicator* CFdtLEDControl::Find(ULONG bit) const {
    const auto found = std::ranges::find(leds_, bit, [](const auto& led) { return led->GetBit(); });
    return found == leds_.end() ? nullptr : found->get();
}

void CFdtLEDControl::ApplyEditable(bool editable) {
    for (const auto& led : leds_) led->Enable(editable);
}
