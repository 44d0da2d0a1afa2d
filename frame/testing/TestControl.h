#pragma once

#include <functional>
#include <string>
#include <vector>

#include "interfaces/FdtDtm.h"
#include "interfaces/NorvixSatellite.h"
#include "platform/com/Object.h"

// A user interface without a window: it registers with its DTM, with a lock of the data set, and takes
// notifications.
class CTestControl : public CComObjectRoot<IDispatchImpl<IDtmActiveXControl>, IDispatchImpl<IUpdateUI>> {
public:
    static constexpr wchar_t progId[] = L"Test.Control";

    HRESULT Init(BSTR invokeId, BSTR functionCall, IDtm* dtm, VARIANT_BOOL* result) override;
    HRESULT PrepareToRelease(VARIANT_BOOL* result) override;
    HRESULT UpdateUI(LONG kind, VARIANT payload) override;

    std::size_t CountUpdates(LONG kind, const std::wstring& text) const;

    std::wstring controlId = progId;
    bool locksDataSet = true;
    std::function<void()> onUpdate;                         // once, in the middle of a notification
    std::vector<std::wstring> updates;                      // their texts
    std::vector<std::pair<LONG, std::wstring>> allUpdates;  // with their kinds

protected:
    ~CTestControl() = default;

private:
    IDTMBaseServicesPtr dtm_;
    _bstr_t invokeId_;
    bool locked_ = false;
};
