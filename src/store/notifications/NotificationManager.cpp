#include "store/notifications/NotificationManager.h"

#include "analytics/Telemetry.h"
#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "core/save/PQPropertyList.h"
#include "core/values/EnumUtilities.h"
#include "profile/PlayerStateWriter.h"
#include "publisher/legal/AgeLimitManager.h"
#include "publisher/legal/LegalModule.h"
#include "publisher/legal/ZephrunLegalPlugin.h"
#include "publisher/plugin/PQPluginController.h"
#include "publisher/plugin/Utils.h"
#include "server/ServerDispatch.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "store/notifications/NotificationScheduler.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

DESCRIBE_ENUM(Zephrun::NotificationManager::NotificationType, PlayReminder, TicketsRefilled, FreeSpriteDrop,
              EventIsEnding, CollectPrize, PushNotifications, KorrinRingReminder, KavumBoostReminder)

namespace Zephrun {

DESCRIBE(NotificationManager, MonoSingleton<NotificationManager>, Event_OnPropertyStoreLoad,
         Event_OnPropertyStoreSave, Event_PlayerStateCreated, Event_PlayerStateMigrated,
         Event_LegalAccessGranted)
DESCRIBE(NotificationUIHelper, Component, AcceptNotifications, RejectNotifications)

namespace {

using Type = NotificationManager::NotificationType;

constexpr std::string_view promptedKey = "PromptedForNotifications";

void SetAll(PlayerState::EditablePlayerState& profile, bool enabled) {
    for (const Type type : EnumUtilities::GetValues<Type>()) profile.SetNotificationEnabled(type, enabled);
}

bool HasAccess() { return ZephrunLegalPlugin::NotNull() && ZephrunLegalPlugin::Instance()->AccessGranted(); }

// A player below the age of consent, who never passes the permission step.
bool IsChild() {
    using Corvane::LegalModule;
    return HasAccess() &&
           ZephrunLegalPlugin::Instance()->LegalModuleInstance()->GetAgeType() != LegalModule::AgeType::Over;
}

} // namespace

void NotificationManager::OnCreate() {
    MonoSingleton::OnCreate();
    PQPluginController::OnGameApplicationQuit() += {this, &NotificationManager::ApplicationQuit};
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateCreated, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateMigrated, this);
    PQEventDispatch::RegisterInterest(EventNames::LegalAccessGranted, this);
}

void NotificationManager::ApplicationQuit() {
    PQPluginController::OnGameApplicationQuit() -= {this, &NotificationManager::ApplicationQuit};
    PQEventDispatch::UnregisterAllInterests(this);
}

// --- Saving ---

void NotificationManager::Event_OnPropertyStoreLoad(PQPropertyList& properties) {
    m_promptedForNotifications = properties.AsBool(promptedKey, m_promptedForNotifications);
}

void NotificationManager::Event_OnPropertyStoreSave(PQPropertyList& properties) {
    properties.AddProperty(promptedKey, m_promptedForNotifications);
}

void NotificationManager::Event_PlayerStateCreated(PlayerStateWriter& writer) {
    SetAll(writer.PlayerState, false);
    writer.PlayerState.SetDeviceNotificationPromptShown(false);
    writer.PlayerState.SetInGameNotificationPromptShown(false);
}

