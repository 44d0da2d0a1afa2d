#include "platform/system/Console.h"

#include <unistd.h>

int _isatty(int file) {
    return isatty(file);
}
