#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Animates the player's XP for the pages that show it, and opens the ladder's page when a level was reached.
// PENDING: XPProgressManager. Placeholder: it only formats multipliers.
class XPProgressManager : public MonoSingleton<XPProgressManager> {
    REFLECTED
public:
    // --- Score multipliers as texts. The profile must be loaded. ---

    // "+50%" for 1.5.
    static std::string LevelMultiplierAsPercentageString(float multiplier);
    static std::string GlobalMultiplierAsPercentageString();
    // "x1.5" for 1.5.
    static std::string LevelMultiplierAsMultiplierString(float multiplier);
    static std::string GlobalMultiplierAsMultiplierString();

    // True if the ladder's page was opened for a new level since the last run started. Pop-ups then wait.
    static bool LevelUpShownSinceLastRun() { return false; }

    // The XP that the pages show. It climbs towards the player's XP.
    float ProgressBarCurrentExperience() const { return 0; }
};

} // namespace Zephrun
