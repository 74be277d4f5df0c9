/*
 * Decides when the runner collects a ring and what that earns. CheckCollection tests the runner's
 * last movement, then calls Award and makes the ring inactive. It does not look at the active
 * state itself, so callers must pass over inactive rings or they would be awarded twice.
 */
#include "content/rings/Ring.h"

#include "content/rings/Audio.h"
#include "content/rings/Settings.h"
#include "content/scoring/Dashing.h"
#include "content/scoring/Scoring.h"
#include "profile/PlayerStats.h"
#include "runner/character/Team.h"

DESCRIBE_ENUM(Zephrun::Ring::Type, Gold, Green, Pink, Blue)

namespace Zephrun {

DESCRIBE_RECORD(Ring, m_offset, m_up, m_type)

Ring::Ring(Type type, const glm::vec3& position, const glm::vec3& up, const glm::vec3& streakStart)
    : m_position(position),
      m_offset(position - streakStart),
      m_up(up),
      m_type(type),
      m_originalPosition(position) {}

// The stored type stays blue, so an orb that is left over turns back when the dash ends.
Ring::Type Ring::RingType() const {
    return m_type == Type::Blue && Dashing::IsDashing() ? Type::Gold : m_type;
}

int Ring::Compare(const Ring& x, const Ring& y) {
    constexpr float limit = 1e9f; // keeps the conversion defined
    // Rounding down makes the result lopsided: depths 5.0004 and 5 give 0, but 5 and 5.0004 give
    // -1.
    return static_cast<int>(
        std::floor(std::clamp((x.m_zValueForSorting - y.m_zValueForSorting) * 1000, -limit, limit)));
}

bool Ring::CheckCollection(const glm::vec3& previousPosition, const glm::vec3& currentPosition) {
    constexpr float reach = 0.9f;
    const glm::vec3 lift = m_up * Settings::Offset();
    const glm::vec3 fromPrevious = m_position - (previousPosition + lift);
    // Both runner positions are raised along the ring's up axis, to the height at which rings
    // float above the track.
    const glm::vec3 fromCurrent = m_position - (currentPosition + lift);
    // The path is the diameter of a sphere, so no speed lets the runner skip a ring.
    const bool isOnPath = glm::dot(fromPrevious, fromCurrent) <= 0;
    const bool isInReach = glm::dot(fromCurrent, fromCurrent) <= reach * reach;
    if (!isOnPath && !isInReach) return false;
    Award();
    SetActive(false);
    return true;
}

// Goes by RingType, so an orb taken during a dash scores as a ring and adds no charge. Without a
// running character, the score still counts.
void Ring::Award() const {
    Character* character = Team::RunningCharacter();
    const Type type = RingType();
    if (type == Type::Gold) {
        Audio::RingCollected();
        Scoring::AddScore(Scoring::ScoreCriteria::RingsCollected, 1);
        if (m_magnetized) PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::RingsCollectedWithMagnet, 1);
        if (character) character->AnimationController().RingCollected();
    } else if (type == Type::Blue) {
        Audio::OrbCollected();
        Scoring::AddScore(Scoring::ScoreCriteria::OrbsCollected, 1);
        if (!character) return;
        character->AnimationController().OrbCollected();
        if (Dashing* dashing = Dashing::Instance())
            dashing->IncreaseCharge(character->DashingChargePerRing());
    }
}

} // namespace Zephrun
