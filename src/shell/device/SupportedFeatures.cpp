/*
 * Turns the device tier into a table of supported features and picks the quality level from it.
 * The table is filled by a routine that starts on creation and may finish later, so callers of
 * IsFeatureSupported depend on that routine having run. Without an instance, both queries return
 * false.
 */
#include "shell/device/SupportedFeatures.h"

#include "platform/device/Device.h"
#include "platform/device/Quality.h"
#include "shell/device/SupportedDevices.h"

DESCRIBE_ENUM(Zephrun::SupportedFeatures::FeatureType, HiResTextures, Target60FPS,
              EnvironmentalProjectorShadows, DenseScenics, BounceLighting, LowEndParticles, HighEndParticles,
              TrackBendShader, MediumQualitySetting, HighQualitySetting, Ads, SkyboxEnabled,
              CharacterProjectorShadows, EmptyTrackPoolsAtStart, LowEndScenics, HighEndScenics,
              HighEndTrackPieces, DetailedUI)

namespace Zephrun {

DESCRIBE_RECORD(SupportedFeatures::Feature, m_featureType, m_supportedDevices)
DESCRIBE(SupportedFeatures, MonoSingleton<SupportedFeatures>, m_memoryRequiredForBatchingAndCombining,
         m_features)

bool SupportedFeatures::IsFeatureSupported(FeatureType feature) {
    const SupportedFeatures* features = Instance();
    return features && features->m_supportedFeatures[static_cast<std::size_t>(feature)];
}

bool SupportedFeatures::IsBatchingAndCombiningSupported() {
    const SupportedFeatures* features = Instance();
    // Reads the memory directly, so this answer does not depend on the table.
    return features && Device::MemoryInMegabytes() >= features->m_memoryRequiredForBatchingAndCombining;
}

void SupportedFeatures::OnCreate() {
    MonoSingleton::OnCreate();
    StartRoutine(FillTable());
}

Routine SupportedFeatures::FillTable() {
    // The tier is computed once and uses the cutoff of the SupportedDevices instance, so that
    // instance must exist first.
    Routine devices = SupportedDevices::WaitOnInstance();
    co_await devices;
    const auto tier = static_cast<int32_t>(SupportedDevices::getCurrentDeviceType());
    for (const Feature& feature : m_features) {
        // If a feature is listed twice, the later entry wins.
        m_supportedFeatures[static_cast<std::size_t>(feature.m_featureType)] =
            feature.m_supportedDevices.IsIndexSet(tier);
    }
    const bool high = IsFeatureSupported(FeatureType::HighQualitySetting);
    const bool medium = IsFeatureSupported(FeatureType::MediumQualitySetting);
    // High takes precedence when both settings are supported.
    Quality::SetLevel(high ? "MobileHi" : medium ? "MobileMed" : "MobileLo");
}

} // namespace Zephrun
