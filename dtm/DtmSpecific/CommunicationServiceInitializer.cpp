#include "dtm/DtmSpecific/CommunicationServiceInitializer.h"

#include "DeviceModel/IDownloadService.h"
#include "DeviceModel/IUploadService.h"
#include "dtm/runtime/CatchLadder.h"

namespace {

// In the order of the transfer. A parameter brings along those that share its record.
constexpr LONG upload[] = {
    24,  79,  77,  146, 144, 109, 28,  26,  27,  17,  19,  5,   6,   7,   10,  8,   9,   21,
    22,  14,  16,  15,  11,  12,  13,  29,  25,  110, 111, 112, 113, 114, 115, 116, 117, 118,
    120, 122, 124, 130, 132, 134, 136, 126, 127, 128, 129, 138, 139, 140, 141, 119, 121, 123,
    125, 131, 133, 135, 137, 152, 153, 154, 155, 156, 148, 157, 158, 160, 161, 162, 163, 164,
    165, 166, 167, 168, 169, 170, 171, 172, 173, 174, 175, 20,  76,  107, 108,
};

constexpr LONG download[] = {
    109, 17,  19,  5,   6,   7,   10,  8,   9,   21,  22,  14,  16,  15,  11,  12,  13,  29,
    25,  118, 120, 122, 124, 130, 132, 134, 136, 126, 127, 128, 129, 138, 139, 140, 141, 119,
    121, 123, 125, 131, 133, 135, 137, 152, 153, 154, 155, 156, 161, 162, 163, 164,
};

}  // namespace

void CCommunicationServiceInitializer::Initialize() {
    LogFailures({}, [&] {
        for (const LONG id : upload) uploadService_->AddParameter(id);
        for (const LONG id : download) downloadService_->AddParameter(id);
    });
}
