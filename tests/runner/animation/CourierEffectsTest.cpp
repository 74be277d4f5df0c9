/*
 * Runs the game frame by frame and compares the cues that became active with the names each event
 * is expected to fire. After each frame with a running character it updates three sets by cue
 * name: cues active now, cues activated since the last take, and cues whose effects had live
 * particles. TakeCues closes such a window: it fails for a recorded cue whose watching effect
 * showed nothing, and hands back the activations. The windows of a test share one run, so what a
 * step leaves behind, such as a held shield, carries into the next.
 */
#include "content/abilities/Magnetizer.h"
#include "content/scoring/Dashing.h"
#include "platform/particles/ParticleSystem.h"
#include "platform/text/Format.h"
#include "presentation/effects/ParticleActivation.h"
#include "runner/animation/Cue.h"
#include "tests/RunTest.h"
#include "tests/track/AuthoredObject.h"

#include <set>

namespace {

using namespace Zephrun;

class CourierEffects : public RunTest {
protected:
    using Names = std::multiset<std::string>;

    // Inactive objects are included because RunFrame has to see a cue switched off to erase it
    // from m_active; otherwise its next activation would not count as new.
    template <class T>
    static std::vector<T*> Parts() {
        return Runner().Owner().GetAllInSubtree<T>(Object::Include::Inactive);
    }

    // Records every activation of a cue, and checks that the effects that watch it show particles.
    void RunFrame() override {
        RunTest::RunFrame();
        if (!Team::RunningCharacter()) return;
        // Turns a state into an event: a cue counts in the first frame that finds it active, and
        // again only after a frame that found it inactive. One that stays on for many frames adds
        // a single name.
        for (const Cue* cue : Parts<Cue>()) {
            if (!cue->Owner().IsActiveInHierarchy())
                m_active.erase(cue->Name());
            else if (m_active.insert(cue->Name()).second)
                m_seen.insert(cue->Name());
        }
        // One frame with a particle is enough, so a burst that has died out before the take still
        // counts as shown.
        for (const ParticleActivation* effect : Parts<ParticleActivation>()) {
            if (effect->Get<ParticleSystem>()->ParticleCount() > 0)
                m_shown.insert(effect->TriggerObject()->Name());
        }
    }

    // Returns the cues since the last call, without the footsteps.
    Names TakeCues() {
        // A cue that did not fire owes no particles, so only recorded ones can fail. The check
        // needs both sets and must come before they are cleared.
        for (const ParticleActivation* effect : Parts<ParticleActivation>()) {
            const std::string& cue = effect->TriggerObject()->Name();
            EXPECT_TRUE(m_shown.contains(cue) || !m_seen.contains(cue)) << effect->Name() << " did not show";
        }
        // m_active is kept, so a cue still on from an earlier window is not counted again. That is
        // why the second shield pick-up expects "shield_gained" but not "has_shield".
        m_shown.clear();
        // Erasing by key removes every copy of the name from the multiset, however many steps were
        // recorded.
        m_seen.erase("footstep");
        return std::exchange(m_seen, {});
    }

    // Places the object 3 ahead on z at the runner's own x and y, so the frames that follow carry
    // the runner into it.
    static void PutAhead(std::string_view name, std::string_view attributes = "") {
        InstantiateXml(Format("<use template='objects/{0}' {1}/>", name, attributes))
            .SetPosition(Runner().CurrentPosition() + glm::vec3(0, 0, 3));
    }
    static void PutPickUp(std::string_view type) {
        PutAhead("power_up", Format("m_powerUpType='{0}'", type));
    }
    static void Steer(TrackRunner::Direction direction) {
        Runner().TrackRunner()->SwitchLanes(direction, false);
    }

