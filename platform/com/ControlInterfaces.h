/*
 * Gives further control interfaces default bodies, so that a control can derive from them without
 * overriding the calls declared here. The defaults either succeed with S_OK or S_FALSE, or fail
 * with E_NOTIMPL. None of them writes to an out argument, so a caller must look at the result
 * before it reads one.
 */
#pragma once

#include "platform/com/Embedding.h"

// What a host may ask a control for besides Embedding.h. These controls have nothing to say there, so each
// interface brings its answer: none, or that nothing is to be done.

struct IOleInPlaceActiveObject : IOleWindow {
    // GetWindow is inherited and has no default, so the control must still supply it.
    static constexpr GUID iid = "00000117-0000-0000-C000-000000000046"_guid;
    using Parent = IOleWindow;

    // S_FALSE says that the control did not use the message, which leaves it to the host.
    virtual HRESULT TranslateAccelerator(MSG*) { return S_FALSE; }
    // S_OK for this and the next two calls: the host's notice is accepted and changes nothing.
    virtual HRESULT OnFrameWindowActivate(BOOL) { return S_OK; }
    virtual HRESULT OnDocWindowActivate(BOOL) { return S_OK; }
    virtual HRESULT EnableModeless(BOOL) { return S_OK; }
};

// Only controls without a window of their own get messages this way.
struct IOleInPlaceObjectWindowless : IOleInPlaceObject {
    static constexpr GUID iid = "1C2056CC-5EF4-101B-8BC8-00AA003E3B29"_guid;
    using Parent = IOleInPlaceObject;

    // The LRESULT stays unset, so it is no answer to the window message.
    virtual HRESULT OnWindowMessage(UINT, WPARAM, LPARAM, LRESULT*) { return E_NOTIMPL; }
    virtual HRESULT GetDropTarget(IUnknown**) { return E_NOTIMPL; }
};

struct IViewObjectEx : IUnknown {
    static constexpr GUID iid = "3AF24292-0C96-11CE-A0CF-00AA00600AB8"_guid;
    using Parent = IUnknown;

    virtual HRESULT GetViewStatus(DWORD*) { return E_NOTIMPL; }
};

struct ISupportErrorInfo : IUnknown {
    static constexpr GUID iid = "DF0B3D60-548F-101B-8E65-08002B2BD119"_guid;
    using Parent = IUnknown;

    // S_FALSE means no for whatever interface is asked about. It passes SUCCEEDED, so a caller has
    // to compare with S_OK.
    virtual HRESULT InterfaceSupportsErrorInfo(REFIID) { return S_FALSE; }
};

struct IPersistStorage : IUnknown {
    static constexpr GUID iid = "0000010A-0000-0000-C000-000000000046"_guid;
    using Parent = IUnknown;

    virtual HRESULT HandsOffStorage() { return E_NOTIMPL; }
};

struct ISpecifyPropertyPages : IUnknown {
    static constexpr GUID iid = "B196B28B-BAB4-101A-B69C-00AA00341D07"_guid;
    using Parent = IUnknown;

    virtual HRESULT GetPages(void*) { return E_NOTIMPL; }
};

struct IQuickActivate : IUnknown {
    static constexpr GUID iid = "CF51ED10-62FE-11CF-BF86-00A0C9034836"_guid;
    using Parent = IUnknown;

    // The failure sends a host back to the single steps, such as SetClientSite and SetExtent.
    virtual HRESULT QuickActivate(void*, void*) { return E_NOTIMPL; }
};

struct IDataObject : IUnknown {
    static constexpr GUID iid = "0000010E-0000-0000-C000-000000000046"_guid;
    using Parent = IUnknown;

    virtual HRESULT GetData(void*, void*) { return E_NOTIMPL; }
};

struct IProvideClassInfo2 : IUnknown {
    static constexpr GUID iid = "A6BC3AC0-DBAA-11CE-9DE3-00AA004BB851"_guid;
    using Parent = IUnknown;

    virtual HRESULT GetGUID(DWORD, GUID*) { return E_NOTIMPL; }
};
