#pragma once

#include "content/abilities/AbilitySetup.h"
#include "core/systems/MonoSingleton.h"

namespace Zephrun {

class Character;
class Enemy;
class PlayerStateWriter;

// The ability that kills the enemies around a dashing character, and turns them and smashed obstacles into
// rings.
class DashAttackController : public MonoSingleton<DashAttackController> {
    REFLECTED
public:
    struct DashAttackCharacterSetup : AbilitySetup {
        REFLECTED_RECORD
        bool Active() const { return m_active; }
        void SetActive(bool active) { m_active = active; }

        float m_affectDistance = 15;
        int32_t m_rings_per_enemy = 5;
        int32_t m_rings_per_obstacle = 5;
        bool m_active = false; // true only while the character dashes
    };

    // The index of the running character's first setup, enabled or not. Empty in a scene without the
    // controller. The next three methods take such an index.
    static std::optional<int> GetCurrentCharacterSetupID();
    static bool IsActiveForCharacter(int index);
    static void AddEnemyScore(int index, int numKilled);
    static void AddObstacleScore(int index, int numKilled);
    // Shows the rings that an enemy or an obstacle turns into.
    static void PlayRingEffect(const Object& destroyed);

    std::optional<std::string> GetName(CharacterDefines::Type character) const {
        return AbilitySetup::FindName(m_characterSetups, character);
    }
    void UpdateStrings(const PQLanguageStrings& languageStrings);

    std::vector<DashAttackCharacterSetup> m_characterSetups;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Event_OnDashActivated();
    void Event_OnDashEnded() { DeactivateAll(); }
    void Event_StartRunning() { DeactivateAll(); }
    void Event_EndRunning(PlayerStateWriter&, const std::string&) { DeactivateAll(); }

    void DeactivateAll();
    void Attack(int index, Character& runner);

    std::string m_ringEffectName; // the pool of a ContactEffect; may be empty

    std::vector<Enemy*> m_victims; // kept for its memory
};

} // namespace Zephrun
