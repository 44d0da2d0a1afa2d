#pragma once

#include <optional>
#include <string>
#include <vector>

// The layouts of user interfaces that a file holds, each a UILayoutDescription with the progId that it is
// for. One without serves all the others. Usable from any thread once it is loaded.
class CLayoutBuilder {
public:
    void LoadLayoutFile(const std::wstring& path);  // throws
    // Translated; an empty layout when the file has none for it.
    std::wstring GetLayoutDescription(const std::wstring& progId) const;

private:
    struct Layout {
        std::optional<std::wstring> progId;
        std::wstring text;
    };

    std::vector<Layout> layouts_;
};
