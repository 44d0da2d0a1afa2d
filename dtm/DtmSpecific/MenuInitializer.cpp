#include "dtm/DtmSpecific/MenuInitializer.h"

#include <initializer_list>

#include "DeviceModel/IMenuBuilder.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/Paths.h"
#include "interfaces/ActuatorParameters.h"

namespace {

using namespace ActuatorParameter;

struct PageRow {
    const wchar_t* label;
    const wchar_t* name;  // of the online tree's page ends in "Online", the other in "Offline"
    std::initializer_list<LONG> parameters;
    const wchar_t* method = nullptr;  // a button above the parameters; such a page is in the online tree only
};

// clang-format off
constexpr PageRow pages[] = {
    {L"{Positioning_menu_Label}",   L"",           {5, 6, 7, 8, 9, 10, 11, 12, 21, 22, 23, 158, 159}},
    {L"{AOLOS_menu_Label}",         L"",           {14, 15, 109}},
    {L"{IO_menu_Label}",            L"",           {17, 19, 152, 153, 154, 155, 156,
                                                    118, 119, 126, 120, 121, 127, 122, 123, 128, 124, 125, 129,
                                                    130, 131, 138, 132, 133, 139, 134, 135, 140, 136, 137, 141}},
    {L"{Profibus_menu_Label}",      L"",           {20, 29, 76}},
    {L"{Information_menu_Label}",   L"",           {24, 25, 26, 27, 28, 107, 108, 165, 166, 167, 168, 169, 170,
                                                    171, 172, 173, 174, 175}},
    {L"{TorqueProfile_menu_Label}", L"Torque",     {77, 78, 79, 80, 110, 111, 112, 113, 114, 115, 116, 117}},
    {L"{AnalogueIP_menu_Label}",    L"AnalogueIP", {75}, L"method_set_calibrate"},
    {L"{Protection_menu_Label}",    L"Protection", {157, 160, 161, 162, 163, 164}},
};
// clang-format on

void AddParameter(IMenuBuilder& menus, LONG id, bool online) {
    const bool readOnly =
        id == turns || id == manufacturerNotes || (id == redundancy && !online);  // which no download writes
    const bool autoSize = id == manufacturerNotes || id == generalNotes;
    menus.AddParameterEntry(id, true, readOnly, autoSize, -1, -1, false);
}

void AddTree(IMenuBuilder& menus, const wchar_t* progId, const wchar_t* rootLabel, bool online) {
    menus.BeginRootMenu(progId, 0);
    menus.AddSubMenu(rootLabel, L"", true);
    menus.AddImageEntry(CombinePath(GetDtmDirectory(), L"Image\\qov_products_actuators.bmp"));
    for (const PageRow& page : pages) {
        if (page.method && !online) continue;
        const std::wstring name = page.name;
        menus.AddSubMenu(page.label, name.empty() ? name : name + (online ? L"Online" : L"Offline"), true);
        if (page.method) menus.AddMethodEntry(page.method, true);
        for (const LONG id : page.parameters) AddParameter(menus, id, online);
        menus.EndMenu();
    }
    menus.EndMenu();
}

}  // namespace

void CMenuInitializer::Initialize() {
    LogFailures({}, [&] {
        AddTree(*menus_, L"TalvexOnline.UICtrl", L"{online_root_menu_Label}", true);
        AddTree(*menus_, L"Dravik.UICtrl", L"{offline_root_menu_Label}", false);
    });
}
