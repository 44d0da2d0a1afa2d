#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>

#include "platform/system/Types.h"

// Texts with printf placeholders that come from a file: the language texts and the display formats of the
// device description. Such a text never becomes a printf format itself.

using FormatArgument = std::variant<LONG, ULONG, double, std::wstring>;

// Puts each argument in the place of the next placeholder for its kind: d, i, u, x and X take whole numbers,
// e, f and g in either case floating ones, s texts. Width and precision are cut at 400. "%%" becomes "%";
// everything else is copied as it stands.
std::wstring FillPlaceholders(std::wstring_view text, std::initializer_list<FormatArgument> arguments);

// The letter of the first placeholder, in lower case. 0 when there is none or when it is not for a number:
// such a display format counts as an empty one.
wchar_t FindNumberPlaceholder(std::wstring_view text);
