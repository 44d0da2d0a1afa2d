#pragma once

#include "DeviceModel/NumericParameter.h"

// A number that chooses an element of an index array, whose elements name the choices.
class IIndexParameter {
public:
    virtual ~IIndexParameter() = default;
    virtual void SetIndexedArrayId(LONG id) = 0;
    virtual LONG GetIndexedArrayId() = 0;
};

template <LONG valueType, class Number>
class CIndexParameterOf : public Number, public IIndexParameter {
public:
    using Number::Number;

    LONG GetValueType() override { return valueType; }
    void SetIndexedArrayId(LONG id) override { indexedArrayId_ = id; }
    LONG GetIndexedArrayId() override { return indexedArrayId_; }

private:
    LONG indexedArrayId_ = 0;
};

using CIndex8Parameter = CIndexParameterOf<ValueType::Index8, CUInt8Parameter>;
using CIndex16Parameter = CIndexParameterOf<ValueType::Index16, CUInt16Parameter>;
using CIndex24Parameter = CIndexParameterOf<ValueType::Index24, CUInt24Parameter>;
using CIndex32Parameter = CIndexParameterOf<ValueType::Index32, CUInt32Parameter>;
