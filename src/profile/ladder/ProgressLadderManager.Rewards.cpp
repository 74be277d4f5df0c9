/*
 * Pays the rewards of newly reached ladder levels and then announces them in dialogs. The profile
 * keeps the XP amount up to which progress was handled, and payment starts at the level after that
 * mark. While the levels are paid in one transaction, each reward adds its announcement to a
 * shared queue, where a multiplier and a prize box of one level are merged. The queue is turned
 * into dialogs once the transaction is closed.
 */
#include "profile/ladder/ProgressLadderManager.h"
#include "analytics/Telemetry.h"
#include "analytics/TrackingEvent.h"
#include "core/events/PQEventDispatch.h"
#include "core/values/Saturating.h"
#include "profile/PlayerStateWriter.h"
#include "profile/ladder/FeatureUnlockManager.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {
namespace {

using AnnouncedReward = LevelUpInterstitialDialog::InterstitialRewardType;

constexpr std::string_view ladderTransaction = "Progress Ladder Level Up";

// A multiplier is neither a product nor an item that the player can look at.
bool ShouldNotify(const ProgressLadderReward& reward) {
    using enum ProgressLadderManager::RewardType;
    return reward.m_rewardType == PrizeBox || reward.m_rewardType == Feature ||
           reward.m_rewardType == CharacterAvailability;
}

} // namespace

// --- Paying ---

void ProgressLadderManager::ProgressLevelAchieved(int32_t lastProgressAmountAnimated, int32_t previousLevel,
                                                  int32_t newLevel) {
    // Announcements that an earlier call left in the queue are dropped.
    interstitialList.clear();
    const PlayerState& profile = *PlayerState::Instance();
    // Copied before the writer raises the mark, because the loop below has to start from the old
    // value.
    const int32_t paidXp = profile.ProgressLadderAnimatedXPAmount;
    // The limits to the profile's own XP and level keep an animation that ran too far from raising
    // the mark or paying levels beyond what the player has.
    const int32_t shownXp = std::min(lastProgressAmountAnimated, profile.XP);
    const int32_t lastLevel = std::min(newLevel, profile.GetXPLevel());
    {
        // The rewards and the mark that they were paid are one transaction. It is recorded even if one of the
        // steps throws.
        PlayerStateWriter writer{std::string(ladderTransaction)};
        // The mark never moves back, or the next call would start from levels that were already
        // paid. With 500 paid and 450 shown it stays at 500.
        writer.PlayerState.SetProgressLadderAnimatedXPAmount(std::max(paidXp, shownXp));
        // Set before the levels are paid, because their telemetry reports it.
        const float multiplier = GetGlobalMultiplierForLevel(profile.GetXPLevel());
        // The multiplier is only ever raised here, so a higher one that the profile already has is
        // kept.
        if (profile.GlobalMultiplier < multiplier) writer.PlayerState.SetGlobalMultiplier(multiplier);
        // If the old mark lies in level 3 and the last level is 5, levels 4 and 5 are paid. If the
        // mark already lies in the last level, none is.
        for (int32_t level = GetLevelForXp(paidXp) + 1; level <= lastLevel; ++level)
            PayLevel(writer, previousLevel, level);
        PQEventDispatch::GenerateEvent(EventNames::OnIncreaseXPLevel);
        writer.Dispose();
    }
    ShowRewardInterstitials();
}

void ProgressLadderManager::PayLevel(PlayerStateWriter& writer, int32_t previousLevel, int32_t level) {
    // The three lists run in parallel: the same position in each describes the same reward. The
    // level is used directly as an index, so it must lie within the ladder's list.
    std::vector<std::string> rewardIds;
    std::vector<float> quantities;
    std::vector<bool> shouldNotify;
    for (const ProgressLadderReward& reward :
         m_progressLadderItemList[static_cast<size_t>(level)].m_levelRewardList) {
        rewardIds.push_back(reward.m_rewardIdentifier);
        quantities.push_back(reward.m_rewardQuantity);
        shouldNotify.push_back(ShouldNotify(reward));
        RewardItem(writer, reward, level);
    }
    Telemetry::A27_PlayerLevelUp(previousLevel, level, rewardIds, quantities, shouldNotify);
    // Levels count from 0 in the code and from 1 in this event, so level 4 is sent as "5".
    TrackingEvent::Send("af_level_achieved",
                        {{"af_level", ToText(level + 1)}, {"af_score", ToText(PlayerState::Instance()->XP)}});
    PQEventDispatch::GenerateEvent(EventNames::OnIncreaseXPLevel);
}

