#pragma once

#include <cstdio>
#include <string>
#include <vector>

#include "platform/system/Types.h"

// Tells the steps of a program as lines of text, each with what came out and the time that it took. On a
// terminal a bar moves meanwhile.
class StepReport {
public:
    StepReport(std::FILE* output, bool isTerminal) : output_(output), isTerminal_(isTerminal) {}

    void Title(const std::wstring& text);
    void Begin(const std::wstring& step);
    void ShowProgress(int percent);
    // What is said meanwhile is shown only when the step fails.
    void Note(const std::wstring& message) { notes_.push_back(message); }
    void End(bool success, const std::wstring& outcome);

private:
    void Write(const std::wstring& line, const wchar_t* end);

    std::FILE* const output_;
    const bool isTerminal_;
    std::wstring step_;
    int percent_ = -1;  // none told
    DWORD start_ = 0;
    std::vector<std::wstring> notes_;
};
