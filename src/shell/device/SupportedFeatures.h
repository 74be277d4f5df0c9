#pragma once

#include "core/flags/BitFlags32.h"
#include "core/systems/MonoSingleton.h"

#include <array>

namespace Zephrun {

// Reports which features the device's tier supports. All features are disabled until the table is filled.
class SupportedFeatures : public MonoSingleton<SupportedFeatures> {
    REFLECTED
public:
    enum class FeatureType : int32_t {
        HiResTextures = 0,
        Target60FPS = 1,
        EnvironmentalProjectorShadows = 2,
        DenseScenics = 3,
        BounceLighting = 4,
        LowEndParticles = 5,
        HighEndParticles = 6,
        TrackBendShader = 7,
        MediumQualitySetting = 8,
        HighQualitySetting = 9,
        Ads = 10,
        SkyboxEnabled = 11,
        CharacterProjectorShadows = 12,
        EmptyTrackPoolsAtStart = 13,
        LowEndScenics = 14,
        HighEndScenics = 15,
        HighEndTrackPieces = 16,
        DetailedUI = 17
    };

    struct Feature {
        REFLECTED_RECORD
        FeatureType m_featureType = FeatureType::LowEndParticles;
        BitFlags32 m_supportedDevices = BitFlags32(-1); // one bit per tier number
    };

    static bool IsFeatureSupported(FeatureType feature);
    static bool IsBatchingAndCombiningSupported();

protected:
    void OnCreate() override;

private:
    Routine FillTable();

    int32_t m_memoryRequiredForBatchingAndCombining = 1024; // megabytes
    std::vector<Feature> m_features;
    std::array<bool, 18> m_supportedFeatures{};
};

} // namespace Zephrun
