#pragma once

#include <string>

// An item of the data set; its value travels as one text. It is read on the frame's thread, and written on
// whatever thread publishes the data set.
class IPersistence {
public:
    virtual ~IPersistence() = default;

    virtual void LoadFromXML(const std::wstring& text) = 0;
    virtual std::wstring WriteToXML() = 0;
    virtual bool IsModified() = 0;  // since the last ClearModified
    virtual void ClearModified() = 0;
};
