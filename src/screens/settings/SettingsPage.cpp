/*
 * Copies the stored volumes and notification choices into the page's switches, and passes each
 * change of a switch on to GlobalSettings or NotificationScheduler. Show() and a newly loaded
 * profile both go through ReadProfile(), which fills everything again. m_pageActive separates the
 * two directions: it is false while the page fills its switches and after Hide(), and the switch
 * handlers then do nothing. Hide() commits the changes through StoreChanges() before it clears
 * that flag. Parts that the layout leaves out are null and are skipped.
 */
#include "screens/settings/SettingsPage.h"

#include "core/events/PQEventDispatch.h"
#include "platform/device/Device.h"
#include "platform/files/SettingsFile.h"
#include "platform/interface/Button.h"
#include "platform/interface/Text.h"
#include "platform/interface/Toggle.h"
#include "platform/text/Format.h"
#include "platform/text/PercentEncoding.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/achievements/AchievementsManager.h"
#include "publisher/legal/AgeLimitManager.h"
#include "publisher/legal/LegalModule.h"
#include "publisher/legal/ZephrunLegalPlugin.h"
#include "publisher/plugin/PluginMarovoAndroid.h"
#include "publisher/plugin/Utils.h"
#include "publisher/session/MarovoSDKUtil.h"
#include "server/ServerDispatch.h"
#include "server/friends/BXPluginSocial.h"
#include "shell/VersionIdentifiers.h"
#include "shell/settings/GlobalSettings.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/notifications/NotificationScheduler.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(SettingsPage, MenuPage, Event_PlayersAgeRangeSet, Event_PlayerStateLoadComplete, ToggleMusicVolume,
         ToggleSfxVolume, ToggleSpriteNotification, ToggleTicketNotification, ToggleEventOverNotification,
         TogglePushNotification, TogglePlayReminder, ToggleKRRReminder, ToggleKavumBoostReminder,
         ReplayTutorial, DisplayAchievements, OpenAppSettings, SendSupportEmail, Action_OptOut,
         Action_PrivacyPolicyClicked, Action_TermsOfUseClicked, Action_SetAgeClicked, Action_DeleteUser,
         ShowGiftCodeDialog, Trigger_AppInformation, Trigger_TermsOfServiceSelected, Trigger_PrivacySelected,
         Trigger_ThirdInformation, Trigger_GameManager, m_notificationAgeLimit, HasOptedOut,
         IsLoggedInToGameCenter, IsLoggedOutOfGameCenter, m_MusicToggle, m_SFXToggle, m_spriteNotification,
         m_ticketNotification, m_eventOverNotification, m_pushNotification, m_playReminderNotification,
         m_krrReminderNotification, m_kavumBoostReminderNotification, m_notificationAlert,
         m_resetTutorialButton, m_VersionText, m_buildNumber, m_AccountNumText, m_supportAddress,
         m_OptOutPanel, m_noConnectionHint)

namespace {

using TextId = LanguageStringIdentifier;

// A switch that the layout lacks counts as off.
bool IsOn(const Ref<Toggle>& toggle) { return toggle && toggle->isOn(); }

void SetOn(const Ref<Toggle>& toggle, bool isOn) {
    if (toggle) toggle->SetIsOn(isOn);
}

// Null if the plugin does not exist yet or has no module, so callers have to test the result
// before they use it.
Corvane::LegalModule* Legal() {
    return ZephrunLegalPlugin::NotNull() ? ZephrunLegalPlugin::Instance()->LegalModuleInstance() : nullptr;
}

bool AllowsNotifications() {
    return !AgeLimitManager::IsFeatureBlocked(AgeLimitManager::FeatureAgeRangeGated::Notifications);
}

} // namespace

// --- Showing ---

void SettingsPage::OnStart() {
    MenuPage::OnStart();
    PQEventDispatch::RegisterInterest(EventNames::PlayersAgeRangeSet, this);
    // GlobalSettings reads the volumes first.
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this,
                                      PQEventDispatch::Priority::Low);
    if (m_noConnectionHint) m_noConnectionHint->SetActive(false);
}

