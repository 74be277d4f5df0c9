#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/drawing/Color.h"
#include "presentation/tutorial/FTUEManager.h"
#include "shell/text/LanguageStringIdentifierFwd.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace platform {
class Picture;
}

namespace Zephrun {

class PlayerStateWriter;

// A part of the game that opens at a level of the XP ladder.
struct UnlockableFeature {
    REFLECTED_RECORD
    std::string m_name;
    int32_t m_unlockLevel = 0;                 // counted from 0
    FTUEManager::Phase m_FTUEPhaseToTrigger{}; // the tutorial that opens the feature
    std::shared_ptr<Picture> m_image;
    LanguageStringIdentifier m_localisationId{};
    MenuPageIdentifier m_showMeTargetPage{};
    Color m_keyImageSilhouetteTint = Color::Rgb(0); // while the feature is closed
};

// Knows at which level of the XP ladder each part of the game opens. A feature is open once its tutorial
// phase is active or complete; the ladder activates that phase when it pays the level. A missing manager has
// no features.
class FeatureUnlockManager : public MonoSingleton<FeatureUnlockManager> {
    REFLECTED
public:
    // Opens the feature of this level. Returns false if there is none or if it was already open.
    static bool TriggerUnlockForLevel(PlayerStateWriter& writer, int32_t level);

    // Returns null if no feature opens at this level.
    static const UnlockableFeature* GetFeatureUnlockForLevel(int32_t level);

    static bool CheckFeatureUnlockStatus(const UnlockableFeature& featureData);
    // Returns whether the feature that belongs to this level is open.
    static bool CheckFeatureUnlockStatus(int32_t level);
    // Returns whether a player of this level has reached the feature with this name.
    static bool CheckFeatureUnlockStatus(int32_t level, LanguageStringIdentifier feature);

    // Returns the largest integer if there is no such feature, so that no level reaches it.
    static int32_t FeatureUnlockedLevel(LanguageStringIdentifier feature);
    // Returns -1 if there is no such feature.
    static int32_t GetFeatureUnlockLevelByName(std::string_view name);

private:
    template <class T>
    static const UnlockableFeature* Find(T UnlockableFeature::*field, const auto& value);

    std::vector<UnlockableFeature> m_FeatureList;
};

} // namespace Zephrun
