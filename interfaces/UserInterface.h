#pragma once

#include "platform/com/ComPtr.h"

// The user interfaces, each the one control of its module, which the frame creates by ProgID. They also offer
// IDtmActiveXControl and IUpdateUI.

struct IUICtrl : IDispatch {
    static constexpr GUID iid = "D6ABA6D7-29A0-4E04-A77D-DB9CBA071DC2"_guid;
    using Parent = IDispatch;
};

inline constexpr CLSID CLSID_PemrithUICtrl = "F71D1406-FC24-4041-B887-12280BCDC05B"_guid;  // datalogger
inline constexpr CLSID CLSID_VintrelUICtrl = "08987A2B-63E3-4CB2-9295-ABE07809FF1F"_guid;  // observe
inline constexpr CLSID CLSID_HarnothUICtrl = "74C5BF32-7D12-4CB9-A518-0AE96C670733"_guid;  // actuator control
inline constexpr CLSID CLSID_SimbrelUICtrl = "2608EC32-8590-46DF-92B2-0668C1C8398E"_guid;  // EEPROM
inline constexpr CLSID CLSID_DravikUICtrl =
    "02DF80CE-A1F1-4AC2-86D9-FCB1477A4647"_guid;  // offline parameters

inline constexpr wchar_t pemrithProgId[] = L"Pemrith.UICtrl";
inline constexpr wchar_t vintrelProgId[] = L"Vintrel.UICtrl";
inline constexpr wchar_t harnothProgId[] = L"Harnoth.UICtrl";
inline constexpr wchar_t simbrelProgId[] = L"Simbrel.UICtrl";
inline constexpr wchar_t dravikProgId[] = L"Dravik.UICtrl";

using IUICtrlPtr = _com_ptr_t<IUICtrl>;
