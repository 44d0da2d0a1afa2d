#include "dtm/DtmSpecific/ProfibusChannelInitializer.h"

#include <initializer_list>

#include "DeviceModel/Profibus/ProfibusExportService.h"

namespace {

constexpr struct {
    LONG number;
    std::initializer_list<LONG> parameters;
} modules[] = {
    {1, {1028, 1020, 1021, 1022, 1023, 1024, 1025, 1026, 1027}},
    {2, {1028, 1022, 1023}},
    {3, {1028, 1020, 1022, 1023, 1024, 1025}},
    {4, {1028, 1020, 1021, 1022, 1023, 1024, 1025, 1026, 1027}},
    {5, {1028, 1020, 1022, 1023, 1024, 1025, 1026, 1027}},
    {6, {1028, 1021, 1022, 1023, 1024, 1025}},
    {7, {1028, 1021, 1022, 1023, 1026, 1027}},
    {8, {1028, 1020, 1021, 1022, 1023, 1024, 1025}},
    {9, {1028, 1021, 1022, 1023}},
};

}  // namespace

void CProfibusChannelInitializer::Initialize() {
    for (const auto& module : modules) {
        for (const LONG id : module.parameters) exportService_->AssignParameter(module.number, id);
    }
}
