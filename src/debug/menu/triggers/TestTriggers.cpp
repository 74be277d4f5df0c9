/*
 * Sets off errors, adverts, notifications and reward dialogs on demand, by calling the subsystems
 * concerned with sample values or with the values set on the button. The click handlers hand the
 * work over and keep no result. Only the local reminder takes more than one step: its click starts
 * a routine that waits over several frames before it schedules anything. The notification and
 * ladder handlers do nothing when the manager or session they need does not exist.
 */
#include "debug/menu/triggers/TestTriggers.h"

#include "core/log/PQOutput.h"
#include "platform/interface/Button.h"
#include "platform/objects/Time.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "publisher/adverts/InterstitialAdsManager.h"
#include "server/ServerDispatch.h"
#include "server/records/InboxRecords.h"
#include "store/Vendor.h"
#include "store/notifications/DeepLinkingUtilities.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

DESCRIBE_ENUM(Zephrun::DebugShowAdHandler::AdType, Interstitial, RewardedVideo)

namespace Zephrun {

DESCRIBE(DebugTriggerError, Component, Click)
DESCRIBE(DebugTestNativeLogError, DebugButton)
DESCRIBE(DebugTestCrashReport, DebugButton)
DESCRIBE(DebugCrash, DebugButton, m_crasher)
DESCRIBE(UncaughtException, Component)
DESCRIBE(DebugShowAdHandler, DebugButton, m_adType)
DESCRIBE(TriggerNotificationDebugHandler, DebugButton, m_notificationType)
DESCRIBE(TriggerPushNotificationDebugHandler, DebugButton, m_targetIds0, m_targetIds1, m_message, m_launch)
DESCRIBE(LaunchLevelUpRewardInterstitial, DebugButton, ButtonText)

// --- Errors ---

void DebugTriggerError::OnEnable() {
    Component::OnEnable();
    // This component is not a DebugButton, so it registers its own click. OnDisable removes the
    // same pair of object and method, so that enabling it again does not make one click report
    // twice.
    if (Button* button = Get<Button>()) button->onClick.Add(this, &DebugTriggerError::Click);
}

void DebugTriggerError::OnDisable() {
    if (Button* button = Get<Button>()) button->onClick.Remove(this, &DebugTriggerError::Click);
    Component::OnDisable();
}

void DebugTriggerError::Click() { PQOutput::LogError("Test error"); }

void DebugTestNativeLogError::Click() { PQOutput::TestNativeLogError(); }

void DebugCrash::Click() {
    if (m_crasher) m_crasher->SetActive(true);
}

void UncaughtException::OnFrame() {
    // Deactivating has to come before the throw, since nothing after the throw runs. It limits the
    // test to one exception per activation; otherwise, if the exception is caught further up, the
    // next frame would throw again.
    Owner().SetActive(false);
    throw std::runtime_error("Test crash");
}

// --- Adverts and notifications ---

void DebugShowAdHandler::Click() {
    // An interstitial is requested directly and ends the click here. The rewarded video has no
    // request of its own: it is reached through a purchase of 100 units that is marked as paid by
    // an advert.
    if (m_adType == AdType::Interstitial) return InterstitialAdsManager::RequestAd();
    Vendor::PurchaseContext purchase(Vendor::ProductNames::KorrinRingProductName);
    purchase.Quantity = 100;
    purchase.PayWithIncentivisedAd = true;
    Vendor::AttemptPurchase(purchase, nullptr);
}

void TriggerNotificationDebugHandler::Click() {
    if (NotificationManager::IsNull()) return;
    NotificationManager::Instance()->TryEnableNotificationScheduling();
    // Enabling may put a question to the player, so the scheduling is left to a routine and the
    // click returns at once.
    StartRoutine(ScheduleOnceAnswered());
}

// Without the player's permission, the manager would drop the reminder.
Routine TriggerNotificationDebugHandler::ScheduleOnceAnswered() {
    while (!DialogSystem::Instance()->Empty()) co_await NextFrame();
    // The time is taken after the wait, so the ten seconds count from the moment the last dialog
    // closed, not from the click.
    NotificationManager::Instance()->ScheduleNotification(
        "Test Notification!", Time::UtcNow() + std::chrono::seconds(10), m_notificationType, {},
        DeepLinkingUtilities::ToPage("sprite_drop"));
}

void TriggerPushNotificationDebugHandler::Click() {
    ServerDispatch* const session = ServerDispatch::Instance();
    if (!session) return;
    // One message for each group of recipients. Both get the same text below, and an empty launch
    // value is passed as no value at all.
    std::vector<PostNotificationMessage> messages(2);
    messages[0].m_recipientIds.assign(m_targetIds0.begin(), m_targetIds0.end());
    messages[1].m_recipientIds.assign(m_targetIds1.begin(), m_targetIds1.end());
    for (PostNotificationMessage& message : messages) message.m_message = m_message;
    session->DoPostNotification(std::move(messages),
                                m_launch.empty() ? std::nullopt : std::optional(m_launch));
}

// --- Dialogs ---

void LaunchLevelUpRewardInterstitial::Click() {
    using enum LevelUpInterstitialDialog::InterstitialRewardType;
    ProgressLadderManager* const ladder = ProgressLadderManager::Instance();
    if (!ladder) return;
    for (const auto type : {Character, Feature, MultiplierUpgrade, PrizeBox, Combo}) {
        // All types receive the same full set of sample fields. Only Feature differs: it is named
        // "Events" and leads to the landing page, while the others use the character's name and no
        // page.
        ladder->AddInterstitialListDebug(
            {.type = type,
             .multiplierText = "+25%",
             .prizeboxText = "silver Box",
             .characterName = type == Feature ? "Events" : "Fenlo",
             .characterShortAbility = "Second Chance",
             .characterLongAbility = "One extra free revive per run",
             .characterType = CharacterDefines::Type::Fenlo,
             .showMeTargetPage = type == Feature ? MenuPageIdentifier::landing : MenuPageIdentifier::None});
    }
    // Called once after the loop, so that all five samples are in the list before the showing
    // starts.
    ladder->ShowRewardInterstitials();
}

} // namespace Zephrun
