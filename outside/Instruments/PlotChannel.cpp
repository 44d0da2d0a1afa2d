#include "outside/Instruments/PlotChannel.h"

#include <cmath>

#include "platform/system/Clock.h"

namespace {

DATE Now() {
    constexpr double millisecondsADay = 24.0 * 60 * 60 * 1000;
    SYSTEMTIME time;
    GetLocalTime(&time);
    const WORD milliseconds = std::exchange(time.wMilliseconds, WORD{0});
    DATE date = 0;
    SystemTimeToVariantTime(&time, &date);
    return date + milliseconds / millisecondsADay;
}

}  // namespace

HRESULT CPlotChannel::AddYNow(double value) {
    return AddXY(Now(), value);
}

HRESULT CPlotChannel::AddXY(DATE time, double value) {
    if (!IsInChart()) return RPC_E_DISCONNECTED;
    if (!std::isfinite(time) || !std::isfinite(value)) return E_INVALIDARG;
    samples_.push_back({time, value});
    return Changed();
}

// The clock may have been put back, so samples can also lie after the newest one.
void CPlotChannel::KeepLast(double days) {
    if (samples_.empty()) return;
    const DATE newest = samples_.back().time;
    std::erase_if(samples_,
                  [&](const Sample& sample) { return sample.time < newest - days || sample.time > newest; });
}

HRESULT CPlotChannel::GetSample(LONG index, DATE* time, double* value) {
    if (!time || !value) return E_POINTER;
    if (index < 0 || index >= std::ssize(samples_)) return E_INVALIDARG;
    const Sample& sample = samples_[static_cast<std::size_t>(index)];
    *time = sample.time;
    *value = sample.value;
    return S_OK;
}

std::vector<CPlotChannel::Method> CPlotChannel::Methods() {
    return {
        {L"AddYNow",
         {VT_R8},
         [this](Arguments& arguments, _variant_t&) { return AddYNow(arguments[0].dblVal); }},
        {L"AddXY",
         {VT_R8, VT_R8},
         [this](Arguments& arguments, _variant_t&) {
             return AddXY(arguments[0].dblVal, arguments[1].dblVal);
         }},
    };
}
