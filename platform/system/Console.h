#pragma once

// Whether an open file of the process belongs to a terminal; 1 is the standard output.
int _isatty(int file);
