#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/drawing/Color.h"
#include "presentation/tutorial/FTUEManager.h"
#include "shell/text/LanguageStringIdentifierFwd.h"
#include "ui/pages/PageIdentifiers.h"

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

// Knows at which level of the XP ladder each part of the game opens. A missing manager has no features, and
// no level reaches those. PENDING: FeatureUnlockManager. Placeholder: every feature is open from the start.
class FeatureUnlockManager {
public:
    // Returns whether a player of this level has the feature with this name.
    static bool CheckFeatureUnlockStatus(int32_t /*level*/, LanguageStringIdentifier /*feature*/) {
        return true;
    }
    // Returns -1 if there is no such feature.
    static int32_t GetFeatureUnlockLevelByName(std::string_view /*name*/) { return -1; }
};

} // namespace Zephrun
