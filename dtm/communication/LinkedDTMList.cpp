#include "dtm/communication/LinkedDTMList.h"

#include "dtm/communication/BusInformation.h"
#include "dtm/communication/LinkedDTM.h"
#include "dtm/object/IContainerServices.h"
#include "dtm/runtime/BaseException.h"

CLinkedDTMListImpl::CLinkedDTMListImpl() = default;
CLinkedDTMListImpl::~CLinkedDTMListImpl() = default;

void CLinkedDTMListImpl::Clear() {
    entries_.clear();
}

void CLinkedDTMListImpl::Refresh(const std::wstring& systemTag, const std::wstring& channelPath,
                                 const std::wstring& protocolId) {
    if (!containerServices_) throw CBaseException(FormatSourceLocation(), ErrorCode::NotInitialized);
    Clear();
    std::vector<std::wstring> children;
    containerServices_->GetLinkedDTMs(systemTag, channelPath, children);
    for (const std::wstring& child : children) {
        std::unique_ptr<CBusInformation> busInformation = CreateBusInformation(protocolId);
        if (!busInformation)
            throw CBaseException(FormatSourceLocation(), ErrorCode::ProtocolNotSupported, protocolId);
        auto entry = std::make_unique<CLinkedDTM>(containerServices_, child, std::move(busInformation));
        if (entry->Initialize()) entries_.push_back(std::move(entry));
    }
}

CLinkedDTM& CLinkedDTMListImpl::GetAt(LONG index) {
    if (index < 0 || index >= GetSize())
        throw CBaseException(FormatSourceLocation(), ErrorCode::InvalidIndex);
    return *entries_[index];
}
