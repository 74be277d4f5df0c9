#include "content/abilities/DashAttackController.h"

#include "content/abilities/PendingKills.h"
#include "content/placeables/ContactEffect.h"
#include "content/placeables/Enemy.h"
#include "content/scoring/Scoring.h"
#include "core/events/PQEventDispatch.h"
#include "runner/character/Team.h"

namespace Zephrun {

DESCRIBE_RECORD(DashAttackController::DashAttackCharacterSetup, m_enabled, m_character, m_affectDistance,
                m_rings_per_enemy, m_rings_per_obstacle, m_abilityNameStringID, m_abilityName)
DESCRIBE(DashAttackController, MonoSingleton<DashAttackController>, m_characterSetups, m_ringEffectName,
         Event_OnDashActivated, Event_OnDashEnded, Event_StartRunning, Event_EndRunning)

void DashAttackController::OnStart() {
    m_victims.reserve(PendingKills::Capacity);
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::OnDashActivated, this);
    PQEventDispatch::RegisterInterest(EventNames::OnDashEnded, this);
}

void DashAttackController::UpdateStrings(const PQLanguageStrings& languageStrings) {
    for (AbilitySetup& setup : m_characterSetups) setup.UpdateStrings(languageStrings);
}

// --- Switching on and off ---

std::optional<int> DashAttackController::GetCurrentCharacterSetupID() {
    if (IsNull() || Team::IsNull()) return std::nullopt;
    const std::vector<DashAttackCharacterSetup>& setups = Instance()->m_characterSetups;
    const auto found =
        std::ranges::find(setups, Team::Instance()->CurrentCharacterType(), &AbilitySetup::m_character);
    if (found == setups.end()) return std::nullopt;
    return static_cast<int>(found - setups.begin());
}

bool DashAttackController::IsActiveForCharacter(int index) {
    const DashAttackCharacterSetup& setup = Instance()->m_characterSetups.at(index);
    return setup.m_enabled && setup.Active();
}

void DashAttackController::Event_OnDashActivated() {
    if (const std::optional<int> index = GetCurrentCharacterSetupID())
        m_characterSetups[*index].SetActive(m_characterSetups[*index].m_enabled);
}

// Not only the running character's setup: after a team swap, another character ends the dash.
void DashAttackController::DeactivateAll() {
    for (DashAttackCharacterSetup& setup : m_characterSetups) setup.SetActive(false);
}

// --- Attacking ---

void DashAttackController::OnFrame() {
    const std::optional<int> index = GetCurrentCharacterSetupID();
    Character* runner = Team::RunningCharacter();
    if (index && runner && IsActiveForCharacter(*index)) Attack(*index, *runner);
}

void DashAttackController::Attack(int index, Character& runner) {
    const float distance = m_characterSetups[index].m_affectDistance;
    Enemy::GetEnemyWithinDistance(runner.CurrentPosition(), distance, TrackPiece::Lane::Any, m_victims);
    for (const Enemy* victim : m_victims) PlayRingEffect(victim->Owner());
    const int numKilled = Enemy::KillOverDistance(runner.CurrentPosition(), distance);
    // An event without rings would still keep a combo alive, if rings count for it.
    if (numKilled == 0) return;
    AddEnemyScore(index, numKilled);
    runner.AnimationController().TriggerSmashModeKill();
}

void DashAttackController::AddEnemyScore(int index, int numKilled) {
    const int32_t rings = numKilled * Instance()->m_characterSetups.at(index).m_rings_per_enemy;
    Scoring::AddScore(Scoring::ScoreCriteria::RingsCollected, static_cast<float>(rings));
}

void DashAttackController::AddObstacleScore(int index, int numKilled) {
    const int32_t rings = numKilled * Instance()->m_characterSetups.at(index).m_rings_per_obstacle;
    Scoring::AddScore(Scoring::ScoreCriteria::RingsCollected, static_cast<float>(rings));
}

void DashAttackController::PlayRingEffect(const Object& destroyed) {
    if (NotNull()) ContactEffect::Play(Instance()->m_ringEffectName, destroyed);
}

} // namespace Zephrun
