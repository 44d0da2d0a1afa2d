/*
 * Asks a control's site for its background colour through IDispatch.
 */
#include "platform/com/Embedding.h"

std::optional<OLE_COLOR> AmbientBackColor(IOleClientSite* site) {
    // Empty for a null site or one without IDispatch; other query failures raise.
    const IDispatchPtr properties(site);
    if (!properties) return std::nullopt;
    DISPPARAMS none;
    _variant_t color;
    const HRESULT result = properties->Invoke(DISPID_AMBIENT_BACKCOLOR, GUID_NULL, 0, DISPATCH_PROPERTYGET,
                                              &none, color.GetAddress(), nullptr, nullptr);
    // Both accepted types hold 32 bits, so ulVal reads either.
    if (FAILED(result) || (color.vt != VT_I4 && color.vt != VT_UI4)) return std::nullopt;
    return color.ulVal;
}
