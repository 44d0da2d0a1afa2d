/*
 * Computes with rectangles by plain arithmetic on their edges, usable at compile time.
 * IntersectRect and UnionRect rest on IsRectEmpty, which also counts crossed edges as empty.
 */
#pragma once

#include <algorithm>

#include "platform/system/Types.h"

// Rectangles: the right and the bottom edge lie outside.

constexpr BOOL IsRectEmpty(const RECT* rect) {
    return rect->left >= rect->right || rect->top >= rect->bottom;
}

constexpr BOOL EqualRect(const RECT* a, const RECT* b) {
    return a->left == b->left && a->top == b->top && a->right == b->right && a->bottom == b->bottom;
}

constexpr BOOL PtInRect(const RECT* rect, POINT point) {
    // From 0 to 10, 0 and 9 are inside and 10 is not, so of two neighbours sharing an edge only
    // one contains a point on it.
    return point.x >= rect->left && point.x < rect->right && point.y >= rect->top && point.y < rect->bottom;
}

constexpr BOOL OffsetRect(RECT* rect, int x, int y) {
    *rect = {rect->left + x, rect->top + y, rect->right + x, rect->bottom + y};
    return TRUE;
}

// Negative values shrink, without a limit: a width of 1 shrunk by 1 on both sides has crossed
// edges.
constexpr BOOL InflateRect(RECT* rect, int x, int y) {
    *rect = {rect->left - x, rect->top - y, rect->right + x, rect->bottom + y};
    return TRUE;
}

// FALSE, and the empty rectangle, when they have nothing in common.
constexpr BOOL IntersectRect(RECT* common, const RECT* a, const RECT* b) {
    *common = {std::max(a->left, b->left), std::max(a->top, b->top), std::min(a->right, b->right),
               std::min(a->bottom, b->bottom)};
    // Rectangles that only touch end here as well: 0 to 10 and 10 to 20 give 10 to 10.
    if (!IsRectEmpty(common)) return TRUE;
    *common = {};
    return FALSE;
}

// The smallest one around both; an empty one adds nothing.
constexpr BOOL UnionRect(RECT* around, const RECT* a, const RECT* b) {
    if (IsRectEmpty(a)) {
        *around = IsRectEmpty(b) ? RECT{} : *b;
    } else if (IsRectEmpty(b)) {
        *around = *a;
    } else {
        *around = {std::min(a->left, b->left), std::min(a->top, b->top), std::max(a->right, b->right),
                   std::max(a->bottom, b->bottom)};
    }
    return !IsRectEmpty(around);
}
