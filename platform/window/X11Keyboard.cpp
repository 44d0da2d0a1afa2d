/*
 * Turns X key events into virtual keys and the characters they type. Translate gets symbol and
 * text from the input method, or from plain Xlib when there is none, and KeyOf finds the virtual
 * key, if need be from the key's position in the user's other layouts. held_ has each key that is
 * down once, so that ReleaseAll can make up the releases that will go to another program. Events
 * should have passed XFilterEvent before, or the input method cannot compose characters.
 */
#include "platform/window/X11Keyboard.h"

#include <X11/XKBlib.h>
#include <X11/Xutil.h>
#include <X11/keysym.h>
#include <algorithm>
#include <optional>
#include <string>

#include "platform/system/Text.h"

namespace {

struct KeyName {
    KeySym symbol;
    UINT key;
};
// X has separate symbols for what Win32 treats as one key: Shift+Tab arrives as XK_ISO_Left_Tab,
// and the keypad without Num Lock sends the XK_KP_ names of the arrows and their neighbours.
constexpr KeyName keyNames[] = {
    {XK_BackSpace, VK_BACK},
    {XK_Tab, VK_TAB},
    {XK_ISO_Left_Tab, VK_TAB},
    {XK_Return, VK_RETURN},
    {XK_KP_Enter, VK_RETURN},
    {XK_Escape, VK_ESCAPE},
    {XK_space, VK_SPACE},
    {XK_Shift_L, VK_SHIFT},
    {XK_Shift_R, VK_SHIFT},
    {XK_Control_L, VK_CONTROL},
    {XK_Control_R, VK_CONTROL},
    {XK_Alt_L, VK_MENU},
    {XK_Meta_L, VK_MENU},
    {XK_Prior, VK_PRIOR},
    {XK_Next, VK_NEXT},
    {XK_End, VK_END},
    {XK_Home, VK_HOME},
    {XK_Left, VK_LEFT},
    {XK_Up, VK_UP},
    {XK_Right, VK_RIGHT},
    {XK_Down, VK_DOWN},
    {XK_Insert, VK_INSERT},
    {XK_Delete, VK_DELETE},
    {XK_Menu, VK_APPS},
    {XK_KP_Prior, VK_PRIOR},
    {XK_KP_Next, VK_NEXT},
    {XK_KP_End, VK_END},
    {XK_KP_Home, VK_HOME},
    {XK_KP_Left, VK_LEFT},
    {XK_KP_Up, VK_UP},
    {XK_KP_Right, VK_RIGHT},
    {XK_KP_Down, VK_DOWN},
    {XK_KP_Insert, VK_INSERT},
    {XK_KP_Delete, VK_DELETE},
};

std::optional<UINT> NamedKey(KeySym symbol) {
    const auto found = std::find_if(std::begin(keyNames), std::end(keyNames),
                                    [symbol](const KeyName& name) { return name.symbol == symbol; });
    if (found != std::end(keyNames)) return found->key;
    // Both ranges are consecutive on either side: XK_F5 is XK_F1 + 4 and gives VK_F5, XK_KP_7
    // gives '7'.
    if (symbol >= XK_F1 && symbol <= XK_F24) return VK_F1 + static_cast<UINT>(symbol - XK_F1);
    if (symbol >= XK_KP_0 && symbol <= XK_KP_9) return '0' + static_cast<UINT>(symbol - XK_KP_0);
    return {};
}

// Letters and digits are what stands on the key without Shift, in the first of the user's layouts that has
// Latin ones, so Ctrl+C works in all of them.
UINT KeyOf(Display* display, const XKeyEvent& event, KeySym typed) {
    // With a Russian layout first and an English one second, the key of C types a Cyrillic letter
    // that has no name here; layout 1 then has XK_c, which gives 'C'.
    if (const auto named = NamedKey(typed)) return *named;
    constexpr int layouts = 4;
    for (int layout = 0; layout < layouts; ++layout) {
        const KeySym symbol = XkbKeycodeToKeysym(display, static_cast<KeyCode>(event.keycode), layout, 0);
        if (symbol >= XK_a && symbol <= XK_z) return static_cast<UINT>(symbol - XK_a + 'A');
        if (symbol >= XK_0 && symbol <= XK_9) return static_cast<UINT>(symbol);
    }
    // No key to name, only text: the character travels with VK_PACKET.
    return VK_PACKET;
}

}  // namespace

X11Keyboard::X11Keyboard(Display* display) : display_(display) {
    // A key that is held then repeats its presses only; otherwise each repeat would bring a
    // release as well.
    XkbSetDetectableAutoRepeat(display, True, nullptr);
    method_ = XOpenIM(display, nullptr, nullptr, nullptr);
    if (method_) context_ = XCreateIC(method_, XNInputStyle, XIMPreeditNothing | XIMStatusNothing, nullptr);
}

X11Keyboard::~X11Keyboard() {
    if (context_) XDestroyIC(context_);
    if (method_) XCloseIM(method_);
}

void X11Keyboard::FocusOn(unsigned long window) {
    if (!context_) return;
    XSetICValues(context_, XNFocusWindow, window, nullptr);
    XSetICFocus(context_);
}

std::vector<KeyInput> X11Keyboard::Translate(XEvent& event) {
    std::string bytes(64, 0);
    KeySym symbol = NoSymbol;
    int size = 0;
    const bool down = event.type == KeyPress;
    // Xutf8LookupString is defined for presses only, so releases take the plain way.
    if (down && context_) {
        size = Xutf8LookupString(context_, &event.xkey, bytes.data(), static_cast<int>(bytes.size()), &symbol,
                                 nullptr);
    } else {
        size = XLookupString(&event.xkey, bytes.data(), static_cast<int>(bytes.size()), &symbol, nullptr);
    }
    bytes.resize(static_cast<std::size_t>(std::clamp(size, 0, static_cast<int>(bytes.size()))));
    const UINT key = KeyOf(display_, event.xkey, symbol);
    // Removed for a press too, since a repeated one would otherwise be listed twice.
    std::erase(held_, key);
    if (!down) return {{key, false, 0}};
    held_.push_back(key);

    // X gives the Delete key the character 0x7F, which must not be typed as text.
    std::wstring text = key == VK_DELETE ? std::wstring() : FromUtf8(bytes);
    // Ctrl+C becomes 'C' - 'A' + 1 = 3 whatever the layout typed.
    if (event.xkey.state & ControlMask && key >= 'A' && key <= 'Z')
        text = static_cast<wchar_t>(key - 'A' + 1);
    // The first character goes with the key itself, each further one with a VK_PACKET of its own;
    // 0 stands for a key that types nothing.
    std::vector<KeyInput> inputs{{key, true, text.empty() ? L'\0' : text.front()}};
    for (std::size_t i = 1; i < text.size(); ++i) inputs.push_back({VK_PACKET, true, text[i]});
    return inputs;
}

// Forgets the keys as well, so a second call, say for a grab and then the loss of the focus,
// releases nothing twice.
std::vector<KeyInput> X11Keyboard::ReleaseAll() {
    std::vector<KeyInput> inputs;
    for (const UINT key : held_) inputs.push_back({key, false, 0});
    held_.clear();
    return inputs;
}
