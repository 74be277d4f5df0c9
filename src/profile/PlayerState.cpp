#include "profile/PlayerState.h"

#include "core/flags/BitFlags32.h"
#include "core/values/Wrapping.h"
#include "platform/json/JsonTree.h"
#include "platform/objects/Engine.h"
#include "platform/text/Format.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "publisher/events/MarovoSDKEvent.h"
#include "shell/SpriteDefines.h"
#include "store/Vendor.h"

namespace Zephrun {

DESCRIBE_RECORD(CharacterState, UpgradableLevel)
DESCRIBE_RECORD(PackedSpriteState, Sprite, PackedData)
DESCRIBE_RECORD(ObsoletePlayerState, FTUEState, GrapplexTutorialComplete, JunctionTutorialComplete,
                GameplayTutorialComplete, BrakkaTutorialComplete, SpriteNotificationEnabled,
                TicketNotificationEnabled, NewEventNotificationEnabled, EventNearlyOverNotificationEnabled,
                EventOverNotificationEnabled, PlayReminderNotificationEnabled, FriendsNotificationEnabled,
                SeenEventNearlyOverPopup, SeenTicketsOverPopup, SeenEventRewardPopup, NotificationsEnabled)

namespace {

template <std::size_t... n>
consteval auto Join(const std::array<Member, n>&... tables) {
    std::array<Member, (n + ...)> joined{};
    auto end = joined.begin();
    ((end = std::ranges::copy(tables, end).out), ...);
    return joined;
}

} // namespace

#define FIELDS(...) platform::Rows({DESCRIBE_EACH(DESCRIBE_ROW, __VA_ARGS__)})

// Each field stands in the list that says what becomes of it when the player has played on two devices.
struct PlayerState::Described {
    using Self = PlayerState;

    // What the player has achieved and owns. If both devices have changed it, the player chooses a profile.
    static constexpr auto progress = FIELDS(
        XP, ProgressLadderFirstXPAmount, GlobalMultiplier, Rings, KorrinRingsFree, KorrinRingsPurchased,
        Stats, BestScore, BestScoreSnapShotPlayerData1, BestScoreSnapShotPlayerData2, FacebookLoginRewarded,
        FTUEMission, ChainAMission, ChainBMission, ChainAMissionProgress, ChainBMissionProgress,
        CharacterUnlocks, CharacterStates, SpriteSlotUnlocks, NumUnlockedSpriteInventorySlots,
        SpriteInventoryState, Inventory, LocalInboxItems);

    // What the player has set. The changes of both devices stay, unless the player chooses a profile.
    static constexpr auto settings =
        FIELDS(CharacterSlots, SpriteSlots, NotificationsEnabledFlags, MusicVolume, SFXVolume);

    // Whichever profile wins, the age that was entered last stays. A child's age must not give way to an
    // earlier one.
    static constexpr auto age = FIELDS(PlayersAge, PlayersAgeRangeMin, PlayersAgeRangeMax, PlayersAgeDateSet);

    // What the game itself refills, explains and advertises, what it calculates from the progress, and what
    // was paid for, which no profile loses. It stays with the profile that wins.
    static constexpr auto bookkeeping =
        FIELDS(ProfileAPIVersion, ProfileDevelopmentVersion, FirstPlayedDate, ReplacedUntil, Payments,
               VipSubscriptionDate, VipDurationHours, VipPurchases, Tickets, LastTicketRefresh,
               LastWatchedTicketAd, NumTicketAdsUsed, LastSpriteDropRefresh, LastClaimDate, LastClaimedDay,
               LastDaySpawnedKRR, NumKRRCollectedToday, TurboChargeAquiredTime,
               TurboChargeAdditionalMultiplier, EnteredEvents, FirstEventPlayTime, NextInboxId,
               ClaimedRemoteInboxItems, FriendsRequests, InGameNotificationPromptShown,
               DeviceNotificationPromptShown, CurrentVipUpsellEventDate, CurrentVipUpsellEventCounter,
               CurrentVipUpsellDailyDate, CurrentVipUpsellDailyCounter, DemoViewedCount, LastDemoViewedDate,
               AppRated, AppRatedVersion, FTUEActionsTriggered, CompletedFTUEPhases, ActiveFTUEPhases,
               DialogManager, TargettedOfferImpressionID, TargettedOfferPurchaseID, CurrentTargettedOffer,
               TargettedOfferImpressionHistory, TargettedOfferPurchaseHistory, ShowStorePricesMigrationDialog,
               ProgressLadderAnimatedXPAmount, AchievementProgress, ChainAMissionRuns, ChainBMissionRuns);

