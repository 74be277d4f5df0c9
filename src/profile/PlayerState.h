#pragma once

#include "content/sprites/SpriteDefinition.h"
#include "core/time/PQTime.h"
#include "profile/inbox/InboxManager.h"
#include "server/friends/FriendRequestManager.h"
#include "shell/CharacterDefines.h"
#include "store/notifications/NotificationManager.h"

#include <map>
#include <optional>

namespace platform {
class JsonTree;
}

namespace Zephrun {

class PlayerStateDictionary;

template <class T>
using TextMap = std::map<std::string, T, std::less<>>;

// One entry a slot. A type of its own, since the flat profile names the elements of slots unlike those of
// lists.
class SlotArray : public std::vector<int32_t> {
public:
    SlotArray() : vector(3) {}
};

struct CharacterState {
    REFLECTED_RECORD
    int32_t UpgradableLevel = 0;

    // None of them keeps the level within bounds.
    void IncreaseUpgradeLevel();
    void DecreaseUpgradeLevel();
    void SetUpgradeLevel(int32_t level) { UpgradableLevel = level; }
};

// An owned companion sprite.
struct PackedSpriteState {
    REFLECTED_RECORD
    SpriteDefinition Sprite;
    int32_t PackedData = 0; // the level of a durable sprite, else 0
};

// What older formats kept in another form. It is read, so that it can be migrated, but never written.
struct ObsoletePlayerState {
    REFLECTED_RECORD
    TextMap<int32_t> FTUEState;
    int32_t GrapplexTutorialComplete = 0;
    int32_t JunctionTutorialComplete = 0;
    int32_t GameplayTutorialComplete = 0;
    bool BrakkaTutorialComplete = false;
    bool SpriteNotificationEnabled = false;
    bool TicketNotificationEnabled = false;
    bool NewEventNotificationEnabled = false;
    bool EventNearlyOverNotificationEnabled = false;
    bool EventOverNotificationEnabled = false;
    bool PlayReminderNotificationEnabled = false;
    bool FriendsNotificationEnabled = false;
    bool SeenEventNearlyOverPopup = false;
    bool SeenTicketsOverPopup = false;
    bool SeenEventRewardPopup = false;
    TextMap<bool> NotificationsEnabled;
};

// The player's profile: everything that survives a restart and travels to the game server. Its listed fields
// are saved under their names; a new field is listed in PlayerState.cpp.
//
// Everybody reads the live profile; it changes only through the EditablePlayerState that an open
// PlayerStateWriter hands out. It is replaced as a whole whenever a profile is loaded or downloaded, so
// nobody keeps a pointer to it.
class PlayerState : public ObsoletePlayerState {
public:
    class EditablePlayerState;

    static constexpr std::string_view CreationTransactionName = "StateCreationTransactionName";

    // None until the save is loaded.
    static const PlayerState* Instance() { return Live().get(); }

    // Brings a flat profile to life: as the new live profile, in the current format, announced to everybody.
    // An empty one becomes that of a new player. False when it stems from another development generation,
    // whose profiles are of no use.
    static bool Submit(const PlayerStateDictionary& dictionary);

    // From 0 on.
    int32_t GetXPLevel() const;
    int32_t KorrinRings() const;
    // How far a character is upgraded.
    int32_t GetCharacterState(CharacterDefines::Type character) const;
    // None outside of the slots.
    CharacterDefines::Type GetCharacterSlot(int32_t slot) const;
    // Places in SpriteInventoryState; -1 for an empty slot and outside of the slots.
    int32_t GetSpriteInventoryIndexInSlot(int32_t slot) const;
    int32_t GetSlotForSpriteInventoryIndex(int32_t inventoryIndex) const;
    bool GetSpriteSlotUnlocked(int32_t slot) const;
    int32_t GetInventoryCount(std::string_view inventoryID) const;
    bool IsNotificationEnabled(NotificationManager::NotificationType type) const;
    bool IsPushNotificationEnabled() const;

    // A list of {id, num}: 1 for gold rings, 2 for premium ones.
    JsonTree AsCurrencyBalanceJson() const;
    // Tells the publisher's event log the player's balances, level and payments.
    static void UpdataMarovoSDKEventData();

    REFLECTED_RECORD

    static constexpr int32_t CurrentAPIVersion = 8;
    static constexpr int32_t CurrentDevelopmentVersion = 1;
    int32_t ProfileAPIVersion = 0; // the format; 0: of a player who has none yet
    int32_t ProfileDevelopmentVersion = 0;
    DateTime FirstPlayedDate;

