#pragma once

#include <string>

#include "platform/xml/Dom.h"

// The FDT document that tells of a failed communication: an FDT element with one CommunicationError in it.
// `error` is a number of the enumeration CommunicationError (dtm/runtime/FdtEnumerations.h), `tag` names the
// DTM. An empty error code or descriptor is left out. `namespaceUri` is that of the FDT element, or empty.
std::wstring CreateCommunicationErrorXML(LONG error, const std::wstring& tag, const std::wstring& errorCode,
                                         const std::wstring& descriptor, const std::wstring& namespaceUri);

// Whether an answer of the parent tells of a failed communication. Some bring the element, some the attribute
// alone.
bool HasCommunicationError(const _bstr_t& response);
