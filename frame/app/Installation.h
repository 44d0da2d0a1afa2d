#pragma once

#include <string>
#include <vector>

// Installs in this process what an installation does once for a machine: the modules beside the program with
// their classes, and the registry values of the platform that pages ask for. Answers the modules that are not
// there.
std::vector<std::wstring> InstallModules();
