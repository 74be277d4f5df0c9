#include "content/scoring/Combo.h"
#include "content/scoring/Dashing.h"
#include "platform/input/Input.h"
#include "platform/objects/Scene.h"
#include "platform/objects/Time.h"
#include "platform/world/MeshRenderer.h"
#include "presentation/camera/CameraStateMachine.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateWriter.h"
#include "runner/character/BonusReviveController.h"
#include "runner/character/CharacterLoader.h"
#include "runner/swap/CharacterSwapController.h"
#include "shell/flow/PauseSystem.h"
#include "tests/SoundLog.h"
#include "tests/SwapTest.h"
#include "track/builder/TracksManager.h"
#include "ui/stacks/OverlaySystem.h"

namespace {

using namespace Zephrun;

class TeamSwap : public SwapTest {
protected:
    static Character* Member(int slot) {
        for (Character* character : Scenes::FindAll<Character>()) {
            if (TheTeam().getStartLane(*character) == TrackPiece::Lane{slot}) return character;
        }
        return nullptr;
    }
    // The members by slot. A side model is in lower case, and a member that is awake has a "!".
    static std::string LineUp() {
        std::string text;
        for (int slot = 0; slot < 3; ++slot) {
            if (const Character* member = Member(slot)) {
                const std::string name(EnumName(member->GetCharacterType()));
                text +=
                    (member->NearMissDetector() ? name : ToLower(name)) + (member->Hibernate() ? "" : "!");
            }
            if (slot < 2) text += "|";
        }
        return text;
    }
    static glm::vec3 OffsetFromRunner(int slot) {
        return Runner().Owner().PointToLocal(Member(slot)->CurrentPosition());
    }
    void StartWithFixedLineUp(const CharacterLoader::LineUp& team) {
        PrepareTeam(None, Velko, Fenlo);
        Tap("start");
        WaitForPages();
        Tap("start");
        // An event sets its line-up at this point too, while the run is loading.
        CharacterLoader::SetSpecialCharacterLineUp(team);
    }
    static bool IsOpen(OverlayPageIdentifier page) { return OverlaySystem::Instance()->IsOpen(page); }

