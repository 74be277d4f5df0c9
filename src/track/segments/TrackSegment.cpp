/*
 * Holds one stretch of track while it is in play: the piece in each lane, the placeables on it and
 * the point where each lane ends. GenerateEndPoints caches the ends after refreshing the splines,
 * and covers lanes that have no piece. Placeables are hidden in place, which leaves them in their
 * lists, or change both list and parent to join another segment. Despawn hands the contents back
 * before the segment's own object.
 */
#include "track/segments/TrackSegment.h"

#include "profile/SpriteInventory.h"
#include "runner/character/Team.h"
#include "track/segments/TemplateSegment.h"
#include "track/supply/TrackResourcesManager.h"

DESCRIBE_ENUM(Zephrun::TrackSegment::Type, Normal, TurnLeft, TurnRight, ForkLeft, ForkRight, ForkSplit, Fork3,
              Tunnel, Rail, Energy, VariableGap)

namespace Zephrun {

DESCRIBE(TrackSegment, Component)

// Reserves enough for the fullest segments, so that reusing a pooled segment does not allocate.
void TrackSegment::OnCreate() {
    m_obstacles.reserve(32);
    m_objects.reserve(32);
    Owner().ReserveChildren(64);
}

TrackSection* TrackSegment::Section() const { return m_section.Get(); }
void TrackSegment::SetSection(TrackSection* section) { m_section = section; }

bool TrackSegment::GoingToTunnel(TrackPiece::Lane lane) const {
    return m_template && m_template->GoingToTunnel(lane);
}

int TrackSegment::DiffLevelWithPrevious(const TrackSegment& previous, TrackPiece::Lane lane) const {
    const TrackPiece* before = previous.GetPiece(lane);
    const TrackPiece* piece = GetPiece(lane);
    // A lane that lacks a piece in either segment counts as level. An end at level 2 before a
    // start at level 0 gives 2.
    return before && piece ? before->LevelAtEnd() - piece->Level() : 0;
}

PowerUp* TrackSegment::FindPowerupInSegment(PowerUp::Type type) const {
    for (const Ref<TrackObject>& object : m_objects) {
        PowerUp* powerUp = object->Get<PowerUp>();
        if (powerUp && powerUp->m_powerUpType == type) return powerUp;
    }
    return nullptr;
}

TrackPiece* TrackSegment::FindNearestPiece(const glm::vec3& position) const {
    const auto distance = [&](const Ref<TrackPiece>& piece) {
        // A missing piece gets the largest float, so it loses to a real one. If all three are
        // missing, the first null is chosen and the result is null.
        return piece ? glm::distance(piece->Owner().Position(), position) : std::numeric_limits<float>::max();
    };
    return std::ranges::min_element(m_pieces, {}, distance)->Get();
}

void TrackSegment::GenerateEndPoints() {
    // All splines are refreshed before an end is read, because a lane without a piece may take its
    // end from a lane that comes later in the array.
    for (const Ref<TrackPiece>& piece : m_pieces) {
        if (piece && piece->Spline()) piece->Spline()->RecalulatePositions();
    }
    for (std::size_t lane = 0; lane < m_pieces.size(); ++lane) {
        m_endPoints[lane] = m_pieces[lane] ? m_pieces[lane]->GetEndOfPiece()
                                           : FindEndWithoutPiece(static_cast<TrackPiece::Lane>(lane));
    }
}

LightweightTransform TrackSegment::FindEndWithoutPiece(TrackPiece::Lane lane) const {
    if (m_type == Type::VariableGap) {
        // The gap is a fixed fraction of a full jump at the current speed.
        glm::vec3 end = Owner().Position();
        // This branch works in world axes: the outer lanes take their x from the lane offset, and
        // the gap's length is added to z.
        if (lane != TrackPiece::Lane::Middle) end.x = TrackPiece::LaneOffset(lane);
        // Speed 10, jump time 0.8 and proportion 0.5 make a gap of 4. Without a runner the gap has
        // no length.
        if (const Character* character = Team::RunningCharacter()) {
            end.z += character->CurrentBaseSpeed() * character->JumpTimeLength() *
                     character->VariableGapProportionOfTotalJumpDistance();
        }
        return {end, glm::quat(1, 0, 0, 0)};
    }
    // Uses the point beside another lane's end, so that the track can still continue from this lane.
    const TrackPiece* beside = FindNearestPiece(Owner().PointToWorld({TrackPiece::LaneOffset(lane), 0, 0}));
    if (!beside) return LightweightTransform(Owner());
    LightweightTransform end = beside->GetEndOfPiece();
    // Shifting along the end's own right axis keeps the lanes side by side after a turn. For a
    // missing lane at offset -2 beside one at 0, the point lands 2 to the left of the neighbour's
    // end.
    end.m_location +=
        end.Right() * (TrackPiece::LaneOffset(lane) - TrackPiece::LaneOffset(beside->PieceLane()));
    return end;
}

// The power-up checks read m_objects, so they must come before it is cleared.
void TrackSegment::Despawn() {
    // These power-ups can no longer be collected, so the effects of the sprites that placed them end.
    if (FindPowerupInSegment(PowerUp::Type::Grapplex))
        SpriteInventory::SetEffectActive<GrapplexChanceBehaviour>(false);
    if (FindPowerupInSegment(PowerUp::Type::Magnet))
        SpriteInventory::SetEffectActive<RingMagnetChanceBehaviour>(false);
    if (FindPowerupInSegment(PowerUp::Type::Shield))
        SpriteInventory::SetEffectActive<ShieldChanceBehaviour>(false);
    if (FindPowerupInSegment(PowerUp::Type::ScoreDoubler))
        SpriteInventory::SetEffectActive<TwoTimesMultiplierChanceBehaviour>(false);

    for (Ref<TrackPiece>& piece : m_pieces) {
        if (piece) piece->Despawn();
        piece = nullptr;
    }
    DespawnObstacles();
    for (const Ref<TrackObject>& object : m_objects) object->Despawn();
    m_objects.clear();
    TrackResourcesManager::TrackPools()->Despawn(&Owner());
}

void TrackSegment::DespawnObstacles() {
    for (const Ref<TrackObstacle>& obstacle : m_obstacles) obstacle->Despawn();
    m_obstacles.clear();
}

void TrackSegment::TransferPlaceable(TrackSegment& from, TrackSegment& to, TrackPlaceable& placeable) {
    const auto move = [&]<class T>(std::vector<Ref<T>>& source, std::vector<Ref<T>>& destination) {
        // Comparing as TrackPlaceable pointers lets one lambda search both lists. The list that
        // does not hold the placeable stays as it is, so its kind need not be known.
        const auto found = std::ranges::find(source, &placeable,
                                             [](const Ref<T>& one) -> TrackPlaceable* { return one.Get(); });
        if (found == source.end()) return;
        destination.push_back(*found);
        source.erase(found);
    };
    move(from.m_objects, to.m_objects);
    move(from.m_obstacles, to.m_obstacles);
    // Otherwise it would be deactivated with the segment that it has left.
    placeable.Owner().SetParent(&to.Owner());
}

void TrackSegment::RemovePlaceables(float start, float end) {
    const glm::vec3 forward = Owner().Forward();
    const auto remove = [&](const auto& placeables) {
        for (const auto& placeable : placeables) {
            const float distance = glm::dot(placeable->Owner().Position(), forward);
            // Banish must not change the list being walked. The entry stays in it, so Despawn
            // still reaches the placeable later.
            if (distance > start && distance < end) placeable->Banish();
        }
    };
    remove(m_obstacles);
    remove(m_objects);
}

void TrackSegment::DeactivatePlaceables() {
    RemovePlaceables(-std::numeric_limits<float>::infinity(), std::numeric_limits<float>::infinity());
}

} // namespace Zephrun
