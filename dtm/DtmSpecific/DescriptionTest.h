#pragma once

#include <gmock/gmock.h>

#include "DeviceModel/CommonServices.h"
#include "DeviceModel/EnumeratedParameter.h"
#include "DeviceModel/VirtualMemory.h"
#include "dtm/runtime/ComApartment.h"
#include "dtm/runtime/LanguageSupport.h"
#include "platform/system/Text.h"
#include "platform/window/Image.h"

// A memory for the parameters, and the texts that are installed with the DTM.
class DescriptionTest : public testing::Test {
protected:
    DescriptionTest() {
        GetLanguageSupport().SetLanguageFromFile(FromUtf8("C:" SOURCE_FOLDER "/data/NLS/Language.xml"),
                                                 L"1033", false);
    }
    ~DescriptionTest() override { GetLanguageSupport().Clear(); }

    static void ExpectTextsOfEveryParameter(IVirtualMemory& memory) {
        for (const LONG id : memory.GetParameterIds()) {
            CPrimitiveParameter& parameter = *memory.GetPrimitiveParameter(id);
            ExpectText(parameter.GetLabel(), 40, id);
            ExpectText(parameter.GetHelp(), 120, id);
            ExpectText(parameter.GetUnit(), 6, id);
            if (auto* enumeration = dynamic_cast<CEnumeratedParameter*>(&parameter)) {
                ULONG value = 0;
                for (ULONG i = 0; enumeration->TryGetPossibleValueAt(i, value); ++i) {
                    ExpectText(enumeration->GetValueDescription(value), 40, id);
                }
            }
            EXPECT_FALSE(parameter.GetEngineeringValue().starts_with(L"##")) << id;
        }
    }

    static void ExpectPicture(const std::wstring& path) {
        const auto picture =
            static_cast<HBITMAP>(LoadImageW(nullptr, path.c_str(), IMAGE_BITMAP, 0, 0, LR_LOADFROMFILE));
        EXPECT_NE(picture, nullptr) << ToUtf8(path);
        DeleteObject(picture);
    }

    std::size_t CountBytes() { return memory_.GetBuffer(false)->ToHexString().size() / 2; }

    ComApartment apartment_;
    CCommonServices services_;
    CVirtualMemory memory_{nullptr, &services_, L"Parameters", false};

private:
    // Pages have room for so many characters.
    static void ExpectText(const std::wstring& key, std::size_t room, LONG id) {
        if (key.empty()) return;
        const std::wstring text = TranslateText(key);
        EXPECT_FALSE(text.empty() || text.starts_with(L"##")) << id << ": " << ToUtf8(key);
        EXPECT_LE(text.size(), room) << id << ": " << ToUtf8(text);
    }
};
