#pragma once

// Gives back what the objects that live as long as the module hold: the schemas, the language texts, the
// interface table and the log file. The last thing before the module is unloaded.
void UnloadRuntime();
