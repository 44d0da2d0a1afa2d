#pragma once

#include <optional>
#include <vector>

#include "platform/window/Painting.h"

struct PaintRequest {
    RECT area;           // in client coordinates
    bool erase = false;  // WM_ERASEBKGND comes first
    bool frame = false;  // WM_NCPAINT comes before that
};

// Takes over what is invalid, as BeginPaint does; the window is then valid.
std::optional<PaintRequest> TakePaintRequest(HWND window);

// What is invalid in the windows of one thread: a WM_PAINT for each, when it is asked for.
class PaintQueue final : public MessageSource {
public:
    void Add(HWND window, const PaintRequest& request);
    std::optional<PaintRequest> Take(HWND window);
    const PaintRequest* Find(HWND window) const;

    // A window that is asked to paint has done so when the message ends, unless it became invalid again.
    void BeginMessage(HWND window);
    void EndMessage(HWND window);

    bool Next(MSG& message, const MessageFilter& filter, bool remove) override;
    bool HasAny() override;

private:
    struct Entry {
        HWND window;
        PaintRequest request;
        bool asked;
    };

    std::vector<Entry> entries_;  // the first is painted first
};

// A message of a window that paints; null for every other message.
class PaintingWindow {
public:
    explicit PaintingWindow(HWND window);
    ~PaintingWindow();
    PaintingWindow(const PaintingWindow&) = delete;
    PaintingWindow& operator=(const PaintingWindow&) = delete;

private:
    const HWND window_;
};
