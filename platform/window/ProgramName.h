#pragma once

#include <string>

// As SetCurrentProcessExplicitAppUserModelID (Window.h) has set it; empty at first. For the files of this
// folder only.
std::wstring ProgramName();
