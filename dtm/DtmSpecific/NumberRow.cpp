#include "dtm/DtmSpecific/NumberRow.h"

#include "DeviceModel/NumericParameter.h"
#include "DeviceModel/ParameterFactory.h"

CNumericParameter& AddNumber(CParameterFactory& factory, const NumberRow& row) {
    CNumericParameter& parameter = *factory.CreateNumericParameter(row.id, row.name, row.type);
    if (row.range.minimum < row.range.maximum) parameter.AddRange(row.range.minimum, row.range.maximum);
    parameter.SetScalingFactor(row.scale);
    if (row.format) parameter.SetDisplayFormat(row.format);
    if (row.editFormat) parameter.SetEditFormat(row.editFormat);
    static_cast<CNumericValueWrapper*>(parameter.GetValueWrapper())->SetNumber(row.value);
    parameter.SetLabel(row.label);
    parameter.SetHelp(row.help);
    parameter.SetHandling(row.handling);
    parameter.SetUnit(row.unit);
    return parameter;
}
