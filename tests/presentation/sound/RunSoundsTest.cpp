#include "content/abilities/Magnetizer.h"
#include "content/placeables/PowerUp.h"
#include "content/scoring/Dashing.h"
#include "platform/objects/Scene.h"
#include "platform/sound/AudioSource.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "runner/character/CharacterLoader.h"
#include "shell/flow/PauseSystem.h"
#include "tests/RunTest.h"
#include "tests/SoundLog.h"
#include "tests/track/AuthoredObject.h"

namespace {

using namespace Zephrun;

class RunSounds : public RunTest {
protected:
    // The clips of a folder that started since the last call, without the footsteps.
    std::string Heard(std::string_view folder = "sounds/run/") {
        std::string heard;
        for (const std::string& name : m_sounds.Take(folder)) {
            if (!name.starts_with("step_")) heard.append(heard.empty() ? "" : " ").append(name);
        }
        return heard;
    }
    static std::vector<AudioSource*> Playing(std::string_view prefix) {
        std::vector<AudioSource*> sources = Scenes::FindAll<AudioSource>();
        std::erase_if(sources, [&](const AudioSource* source) {
            return !source->IsPlaying() || !source->clip()->Name().starts_with(prefix);
        });
        return sources;
    }
    static bool AnyLoopPlays() { return std::ranges::any_of(Playing("sounds/run/"), &AudioSource::loop); }

    static void PutAhead(std::string_view name, std::string_view attributes = "",
                         glm::vec3 offset = {0, 0, 3}) {
        Object& object = InstantiateXml(Format("<use template='{0}' {1}/>", name, attributes));
        object.SetPosition(Runner().CurrentPosition() + offset);
    }
    static void PickUp(std::string_view type) {
        PutAhead("objects/power_up", Format("m_powerUpType='{0}'", type));
    }
    void Pause() {
        Tap("pause");
        WaitForPages();
    }

