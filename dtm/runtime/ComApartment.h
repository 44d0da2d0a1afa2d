#pragma once

#include "platform/com/Apartment.h"

// The single-threaded apartment of a thread of ours, for the length of a scope. What the thread holds of
// other apartments must be gone before.
class ComApartment {
public:
    ComApartment() { CoInitialize(nullptr); }
    ~ComApartment() { CoUninitialize(); }
    ComApartment(const ComApartment&) = delete;
    ComApartment& operator=(const ComApartment&) = delete;
};
