#include "ui/framework/model/ParameterDescriptor.h"

#include <algorithm>
#include <iterator>

#include "dtm/runtime/StringUtilities.h"
#include "platform/com/ComError.h"
#include "ui/framework/GlobalUtilities.h"

namespace {

constexpr struct {
    const wchar_t* name;
    LONG code;
} valueTypes[] = {
    {L"euint8", 10},        {L"euint16", 11},         {L"euint24", 12},      {L"euint32", 13},
    {L"eint8", 18},         {L"eint16", 19},          {L"eint24", 20},       {L"eint32", 21},
    {L"eindex8", 40},       {L"eindex16", 41},        {L"eindex24", 42},     {L"eindex32", 43},
    {L"efloat", 50},        {L"edouble", 51},         {L"eenum8", 60},       {L"eenum16", 61},
    {L"eenum24", 62},       {L"eenum32", 63},         {L"ebitenum8", 70},    {L"ebitenum16", 71},
    {L"ebitenum24", 72},    {L"ebitenum32", 73},      {L"epackedascii", 80}, {L"eascii", 81},
    {L"ebitstring", 82},    {L"edate", 90},           {L"etime", 91},        {L"effvisible", 100},
    {L"efftimevalue", 101}, {L"effdateandtime", 102}, {L"effduration", 103}, {L"effvaluearray", 104},
    {L"eboolean", 110},
};

}  // namespace

LONG ValueTypeFromText(const std::wstring& name) {
    const std::wstring lower = CStringUtilities::ToLower(name);
    const auto found = std::ranges::find(valueTypes, lower, [](const auto& row) { return row.name; });
    return found == std::end(valueTypes) ? 0 : found->code;
}

void CParameterDescriptor::Refresh(LONG dataSet) {
    LONG kind = 0;
    _bstr_t controlData;
    _com_util_CheckError(
        access_->GetParameterDescription(dataSet, parameterId_, &kind, controlData.GetAddress()));
    ReadControlData(controlData.str());
}

void CParameterDescriptor::ReadControlData(const std::wstring& text) {
    const IXMLDOMDocument2Ptr document = CGlobalUtilities::LoadXml(text);
    const IXMLDOMNodePtr controlData = document ? document->selectSingleNode(L"//ControlData") : nullptr;
    if (!controlData) return;
    const auto read = [&](LPCWSTR query) { return CGlobalUtilities::GetNodeValue(controlData, query); };
    label_ = read(L"./@label");
    unit_ = read(L"./@unit");
    name_ = read(L"./@name");
    value_ = read(L"./@value");
    isValuePresent_ = read(L"./@available") != L"0";
    tooltip_ = read(L"./@tooltip");
    valueType_ = ValueTypeFromText(read(L"./@valueType"));
    ReadOwnPart(controlData);
}