    SoundLog m_sounds;
};

TEST_F(RunSounds, EachEventStartsItsSounds) {
    const auto jumpAndSlam = [&] {
        Swipe(Direction::Up);
        RunFor(0.25);
        Swipe(Direction::Down);
    };
    const auto twoKillsInADash = [] {
        Dashing::Instance()->RequestInstantDash();
        PutAhead("objects/crab", "", {0, 0, 10});
        PutAhead("objects/grub", "", {0, 0, 12});
    };
    const struct {
        std::function<void()> Event;
        std::string_view Sounds;
        double Seconds = 1.5;
    } cases[] = {
        {[] {}, ""},
        {[&] { Swipe(Direction::Left), Swipe(Direction::Right); }, "lane_change lane_change"},
        {[&] { Swipe(Direction::Up); }, "jump land"},
        {[&] { Swipe(Direction::Down); }, "roll"},
        {jumpAndSlam, "jump slam slam_impact roll"},
        {[] { PutAhead("objects/spring", "m_type='Arcing'"); }, "spring land", 4},
        {[] { PutAhead("objects/dash_pad"); }, "dash_pad", 3},
        {[] { PutAhead("objects/hoop"); }, "hoop"},
        {[] { PickUp("RingsSmall"); }, "rings_small"},
        {[] { PickUp("RingsLarge"); }, "rings_large"},
        {[] { PickUp("KorrinRing"); }, "premium_ring"},
        {[] {
             PutAhead("objects/crab", "", {1.05f, 0, 3});
         },
         "near_miss"},
        {[] { PutAhead("objects/crab"); }, "stumble rings_lost", 4},
        {[] { PickUp("Magnet"); }, "magnet_on"},
        {[] { PickUp("ScoreDoubler"); }, "doubler_on"},
        {[] { PickUp("Shield"); }, "shield_on"},
        {[] { Runner().Revive(); }, "shield_off magnet_off doubler_off"}, // ends the power-ups
        {twoKillsInADash, "dash_start dash_wind enemy_defeated enemy_defeated dash_warning dash_end", 7},
        {[] { Movement().TriggerDeathState(true); }, "death_trip knocked_out", 0.8},
        {[] { Movement().Resurrect(); }, "revive"},
        {[] { Runner().SetShieldMode(true), Movement().ForceDeath(); }, "death_crash shield_on knocked_out",
         6},
    };
    StartOn(PlainRoad);
    Heard();
    for (const auto& [event, sounds, seconds] : cases) {
        event();
        RunFor(seconds);
        EXPECT_EQ(Heard(), sounds);
    }
}

TEST_F(RunSounds, HazardsOnTheRoadStartTheirSounds) {
    StartOn(
        R"(<segment name="A-1"><use template="track/bee_with_attack" m_lane="Left" Distance="28"/></segment>
               <segment name="A-2"><obstacle m_type="Mine" m_lane="Middle" Distance="15"/></segment>
               <segment name="A-3" Lanes="Gap, Gap, Gap"/>)");
    Heard();
    RunTo(35);
    EXPECT_EQ(Heard(), "beam");
    Runner().SetShieldMode(true);
    RunTo(47);
    EXPECT_EQ(Heard(), "shield_on smash mine");
    WaitForResults();
    EXPECT_TRUE(Heard().ends_with("death_fall"));
}

TEST_F(RunSounds, EachRingOfARowIsAStepHigherAndTheNextRowStartsLowAgain) {
    StartOn(
        R"(<segment name="A-1"><use template="track/rings" m_lane="Middle" Distance="2" Length="10"/></segment>
               <segment name="A-2"><use template="track/orbs" m_lane="Middle" Distance="2" Length="2.5"/></segment>)");
    const auto semitonesUntil = [&](float distance, std::string_view clip) {
        std::set<long> semitones;
        RunUntil([&] {
            for (const AudioSource* source : Playing(clip))
                semitones.insert(std::lround(12 * std::log2(source->pitch)));
            return Distance() > distance;
        });
        return semitones;
    };
    EXPECT_EQ(semitonesUntil(25, "sounds/run/ring"), (std::set<long>{0, 3, 5, 8, 10}));
    EXPECT_EQ(semitonesUntil(50, "sounds/run/orb"), (std::set<long>{0, 3, 5}));
}

TEST_F(RunSounds, OnlyTheLongIntroHasTheApproachAndTheThunder) {
    StartOn(PlainRoad);
    EXPECT_EQ(Heard(), "balloon lightning thunder fly_past lightning set_off lightning");
    RunFor(0.5);
    EXPECT_FALSE(m_sounds.Take("sounds/run/step_").empty());
    Runner().KillPlayer();
    WaitForResults();
    StartRun();
    EXPECT_EQ(Heard(), "fly_past lightning set_off lightning");
}

TEST_F(RunSounds, EachCourierSpeaksInTheIntroAndInADash) {
    using enum CharacterDefines::Type;
    const std::pair<CharacterDefines::Type, std::string_view> cases[] = {
        {Velko, "velko_vo_intro velko_vo_dash"}, // only the first run has the long intro
        {Fenlo, "Fenlo_vo_short_intro"},
        {Brakka, "Brakka_intro_short_vo"},
        {Pella, "pella_vo_short_intro pella_vo_go pella_vo_SmashTime"},
        {Wyndie, "Wyndie_vo_Intro"},
        {Umbrik, "umbrik_short_intro umbrik_vo_dash"},
        {Crocan, "Crocan_vo_Intro_short Crocan_vo_dashstart"},
    };
    SetRoad(PlainRoad);
    Start();
    for (const auto& [courier, lines] : cases) {
        NonCriticalPlayerStateWriter().PlayerState.SetCharacterSlots(
            CharacterLoader::LineUp{None, courier, None});
        StartRun();
        Dashing::Instance()->RequestInstantDash();
        RunFor(1);
        Runner().KillPlayer();
        WaitForResults();
        EXPECT_EQ(Heard("sounds/voices/"), lines);
    }
}

TEST_F(RunSounds, APauseHoldsTheLoopsAndTheEndOfARunStopsThem) {
    const auto startDash = [&] {
        Dashing::Instance()->RequestInstantDash();
        RunUntil(AnyLoopPlays, 2);
    };
    StartOn(PlainRoad);
    startDash();
    Pause();
    EXPECT_TRUE(Playing("sounds/run/").empty() && Playing("sounds/voices/").empty());
    Tap("resume");
    RunUntil([] { return !PauseSystem::IsGamePaused(); });
    RunFrame();
    EXPECT_TRUE(AnyLoopPlays());

    Pause();
    Heard();
    Tap("quit");
    WaitForResults();
    EXPECT_EQ(Heard(), "");
    EXPECT_TRUE(Playing("sounds/run/").empty());

    StartRun();
    startDash();
    Movement().ForceDeath();
    RunFor(0.3);
    EXPECT_FALSE(AnyLoopPlays());
}

} // namespace
