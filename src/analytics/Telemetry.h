#pragma once

#include "analytics/TelemetryEvent.h"
#include "core/systems/MonoSingleton.h"
#include "profile/PlayerStats.h"
#include "store/Vendor.h"

namespace Zephrun {

class DurableSpriteInstance;
class Event;
class Mission;
struct IAPTransactionInfo;
enum class RunType : int32_t;

// Reports what happens in the game as telemetry events, with one operation for each. The events of a run are
// kept in memory until the menus open, the game is suspended or it quits. Everything works without an
// instance too. A value whose manager is missing is 0 or empty, or its key is left out.
class Telemetry : public MonoSingleton<Telemetry> {
    REFLECTED
public:
    // --- Sessions ---

    // True while the application resumes from a pause that it caused itself, such as a payment.
    static bool IsSameSession();
    // Announces that the game is about to cause a pause itself. The next pause then keeps the session.
    static void SetRequestNotChangeSessionOnPause(bool request);
    // Attributes the player's touches to the current screen from now on.
    static void UpdateTouchMetricsCurrentScreen();
    void SetDeepLinkId(std::string id) { m_deepLinkId = std::move(id); }
    void A6_SessionInfo();
    void A23_BootTime();

    // Telemetry of a higher priority level than the client's is not sent.
    bool AllowMissionCompletedTelemetry() const {
        return m_ClientEventPriorityLevel >= m_MissionCompletedPriorityLevel;
    }
    bool AllowFTUETelemetry(int32_t priority) const { return m_ClientEventPriorityLevel >= priority; }

    // The network is "Facebook" or "GameCenter".
    static void A18_PlayerIDChange(std::string_view typeID, std::string_view oldID, std::string_view newID);

    // --- Runs (Telemetry.Run.cpp) ---

    static void SetRunType(RunType type);
    static RunType GetRunType();
    static void SetRunEvent(const std::shared_ptr<Event>& event);
    static const Event* GetRunEvent();
    static void SetLastCollidedHazard(std::string_view hazardName);
    static void A4_EndRun(std::string_view reason);
    static void A7_RunStageEnd(bool death);
    static void A24_RunRevive(std::string_view reviveType, std::string_view reviveSource, int32_t cost);

    // --- Missions and progress (Telemetry.Progress.cpp) ---

    static void A8_LogMissionComplete(const Mission& mission);
    // The three lists describe the rewards of the new level.
    static void A27_PlayerLevelUp(int32_t previousLevel, int32_t currentLevel,
                                  std::span<const std::string> rewardedIds,
                                  std::span<const float> rewardedQuant,
                                  const std::vector<bool>& shouldNotify);
    static void A21_AdShown(std::string_view adProvider, bool rewarded, bool skipped);
    static void A25_NotificationDialogShown(bool confirmed);
    // The button is "YES", "NEVER" or "NOT NOW".
    static void A26_RateMeDialogShown(std::string_view button);
    static void GridLaunchButtonTapped(std::string_view adName);
    static void GridAdView(std::string_view adName);
    static void GridAdTapped(std::string_view adName);

    // --- The tutorial (Telemetry.Tutorial.cpp) ---

    static void A1_LogFTUEEvent(std::string_view step_id, std::string_view step_name, int32_t priority);
    // These steps are reported once for each profile.
    static void A1_LogBootFTUEEvent();
    static void A1_LogDurableSpriteEquippedFTUEEvent();
    static void A1_LogDurableSpriteFirstRunFTUEEvent();
    static void A1_LogVIPBuyButtonClicked();
    static void A1_VipModePurchased();

    // --- Live events (Telemetry.Events.cpp) ---

    // The state is "Event Start", "Event Reward", "Event Complete", "Event Fail" or "Event End".
    static void A13_ProgressEventAction(const Event& theEvent, std::string_view eventState);
    static void A14_LeaderboardEventAction(const Event& theEvent, std::string_view eventState);
    static void A15_RankingEventAction(const Event& theEvent, std::string_view eventState);
    static void A16_GlobalEventAction(const Event& theEvent, std::string_view eventState);
    static void A17_DailyEventAction(const Event& theEvent, std::string_view eventState);

