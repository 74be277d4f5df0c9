#pragma once

#include "core/systems/MonoSingleton.h"
#include "core/time/PQTime.h"

namespace Zephrun {

class DailyLoginBonus;
class PlayerState;
class PlayerStateWriter;

// Pays a prize for each day (in UTC) on which the player opens the game. The days form a calendar that starts
// again after its last day. A missed day does not reset it.
class DailyLoginBonusManager : public MonoSingleton<DailyLoginBonusManager> {
    REFLECTED
public:
    enum class ClaimStatus : int32_t { claimed = 0, unlocked_claim = 1, locked_claim = 2 };

    // Each DailyLoginBonus calls this when it starts.
    void Add(DailyLoginBonus& bonus);

    // Opens the dialog with the calendar if today's prize is waiting, after any dialogs that are still open.
    // Returns whether it is waiting.
    bool TryShowDailyLoginBonusScreen() const;
    // Sends the prizes of the next day to the inbox, unless today's were claimed already.
    void ClaimBonuses();

    // --- The calendar. Days count from 1. ---

    int32_t GetNumDays() const { return static_cast<int32_t>(m_dailyLoginBonuses.size()); }
    ClaimStatus GetClaimStatus(int32_t claimDay) const;
    // Returns nothing for a day that is not in the calendar.
    std::vector<std::string> GetRewardProductIdsForDay(int32_t claimDay) const;
    // The quantity of each day's first prize.
    std::vector<int32_t> GetDailyPrizeTotals() const;

    // Tells the player that the bonus needs a connection to the server.
    static void WarnAboutUntrustedTime();
    // Makes today's prize available again. For developers.
    void Debug_FakeLoginYesterday();

protected:
    void OnStart() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter& writer);
    void Event_GameTimeCorrected(const TimeCorrection& correction);
    void Event_PlayerStateLoadComplete(const PlayerState& state);
    Routine WaitForServer();
    Routine DecideOnceTimeIsTrusted();
    // Decides whether today's prize is waiting.
    void UpdateTrustedClaimDay();
    void Sort();

    PQTime::PQDateTime m_bootTime; // the day for which the last decision was made
    bool m_bootTimeValid = false;
    bool m_playerStateValid = false;
    std::vector<Ref<DailyLoginBonus>> m_dailyLoginBonuses; // in the order of the calendar
    bool m_bonusClaimedToday = true;                       // also until the first decision
};

} // namespace Zephrun
