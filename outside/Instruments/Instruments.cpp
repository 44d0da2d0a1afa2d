#include "outside/Instruments/LedRound.h"
#include "outside/Instruments/LinearGauge.h"
#include "outside/Instruments/Plot.h"
#include "outside/Instruments/SevenSegmentAnalog.h"
#include "outside/Instruments/SpectrumDisplay.h"
#include "outside/Instruments/SwitchToggle.h"
#include "platform/com/Server.h"

namespace {

constexpr wchar_t registration[] =
    LR"(
HKCR
{
    isDigitalLibrary.iLedRoundX = s 'Round LED'
    {
        CLSID = s '%TiLedRound%'
    }
    iPlotLibrary.iPlotX = s 'Strip chart'
    {
        CLSID = s '%Plot%'
    }
    NoRemove CLSID
    {
        ForceRemove %TiSevenSegmentAnalog% = s 'Seven-segment value'
        {
            InprocServer32 = s '%MODULE%'
        }
        ForceRemove %TiLedRound% = s 'Round LED'
        {
            ProgID = s 'isDigitalLibrary.iLedRoundX'
            InprocServer32 = s '%MODULE%'
        }
        ForceRemove %TiSwitchToggle% = s 'Switch toggle'
        {
            InprocServer32 = s '%MODULE%'
        }
        ForceRemove %TiLinearGauge% = s 'Linear gauge'
        {
            InprocServer32 = s '%MODULE%'
        }
        ForceRemove %TiSpectrumDisplay% = s 'Spectrum display'
        {
            InprocServer32 = s '%MODULE%'
        }
        ForceRemove %Plot% = s 'Strip chart'
        {
            ProgID = s 'iPlotLibrary.iPlotX'
            InprocServer32 = s '%MODULE%'
        }
    }
}
)";

template <class T>
com::Server::Class Serve() {
    return {T::classId, com::CreateClassObject<T>};
}

const com::Server& TheServer() {
    static const com::Server server({Serve<CSevenSegmentAnalog>(), Serve<CLedRound>(), Serve<CSwitchToggle>(),
                                     Serve<CLinearGauge>(), Serve<CSpectrumDisplay>(), Serve<CPlot>()},
                                    {registration},
                                    {{L"TiSevenSegmentAnalog", GuidToText(CLSID_TiSevenSegmentAnalog)},
                                     {L"TiLedRound", GuidToText(CLSID_TiLedRound)},
                                     {L"TiSwitchToggle", GuidToText(CLSID_TiSwitchToggle)},
                                     {L"TiLinearGauge", GuidToText(CLSID_TiLinearGauge)},
                                     {L"TiSpectrumDisplay", GuidToText(CLSID_TiSpectrumDisplay)},
                                     {L"Plot", GuidToText(CLSID_Plot)}});
    return server;
}

}  // namespace

STDAPI DllGetClassObject(REFCLSID classId, REFIID iid, void** object) {
    return TheServer().GetClassObject(classId, iid, object);
}
STDAPI DllCanUnloadNow() {
    return TheServer().CanUnloadNow();
}
STDAPI DllRegisterServer() {
    return TheServer().RegisterServer();
}
STDAPI DllUnregisterServer() {
    return TheServer().UnregisterServer();
}
