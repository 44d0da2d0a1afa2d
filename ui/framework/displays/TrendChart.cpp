/*
 * Hosts the plot control in a window over a group box and feeds it live values. Create must come
 * first: it makes the control, sets up the time axis, then the value axes, then the channels,
 * which are tied to their axes by name. The axes and channels are kept in the order of the lists
 * given to Create, and the other methods find them by that index. Some calls go through the typed
 * interfaces, others by name through CDispatchCaller.
 */
#include "ui/framework/displays/TrendChart.h"

#include "platform/com/ComError.h"
#include "ui/framework/displays/DispatchCaller.h"

namespace {

constexpr double shownTime = 1.0 / 288;  // five minutes, in days
constexpr LONG frameHeight = 23;         // of the group box above the chart
constexpr OLE_COLOR white = 0xFFFFFF;
constexpr OLE_COLOR grey = 0x808080;
// CY counts in ten-thousandths, so 80000 stands for 8.
constexpr CY labelSize{.int64 = 80000};  // 8 points

void SetUpAxis(IPlotAxis& axis, double minimum, double span) {
    _com_util_CheckError(axis.SetMinimum(minimum));
    _com_util_CheckError(axis.SetSpan(span));
    _com_util_CheckError(axis.SetFont(labelSize, VARIANT_FALSE));
}

_bstr_t NameOf(IPlotAxis& axis) {
    _bstr_t name;
    _com_util_CheckError(axis.GetName(name.GetAddress()));
    return name;
}

}  // namespace

void CTrendChart::Create(HWND page, UINT groupBox, POINT place, LONG margin,
                         std::initializer_list<ValueAxis> axes, std::initializer_list<Channel> channels) {
    RECT box{};
    GetWindowRect(GetDlgItem(page, static_cast<int>(groupBox)), &box);
    // Just the size of the box is used, so its screen coordinates need no conversion. A box of 300
    // by 200 with a margin of 15 gives a chart of 285 by 177.
    const LONG width = box.right - box.left - margin, height = box.bottom - box.top - frameHeight;

    host_.Create(page, {place.x, place.y, place.x + width, place.y + height}, nullptr,
                 WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN);
    _com_util_CheckError(host_.CreateControl(plotProgId));
    _com_util_CheckError(host_.QueryControl(&plot_));
    _com_util_CheckError(plot_->SetSize(width, height));
    _com_util_CheckError(plot_->SetBackColor(white));
    _com_util_CheckError(plot_->SetFrameColor(grey));

    _com_util_CheckError(plot_->GetTimeAxis(0, &timeAxis_));
    SetUpAxis(*timeAxis_, 0, shownTime);
    _com_util_CheckError(timeAxis_->SetLabelFormat(_bstr_t(L"hh:nn:ss").GetBSTR()));

    for (const ValueAxis& wanted : axes) {
        const LONG index = static_cast<LONG>(valueAxes_.size());
        if (index > 0) _com_util_CheckError(plot_->AddValueAxis());  // a chart begins with one
        IPlotAxisPtr axis;
        _com_util_CheckError(plot_->GetValueAxis(index, &axis));
        SetUpAxis(*axis, wanted.minimum, wanted.span);
        valueAxes_.push_back(axis);
    }

    for (const Channel& wanted : channels) {
        _com_util_CheckError(plot_->AddChannel());
        // The plot names a new channel by its number, and that name is the way to get hold of it.
        // With two channels kept already, the new one is "Channel 3"; it gets its own name below.
        const std::wstring firstName = L"Channel " + std::to_wstring(channels_.size() + 1);
        // pdispVal is borrowed from the returned variant, which lives until the end of this
        // statement. The smart pointer takes its own reference before that.
        const IPlotChannelPtr channel =
            CDispatchCaller(plot_).Invoke1(L"GetChannelByName", firstName.c_str()).pdispVal;
        _com_util_CheckError(channel->SetName(_bstr_t(wanted.name).GetBSTR()));
        _com_util_CheckError(channel->SetColor(wanted.color));
        _com_util_CheckError(channel->SetLineWidth(2));
        _com_util_CheckError(channel->SetTimeAxisName(NameOf(*timeAxis_).GetBSTR()));
        // The value axes must exist by now. The name is the one the plot uses for the axis, not
        // the title that SetValueAxisTitle shows.
        _com_util_CheckError(channel->SetValueAxisName(
            NameOf(*valueAxes_.at(static_cast<std::size_t>(wanted.valueAxis))).GetBSTR()));
        // Stored before ShowChannel, which looks the channel up by its index.
        channels_.push_back(channel);
        ShowChannel(channels_.size() - 1, wanted.visible);
    }
}

void CTrendChart::SetTimeAxisTitle(const _bstr_t& title) {
    _com_util_CheckError(timeAxis_->SetTitle(title.GetBSTR()));
}

void CTrendChart::SetValueAxisTitle(std::size_t axis, const _bstr_t& title) {
    _com_util_CheckError(valueAxes_.at(axis)->SetTitle(title.GetBSTR()));
}

void CTrendChart::SetChannelTitle(std::size_t channel, const _bstr_t& title) {
    _com_util_CheckError(channels_.at(channel)->SetTitle(title.GetBSTR()));
}

void CTrendChart::ShowChannel(std::size_t channel, bool visible) {
    const VARIANT_BOOL flag = visible ? VARIANT_TRUE : VARIANT_FALSE;
    _com_util_CheckError(channels_.at(channel)->SetVisible(flag));
    _com_util_CheckError(channels_.at(channel)->SetVisibleInLegend(flag));
}

void CTrendChart::Add(std::size_t channel, double value) {
    CDispatchCaller(channels_.at(channel)).Invoke1(L"AddYNow", value);
}