void ProgressLadderManager::RewardItem(PlayerStateWriter& writer, const ProgressLadderReward& reward,
                                       int32_t level) {
    // A disabled reward is neither granted nor announced, and the benefit event at the end is
    // skipped too.
    if (reward.m_disabledByMigration) return;
    // A quantity too large for the integer becomes the nearest limit instead of an undefined
    // conversion.
    const auto quantity = SaturatingCast<int32_t>(reward.m_rewardQuantity);
    switch (reward.m_rewardType) {
    case RewardType::None:
        break;
    case RewardType::MultiplierUpgrade:
        // Only announces the upgrade. ProgressLevelAchieved() has already set the multiplier
        // itself.
        QueuePrize(reward, level);
        break;
    case RewardType::PrizeBox:
        // The box goes to the inbox through the open writer, so it is recorded together with the
        // mark that its level was paid.
        InboxManager::AddItem(LanguageStringIdentifier::INBOX_PROGRESS_TITLE,
                              LanguageStringIdentifier::INBOX_PROGRESS_PRIZE, reward.m_rewardIdentifier,
                              quantity, writer);
        QueuePrize(reward, level);
        break;
    case RewardType::Feature:
        // Opening the feature is the reward. One that was already open gives false and gets no
        // dialog.
        if (FeatureUnlockManager::TriggerUnlockForLevel(writer, level)) {
            interstitialList.push_back({.type = AnnouncedReward::Feature,
                                        .level = level,
                                        .characterName = reward.m_featureInfo->m_name,
                                        .showMeTargetPage = reward.m_featureInfo->m_showMeTargetPage});
        }
        break;
    case RewardType::CharacterAvailability:
        // This case only prepares a dialog and changes nothing in the profile. Without character
        // data there is no dialog.
        if (const TeamSwapCharacterInformation* character = reward.m_characterInfo.Get()) {
            interstitialList.push_back(
                {.type = AnnouncedReward::Character,
                 .level = level,
                 .characterName = PQLanguage::GetText(character->Name()),
                 .characterShortAbility = PQLanguage::GetText(character->AbilityDescription()),
                 .characterLongAbility = PQLanguage::GetText(character->AbilityShortDescription()),
                 .characterType = character->Character(),
                 .characterPrizeboxImage = character->m_characterImage});
        }
        break;
    }
    if (!ShouldNotify(reward)) return;
    // Identifiers that are not in the catalogue have no product to report and are passed over.
    if (const VendorProduct* product = Vendor::GetProduct(reward.m_rewardIdentifier))
        Telemetry::A2_BenefitGranted(*product, quantity, nullptr, ProvideContentSource::Reward,
                                     "LevelUpReward");
}

void ProgressLadderManager::UpdateLastProgressSeen(int32_t lastXpAnimated) {
    const PlayerState& profile = *PlayerState::Instance();
    const int32_t paidXp = profile.ProgressLadderAnimatedXPAmount;
    const int32_t shownXp = std::min(lastXpAnimated, profile.XP);
    // Moves the mark only within the current level. If the next level starts at 200, a mark of 100
    // can move to 150. With 220 shown it stays at 100, because otherwise ProgressLevelAchieved()
    // would start behind the new level and never pay it.
    if (shownXp <= paidXp || GetLevelForXp(shownXp) != GetLevelForXp(paidXp)) return;
    PlayerStateWriter writer{std::string(ladderTransaction)};
    writer.PlayerState.SetProgressLadderAnimatedXPAmount(shownXp);
    writer.Dispose();
}

// --- Announcing ---

std::optional<ProgressLadderManager::DisplayInfo> ProgressLadderManager::TakeQueued(AnnouncedReward type,
                                                                                    int32_t level) {
    // The entry is taken out of the queue, so that QueuePrize() can complete it and put it back
    // without a duplicate.
    const auto found = std::ranges::find_if(interstitialList, [&](const DisplayInfo& entry) {
        return entry.type == type && entry.level == level;
    });
    if (found == interstitialList.end()) return {};
    DisplayInfo entry = std::move(*found);
    interstitialList.erase(found);
    return entry;
}

// A multiplier and a prize box of the same level share one dialog.
void ProgressLadderManager::QueuePrize(const ProgressLadderReward& reward, int32_t level) {
    const bool isBox = reward.m_rewardType == RewardType::PrizeBox;
    const auto type = isBox ? AnnouncedReward::PrizeBox : AnnouncedReward::MultiplierUpgrade;
    const auto otherType = isBox ? AnnouncedReward::MultiplierUpgrade : AnnouncedReward::PrizeBox;
    // Works in either order of the rewards. If the multiplier of level 4 is queued and a box of
    // level 4 follows, the entry is taken out, gets the box's text and image and returns as a
    // Combo. A second box of that level finds no plain multiplier any more and gets its own
    // dialog.
    std::optional<DisplayInfo> other = TakeQueued(otherType, level);
    DisplayInfo entry = other ? std::move(*other) : DisplayInfo{.level = level};
    // `other` still counts as filled after the move above, since moving out the contents does not
    // reset an optional.
    entry.type = other ? AnnouncedReward::Combo : type;
    if (isBox) {
        entry.prizeboxText = reward.m_text;
        entry.characterPrizeboxImage = reward.m_rewardImage;
    } else {
        entry.multiplierText = reward.m_text;
    }
    interstitialList.push_back(std::move(entry));
}

void ProgressLadderManager::ShowRewardInterstitials() {
    while (const std::optional<DisplayInfo> next = DeQueueInterstitialInfo()) {
        DialogSystem::Instance()->EnqueuePage(DialogPageIdentifier::level_up_interstitial, Value::Of(*next));
        // Stops after a dialog with a multiplier. The entries behind it stay in the queue for a
        // later call.
        if (next->HasMultiplier()) return;
    }
}

std::optional<ProgressLadderManager::DisplayInfo> ProgressLadderManager::DeQueueInterstitialInfo() {
    if (interstitialList.empty()) return {};
    // Features and characters lead away from the page, so they are announced last.
    auto next = std::ranges::find_if(interstitialList, [](const DisplayInfo& entry) {
        return entry.type != AnnouncedReward::Feature && entry.type != AnnouncedReward::Character;
    });
    // Only features and characters are left, so the oldest goes first. From a queue of feature,
    // box and character the order is box, feature, character. The list is not empty here, so
    // begin() refers to an entry.
    if (next == interstitialList.end()) next = interstitialList.begin();
    DisplayInfo entry = std::move(*next);
    interstitialList.erase(next);
    return entry;
}

} // namespace Zephrun
