#pragma once

#include <optional>

namespace Zephrun {

// The ability that awards rings for whatever a dashing character smashes.
// PENDING: DashAttackController. Placeholder: no character has the ability.
class DashAttackController {
public:
    static std::optional<int> GetCurrentCharacterSetupID() { return std::nullopt; }
    static bool IsActiveForCharacter(int /*id*/) { return false; }
    static void AddObstacleScore(int /*id*/, int /*count*/) {}
};

} // namespace Zephrun
