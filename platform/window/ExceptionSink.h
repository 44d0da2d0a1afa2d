#pragma once

#include <functional>
#include <string>

#include "platform/window/Window.h"

// Where exceptions end that leave a window's procedure; the message then counts as handled with result 0.
using ExceptionSink = std::function<void(HWND window, UINT message, const std::string& text)>;

// Gives the sink before back. Without one the text goes to standard error.
ExceptionSink SetExceptionSink(ExceptionSink sink);

// Reports the exception that is being handled.
void ReportException(HWND window, UINT message);
