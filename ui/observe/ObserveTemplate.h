#pragma once

#include <vector>

#include "platform/window/DialogTemplate.h"

// The controls of the observe page's dialog, as its table of values asks for them.
std::vector<DialogControl> BuildObserveTemplate();
