/*
 * Takes ring streaks from the pool to their collection. Spawn copies the template's settings and
 * rings and enters the streak in a shared list, which the static methods walk. FixUp then assigns
 * it to its section and UpdateRingPositions lays its rings out. From then on OnFrame pulls
 * magnetized rings to the runner, collects those that are reached and queues the others for
 * rendering. Ring positions are in world space, so a reset of the origin has to shift them too.
 */
#include "content/rings/LightWeightRingStreak.h"

#include "content/abilities/Magnetizer.h"
#include "content/rings/Render.h"
#include "content/rings/Settings.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"
#include "runner/character/Team.h"
#include "track/segments/TrackSection.h"

namespace Zephrun {
namespace {

struct StreakRegistry {
    StreakRegistry() { s_streakList.reserve(64); }
    std::vector<Ref<LightWeightRingStreak>> s_streakList;
};

float SquaredRingDistance(const glm::vec3& a, const glm::vec3& b) { return glm::dot(a - b, a - b); }

} // namespace

DESCRIBE(LightWeightRingStreak, Component, m_ringPoints, m_endPointOffset, m_ownerSpring, m_isGrapplexStreak,
         m_beamStartAngle, m_beamEndAngle, Event_ResetToOrigin)

// --- Life cycle ---

std::vector<Ref<LightWeightRingStreak>>& LightWeightRingStreak::LiveStreaks() {
    return Engine::State<StreakRegistry>().s_streakList;
}

void LightWeightRingStreak::OnCreate() {
    constexpr std::size_t longStreak = 32; // so that reusing a pooled streak does not allocate
    m_ringPoints.reserve(longStreak);
    PQEventDispatch::RegisterInterest(EventNames::ResetToOrigin, this);
}

void LightWeightRingStreak::OnDestroy() {
    PQEventDispatch::UnregisterAllInterests(this);
    // Entries whose streak is already gone are dropped as well, since the other loops use the
    // entries without testing them for null.
    std::erase_if(LiveStreaks(), [this](const auto& streak) { return !streak || streak.Get() == this; });
}

LightWeightRingStreak* LightWeightRingStreak::Spawn(const LightWeightRingStreak& source, vxPrefabPool& pools,
                                                    Object& parent, TrackSection& section) {
    LightWeightRingStreak* streak = s_streakPool.Spawn(pools, parent, source, section);
    if (!streak) return nullptr;
    // The rings have to be written before InitialiseRings, which resets each one and checks
    // whether there are any.
    streak->CopySettings(source);
    streak->InitialiseRings();
    streak->m_trackObject = streak->Get<TrackObject>();
    streak->m_fixedUp = false;
    // Listed once its track object is set, because FixUp and UpdateRingPositions rely on it.
    LiveStreaks().push_back(streak);
    return streak;
}

void LightWeightRingStreak::CopySettings(const LightWeightRingStreak& source) {
    s_class.CopyFields(&source, this);
    // Called on the source, because the method is virtual: an EditorRingStreak computes its rings
    // there, whatever the class of the pooled streak.
    source.WriteRings(m_ringPoints);
}

void LightWeightRingStreak::InitialiseRings() {
    for (Ring& ring : m_ringPoints) {
        ring.SetActive(true);
        ring.SetMagnetized(false);
        ring.SetTimeMoving(0);
    }
    // An empty streak starts inactive, so OnFrame skips it.
    m_ringsActive = !m_ringPoints.empty();
    m_isLaidOut = false;
}

void LightWeightRingStreak::FixUp(std::vector<Ref<TrackObject>>& trackObjects, TrackSection& section) {
    // A streak is claimed if its object is in the list. The claim also removes the object, so that
    // later users of the list do not handle it a second time.
    for (const Ref<LightWeightRingStreak>& streak : LiveStreaks()) {
        // Another track may be halfway through a segment, and its streaks must stay with it.
        if (streak->m_fixedUp || std::erase(trackObjects, streak->m_trackObject) == 0) continue;
        section.AddObject(*streak->m_trackObject, true);
        streak->m_fixedUp = true;
    }
}

void LightWeightRingStreak::UpdateRingPositions(TrackSection& section) {
    for (const Ref<LightWeightRingStreak>& streak : LiveStreaks()) {
        if (streak->m_fixedUp && streak->m_trackObject->Section() == &section) streak->SetRingPositions();
    }
}

void LightWeightRingStreak::Despawn(LightWeightRingStreak& streak, vxPrefabPool&) {
    // The rings keep their state, as the next Spawn writes and resets them anyway.
    std::erase(LiveStreaks(), Ref(&streak));
}

int LightWeightRingStreak::GetNumOfActiveRings() const {
    return static_cast<int>(std::ranges::count_if(m_ringPoints, &Ring::Active));
}

glm::vec3 LightWeightRingStreak::EndPoint() const {
    return Owner().Position() + Owner().DirectionToWorld(m_endPointOffset);
}

void LightWeightRingStreak::Event_ResetToOrigin(const glm::mat4& resetTransform) {
    for (Ring& ring : m_ringPoints) {
        ring.SetPosition(glm::vec3(resetTransform * glm::vec4(ring.Position(), 1)));
        // The start of a magnet's pull moves along with the ring. Otherwise a ring in flight would
        // be interpolated from a place before the reset and jump.
        ring.SetOriginalPosition(glm::vec3(resetTransform * glm::vec4(ring.OriginalPosition(), 1)));
    }
}

// --- Each frame ---

void LightWeightRingStreak::OnFrame() {
    const Character* character = Team::RunningCharacter();
    if (!m_ringsActive || !m_isLaidOut || !character || !Render::AreRingsInPlay()) return;
    const glm::vec3 position = character->CurrentPosition();
    const float range = Settings::StreakCullDistance();
    // The distance is taken to the start of the streak, so the range has to exceed the streak's
    // length for its last rings to stay in play.
    if (SquaredRingDistance(position, Owner().Position()) > range * range) return;
    // Moving comes first, so that a ring pulled onto the runner is tested for collection in the
    // same frame.
    MoveMagnetizedRings(position);
    CollectAndQueueRings(character->PreviousPosition(), position);
}

void LightWeightRingStreak::MoveMagnetizedRings(const glm::vec3& runnerPosition) {
    const glm::vec3 target = runnerPosition + glm::vec3(0, Settings::Offset(), 0);
    for (Ring& ring : m_ringPoints) {
        if (!ring.Magnetized()) continue;
        ring.SetTimeMoving(ring.TimeMoving() + Time::Delta());
        // Progress runs from the fixed start to the moving runner, so the ring arrives on time at
        // whatever speed he runs. With an attraction time of 0.5 the reciprocal is 2, and after
        // 0.25 seconds the ring is halfway. The clamp then holds it on the target.
        const float progress = std::clamp(ring.TimeMoving() * ring.AttractionTimeReciprocal(), 0.0f, 1.0f);
        ring.SetPosition(glm::mix(ring.OriginalPosition(), target, progress));
    }
}

void LightWeightRingStreak::CollectAndQueueRings(const glm::vec3& previousPosition,
                                                 const glm::vec3& currentPosition) {
    const float range = Settings::StreakCullDistance();
    // Worked out anew in each pass. Once a pass finds no active ring, OnFrame leaves the streak
    // alone until it is spawned again.
    m_ringsActive = false;
    for (Ring& ring : m_ringPoints) {
        if (!ring.Active()) continue;
        // Set before the range test, so that rings still far away keep the streak going.
        m_ringsActive = true;
        if (SquaredRingDistance(ring.Position(), currentPosition) > range * range) continue;
        if (!ring.CheckCollection(previousPosition, currentPosition)) Render::AddRing(ring);
    }
}

// --- Magnets ---

bool LightWeightRingStreak::IsRingTypeAttracted(Ring::Type type, MagneticObject attractedTo) {
    // Gold rings follow every magnet, the other types only one that attracts all.
    return attractedTo == MagneticObject::All || type == Ring::Type::Gold;
}

void LightWeightRingStreak::MagnetizeRingsAtDistanceFromCharacter(const glm::vec3& charPosition,
                                                                  float distance, float attractionTime,
                                                                  MagneticObject attractedTo) {
    // The zero side vector makes the column test pass for every ring, even with width 0.
    MagnetizeRings(charPosition, distance, attractionTime, attractedTo, glm::vec3(0), 0);
}

void LightWeightRingStreak::MagnetizeRingsAheadAndBehindAtDistanceFromCharacter(
    const glm::vec3& charPosition, float distance, float attractionTime, MagneticObject attractedTo,
    const glm::vec3& forwardDirection, float columnWidth) {
    const glm::vec3 side = glm::cross(forwardDirection, glm::vec3(0, 1, 0));
    // A vertical forward direction gives a zero cross product, which cannot be normalized. It is
    // passed on as it is and switches the column test off.
    MagnetizeRings(charPosition, distance, attractionTime, attractedTo,
                   glm::length(side) > 0 ? glm::normalize(side) : side, columnWidth);
}

// With a zero `side` every ring is inside the column.
void LightWeightRingStreak::MagnetizeRings(const glm::vec3& charPosition, float distance,
                                           float attractionTime, MagneticObject attractedTo,
                                           const glm::vec3& side, float columnWidth) {
    constexpr float shortestTime = 0.001f; // keeps the rate finite
    for (const Ref<LightWeightRingStreak>& streak : LiveStreaks()) {
        if (!streak->m_isLaidOut) continue;
        for (Ring& ring : streak->m_ringPoints) {
            const glm::vec3 offset = charPosition - ring.Position();
            // A ring already in flight is left alone. A second magnet would replace its start
            // while its elapsed time ran on, and the ring would jump.
            if (ring.Magnetized() || glm::dot(offset, offset) >= distance * distance) continue;
            // The width counts to each side: with 2, a ring 1.5 to the left or right is taken and
            // one 3 away is not.
            if (std::abs(glm::dot(side, offset)) > columnWidth) continue;
            if (!IsRingTypeAttracted(ring.RingType(), attractedTo)) continue;
            ring.SetMagnetized(true);
            // A time of 0.5 gives a rate of 2, and a time of zero gives 1000, so the ring arrives
            // almost at once.
            ring.SetAttractionTimeReciprocal(1 / std::max(attractionTime, shortestTime));
            ring.SetOriginalPosition(ring.Position());
        }
    }
}

} // namespace Zephrun
