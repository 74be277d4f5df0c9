/*
 * Spawns pooled copies of obstacle models, smashes them, and tells which lanes they cover and
 * whether they belong to the ground. Copies are taken from the track pools, and the Pools()
 * override makes the inherited Despawn() return them there instead of to the object pools. A smash
 * ends in the inherited Break(), which hides the obstacle but leaves it on its segment.
 */
#include "track/segments/TrackObstacle.h"

#include "content/abilities/DashAttackController.h"
#include "content/scoring/Dashing.h"
#include "content/scoring/Scoring.h"
#include "profile/PlayerStats.h"
#include "track/supply/TrackResourcesManager.h"

DESCRIBE_ENUM(Zephrun::TrackObstacle::Type, Block, Low, Medium, High, Trap, HeightGapBlocker,
              HalfHeightGapBlocker, Mine, DecorationNormalToRail, DecorationRailToNormal,
              DecorationNormalEndFall)
DESCRIBE_ENUM(Zephrun::TrackObstacle::Placement, Single, DoubleLeft, DoubleRight, DoubleSides, Triple)

namespace Zephrun {

DESCRIBE(TrackObstacle, TrackPlaceable, m_type, m_placement, m_isOnlyOverGround, m_isOnlySecondLevel,
         m_isTransitionGround)

vxPrefabPool& TrackObstacle::Pools() const { return *TrackResourcesManager::TrackPools(); }

TrackObstacle* TrackObstacle::SpawnAndPlaceObstacleLike(const TrackObstacle& model, Object& parent,
                                                        const glm::vec3& position,
                                                        const glm::quat& rotation) {
    Object* instance = TrackResourcesManager::TrackPools()->Spawn(model.m_pool);
    if (!instance) return nullptr;
    instance->SetParent(&parent, Object::Keep::LocalPose);
    // Both values are relative to `parent` and replace whatever local pose the pooled instance
    // still had.
    instance->SetLocalPosition(position);
    instance->SetLocalRotation(rotation);
    return instance->Get<TrackObstacle>();
}

void TrackObstacle::Kill(bool giveScore) {
    if (const std::optional<int> setup = DashAttackController::GetCurrentCharacterSetupID();
        setup && DashAttackController::IsActiveForCharacter(*setup)) {
        DashAttackController::AddObstacleScore(*setup, 1);
        // Comes before Break(), which deactivates the object that the effect is given.
        DashAttackController::PlayRingEffect(Owner());
    }
    Break();
    if (Dashing::IsDashing())
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::SmashedObjectsDuringDash, 1);
    // `giveScore` governs only the score. A mine killed without it still adds to MinesDestroyed.
    const bool isMine = m_type == Type::Mine;
    if (giveScore)
        Scoring::AddScore(isMine ? Scoring::ScoreCriteria::Mine : Scoring::ScoreCriteria::Smash, 1);
    if (isMine) PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::MinesDestroyed, 1);
}

// Each double placement is tested by the one lane it leaves free: DoubleLeft covers Left and
// Middle, so only Right gives false. Only Single reads m_lane.
bool TrackObstacle::Covers(TrackPiece::Lane lane) const {
    using enum TrackPiece::Lane;
    switch (m_placement) {
    case Placement::Single:
        return lane == m_lane;
    case Placement::DoubleLeft:
        return lane != Right;
    case Placement::DoubleRight:
        return lane != Left;
    case Placement::DoubleSides:
        return lane != Middle;
    default:
        return true;
    }
}

// IsThreat() is the negation of this, so a type added to the list also stops counting as a threat.
bool TrackObstacle::IsPartOfGround() const {
    switch (m_type) {
    case Type::HeightGapBlocker:
    case Type::HalfHeightGapBlocker:
    case Type::DecorationNormalToRail:
    case Type::DecorationRailToNormal:
    case Type::DecorationNormalEndFall:
        return true;
    default:
        return false;
    }
}

} // namespace Zephrun
