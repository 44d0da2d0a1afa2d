#include "dtm/runtime/Unload.h"

#include "dtm/runtime/GIT.h"
#include "dtm/runtime/LanguageSupport.h"
#include "dtm/runtime/Logger.h"
#include "dtm/runtime/XMLLoader.h"

void UnloadRuntime() {
    GetXMLLoader().Reset();
    GetLanguageSupport().Clear();
    GetGIT().Unload();
    GetLogger().Close();
}
