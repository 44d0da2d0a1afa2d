#pragma once

// From now on top-level windows are shown on the X11 display that the environment names, and people work with
// them there. False when there is none: everything goes on in memory, as it does when the display goes away
// later. To be called by the program before its first window; tests stay in memory.
bool ConnectToDisplay();

// Later windows stay in memory. For tests.
void DisconnectFromDisplay();
