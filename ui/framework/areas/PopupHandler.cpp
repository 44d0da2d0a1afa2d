#include "ui/framework/areas/PopupHandler.h"

namespace {

constexpr WORD collapse = 100;
constexpr WORD expand = 101;

}  // namespace

void CPopupHandler::Show(POINT screen, HWND tree) const {
    TrackPopupMenu(menu_, TPM_RIGHTBUTTON, screen.x, screen.y, 0, tree, nullptr);
}

void CPopupHandler::AddItem(WORD command, const std::wstring& text) {
    AppendMenuW(menu_, MF_STRING, command, text.c_str());
}

CDefaultPopupHandler::CDefaultPopupHandler(INavigationArea& area, ITextResource& texts) : area_(area) {
    AddItem(collapse, texts.GetText(UIText::Collapse));
    AddItem(expand, texts.GetText(UIText::Expand));
}

void CDefaultPopupHandler::OnCommand(WORD command) {
    command == expand ? area_.ExpandAll() : area_.CollapseAll();
}
