#pragma once

#include <optional>
#include <string>

namespace platform {

// The location of a font: its file, and its index among the fonts in that file.
struct FontFile {
    std::string Path;
    int Index = 0;

    // Returns Noto Sans CJK SC if it is installed, otherwise the closest match that fontconfig finds.
    static std::optional<FontFile> Find(bool isBold);
};

} // namespace platform
