#pragma once

#include <chrono>
#include <optional>
#include <string>

// Reads the numbers of "2009-03-17"; what follows them is ignored. False when there are not three. They may
// be any numbers.
bool ReadDate(const std::wstring& text, int& year, int& month, int& day);

// The day that three numbers name; none when the calendar has no such day.
std::optional<std::chrono::sys_days> FindDay(int year, int month, int day);

std::wstring FormatDay(std::chrono::sys_days day);
