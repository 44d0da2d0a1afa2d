// What the frame's thread needs to show all answers of one poll on the observe page and to paint it anew. A
// person notices it from 16 ms on.

#include <benchmark/benchmark.h>
#include <filesystem>

#include "frame/app/ActuatorSession.h"
#include "frame/app/Installation.h"
#include "frame/app/NotificationControl.h"
#include "interfaces/Quorvane.h"
#include "interfaces/UINotifications.h"
#include "interfaces/UserInterface.h"
#include "platform/system/Path.h"
#include "platform/window/Painting.h"
#include "platform/window/Timer.h"

namespace {

constexpr LONG observe = 1000;
constexpr DWORD pollInterval = 5000;

// The parameters that the DTM tells its online pages of, in a poll.
std::vector<std::wstring> ListenToPoll(Host& host, HostedDtm& dtm, TestClock& clock) {
    constexpr const wchar_t* id = harnothProgId;  // of a page that is not open
    std::vector<std::wstring> parameters;
    _com_ptr_t<CComObject<NotificationControl>> listener;
    CComObject<NotificationControl>::CreateInstance(listener);
    listener->onUpdate = [&](LONG kind, const std::wstring& parameter) {
        if (kind == UI_NOTIFY_VALUE_STORED) parameters.push_back(parameter);
    };
    dtm.Ask(&IDTMBaseServices::RegisterActiveXControl, id, id,
            static_cast<IDtmActiveXControl*>(listener.GetInterfacePtr()), VARIANT_FALSE);
    clock.Advance(pollInterval);
    host.RunFor(1000);
    dtm.Ask(&IDTMBaseServices::UnregisterActiveXControl, id, VARIANT_FALSE);
    return parameters;
}

void ShowPoll(benchmark::State& state) {
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / "ObservePage_benchmark";
    TestClock clock;
    InstallModules();
    Host host;
    ActuatorSession session(host, dtmCoreProgId, L"Valve 12", FromNativePath(folder.string()));
    HostedDtm& dtm = session.GetDtm();
    std::wstring page;
    session.StartNew();
    session.Connect();
    host.RunUntil([&] { return !(page = session.Open(observe)).empty(); }, 10000);
    host.RunFor(1000);
    const std::vector<std::wstring> parameters = ListenToPoll(host, dtm, clock);
    const IUpdateUIPtr control = dtm.FindControl(page);
    if (!control || parameters.size() < 30) state.SkipWithError("the page gets no values");

    for (auto _ : state) {
        for (const std::wstring& parameter : parameters) {
            control->UpdateUI(UI_NOTIFY_VALUE_STORED, _variant_t(parameter.c_str()));
        }
        RedrawWindow(dtm.FindWindowOfControl(page), nullptr, nullptr,
                     RDW_INVALIDATE | RDW_ERASE | RDW_FRAME | RDW_ALLCHILDREN | RDW_UPDATENOW);
    }
    state.counters["values"] = static_cast<double>(parameters.size());
    dtm.End();
    std::filesystem::remove_all(folder);
}
BENCHMARK(ShowPoll)->Unit(benchmark::kMillisecond);

}  // namespace
