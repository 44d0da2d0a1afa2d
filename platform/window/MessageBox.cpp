/*
 * Answers a message box in up to three stages: the installed provider, then a dialog, then a
 * careful default that is logged. A type without buttons fails before any of them.
 */
#include "platform/window/MessageBox.h"

#include <algorithm>

#include "platform/system/DebugOutput.h"
#include "platform/system/LastError.h"
#include "platform/system/NeverDestroyed.h"
#include "platform/window/MessageBoxDialog.h"
#include "platform/window/Screen.h"
#include "platform/window/SharedFunction.h"

namespace {

using SharedProvider = SharedFunction<std::optional<int>(const MessageBoxQuestion&)>;

SharedProvider& Provider() {
    // Never destroyed, so that a box may still be asked for while the program's statics go.
    static NeverDestroyed<SharedProvider> provider;
    return *provider;
}

// The most careful one that the box has.
int AnswerWithoutUser(const MessageBoxQuestion& question) {
    int answer = IDOK;
    // The last match wins, so Yes/No/Cancel gives Cancel although it has No, too.
    for (const int careful : {IDABORT, IDNO, IDCANCEL}) {
        if (std::ranges::count(ButtonsOf(question.type), careful) != 0) answer = careful;
    }
    OutputDebugStringW((L"Message box without a user, answered with " + std::to_wstring(answer) + L": " +
                        question.caption + L": " + question.text + L"\n")
                           .c_str());
    return answer;
}

}  // namespace

MessageBoxProvider SetMessageBoxProvider(MessageBoxProvider provider) {
    return Provider().Exchange(std::move(provider));
}

int MessageBoxW(HWND owner, LPCWSTR text, LPCWSTR caption, UINT type) {
    if (ButtonsOf(type).empty()) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return 0;
    }
    const MessageBoxQuestion question{owner, text ? text : L"", caption ? caption : L"Error", type};
    const MessageBoxProvider provider = Provider().Get();
    if (provider) {
        if (const auto answer = provider(question)) return *answer;
    }
    // An installed provider that gave no answer has the dialog shown even on an unseen screen. 0
    // means that the dialog ended unanswered.
    const int answer = provider || TheScreen().IsSeen() ? MessageBoxDialog::Ask(question) : 0;
    return answer != 0 ? answer : AnswerWithoutUser(question);
}
