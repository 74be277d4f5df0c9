#include "ui/dialogs/ReviveDialog.h"

#include "platform/interface/Button.h"
#include "platform/text/Format.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStats.h"
#include "publisher/plugin/PQPluginController.h"
#include "runner/character/Team.h"
#include "server/ServerDispatch.h"
#include "shell/flow/PauseSystem.h"
#include "store/vip/VipManager.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/widgets/TeamColouriser.h"

namespace Zephrun {

DESCRIBE(ReviveDialog, DialogPage, ReviveDialogButtonSetup, Revive, DontRevive, ShowVipDialog,
         ReviveCostProduct, ReviveCostIndex, CurrentKRR, CurrentRings, IsVipReviveAvailable,
         NoInternetConnection, IsWaitingForAd, ShowPrizeImage, Heading, Title, Goal, Score,
         ProgressPercentString, ProgressFactor, PrizeImage, HasPrizeImage, PrizeName,
         m_missionPriorityThresholdHigh, m_missionPriorityThresholdLow, m_characterPortraits,
         m_characterBackgrounds)

void ReviveDialog::Show(const Value& parameters) {
    m_reviveRequested = false;
    m_showPrizeImage = true;
    DialogPage::Show(parameters);
}

void ReviveDialog::Hide() {
    DialogPage::Hide();
    m_waitForAdvert.Stop();
}

// --- Display ---

void ReviveDialog::ReviveDialogButtonSetup() {
    FillStakes();
    ShowRunner();
    m_offersVipRevive = IsVipReviveAvailable();
    SetShown("VIPRevive", m_offersVipRevive);
    SetShown("StandardRevive", !m_offersVipRevive);
    SetShown("KRRBalance", !m_offersVipRevive);
    if (m_offersVipRevive) return;

    SetShown("Button_BuyVIP", !VipManager::IsVip());
    const Team* team = Team::Instance();
    if (!team) return;
    if (GetNamedReference("Button_freerevive")) ShowFreeRevive(*team);
    const Object* paid = GetNamedReference("Button_ringrevive");
    if (paid && paid->Get<Button>()) SetShown("Button_ringrevive", team->CanRevive(false));
}

void ReviveDialog::SetShown(std::string_view reference, bool isShown) const {
    if (Object* object = GetNamedReference(reference)) object->SetActive(isShown);
}

void ReviveDialog::ShowRunner() const {
    const Team* team = Team::Instance();
    if (!team) return;
    const CharacterDefines::Type runner = team->CurrentCharacterType();
    for (TeamColouriserGradient* banner :
         Owner().GetAllInSubtree<TeamColouriserGradient>(Object::Include::Inactive))
        banner->Colourise(runner);
    for (const auto* pictures : {&m_characterPortraits, &m_characterBackgrounds}) {
        for (std::size_t i = 0; i < pictures->size(); ++i) {
            const bool isRunner = static_cast<int>(i) == CharacterDefines::GetCharacterID(runner);
            if (Object* picture = (*pictures)[i].Get()) picture->SetActive(isRunner);
        }
    }
}

void ReviveDialog::ShowFreeRevive(const Team& team) {
    const bool isReady = team.CanRevive(true);
    const bool isOffline = NoInternetConnection();
    SetShown("Button_freerevive", isReady);
    SetShown("Button_nointernet", !isReady && isOffline);
    SetShown("Button_waiting", !isReady && !isOffline && team.AcceptsAdvertForRevive());
    m_waitForAdvert.Stop();
    if (!isReady) m_waitForAdvert = StartRoutine(WaitForAdvert(isOffline));
}

Routine ReviveDialog::WaitForAdvert(bool isOffline) {
    while (Team::IsNull() || (!Team::Instance()->CanRevive(true) && NoInternetConnection() == isOffline))
        co_await NextFrame();
    ReviveDialogButtonSetup();
}

bool ReviveDialog::IsVipReviveAvailable() const {
    const Team* team = Team::Instance();
    return team && team->CanVipRevive();
}

bool ReviveDialog::NoInternetConnection() const {
    return ServerDispatch::GetConnectionState() == ServerDispatch::ConnectionState::NoInternet;
}

int32_t ReviveDialog::ReviveCostIndex() const {
    if (PlayerStats::IsNull()) return 0;
    int64_t index = PlayerStats::GetStat(PlayerStats::Stat::PaidRevive_Run);
    const Team* team = Team::Instance();
    if (team && !team->VideoReviveAlwaysAppears())
        index += PlayerStats::GetStat(PlayerStats::Stat::FreeVideoRevive_Run);
    // If advert revives raise the price, the last paid revive must still have one.
    const Character* runner = Team::RunningCharacter();
    const int64_t last = runner ? std::max(runner->MaxNumRevives() - 1, 0) : index;
    return static_cast<int32_t>(std::min(index, last));
}

std::string ReviveDialog::CurrentKRR() const {
    const PlayerState* profile = PlayerState::Instance();
    return ToText(profile ? profile->KorrinRings() : 0, ",");
}

std::string ReviveDialog::CurrentRings() const {
    const PlayerState* profile = PlayerState::Instance();
    return ToText(profile ? profile->Rings : 0, ",");
}

// --- The choice ---

void ReviveDialog::Revive(bool advert) {
    Team* team = Team::Instance();
    if (m_reviveRequested || !team) return;
    const bool isVipRevive = team->CanVipRevive();
    // The advert or the membership may have expired since the offer appeared. Then show what is left of it: a
    // revive that was offered for free must not cost rings.
    if (!isVipRevive && (m_offersVipRevive || !team->CanRevive(advert))) return ReviveDialogButtonSetup();
    m_reviveRequested = true;

    // Read before the page closes.
    Vendor::PurchaseContext purchase(Vendor::ProductNames::ReviveProductName);
    purchase.PayWithIncentivisedAd = advert;
    purchase.PurchaseIndex = ReviveCostIndex();
    DialogSystem::Instance()->CloseAllPages();
    if (isVipRevive) return team->Revive(false, {}, 0);
    PQPluginController::SetReviveAdRequested(advert);
    Vendor::AttemptPurchase(purchase, [](bool success, PlayerStateWriter*, Vendor::VendorContext* context) {
        return CompletePurchase(success, context);
    });
}

// The page may be closed by now. Returns whether the price is charged.
bool ReviveDialog::CompletePurchase(bool success, Vendor::VendorContext* context) {
    // An advert that seemed to fail may still bring its reward. Meanwhile the player may have paid or given
    // up, or may be buying rings for a revive that is no longer needed.
    const Character* runner = Team::RunningCharacter();
    if (!runner || !runner->IsAlive() || !runner->MainTrackMovementController().IsWaitingForRevive())
        return false;
    DialogSystem& dialogs = *DialogSystem::Instance();
    if (!success) {
        dialogs.EnqueuePage(DialogPageIdentifier::revive);
        if (PauseSystem::IsGamePaused()) PauseSystem::Instance()->RequestUnpause();
        return true;
    }
    if (dialogs.CurrentPageID() == DialogPageIdentifier::revive) dialogs.CloseCurrentPage();

    const auto& purchase = static_cast<const Vendor::PurchaseContext&>(*context);
    if (purchase.PayWithIncentivisedAd) {
        Team::Instance()->Revive(true, {}, 0);
    } else {
        const VendorProduct::ProductCost price =
            Vendor::GetProduct(purchase.ProductID)->CalculateCost(purchase.PurchaseIndex);
        Team::Instance()->Revive(false, price.m_type, price.m_cost);
    }
    return true;
}

void ReviveDialog::DontRevive() {
    if (!DialogSystem::Instance()->IsOpen() || std::exchange(m_reviveRequested, true)) return;
    if (Character* runner = Team::RunningCharacter()) runner->KillPlayer();
}

void ReviveDialog::ShowVipDialog() {
    if (!m_reviveRequested) DialogSystem::Instance()->ShowPage(DialogPageIdentifier::vip_main);
}

} // namespace Zephrun
