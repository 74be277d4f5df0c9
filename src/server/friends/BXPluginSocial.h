#pragma once

#include <string_view>

namespace Zephrun {

// The player's identity on a social network.
// PENDING: BXPluginSocial. Placeholder: there is no login and there are no friends.
class BXPluginSocial {
public:
    // --- The platform's achievements, which this edition does not have ---

    static void ReportAchievement(std::string_view /*achievementIdentifier*/, float /*percentComplete*/) {}
    // Opens the platform's own page.
    static void DisplayAchievements() {}
};

} // namespace Zephrun
