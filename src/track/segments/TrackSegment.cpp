#include "track/segments/TrackSegment.h"

#include "profile/SpriteInventory.h"
#include "runner/character/Team.h"
#include "track/segments/TemplateSegment.h"
#include "track/supply/TrackResourcesManager.h"

DESCRIBE_ENUM(Zephrun::TrackSegment::Type, Normal, TurnLeft, TurnRight, ForkLeft, ForkRight, ForkSplit, Fork3,
              Tunnel, Rail, Energy, VariableGap)

namespace Zephrun {

DESCRIBE(TrackSegment, Component)

TrackSection* TrackSegment::Section() const { return m_section.Get(); }
void TrackSegment::SetSection(TrackSection* section) { m_section = section; }

bool TrackSegment::GoingToTunnel(TrackPiece::Lane lane) const {
    return m_like && m_like->GoingToTunnel(lane);
}

int TrackSegment::DiffLevelWithPrevious(const TrackSegment& previous, TrackPiece::Lane lane) const {
    const TrackPiece* before = previous.GetPiece(lane);
    const TrackPiece* piece = GetPiece(lane);
    return before && piece ? before->LevelAtEnd() - piece->Level() : 0;
}

PowerUp* TrackSegment::FindPowerupInSegment(PowerUp::Type type) const {
    for (const Ref<TrackObject>& object : m_objects) {
        PowerUp* powerUp = object->Get<PowerUp>();
        if (powerUp && powerUp->m_powerUpType == type) return powerUp;
    }
    return nullptr;
}

void TrackSegment::GenerateEndPoints() {
    for (std::size_t lane = 0; lane < m_pieces.size(); ++lane) {
        if (const Ref<TrackPiece>& piece = m_pieces[lane]) {
            if (piece->Spline()) piece->Spline()->RecalulatePositions();
            m_endPoints[lane] = piece->GetEndOfPiece();
        } else if (m_type == Type::VariableGap) {
            // As far as a share of a full jump reaches at the present speed.
            const Character* character = Team::RunningCharacter();
            glm::vec3 end = Owner().Position();
            if (lane != static_cast<std::size_t>(TrackPiece::Lane::Middle))
                end.x = (static_cast<float>(lane) - 1) * TrackPiece::Width;
            if (character) {
                end.z += character->CurrentBaseSpeed() * character->JumpTimeLength() *
                         character->VariableGapProportionOfTotalJumpDistance();
            }
            m_endPoints[lane] = {end, glm::quat(1, 0, 0, 0)};
        }
    }
}

void TrackSegment::Despawn() {
    // What these sprites had placed here can no longer be had.
    if (FindPowerupInSegment(PowerUp::Type::Grapplex)) SpriteInventory::EndEffect<GrapplexChanceBehaviour>();
    if (FindPowerupInSegment(PowerUp::Type::Magnet)) SpriteInventory::EndEffect<RingMagnetChanceBehaviour>();
    if (FindPowerupInSegment(PowerUp::Type::Shield)) SpriteInventory::EndEffect<ShieldChanceBehaviour>();

    for (Ref<TrackPiece>& piece : m_pieces) {
        if (piece) piece->Despawn();
        piece = nullptr;
    }
    for (const Ref<TrackObstacle>& obstacle : m_obstacles) obstacle->Despawn();
    for (const Ref<TrackObject>& object : m_objects) object->Despawn();
    m_obstacles.clear();
    m_objects.clear();
    TrackResourcesManager::TrackPools()->Despawn(&Owner());
}

void TrackSegment::TransferPlaceable(TrackSegment& from, TrackSegment& to, TrackPlaceable& placeable) {
    const auto move = [&]<class T>(std::vector<Ref<T>>& source, std::vector<Ref<T>>& destination) {
        const auto found = std::ranges::find(source, &placeable,
                                             [](const Ref<T>& one) -> TrackPlaceable* { return one.Get(); });
        if (found == source.end()) return;
        destination.push_back(*found);
        source.erase(found);
    };
    move(from.m_objects, to.m_objects);
    move(from.m_obstacles, to.m_obstacles);
    // Or it would go with the segment that it has left.
    placeable.Owner().SetParent(&to.Owner());
}

void TrackSegment::RemovePlaceables(float start, float end) {
    const glm::vec3 forward = Owner().Forward();
    const auto remove = [&](const auto& placeables) {
        for (const auto& placeable : placeables) {
            const float distance = glm::dot(placeable->Owner().Position(), forward);
            if (distance > start && distance < end) placeable->Banish();
        }
    };
    remove(m_obstacles);
    remove(m_objects);
}

} // namespace Zephrun
