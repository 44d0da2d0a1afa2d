#pragma once

#include "platform/atl/WindowImpl.h"

// For objects that end with their window. Every window implementation of this layer lets go of its handle at
// WM_NCDESTROY and hears of the end only when the outermost message has returned, so this is one of them.
template <class T, class TBase = CWindow, class TWinTraits = CNullTraits>
using CWindowImplSafe = CWindowImpl<T, TBase, TWinTraits>;
