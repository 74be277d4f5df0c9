#include "platform/text/Format.h"
#include "platform/text/Parse.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStats.h"
#include "profile/SpriteInventory.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "server/ServerDispatchEvents.h"
#include "store/events/EventsController.h"
#include "tests/CasualPlayer.h"
#include "tests/GameTest.h"

#include <fstream>
#include <iomanip>
#include <numeric>

namespace {

using namespace Zephrun;

// A new player's first runs, with everything that lies between them.
class FirstHour : public GameTest {
protected:
    FirstHour() : GameTest(GTEST_FLAG_GET(random_seed) + 1) {} // fixed unless --gtest_random_seed is given

    void RunFrame() override {
        GameTest::RunFrame();
        if (!PlayerState::Instance()) return;
        const Standing now = CurrentStanding();
        if (m_last) ReportGains(*m_last, now);
        m_last = now;
        ASSERT_GE(PlayerState::Instance()->Rings, 0);
        ASSERT_GE(PlayerState::Instance()->KorrinRings(), 0);
    }

    // Adds a line to the timeline.
    void Report(std::string_view text) {
        const PlayerState& profile = *PlayerState::Instance();
        m_timeline << std::fixed << std::setprecision(1) << std::setw(5) << MinutesPlayed() << " min  day "
                   << std::setw(2) << m_day << "  run " << std::setw(3) << m_run << "  " << std::setw(6)
                   << profile.Rings << " gold " << std::setw(4) << profile.KorrinRings() << " premium "
                   << std::setw(5) << profile.XP << " XP  " << text << std::endl;
    }

    void PlayRun(CasualPlayer& player, bool isEventRun) {
        ++m_run;
        const int gains = m_gains;
        isEventRun = isEventRun && player.PlayEventRun();
        if (!isEventRun) player.PlayRun();
        using enum PlayerStats::Stat;
        const auto dashes = static_cast<int>(PlayerStats::GetStat(UsedDash_Run));
        m_dashes.push_back(dashes);
        m_runSeconds += player.RunTime();
        m_runsWithoutGain = m_gains > gains ? 0 : m_runsWithoutGain + 1;
        m_mostRunsWithoutGain = std::max(m_mostRunsWithoutGain, m_runsWithoutGain);
        Report(Format("end of {6} run of {0} s and {1} m with {2} gold and {3} premium rings, {4} dashes{5}",
                      std::lround(player.RunTime()), PlayerStats::GetStat(DistanceRun_Run),
                      PlayerStats::GetStat(RingsBanked_Run), PlayerStats::GetStat(KRRCollected_Run), dashes,
                      Goals(), isEventRun ? Describe(*EventsController::LastActiveEvent()) : "a"));
        ASSERT_EQ(TakeErrors(), std::vector<std::string>{}) << "in run " << m_run;
    }

    // The player puts the device away.
    void Rest(TimeSpan time) {
        SetHidden(true);
        RunFrame();
        PassTime(time);
        SetHidden(false);
        RunFrame();
    }

    // Ends the timeline with what it amounts to.
    void Summarise() {
        m_timeline << "\nLevels, and the minutes of play at which they came:";
        for (const auto& [level, minutes] : m_levels)
            m_timeline << "  " << level << ": " << std::lround(minutes);
        const double runs = static_cast<double>(m_dashes.size());
        m_timeline << "\nRuns: " << m_dashes.size() << ", on average " << m_runSeconds / runs << " s and "
                   << std::accumulate(m_dashes.begin(), m_dashes.end(), 0) / runs << " dashes; "
                   << std::ranges::count(m_dashes, 0) << " without a dash"
                   << "\nMissions: "
                   << PlayerStats::GetStat(PlayerStats::Stat::MissionsCompleted_TotalProfile)
                   << "\nLongest time without a gain: " << m_longestWait << " minutes, "
                   << m_mostRunsWithoutGain << " runs" << std::endl;
    }

    double MinutesPlayed() const { return (Time::Real() - m_start) / 60; }

    std::ofstream m_timeline; // only open when a long play is asked for
    double m_start = 0;
    int m_day = 1;
    int m_run = 0;

private:
    struct Standing {
        int64_t Missions, Sprites, NextInboxId;
        int32_t Level, Runners, Upgrades, League;
        std::size_t Achievements;
    };

    static Standing CurrentStanding() {
        const PlayerState& profile = *PlayerState::Instance();
        Standing now{.Missions = PlayerStats::GetStat(PlayerStats::Stat::MissionsCompleted_TotalProfile),
                     .Sprites = SpriteInventory::GetNumSprites(),
                     .NextInboxId = profile.NextInboxId,
                     .Level = ProgressLadderManager::GetShownLevelForXp(profile.XP),
                     .Runners = profile.CharacterUnlocks,
                     .Upgrades = 0,
                     .League = ServerDispatchEvents::PlayerRank(),
                     .Achievements = 0};
        for (const auto& [name, state] : profile.CharacterStates) now.Upgrades += state.UpgradableLevel;
        for (const auto& [name, percent] : profile.AchievementProgress) now.Achievements += percent >= 100;
        return now;
    }

