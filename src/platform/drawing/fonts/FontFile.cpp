#include "platform/drawing/fonts/FontFile.h"

#include <filesystem>

#include <fontconfig/fontconfig.h>

namespace platform {
namespace {

constexpr const char* Family = "Noto Sans CJK SC";

// Loading fontconfig's configuration and font lists takes longer than the rest of start-up, so this is only
// the fallback.
std::optional<FontFile> AskFontconfig(bool isBold) {
    FcConfig* config = FcInitLoadConfigAndFonts();
    FcPattern* pattern =
        FcPatternBuild(nullptr, FC_FAMILY, FcTypeString, Family, FC_WEIGHT, FcTypeInteger,
                       isBold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR, FC_LANG, FcTypeString, "zh-cn", nullptr);
    FcConfigSubstitute(config, pattern, FcMatchPattern);
    FcDefaultSubstitute(pattern);
    FcResult result = FcResultNoMatch;
    FcPattern* found = FcFontMatch(config, pattern, &result);
    std::optional<FontFile> file;
    FcChar8* path = nullptr;
    int index = 0;
    if (found && FcPatternGetString(found, FC_FILE, 0, &path) == FcResultMatch) {
        FcPatternGetInteger(found, FC_INDEX, 0, &index);
        file = FontFile{reinterpret_cast<const char*>(path), index};
    }
    if (found) FcPatternDestroy(found);
    FcPatternDestroy(pattern);
    FcConfigDestroy(config);
    return file;
}

} // namespace

std::optional<FontFile> FontFile::Find(bool isBold) {
    // The path used by the package fonts-noto-cjk. Simplified Chinese is the third font in the file.
    const FontFile usual{std::string("/usr/share/fonts/opentype/noto/NotoSansCJK-") +
                             (isBold ? "Bold.ttc" : "Regular.ttc"),
                         2};
    if (std::filesystem::exists(usual.Path)) return usual;
    return AskFontconfig(isBold);
}

} // namespace platform
