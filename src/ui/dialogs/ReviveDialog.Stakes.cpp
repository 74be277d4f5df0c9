// What the player loses by giving up.

#include "ui/dialogs/ReviveDialog.h"

#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "profile/prizes/PrizeManager.h"
#include "profile/prizes/Reward.h"
#include "screens/events/RankingEventEntry.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/events/Event.h"
#include "store/events/EventsController.h"

namespace Zephrun {

// Chooses one thing to show: an enrolled event comes first, then the better of the two current
// missions, then a general motivation without a prize. The defaults are written first because the
// paths below replace only some of them.
void ReviveDialog::FillStakes() {
    Heading = "Heading Text";
    Goal = "Goal Text";
    ProgressFactor = 0.5f;
    ProgressPercentString = "50%";
    // ShowPrize changes only the container it is given, so one left over from an earlier showing
    // has to be hidden here.
    for (const char* container : {"MissionContainer", "ProgressEventContainer", "RankingEventContainer"})
        SetShown(container, false);

    const std::shared_ptr<Event> event =
        EventsController::HasEnrolledEvent() ? EventsController::LastActiveEvent() : nullptr;
    if (event) return FillEvent(*event);
    const MissionManager& missions = *MissionManager::Instance();
    if (Mission* mission = ChooseMission(missions.GetCurrentMission(true), missions.GetCurrentMission(false)))
        return FillMission(*mission);
    Heading = MotivationFor(0);
    ShowPrize({}, {}, 0);
}

void ReviveDialog::FillEvent(Event& event) {
    const float percentage = event.PercentageComplete();
    ProgressPercentString = Format("{0:F0}%", percentage);
    // The text uses percent and the bar a fraction: 45 gives "45%" and 0.45.
    ProgressFactor = percentage / 100;
    Title = event.Title();
    Goal = event.Info();
    // Title, goal and progress are common to all events; only the heading and the prize differ for
    // a ranking.
    if (event.EventClassification() == EventDefinition::Classification::Ranking)
        return FillRankingEvent(event);

    Heading = MotivationFor(percentage);
    std::string prize;
    int32_t quantity = 0;
    // Shows the last progress reward, the one at index 3 of 4. Without a reward the product id
    // stays empty, and ShowPrize hides the container.
    if (const EventReward* reward = event.GetProgressReward(event.GetNumProgressRewards() - 1))
        reward->GetTopPrize(prize, quantity);
    ShowPrize(prize, "ProgressEventContainer", quantity);
}

void ReviveDialog::FillRankingEvent(Event& event) {
    const int64_t score = event.Progress();
    // A place in a ranking is not a percentage, so the heading is the one for no progress.
    Heading = MotivationFor(0);
    Score = Format(PQLanguage::GetText(LanguageStringIdentifier::LABEL_REVIVE_YOUR_SCORE), score);
    std::string prize;
    int32_t quantity = 0;
    // The reward for first place is the default. It stays unless a next better reward is found
    // below.
    if (const EventReward* first = event.GetRankingReward(0)) first->GetTopPrize(prize, quantity);

    int32_t rank = 0;
    int32_t players = 0;
    event.LocalPlayerRanking(rank, players);
    // The leaderboard does not know this run yet.
    if (rank <= 0 || event.GetUserScore(rank - 1) < score) {
        // An estimate of 0 or less means no usable rank, and the previous value is kept.
        if (const int32_t estimate = event.EstimateRank(score); estimate > 0) rank = estimate;
    }
    Object* banner = GetNamedReference("FriendBanner");
    auto* entry = banner ? banner->Get<RankingEventEntry>() : nullptr;
    if (entry) {
        // Ranks 1 and 2 hide the banner, and so does an unknown rank of 0.
        banner->SetActive(rank >= 3);
        if (rank >= 3) {
            // Shows the last player who earns the next better reward.
            const EventReward* better = event.GetRankingReward(event.CalcRewardIndexFromRank(rank - 1) - 1);
            if (better) better->GetTopPrize(prize, quantity);
            // Thresholds are ranks counted from 1 and rows count from 0, so a reward for the top
            // 10 shows row 9. Without a better reward, row 0 is shown, which matches the default
            // prize.
            entry->RefreshLayout(&event, nullptr, better ? better->Threshold() - 1 : 0, 0);
        }
    }
    ShowPrize(prize, "RankingEventContainer", quantity);
}

void ReviveDialog::FillMission(Mission& mission) {
    ProgressFactor = mission.CalculateProgressFactor();
    // The thresholds and the heading work in percent, so a factor of 0.6 becomes 60 here.
    const float percentage = ProgressFactor * 100;
    Goal = mission.Description();
    ProgressPercentString = Format("{0:F0}%", percentage);
    Heading = MotivationFor(percentage);
    const auto* reward = mission.Get<Reward>();
    if (!reward) return SetShown("MissionContainer", m_showPrizeImage);
    ShowPrize(reward->ProductID(), "MissionContainer", reward->RewardInteger());
}

// An empty product id means that there is no prize: the container is then hidden. A prize without
// a name shows its quantity instead.
void ReviveDialog::ShowPrize(const std::string& productId, std::string_view container, int32_t quantity) {
    PrizeImage = PrizeManager::FindPicture(productId);
    PrizeName = PrizeManager::ProductIdToPrizeText(productId);
    if (PrizeName.empty()) PrizeName = ToText(quantity, ","); // only prize boxes have a name
    m_showPrizeImage = !productId.empty();
    SetShown(container, m_showPrizeImage);
}

// Tests from the top down, because a high percentage also passes the lower thresholds. The high
// threshold must not be below the low one, or the middle text could not be reached.
std::string ReviveDialog::MotivationFor(float percentage) const {
    using enum LanguageStringIdentifier;
    return PQLanguage::GetText(percentage >= 100 ? MESSAGE_REVIVE_MOTIVATION_COMPLETE
                               : percentage >= m_missionPriorityThresholdHigh ? MESSAGE_REVIVE_MOTIVATION_1
                               : percentage >= m_missionPriorityThresholdLow  ? MESSAGE_REVIVE_MOTIVATION_2
                                                                              : MESSAGE_REVIVE_MOTIVATION_3);
}

// When both missions are complete the result is null, and FillStakes shows the general motivation.
Mission* ReviveDialog::ChooseMission(Mission* chainA, Mission* chainB) const {
    if (!chainA || !chainB) return chainA ? chainA : chainB;
    if (chainA->m_Complete) return chainB->m_Complete ? nullptr : chainB;
    if (chainB->m_Complete) return chainA;
    // Pairs compare the priority first and the progress only when priorities are equal. If both
    // are equal, chainB wins.
    const auto rank = [this](Mission& mission) {
        return std::pair(PriorityOf(mission), mission.CalculateProgressFactor());
    };
    return rank(*chainA) > rank(*chainB) ? chainA : chainB;
}

// Each threshold passed is worth 2 points and a mission for one run 1 point, so that bonus never
// outweighs a threshold. With thresholds of 30 and 70, for example, a one-run mission at 50% gets
// 3, and another mission at 80% gets 4.
int ReviveDialog::PriorityOf(Mission& mission) const {
    const float percentage = mission.CalculateProgressFactor() * 100;
    return (percentage >= m_missionPriorityThresholdHigh ? 2 : 0) +
           (percentage >= m_missionPriorityThresholdLow ? 2 : 0) + (mission.m_InOneRun ? 1 : 0);
}

} // namespace Zephrun
