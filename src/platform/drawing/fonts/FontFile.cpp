#include "platform/drawing/fonts/FontFile.h"

#include <filesystem>

#include <fontconfig/fontconfig.h>

namespace platform {
namespace {

constexpr const char* Family = "Noto Sans CJK SC";

// Asks the system. It reads its settings and lists for that, which takes longer than all else at the start.
std::optional<FontFile> Ask(bool isBold) {
    FcConfig* settings = FcInitLoadConfigAndFonts();
    FcPattern* wanted =
        FcPatternBuild(nullptr, FC_FAMILY, FcTypeString, Family, FC_WEIGHT, FcTypeInteger,
                       isBold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR, FC_LANG, FcTypeString, "zh-cn", nullptr);
    FcConfigSubstitute(settings, wanted, FcMatchPattern);
    FcDefaultSubstitute(wanted);
    FcResult result = FcResultNoMatch;
    FcPattern* found = FcFontMatch(settings, wanted, &result);
    std::optional<FontFile> file;
    FcChar8* path = nullptr;
    int index = 0;
    if (found && FcPatternGetString(found, FC_FILE, 0, &path) == FcResultMatch) {
        FcPatternGetInteger(found, FC_INDEX, 0, &index);
        file = FontFile{reinterpret_cast<const char*>(path), index};
    }
    if (found) FcPatternDestroy(found);
    FcPatternDestroy(wanted);
    FcConfigDestroy(settings);
    return file;
}

} // namespace

std::optional<FontFile> FontFile::Find(bool isBold) {
    // Where the package fonts-noto-cjk puts it; the simplified Chinese font is the third in the file.
    const FontFile usual{std::string("/usr/share/fonts/opentype/noto/NotoSansCJK-") +
                             (isBold ? "Bold.ttc" : "Regular.ttc"),
                         2};
    if (std::filesystem::exists(usual.Path)) return usual;
    return Ask(isBold);
}

} // namespace platform