    // A multiset, because a cue can fire more than once in a window: two steps to the right give
    // "moved_right" twice.
    Names m_seen;

private:
    std::set<std::string> m_active;
    std::set<std::string> m_shown;
};

TEST_F(CourierEffects, EveryEventFiresItsCuesAndShowsTheirEffects) {
    using enum TrackRunner::Direction;
    // Act runs first, then Seconds of frames, and then the recorded names must equal Cues exactly,
    // so an extra cue fails as well as a lacking one.
    struct Case {
        std::function<void()> Act;
        double Seconds;
        Names Cues;
    };
    // The 0.35 s put the runner in the air before the slam. Their frames are recorded too, so
    // "jumped" belongs to the expected names.
    const auto slam = [&] {
        Movement().ForceJump();
        RunFor(0.35);
        Movement().ForceSlam();
    };
    // Two ring names are expected, which needs the cue to be found inactive between them: the
    // second ring has to restart it, not merely find it still on.
    const auto ringsInConsecutiveFrames = [&] {
        Runner().AnimationController().RingCollected();
        Runner().AnimationController().OrbCollected();
        RunFrame();
        Runner().AnimationController().RingCollected();
    };
    const auto loseRings = [] {
        Score().SetCurrentHeldRings(5);
        Runner().TakeSoftHit(false);
    };
    // The order matters. One step left and two right end in the right lane, so the third step
    // right fires nothing and the next left returns to the middle. The magnet picked up in one
    // case runs out during the 10.5 s of the doubler case, hence "magnet_ended" there.
    const std::vector<Case> cases = {
        {[] { Steer(Left); }, 0.5, {"moved_left"}},
        {[] { Steer(Right), Steer(Right); }, 0.8, {"moved_right", "moved_right"}},
        {[] { Steer(Right); }, 0.2, {}},
        {[] { Steer(Left); }, 0.5, {"moved_left"}},
        {[] { Movement().ForceJump(); }, 1, {"jumped", "landed"}},
        {[] { Movement().ForceRoll(); }, 1, {"roll_started", "rolled", "rolled_after_pause", "rolling"}},
        {slam, 1, {"jumped", "slamming", "slam_impact", "roll_started", "rolled", "rolling"}},
        {ringsInConsecutiveFrames, 0.2, {"ring_collected", "ring_collected", "orb_collected"}},
        {[] { PutAhead("hoop"); }, 0.5, {"hooped"}},
        {[] { PutAhead("dash_pad"); }, 3, {"dash_pad_hit", "dash_padding", "rolling"}},
        {[] { PutAhead("spring", "m_type='Arcing'"); }, 2.5, {"sprung", "springing", "landed"}},
        {[] { PutPickUp("RingsSmall"); }, 0.5, {"small_bundle_collected"}},
        {[] { PutPickUp("RingsLarge"); }, 0.5, {"large_bundle_collected"}},
        {[] { PutPickUp("KorrinRing"); }, 0.5, {"premium_ring_collected"}},
        {[] { PutPickUp("Shield"); }, 0.5, {"shield_gained", "has_shield"}},
        {[] { PutPickUp("Shield"); }, 0.5, {"shield_gained"}},
        {[] { Runner().TakeSoftHit(false); }, 0.5, {"stumbled", "guarded", "shield_lost"}},
        {[] { PutPickUp("Magnet"); }, 0.5, {"magnet_gained", "has_magnet"}},
        {[] { PutPickUp("ScoreDoubler"); },
         10.5,
         {"doubler_gained", "has_doubler", "magnet_ended", "doubler_ended"}},
        {[] { Dashing::Instance()->RequestInstantDash(); },
         6,
         {"dash_started", "dashing", "dash_ending", "dash_ended"}},
        {loseRings, 0.5, {"stumbled", "guarded", "rings_lost"}},
        {[] { Movement().TriggerDeathState(true); }, 1, {"tripped", "knocked_out"}},
    };
    StartOn(PlainRoad);
    RunFor(1.5);
    // Has to be checked before TakeCues, which drops the footsteps. The take then clears the cues
    // of the start, so the first case begins with an empty record.
    EXPECT_TRUE(m_seen.contains("footstep"));
    EXPECT_EQ(TakeCues(), Names({"long_intro", "set_off", "chase_started"}));
    for (const Case& each : cases) {
        each.Act();
        RunFor(each.Seconds);
        // The loop variable refers into the vector, so the pointer difference is the index of the
        // failing case.
        EXPECT_EQ(TakeCues(), each.Cues) << "case " << &each - cases.data();
    }
}

TEST_F(CourierEffects, HazardsFireTheirCues) {
    StartOn(R"(<segment name="A-1"><obstacle m_type="High" m_lane="Middle" Distance="20"/></segment>
               <segment name="B-1"><use template="track/crab" m_lane="Left" Distance="10"/>
                                   <obstacle m_type="High" m_lane="Left" Distance="12"/></segment>
               <segment name="Gap-01" Lanes="Gap, Gap, Gap"/>)");
    RunTo(16);
    TakeCues();
    // The step comes shortly before the middle obstacle, so it passes as a near miss. The left
    // lane then leads to the crab and, 2 further on, an obstacle; the one shield is expected to
    // break both before it is lost.
    Steer(TrackRunner::Direction::Left);
    RunTo(30);
    EXPECT_EQ(TakeCues(), Names({"moved_left", "near_miss"}));
    Runner().SetShieldMode(true);
    RunTo(55);
    EXPECT_EQ(TakeCues(),
              Names({"shield_gained", "has_shield", "enemy_defeated", "obstacle_smashed", "shield_lost"}));
    WaitForResults();
    EXPECT_EQ(TakeCues(), Names({"ran_into_gap"}));
}

TEST_F(CourierEffects, ADeadCourierShowsNoDash) {
    StartOn(R"(<segment name="Gap-01" Lanes="Gap, Gap, Gap"/>)");
    RunTo(-5);
    Dashing::Instance()->RequestInstantDash();
    RunTo(6);
    Movement().ForceDeath();
    RunFor(1);
    // The dash must still be on after the death, or finding its objects inactive would prove
    // nothing.
    ASSERT_TRUE(Dashing::IsDashing());
    for (const std::string_view name : {"dashing", "dash_ending", "gust"})
        EXPECT_FALSE(Runner().Owner().FindDescendant(name)->IsActiveInHierarchy()) << name;
    EXPECT_TRUE(TakeCues().contains("crashed"));
}

TEST_F(CourierEffects, TheDashTrailStaysWithTheCourierAtARebasing) {
    StartOn(PlainRoad);
    SetFrameRate(20);
    float previous = Distance();
    RunUntil(
        [&] {
            // Asking for a dash at each check keeps the trail going until the rebasing, which
            // shows as a fall in distance of more than 100. A step from 10 to 11 gives 10 > 111,
            // false; a fall from 1000 to 5 gives 1000 > 105, true.
            Dashing::Instance()->RequestInstantDash();
            return std::exchange(previous, Distance()) > Distance() + 100;
        },
        60);
    const ParticleSystem& trail = *Runner().Owner().FindDescendant("dash trail")->Get<ParticleSystem>();
    // Keeps the loop below from passing on an empty trail. Particles not moved along with the
    // world would lie far beyond the limit of 8.
    EXPECT_GT(trail.ParticleCount(), 10);
    for (const ParticleSystem::Particle& particle : trail.Particles())
        EXPECT_LT(glm::distance(particle.Position, Runner().CurrentPosition()), 8);
}

TEST_F(CourierEffects, NothingFiresAtTheEndOfARunOrIsLeftInTheNext) {
    StartOn(PlainRoad);
    Runner().SetShieldMode(true);
    Runner().SetMagnetMode(true, MagneticObject::Rings);
    Runner().SetScoreDoublerMode(true);
    Dashing::Instance()->RequestInstantDash();
    RunFor(1);
    TakeCues();
    Tap("pause");
    WaitForPages();
    Tap("quit");
    WaitForResults();
    RunFor(1);
    // Reads the record directly, because TakeCues would hide footsteps, and none may sound after
    // the run either.
    EXPECT_EQ(m_seen, Names());

    StartRun();
    EXPECT_EQ(TakeCues(), Names({"short_intro", "set_off", "chase_started"}));
    for (const ParticleSystem* system : Parts<ParticleSystem>())
        EXPECT_TRUE(system->IsStopped() || system->Name().ends_with(" dust")) << system->Name();
}

} // namespace