    static constexpr auto rows = Join(progress, settings, age, bookkeeping);
};

#undef FIELDS

// Lookup by name finds the base class's fields, but Members() does not list them. The obsolete fields are
// therefore read but never written.
const ClassInfo PlayerState::s_record("PlayerState", {}, &ObsoletePlayerState::s_record, Described::rows);

namespace {

struct LivePlayerState {
    std::shared_ptr<PlayerState> Instance;
};

template <class T>
T ValueOf(const TextMap<T>& map, std::string_view key) {
    const auto found = map.find(key);
    return found == map.end() ? T() : found->second;
}

std::optional<int32_t> EntryOf(const SlotArray& slots, int32_t slot) {
    if (slot < 0 || static_cast<std::size_t>(slot) >= slots.size()) return {};
    return slots[static_cast<std::size_t>(slot)];
}

} // namespace

void CharacterState::IncreaseUpgradeLevel() { UpgradableLevel = WrappingAdd(UpgradableLevel, 1); }
void CharacterState::DecreaseUpgradeLevel() { UpgradableLevel = WrappingSubtract(UpgradableLevel, 1); }

std::shared_ptr<PlayerState>& PlayerState::Live() { return Engine::State<LivePlayerState>().Instance; }

int32_t PlayerState::GetXPLevel() const { return ProgressLadderManager::GetLevelForXp(XP); }

int32_t PlayerState::KorrinRings() const { return WrappingAdd(KorrinRingsFree, KorrinRingsPurchased); }

int32_t PlayerState::GetCharacterState(CharacterDefines::Type character) const {
    constexpr int32_t topLevel = 14;
    return std::clamp(ValueOf(CharacterStates, EnumName(character)).UpgradableLevel, 0, topLevel);
}

CharacterDefines::Type PlayerState::GetCharacterSlot(int32_t slot) const {
    const auto character = static_cast<CharacterDefines::Type>(EntryOf(CharacterSlots, slot).value_or(0));
    return EnumName(character).empty() ? CharacterDefines::Type::None : character;
}

int32_t PlayerState::GetSpriteInventoryIndexInSlot(int32_t slot) const {
    return EntryOf(SpriteSlots, slot).value_or(-1);
}

int32_t PlayerState::GetSlotForSpriteInventoryIndex(int32_t inventoryIndex) const {
    // A damaged save can have more entries than there are slots.
    for (int32_t slot = 0; slot < SpriteDefines::MaxLoadedSprites; ++slot) {
        if (GetSpriteInventoryIndexInSlot(slot) == inventoryIndex) return slot;
    }
    return -1;
}

bool PlayerState::GetSpriteSlotUnlocked(int32_t slot) const {
    return EntryOf(SpriteSlotUnlocks, slot).value_or(0) > 0;
}

int32_t PlayerState::GetInventoryCount(std::string_view inventoryID) const {
    return ValueOf(Inventory, inventoryID);
}

bool PlayerState::IsNotificationEnabled(NotificationManager::NotificationType type) const {
    return BitFlags32(NotificationsEnabledFlags).IsIndexSet(static_cast<int32_t>(type));
}

bool PlayerState::IsPushNotificationEnabled() const {
    return IsNotificationEnabled(NotificationManager::NotificationType::PushNotifications);
}

void PlayerState::KeepOnlyProgress() {
    PlayerState initial;
    const auto reset = [&](std::span<const Member> fields) {
        for (const Member& field : fields) field.Field->Assign(field.FieldOf(this), field.FieldOf(&initial));
    };
    reset(Described::settings);
    reset(Described::age);
    reset(Described::bookkeeping);
}

bool PlayerState::IsSetting(std::string_view field) {
    return std::ranges::find(Described::settings, field, &Member::Name) != Described::settings.end();
}

JsonTree PlayerState::AsCurrencyBalanceJson() const {
    JsonTree balances(JsonTree::Kind::Array);
    const auto add = [&](std::string_view id, int32_t amount) {
        JsonTree balance(JsonTree::Kind::Object);
        balance.Add("id", id);
        balance.Add("num", ToText(amount));
        balances.Add(std::move(balance));
    };
    add("1", Rings);
    add("2", KorrinRings());
    return balances;
}

void PlayerState::UpdataMarovoSDKEventData() {
    const PlayerState* state = Instance();
    if (!state) return;
    MarovoSDKEvent& events = MarovoSDKEvent::Instance();
    events.UpdateEventCurrencybalanceinfo(state->AsCurrencyBalanceJson());
    events.UpdateRoleLevel(state->GetXPLevel() + 1);
    events.UpdateHistoryRechargel(Vendor::PayMoney());
}

} // namespace Zephrun
