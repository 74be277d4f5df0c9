#pragma once

#include <optional>

namespace Zephrun {

// Will pay rings for what a dashing character smashes. So far no character has the ability.
class DashAttackController {
public:
    static std::optional<int> GetCurrentCharacterSetupID() { return std::nullopt; }
    static bool IsActiveForCharacter(int /*id*/) { return false; }
    static void AddObstacleScore(int /*id*/, int /*count*/) {}
};

} // namespace Zephrun
