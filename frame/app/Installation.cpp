#include "frame/app/Installation.h"

#include "platform/com/ClassObject.h"
#include "platform/com/RegistryScript.h"
#include "platform/system/Module.h"

namespace {

constexpr const wchar_t* modules[] = {
    L"NorvixSatellite_01",
    L"Instruments",
    L"Quorvane",
    L"Dravik",
    L"Vintrel",
    L"Harnoth",
    L"Pemrith",
    L"Simbrel",
};

constexpr wchar_t platformValues[] =
    LR"(
HKLM
{
    NoRemove SOFTWARE
    {
        NoRemove Microsoft
        {
            'Internet Explorer'
            {
                val Version = s '8.0.6001'
            }
            'Windows NT'
            {
                CurrentVersion
                {
                    Windows
                    {
                        val GDIProcessHandleQuota = d 10000
                        val USERProcessHandleQuota = d 10000
                    }
                }
            }
        }
    }
}
)";

}  // namespace

std::vector<std::wstring> InstallModules() {
    const std::wstring program = GetModuleFileNameW(nullptr);
    SetSystemDirectory(program.substr(0, program.rfind(L'\\')));
    com::RegistryScript(platformValues, {}).Register();
    std::vector<std::wstring> missing;
    for (const std::wstring module : modules) {
        const HRESULT result = RegisterModule((module + L".dll").c_str());
        if (result == CO_E_DLLNOTFOUND)
            missing.push_back(module);
        else
            _com_util_CheckError(result);
    }
    return missing;
}