    // --- The store (Telemetry.Store.cpp) ---

    // Names the mission in the event of the purchase that follows.
    static void SetSkippingMission(const Mission& mission);
    static void A2_BenefitGranted(const VendorProduct& product, int32_t quantity,
                                  const Vendor::VendorContext* context, ProvideContentSource source,
                                  std::string_view benefitSource);
    static void A3_BenefitUsed(const VendorProduct& product, int32_t quantity,
                               const Vendor::VendorContext& context, std::string_view source);
    static void A5_InAppPurchaseCompleted(const IAPTransactionInfo& iapData, bool isAutoSuggestedPurchase);
    // Takes the contents from PrizeManager's log.
    static void A11_MysteryBoxOpened();
    static void A12_IncentivisedAdRewarded(const VendorProduct& product, int32_t quantity,
                                           std::string_view provider);
    static void A28_TargettedOfferAction(std::string_view actionType, std::string_view productId,
                                         bool isBlank);
    static void TurboChargerClosed(int32_t videosWatched);
    static void MerchandiseButtonPressed();

    // --- Sprites and characters (Telemetry.Upgrades.cpp) ---

    enum class A10_SpriteUsedType : int32_t { Run = 0, Evolve = 1, Currency = 2 };
    static void A9_SpriteUpgrade(const DurableSpriteInstance& sprite,
                                 const Vendor::VendorContext* vendorContext,
                                 std::span<const std::shared_ptr<SpriteInstance>> spritesUsed);
    static void A9_CharacterUpgrade(const Vendor::VendorContext& vendorContext);
    static void A10_SpriteUsed(const SpriteInstance& sprite, A10_SpriteUsedType type,
                               const Vendor::VendorContext* context);
    static void A19_SpriteGranted(const SpriteInstance& sprite, std::string_view benefitSource);

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnSuspend(bool suspended) override;

private:
    using Character = CharacterDefines::Type;

    // --- What the events have in common ---

    // Keeps the event in memory while a run is in progress, and sends it otherwise.
    static void SendTelemetryEventInternal(TelemetryEvent event);
    static void FlushCachedEvent();
    enum class DurationUnit { Milliseconds, Seconds };
    // Adds the player's XP and totals. The events disagree about the unit of the total running time.
    static void AddProgress(TelemetryEvent& event, DurationUnit unit);
    // Adds the progress, in seconds, and the league.
    static void AddCommonTelemetryData(TelemetryEvent& event);
    // Adds the progress, in milliseconds, the league and the location. Without a manager, its values are
    // empty.
    static void AddProgressAndLocation(TelemetryEvent& event);
    // The name of the current dialog or else of the current menu page. Empty without either.
    static std::string GetSceneLocationForMetrics();
    // The number of owned sprites and of unlocked places for them: "12|20".
    static std::string SpriteInventoryState();
    static float Seconds(PlayerStats::Stat milliseconds);
    // Empty before the first profile is loaded.
    static const PlayerState& Profile();

    struct EventActionKind;
    static void SendEventAction(const EventActionKind& kind, const Event& event, std::string_view state);

    void Event_StartRunning();
    void Event_EnterTunnel();
    void Event_InitialGameLoadComplete();
    void Event_PlayerStateLoadComplete(const PlayerState& state);
    void Event_MenuSystemOpened();
    void ApplicationQuit();

    Routine ResumeSession();
    void AddInitialSessionParameters() const;
    static void AddFinalSessionParameters();
    // Reports a step of the tutorial unless the profile knows that it was reported.
    static void LogStepOnce(const std::string& stepId, std::string_view stepName);

    int32_t m_ClientEventPriorityLevel = 0;
    int32_t m_MissionCompletedPriorityLevel = 3;
    std::string m_deepLinkId;
    bool m_ftueBootMetricLoaded = false; // the first step of the tutorial has been attempted
    // The pages on which the player's touches are recorded.
    std::vector<std::string> m_acceptedUIScreensForTouchMetrics;
};

} // namespace Zephrun