// Older formats had a flag for each kind, then a map by name.
void NotificationManager::Event_PlayerStateMigrated(PlayerStateWriter& writer, const PlayerState& oldState,
                                                    int32_t newVersion) {
    PlayerState::EditablePlayerState& profile = writer.PlayerState;
    if (newVersion == 2) {
        if (oldState.SeenEventRewardPopup)
            profile.SetNotificationEnabled(Type::CollectPrize, oldState.EventOverNotificationEnabled);
        if (oldState.SeenTicketsOverPopup)
            profile.SetNotificationEnabled(Type::TicketsRefilled, oldState.TicketNotificationEnabled);
        if (oldState.SeenEventNearlyOverPopup)
            profile.SetNotificationEnabled(Type::EventIsEnding, oldState.EventNearlyOverNotificationEnabled);
        profile.SetNotificationEnabled(Type::FreeSpriteDrop, oldState.SpriteNotificationEnabled);
        profile.SetNotificationEnabled(Type::PlayReminder, true);
        profile.SetDeviceNotificationPromptShown(true);
    } else if (newVersion == 5) {
        profile.SetNotificationEnabled(Type::PushNotifications, true);
    } else if (newVersion == 7) {
        const TextMap<bool>& enabled = oldState.NotificationsEnabled;
        const auto reminder = enabled.find("PlayReminder");
        for (const Type type : {Type::PlayReminder, Type::KorrinRingReminder})
            profile.SetNotificationEnabled(type, reminder == enabled.end() || reminder->second);
        for (const Type type : {Type::PlayReminder, Type::TicketsRefilled, Type::FreeSpriteDrop,
                                Type::EventIsEnding, Type::CollectPrize, Type::PushNotifications}) {
            const auto entry = enabled.find(EnumName(type));
            if (entry == enabled.end()) continue;
            profile.SetNotificationEnabled(type, entry->second);
            profile.SetInGameNotificationPromptShown(true);
        }
    }
}

// --- Requests ---

void NotificationManager::ScheduleNotification(std::string message, DateTime fireDate,
                                               NotificationType notificationType, std::string id,
                                               Parameters actionAndParams) {
    CheckLegalAccessForNotificationCommand({.What = Command::Kind::Schedule,
                                            .Type = notificationType,
                                            .Id = std::move(id),
                                            .Message = std::move(message),
                                            .FireDate = fireDate,
                                            .ActionAndParams = std::move(actionAndParams)});
}

void NotificationManager::CancelNotifications(NotificationType type) { CancelNotification(type, {}); }

void NotificationManager::CancelNotification(NotificationType type, std::string id) {
    CheckLegalAccessForNotificationCommand(
        {.What = Command::Kind::Cancel, .Type = type, .Id = std::move(id)});
}

void NotificationManager::CancelAllNotifications() {
    CheckLegalAccessForNotificationCommand({Command::Kind::Cancel});
}

void NotificationManager::TryPromptForNotifications() {
    CheckLegalAccessForNotificationCommand({Command::Kind::TryPrompt});
}

void NotificationManager::OnSuspend(bool) {
    CheckLegalAccessForNotificationCommand({Command::Kind::ApplicationPause});
}

void NotificationManager::Event_LegalAccessGranted() {
    m_canPromptForNotifications = true;
    CheckLegalAccessForNotificationCommand({Command::Kind::InitialCheck});
}

// While the player may not be asked, only one command waits, and the others are dropped.
void NotificationManager::CheckLegalAccessForNotificationCommand(Command command) {
    if (!m_queueRoutine.IsRunning() && HasAccess()) {
        StartRoutine(Run(std::move(command)));
        return;
    }
    if (m_canPromptForNotifications || m_notificationCommandQueue.empty())
        m_notificationCommandQueue.push_back(std::move(command));
    if (!m_queueRoutine.IsRunning()) m_queueRoutine = StartRoutine(RunQueue());
}

Routine NotificationManager::RunQueue() {
    while (!HasAccess()) co_await NextFrame();
    while (!m_canPromptForNotifications) co_await NextFrame();
    while (!m_notificationCommandQueue.empty()) {
        Command command = std::move(m_notificationCommandQueue.front());
        m_notificationCommandQueue.pop_front();
        Routine running = Run(std::move(command));
        co_await running;
    }
}

Routine NotificationManager::Run(Command command) {
    if (command.What == Command::Kind::Schedule) Schedule(command);
    if (command.What == Command::Kind::InitialCheck && !m_promptedForNotifications) {
        TryPromptForNotifications();
        // A child comes here at each start, and keeps the answer.
        if (!IsChild()) UpdateNotificationPreferences();
    }
    if (command.What == Command::Kind::TryPrompt) {
        Routine prompt = TryPrompt();
        co_await prompt;
    }
}

