#pragma once

#include <functional>
#include <string>

#include "platform/com/Object.h"

// The base of a chart's channels and axes. They tell their chart when they change, and may outlive it.
template <class Interface>
class CPlotPart : public CComObjectRoot<Interface> {
public:
    explicit CPlotPart(std::function<void()> changed) : changed_(std::move(changed)) {}

    void LeaveChart() { changed_ = nullptr; }

protected:
    ~CPlotPart() = default;

    template <class T>
    static HRESULT Get(const T& setting, T* value) {
        if (!value) return E_POINTER;
        *value = setting;
        return S_OK;
    }
    static HRESULT Get(const std::wstring& setting, BSTR* value) {
        if (!value) return E_POINTER;
        *value = _bstr_t(setting).copy();
        return S_OK;
    }
    template <class T>
    HRESULT Set(T& setting, T value) {
        setting = value;
        return Changed();
    }
    HRESULT Set(std::wstring& setting, BSTR value) {
        setting = BstrView(value);
        return Changed();
    }
    HRESULT Changed() {
        if (changed_) changed_();
        return S_OK;
    }
    bool IsInChart() const { return changed_ != nullptr; }

private:
    std::function<void()> changed_;  // null when the chart has gone
};
