#pragma once

#include <optional>
#include <vector>

#include "outside/Instruments/StoredSettings.h"
#include "platform/atl/ComControl.h"

// The base of all instruments: a control that paints itself from its settings. `Interface` is the
// instrument's own one, an IInstrument. Where nothing is painted, the host shows through.
template <class T, class Interface>
class CInstrument : public CComControl<T, CWindowImpl<T>, Interface> {
public:
    static constexpr CWndClassInfo classInfo{.style = 0};

    HRESULT GetSize(LONG* width, LONG* height) override {
        if (!width || !height) return E_POINTER;
        const RECT area = Area();
        *width = area.right;
        *height = area.bottom;
        return S_OK;
    }
    HRESULT SetSize(LONG width, LONG height) override {
        if (width < 0 || height < 0) return E_INVALIDARG;
        size_ = {width, height};
        this->SetWindowPos(nullptr, 0, 0, width, height, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
        return S_OK;
    }
    HRESULT SetObjectRects(const RECT* position, const RECT* clip) override {
        if (!position || !size_) return Base::SetObjectRects(position, clip);
        const RECT own{position->left, position->top, position->left + size_->cx, position->top + size_->cy};
        return Base::SetObjectRects(&own, clip);
    }

    HRESULT Load(IStream* stream) override { return ReadStoredSettings(stream, StoredSettings()); }

    BOOL ProcessWindowMessage(HWND window, UINT message, WPARAM wParam, LPARAM, LRESULT& result,
                              DWORD) override {
        switch (message) {
            case WM_ERASEBKGND: result = 1; return TRUE;
            case WM_PAINT: {
                PAINTSTRUCT paint;
                PaintArea(BeginPaint(window, &paint));
                EndPaint(window, &paint);
                return TRUE;
            }
            case WM_PRINTCLIENT: PaintArea(reinterpret_cast<HDC>(wParam)); return TRUE;
            default: return FALSE;
        }
    }

protected:
    virtual void Paint(HDC dc, const RECT& area) const = 0;
    virtual std::vector<StoredSetting> StoredSettings() { return {}; }

    // The methods of most settings: `Get(value_, value)` and `Set(value_, value)`.
    template <class Value>
    static HRESULT Get(const Value& setting, Value* value) {
        if (!value) return E_POINTER;
        *value = setting;
        return S_OK;
    }
    template <class Value>
    HRESULT Set(Value& setting, Value value) {
        setting = value;
        this->Invalidate();
        return S_OK;
    }

private:
    using Base = CComControl<T, CWindowImpl<T>, Interface>;

    RECT Area() const {
        RECT area{0, 0, size_ ? size_->cx : 0, size_ ? size_->cy : 0};
        if (this->IsWindow()) this->GetClientRect(&area);
        return area;
    }
    void PaintArea(HDC dc) const {
        if (const RECT area = Area(); !IsRectEmpty(&area)) Paint(dc, area);
    }

    std::optional<SIZE> size_;  // that SetSize has given, which the host's wish does not change
};
