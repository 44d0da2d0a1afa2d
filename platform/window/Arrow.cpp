/*
 * Draws a small filled triangle as four one-pixel-thick bars, centred in a rectangle, and does
 * nothing when the context is not found.
 */
#include "platform/window/Arrow.h"

#include "platform/window/DeviceContext.h"

// Rows of whole pixels, each two longer than the one before.
void DrawArrow(HDC dc, const RECT& rect, Arrow arrow, COLORREF color) {
    constexpr int rows = 4;
    const auto context = FindContext(dc);
    if (!context) return;
    const bool upright = arrow == Arrow::Up || arrow == Arrow::Down;
    const bool fromTip = arrow == Arrow::Up || arrow == Arrow::Left;
    const int middleX = (rect.left + rect.right - 1) / 2;
    const int middleY = (rect.top + rect.bottom - 1) / 2;
    for (int row = 0; row < rows; ++row) {
        const int reach = fromTip ? row : rows - 1 - row;  // to both sides of the middle
        // Up has reaches 0 to 3 at places -2 to 1, so its bars are 1, 3, 5 and 7 wide. Down has
        // reaches 3 to 0 at places -1 to 2.
        const int place = row - rows / 2 + (fromTip ? 0 : 1);
        context->Fill(upright
                          ? RECT{middleX - reach, middleY + place, middleX + reach + 1, middleY + place + 1}
                          : RECT{middleX + place, middleY - reach, middleX + place + 1, middleY + reach + 1},
                      color);
    }
}
