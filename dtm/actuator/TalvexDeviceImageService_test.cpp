#include "dtm/actuator/TalvexDeviceImageService.h"

#include <set>

#include "DeviceModel/ModelTest.h"
#include "dtm/DtmSpecific/DescriptionTest.h"
#include "dtm/DtmSpecific/ParameterInitializer.h"

using DeviceImages = DescriptionTest;

TEST_F(DeviceImages, AreThereForEveryType) {
    CVirtualMemory online(nullptr, &services_, L"Online", true);
    CParameterInitializer(&online, &services_, nullptr).Initialize();
    NotedNotifications notifications;
    CTalvexDeviceImageService service;
    const std::wstring logo = service.GetOnlineImagePath();
    service.Initialize(&notifications, &online, &memory_);

    auto& type = dynamic_cast<CEnumeratedParameter&>(*online.GetPrimitiveParameter(24));
    std::set<std::wstring> paths;
    ULONG value = 0;
    for (ULONG i = 0; type.TryGetPossibleValueAt(i, value); ++i) {
        type.SetValue(value);
        const std::wstring path = service.GetOnlineImagePath();
        paths.insert(path);
        ExpectPicture(path);
    }
    EXPECT_EQ(paths.size(), type.GetPossibleValueCount());
    EXPECT_TRUE(paths.contains(logo)) << "of type 0";
}
