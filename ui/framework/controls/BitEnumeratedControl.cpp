/*
 * Shows a number as a column of check boxes, one for each enumerator read from the XML, and turns
 * clicks back into a new number. A click goes from the box to SetBit of the control, which updates
 * value_, validates it and sends an event. In the other direction ApplyValue takes the number from
 * the data and has each box show its part of it.
 */
#include "ui/framework/controls/BitEnumeratedControl.h"

#include <algorithm>

#include "dtm/runtime/Conversions.h"
#include "platform/window/ButtonMessages.h"
#include "platform/window/StaticMessages.h"
#include "ui/framework/GlobalUtilities.h"

namespace {

constexpr int boxWidth = 15;
constexpr int boxToText = 10;
constexpr int rowGap = 10;
constexpr int textHeight = 24;

}  // namespace

// --- a check box ---

BOOL CBitEnumeratedCheckBox::ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                                                  LRESULT& result, DWORD) {
    const MessageRouter route(this, window, message, wParam, lParam, result);
    return route.ReflectedCommandCode(BN_CLICKED, &CBitEnumeratedCheckBox::OnClick);
}

LRESULT CBitEnumeratedCheckBox::OnClick(WORD, WORD, HWND, BOOL&) {
    // The box switches itself before it notifies, so the state read here is already the new one.
    owner_->SetBit(bit_, SendMessage(BM_GETCHECK) == BST_CHECKED);
    return 0;
}

void CBitEnumeratedCheckBox::Show(ULONG value) {
    // A box may stand for several bits and is checked only when all are set: with a bit_ of 6, the
    // value 2 leaves it unchecked and 7 checks it.
    SendMessage(BM_SETCHECK, (value & bit_) == bit_ ? BST_CHECKED : BST_UNCHECKED);
}

// --- the control ---

std::vector<CBitEnumerator> CFdtBitEnumeratedControl::ReadBits(IXMLDOMNode* element) {
    std::vector<CBitEnumerator> bits;
    // Finds the enumerators at any depth below the element, in document order, which becomes the
    // order of the rows.
    const IXMLDOMNodeListPtr nodes = element->selectNodes(L".//BitEnumerator");
    while (const IXMLDOMNodePtr node = nodes->nextNode()) {
        bits.push_back(
            {.label = CGlobalUtilities::GetNodeValue(node, L"./@label"),
             .tooltip = CGlobalUtilities::GetNodeValue(node, L"./@tooltip"),
             .value = CGlobalUtilities::ToULong(CGlobalUtilities::GetNodeValue(node, L"./@value"))});
    }
    return bits;
}

void CFdtBitEnumeratedControl::Create() {
    CreateRow(nullptr);
    const HFONT font = GetStockObject(DEFAULT_GUI_FONT);
    int textWidth = 0;
    // All labels are measured before any is placed, so that every text gets the width of the
    // longest one.
    for (const CBitEnumerator& bit : bits_) {
        textWidth = std::max(textWidth, static_cast<int>(MeasureText(bit.label, font).cx));
    }

    const int left = GetControlPlace().left;
    int top = 0;
    for (const CBitEnumerator& bit : bits_) {
        CBitEnumeratedCheckBox& box =
            *boxes_.emplace_back(std::make_unique<CBitEnumeratedCheckBox>(this, bit.value));
        box.Create(view_->GetWindowHandle(), {left, top, left + boxWidth, top + kind_.controlHeight}, nullptr,
                   WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_TABSTOP | BS_AUTOCHECKBOX);
        AddWindow(box);
        const int textLeft = left + boxWidth + boxToText;
        // Without SS_NOTIFY a static text lets the mouse through to the window behind it, and its
        // tip would not show.
        const HWND text =
            AddText({textLeft, top, textLeft + textWidth, top + textHeight}, bit.label, SS_NOTIFY);
        SetToolTip(box, bit.tooltip);
        SetToolTip(text, bit.tooltip);
        top += kind_.controlHeight + rowGap;
    }
}

// Up to the last check box: the texts have room below them.
SIZE CFdtBitEnumeratedControl::GetSize() {
    const auto rows = static_cast<int>(boxes_.size());
    SIZE size = CFdtControlBase::GetSize();
    // A height of 0 from the base is kept as it is.
    if (rows > 0 && size.cy > 0) {
        // There is no gap below the last row, so one is taken off: three boxes of height 20 need 3
        // * 30 - 10 = 80.
        size.cy = std::max(kind_.labelHeight, rows * (kind_.controlHeight + rowGap) - rowGap);
    }
    return size;
}

// An unavailable value clears all boxes, while data without a value attribute leaves the number as
// it was.
void CFdtBitEnumeratedControl::ApplyValue(IXMLDOMNode* controlData) {
    const IXMLDOMNodePtr value = controlData->selectSingleNode(L"./@value");
    if (!IsAvailable()) {
        value_ = 0;
    } else if (value) {
        value_ = CConversions::to_unsigned_long(value->Gettext().str());
    }
    // Done even when the number has not changed, so that the boxes match value_ again in any case.
    for (const auto& box : boxes_) box->Show(value_);
}

void CFdtBitEnumeratedControl::ApplyEditable(bool editable) {
    for (const auto& box : boxes_) box->EnableWindow(editable);
}

std::optional<std::wstring> CFdtBitEnumeratedControl::Validate() {
    return Check(CConversions::to_string(value_).c_str());
}

void CFdtBitEnumeratedControl::SetBit(ULONG bit, bool set) {
    // With the value 5, setting 2 gives 7 and clearing 4 gives 1; the other bits stay.
    const ULONG value = set ? value_ | bit : value_ & ~bit;
    // A click need not change the number, for example with a bit of 0. Then no event is sent.
    if (value == value_) {
        UpdateState();
        return;
    }
    // Must come before the event is made, because Validate checks value_ and not an argument. A
    // number that fails is kept and sent too, with the flag false.
    value_ = value;
    CBitEnumSetEvent event(value, !Validate());
    static_cast<void>(SendEvent(event));
}