    void WaitForFreeze() {
        RunUntil([] { return Time::Scale() == 0; });
    }
    // Each of these runs on to the next step of a swap.
    std::vector<std::function<void()>> Steps() {
        return {[this] { EnterTunnel(), RunFor(0.5); },
                [this] { WaitFor(SwapState::Selecting), WaitForPages(); }, [this] { Choose(0); },
                [this] { WaitForFreeze(); }, [this] { WaitFor(SwapState::Ending); }};
    }
};

TEST_F(TeamSwap, TheChosenMemberRunsOnInTheFullModel) {
    struct Case {
        CharacterLoader::LineUp Team;
        std::vector<std::pair<int, std::string>> Swaps;
    };
    const Case cases[] = {
        {{Fenlo, Velko, Brakka},
         {{0, "velko|Fenlo!|brakka"}, {2, "velko|Brakka!|fenlo"}, {1, "velko|Brakka!|fenlo"}}},
        {{None, Pella, Wyndie}, {{1, "|Pella!|wyndie"}, {0, "|Wyndie!|pella"}}},
        {{Umbrik, Crocan, None}, {{0, "crocan|Umbrik!|"}}}};
    PrepareTeam(None, Velko, None);
    for (const auto& [team, swaps] : cases) {
        SetTeam(team[0], team[1], team[2]);
        StartRun();
        for (const auto& [lane, expected] : swaps) {
            SwapTo(lane);
            EXPECT_EQ(LineUp(), expected);
            EXPECT_TRUE(Runner().IsAlive() && Runner().EnableInput() && IsCameraOn()) << expected;
            EXPECT_TRUE(Runner().Owner().FindChild("CameraDummy")) << expected;
            EXPECT_TRUE(IsOpen(OverlayPageIdentifier::ingameHUD)) << expected;
        }
        Runner().KillPlayer();
        WaitForResults();
    }
}

TEST_F(TeamSwap, AFixedLineUpKeepsItsNewOrder) {
    StartWithFixedLineUp({Pella, Umbrik, Crocan});
    SwapTo(0);
    EXPECT_EQ(LineUp(), "umbrik|Pella!|crocan");
    SwapTo(0);
    EXPECT_EQ(LineUp(), "pella|Umbrik!|crocan");
    SwapTo(2);
    EXPECT_EQ(LineUp(), "pella|Crocan!|umbrik");
}

TEST_F(TeamSwap, AFixedLineUpMayNameACourierTwice) {
    StartWithFixedLineUp({Velko, Pella, Velko});
    for (int swap = 0; swap < 3; ++swap) {
        WaitFor(SwapState::Selecting);
        EXPECT_NEAR(OffsetFromRunner(0).x, -1.55f, 0.01f) << swap;
        EXPECT_NEAR(OffsetFromRunner(2).x, 1.55f, 0.01f) << swap;
        SwapTo(0);
    }
}

TEST_F(TeamSwap, TheMembersLineUpInViewStopBehindThePageAndTheTimeOutKeepsTheRunner) {
    StartWithTeam(Fenlo, Velko, Brakka);
    EnterTunnel();
    Team::SwitchCharacter(0);
    TheTeam().StartTeamSwap();
    for (float last = -22; !Member(0)->SwapController()->hasFinishedSwapping(); RunFrame()) {
        const glm::vec3 offset = OffsetFromRunner(0);
        ASSERT_NEAR(offset.x, -1.55f, 0.01f);
        ASSERT_NEAR(offset.z, last + 1, 1.6f) << "it comes from behind without a jump";
        last = offset.z;
    }
    WaitFor(SwapState::Selecting);
    const double opened = Time::Real();
    EXPECT_EQ(LineUp(), "fenlo!|Velko!|brakka!");
    EXPECT_TRUE(IsCameraOn() && CameraStateMachine::IsInState(CameraStates::Following));
    for (int slot = 0; slot < 3; ++slot) {
        const glm::vec3 feet =
            CameraController::FindMainCamera()->WorldToViewport(Member(slot)->CurrentPosition());
        EXPECT_NEAR(feet.x, 0.2f + 0.3f * slot, 0.05f) << slot;
        EXPECT_GT(feet.y, 0.1f) << slot;
    }
    RunFor(0.15);
    EXPECT_FALSE(IsCameraOn() || Member(0)->SwapController()->hasFinishedSwapping());
    WaitForFreeze();
    EXPECT_NEAR(Time::Real() - opened, 0.8 + 10.3, 0.1) << "the time begins when the cards take input";
    WaitFor(SwapState::None);
    EXPECT_EQ(LineUp(), "fenlo|Velko!|brakka");
}

TEST_F(TeamSwap, TheNewRunnerContinuesFromTheOldOnesPlaceAtFullSpeed) {
    StartWithTeam(Fenlo, Velko, Brakka);
    EnterTunnel();
    Choose(2);
    WaitForFreeze();
    const double frozen = Time::Real();
    const TrackSegment* segment = Runner().CurrentSegment();
    ASSERT_TRUE(segment);
    EXPECT_FALSE(IsCameraOn());
    Input::PressKey(Key::Left); // neither this nor a late choice counts
    Team::SwitchCharacter(0);
    WaitFor(SwapState::Ending);
    EXPECT_GE(Time::Real() - frozen, 0.95);
    EXPECT_EQ(Runner().CurrentSegment(), segment);

    while (TheTeam().TeamSwapState() != SwapState::None) {
        RunFrame();
        const glm::vec3 body = Runner().CharacterRigidBody()->Position();
        ASSERT_LT(glm::distance(body, Runner().TrackRunner()->Position()), 0.05f);
        ASSERT_NEAR(body.x, 0, 0.01f);
    }
    EXPECT_EQ(LineUp(), "fenlo|Brakka!|velko");
}

TEST_F(TeamSwap, AnEmptyLaneKeepsTheRunnerAndAnAutomaticRunPicksAFullModel) {
    StartWithTeam(Fenlo, Velko, None);
    WaitFor(SwapState::Selecting);
    Team::SwitchCharacter(2);
    TheTeam().FreezeGame(); // at once, as after the quickest possible choice
    WaitFor(SwapState::None);
    EXPECT_EQ(LineUp(), "fenlo|Velko!|");

    for (int swap = 0; swap < 8 && Runner().GetCharacterType() == Velko; ++swap) {
        EnterTunnel();
        TracksManager::Instance()->m_debugAutoRunResetDiffAndAutoSelectChar = true;
        Choose(1);
        WaitFor(SwapState::Ending);
        TracksManager::Instance()->m_debugAutoRunResetDiffAndAutoSelectChar = false;
        WaitFor(SwapState::None);
    }
    EXPECT_EQ(LineUp(), "velko|Fenlo!|");
}

TEST_F(TeamSwap, ARunThatEndsInAnyStepLeavesNothingFrozenOrOpen) {
    PrepareTeam(Fenlo, Velko, Brakka);
    const auto steps = Steps();
    for (std::size_t last = 0; last < steps.size(); ++last) {
        SCOPED_TRACE(last);
        StartRun();
        EXPECT_EQ(LineUp(), "fenlo|Velko!|brakka");
        RunUntil([] { return Runner().CurrentSegment()->IsFork(); });
        Scoring::AddScore(Scoring::ScoreCriteria::RingsCollected, 5);
        for (std::size_t step = 0; step <= last; ++step) steps[step]();
        PauseSystem::Instance()->RequestQuit();
        WaitForResults();
        EXPECT_EQ(Time::Scale(), 1);
        using enum OverlayPageIdentifier;
        for (const auto page : {ingame_switch, ingameHUD, ingame_ringsbanked})
            EXPECT_FALSE(IsOpen(page)) << EnumName(page);
    }
}

TEST_F(TeamSwap, ItGoesOnAfterAPauseInEveryStep) {
    StartWithTeam(Fenlo, Velko, Brakka);
    for (const auto& step : Steps()) {
        step();
        Back();
        EXPECT_TRUE(PauseSystem::IsGamePaused());
        SetHidden(true);
        RunFor(0.1);
        SetHidden(false);
        WaitForPages();
        ASSERT_TRUE(IsVisible("resume"));
        EXPECT_FALSE(IsVisible("quit"));
        Back();
        RunUntil([] { return !PauseSystem::IsGamePaused(); });
    }
    WaitFor(SwapState::None);
    EXPECT_EQ(LineUp(), "velko|Fenlo!|brakka");
    EXPECT_TRUE(IsOpen(OverlayPageIdentifier::ingameHUD) && Runner().EnableInput());
}

TEST_F(TeamSwap, RingsAreBankedAndEachRunnerKeepsItsOwnScore) {
    StartWithTeam(Fenlo, Velko, Brakka);
    RunUntil([] { return Runner().CurrentSegment()->IsFork(); });
    Scoring::AddScore(Scoring::ScoreCriteria::RingsCollected, 7);
    Scoring::AddScore(Scoring::ScoreCriteria::Hoop, 1);
    EnterTunnel();
    EXPECT_EQ(Score().CurrentHeldRings() + GetStat(Stat::RingsBanked_Run), GetStat(Stat::RingsCollected_Run));
    EXPECT_GE(GetStat(Stat::RingsBanked_Run), 7);
    const int64_t score = Score().GetTotalScore(), distance = GetStat(Stat::DistanceRun_Run);
    Choose(0);
    WaitFor(SwapState::Ending);
    EXPECT_EQ(GetStat(Stat::DistanceRun_Run), distance);
    LeaveTunnel();
    EXPECT_EQ(GetStat(Stat::Stages_Run), 2);
    EXPECT_EQ(Score().GetCharacterScore(Velko), score);
    EXPECT_GT(Score().GetCharacterScore(Fenlo), 0);
    EXPECT_EQ(Score().GetCharacterScore(Brakka), 0);
    RunUntil([] { return Combo::Instance()->ComboCount() == 0; }, 10);
}

TEST_F(TeamSwap, PowerUpsEndWithTheirRunnerAndGoOnForOneWhoStays) {
    StartWithTeam(Fenlo, Velko, Brakka);
    RunUntil([] { return Runner().CurrentSegment()->IsFork(); });
    Runner().SetScoreDoublerMode(true);
    RunFrame();
    const Ref<Object> badge = Scenes::FindObject("ingame HUD")->FindDescendant("doubler");
    ASSERT_TRUE(badge->IsActive());
    SwapTo(0);
    EXPECT_FALSE(Runner().IsInScoreDoublerMode());
    EXPECT_FALSE(badge->IsActive()) << "it ended while the HUD was hidden";

    SwapTo(1);
    EnterTunnel();
    const Ref<Character> before = &Runner();
    Runner().SetShieldMode(true);
    RunFor(0.1);
    SoundLog sounds;
    Choose(1);
    WaitFor(SwapState::None);
    ASSERT_FALSE(before) << "by now the loader replaces even the runner who stays";
    EXPECT_TRUE(Runner().IsInShieldMode() && Runner().Owner().FindDescendant("shield")->IsActive());
    RunUntil([] { return !Runner().IsInShieldMode(); }, 7);
    RunFor(0.1);
    EXPECT_EQ(sounds.Take("sounds/run/shield_"), SoundLog::Names{"off"});
}

TEST_F(TeamSwap, FenloHasOneBonusReviveInARunHoweverOftenHeTakesOver) {
    StartWithTeam(Fenlo, Velko, None);
    SwapTo(0);
    LeaveTunnel();
    Movement().TriggerDeathState(true);
    RunUntil([] { return GetStat(Stat::FreeCharacterAbilityRevive_Run) == 1; }, 3);
    SwapTo(0);
    SwapTo(0);
    ASSERT_EQ(LineUp(), "velko|Fenlo!|");
    EXPECT_EQ(GetStat(Stat::SwappedCharacters_Run), 3);
    EXPECT_FALSE(BonusReviveController::Instance()->CanUseCharacterBonusRevive(Fenlo));
}

TEST_F(TeamSwap, ADashWaitsInTheTunnelAndTheNewRunnerFinishesIt) {
    StartWithTeam(Fenlo, Velko, Brakka);
    Dashing& dash = *Dashing::Instance();
    RunUntil([] { return Runner().CurrentTrack()->GetNextSegment(Runner().CurrentSegment())->IsFork(); });
    dash.RequestInstantDash();
    EnterTunnel();
    const float charge = dash.GetChargeProgress();
    ASSERT_TRUE(charge > 0.2f && charge < 1) << charge;
    Choose(2);
    WaitFor(SwapState::None);
    EXPECT_EQ(dash.GetChargeProgress(), charge);
    EXPECT_EQ(Runner().RenderableObject()->Get<Animator>()->CurrentState(), "Dash");
    LeaveTunnel();
    RunFor(0.1);
    EXPECT_TRUE(CameraStateMachine::IsInState(CameraStates::Dashing));
    EXPECT_LT(dash.GetChargeProgress(), charge);
}

// The display of the run is hidden during a swap, and misses the events of the dash.
TEST_F(TeamSwap, TheDisplayAsksForADashOnlyIfTheNewRunnerCanStartOne) {
    StartWithTeam(Fenlo, Velko, Brakka);
    Dashing& dash = *Dashing::Instance();
    RunUntil([] { return Runner().CurrentTrack()->GetNextSegment(Runner().CurrentSegment())->IsFork(); });
    RunUntil([] { return Runner().CurrentSegment()->IsFork(); });
    dash.RequestInstantDash();
    SwapTo(0);
    ASSERT_TRUE(Dashing::IsDashing());
    EXPECT_EQ(dash.GetChargeProgress(), 1) << "the pause gives back what the short dash has used";
    EXPECT_TRUE(IsVisible("dashRays"));
    EXPECT_FALSE(IsVisible("firstTap"));

    // Her first road has a lesson for which the meter must be empty.
    constexpr auto lesson = static_cast<int32_t>(FTUEManager::Phase::Tutorial_Brakka);
    PlayerStateWriter writer("Starting Brakka's tutorial");
    writer.PlayerState.SetCompletedFTUEPhases(~lesson);
    writer.PlayerState.SetActiveFTUEPhases(lesson);
    writer.Dispose();
    dash.FillDashMeter();
    RunFor(0.2);
    EXPECT_FALSE(IsVisible("firstTap")) << "a tap does nothing in the tunnel";
    LeaveTunnel();
    RunFor(0.5);
    EXPECT_TRUE(IsVisible("firstTap"));
    SwapTo(2);
    RunFor(0.1);
    EXPECT_FALSE(IsVisible("firstTap"));
    EXPECT_GT(dash.IncreaseCharge(10), 0) << "the meter is stuck";
}

TEST_F(TeamSwap, TheJunctionsTunePlaysUntilTheNewRunnerSpeaks) {
    StartWithTeam(Fenlo, Velko, None);
    SoundLog sounds;
    SwapTo(0);
    SoundLog::Names heard = sounds.Take("sounds/");
    std::erase_if(heard, [](const std::string& name) {
        return !name.starts_with("music") && !name.starts_with("voices") && !name.ends_with("_team");
    });
    ASSERT_EQ(heard.size(), 4u);
    EXPECT_TRUE(heard.back().starts_with("music/Zone")) << heard.back();
    heard.pop_back();
    EXPECT_EQ(heard, (SoundLog::Names{"run/join_team", "music/junction", "voices/Fenlo_vo_short_intro"}));
}

TEST_F(TeamSwap, TeamMatesThatLeaveDropBackAndHibernate) {
    StartWithTeam(Fenlo, Velko, Brakka);
    WaitFor(SwapState::Selecting);
    TheTeam().StartTeamMatesLeaving(0.2f);
    RunFor(0.8);
    EXPECT_NEAR(OffsetFromRunner(2).z, -8, 4);
    RunFor(0.6);
    EXPECT_EQ(LineUp(), "fenlo|Velko!|brakka");
}

TEST_F(TeamSwap, ASideModelLooksLikeTheFullOneAndIsFarLighter) {
    Start();
    const auto look = [](const Object& character) {
        std::vector<std::pair<std::shared_ptr<Model>, std::shared_ptr<Palette>>> parts;
        for (const MeshRenderer* part : character.FindDescendant("skeleton")->GetAllInSubtree<MeshRenderer>())
            parts.emplace_back(part->model, part->palette());
        return parts;
    };
    const auto weight = [](const Object& character) {
        return character.GetAllInSubtree<Component>(Object::Include::Inactive).size();
    };
    for (const Courier type : {Velko, Fenlo, Brakka, Pella, Wyndie, Umbrik, Crocan}) {
        CharacterLoader::SetSpecialCharacterLineUp({type, type == Velko ? Fenlo : Velko, None});
        CharacterLoader::Instance()->PerformCharacterLoading();
        RunFrame();
        const auto sideLook = look(Member(0)->Owner());
        const std::size_t sideWeight = weight(Member(0)->Owner());
        CharacterLoader::SetSpecialCharacterLineUp({None, type, None});
        CharacterLoader::Instance()->PerformCharacterLoading();
        RunFrame();
        EXPECT_EQ(sideLook, look(Runner().Owner())) << EnumName(type);
        EXPECT_LT(sideWeight * 2, weight(Runner().Owner())) << EnumName(type);
    }
}

} // namespace
