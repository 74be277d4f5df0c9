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

// One entry per slot. This is a separate type because PlayerStateDictionary uses a different path syntax for
// slots ("[0]") than for lists (".Item[0]").
class SlotArray : public std::vector<int32_t> {
public:
    SlotArray() : vector(3) {}
};

// The saved state of one character.
struct CharacterState {
    REFLECTED_RECORD
    int32_t UpgradableLevel = 0;

    // These do not clamp the level.
    void IncreaseUpgradeLevel();
    void DecreaseUpgradeLevel();
    void SetUpgradeLevel(int32_t level) { UpgradableLevel = level; }
};

// An owned companion sprite.
struct PackedSpriteState {
    REFLECTED_RECORD
    SpriteDefinition Sprite;
    int32_t PackedData = 0; // the level of a durable sprite, otherwise 0
};

// Fields of older profile formats. They are read for migration but never written.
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

// The player's profile: everything that survives a restart and is synchronised with the game server.
// Reflected fields are saved under their names. Add a new field to one of the lists in PlayerState.cpp, which
// say what is progress.
//
// Any code may read the live profile. Changes go through the EditablePlayerState of an open
// PlayerStateWriter. Loading or downloading a profile replaces the whole object, so never keep its address.
class PlayerState : public ObsoletePlayerState {
public:
    class EditablePlayerState;

    static constexpr std::string_view CreationTransactionName = "StateCreationTransactionName";
    static constexpr std::string_view MigrationTransactionName = "StateMigrationTransactionName";

    // Returns null until the save is loaded.
    static const PlayerState* Instance() { return Live().get(); }

    // False for a profile that only a newer version of the game can read.
    static bool IsCompatible(const PlayerStateDictionary& profile);
    // Builds the live profile from a dictionary, migrates it to the current format and raises the load
    // events. An empty dictionary creates a new player's profile. Returns false if the profile has a
    // different development version and is therefore incompatible.
    static bool Submit(const PlayerStateDictionary& dictionary);

    // Levels start at 0.
    int32_t GetXPLevel() const;
    int32_t KorrinRings() const;
    // Returns the character's upgrade level, 0 to 14. The save or the server may hold a level outside of that
    // range.
    int32_t GetCharacterState(CharacterDefines::Type character) const;
    // Returns None if the slot is out of range or holds an unknown character.
    CharacterDefines::Type GetCharacterSlot(int32_t slot) const;
    // Returns an index into SpriteInventoryState, or -1 if the slot is empty or out of range.
    int32_t GetSpriteInventoryIndexInSlot(int32_t slot) const;
    int32_t GetSlotForSpriteInventoryIndex(int32_t inventoryIndex) const;
    bool GetSpriteSlotUnlocked(int32_t slot) const;
    int32_t GetInventoryCount(std::string_view inventoryID) const;
    bool IsNotificationEnabled(NotificationManager::NotificationType type) const;
    bool IsPushNotificationEnabled() const;

    // Resets the settings, and what the game itself keeps.
    void KeepOnlyProgress();
    static bool IsSetting(std::string_view field);

    // Returns a list of {id, num}. Id 1 is gold rings and id 2 is premium rings.
    JsonTree AsCurrencyBalanceJson() const;
    // Passes the player's balances, level and total payments to the publisher's event log.
    static void UpdataMarovoSDKEventData();

    REFLECTED_RECORD

    static constexpr int32_t CurrentAPIVersion = 8;
    static constexpr int32_t CurrentDevelopmentVersion = 1;
    int32_t ProfileAPIVersion = 0; // the format version; 0 means that no profile was created yet
    int32_t ProfileDevelopmentVersion = 0;
    DateTime FirstPlayedDate;

    // --- Progress and balances ---
    int32_t XP = 0;
    int32_t ProgressLadderAnimatedXPAmount = 0; // the XP that the ladder has already shown
    int32_t ProgressLadderFirstXPAmount = 0;    // the player's XP when the ladder was introduced
    float GlobalMultiplier = 0;
    int32_t Rings = 0; // gold rings
    int32_t KorrinRingsFree = 0;
    int32_t KorrinRingsPurchased = 0;
    int32_t Tickets = 0;
    DateTime LastTicketRefresh;
    DateTime LastWatchedTicketAd; // time of the first advert in the current window
    int32_t NumTicketAdsUsed = 0; // adverts watched in the current window
    PQTime::PQDateTime LastSpriteDropRefresh;
    TextMap<CharacterState> CharacterStates; // keyed by character name
    TextMap<int64_t> Stats;                  // keyed by statistic name
    DateTime VipSubscriptionDate;
    int32_t VipDurationHours = 0;
    int32_t VipPurchases = 0;
    TextMap<std::string> Payments; // the products paid for with real money, by the payment's transaction id

