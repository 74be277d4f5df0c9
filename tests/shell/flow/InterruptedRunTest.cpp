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

// The held rings complete the first mission of chain A if they are banked. A run of 50 metres completes that
// of chain B.
constexpr std::string_view missions = R"(<scene><object name="Missions"><MissionManager><m_criteria>
    <item m_key="bank_rings" m_type="CriteriaBankRings" m_playerStat="RingsBanked_Run"/>
    <item m_key="distance" m_type="CriteriaDistance"/></m_criteria></MissionManager>
    <object name="bank"><Mission m_primaryCriteria="CriteriaBankRings" m_NumericalTarget="37"/>
        <Reward m_productId="XP" m_integer="5"/></object>
    <object name="next"><Mission m_ID="1" m_NumericalTarget="10"/></object>
    <object name="distance"><Mission m_IsChainA="false" m_InOneRun="false" m_NumericalTarget="50"/>
        <Reward m_productId="GoldRing" m_integer="6"/></object>
    <object name="last"><Mission m_IsChainA="false" m_ID="1" m_NumericalTarget="10"/></object>
    </object></scene>)";

// One run in a new game, up to the next start of the game.
class Course : public GameDriver {
public:
    using Values = std::map<std::string, std::string>;

    explicit Course(bool isEvent) : m_isEvent(isEvent) {
        Files::WriteWhole(m_events / "events.xml", R"(<server>
            <event id="1" class="Progress" period="168" length="168" title="急件" info="得分" criterion="bank_rings" cost="1">
              <progressReward at="1000000" product="GoldRing" quantity="500"/>
            </event></server>)");
        SetSetting("standInServer.events", m_events / "events.xml");
        SetRoad(R"(<segment name="Plain-01"/>)");
        ReplaceData("scenes/s_missions.xml", missions);
        SetReviveChoice(ReviveChoice::Leave);
        SetFrameRate(20); // a third of the time for the whole table
    }
    ~Course() override { Stop(); } // the folder below is still in use

    // Returns everything that is stored about the player in the end, except times, which may differ by a
    // frame.
    Values Play(Moment moment, double delay, Interruption interruption) {
        Start();
        SetTeam(Courier::Fenlo, Courier::Velko, Courier::Brakka);
        SetPremiumRings(5);
        SetRunSpeed(14);
        SetJunctionInterval(1000);
        BeginOwnRun();
        RunTo(moment);
        RunFor(delay);
        Interrupt(interruption);
        RunFor(3); // until the server knows everything
        RunUntil([] { return !PlayerStateManager::Instance()->HasTransactionsPending(); });
        return StoredValues();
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
        RunUntil(GameFlow::RunInProgress);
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
        if (GameFlow::RunInProgress()) {
            if (Runner().IsAlive() && !Runner().MainTrackMovementController().IsDeadState())
                Runner().GenerateOnPlayerDeathEvent();
            Runner().KillPlayer();
        }
        RunUntil([] { return MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::results; });
        RestartAfterKill();
    }

    Values StoredValues() {
        const auto& profile = PlayerStateManager::Instance()->CurrentDictionary().getDictionary();
        Values values(profile.begin(), profile.end());
        for (const auto& member : EnumerationOf<PlayerStats::Stat>().Members()) {
            if (member.Name.ends_with("_TotalDevice"))
                values.emplace(member.Name,
                               ToText(PlayerStats::GetStat(static_cast<PlayerStats::Stat>(member.Value))));
        }
        if (m_isEvent) values["event score"] = ToText(EventsController::GetEvent(0)->PlayerProgress());
        std::erase_if(values,
                      [](const auto& value) { return value.first.find("Time") != std::string::npos; });
        for (const std::string& error : TakeErrors()) values.emplace(error, "logged");
        return values;
    }

    const bool m_isEvent;
    const TestFolder m_events;
};

using Pairs = std::vector<std::pair<std::string, std::string>>;

// The values of both that differ.
Pairs Difference(const Course::Values& a, const Course::Values& b) {
    Pairs difference;
    std::ranges::set_symmetric_difference(a, b, std::back_inserter(difference));
    return difference;
}

struct Case {
    bool IsEvent;
    Moment When;
    double Delay; // seconds
};

class InterruptedRun : public testing::TestWithParam<Case> {};

TEST_P(InterruptedRun, BringsAsMuchAsOneThatEndsThere) {
    const auto [isEvent, moment, delay] = GetParam();
    const Course::Values undisturbed = Course(isEvent).Play(moment, delay, Interruption::None);
    using enum Interruption;
    constexpr std::pair<const char*, Interruption> interruptions[] = {
        {"closed", Close},
        {"hidden and killed", HideAndKill},
        {"hidden twice and killed", HideTwiceAndKill},
        {"hidden for a moment", HideAndReturn}};
    for (const auto& [name, interruption] : interruptions)
        EXPECT_EQ(Difference(Course(isEvent).Play(moment, delay, interruption), undisturbed), Pairs())
            << name;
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
    Course::Values neverPlayed = play(Interruption::Close);
    for (const auto& [key, value] :
         {std::pair("Tickets", "1"), {"event score", "0"}, {"Stats.Item[NumberOfRuns_TotalProfile]", "0"}})
        EXPECT_EQ(neverPlayed[key], value) << key;
    EXPECT_EQ(Difference(play(Interruption::HideAndKill), neverPlayed), Pairs());
    EXPECT_EQ(play(Interruption::HideAndReturn)["Tickets"], "0");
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
