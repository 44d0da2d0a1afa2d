#pragma once

#include <string>
#include <string_view>

#include "dtm/runtime/StreamWrapper.h"

// For tests: a stream in memory that holds these bytes and stands at its beginning.
inline IStreamPtr MakeStream(std::string_view bytes) {
    IStreamPtr stream = CStreamWrapper::CreateMemoryStream();
    stream->Write(bytes.data(), static_cast<ULONG>(bytes.size()), nullptr);
    stream->Seek(0, STREAM_SEEK_SET, nullptr);
    return stream;
}

// For tests: the first 1000 bytes of the stream.
inline std::string GetBytes(const IStreamPtr& stream) {
    std::string bytes(1000, '\0');
    ULONG read = 0;
    stream->Seek(0, STREAM_SEEK_SET, nullptr);
    stream->Read(bytes.data(), static_cast<ULONG>(bytes.size()), &read);
    bytes.resize(read);
    return bytes;
}
