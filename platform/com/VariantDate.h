#pragma once

#include <string>
#include <string_view>

#include "platform/com/Variant.h"

// Dates as text. Written as 2024-03-09 or 2024-03-09 14:05:00; read in that form, also with a "T" between
// date and time, and as 3/9/2024 and 09.03.2024.

bool DateToText(DATE date, std::wstring& text);
bool TextToDate(std::wstring_view text, DATE& date);
