#include "content/placeables/PowerUpManager.h"
#include "content/scoring/Scoring.h"
#include "platform/files/Files.h"
#include "platform/objects/Time.h"
#include "platform/text/Format.h"
#include "platform/window/SystemDialogs.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStats.h"
#include "profile/inbox/InboxManager.h"
#include "runner/character/Team.h"
#include "shell/flow/GameFlow.h"
#include "store/events/EventsController.h"
#include "tests/SoundLog.h"
#include "tests/SwapTest.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {
namespace {

// Where the run is when something happens to the game, and what happens.
enum class Moment { Loading, Intro, Running, ReviveOffer, Results };
enum class Interruption { None, Close, HideAndKill, HideTwiceAndKill, HideAndReturn };

// One run in a new game, up to the next start of the game.
class Course : public GameDriver {
public:
    explicit Course(bool isEvent) : m_isEvent(isEvent) {
        Files::WriteWhole(m_events / "events.xml", R"(<server>
            <event id="1" class="Progress" period="168" length="168" title="急件" info="得分" criterion="score" cost="1">
              <progressReward at="1000000" product="GoldRing" quantity="500"/>
            </event></server>)");
        SetSetting("standInServer.events", m_events / "events.xml");
        SetRoad(R"(<segment name="Plain-01"/>)");
        SetReviveChoice(ReviveChoice::Leave);
        SetFrameRate(20); // a third of the time for the whole table
    }
    ~Course() override { Stop(); } // the folder below is still in use

    // Returns what the player owns in the end.
    std::string Play(Moment moment, double delay, Interruption interruption) {
        Start();
        SetPremiumRings(5);
        SetRunSpeed(14);
        SetJunctionInterval(1000);
        BeginOwnRun();
        RunTo(moment);
        RunFor(delay);
        Interrupt(interruption);
        RunFor(3); // until the server knows everything
        RunUntil([] { return !PlayerStateManager::Instance()->HasTransactionsPending(); });
        return Possessions();
    }

private:
    static Character& Runner() { return *Team::RunningCharacter(); }

    void BeginOwnRun() {
        if (!m_isEvent) return BeginRun();
        FTUEManager::CompletePhase(FTUEManager::Phase::FTUE_Events, true);
        TapAndWait("start");
        RunUntil([] { return EventsController::GetNumEvents() == 1; });
        TapAndWait("events");
        TapAndWait("eventBanner");
        Tap("run");
        RunUntil([] { return GameFlow::Instance()->RunIniting(); });
    }

    void RunTo(Moment moment) {
        if (moment == Moment::Loading) return;
        RunUntil(GameFlow::IsRunInProgress);
        if (moment == Moment::Intro) return;
        RunUntil([] { return Runner().EnableInput() && Runner().CurrentPosition().z > 30; });
        Scoring::Instance()->BankRingsAmount(30); // in a tunnel
        Scoring::Instance()->SetCurrentHeldRings(7);
        PowerUpManager::KRRCollected();
        if (moment == Moment::Running) return;
        Runner().MainTrackMovementController().TriggerDeathState(false);
        RunUntil([] { return IsVisible("cancelRevive"); });
        if (moment == Moment::ReviveOffer) return;
        RunFor(1); // until the button takes touches
        Tap("cancelRevive");
        RunUntil([] { return MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::results; });
    }

    void Hide() {
        SetHidden(true);
        RunFrame();
    }
    void Return() {
        SetHidden(false);
        RunFrame();
    }

    void Interrupt(Interruption interruption) {
        switch (interruption) {
        case Interruption::None:
            return EndAndRestart();
        case Interruption::HideTwiceAndKill:
            Hide();
            Return();
            [[fallthrough]];
        case Interruption::HideAndKill:
            Hide();
            return RestartAfterKill();
        case Interruption::Close:
            return Restart();
        case Interruption::HideAndReturn:
            Hide();
            Return();
            return EndAndRestart();
        }
    }

    // Like a death here without a revive.
    void EndAndRestart() {
        RunUntil([] { return !GameFlow::Instance()->RunIniting(); });
        if (GameFlow::IsRunInProgress()) {
            if (Runner().IsAlive() && !Runner().MainTrackMovementController().IsDeadState())
                Runner().GenerateOnPlayerDeathEvent();
            Runner().KillPlayer();
        }
        RunUntil([] { return MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::results; });
        RestartAfterKill();
    }

