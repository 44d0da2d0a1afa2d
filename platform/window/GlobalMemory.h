#pragma once

#include <cstddef>
#include <string>

#include "platform/system/Types.h"

// Blocks of memory under handles, as the clipboard holds them.

using HGLOBAL = struct GlobalHandle*;

inline constexpr UINT GMEM_MOVEABLE = 0x0002;

HGLOBAL GlobalAlloc(UINT flags, std::size_t size);  // always zeroed; null when there is no memory
HGLOBAL GlobalFree(HGLOBAL memory);                 // null on success
void* GlobalLock(HGLOBAL memory);
std::size_t GlobalSize(HGLOBAL memory);  // bytes

// A text in such a block, with a zero at its end.
HGLOBAL MemoryOfText(const std::wstring& text);  // null when there is no memory
std::wstring TextInMemory(HGLOBAL memory);       // up to the zero or the block's end; empty for a dead handle
