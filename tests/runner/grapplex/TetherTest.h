#pragma once

#include "content/placeables/PowerUpManager.h"
#include "content/rings/LightWeightRingStreak.h"
#include "presentation/camera/CameraStateMachine.h"
#include "tests/RunTest.h"
#include "track/builder/TracksManager.h"
#include "ui/binding/PropertyReference.h"

// The fixture for tests of the tether ride.
class TetherTest : public RunTest {
protected:
    static constexpr std::string_view PickUp =
        R"(<use template="track/power_up" m_powerUpType="Grapplex" m_lane="Middle" Distance="15"/>)";

    using RunTest::RunTest;

    static std::string Repeat(std::string_view segments, int count) {
        std::string road;
        for (int i = 0; i < count; ++i) road += segments;
        return road;
    }
    // A segment with the pick-up, followed by more than the ride and its landing cover.
    static std::string RoadWithPickUp(std::string_view below = PlainRoad) {
        return R"(<segment name="PickUp-01">)" + std::string(PickUp) + "</segment>" + Repeat(below, 14);
    }

    // Like StartOn(), and every place for a tether is filled.
    void StartWithTethers(std::string_view segments, float speed = 26) {
        SetRoad(segments);
        Start();
        SetChance(100);
        SetRunSpeed(speed);
        StartRun();
    }
    // The chance, in percent, that a place for a tether is filled.
    static void SetChance(float percent) {
        using namespace Zephrun;
        PropertyReference(PowerUpManager::Instance(), "m_basePowerUpChancePercent").Set(percent);
    }

    void RunUntilRiding() {
        RunUntil([] { return Runner().isOnGrapplex(); });
    }
    void RunUntilReleased() {
        RunUntil([] { return !Runner().isOnGrapplex(); });
    }
    void RunUntilLanded() {
        RunUntilReleased();
        RunFor(0.1);
        RunUntil([] { return !Runner().isInAir(); }, 3);
    }

    static Zephrun::Track& Beam() {
        return *Zephrun::TracksManager::Instance()->GetTrack(Zephrun::Track::Type::Grapplex);
    }
    // From the runner's place on the beam to the runner.
    static glm::vec3 Hanging() {
        return Runner().CharacterRigidBody()->Position() - Runner().GetGrapplexTransform().m_location;
    }

    // Runs one frame, holding the arrow key that swings towards the rings that come next.
    void SteerToRings() {
        constexpr float leadTime = 0.17f;
        const float ahead = Runner().CurrentPosition().z + Runner().CurrentBaseSpeed() * 1.4f * leadTime;
        glm::vec3 target(Runner().GetGrapplexTransform().m_location.x, 0, 1e9f);
        const float middle = target.x;
        const auto consider = [&](const glm::vec3& place) {
            if (place.z > ahead && place.z < target.z) target = place;
        };
        for (const auto* streak : Beam().Owner().GetAllInSubtree<Zephrun::LightWeightRingStreak>()) {
            for (const Zephrun::Ring& ring : streak->Rings()) consider(ring.Position());
        }
        for (const auto& segment : Beam().Segments()) {
            for (const auto& hoop : segment->TrackObjects()) consider(hoop->Owner().Position());
        }
        const int side = std::abs(target.x - middle) < 1.4f ? 0 : target.x < middle ? -1 : 1;
        if (std::exchange(m_heldSide, side) != side)
            side == 0 ? ReleaseKey() : HoldKey(side < 0 ? Direction::Left : Direction::Right);
        RunFrame();
    }

private:
    int m_heldSide = 0;
};