    std::string Possessions() {
        const PlayerState& profile = *PlayerState::Instance();
        const std::shared_ptr<Event> event = m_isEvent ? EventsController::GetEvent(0) : nullptr;
        std::string text = Format(
            "rings {0}, premium rings {1}, best score {2}, tickets {3}, event score {4}, missions {5} {6}, "
            "prizes {7}, runs {8}, distance {9}",
            profile.Rings, profile.KorrinRings(), profile.BestScore, profile.Tickets,
            event ? event->PlayerProgress() : 0, profile.ChainAMissionProgress, profile.ChainBMissionProgress,
            InboxManager::NumItems(), PlayerStats::GetStat(PlayerStats::Stat::NumberOfRuns_TotalProfile),
            PlayerStats::GetStat(PlayerStats::Stat::DistanceRun_TotalProfile));
        for (const std::string& error : TakeErrors()) text += "\n" + error;
        return text;
    }

    const bool m_isEvent;
    const TestFolder m_events;
};

struct Case {
    bool IsEvent;
    Moment When;
    double Delay; // seconds
};

class InterruptedRun : public testing::TestWithParam<Case> {};

TEST_P(InterruptedRun, BringsAsMuchAsOneThatEndsThere) {
    const auto [isEvent, moment, delay] = GetParam();
    const std::string undisturbed = Course(isEvent).Play(moment, delay, Interruption::None);
    using enum Interruption;
    constexpr std::pair<const char*, Interruption> interruptions[] = {
        {"closed", Close},
        {"hidden and killed", HideAndKill},
        {"hidden twice and killed", HideTwiceAndKill},
        {"hidden for a moment", HideAndReturn}};
    for (const auto& [name, interruption] : interruptions)
        EXPECT_EQ(Course(isEvent).Play(moment, delay, interruption), undisturbed) << name;
}

INSTANTIATE_TEST_SUITE_P(Each, InterruptedRun,
                         testing::Values(Case{false, Moment::Intro, 0.5}, Case{false, Moment::Running, 0},
                                         Case{false, Moment::Running, 2}, Case{false, Moment::ReviveOffer, 1},
                                         Case{false, Moment::Results, 0.5}, Case{true, Moment::Running, 1},
                                         Case{true, Moment::ReviveOffer, 0}, Case{true, Moment::Results, 0}));

TEST(InterruptedLoading, CostsNoTicket) {
    const auto play = [](Interruption interruption) {
        return Course(/*isEvent*/ true).Play(Moment::Loading, 0.5, interruption);
    };
    const std::string neverPlayed = play(Interruption::Close);
    EXPECT_TRUE(neverPlayed.find("tickets 1, event score 0, missions 0 0, prizes 0, runs 0") !=
                std::string::npos)
        << neverPlayed;
    EXPECT_EQ(play(Interruption::HideAndKill), neverPlayed);
    const std::string played = play(Interruption::HideAndReturn);
    EXPECT_TRUE(played.find("tickets 0") != std::string::npos) << played;
}

class ClosedRun : public SwapTest {
protected:
    void Begin() {
        SetRunSpeed(26);
        SetJunctionInterval(3);
        StartRun();
        Scoring::AddScore(Scoring::ScoreCriteria::RingsCollected, 5);
    }
    void Pause() {
        Back();
        WaitForPages();
    }
    void WatchAdvertForRevive() {
        Movement().TriggerDeathState(false);
        RunUntil([] { return IsVisible("cancelRevive"); });
        WaitForPages();
        Tap("Button_freerevive");
        RunUntil([] { return SystemDialogs::Get().Current() != nullptr; });
    }
};

TEST_F(ClosedRun, CountsInEveryStepAndStaysSilent) {
    SetReviveChoice(ReviveChoice::Leave);
    PrepareTeam(Fenlo, Velko, Brakka);
    const std::pair<const char*, std::function<void()>> steps[] = {
        {"pause", [&] { Pause(); }},
        {"countdown", [&] { Pause(), Tap("resume"), RunFor(1); }},
        {"advert for a revive", [&] { WatchAdvertForRevive(); }},
        {"line-up in the tunnel", [&] { EnterTunnel(), RunFor(0.5); }},
        {"choice in the tunnel", [&] { WaitFor(SwapState::Selecting), WaitForPages(); }},
        {"loading the next zone", [&] { Choose(0), RunUntil([] { return Time::Scale() == 0; }); }},
        {"end of the swap", [&] { Choose(0), WaitFor(SwapState::Ending); }}};
    for (const auto& [name, reach] : steps) {
        SCOPED_TRACE(name);
        Begin();
        reach();
        const int32_t rings = PlayerState::Instance()->Rings + Score().RingsOfRun();
        SoundLog sounds;
        GameEngine().Quit();
        EXPECT_EQ(sounds.Take(), SoundLog::Names());
        Restart();
        EXPECT_EQ(PlayerState::Instance()->Rings, rings);
        EXPECT_GE(rings, 5);
    }
}

} // namespace
} // namespace Zephrun
