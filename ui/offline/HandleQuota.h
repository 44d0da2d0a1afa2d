#pragma once

// Whether the process comes near to the number of windows or drawing objects that the system allows it. False
// where the system does not tell its limits.
bool AreHandlesShort();