    void ReportGains(const Standing& before, const Standing& now) {
        if (now.Missions > before.Missions) ReportGain("mission completed");
        if (now.Sprites > before.Sprites) ReportGain("a companion joins");
        if (now.Level > before.Level) {
            ReportGain("LEVEL " + ToText(now.Level));
            m_levels.emplace_back(now.Level, MinutesPlayed());
        }
        if (now.Runners != before.Runners) ReportGain("NEW RUNNER");
        if (now.Upgrades > before.Upgrades) ReportGain("runner upgraded");
        if (now.League > before.League)
            ReportGain("LEAGUE " + EventsController::GetEventRankString(now.League));
        if (now.Achievements > before.Achievements) ReportGain("achievement");
        for (const InboxManager::InboxItem& item : PlayerState::Instance()->LocalInboxItems) {
            if (-item.MessageID < before.NextInboxId) continue;
            Report("prize in the inbox: " + item.GetDescriptionString() + ": " + ToText(item.RewardInteger) +
                   " " + item.ProductId);
        }
    }
    void ReportGain(std::string_view text) {
        Report(text);
        m_longestWait = std::max(m_longestWait, MinutesPlayed() - m_lastGain);
        m_lastGain = MinutesPlayed();
        ++m_gains;
    }

    // The event of the last run, with the score so far and the place.
    static std::string Describe(const Event& event) {
        int32_t place = 0, total = 0;
        event.LocalPlayerRanking(place, total);
        return Format("{0}: {1} points, place {2} of {3},", event.Title(), event.Progress(), place, total);
    }

    // The goals that the player works on, each with its progress.
    static std::string Goals() {
        std::string goals;
        for (const bool isChainA : {true, false}) {
            Mission* mission = MissionManager::Instance()->GetCurrentMission(isChainA);
            if (!mission) continue;
            mission->GetProgressFromPlayerState();
            goals += Format("; {0}: {1}/{2}", mission->Name(), mission->CalculateProgress(),
                            mission->m_NumericalTarget);
        }
        return goals;
    }

    std::optional<Standing> m_last;
    int m_gains = 0;
    double m_lastGain = 0; // in minutes of play
    double m_longestWait = 0;
    int m_runsWithoutGain = 0;
    int m_mostRunsWithoutGain = 0;
    std::vector<std::pair<int32_t, double>> m_levels;
    std::vector<int> m_dashes; // in each run
    double m_runSeconds = 0;
};

TEST_F(FirstHour, ABeginnerFindsAWayThroughAllPages) {
    Start();
    CasualPlayer player(*this, static_cast<unsigned>(GTEST_FLAG_GET(random_seed)));
    for (int run = 0; run < 2; ++run) PlayRun(player, /*isEventRun*/ false);
}

// Plays three times a quarter of an hour on each day, and writes what the player gains, and when, to
// build/first_hours_SKILL.txt. The skill 1 is a casual player, and 3 a good one.
//
//     ZEPHRUN_HOURS=15 ZEPHRUN_SKILL=3 ./test --optimised FirstHour
TEST_F(FirstHour, TimelineOfTheFirstWeeks) {
    const auto setting = [](const char* name, double otherwise) {
        const char* value = std::getenv(name);
        return ParseNumber<double>(value ? value : "").value_or(otherwise);
    };
    const double minutes = 60 * setting("ZEPHRUN_HOURS", 0);
    if (minutes == 0) GTEST_SKIP() << "only started by hand";
    const double skill = setting("ZEPHRUN_SKILL", 1);
    m_timeline.open(Format("build/first_hours_{0}.txt", skill));
    OfferDailyBonus();
    OfferEvents();
    Start();
    CasualPlayer player(*this, static_cast<unsigned>(GTEST_FLAG_GET(random_seed)));
    player.SetSkill(skill);
    m_start = Time::Real();
    for (int sitting = 1; MinutesPlayed() < minutes && !HasFatalFailure(); ++sitting) {
        for (const double end = MinutesPlayed() + 15; MinutesPlayed() < end && !HasFatalFailure();)
            PlayRun(player, /*isEventRun*/ m_run % 4 == 3);
        Rest(std::chrono::hours(sitting % 3 == 0 ? 16 : 4));
        if (sitting % 3 == 0) ++m_day;
    }
    Summarise();
}

} // namespace
