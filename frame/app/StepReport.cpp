#include "frame/app/StepReport.h"

#include <algorithm>

#include "platform/system/Clock.h"
#include "platform/system/Text.h"

namespace {

constexpr std::size_t nameWidth = 11;
constexpr std::size_t outcomeWidth = 66;
constexpr int barWidth = 20;

std::wstring Fill(std::wstring text, std::size_t width) {
    if (text.size() < width) text.resize(width, L' ');
    return text;
}

std::wstring Bar(int percent) {
    const auto full = static_cast<std::size_t>(std::clamp(percent, 0, 100) * barWidth / 100);
    return L"[" + Fill(std::wstring(full, L'#'), barWidth) + L"] ";
}

}  // namespace

void StepReport::Title(const std::wstring& text) {
    Write(text, L"\n");
}

void StepReport::Begin(const std::wstring& step) {
    step_ = Fill(step, nameWidth);
    percent_ = -1;
    notes_.clear();
    start_ = GetTickCount();
    if (isTerminal_) Write(step_, L"");
}

void StepReport::ShowProgress(int percent) {
    if (percent == percent_) return;
    percent_ = percent;
    if (isTerminal_) Write(step_ + Bar(percent), L"");
}

void StepReport::End(bool success, const std::wstring& outcome) {
    const std::wstring time = std::to_wstring(GetTickCount() - start_);
    const std::wstring bar = percent_ < 0 || !success ? L"" : Bar(100);
    Write(step_ + Fill(bar + outcome, outcomeWidth) +
              std::wstring(time.size() < 6 ? 6 - time.size() : 0, L' ') + time + L" ms",
          L"\n");
    if (success) return;
    for (const std::wstring& note : notes_) Write(Fill({}, nameWidth) + note, L"\n");
}

// On a terminal it takes the place of the line that is not finished yet.
void StepReport::Write(const std::wstring& line, const wchar_t* end) {
    const std::wstring start = isTerminal_ ? L"\r\x1b[K" : L"";
    std::fputs(ToUtf8(start + line + end).c_str(), output_);
    std::fflush(output_);
}
