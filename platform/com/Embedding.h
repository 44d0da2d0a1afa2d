#pragma once

#include <optional>

#include "platform/com/ComPtr.h"
#include "platform/com/Stream.h"
#include "platform/com/Unknown.h"
#include "platform/com/Variant.h"

// How a host shows a control of another module in a window of its own. These interfaces have the calls that
// hosts and controls make here, in this order:
//
//     IOleObject::SetClientSite
//     IPersistStreamInit::Load (the stored properties) or InitNew
//     IOleObject::SetExtent
//     IOleObject::DoVerb(OLEIVERB_INPLACEACTIVATE): the control asks its site's IOleInPlaceSite, creates its
//         window in the one that it is given there, and tells the site
//     IOleInPlaceObject::SetObjectRects whenever the host's window changes its size
//     IOleObject::Close: the control's window goes
//     IOleObject::SetClientSite(null)
//
// All of it happens on the thread that created the control. A control may change the size of its window
// itself, as far as the host's window reaches.

using OLE_COLOR = DWORD;  // 0x00BBGGRR

// A control in its host's eyes: the control's site is what it asks about its surroundings.
struct IOleClientSite : IUnknown {
    static constexpr GUID iid = "00000118-0000-0000-C000-000000000046"_guid;
    using Parent = IUnknown;

    virtual HRESULT ShowObject() = 0;  // the control is to be seen
};

inline constexpr LONG OLEIVERB_INPLACEACTIVATE = -5;  // the only one here

inline constexpr DWORD OLECLOSE_NOSAVE = 1;
inline constexpr DWORD DVASPECT_CONTENT = 1;

struct MSG;

struct IOleObject : IUnknown {
    static constexpr GUID iid = "00000112-0000-0000-C000-000000000046"_guid;
    using Parent = IUnknown;

    virtual HRESULT SetClientSite(IOleClientSite* site) = 0;
    virtual HRESULT GetClientSite(IOleClientSite** site) = 0;
    virtual HRESULT Close(DWORD saveOption) = 0;
    // `position` lies in the client area of `parent`.
    virtual HRESULT DoVerb(LONG verb, MSG* message, IOleClientSite* site, LONG index, HWND parent,
                           const RECT* position) = 0;
    // In hundredths of a millimetre: see PixelsToHimetric.
    virtual HRESULT SetExtent(DWORD aspect, SIZE* size) = 0;
    virtual HRESULT GetExtent(DWORD aspect, SIZE* size) = 0;
};

struct IOleWindow : IUnknown {
    static constexpr GUID iid = "00000114-0000-0000-C000-000000000046"_guid;
    using Parent = IUnknown;

    virtual HRESULT GetWindow(HWND* window) = 0;  // E_FAIL while there is none
};

struct IOleInPlaceObject : IOleWindow {
    static constexpr GUID iid = "00000113-0000-0000-C000-000000000046"_guid;
    using Parent = IOleWindow;

    virtual HRESULT InPlaceDeactivate() = 0;  // the control's window goes; it may be activated again
    virtual HRESULT SetObjectRects(const RECT* position, const RECT* clip) = 0;
};

// Of the control's site; its window is the one that the control's window is created in.
struct IOleInPlaceSite : IOleWindow {
    static constexpr GUID iid = "00000119-0000-0000-C000-000000000046"_guid;
    using Parent = IOleWindow;

    virtual HRESULT CanInPlaceActivate() = 0;  // S_OK or S_FALSE
    virtual HRESULT OnInPlaceActivate() = 0;
    virtual HRESULT OnInPlaceDeactivate() = 0;
};

// Ambient properties are those of the site's IDispatch.
inline constexpr DISPID DISPID_AMBIENT_BACKCOLOR = -701;
inline constexpr DISPID DISPID_UNKNOWN = -1;  // any of them

struct IOleControl : IUnknown {
    static constexpr GUID iid = "B196B288-BAB4-101A-B69C-00AA00341D07"_guid;
    using Parent = IUnknown;

    virtual HRESULT OnAmbientPropertyChange(DISPID property) = 0;
};

using IOleClientSitePtr = _com_ptr_t<IOleClientSite>;
using IOleObjectPtr = _com_ptr_t<IOleObject>;
using IOleInPlaceObjectPtr = _com_ptr_t<IOleInPlaceObject>;
using IOleInPlaceSitePtr = _com_ptr_t<IOleInPlaceSite>;
using IOleControlPtr = _com_ptr_t<IOleControl>;

// The colour on which a control at this site stands; nothing when the site does not tell.
std::optional<OLE_COLOR> AmbientBackColor(IOleClientSite* site);

// From pixels to hundredths of a millimetre, at 96 pixels an inch.
constexpr SIZE PixelsToHimetric(SIZE pixels) {
    return {(pixels.cx * 2540 + 48) / 96, (pixels.cy * 2540 + 48) / 96};
}
