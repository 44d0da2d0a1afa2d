/*
 * Carries VARIANTs and the DISPPARAMS of a call from one thread to another. An object is split
 * into its type and a marshalled interface on the sending side, and Open joins the two again on
 * the receiving side; other values are copied as they are.
 */
#include "platform/com/ProxyArgument.h"

namespace com {

MarshalledVariant::MarshalledVariant(const VARIANT& value) {
    if (value.vt == VT_DISPATCH || value.vt == VT_UNKNOWN) {
        value_.vt = value.vt;
        object_ =
            MarshalledInterface(value.punkVal, value.vt == VT_DISPATCH ? IDispatch::iid : IUnknown::iid);
    } else {
        value_ = value;
    }
}

_variant_t MarshalledVariant::Open() const {
    // False lets the _variant_t take over the reference that Detach gives up, without adding one.
    if (value_.vt == VT_DISPATCH) return _variant_t(object_.Open<IDispatch>().Detach(), false);
    if (value_.vt == VT_UNKNOWN) return _variant_t(object_.Open<IUnknown>().Detach(), false);
    return value_;
}

Argument<DISPPARAMS*>::Argument(DISPPARAMS* parameters) : sent(parameters ? *parameters : DISPPARAMS()) {
    for (UINT i = 0; i < sent.cArgs; ++i) values.emplace_back(sent.rgvarg[i]);
}

Argument<DISPPARAMS*>::Received::Received(Argument& argument) : parameters(argument.sent) {
    static_assert(sizeof(_variant_t) == sizeof(VARIANT), "they stand in one array");
    for (const MarshalledVariant& value : argument.values) values.push_back(value.Open());
    // The vector must not grow after this, or rgvarg would dangle.
    parameters.rgvarg = values.data();
}

}  // namespace com
