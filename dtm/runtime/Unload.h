#pragma once

// Gives back everything that the objects hold which live as long as the module: the schemas, the language
// texts, the interface table and the log file. They are as new afterwards. Nobody uses them meanwhile: this
// is the last thing before the module is unloaded.
void UnloadRuntime();