void SettingsPage::Show(const Value& parameters) {
    MenuPage::Show(parameters);
    ReadProfile();
}

// The player may have logged in to another account on this page.
void SettingsPage::Event_PlayerStateLoadComplete(const PlayerState&) {
    // While the page is hidden nothing needs to be read, because the next Show() reads the profile
    // anyway.
    if (m_pageActive) ReadProfile();
}

void SettingsPage::ReadProfile() {
    // This has to come before the first SetOn(), and the line that sets the flag again has to stay
    // last. Otherwise the handler of a switch could write a value back while the others still show
    // the previous profile.
    m_pageActive = false;
    m_allowsNotifications = AllowsNotifications();
    // A switch knows only on and off, so a stored volume of 0.3 shows as on, just like 1.
    SetOn(m_MusicToggle, GlobalSettings::CurrentMusicVolume() > 0);
    SetOn(m_SFXToggle, GlobalSettings::CurrentSfxVolume() > 0);
    ShowAccount();

    const PlayerState& profile = *PlayerState::Instance();
    SetOn(m_spriteNotification, profile.IsNotificationEnabled(NotificationType::FreeSpriteDrop));
    SetOn(m_ticketNotification, profile.IsNotificationEnabled(NotificationType::TicketsRefilled));
    // This switch stands for two types but shows the state of EventIsEnding alone.
    // ToggleEventOverNotification() sets both together, which keeps them equal after a change made
    // here.
    SetOn(m_eventOverNotification, profile.IsNotificationEnabled(NotificationType::EventIsEnding));
    SetOn(m_pushNotification, profile.IsNotificationEnabled(NotificationType::PushNotifications));
    SetOn(m_playReminderNotification, profile.IsNotificationEnabled(NotificationType::PlayReminder));
    SetOn(m_krrReminderNotification, profile.IsNotificationEnabled(NotificationType::KorrinRingReminder));
    SetOn(m_kavumBoostReminderNotification,
          profile.IsNotificationEnabled(NotificationType::KavumBoostReminder));

    // The tutorial can be replayed only after both of its phases are complete. With just one of
    // them done, the button is visible but does not react.
    if (m_resetTutorialButton) {
        m_resetTutorialButton->interactable =
            FTUEManager::IsPhaseComplete(FTUEManager::Phase::Tutorial_Gameplay) &&
            FTUEManager::IsPhaseComplete(FTUEManager::Phase::Tutorial_Junction);
    }
    ShowOptOut();
    UpdateNotificationAlert();
    m_pageActive = true;
}

void SettingsPage::ShowAccount() {
    if (m_VersionText)
        m_VersionText->text =
            Format(PQLanguage::GetText(TextId::LABEL_SETTINGS_VERSION_NUMBER), VersionIdentifiers::Version);
    // Despite the name of the field, this is the id of the publisher's account, and it is shown in
    // masked form.
    if (m_buildNumber) m_buildNumber->text = Utils::Masked(MarovoSDKInit::Instance().Open_id);
    // A text argument, because an id has no separators.
    if (m_AccountNumText)
        m_AccountNumText->text = Format(PQLanguage::GetText(TextId::LABEL_SETTINGS_ACCOUNT_ID),
                                        ToText(ServerDispatch::SafeLocalPlayerID()));
    // For a player whose device cannot open links.
    if (m_supportAddress) m_supportAddress->text = SettingsFile::Get("support.mail");
}

// Called again after an opt-out, because the module's answer may have changed. Without a legal
// module the panel is hidden.
void SettingsPage::ShowOptOut() {
    if (m_OptOutPanel) m_OptOutPanel->SetActive(Legal() && Legal()->CanShowOptOutAdsButton());
}

// The order of the tests matters: Legal() also proves that the plugin exists, so Instance() can be
// used after it. Until access is granted the result is false, even if there is no consent to
// behavioural adverts.
bool SettingsPage::HasOptedOut() const {
    return Legal() && ZephrunLegalPlugin::Instance()->AccessGranted() &&
           !ZephrunLegalPlugin::Instance()->ConsentedBehaviouralAds();
}

