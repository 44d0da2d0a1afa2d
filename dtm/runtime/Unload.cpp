#include "dtm/runtime/Unload.h"

#include <memory>

#include "dtm/runtime/GIT.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/XMLLoader.h"

namespace {

template <class T>
void Renew(T& object) {
    std::destroy_at(&object);
    std::construct_at(&object);
}

}  // namespace

void UnloadRuntime() {
    Renew(GetXMLLoader());
    Renew(GetLanguageSupport());
    Renew(GetGIT());
    Renew(GetLogger());
}
