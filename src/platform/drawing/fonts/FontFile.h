#pragma once

#include <optional>
#include <string>

namespace platform {

// A font on the disk; a file may hold several.
struct FontFile {
    std::string Path;
    int Index = 0;

    // Noto Sans CJK SC where it is installed, otherwise the font that the system holds for the nearest.
    static std::optional<FontFile> Find(bool isBold);
};

} // namespace platform
