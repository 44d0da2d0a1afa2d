#pragma once

// The module's own picture, for the toolbar.
inline constexpr int printerPicture = 202;