// The handlers have already applied the changes, so the writer has none of its own to make. Its
// disposal ends the transaction. On a page that is not active this does nothing, so a second
// Hide() writes nothing.
void SettingsPage::StoreChanges() {
    if (m_pageActive) PlayerStateWriter("Saving Settings").Dispose();
}

void SettingsPage::Hide() {
    // Must come before the flag is cleared, or StoreChanges() would return without storing.
    StoreChanges();
    m_pageActive = false;
    MenuPage::Hide();
}

void SettingsPage::OnSuspend(bool suspended) {
    MenuPage::OnSuspend(suspended);
    // The player may come back from the device's settings, where notifications can be switched on
    // or off. The alert is therefore computed again on each return to the game.
    if (!suspended) UpdateNotificationAlert();
}

void SettingsPage::Event_PlayersAgeRangeSet(PlayerStateWriter&) {
    // The age decides whether notifications are allowed. A hidden page can ignore the event,
    // because ReadProfile() asks again at the next showing.
    if (m_pageActive) m_allowsNotifications = AllowsNotifications();
}

bool SettingsPage::IsLoggedInToGameCenter() const {
    return BXPluginSocial::LocalLoggedIn(BXSocialNetworkType::GameCenter);
}

// --- The switches ---

void SettingsPage::ToggleMusicVolume() {
    // A switch sets full volume or silence. A stored 0.3 that is switched off and on again
    // therefore ends as 1.
    if (m_pageActive && GlobalSettings::NotNull() && m_MusicToggle)
        GlobalSettings::Instance()->ChangeMusicVolume(m_MusicToggle->isOn() ? 1.0f : 0.0f);
}

void SettingsPage::ToggleSfxVolume() {
    if (m_pageActive && GlobalSettings::NotNull() && m_SFXToggle)
        GlobalSettings::Instance()->ChangeSfxVolume(m_SFXToggle->isOn() ? 1.0f : 0.0f);
}

// Gives every listed type the state of the one switch. The alert is updated afterwards, since it
// depends on which switches are on.
void SettingsPage::SetNotification(const Ref<Toggle>& toggle, std::initializer_list<NotificationType> types) {
    if (!m_pageActive || !toggle || NotificationScheduler::IsNull()) return;
    for (const NotificationType type : types)
        NotificationScheduler::Instance()->SetNotificationEnabled(type, toggle->isOn());
    UpdateNotificationAlert();
}

void SettingsPage::ToggleSpriteNotification() {
    SetNotification(m_spriteNotification, {NotificationType::FreeSpriteDrop});
}
void SettingsPage::ToggleTicketNotification() {
    SetNotification(m_ticketNotification, {NotificationType::TicketsRefilled});
}
void SettingsPage::ToggleEventOverNotification() {
    SetNotification(m_eventOverNotification,
                    {NotificationType::CollectPrize, NotificationType::EventIsEnding});
}
void SettingsPage::TogglePushNotification() {
    SetNotification(m_pushNotification, {NotificationType::PushNotifications});
}
void SettingsPage::TogglePlayReminder() {
    SetNotification(m_playReminderNotification, {NotificationType::PlayReminder});
}
void SettingsPage::ToggleKRRReminder() {
    SetNotification(m_krrReminderNotification, {NotificationType::KorrinRingReminder});
}
void SettingsPage::ToggleKavumBoostReminder() {
    SetNotification(m_kavumBoostReminderNotification, {NotificationType::KavumBoostReminder});
}

// The alert appears when the player wants something that the device blocks. With the ticket switch
// on and notifications off on the device it shows. It goes away when the device allows them, or
// when all four switches tested here are off.
void SettingsPage::UpdateNotificationAlert() {
    if (!m_notificationAlert) return;
    const bool wantsAny = IsOn(m_spriteNotification) || IsOn(m_ticketNotification) ||
                          IsOn(m_eventOverNotification) || IsOn(m_pushNotification);
    m_notificationAlert->SetActive(!Utils::AreNotificationsEnabled() && wantsAny);
}

