#include "outside/Instruments/Plot.h"

#include <algorithm>

#include "outside/Instruments/PlotPicture.h"

HRESULT CPlot::FinalConstruct() {
    constexpr double oneMinute = 1.0 / (24 * 60);
    const HRESULT result = CComObject<CPlotAxis>::CreateInstance(
        timeAxis_, [this] { PartChanged(); },
        CPlotAxis::Settings{.name = L"Time Axis", .span = oneMinute, .labelFormat = L"hh:nn:ss"});
    return FAILED(result) ? result : AddValueAxis();
}

void CPlot::FinalRelease() {
    timeAxis_->LeaveChart();
    for (const AxisPtr& axis : valueAxes_) axis->LeaveChart();
    for (const ChannelPtr& channel : channels_) channel->LeaveChart();
}

HRESULT CPlot::AddChannel() {
    constexpr OLE_COLOR colors[] = {RGB(200, 0, 0), RGB(0, 130, 0), RGB(0, 0, 200), RGB(180, 100, 0)};
    ChannelPtr channel;
    const HRESULT result = CComObject<CPlotChannel>::CreateInstance(
        channel, [this] { PartChanged(); },
        CPlotChannel::Settings{.name = L"Channel " + std::to_wstring(channels_.size() + 1),
                               .color = colors[channels_.size() % std::size(colors)],
                               .timeAxis = timeAxis_->GetSettings().name,
                               .valueAxis = valueAxes_.front()->GetSettings().name});
    if (FAILED(result)) return result;
    channels_.push_back(channel);
    Invalidate();
    return S_OK;
}

HRESULT CPlot::GetChannelByName(BSTR name, IPlotChannel** channel) {
    if (!channel) return E_POINTER;
    const auto found = std::ranges::find(channels_, BstrView(name), [](const ChannelPtr& candidate) {
        return std::wstring_view(candidate->GetSettings().name);
    });
    *channel = found == channels_.end() ? nullptr : IPlotChannelPtr(*found).Detach();
    return *channel ? S_OK : E_INVALIDARG;
}

HRESULT CPlot::AddValueAxis() {
    AxisPtr axis;
    const HRESULT result = CComObject<CPlotAxis>::CreateInstance(
        axis, [this] { PartChanged(); },
        CPlotAxis::Settings{.name = L"Value Axis " + std::to_wstring(valueAxes_.size() + 1)});
    if (FAILED(result)) return result;
    valueAxes_.push_back(axis);
    Invalidate();
    return S_OK;
}

HRESULT CPlot::GetTimeAxis(LONG index, IPlotAxis** axis) {
    if (!axis) return E_POINTER;
    *axis = index == 0 ? IPlotAxisPtr(timeAxis_).Detach() : nullptr;
    return *axis ? S_OK : E_INVALIDARG;
}

HRESULT CPlot::GetValueAxis(LONG index, IPlotAxis** axis) {
    if (!axis) return E_POINTER;
    const bool exists = index >= 0 && index < std::ssize(valueAxes_);
    *axis = exists ? IPlotAxisPtr(valueAxes_[static_cast<std::size_t>(index)]).Detach() : nullptr;
    return *axis ? S_OK : E_INVALIDARG;
}

std::vector<CPlot::Method> CPlot::Methods() {
    return {
        {L"AddChannel", {}, [this](Arguments&, _variant_t&) { return AddChannel(); }},
        {L"GetChannelByName",
         {VT_BSTR},
         [this](Arguments& arguments, _variant_t& answer) {
             IPlotChannelPtr channel;
             const HRESULT result = GetChannelByName(arguments[0].bstrVal, &channel);
             if (SUCCEEDED(result)) answer = _variant_t(static_cast<IDispatch*>(channel.GetInterfacePtr()));
             return result;
         }},
    };
}

void CPlot::PartChanged() {
    for (const ChannelPtr& channel : channels_) channel->KeepLast(timeAxis_->GetSettings().span);
    Invalidate();
}

void CPlot::Paint(HDC dc, const RECT& area) const {
    PlotPicture::Content content{
        .backColor = backColor_, .frameColor = frameColor_, .timeAxis = timeAxis_->GetSettings()};
    for (const AxisPtr& axis : valueAxes_) content.valueAxes.push_back(&axis->GetSettings());
    for (const ChannelPtr& channel : channels_) content.channels.push_back(channel);
    PlotPicture(content, dc).Draw(area);
}
