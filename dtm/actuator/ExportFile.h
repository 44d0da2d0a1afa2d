#pragma once

#include <string>

// A file that the user exports something from the actuator to. What has the name already stays whole until
// everything is there: first it is only tested whether the file can be written, which makes a new one, empty.
class CExportFile {
public:
    explicit CExportFile(const std::wstring& path);

    bool CanBeWritten() const { return canBeWritten_; }
    bool Write(const std::string& bytes) const;  // the new content; false when not all of it was written

private:
    std::wstring path_;
    bool canBeWritten_;
};
