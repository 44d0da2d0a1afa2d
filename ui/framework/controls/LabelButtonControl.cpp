#include "ui/framework/controls/LabelButtonControl.h"

#include "platform/window/ButtonMessages.h"

namespace {

constexpr int iconSize = 16;

}  // namespace

void CFdtLabelButtonControl::Create() {
    CFdtButtonControl::Create();
    SendMessage(BM_SETIMAGE, IMAGE_BITMAP, reinterpret_cast<LPARAM>(icon_.get()));
}

void CFdtLabelButtonControl::ApplyValue(IXMLDOMNode* controlData) {
    if (const IXMLDOMNodePtr text = controlData->selectSingleNode(L"./@buttonText")) {
        SetButtonText(text->Gettext().str());
    }
}

void CFdtLabelButtonControl::SetButtonText(const std::wstring& text) {
    SetCaption(text);
}

void CFdtLabelButtonControl::SetButtonIcon(const std::wstring& path) {
    const IconPtr icon(static_cast<HICON>(
        LoadImageW(nullptr, path.c_str(), IMAGE_ICON, iconSize, iconSize, LR_LOADFROMFILE)));
    ICONINFO pictures;
    GdiObjectPtr picture;
    if (icon && GetIconInfo(icon.get(), &pictures)) {
        const GdiObjectPtr mask(pictures.hbmMask);
        picture.reset(pictures.hbmColor);
    }
    SendMessage(BM_SETIMAGE, IMAGE_BITMAP, reinterpret_cast<LPARAM>(picture.get()));
    icon_ = std::move(picture);  // the one before is the button's no more
}
