#pragma once

#include "platform/window/Window.h"

// What a program and a button ("BUTTON") say to each other.

// What it is, in the low bits of the style.
inline constexpr DWORD BS_PUSHBUTTON = 0x00;
inline constexpr DWORD BS_DEFPUSHBUTTON = 0x01;  // in a template: the dialog's default button
inline constexpr DWORD BS_AUTOCHECKBOX = 0x03;   // has changed its mark before BN_CLICKED comes
inline constexpr DWORD BS_GROUPBOX = 0x07;       // a frame with a caption; the mouse goes through it
inline constexpr DWORD BS_TYPEMASK = 0x0F;

inline constexpr DWORD BS_LEFTTEXT = 0x20;  // the text is left of the check box
inline constexpr DWORD BS_BITMAP = 0x80;    // shows its image only; without it, image and text

inline constexpr UINT BM_GETCHECK = 0x00F0;
inline constexpr UINT BM_SETCHECK = 0x00F1;  // BST_...; sends nothing
inline constexpr UINT BM_SETSTYLE = 0x00F4;  // the low 16 bits of the style; whether to redraw
inline constexpr UINT BM_SETIMAGE = 0x00F7;  // IMAGE_..., the image; gives back the one before

inline constexpr LRESULT BST_UNCHECKED = 0;
inline constexpr LRESULT BST_CHECKED = 1;

inline constexpr WORD BN_CLICKED = 0;
