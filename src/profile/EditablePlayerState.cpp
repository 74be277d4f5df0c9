#include "profile/EditablePlayerState.h"

#include "content/sprites/SpriteInstance.h"
#include "core/flags/BitFlags32.h"
#include "core/values/Wrapping.h"
#include "platform/Errors.h"
#include "platform/text/Format.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "server/records/TransactionAttachments.h"

namespace Zephrun {

namespace {

using EditablePlayerState = PlayerState::EditablePlayerState;

template <class T>
void Add(T& value, std::type_identity_t<T> count) {
    value = WrappingAdd(value, count);
}

template <class T>
T& Entry(TextMap<T>& map, std::string_view key) {
    const auto found = map.find(key);
    return found == map.end() ? map[std::string(key)] : found->second;
}

template <class T>
void RemoveAt(std::vector<T>& list, int32_t index) {
    if (index < 0 || index >= std::ssize(list))
        throw OutOfRangeError(
            Format("Cannot remove index {0} from a list of {1} entries", index, list.size()));
    list.erase(list.begin() + index);
}

} // namespace

// --- Currencies and experience ---

void EditablePlayerState::AddRings(int32_t count) { Add(m_playerState->Rings, count); }
void EditablePlayerState::AddFreeKorrinRings(int32_t count) { Add(m_playerState->KorrinRingsFree, count); }
void EditablePlayerState::AddPurchasedKorrinRings(int32_t count) {
    Add(m_playerState->KorrinRingsPurchased, count);
}

void EditablePlayerState::SpendKorrinRings(int32_t count) {
    const int32_t free = std::min(count, m_playerState->KorrinRingsFree);
    Add(m_playerState->KorrinRingsFree, WrappingSubtract(0, free));
    const int32_t rest = WrappingSubtract(count, free);
    if (rest > 0) Add(m_playerState->KorrinRingsPurchased, -rest);
}

void EditablePlayerState::AddXP(int32_t count) {
    const int64_t xp = int64_t{m_playerState->XP} + count;
    m_playerState->XP = static_cast<int32_t>(std::clamp<int64_t>(xp, 0, ProgressLadderManager::GetMaxXP()));
}

void EditablePlayerState::SetXP(int32_t xp) {
    m_playerState->XP = std::min(xp, ProgressLadderManager::GetMaxXP());
}

void EditablePlayerState::AddTickets(int32_t count) { Add(m_playerState->Tickets, count); }

void EditablePlayerState::SetWatchedLastTicketRefresh(DateTime watchedTime) {
    if (m_playerState->NumTicketAdsUsed == 0) m_playerState->LastWatchedTicketAd = watchedTime;
    Add(m_playerState->NumTicketAdsUsed, 1);
}

void EditablePlayerState::ResetWatchedLastTicketRefresh(DateTime resetTime) {
    m_playerState->NumTicketAdsUsed = 0;
    m_playerState->LastWatchedTicketAd = resetTime;
}

void EditablePlayerState::SetStat(std::string_view key, int64_t value) {
    Entry(m_playerState->Stats, key) = value;
}

// --- Team and sprites ---

void EditablePlayerState::SetCharacterSlots(std::span<const CharacterDefines::Type, 3> slots) {
    std::ranges::transform(slots, m_playerState->CharacterSlots.begin(),
                           [](CharacterDefines::Type character) { return static_cast<int32_t>(character); });
}

void EditablePlayerState::SetCharacterState(CharacterDefines::Type character, const CharacterState& state) {
    Entry(m_playerState->CharacterStates, EnumName(character)) = state;
}

void EditablePlayerState::SetSpriteInventory(std::span<const std::shared_ptr<SpriteInstance>> inventory,
                                             std::span<const int32_t> slots,
                                             std::span<const PackedSpriteState> unknownSprites) {
    std::vector<PackedSpriteState>& stored = m_playerState->SpriteInventoryState;
    stored.clear();
    for (const std::shared_ptr<SpriteInstance>& sprite : inventory)
        stored.push_back({sprite->Parent().Definition(), sprite->PackData()});
    stored.insert(stored.end(), unknownSprites.begin(), unknownSprites.end());
    const auto count = static_cast<int32_t>(stored.size());
    std::ranges::transform(slots.first(std::min(slots.size(), m_playerState->SpriteSlots.size())),
                           m_playerState->SpriteSlots.begin(),
                           [&](int32_t index) { return index < count ? index : -1; });
}

void EditablePlayerState::UnlockSpriteInventorySlots(int32_t n) {
    Add(m_playerState->NumUnlockedSpriteInventorySlots, n);
}

void EditablePlayerState::SetSpriteSlotUnlocked(int32_t slot, bool unlocked) {
    SlotArray& unlocks = m_playerState->SpriteSlotUnlocks;
    if (slot >= 0 && static_cast<std::size_t>(slot) < unlocks.size())
        unlocks[static_cast<std::size_t>(slot)] = unlocked;
}

void EditablePlayerState::SetTurboCharger(const PQTime::PQDateTime& aquiredTime, float additionalModifier) {
    m_playerState->TurboChargeAquiredTime = aquiredTime;
    m_playerState->TurboChargeAdditionalMultiplier = additionalModifier;
}

void EditablePlayerState::SetBestScore(int64_t score, const PlayerSnapshot& snapshot) {
    m_playerState->BestScore = score;
    m_playerState->BestScoreSnapShotPlayerData1 = snapshot.m_playerData1;
    m_playerState->BestScoreSnapShotPlayerData2 = snapshot.m_playerData2;
}

// --- Missions, tutorial, achievements ---

void EditablePlayerState::SetChainAMission(int32_t i) {
    m_playerState->ChainAMission = i;
    m_playerState->ChainAMissionProgress = 0;
    m_playerState->ChainAMissionRuns = 0;
}

void EditablePlayerState::SetChainBMission(int32_t i) {
    m_playerState->ChainBMission = i;
    m_playerState->ChainBMissionProgress = 0;
    m_playerState->ChainBMissionRuns = 0;
}

void EditablePlayerState::IncChainAMissionRuns() { Add(m_playerState->ChainAMissionRuns, 1); }
void EditablePlayerState::IncChainBMissionRuns() { Add(m_playerState->ChainBMissionRuns, 1); }

bool EditablePlayerState::LogFTUEActionTriggered(std::string_view name) {
    std::vector<std::string>& actions = m_playerState->FTUEActionsTriggered;
    if (std::ranges::find(actions, name) != actions.end()) return false;
    actions.emplace_back(name);
    return true;
}

void EditablePlayerState::SetAchievementProgress(std::string_view name, float progress) {
    Entry(m_playerState->AchievementProgress, name) = progress;
}

// --- Inventory, inbox, events, friends ---

void EditablePlayerState::AddToInventory(std::string_view id, int32_t count) {
    Add(Entry(m_playerState->Inventory, id), count);
}

void EditablePlayerState::AddToInbox(InboxManager::InboxItem item) {
    m_playerState->LocalInboxItems.push_back(std::move(item));
}
void EditablePlayerState::RemoveFromInbox(int32_t index) { RemoveAt(m_playerState->LocalInboxItems, index); }
void EditablePlayerState::IncrementNextInboxId() { Add(m_playerState->NextInboxId, 1); }

void EditablePlayerState::RecordClaimedMessage(int64_t messageId) {
    m_playerState->ClaimedRemoteInboxItems.push_back(messageId);
}
void EditablePlayerState::RemoveClaimedMessage(int32_t index) {
    RemoveAt(m_playerState->ClaimedRemoteInboxItems, index);
}

void EditablePlayerState::AddEnteredEvent(int32_t eventId) {
    std::vector<int32_t>& events = m_playerState->EnteredEvents;
    if (std::ranges::find(events, eventId) == events.end()) events.push_back(eventId);
}
void EditablePlayerState::RemoveEnteredEvent(int32_t eventId) {
    std::vector<int32_t>& events = m_playerState->EnteredEvents;
    const auto found = std::ranges::find(events, eventId);
    if (found != events.end()) events.erase(found);
}

void EditablePlayerState::AddFriendRequest(FriendRequestManager::PendingFriendRequest request) {
    m_playerState->FriendsRequests.push_back(std::move(request));
}

void EditablePlayerState::ChangeFriendRequestStatus(std::string_view friendCode,
                                                    FriendRequestManager::RequestStatus newStatus) {
    using Status = FriendRequestManager::RequestStatus;
    auto& requests = m_playerState->FriendsRequests;
    const auto found =
        std::ranges::find(requests, friendCode, &FriendRequestManager::PendingFriendRequest::FriendCode);
    if (found == requests.end()) return;
    if (newStatus == Status::Deleted || newStatus == Status::Accepted)
        requests.erase(found);
    else
        *found = {0, std::string(friendCode), newStatus};
}

// --- Settings ---

void EditablePlayerState::SetNotificationEnabled(NotificationManager::NotificationType type, bool on) {
    BitFlags32 flags = m_playerState->NotificationsEnabledFlags;
    flags.SetIndex(static_cast<int32_t>(type), on);
    m_playerState->NotificationsEnabledFlags = flags.ToInt();
}

void EditablePlayerState::SetPlayersAge(int32_t age) {
    m_playerState->PlayersAge = age;
    SetPlayersAgeRange(age, age);
}

void EditablePlayerState::SetPlayersAgeRange(int32_t min, int32_t max) {
    m_playerState->PlayersAgeRangeMin = min;
    m_playerState->PlayersAgeRangeMax = max;
    m_playerState->PlayersAgeDateSet = PQTime::GetCurrentTime();
}

void EditablePlayerState::TakeAge(const PlayerState& other) {
    m_playerState->PlayersAge = other.PlayersAge;
    m_playerState->PlayersAgeRangeMin = other.PlayersAgeRangeMin;
    m_playerState->PlayersAgeRangeMax = other.PlayersAgeRangeMax;
    m_playerState->PlayersAgeDateSet = other.PlayersAgeDateSet;
}

// --- VIP, offers, dialogs and flags ---

void EditablePlayerState::IncrementVipPurchases() { Add(m_playerState->VipPurchases, 1); }

void EditablePlayerState::ResetVipUpsellEventDate(DateTime date) {
    m_playerState->CurrentVipUpsellEventDate = date;
    m_playerState->CurrentVipUpsellEventCounter = 0;
}
void EditablePlayerState::IncrementVipUpsellEventCounter() {
    Add(m_playerState->CurrentVipUpsellEventCounter, 1);
}

void EditablePlayerState::ResetVipUpsellDailyDate(DateTime date) {
    m_playerState->CurrentVipUpsellDailyDate = date;
    m_playerState->CurrentVipUpsellDailyCounter = 0;
}
void EditablePlayerState::IncrementVipUpsellDailyCounter() {
    Add(m_playerState->CurrentVipUpsellDailyCounter, 1);
}

void EditablePlayerState::IncreaseTargettedOfferImpressionHistory(std::string_view key) {
    Add(Entry(m_playerState->TargettedOfferImpressionHistory, key), 1);
}
void EditablePlayerState::IncreaseTargettedOfferPurchaseHistory(std::string_view key) {
    Add(Entry(m_playerState->TargettedOfferPurchaseHistory, key), 1);
}

void EditablePlayerState::SetDialogManagerProperty(std::string_view key, std::string value) {
    Entry(m_playerState->DialogManager, key) = std::move(value);
}

void EditablePlayerState::IncreaseDemoViewedCount() { Add(m_playerState->DemoViewedCount, 1); }

void EditablePlayerState::SetAppRated(std::string version) {
    m_playerState->AppRated = true;
    m_playerState->AppRatedVersion = std::move(version);
}

void EditablePlayerState::SetLastClaimDetails(int32_t claimDay, const PQTime::PQDateTime& dateTime) {
    m_playerState->LastClaimedDay = claimDay;
    m_playerState->LastClaimDate = dateTime;
}

} // namespace Zephrun
