#include "DeviceModel/SharedText.h"

#include <mutex>
#include <unordered_set>

CSharedText::CSharedText(const std::wstring& text) {
    static std::mutex lock;  // for the texts; nothing is called inside it
    static std::unordered_set<std::wstring> texts;
    const std::lock_guard guard(lock);
    text_ = &*texts.insert(text).first;
}
