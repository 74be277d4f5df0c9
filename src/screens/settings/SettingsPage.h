#pragma once

#include "store/notifications/NotificationManager.h"
#include "ui/pages/MenuPage.h"

namespace platform {
class Button;
class Text;
class Toggle;
} // namespace platform

namespace Zephrun {

// The settings. Changes take effect at once, and leaving the page records them in one transaction.
class SettingsPage : public MenuPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void Hide() override;
    void StoreChanges() override;

    // --- The switches ---
    void ToggleMusicVolume();
    void ToggleSfxVolume();
    void ToggleSpriteNotification();
    void ToggleTicketNotification();
    void ToggleEventOverNotification();
    void TogglePushNotification();
    void TogglePlayReminder();
    void ToggleKRRReminder();
    void ToggleKavumBoostReminder();

    // --- The buttons ---
    void ReplayTutorial();
    void DisplayAchievements();
    void OpenAppSettings();
    void SendSupportEmail();
    void Action_OptOut();
    void Action_PrivacyPolicyClicked();
    void Action_TermsOfUseClicked();
    void Action_SetAgeClicked();
    void Action_DeleteUser();
    void ShowGiftCodeDialog();
    // The publisher's pages.
    void Trigger_AppInformation();
    void Trigger_TermsOfServiceSelected();
    void Trigger_PrivacySelected();
    void Trigger_ThirdInformation();
    void Trigger_GameManager();
    // Answers a request for the address of a web page.
    void OpenWebViewCallback(bool success, const std::string& url);

    // Whether the player is old enough for notifications.
    bool m_notificationAgeLimit() const { return m_allowsNotifications; }
    // The adverts are not personalised, because of the player's choice or age.
    bool HasOptedOut() const;
    bool IsLoggedInToGameCenter() const;
    bool IsLoggedOutOfGameCenter() const { return !IsLoggedInToGameCenter(); }

protected:
    void OnStart() override;
    void OnSuspend(bool suspended) override;

private:
    using NotificationType = NotificationManager::NotificationType;

    void Event_PlayersAgeRangeSet(PlayerStateWriter&);
    void Event_PlayerStateLoadComplete(const PlayerState&);
    void ReadProfile();
    void SetNotification(const Ref<Toggle>& toggle, std::initializer_list<NotificationType> types);
    void UpdateNotificationAlert();
    void ShowAccount();
    void ShowOptOut();
    void ShowPublisherPage(std::string_view name);

    Ref<Toggle> m_MusicToggle;
    Ref<Toggle> m_SFXToggle;
    Ref<Toggle> m_spriteNotification;
    Ref<Toggle> m_ticketNotification;
    Ref<Toggle> m_eventOverNotification;
    Ref<Toggle> m_pushNotification;
    Ref<Toggle> m_playReminderNotification;
    Ref<Toggle> m_krrReminderNotification;
    Ref<Toggle> m_kavumBoostReminderNotification;
    Ref<Object> m_notificationAlert; // notifications are switched off on the device
    Ref<Button> m_resetTutorialButton;
    Ref<Text> m_VersionText;
    Ref<Text> m_buildNumber; // the publisher's account
    Ref<Text> m_AccountNumText;
    Ref<Text> m_supportAddress;
    Ref<Object> m_OptOutPanel;
    Ref<Object> m_noConnectionHint;

    bool m_allowsNotifications = true;
    // False while the page sets its own switches, which then change nothing.
    bool m_pageActive = false;
    bool m_waitingForUrls = false;
};

} // namespace Zephrun
