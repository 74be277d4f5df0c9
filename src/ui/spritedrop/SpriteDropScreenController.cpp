#include "ui/spritedrop/SpriteDropScreenController.h"

#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/prizes/SpriteDropManager.h"
#include "publisher/dialogs/ZNSpriteDropCountController.h"
#include "server/ServerDispatch.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/vip/VipManager.h"
#include "ui/commands/OpenPreviousMenuPage.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/dialogs/SpriteDropDialog.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/store/ProductPriceHelper.h"

namespace Zephrun {

DESCRIBE(SpriteDropScreenController, MenuPage, OnPressOpenButton, OnPressBuyButton, WarnAboutUntrustedTime,
         NextSpriteTimeString, NextSpriteTimeStringVip, CurrentPurchaseIndex, ShowVipTimer,
         WantDurableFTUESprite, SetWantDurableFTUESprite, WantConsumeableFTUESprite,
         SetWantConsumeableFTUESprite, m_OpenButton, m_onOpenBox, m_contentToggle, m_vipModeButton)

// --- The countdowns ---

void SpriteDropScreenController::Countdown::Update(TimeSpan left) {
    const int64_t seconds =
        std::max<int64_t>(std::chrono::duration_cast<std::chrono::seconds>(left).count(), 0);
    if (seconds == Seconds) return;
    Seconds = seconds;
    const int64_t minutes = seconds / 60;
    using enum LanguageStringIdentifier;
    if (minutes >= 60) {
        Text = Format(PQLanguage::GetText(LABEL_SPRITE_COUNTDOWN), minutes / 60, ToText(minutes % 60, "00"),
                      ToText(seconds % 60, "00"));
    } else if (minutes > 0) {
        Text = Format(PQLanguage::GetText(LABEL_SPRITE_COUNTDOWN_MS), ToText(minutes, "00"),
                      ToText(seconds % 60, "00"));
    } else {
        Text = Format(PQLanguage::GetText(LABEL_SPRITE_COUNTDOWN_S), ToText(seconds, "00"));
    }
}

void SpriteDropScreenController::Countdown::Replace(LanguageStringIdentifier text) {
    constexpr int64_t none = -1;
    if (Seconds == none && !Text.empty()) return;
    Seconds = none;
    Text = PQLanguage::GetText(text);
}

// --- The page ---

void SpriteDropScreenController::Show(const Value& parameters) {
    MenuPage::Show(parameters);
    // The tutorial's drops do not depend on the time.
    const bool isTutorial = FTUEManager::IsFTUEActive() ||
                            FTUEManager::IsPhaseActive(FTUEManager::Phase::FTUE_Sprite_Get_Second_Drop);
    if (!SpriteDropManager::IsTimeTrusted() && !isTutorial) ServerDispatch::EnsureConnectionNotifyUser();
    ZNSpriteDropCountController = Owner().GetInSubtree<Zephrun::ZNSpriteDropCountController>();
    if (const SpriteDropManager* drop = SpriteDropManager::Instance())
        UpdateCurrentPurchaseIndex(drop->GetCurrentPurchaseIndex());
}

void SpriteDropScreenController::OnFrame() {
    MenuPage::OnFrame();
    const SpriteDropManager* drop = SpriteDropManager::Instance();
    if (!drop || MenuSystem::Instance()->CurrentPage() != this) return;
    // The next drop, with its price, must not show before this one has been revealed.
    if (DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::sprite_drop_dialog)) return;

    const TimeSpan left = drop->GetTimeUntilNextSpriteDrop();
    m_nextSpriteTimeString.Update(left);
    if (const TimeSpan vipLeft = left - drop->VipTimeReduction(); vipLeft > TimeSpan())
        m_nextSpriteTimeStringVip.Update(vipLeft);
    else
        m_nextSpriteTimeStringVip.Replace(LanguageStringIdentifier::LABEL_SPRITE_READY);

    if (m_contentToggle && ZNSpriteDropCountController) {
        const bool isReady = drop->IsSpriteDropReady();
        const bool canOpen = ZNSpriteDropCountController->IsCanWheel();
        m_contentToggle->SetActive(!isReady && canOpen);
        if (m_OpenButton) m_OpenButton->SetActive((isReady && canOpen) || WantsFTUESprite());
    }
    if (m_vipModeButton.IsValid()) m_vipModeButton.Set(!VipManager::IsVip());
    if (const int32_t index = drop->GetCurrentPurchaseIndex(); index != m_CurrentPurchaseIndex)
        UpdateCurrentPurchaseIndex(index);
}

