#include "DeviceModel/ObserveService.h"

#include <algorithm>

#include "DeviceModel/IParameters.h"
#include "DeviceModel/PrimitiveParameter.h"
#include "dtm/object/UIManager.h"
#include "dtm/runtime/CatchLadder.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/XMLNodeBuilder.h"

void CObserveService::AddObservedParameter(LONG parameterId) {
    if (std::ranges::count(ids_, parameterId)) return;
    ids_.push_back(parameterId);
    NotifyListChanged();
}

void CObserveService::RemoveObservedParameter(LONG parameterId) {
    if (std::erase(ids_, parameterId)) NotifyListChanged();
}

void CObserveService::NotifyListChanged() {
    environment_.uiManager->NotifyAll(UI_NOTIFY_OBSERVE_LIST_CHANGED, L"");
}

std::wstring CObserveService::GetObserveUIParams() {
    std::wstring text;
    LogFailures({}, [&] {
        IVirtualMemory& memory = *environment_.parameters->GetVirtualMemory(DATASET_ONLINE);
        XMLNodeBuilder builder;
        builder.AddPlainElement(L"ObserveUIParams");
        for (const LONG id : ids_) {
            CParameterBase& parameter = *memory.GetPrimitiveParameter(id);
            builder.AddPlainElement(L"Parameter");
            builder.SetAttribute(L"parameterID", std::to_wstring(id));
            builder.SetAttribute(L"name", parameter.GetName());
            builder.SetAttribute(L"label", TranslateText(parameter.GetLabel()));
            builder.SetAttribute(L"unit", parameter.GetDisplayUnit());
            builder.MoveToParent();
        }
        text = builder.GetDocument()->Getxml().str();
    });
    return text;
}
