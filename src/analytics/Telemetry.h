#pragma once

#include "store/Vendor.h"

#include <cstdint>
#include <string_view>

namespace Zephrun {

class DurableSpriteInstance;
class Event;
class Mission;
struct IAPTransactionInfo;
enum class RunType : int32_t;

// Reports what happens in the game as telemetry events.
// PENDING: Telemetry. Placeholder: it sends no events.
class Telemetry {
public:
    // True when the application resumes from a pause that it caused itself, such as a payment.
    static bool IsSameSession() { return false; }
    // Announces that the game is about to cause a pause itself. The next pause then keeps the session.
    static void SetRequestNotChangeSessionOnPause(bool /*request*/) {}
    // Attributes the player's touches to the current screen from now on.
    static void UpdateTouchMetricsCurrentScreen() {}

    static void A18_PlayerIDChange(std::string_view /*typeID*/, std::string_view /*oldID*/,
                                   std::string_view /*newID*/) {}

    // --- Runs ---

    static void SetRunType(RunType /*type*/) {}
    static RunType GetRunType() { return {}; }
    static void SetRunEvent(const std::shared_ptr<Event>& /*event*/) {}
    static const Event* GetRunEvent() { return nullptr; }
    static void SetLastCollidedHazard(std::string_view /*hazardName*/) {}
    static void A4_EndRun(std::string_view /*reason*/) {}
    static void A7_RunStageEnd(bool /*death*/) {}
    static void A24_RunRevive(std::string_view /*reviveType*/, std::string_view /*reviveSource*/,
                              int32_t /*cost*/) {}
    static void A8_LogMissionComplete(const Mission& /*mission*/) {}

    // --- Live events ---

    // The action is "Event Start", "Event Reward", "Event Complete", "Event Fail" or "Event End".
    static void A13_ProgressEventAction(const Event& /*event*/, std::string_view /*action*/) {}
    static void A14_LeaderboardEventAction(const Event& /*event*/, std::string_view /*action*/) {}
    static void A15_RankingEventAction(const Event& /*event*/, std::string_view /*action*/) {}
    static void A16_GlobalEventAction(const Event& /*event*/, std::string_view /*action*/) {}
    static void A17_DailyEventAction(const Event& /*event*/, std::string_view /*action*/) {}

    // --- Questions to the player ---

    static void A25_NotificationDialogShown(bool /*confirmed*/) {}
    // The button is "YES", "NEVER" or "NOT NOW".
    static void A26_RateMeDialogShown(std::string_view /*button*/) {}

    // --- Sprites ---

    enum class A10_SpriteUsedType : int32_t { Run = 0, Evolve = 1, Currency = 2 };
    static void A9_SpriteUpgrade(const DurableSpriteInstance& /*sprite*/,
                                 const Vendor::VendorContext* /*context*/,
                                 std::span<const std::shared_ptr<SpriteInstance>> /*spritesUsed*/) {}
    static void A10_SpriteUsed(const SpriteInstance& /*sprite*/, A10_SpriteUsedType /*type*/,
                               const Vendor::VendorContext* /*context*/) {}

    // --- Progress ---

    // The three lists describe the rewards of the new level.
    static void A27_PlayerLevelUp(int32_t /*previousLevel*/, int32_t /*currentLevel*/,
                                  std::span<const std::string> /*rewardedIds*/,
                                  std::span<const float> /*rewardedQuant*/,
                                  const std::vector<bool>& /*shouldNotify*/) {}

    // --- Missions ---

    // Names the mission in the event of the purchase that follows.
    static void SetSkippingMission(const Mission& /*mission*/) {}

    // --- The tutorial ---

    static void A1_LogFTUEEvent(std::string_view /*step_id*/, std::string_view /*step_name*/,
                                int32_t /*priority*/) {}
    static void A1_LogDurableSpriteEquippedFTUEEvent() {}

    // --- The store ---

    static void A2_BenefitGranted(const VendorProduct& /*product*/, int32_t /*quantity*/,
                                  const Vendor::VendorContext* /*context*/, ProvideContentSource /*source*/,
                                  std::string_view /*benefitSource*/) {}
    static void A3_BenefitUsed(const VendorProduct& /*product*/, int32_t /*quantity*/,
                               const Vendor::VendorContext& /*context*/, std::string_view /*source*/) {}
    static void A5_InAppPurchaseCompleted(const IAPTransactionInfo& /*purchase*/,
                                          bool /*isAutoSuggestedPurchase*/) {}
    // Takes the contents from PrizeManager's log.
    static void A11_MysteryBoxOpened() {}
    static void A12_IncentivisedAdRewarded(const VendorProduct& /*product*/, int32_t /*quantity*/,
                                           std::string_view /*provider*/) {}
    static void MerchandiseButtonPressed() {}
    static void TurboChargerClosed(int32_t /*videosWatched*/) {}
    static void A1_LogVIPBuyButtonClicked() {}
    static void A1_VipModePurchased() {}
    static void A21_AdShown(std::string_view /*adProvider*/, bool /*rewarded*/, bool /*skipped*/) {}
    static void A28_TargettedOfferAction(std::string_view /*actionType*/, std::string_view /*productId*/,
                                         bool /*isBlank*/) {}
    static void A9_CharacterUpgrade(const Vendor::VendorContext& /*vendorContext*/) {}
    static void A19_SpriteGranted(const SpriteInstance& /*sprite*/, std::string_view /*benefitSource*/) {}
};

} // namespace Zephrun
