#pragma once

#include <array>
#include <deque>
#include <optional>
#include <variant>

#include "platform/window/Input.h"

// Keyboard and mouse input of one thread. Its windows are looked up when a message is taken, so a key goes to
// the focus as it is then.
class InputQueue final : public MessageSource {
public:
    void Add(const KeyInput& input);
    void Add(const MouseInput& input);

    bool Next(MSG& message, const MessageFilter& filter, bool remove) override;
    bool HasAny() override { return !events_.empty(); }

    bool IsHeld(UINT key) const { return keys_[key & 0xFF].held; }

    HWND capture = nullptr;
    HWND keyboardCapture = nullptr;

private:
    struct Event {
        std::uint64_t number;
        DWORD time;
        std::variant<KeyInput, MouseInput> input;
    };
    // Keys and mouse buttons. Who got the press decides about the release.
    struct Key {
        bool held = false;
        HWND topLevel = nullptr;
    };
    struct Press {
        UINT button = 0;
        HWND window = nullptr;
        POINT point;
        DWORD time = 0;
    };

    // Nothing when no window wants the event.
    std::optional<MSG> MessageOf(const KeyInput& input);
    std::optional<MSG> MessageOf(const MouseInput& input);
    // The event has left the queue, with a message or without.
    void Remember(const KeyInput& input, const MSG& message);
    void Remember(const MouseInput& input, const MSG& message);
    void Remember(UINT key, bool down, HWND window);
    bool HasLostItsPress(UINT key) const;
    bool IsDoubleClick(UINT button, HWND window, POINT point, DWORD time) const;
    // The MK_ flags as they are after this input.
    WPARAM HeldButtons(const MouseInput& input) const;

    std::deque<Event> events_;
    std::uint64_t lastNumber_ = 0;
    std::array<Key, 256> keys_;
    Press lastPress_;
};

// Where the mouse was last, on the screen.
POINT CursorPosition();

// The character that a key-down brings along for TranslateMessage, above the 32 bits that the platform
// defines.
constexpr wchar_t CharacterOfKey(LPARAM lParam) {
    return static_cast<wchar_t>(lParam >> 32);
}
