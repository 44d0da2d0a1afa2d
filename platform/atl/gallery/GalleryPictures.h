#pragma once

#include <string>

// Saves pictures of the gallery and of what opens in it (a list, a calendar, a menu, a tip) in this folder.
// For a thread without windows of its own; false when one could not be saved.
bool SaveGalleryPictures(const std::wstring& folder);
