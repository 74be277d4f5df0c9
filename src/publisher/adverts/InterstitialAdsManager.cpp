#include "publisher/adverts/InterstitialAdsManager.h"

#include "content/abilities/TurboCharger.h"
#include "core/save/PQPropertyStore.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "profile/daily/DailyLoginBonusManager.h"
#include "publisher/adverts/KavumAdSettings.h"
#include "publisher/adverts/MarovoADInterstitialLogic.h"
#include "publisher/legal/AgeLimitManager.h"
#include "screens/ladder/XPProgressManager.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "store/RateUs.h"
#include "store/notifications/NotificationManager.h"
#include "store/vip/DailyVipUpsellManager.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/popups/InterstitialTriggerController.h"

namespace Zephrun {

DESCRIBE(InterstitialAdsManager, MonoSingleton<InterstitialAdsManager>, m_earliestNotificationPromptStage,
         m_earliestRateMePromptStage)

// --- Adverts ---

bool InterstitialAdsManager::CanShowInterstitial(InterstitialType, IInterstitialProvider*& provider) {
    provider = nullptr;
    return MarovoADInterstitialLogic::Instance().IsADReady();
}

void InterstitialAdsManager::RequestAd() {
    IInterstitialProvider* provider;
    if (IsNull() || !KavumAdSettings::IsInterstitialEnabled("Standard")) return;
    if (CanShowInterstitial(InterstitialType::Standard, provider))
        MarovoADInterstitialLogic::Instance().ShowAd();
    else if (CanShowInterstitial(InterstitialType::CrossPromotion, provider) && provider)
        provider->Show(InterstitialType::CrossPromotion);
}

void InterstitialAdsManager::RegisterForAds(std::string_view dialogId, std::string_view pageId) {
    const bool isTaken =
        pageId != "None" && std::ranges::any_of(m_dialogsWithAds, [&](const DialogsWithAds& entry) {
            return entry.m_menuPage == pageId && entry.m_dialogID != dialogId;
        });
    if (!isTaken) m_dialogsWithAds.push_back({std::string(dialogId), std::string(pageId)});
}

// --- The dialogs of the landing page ---

void InterstitialAdsManager::TryShowDialogs() {
    InterstitialAdsManager* const manager = Instance();
    if (!manager) return;
    const DailyLoginBonusManager* const dailyBonus = DailyLoginBonusManager::Instance();
    const DailyVipUpsellManager* const membership = DailyVipUpsellManager::Instance();
    [[maybe_unused]] const bool hasOpened =
        manager->TryToReportFailedSave() || manager->TryToTriggerTurboChargePopup() ||
        manager->TryToTriggerStorePricesMigrationDialog() ||
        (dailyBonus && dailyBonus->TryShowDailyLoginBonusScreen()) ||
        manager->TryToTriggerNotificationPrompt() || manager->TryToTriggerRateMeApp() ||
        InterstitialTriggerController::TryToShowDialog({}) || (membership && membership->TryShowVipUpsell());
}

// Tells the player once that the game cannot save.
bool InterstitialAdsManager::TryToReportFailedSave() {
    const bool hasFailed = PQPropertyStore::HasFailed();
    if (std::exchange(m_knowsOfFailedSave, hasFailed) || !hasFailed) return false;
    DialogGeneralInformationHelper::ShowMessage(LanguageStringIdentifier::SAVE_FAILED_TITLE,
                                                LanguageStringIdentifier::SAVE_FAILED_INFO,
                                                /*enqueue*/ true);
    return true;
}

void InterstitialAdsManager::OnFailedSaveReported() {
    if (NotNull()) Instance()->m_knowsOfFailedSave = true;
}

bool InterstitialAdsManager::TryToTriggerTurboChargePopup() const {
    using enum FTUEManager::Phase;
    if (!TurboCharger::IsTurboChargerPermittedForThisUser() || !FTUEManager::IsPhaseComplete(FTUE_Events) ||
        FTUEManager::IsPhaseComplete(FTUE_TurboCharger) || !TurboCharger::IsTurboChargeAdReadyForThisUser())
        return false;
    FTUEManager::StartTurboChargerFTUE();
    return true;
}

bool InterstitialAdsManager::TryToTriggerStorePricesMigrationDialog() const {
    using TextId = LanguageStringIdentifier;
    if (!PlayerState::Instance()->ShowStorePricesMigrationDialog) return false;
    DialogGeneralInformation::DisplayProperties message;
    message.m_titleID = TextId::DIALOG_STORE_UPDATE_TITLE;
    message.m_informationLabelID = TextId::DIALOG_STORE_UPDATE_BODY;
    message.m_positiveButtonLabelID = TextId::ACTION_OK;
    message.m_negativeButtonEnabled = false;
    message.m_closeButtonEnabled = false;
    message.m_confirmationCallback = OnStorePricesMigrationDialogClosed;
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(message, /*enqueue*/ false);
    return true;
}

// Until the player has confirmed it, the message comes back.
void InterstitialAdsManager::OnStorePricesMigrationDialogClosed() {
    PlayerStateWriter writer("ShowStorePricesMigrationDialog");
    writer.PlayerState.SetShowStorePricesMigrationDialog(false);
    writer.Dispose();
}

bool InterstitialAdsManager::TryToTriggerNotificationPrompt() const {
    return FTUEManager::IsPhaseComplete(m_earliestNotificationPromptStage) &&
           !XPProgressManager::LevelUpShownSinceLastRun() &&
           !AgeLimitManager::IsFeatureBlocked(AgeLimitManager::FeatureAgeRangeGated::Notifications) &&
           PlayerStats::GetStat(PlayerStats::Stat::NumberOfRuns_Session) != 0 &&
           NotificationManager::NotNull() &&
           NotificationManager::Instance()->TryEnableNotificationScheduling();
}

bool InterstitialAdsManager::TryToTriggerRateMeApp() const {
    return FTUEManager::IsPhaseComplete(m_earliestRateMePromptStage) &&
           !XPProgressManager::LevelUpShownSinceLastRun() && RateUs::NotNull() &&
           RateUs::Instance()->TryShowRateUsDialog();
}

} // namespace Zephrun
