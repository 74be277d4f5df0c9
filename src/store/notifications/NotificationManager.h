#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/text/DateTime.h"

#include <deque>
#include <map>

namespace Zephrun {

class PlayerState;
class PlayerStateWriter;
class PQPropertyList;

// Manages the reminders that the player can enable or disable, and asks once whether there may be any.
// Requests wait until legal access is granted. This edition has no notification service, so a request that
// passes its checks is only logged for developers.
class NotificationManager : public MonoSingleton<NotificationManager> {
    REFLECTED
public:
    enum class NotificationType : int32_t {
        PlayReminder,
        TicketsRefilled,
        FreeSpriteDrop,
        EventIsEnding,
        CollectPrize,
        PushNotifications,
        KorrinRingReminder,
        KavumBoostReminder
    };
    // What the game does when the player opens the notification; see DeepLinkingUtilities.
    using Parameters = std::map<std::string, std::string, std::less<>>;

    void ScheduleNotification(std::string message, DateTime fireDate, NotificationType notificationType,
                              std::string id = {}, Parameters actionAndParams = {});
    void CancelNotifications(NotificationType type);
    void CancelNotification(NotificationType type, std::string id);
    void CancelAllNotifications();
    void TryPromptForNotifications();

    void SetNotificationEnabled(NotificationType notificationType, bool enabled);
    // Opens the dialog that asks the player, if it is time for it. Returns whether it did.
    bool TryEnableNotificationScheduling() const;
    // The player's answer in that dialog.
    void NotificationResult(bool confirmed);
    // The player's answer to the device's own question.
    void UserRegisteredNotificationSettings(bool positiveResponse);
    bool HasPromptedForNotifications() const { return m_promptedForNotifications; }

    // The device receives no push notifications in this edition.
    static bool IsDevicePushNotificationTokenAvailable() { return false; }
    static std::string GetDevicePushNotificationToken() { return {}; }
    void HandleReceivedNotifications(bool /*booting*/) {}

protected:
    void OnCreate() override;
    void OnSuspend(bool suspended) override;

private:
    struct Command {
        enum class Kind { Schedule, Cancel, ApplicationPause, TryPrompt, InitialCheck };

        Kind What;
        NotificationType Type = NotificationType::PlayReminder;
        std::string Id;
        std::string Message;
        DateTime FireDate;
        Parameters ActionAndParams;
    };

    void Event_OnPropertyStoreLoad(PQPropertyList& properties);
    void Event_OnPropertyStoreSave(PQPropertyList& properties);
    void Event_PlayerStateCreated(PlayerStateWriter& writer);
    void Event_PlayerStateMigrated(PlayerStateWriter& writer, const PlayerState& oldState,
                                   int32_t newVersion);
    void Event_LegalAccessGranted();
    void ApplicationQuit();

    void CheckLegalAccessForNotificationCommand(Command command);
    Routine RunQueue();
    Routine Run(Command command);
    Routine TryPrompt();
    static void Schedule(const Command& command);
    static void UpdateNotificationPreferences();

    bool m_promptedForNotifications = false; // the player may be asked no more
    bool m_canPromptForNotifications = false;
    std::deque<Command> m_notificationCommandQueue;
    RoutineHandle m_queueRoutine;
};

// The two buttons of the dialog "notification_prompt".
class NotificationUIHelper : public Component {
    REFLECTED
public:
    void AcceptNotifications() const { Answer(true); }
    void RejectNotifications() const { Answer(false); }

private:
    static void Answer(bool confirmed) {
        if (NotificationManager* manager = NotificationManager::Instance())
            manager->NotificationResult(confirmed);
    }
};

} // namespace Zephrun
