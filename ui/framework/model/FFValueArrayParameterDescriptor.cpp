#include "ui/framework/model/FFValueArrayParameterDescriptor.h"

#include <algorithm>
#include <numeric>
#include <optional>

#include "dtm/runtime/Conversions.h"
#include "platform/com/ComError.h"
#include "ui/framework/GlobalUtilities.h"

namespace {

std::optional<std::vector<BYTE>> FromHexText(const std::wstring& text) {
    try {
        return CConversions::to_byte_array(text);
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

}  // namespace

void CFFValueArrayParameterDescriptor::ReadOwnPart(IXMLDOMNode* controlData) {
    elements_.clear();
    const IXMLDOMNodePtr array = controlData->selectSingleNode(L".//FFValueArray");
    if (!array) return;
    elementType_ = CGlobalUtilities::GetNodeValue(array, L"./@elementType");
    arrayValueType_ = CGlobalUtilities::GetNodeValue(array, L"./@valueType");
    const IXMLDOMNodeListPtr nodes = array->selectNodes(L"./ArrayElement");
    while (const IXMLDOMNodePtr node = nodes->nextNode()) {
        elements_.push_back({.index = CGlobalUtilities::GetNodeValue(node, L"./@index"),
                             .value = CGlobalUtilities::GetNodeValue(node, L"./@value"),
                             .description = CGlobalUtilities::GetNodeValue(node, L"./@description")});
    }
}

std::size_t CFFValueArrayParameterDescriptor::GetElementLength() const {
    return elements_.empty() ? 0 : elements_.front().value.size();
}

bool CFFValueArrayParameterDescriptor::SetAllElements(const Bytes& value) {
    std::vector<int> indexes(elements_.size());
    std::iota(indexes.begin(), indexes.end(), 0);
    return SetElements(indexes, std::vector<Bytes>(elements_.size(), value));
}

bool CFFValueArrayParameterDescriptor::SetFromHexText(const std::wstring& text) {
    if (elements_.empty() || text.size() != GetElementLength() * elements_.size()) return false;
    std::vector<int> indexes;
    std::vector<Bytes> values;
    for (std::size_t position = 0; position < text.size(); position += GetElementLength()) {
        const auto value = FromHexText(text.substr(position, GetElementLength()));
        if (!value) return false;
        indexes.push_back(static_cast<int>(indexes.size()));
        values.push_back(*value);
    }
    return SetElements(indexes, values);
}

bool CFFValueArrayParameterDescriptor::SetElement(int index, const Bytes& value) {
    return SetElements({&index, 1}, {&value, 1});
}

bool CFFValueArrayParameterDescriptor::SetElementFromHexText(int index, const std::wstring& text) {
    const auto value = text.size() == GetElementLength() ? FromHexText(text) : std::nullopt;
    return value && SetElement(index, *value);
}

bool CFFValueArrayParameterDescriptor::SetElements(std::span<const int> indexes,
                                                   std::span<const Bytes> values) {
    const auto exists = [&](int index) { return index >= 0 && index < std::ssize(elements_); };
    if (indexes.size() != values.size() || !std::ranges::all_of(indexes, exists)) return false;
    std::wstring text = std::to_wstring(indexes.size()) + L";";
    for (std::size_t i = 0; i < indexes.size(); ++i) {
        text += std::to_wstring(indexes[i]) + L":" +
                CConversions::to_hex_string(values[i].data(), static_cast<ULONG>(values[i].size())) + L";";
    }
    _bstr_t error;
    _com_util_CheckError(
        access_->SetEngineeringValue(dataSet_, parameterId_, _bstr_t(text).GetBSTR(), error.GetAddress()));
    return !error;
}