    // --- Missions ---
    int32_t FTUEMission = 0; // the current tutorial mission
    int32_t ChainAMission = 0;
    int32_t ChainBMission = 0;
    int32_t ChainAMissionProgress = 0;
    int32_t ChainBMissionProgress = 0;

    // --- Team ---
    SlotArray CharacterSlots; // CharacterDefines::Type values; the middle slot is the running character
    SlotArray SpriteSlots;    // indices into SpriteInventoryState
    SlotArray SpriteSlotUnlocks;
    PQTime::PQDateTime LastClaimDate; // when the daily login bonus was last claimed
    int32_t LastClaimedDay = 0;
    int32_t CharacterUnlocks = 0; // one bit per character, indexed by GetCharacterID
    int64_t BestScore = 0;
    int64_t BestScoreSnapShotPlayerData1 = 0; // the team of the best run, packed
    int64_t BestScoreSnapShotPlayerData2 = 0;
    int32_t NumUnlockedSpriteInventorySlots = 0;
    std::vector<PackedSpriteState> SpriteInventoryState;

    // --- Live events, inventory, inbox, friends ---
    std::vector<int32_t> EnteredEvents;
    DateTime FirstEventPlayTime;
    TextMap<int32_t> Inventory; // keyed by inventory id
    std::vector<InboxManager::InboxItem> LocalInboxItems;
    int64_t NextInboxId = 0;
    std::vector<int64_t> ClaimedRemoteInboxItems;
    int32_t ChainAMissionRuns = 0;
    int32_t ChainBMissionRuns = 0;
    std::vector<std::string> FTUEActionsTriggered; // tutorial steps that were already reported
    std::vector<FriendRequestManager::PendingFriendRequest> FriendsRequests;

    // --- Settings ---
    int32_t NotificationsEnabledFlags = 0; // one bit per NotificationManager::NotificationType
    bool InGameNotificationPromptShown = false;
    bool DeviceNotificationPromptShown = false;
    TextMap<float> AchievementProgress; // keyed by achievement name
    float MusicVolume = 0;              // 0 to 1
    float SFXVolume = 0;
    PQTime::PQDateTime LastDaySpawnedKRR; // the last day on which premium rings spawned on the track
    int32_t NumKRRCollectedToday = 0;     // premium rings collected on that day
    int32_t PlayersAge = 0;               // as entered, or -1
    int32_t PlayersAgeRangeMin = 0;       // -1 if unknown
    int32_t PlayersAgeRangeMax = 0;
    PQTime::PQDateTime PlayersAgeDateSet;

    // --- Offers, prompts and tutorial progress ---
    DateTime CurrentVipUpsellEventDate;
    int32_t CurrentVipUpsellEventCounter = 0;
    DateTime CurrentVipUpsellDailyDate;
    int32_t CurrentVipUpsellDailyCounter = 0;
    int32_t DemoViewedCount = 0;
    PQTime::PQDateTime LastDemoViewedDate;
    bool AppRated = false;
    std::optional<std::string> AppRatedVersion;
    int32_t CompletedFTUEPhases = 0; // bit sets of FTUEManager::Phase
    int32_t ActiveFTUEPhases = 0;
    bool FacebookLoginRewarded = false;
    TextMap<std::string> DialogManager; // persistent properties of the dialogs
    int32_t TargettedOfferImpressionID = 0;
    int32_t TargettedOfferPurchaseID = 0;
    std::optional<std::string> CurrentTargettedOffer; // a product id
    TextMap<int32_t> TargettedOfferImpressionHistory;
    TextMap<int32_t> TargettedOfferPurchaseHistory;
    bool ShowStorePricesMigrationDialog = false;
    PQTime::PQDateTime TurboChargeAquiredTime;
    float TurboChargeAdditionalMultiplier = 0;

    // Set if the player has deleted the account, or has chosen this profile instead of another one. Profiles
    // that were created until then are replaced for good.
    std::optional<DateTime> ReplacedUntil;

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
    // Corrects the stamps that were taken from a wrong clock. No stamp stays in the future, where it would
    // stop whatever counts from it.
    void CorrectTimes(const TimeCorrection& correction);
};

} // namespace Zephrun

// Makes reflection treat a SlotArray like any other list.
template <>
struct platform::ElementOf<Zephrun::SlotArray> {
    using List = int32_t;
};
