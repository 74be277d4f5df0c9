#include "platform/text/Format.h"
#include "platform/text/Parse.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStats.h"
#include "profile/SpriteInventory.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "tests/CasualPlayer.h"
#include "tests/GameTest.h"

#include <fstream>
#include <iomanip>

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
        m_timeline << std::fixed << std::setprecision(1) << std::setw(5) << (Time::Real() - m_start) / 60
                   << " min  run " << std::setw(2) << m_run << "  " << std::setw(6) << profile.Rings
                   << " gold " << std::setw(4) << profile.KorrinRings() << " premium " << std::setw(5)
                   << profile.XP << " XP  " << text << std::endl;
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

    std::ofstream m_timeline; // only open when a long play is asked for
    double m_start = 0;
    int m_run = 0;

private:
    struct Standing {
        int64_t Missions, Sprites, NextInboxId;
        int32_t Level, Runners, Upgrades;
        std::size_t Achievements;
    };

    static Standing CurrentStanding() {
        const PlayerState& profile = *PlayerState::Instance();
        Standing now{.Missions = PlayerStats::GetStat(PlayerStats::Stat::MissionsCompleted_TotalProfile),
                     .Sprites = SpriteInventory::GetNumSprites(),
                     .NextInboxId = profile.NextInboxId,
                     .Level = profile.GetXPLevel(),
                     .Runners = profile.CharacterUnlocks,
                     .Upgrades = 0,
                     .Achievements = 0};
        for (const auto& [name, state] : profile.CharacterStates) now.Upgrades += state.UpgradableLevel;
        for (const auto& [name, percent] : profile.AchievementProgress) now.Achievements += percent >= 100;
        return now;
    }

    void ReportGains(const Standing& before, const Standing& now) {
        if (now.Missions > before.Missions) Report("mission completed");
        if (now.Sprites > before.Sprites) Report("a companion joins");
        if (now.Level > before.Level) Report("LEVEL " + ToText(now.Level + 1));
        if (now.Runners != before.Runners) Report("NEW RUNNER");
        if (now.Upgrades > before.Upgrades) Report("runner upgraded");
        if (now.Achievements > before.Achievements) Report("achievement");
        for (const InboxManager::InboxItem& item : PlayerState::Instance()->LocalInboxItems) {
            if (-item.MessageID < before.NextInboxId) continue;
            Report("prize in the inbox: " + item.GetDescriptionString() + ": " + ToText(item.RewardInteger) +
                   " " + item.ProductId);
        }
    }

    std::optional<Standing> m_last;
};

// ZEPHRUN_HOUR=1 ./test --optimised FirstHour plays for an hour and writes what the player gains, and when,
// to build/first_hour.txt. ZEPHRUN_HOUR=0.5 is half an hour.
TEST_F(FirstHour, ABeginnerFindsAWayThroughAllPages) {
    const char* hours = std::getenv("ZEPHRUN_HOUR");
    const double seconds = 3600 * ParseNumber<double>(hours ? hours : "").value_or(0);
    if (seconds > 0) m_timeline.open("build/first_hour.txt");
    Start();
    CasualPlayer player(*this, static_cast<unsigned>(GTEST_FLAG_GET(random_seed)));
    m_start = Time::Real();
    while ((m_run < 2 || Time::Real() < m_start + seconds) && !HasFatalFailure()) {
        ++m_run;
        player.PlayRun();
        using enum PlayerStats::Stat;
        Report(Format("end of a run of {0} s and {1} m with {2} gold and {3} premium rings{4}",
                      std::lround(player.RunTime()), PlayerStats::GetStat(DistanceRun_Run),
                      PlayerStats::GetStat(RingsBanked_Run), PlayerStats::GetStat(KRRCollected_Run),
                      Goals()));
        ASSERT_EQ(TakeErrors(), std::vector<std::string>{}) << "in run " << m_run;
    }
}

} // namespace
