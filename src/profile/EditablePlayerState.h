#pragma once

#include "profile/PlayerState.h"

#include <span>

namespace Zephrun {

struct PlayerSnapshot;
class SpriteInstance;

// The only way to change the profile. An open PlayerStateWriter or NonCriticalPlayerStateWriter provides it.
// Changes take effect immediately. Balances are not checked, so the caller must check before spending.
class PlayerState::EditablePlayerState {
public:
    explicit EditablePlayerState(std::shared_ptr<PlayerState> playerState)
        : m_playerState(std::move(playerState)) {}

    const PlayerState& Instance() const { return *m_playerState; }
    int32_t GoldRings() const { return m_playerState->Rings; }
    int32_t KorrinRingsFree() const { return m_playerState->KorrinRingsFree; }
    int32_t KorrinRingsPurchased() const { return m_playerState->KorrinRingsPurchased; }

    void CorrectTimes(const TimeCorrection& correction) { m_playerState->CorrectTimes(correction); }
    void SetReplacedUntil(DateTime date) {
        m_playerState->ReplacedUntil = std::max(m_playerState->ReplacedUntil.value_or(date), date);
    }

    // --- Currencies and experience ---
    // A negative count subtracts.
    void AddRings(int32_t count);
    void AddFreeKorrinRings(int32_t count);
    void AddPurchasedKorrinRings(int32_t count);
    // Spends free rings before purchased ones.
    void SpendKorrinRings(int32_t count);
    // Clamps the result between 0 and the progress ladder's total XP.
    void AddXP(int32_t count);
    void SetXP(int32_t xp);
    void SetProgressLadderAnimatedXPAmount(int32_t count) {
        m_playerState->ProgressLadderAnimatedXPAmount = count;
    }
    void SetProgressLadderFirstXPAmount(int32_t count) { m_playerState->ProgressLadderFirstXPAmount = count; }
    void SetGlobalMultiplier(float amount) { m_playerState->GlobalMultiplier = amount; }
    void AddTickets(int32_t count);
    void SetTickets(int32_t count) { m_playerState->Tickets = count; }
    void SetLastTicketRefresh(DateTime date) { m_playerState->LastTicketRefresh = date; }
    // Counts a watched ticket advert. The first advert starts a new time window.
    void SetWatchedLastTicketRefresh(DateTime watchedTime);
    void ResetWatchedLastTicketRefresh(DateTime resetTime);
    void SetStat(std::string_view key, int64_t value);

    // --- Team and sprites ---
    void SetCharacterSlots(std::span<const CharacterDefines::Type, 3> slots);
    void SetCharacterState(CharacterDefines::Type character, const CharacterState& state);
    void SetCharacterUnlocks(int32_t characterUnlocks) { m_playerState->CharacterUnlocks = characterUnlocks; }
    // A slot whose index is past the end of the inventory is set to -1 (empty).
    void SetSpriteInventory(std::span<const std::shared_ptr<SpriteInstance>> inventory,
                            std::span<const int32_t> slots,
                            std::span<const PackedSpriteState> unknownSprites = {});
    void SetNumUnlockedSpriteInventorySlots(int32_t n) { m_playerState->NumUnlockedSpriteInventorySlots = n; }
    void UnlockSpriteInventorySlots(int32_t n);
    void SetSpriteSlotUnlocked(int32_t slot, bool unlocked);
    void SetLastSpriteDropRefresh(const PQTime::PQDateTime& time) {
        m_playerState->LastSpriteDropRefresh = time;
    }
    void SetTurboCharger(const PQTime::PQDateTime& aquiredTime, float additionalModifier);
    void SetLastDataSpawnedKRR(const PQTime::PQDateTime& day) { m_playerState->LastDaySpawnedKRR = day; }
    void setNumKRRCollectedToday(int32_t count) { m_playerState->NumKRRCollectedToday = count; }
    void SetBestScore(int64_t score, const PlayerSnapshot& snapshot);

    // --- Missions, tutorial, achievements ---
    void SetFTUEMission(int32_t i) { m_playerState->FTUEMission = i; }
    // These also reset the chain's progress and run count.
    void SetChainAMission(int32_t i);
    void SetChainBMission(int32_t i);
    void SetChainAMissionProgress(int32_t progress) { m_playerState->ChainAMissionProgress = progress; }
    void SetChainBMissionProgress(int32_t progress) { m_playerState->ChainBMissionProgress = progress; }
    void IncChainAMissionRuns();
    void IncChainBMissionRuns();
    void SetCompletedFTUEPhases(int32_t phases) { m_playerState->CompletedFTUEPhases = phases; }
    void SetActiveFTUEPhases(int32_t phases) { m_playerState->ActiveFTUEPhases = phases; }
    // Returns false if the action was already logged.
    bool LogFTUEActionTriggered(std::string_view name);
    void SetAchievementProgress(std::string_view name, float progress);

