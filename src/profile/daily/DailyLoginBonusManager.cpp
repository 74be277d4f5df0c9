#include "profile/daily/DailyLoginBonusManager.h"

#include "core/events/PQEventDispatch.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/daily/DailyLoginBonus.h"
#include "profile/inbox/InboxManager.h"
#include "profile/prizes/Reward.h"
#include "server/ServerDispatch.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(DailyLoginBonusManager, MonoSingleton<DailyLoginBonusManager>, Event_PlayerStateCreated,
         Event_PlayerStateLoadComplete, Event_GameTimeCorrected)

namespace {

PQTime::PQDateTime OneDayBefore(PQTime::PQDateTime time) {
    time.CurrentTime = time.CurrentTime - std::chrono::days(1);
    return time;
}

} // namespace

void DailyLoginBonusManager::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateCreated, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
    // After the profile's own times.
    PQEventDispatch::RegisterInterest(EventNames::GameTimeCorrected, this, PQEventDispatch::Priority::Low);
    StartRoutine(WaitForServer());
}

void DailyLoginBonusManager::Add(DailyLoginBonus& bonus) {
    m_dailyLoginBonuses.emplace_back(&bonus);
    Sort();
}

void DailyLoginBonusManager::Sort() {
    std::ranges::stable_sort(m_dailyLoginBonuses, {}, [](const auto& bonus) { return bonus->Order(); });
}

// --- Is today's prize waiting? ---

Routine DailyLoginBonusManager::WaitForServer() {
    while (!PQTime::ServerContacted()) co_await NextFrame();
    m_bootTime = PQTime::GetCurrentTime();
    m_bootTimeValid = true;
    UpdateTrustedClaimDay();
}

// Yesterday, so that a new player's first prize is available at once.
void DailyLoginBonusManager::Event_PlayerStateCreated(PlayerStateWriter& writer) {
    m_bootTime = PQTime::GetCurrentTime();
    writer.PlayerState.SetLastClaimDetails(0, OneDayBefore(m_bootTime));
}

void DailyLoginBonusManager::Event_PlayerStateLoadComplete(const PlayerState&) {
    m_playerStateValid = true;
    UpdateTrustedClaimDay();
}

void DailyLoginBonusManager::Event_GameTimeCorrected(const TimeCorrection&) { UpdateTrustedClaimDay(); }

void DailyLoginBonusManager::UpdateTrustedClaimDay() {
    m_bonusClaimedToday = true;
    const PlayerState* profile = PlayerState::Instance();
    if (!m_bootTimeValid || !m_playerStateValid || !profile) return;
    // A profile can also be loaded long after the start. Comparing a claim that was made after midnight with
    // the day of the start would offer the next prize on the same day.
    if (PQTime::IsTrustedTime()) m_bootTime = PQTime::GetCurrentTime();

    const PQTime::PQDateTime& lastClaim = profile->LastClaimDate;
    if (m_bootTime.IsTrustedTime || lastClaim.IsTrustedTime) {
        m_bonusClaimedToday = m_bootTime.CurrentTime.Day() == lastClaim.CurrentTime.Day();
        return;
    }
    ServerDispatch::EnsureConnectionNotifyUser();
    StartRoutine(DecideOnceTimeIsTrusted());
}

Routine DailyLoginBonusManager::DecideOnceTimeIsTrusted() {
    while (!PQTime::IsTrustedTime()) co_await NextFrame();
    UpdateTrustedClaimDay();
}

bool DailyLoginBonusManager::TryShowDailyLoginBonusScreen() const {
    if (m_bonusClaimedToday ||
        !FTUEManager::IsPhaseComplete(FTUEManager::Phase::FTUE_Run_With_Second_Character))
        return false;
    // The calendar must not cover another dialog: the announcement of a new level would lose its content.
    DialogSystem& dialogs = *DialogSystem::Instance();
    if (!dialogs.IsPageOpen(DialogPageIdentifier::daily_login_bonus))
        dialogs.EnqueuePage(DialogPageIdentifier::daily_login_bonus);
    return true;
}

// --- The calendar ---

// One transaction records the prizes together with the claim, so that a game that is killed in between
// neither loses them nor pays them again.
void DailyLoginBonusManager::ClaimBonuses() {
    if (std::exchange(m_bonusClaimedToday, true)) return;
    const int32_t day = PlayerState::Instance()->LastClaimedDay;
    PlayerStateWriter writer("DailyLoginBonusClaimBonus");
    writer.PlayerState.SetLastClaimDetails(day < GetNumDays() - 1 ? day + 1 : 0, PQTime::GetCurrentTime());
    // An update may have shortened the calendar. A day after its end pays nothing.
    if (day >= 0 && day < GetNumDays()) {
        for (const Ref<Reward>& reward : m_dailyLoginBonuses[day]->Rewards()) {
            InboxManager::AddItem(LanguageStringIdentifier::INBOX_DAILY_PRIZE,
                                  LanguageStringIdentifier::INBOX_DAILY_LOGIN, reward->ProductID(),
                                  reward->RewardInteger(), writer);
        }
    }
    writer.Dispose();
}

DailyLoginBonusManager::ClaimStatus DailyLoginBonusManager::GetClaimStatus(int32_t claimDay) const {
    const PlayerState* profile = PlayerState::Instance();
    const int32_t claimedDays = profile ? profile->LastClaimedDay : 0;
    if (claimedDays >= claimDay) return ClaimStatus::claimed;
    return claimedDays == claimDay - 1 ? ClaimStatus::unlocked_claim : ClaimStatus::locked_claim;
}

std::vector<std::string> DailyLoginBonusManager::GetRewardProductIdsForDay(int32_t claimDay) const {
    std::vector<std::string> products;
    if (claimDay < 1 || claimDay > GetNumDays()) return products;
    for (const Ref<Reward>& reward : m_dailyLoginBonuses[claimDay - 1]->Rewards())
        products.push_back(reward->ProductID());
    return products;
}

std::vector<int32_t> DailyLoginBonusManager::GetDailyPrizeTotals() const {
    std::vector<int32_t> totals;
    for (const Ref<DailyLoginBonus>& day : m_dailyLoginBonuses)
        totals.push_back(day->Rewards().empty() ? 0 : day->Rewards().front()->RewardInteger());
    return totals;
}

// --- Messages and developer tools ---

void DailyLoginBonusManager::WarnAboutUntrustedTime() {
    DialogGeneralInformationHelper::ShowMessage(LanguageStringIdentifier::TRUSTED_TIME_TITLE,
                                                LanguageStringIdentifier::TRUSTED_TIME_INFO, false);
}

void DailyLoginBonusManager::Debug_FakeLoginYesterday() {
    PlayerStateWriter writer("DailyLoginBonusFakeLogin");
    writer.PlayerState.SetLastClaimDetails(PlayerState::Instance()->LastClaimedDay, OneDayBefore(m_bootTime));
    writer.Dispose();
    m_bonusClaimedToday = false;
}

} // namespace Zephrun
