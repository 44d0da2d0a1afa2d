#pragma once

#include "platform/window/ButtonMessages.h"
#include "platform/window/DialogTemplate.h"
#include "platform/window/StaticMessages.h"

// The rows of dialog templates (platform/window/DialogTemplate.h), so that a template reads as a table:
//
//     using namespace rows;
//     constexpr DialogControl limits[] = {
//         Group(L"Limits", 6, 4, 200, 40),
//         Label(L"Torque:", 14, 18),
//         Field(TorqueEdit, L"EDIT", nullptr, 56, 16, 60, 13, ES_AUTOHSCROLL),
//         Control(ApplyButton, L"BUTTON", L"&Apply", 142, 16, 56, 14),
//     };
//
// What none of them fits is written out as a DialogControl.

namespace rows {

// A frame with a caption around what follows.
constexpr DialogControl Group(LPCWSTR caption, int x, int y, int width, int height, int id = 0) {
    return {.id = id,
            .className = L"BUTTON",
            .text = caption,
            .x = x,
            .y = y,
            .width = width,
            .height = height,
            .style = BS_GROUPBOX};
}

// One line of text.
constexpr DialogControl Label(LPCWSTR text, int x, int y, int width = 40, DWORD style = SS_LEFT, int id = 0) {
    return {.id = id, .text = text, .x = x, .y = y, .width = width, .height = 9, .style = style};
}

// What Tab reaches: a button, a trackbar, a tree.
constexpr DialogControl Control(int id, LPCWSTR className, LPCWSTR text, int x, int y, int width, int height,
                                DWORD style = 0) {
    return {.id = id,
            .className = className,
            .text = text,
            .x = x,
            .y = y,
            .width = width,
            .height = height,
            .style = style | WS_TABSTOP};
}

// The same in a frame of its own: an edit, a combo box, a list, a date.
constexpr DialogControl Field(int id, LPCWSTR className, LPCWSTR text, int x, int y, int width, int height,
                              DWORD style = 0) {
    DialogControl field = Control(id, className, text, x, y, width, height, style);
    field.exStyle = WS_EX_CLIENTEDGE;
    return field;
}

// Another module's control, with the properties that it has stored ("Value=42.5\nSegmentColor=0x2222AC").
constexpr DialogControl Instrument(LPCWSTR classId, std::string_view properties, int x, int y, int width,
                                   int height, int id = 0) {
    return {.id = id,
            .className = classId,
            .x = x,
            .y = y,
            .width = width,
            .height = height,
            .properties = properties};
}

}  // namespace rows
