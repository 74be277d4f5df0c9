#include "tests/track/TrackDataCheck.h"

#include "content/placeables/PowerUp.h"
#include "content/placeables/Spring.h"
#include "presentation/boss/BossMine.h"

#include <bitset>

namespace Zephrun {
namespace {

// A runner at top speed needs this much road to change lanes.
constexpr float leastDistanceBetweenBarriers = 8;

// A runner on a side track leaves the boss and his mines behind.
bool LeadsToSideTrack(const Object& object) {
    const Spring* spring = object.Get<Spring>();
    if (spring && spring->TargetLevel() != Track::Type::Main) return true;
    const PowerUp* powerUp = object.Get<PowerUp>();
    return powerUp &&
           (powerUp->PowerUpType() == PowerUp::Type::Grapplex ||
            (powerUp->PowerUpType() == PowerUp::Type::RandomPowerUp && powerUp->RandomIncludesGrapplex()));
}

} // namespace

void TrackDataCheck::CheckBossSection(const TemplateSection& section) {
    Expect(!section.IsGroundRails(), "\"{0}\" has ground rails, which do not suit a boss", section.Name());
    for (const Ref<TemplateSegment>& segment : section.TemplateSegments()) {
        for (const Ref<Object>& object : segment->Objects()) {
            Expect(!LeadsToSideTrack(*object), "\"{0}\" of \"{1}\" leads away from the boss", object->Name(),
                   section.Name());
            if (object->Get<BossMine>()) CheckBossMine(*segment, *object, section.Name());
        }
    }
    const std::vector<Hazard> barriers = FindBarriers(section);
    for (const Hazard& first : barriers) {
        std::bitset<TrackSegment::LanesPerSegment> closed;
        for (const Hazard& barrier : barriers) {
            const float distance = barrier.Distance - first.Distance;
            if (distance >= 0 && distance < leastDistanceBetweenBarriers)
                closed.set(static_cast<std::size_t>(barrier.Lane));
        }
        Expect(!closed.all(), "the permanent mines and walls of {0} leave no lane free",
               PlaceIn(section, first.Distance));
    }
}

void TrackDataCheck::CheckBossMine(const TemplateSegment& segment, const Object& marker,
                                   const std::string& section) {
    const auto* object = marker.Get<TrackObject>();
    const TrackPiece* piece = object ? segment.Piece(object->m_lane) : nullptr;
    Expect(piece && piece->PieceType() != TrackPiece::Type::Gap && !piece->IsRail(),
           "a boss mine of \"{0}/{1}\" needs a lane with ground to lie on", section, segment.Name());
}

void TrackDataCheck::CheckHasNoBossMine(const TemplateSection& section) {
    Expect(!section.Owner().GetInSubtree<BossMine>(Object::Include::Inactive),
           "\"{0}\" has a boss mine, but no boss fires it", section.Name());
}

} // namespace Zephrun
