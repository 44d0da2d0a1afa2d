#pragma once

#include <span>
#include <string>
#include <vector>

#include "ui/framework/model/ParameterDescriptor.h"

struct FFValueArrayElement {
    std::wstring index;
    std::wstring value;  // its bytes in hexadecimal, as many for each element
    std::wstring description;
};

// A parameter whose value is an array of equally wide elements. It also writes them into the data set that
// it was made for, whichever it reads later. What was written shows after the next refresh.
class CFFValueArrayParameterDescriptor : public CParameterDescriptor {
public:
    using Bytes = std::vector<BYTE>;

    CFFValueArrayParameterDescriptor(IParameterAccess* access, LONG parameterId, LONG dataSet)
        : CParameterDescriptor(access, parameterId), dataSet_(dataSet) {}

    const std::wstring& GetElementType() const { return elementType_; }
    const std::wstring& GetArrayValueType() const { return arrayValueType_; }
    const std::vector<FFValueArrayElement>& GetElements() const { return elements_; }

    // False when the DTM refuses the value, or there is no such element: then it is not asked.
    bool SetAllElements(const Bytes& value);
    bool SetFromHexText(const std::wstring& text);  // of all elements, one after the other
    bool SetElement(int index, const Bytes& value);
    bool SetElementFromHexText(int index, const std::wstring& text);
    bool SetElements(std::span<const int> indexes, std::span<const Bytes> values);

private:
    void ReadOwnPart(IXMLDOMNode* controlData) override;
    std::size_t GetElementLength() const;  // of the text

    const LONG dataSet_;
    std::wstring elementType_;
    std::wstring arrayValueType_;
    std::vector<FFValueArrayElement> elements_;
};
