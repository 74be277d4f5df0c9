/*
 * Sorts a device into one of the four Android tiers. Known models are settled by name first; the
 * rest pass through memory, graphics level, processor count and graphics API, in that order. The
 * first rule that applies decides, so reordering the checks changes the results.
 */
#include "shell/device/SupportedDevices.h"

#include "platform/device/Device.h"

DESCRIBE_ENUM(Zephrun::SupportedDevices::Type, iUnsupported, iPhone4, iPad2, iPadMini1, iPhone4S, iPad3,
              iPhone5, iPod5, iPad4, iPadAir, iPadMini2, iPhone5S, iPhone5C, iPhone6, iPhone6Plus, iFuture,
              AndroidHi, AndroidMid, AndroidLo, AndroidUltraLo)

namespace Zephrun {

DESCRIBE(SupportedDevices, MonoSingleton<SupportedDevices>, m_androidUltraLowMemoryCutOff)

namespace {

constexpr std::int64_t lowMemoryLimit = 1536; // megabytes

// Matched as parts of the reported model, so "GT-I9505" also covers longer names that contain it.
constexpr std::string_view midModels[] = {
    "GT-I9500",          "GT-I9505",         "GT-I9505X", "GT-I9506",
    "GT-I9507",          "GT-I9507V",        "GT-I9508",  "GT-I9508C",
    "GT-I9508V",         "GT-I9515",         "GT-I9515L", "SAMSUNG-SGH-I337",
    "SAMSUNG-SGH-I337Z", "SC-04E",           "SCH-I545",  "SCH-I545L",
    "SCH-I545PP",        "SCH-I959",         "SCH-R970",  "SCH-R970C",
    "SCH-R970X",         "SGH-I337M",        "SGH-M919",  "SGH-M919V",
    "SGH-S970G",         "SHV-E300K",        "SHV-E300L", "SHV-E300S",
    "SHV-E330K",         "SHV-E330L",        "SM-S975L",  "SPH-L720",
    "SPH-L720T",         "GT-N7100",         "GT-N7100T", "GT-N7102",
    "GT-N7102i",         "GT-N7105",         "GT-N7105T", "GT-N7108",
    "GT-N7108D",         "SAMSUNG-SGH-I317", "SC-02E",    "SCH-I605",
    "SCH-N719",          "SCH-R950",         "SGH-I317M", "SGH-T889",
    "SGH-T889V",         "SHV-E250K",        "SHV-E250L", "SHV-E250S",
    "SPH-L900"};

bool Contains(std::string_view text, std::string_view part) {
    return text.find(part) != std::string_view::npos;
}

} // namespace

SupportedDevices::Type SupportedDevices::getCurrentDeviceType() {
    // Evaluated on the first call and then kept. The memory cutoff in force at that moment applies
    // for the whole process, so an instance created later cannot change the tier.
    static const Type type =
        DetectAndroidType({Device::Model(), Device::MemoryInMegabytes(), Device::GraphicsLevel(),
                           Device::Processors(), Device::GraphicsApi()});
    return type;
}

SupportedDevices::Type SupportedDevices::DetectAndroidType(const Hardware& hardware) {
    // Comes before the memory checks, so a listed model is AndroidMid however little memory it
    // reports.
    if (const auto type = DetectOverrideTypeForDevice(hardware.Model, hardware.Memory)) return *type;
    const int32_t cutOff = Instance() ? Instance()->m_androidUltraLowMemoryCutOff : defaultCutOff;
    if (hardware.Memory < cutOff) return Type::AndroidUltraLo;
    // Both limits are inclusive. With the default cutoff, 299 MB is AndroidUltraLo, 300 to 1536 MB
    // is AndroidLo, and 2048 MB is still AndroidLo at a graphics level of 20.
    if (hardware.Memory <= lowMemoryLimit || hardware.GraphicsLevel <= 20) return Type::AndroidLo;
    // Four processors are enough for the top tier; with fewer, the graphics API decides.
    if (hardware.Processors > 3) return Type::AndroidHi;
    const bool isNewApi = Contains(hardware.GraphicsApi, "3.1") || Contains(hardware.GraphicsApi, "3.2");
    return isNewApi ? Type::AndroidHi : Type::AndroidMid;
}

std::optional<SupportedDevices::Type> SupportedDevices::DetectOverrideTypeForDevice(std::string_view model,
                                                                                    std::int64_t memory) {
    if (std::ranges::any_of(midModels, [&](std::string_view code) { return Contains(model, code); })) {
        return Type::AndroidMid;
    }
    // This model never reaches AndroidHi: 2048 MB gives AndroidMid and 1024 MB gives AndroidLo.
    if (Contains(model, "Nexus 7")) return memory > lowMemoryLimit ? Type::AndroidMid : Type::AndroidLo;
    return std::nullopt;
}

} // namespace Zephrun