    // --- Inventory, inbox, events, friends ---
    void AddToInventory(std::string_view id, int32_t count);
    void AddToInbox(InboxManager::InboxItem item);
    // Throws OutOfRangeError if the index is invalid.
    void RemoveFromInbox(int32_t index);
    void IncrementNextInboxId();
    void RecordClaimedMessage(int64_t messageId);
    void RemoveClaimedMessage(int32_t index);
    void AddEnteredEvent(int32_t eventId); // ignores duplicates
    void RemoveEnteredEvent(int32_t eventId);
    void SetFirstEventPlayTime(DateTime date) { m_playerState->FirstEventPlayTime = date; }
    void AddFriendRequest(FriendRequestManager::PendingFriendRequest request);
    // Accepted and Deleted remove the request. Any other status is stored, and the request id is reset to 0.
    void ChangeFriendRequestStatus(std::string_view friendCode,
                                   FriendRequestManager::RequestStatus newStatus);

    // --- Settings ---
    void SetNotificationEnabled(NotificationManager::NotificationType type, bool on);
    void SetInGameNotificationPromptShown(bool shown) {
        m_playerState->InGameNotificationPromptShown = shown;
    }
    void SetDeviceNotificationPromptShown(bool shown) {
        m_playerState->DeviceNotificationPromptShown = shown;
    }
    void SetMusicVolume(float volume) { m_playerState->MusicVolume = volume; }
    void SetSFXVolume(float volume) { m_playerState->SFXVolume = volume; }
    void SetPlayersAge(int32_t age);
    void SetPlayersAgeRange(int32_t min, int32_t max);
    // Also takes over the date on which the age was entered.
    void TakeAge(const PlayerState& other);

    // --- VIP, offers, dialogs and flags ---
    void SetVipSubscriptionDate(DateTime date) { m_playerState->VipSubscriptionDate = date; }
    void SetVipDurationHours(int32_t hours) { m_playerState->VipDurationHours = hours; }
    void IncrementVipPurchases();
    // Returns false if the profile lists the payment already.
    bool RecordPayment(const std::string& transactionId, const std::string& productId) {
        return m_playerState->Payments.emplace(transactionId, productId).second;
    }
    void ResetVipUpsellEventDate(DateTime date);
    void IncrementVipUpsellEventCounter();
    void ResetVipUpsellDailyDate(DateTime date);
    void IncrementVipUpsellDailyCounter();
    void SetTargettedOfferImpressionID(int32_t id) { m_playerState->TargettedOfferImpressionID = id; }
    void SetTargettedOfferPurchaseID(int32_t id) { m_playerState->TargettedOfferPurchaseID = id; }
    void SetCurrentTargettedOffer(std::optional<std::string> productId) {
        m_playerState->CurrentTargettedOffer = std::move(productId);
    }
    void IncreaseTargettedOfferImpressionHistory(std::string_view key);
    void IncreaseTargettedOfferPurchaseHistory(std::string_view key);
    void ResetTargettedOfferImpressionHistory() { m_playerState->TargettedOfferImpressionHistory.clear(); }
    void ResetTargettedOfferPurchaseHistory() { m_playerState->TargettedOfferPurchaseHistory.clear(); }
    void SetDialogManagerProperty(std::string_view key, std::string value);
    void IncreaseDemoViewedCount();
    void ResetDemoViewedCount() { m_playerState->DemoViewedCount = 0; }
    void UpdateLastDemoViewedDateToUtcNow() { m_playerState->LastDemoViewedDate = PQTime::GetCurrentTime(); }
    void SetAppRated(std::string version);
    void MarkFacebookLoginRewardAsReceived() { m_playerState->FacebookLoginRewarded = true; }
    void SetShowStorePricesMigrationDialog(bool show) {
        m_playerState->ShowStorePricesMigrationDialog = show;
    }
    void SetLastClaimDetails(int32_t claimDay, const PQTime::PQDateTime& dateTime);

private:
    // A writer keeps editing the profile that was live when it opened, even if that profile is replaced.
    std::shared_ptr<PlayerState> m_playerState;
};

} // namespace Zephrun
