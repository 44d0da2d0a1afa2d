/*
 * Builds error objects and keeps the latest one in a slot of the calling thread. A maker gets an
 * object from CreateErrorInfo, fills it through ICreateErrorInfo, queries it for IErrorInfo and
 * passes that to SetErrorInfo. GetErrorInfo on the same thread then takes it out of the slot.
 */
#include "platform/com/ErrorInfo.h"

#include "platform/com/Object.h"

namespace {

// Written by its maker, then only read, so that it may go from thread to thread.
class CErrorInfo : public CComObjectRoot<ICreateErrorInfo, IErrorInfo> {
public:
    HRESULT SetGUID(REFIID guid) override {
        guid_ = guid;
        return S_OK;
    }
    HRESULT SetSource(LPWSTR source) override {
        source_ = source;
        return S_OK;
    }
    HRESULT SetDescription(LPWSTR description) override {
        description_ = description;
        return S_OK;
    }

    HRESULT GetGUID(GUID* guid) override {
        if (!guid) return E_POINTER;
        *guid = guid_;
        return S_OK;
    }
    HRESULT GetSource(BSTR* source) override {
        if (!source) return E_POINTER;
        *source = source_.copy();
        return S_OK;
    }
    HRESULT GetDescription(BSTR* description) override {
        if (!description) return E_POINTER;
        *description = description_.copy();
        return S_OK;
    }

private:
    GUID guid_;
    _bstr_t source_;
    _bstr_t description_;
};

thread_local IErrorInfoPtr current;

}  // namespace

HRESULT CreateErrorInfo(ICreateErrorInfo** info) {
    if (!info) return E_INVALIDARG;
    _com_ptr_t<CComObject<CErrorInfo>> created;
    // On failure `created` stays empty, so the caller gets null along with the error code. On
    // success Detach hands over the one reference.
    const HRESULT result = CComObject<CErrorInfo>::CreateInstance(created);
    *info = created.Detach();
    return result;
}

HRESULT SetErrorInfo(ULONG, IErrorInfo* info) {
    current = info;
    return S_OK;
}

HRESULT GetErrorInfo(ULONG, IErrorInfo** info) {
    if (!info) return E_INVALIDARG;
    *info = current.Detach();
    // Detach moved the slot's reference to the caller, so a second call in a row returns S_FALSE
    // and null.
    return *info ? S_OK : S_FALSE;
}
