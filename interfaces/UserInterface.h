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

// What tells the modules apart in the registry.
struct UserInterface {
    const wchar_t* progId;
    CLSID classId;
    GUID typeLibraryId;
    GUID appId;
};
inline constexpr UserInterface pemrithUI{pemrithProgId, CLSID_PemrithUICtrl,
                                         "2C9F1D4D-26E9-4957-9EC2-BB49CA6D6814"_guid,
                                         "4E91D3D5-3562-4EC9-8872-2009228342B9"_guid};
inline constexpr UserInterface vintrelUI{vintrelProgId, CLSID_VintrelUICtrl,
                                         "AA873EB1-E78E-49D9-83EB-ABD2EDBE51FD"_guid,
                                         "B504A9E6-1B93-4C67-A6C3-AEA38FE459E8"_guid};
inline constexpr UserInterface harnothUI{harnothProgId, CLSID_HarnothUICtrl,
                                         "7E362710-5461-4EF8-9CF7-B2C7C6FB3F1A"_guid,
                                         "C004672C-7F6C-4386-89D0-F897BE796AAF"_guid};
inline constexpr UserInterface simbrelUI{simbrelProgId, CLSID_SimbrelUICtrl,
                                         "B226012B-3BE8-4A97-AFBA-875DE8F9542F"_guid,
                                         "67467F33-4A9B-4BEB-85BE-ED8306CE7BB0"_guid};
inline constexpr UserInterface dravikUI{dravikProgId, CLSID_DravikUICtrl,
                                        "48448684-73C6-428B-8985-E0CCA6DE6B79"_guid,
                                        "730FAFC0-E9D4-4564-B5C9-F80C927C42F3"_guid};

using IUICtrlPtr = _com_ptr_t<IUICtrl>;
