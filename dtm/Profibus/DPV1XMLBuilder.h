#pragma once

#include <string>

#include "dtm/runtime/SchemaVersion.h"
#include "platform/com/Bstr.h"

// Writes the DP-V1 requests to the parent channel.
class CDPV1XMLBuilder {
public:
    // From version 1.2.1 on a connect request tells the system tag, unless that is empty.
    void SetSchemaVersion(const SchemaVersion& version) { schemaVersion_ = version; }

    _bstr_t BuildConnectRequest(BYTE busAddress, BYTE api, const std::wstring& systemTag) const;
    _bstr_t BuildDisconnectRequest(BYTE busAddress, BYTE api, const _bstr_t& communicationReference) const;
    _bstr_t BuildReadRequest(BYTE slot, BYTE index, const _bstr_t& communicationReference) const;
    // The data as hexadecimal text.
    _bstr_t BuildWriteRequest(BYTE slot, BYTE index, const _bstr_t& communicationReference,
                              const std::wstring& data) const;
    _bstr_t BuildAbortRequest(const _bstr_t& communicationReference) const;

private:
    SchemaVersion schemaVersion_;
};