// --- The buttons ---

void SettingsPage::ReplayTutorial() { FTUEManager::ReplayTutorial(); }

void SettingsPage::DisplayAchievements() {
    // Progress is reported before the list opens, so that the list can include it.
    if (const AchievementsManager* achievements = AchievementsManager::Instance())
        achievements->ReportAllProgress();
    BXPluginSocial::DisplayAchievements();
}

void SettingsPage::OpenAppSettings() { Utils::OpenAppSettings(); }

// Opens the player's mail program with a prepared message that names the version, account and
// device. The device id is masked before it goes into the text.
void SettingsPage::SendSupportEmail() {
    const std::string body =
        Format("Velko Kavum Version: {0} \nAccount Number: {1} \nDeviceID: {2} "
               "\nDevice: {3} \nOperating System: {4} "
               "\nPlease add feedback below:\n\n",
               VersionIdentifiers::Version, ServerDispatch::SafeLocalPlayerID(),
               Utils::Masked(Utils::GetDeviceId()), Device::Model(), Device::OperatingSystem());
    // Subject and body are encoded separately, after the body's placeholders are filled. Their
    // spaces, line breaks and any & would otherwise break the link, while the & and = between the
    // parts have to stay as they are.
    Device::OpenLink(Format("mailto:{0}?subject={1}&body={2}", SettingsFile::Get("support.mail"),
                            PercentEncode("Zephrun 2: Velko Kavum Customer Service Request"),
                            PercentEncode(body)));
}

void SettingsPage::Action_OptOut() {
    if (Corvane::LegalModule* const legal = Legal()) legal->OptOutAds();
    // Hides the panel at once if the module no longer offers the choice.
    ShowOptOut();
}

void SettingsPage::Action_PrivacyPolicyClicked() {
    // Without the plugin the button does nothing. The same holds for the terms of use below.
    if (const auto* plugin = PluginMarovoAndroid::Instance())
        plugin->GotoWebDialog(SettingsFile::Get("legal.privacyPolicy"));
}

void SettingsPage::Action_TermsOfUseClicked() {
    if (const auto* plugin = PluginMarovoAndroid::Instance())
        plugin->GotoWebDialog(SettingsFile::Get("legal.termsOfUse"));
}

void SettingsPage::Action_SetAgeClicked() {
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::age_gate, Value::Of(true));
}
void SettingsPage::Action_DeleteUser() {
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::delete_user_data);
}
void SettingsPage::ShowGiftCodeDialog() {
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::zn_gift_code);
}

// --- The publisher's pages ---

void SettingsPage::ShowPublisherPage(std::string_view name) {
    // The flag is shared with Trigger_GameManager(), so neither can start while a call of the
    // other is still running. It is released as soon as the call returns.
    if (std::exchange(m_waitingForUrls, true)) return;
    MarovoSDKUtil::Instance().ShowPrivacyAgreement(name);
    m_waitingForUrls = false;
}

void SettingsPage::Trigger_AppInformation() { ShowPublisherPage("app_information"); }
void SettingsPage::Trigger_TermsOfServiceSelected() { ShowPublisherPage("eula"); }
void SettingsPage::Trigger_PrivacySelected() { ShowPublisherPage("privacy_policy"); }
void SettingsPage::Trigger_ThirdInformation() { ShowPublisherPage("third_information"); }

void SettingsPage::Trigger_GameManager() {
    if (std::exchange(m_waitingForUrls, true)) return;
    MarovoSDKUtil::Instance().OpenSetPermissionsManagement();
    m_waitingForUrls = false;
}

// The url is used only on success. A failure shows the hint about the connection, if the layout
// has one, and opens nothing.
void SettingsPage::OpenWebViewCallback(bool success, const std::string& url) {
    if (success)
        ZephrunLegalPlugin::OpenWebView(url);
    else if (m_noConnectionHint)
        m_noConnectionHint->SetActive(true);
}

} // namespace Zephrun
