#include "frame/app/UserDialogs.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "frame/FdtDocuments.h"
#include "platform/window/MessageBox.h"
#include "platform/xml/Dom.h"

namespace {

// How a user message names the parts of a message box.
struct Name {
    std::wstring_view text;
    UINT value;
};
constexpr Name signs[] = {{L"messageExclamation", MB_ICONWARNING},
                          {L"messageInformation", MB_ICONINFORMATION},
                          {L"messageQuestion", MB_ICONQUESTION},
                          {L"messageStop", MB_ICONERROR}};
constexpr Name buttons[] = {
    {L"buttonAbort", IDABORT},   {L"buttonRetry", IDRETRY}, {L"buttonIgnore", IDIGNORE}, {L"buttonOk", IDOK},
    {L"buttonCancel", IDCANCEL}, {L"buttonYes", IDYES},     {L"buttonNo", IDNO}};

struct ButtonSet {
    std::wstring_view text;
    UINT value;
    std::array<std::wstring_view, 3> buttons;
};
constexpr ButtonSet buttonSets[] = {
    {L"buttonsOk", MB_OK, {L"buttonOk"}},
    {L"buttonsOkCancel", MB_OKCANCEL, {L"buttonOk", L"buttonCancel"}},
    {L"buttonsRetryCancel", MB_RETRYCANCEL, {L"buttonRetry", L"buttonCancel"}},
    {L"buttonsYesNo", MB_YESNO, {L"buttonYes", L"buttonNo"}},
    {L"buttonsYesNoCancel", MB_YESNOCANCEL, {L"buttonYes", L"buttonNo", L"buttonCancel"}},
    {L"buttonsAbortRetryIgnore", MB_ABORTRETRYIGNORE, {L"buttonAbort", L"buttonRetry", L"buttonIgnore"}},
};

UINT FindSign(const std::wstring& name) {
    const auto* found = std::ranges::find(signs, name, &Name::text);
    return found == std::end(signs) ? 0 : found->value;
}

UINT FindButtons(const std::wstring& name, const std::wstring& defaultButton) {
    const auto* set = std::ranges::find(buttonSets, name, &ButtonSet::text);
    if (set == std::end(buttonSets)) return MB_OK;
    if (defaultButton.empty()) return set->value;
    if (defaultButton == set->buttons[1]) return set->value | MB_DEFBUTTON2;
    if (defaultButton == set->buttons[2]) return set->value | MB_DEFBUTTON3;
    return set->value;
}

}  // namespace

UserDialogs::UserDialogs(Host& host, std::function<void(const std::wstring&)> list)
    : host_(host), list_(std::move(list)) {
    host_.OnCall(L"UserDialog", [this](FrameCall& call) { Answer(call); });
}

UserDialogs::~UserDialogs() {
    host_.OnCall(L"UserDialog", nullptr);
}

UserDialogs::Message UserDialogs::Read(const std::wstring& document) {
    IXMLDOMDocument2Ptr message;
    message.CreateInstance(CLSID_DOMDocument30);
    message->loadXML(_bstr_t(document));
    const auto find = [&](const wchar_t* query) {
        const IXMLDOMNodePtr node = message->selectSingleNode(query);
        return node ? node->Gettext().str() : std::wstring();
    };
    std::wstring text;
    message->setProperty(L"SelectionNamespaces", L"xmlns:fdt='x-schema:FDTDataTypesSchema.xml'");
    const IXMLDOMNodeListPtr lines = message->selectNodes(L"//TextLine/@fdt:string");
    while (const IXMLDOMNodePtr line = lines->nextNode()) {
        text += (text.empty() ? L"" : L"\n") + line->Gettext().str();
    }
    return {.title = find(L"//@title"),
            .text = text,
            .type = FindSign(find(L"//@messageType")) |
                    FindButtons(find(L"//@messageButtons"), find(L"//@messageDefault"))};
}

void UserDialogs::Answer(FrameCall& call) {
    const Message message = Read(call.arguments[1]);
    list_(message.title.empty() ? message.text : message.title + L": " + message.text);
    int button = IDOK;
    if ((message.type & MB_TYPEMASK) != MB_OK) {
        button = MessageBoxW(owner, message.text.c_str(), message.title.c_str(), message.type);
    } else if (!asksOnly) {
        waiting_.push_back(message);
        host_.PostBehindClosingPages([this, lifetime = std::weak_ptr(lifetime_)] {
            if (!lifetime.expired()) ShowNext();
        });
    }
    const auto* answer = std::ranges::find(buttons, static_cast<UINT>(button), &Name::value);
    call.text = UserAnswerDocument(answer == std::end(buttons) ? L"nobutton" : std::wstring(answer->text));
}

void UserDialogs::ShowNext() {
    if (isShowing_) return;
    isShowing_ = true;
    const std::weak_ptr lifetime = lifetime_;  // the program may end under an open box
    while (!lifetime.expired() && !waiting_.empty()) {
        const Message message = waiting_.front();
        waiting_.pop_front();
        MessageBoxW(owner, message.text.c_str(), message.title.c_str(), message.type);
    }
    if (!lifetime.expired()) isShowing_ = false;
}
