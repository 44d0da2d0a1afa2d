#pragma once

#include <locale.h>

// The locale in which numbers are read and written, whatever the process's is.
inline locale_t CLocale() {
    static const locale_t locale = newlocale(LC_ALL_MASK, "C", nullptr);
    return locale;
}
