#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "frame/Host.h"

// Shows the messages and questions of a host's DTMs as message boxes, one message after the other. One that
// has only an OK button is answered at once and shown afterwards: a DTM's worker would wait for the click,
// and behind it every command to the device.
class UserDialogs {
public:
    // `list` is told the text of each.
    UserDialogs(Host& host, std::function<void(const std::wstring&)> list);
    ~UserDialogs();

    HWND owner = nullptr;  // of the boxes
    // While it is set, messages without a choice come into the list alone.
    bool asksOnly = false;

private:
    struct Message {
        std::wstring title;
        std::wstring text;
        UINT type = 0;  // of the message box
    };

    static Message Read(const std::wstring& document);
    void Answer(FrameCall& call);
    void ShowNext();

    Host& host_;
    std::function<void(const std::wstring&)> list_;
    std::deque<Message> waiting_;
    bool isShowing_ = false;
    std::shared_ptr<void> lifetime_ = std::make_shared<char>();  // of what posted work needs
};