    // --- Progress and balances ---
    int32_t XP = 0;
    int32_t ProgressLadderAnimatedXPAmount = 0; // what the player has seen on the ladder
    int32_t ProgressLadderFirstXPAmount = 0;    // what he had when the ladder came
    float GlobalMultiplier = 0;
    int32_t Rings = 0; // gold rings
    int32_t KorrinRingsFree = 0;
    int32_t KorrinRingsPurchased = 0;
    int32_t Tickets = 0;
    DateTime LastTicketRefresh;
    DateTime LastWatchedTicketAd; // the first one of the current window
    int32_t NumTicketAdsUsed = 0; // in that window
    PQTime::PQDateTime LastSpriteDropRefresh;
    TextMap<CharacterState> CharacterStates; // by the character's name
    TextMap<int64_t> Stats;                  // by the statistic's name
    DateTime VipSubscriptionDate;
    int32_t VipDurationHours = 0;
    int32_t VipPurchases = 0;

    // --- Missions ---
    int32_t FTUEMission = 0; // of the tutorial
    int32_t ChainAMission = 0;
    int32_t ChainBMission = 0;
    int32_t ChainAMissionProgress = 0;
    int32_t ChainBMissionProgress = 0;

    // --- Team ---
    SlotArray CharacterSlots; // CharacterDefines::Type; the middle one runs
    SlotArray SpriteSlots;    // places in SpriteInventoryState
    SlotArray SpriteSlotUnlocks;
    PQTime::PQDateTime LastClaimDate; // of the daily login bonus
    int32_t LastClaimedDay = 0;
    int32_t CharacterUnlocks = 0; // the bit of a character is its GetCharacterID
    int64_t BestScore = 0;
    int64_t BestScoreSnapShotPlayerData1 = 0; // the packed team of that run
    int64_t BestScoreSnapShotPlayerData2 = 0;
    int32_t NumUnlockedSpriteInventorySlots = 0;
    std::vector<PackedSpriteState> SpriteInventoryState;

    // --- Live events, inventory, inbox, friends ---
    std::vector<int32_t> EnteredEvents;
    DateTime FirstEventPlayTime;
    TextMap<int32_t> Inventory; // by the item's inventory id
    std::vector<InboxManager::InboxItem> LocalInboxItems;
    int64_t NextInboxId = 0;
    std::vector<int64_t> ClaimedRemoteInboxItems;
    int32_t ChainAMissionRuns = 0;
    int32_t ChainBMissionRuns = 0;
    std::vector<std::string> FTUEActionsTriggered; // steps of the tutorial that are reported
    std::vector<FriendRequestManager::PendingFriendRequest> FriendsRequests;

    // --- Settings ---
    int32_t NotificationsEnabledFlags = 0; // a bit for each NotificationManager::NotificationType
    bool InGameNotificationPromptShown = false;
    bool DeviceNotificationPromptShown = false;
    TextMap<float> AchievementProgress; // by the achievement's name
    float MusicVolume = 0;              // 0 to 1
    float SFXVolume = 0;
    PQTime::PQDateTime LastDaySpawnedKRR; // premium rings on the track
    int32_t NumKRRCollectedToday = 0;     // on that day
    int32_t PlayersAge = 0;               // as entered, or -1
    int32_t PlayersAgeRangeMin = 0;       // -1: not known
    int32_t PlayersAgeRangeMax = 0;
    PQTime::PQDateTime PlayersAgeDateSet;

    // --- What has been shown and offered ---
    DateTime CurrentVipUpsellEventDate;
    int32_t CurrentVipUpsellEventCounter = 0;
    DateTime CurrentVipUpsellDailyDate;
    int32_t CurrentVipUpsellDailyCounter = 0;
    int32_t DemoViewedCount = 0;
    PQTime::PQDateTime LastDemoViewedDate;
    bool AppRated = false;
    std::optional<std::string> AppRatedVersion;
    int32_t CompletedFTUEPhases = 0; // sets of FTUEManager::Phase
    int32_t ActiveFTUEPhases = 0;
    bool FacebookLoginRewarded = false;
    TextMap<std::string> DialogManager; // what each dialog remembers
    int32_t TargettedOfferImpressionID = 0;
    int32_t TargettedOfferPurchaseID = 0;
    std::optional<std::string> CurrentTargettedOffer; // a product
    TextMap<int32_t> TargettedOfferImpressionHistory;
    TextMap<int32_t> TargettedOfferPurchaseHistory;
    bool ShowStorePricesMigrationDialog = false;
    PQTime::PQDateTime TurboChargeAquiredTime;
    float TurboChargeAdditionalMultiplier = 0;

private:
    friend class PlayerStateWriter;
    friend class NonCriticalPlayerStateWriter;

    static std::shared_ptr<PlayerState>& Live();

    void Read(const PlayerStateDictionary& dictionary);
    void Create();
    void SetFirstPlayedDate();
    void Migrate();
    void MigrateStorePriceChanges();
    void ConvertAgeToRange() const;
};

} // namespace Zephrun

// The table handles slots like any list.
template <>
struct platform::ElementOf<Zephrun::SlotArray> {
    using List = int32_t;
};
