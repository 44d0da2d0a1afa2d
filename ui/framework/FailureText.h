#pragma once

#include <string>

// What to tell the user about the exception that is being handled. Only in a catch block.
std::wstring GetFailureText();