bool SpriteDropScreenController::ShowVipTimer() const { return !VipManager::IsVip(); }

void SpriteDropScreenController::UpdateCurrentPurchaseIndex(int32_t purchaseIndex) {
    m_CurrentPurchaseIndex = purchaseIndex;
    if (auto* price = Owner().GetInSubtree<ProductPriceHelper>(Object::Include::Inactive))
        price->RefreshFields();
}

// --- Opening the drop ---

namespace {

// Connecting may set the game's clock at once.
template <class Condition>
bool ConnectUntil(const Condition& isTimeTrusted) {
    return isTimeTrusted() || (ServerDispatch::EnsureConnectionNotifyUser() && isTimeTrusted());
}

} // namespace

void SpriteDropScreenController::OnPressOpenButton() {
    SpriteDropManager* drop = SpriteDropManager::Instance();
    if (!drop) return;
    if (WantsFTUESprite())
        drop->SetupFTUESpriteDrop(m_WantDurableFTUESprite);
    else if (!ConnectUntil(&PQTime::IsTrustedTime) ||
             !drop->IsSpriteDropReady()) // a second tap comes too late
        return;

    PlayerStateWriter writer("SpriteDropOnPressOpenButton");
    Vendor::RewardContext context(Vendor::ProductNames::SpriteDropProductName);
    context.Metadata = drop->AwardedSprite();
    Vendor::RewardContent(context, writer, CompletionCallback(), "SpriteDrop");
    writer.Dispose();
}

void SpriteDropScreenController::OnPressBuyButton() {
    SpriteDropManager* drop = SpriteDropManager::Instance();
    if (!drop || !ConnectUntil(&SpriteDropManager::IsTimeTrusted)) return;
    Vendor::PurchaseContext context(Vendor::ProductNames::SpriteDropProductName);
    context.PurchaseIndex = drop->GetCurrentPurchaseIndex();
    if (WantsFTUESprite()) drop->SetupFTUESpriteDrop(m_WantDurableFTUESprite);
    context.Metadata = drop->AwardedSprite();
    Vendor::AttemptPurchase(std::move(context), CompletionCallback());
    // Every attempt counts towards the daily limit, whatever comes of it.
    if (ZNSpriteDropCountController) ZNSpriteDropCountController->SetCurCount();
}

// A purchase may complete after the page has closed.
Vendor::OnPurchaseComplete SpriteDropScreenController::CompletionCallback() {
    return [page = Ref<SpriteDropScreenController>(this), isFTUESprite = WantsFTUESprite()](
               bool success, PlayerStateWriter* writer, Vendor::VendorContext* context) {
        return PurchaseCallback(page.Get(), isFTUESprite, success, writer, context);
    };
}

bool SpriteDropScreenController::PurchaseCallback(SpriteDropScreenController* page, bool isFTUESprite,
                                                  bool success, PlayerStateWriter* writer,
                                                  Vendor::VendorContext* context) {
    if (!success) return true;
    const auto* sprite = std::get_if<std::shared_ptr<SpriteInstance>>(&context->Metadata);
    if (!sprite || !*sprite) return false; // nothing was granted, so nothing is charged
    if (page) page->m_onOpenBox.Raise();
    DialogSystem::Instance()->EnqueuePageAfterCurrent(
        DialogPageIdentifier::sprite_drop_dialog, Value::Of(SpriteDropDialog::Prize{*sprite, isFTUESprite}));
    if (SpriteDropManager* drop = SpriteDropManager::Instance()) drop->SetupNewSpriteDrop(*writer);
    return true;
}

// --- The warning ---

void SpriteDropScreenController::WarnAboutUntrustedTime() {
    using enum LanguageStringIdentifier;
    DialogGeneralInformation::DisplayProperties properties;
    properties.m_titleID = TRUSTED_TIME_TITLE;
    properties.m_informationLabelID = TRUSTED_TIME_INFO;
    properties.m_confirmationLabelID = LABEL_TIME_EXPIRED;
    properties.m_positiveButtonLabelID = properties.m_negativeButtonLabelID = ACTION_OK;
    properties.m_negativeButtonEnabled = properties.m_closeButtonEnabled = false;
    properties.m_confirmationCallback = [page = Ref<SpriteDropScreenController>(this)] {
        if (page) page->DialogGeneralInformationConfirm();
    };
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(properties, false);
}

void SpriteDropScreenController::DialogGeneralInformationConfirm() {
    OpenPreviousMenuPage::OpenPreviousPage();
}

} // namespace Zephrun