Routine NotificationManager::TryPrompt() {
    while (!HasAccess()) co_await NextFrame();
    while (!m_canPromptForNotifications) co_await NextFrame();
    if (IsChild())
        m_canPromptForNotifications = false;
    else
        m_promptedForNotifications = true;
}

void NotificationManager::Schedule(const Command& command) {
    using Feature = AgeLimitManager::FeatureAgeRangeGated;
    const PlayerState* const profile = PlayerState::Instance();
    if (!Utils::AreNotificationsEnabled() || AgeLimitManager::IsFeatureBlocked(Feature::Notifications) ||
        !profile || !profile->IsNotificationEnabled(command.Type))
        return;
    PQOutput::LogFormat("Reminder {0} at {1}: {2}", EnumName(command.Type), command.FireDate.ToText(),
                        command.Message);
}

// --- The player's choice ---

void NotificationManager::UpdateNotificationPreferences() {
    const PlayerState& profile = *PlayerState::Instance();
    // Without this check, the transaction would upload the profile of a player who has not played yet.
    if (profile.NotificationsEnabledFlags == 0 && !profile.DeviceNotificationPromptShown &&
        !profile.InGameNotificationPromptShown)
        return;
    PlayerStateWriter writer("Notification enabling");
    SetAll(writer.PlayerState, false);
    writer.PlayerState.SetDeviceNotificationPromptShown(false);
    writer.PlayerState.SetInGameNotificationPromptShown(false);
    writer.Dispose();
}

void NotificationManager::SetNotificationEnabled(NotificationType notificationType, bool enabled) {
    NonCriticalPlayerStateWriter writer;
    writer.PlayerState.SetNotificationEnabled(notificationType, enabled);
    writer.Dispose();
    if (enabled)
        TryPromptForNotifications();
    else
        CancelNotifications(notificationType);
    if (ServerDispatch* server = ServerDispatch::Instance();
        server && notificationType == NotificationType::PushNotifications)
        server->RequestResendPushToken();
}

bool NotificationManager::TryEnableNotificationScheduling() const {
    const PlayerState& profile = *PlayerState::Instance();
    const bool mayAsk =
        profile.InGameNotificationPromptShown
            ? profile.NotificationsEnabledFlags != 0 && !m_promptedForNotifications && !IsChild()
            : !m_promptedForNotifications || Utils::AreNotificationsEnabled();
    if (mayAsk) DialogSystem::Instance()->ShowPage(DialogPageIdentifier::notification_prompt);
    return mayAsk;
}

void NotificationManager::NotificationResult(bool confirmed) {
    Telemetry::A25_NotificationDialogShown(confirmed);
    PlayerStateWriter writer("Notification enabling");
    SetAll(writer.PlayerState, confirmed);
    writer.PlayerState.SetInGameNotificationPromptShown(true);
    writer.Dispose();
    if (NotificationScheduler* reminders = NotificationScheduler::Instance(); confirmed && reminders)
        reminders->RefreshReminders();
    TryPromptForNotifications();
}

void NotificationManager::UserRegisteredNotificationSettings(bool positiveResponse) {
    if (PlayerState::Instance()->DeviceNotificationPromptShown) return;
    PlayerStateWriter writer("SetDeviceNotificationPromptShown");
    writer.PlayerState.SetDeviceNotificationPromptShown(true);
    writer.Dispose();
    if (positiveResponse) return;

    using TextId = LanguageStringIdentifier;
    DialogGeneralInformation::DisplayProperties question;
    question.m_titleID = TextId::NOTIFICATION_DEVICE_OFF_TITLE;
    question.m_informationLabelID = TextId::NOTIFICATION_DEVICE_OFF_BODY;
    question.m_positiveButtonLabelID = TextId::ACTION_YES;
    question.m_negativeButtonLabelID = TextId::ACTION_NO;
    question.m_closeButtonEnabled = false;
    question.m_confirmationCallback = [] { Utils::OpenAppSettings(); };
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(question, true);
}

} // namespace Zephrun
