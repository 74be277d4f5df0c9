#include "screens/inbox/PrizeReveal.h"

#include "analytics/Telemetry.h"
#include "content/sprites/SpriteInstance.h"
#include "core/events/PQEventDispatch.h"
#include "profile/prizes/PrizeManager.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "ui/dialogs/DialogConfirmedPurchaseHelper.h"
#include "ui/dialogs/SpriteDropDialog.h"
#include "ui/dialogs/WonVipDialog.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/pages/PageTime.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(PrizeReveal, Component, m_onShowPrize1, m_onShowPrize2, m_onShowPrize3, m_onShowPrize4,
         m_onShowPrize5, m_prizeIcons, m_showPrizeStartDelay, m_showPrizeDelay, m_showPrizePopupDelay)

namespace {

constexpr Seconds dialogPollInterval{0.5f};

template <class T>
T MetadataOf(const PrizeManager::PrizeLogItem& prize) {
    const T* metadata = prize.Context ? std::get_if<T>(&prize.Context->Metadata) : nullptr;
    return metadata ? *metadata : T();
}

} // namespace

// --- Icons ---

void PrizeReveal::RevealPrizes(bool wasVip, bool addToLast) {
    if (!addToLast) m_numPrizes = 0;
    if (PrizeManager::IsNull()) return;
    const std::vector<PrizeManager::PrizeLogItem>& log = PrizeManager::Instance()->PrizeLog();
    for (const PrizeManager::PrizeLogItem& prize : log) {
        if (m_numPrizes == m_prizeIcons.size()) break;
        const VendorProduct* product = Vendor::GetProduct(prize.ProductId);
        if (!product) continue;
        switch (const ProductCategory category = product->Category()) {
        case ProductCategory::PrizeBox:
            break; // its contents follow
        case ProductCategory::VIP: {
            const auto duration = prize.Quantity == 1 ? LanguageStringIdentifier::LABEL_VIP_DURATION_1H
                                                      : LanguageStringIdentifier::LABEL_VIP_DURATION;
            AddPrize(category, Format(PQLanguage::GetText(duration), prize.Quantity));
            StartRoutine(ShowVipDialog(RevealDialogDelay(), prize.Quantity, wasVip));
            break;
        }
        case ProductCategory::Sprite:
            if (const auto sprite = MetadataOf<std::shared_ptr<SpriteInstance>>(prize)) {
                AddPrize(category, PQLanguage::GetText(sprite->Parent().NameStringIdentifier),
                         sprite->DisplayImage());
                StartRoutine(ShowSpriteDialog(RevealDialogDelay(), sprite));
            }
            break;
        case ProductCategory::Character: {
            const auto character = MetadataOf<CharacterDefines::Type>(prize);
            AddPrize(category, PQLanguage::GetText(CharacterDefines::GetLocalisedName(character)),
                     CharacterDefines::GetIcon(character));
            StartRoutine(ShowCharacterDialog(RevealDialogDelay(), character));
            break;
        }
        default:
            AddPrize(category, ToText(prize.Quantity, ","));
        }
    }
    const VendorProduct* claimed = log.empty() ? nullptr : Vendor::GetProduct(log.front().ProductId);
    if (claimed && claimed->Category() == ProductCategory::PrizeBox) Telemetry::A11_MysteryBoxOpened();
    StartShowingPrizes();
}

void PrizeReveal::RevealPrize(ProductCategory category, const std::string& text) {
    m_numPrizes = 0;
    if (!m_prizeIcons.empty()) AddPrize(category, text);
    StartShowingPrizes();
}

void PrizeReveal::AddPrize(ProductCategory category, const std::string& text,
                           const std::shared_ptr<Picture>& picture) {
    InboxPrizeIcon* icon = m_prizeIcons[m_numPrizes++].Get();
    if (!icon) return;
    icon->PrizeType = category;
    icon->PrizeText = text;
    icon->CustomSprite = picture;
    icon->Refresh();
    if (category == ProductCategory::XP) PQEventDispatch::GenerateEvent(EventNames::OnPauseXP, true);
}

void PrizeReveal::StartShowingPrizes() {
    StopRevealingPrizes();
    if (m_numPrizes > 0) m_showingPrizes = StartRoutine(ShowPrizes());
}

Routine PrizeReveal::ShowPrizes() {
    Routine start = PageTime::Wait(m_showPrizeStartDelay);
    co_await start;
    m_onShowPrize1.Raise();
    EventList* const further[] = {&m_onShowPrize2, &m_onShowPrize3, &m_onShowPrize4, &m_onShowPrize5};
    for (std::size_t prize = 1; prize < m_numPrizes && prize <= std::size(further); ++prize) {
        Routine next = PageTime::Wait(m_showPrizeDelay);
        co_await next;
        further[prize - 1]->Raise();
    }
}

float PrizeReveal::GetPrizeRevealTime() const {
    const auto count = PrizeManager::NotNull() ? PrizeManager::Instance()->PrizeLog().size() : 0;
    return m_showPrizeStartDelay + m_showPrizeDelay * (static_cast<float>(count) - 2);
}

// --- Dialogs ---

Routine PrizeReveal::ShowSpriteDialog(float delay, std::shared_ptr<SpriteInstance> sprite) {
    Routine wait = PageTime::Wait(delay);
    co_await wait;
    while (!DialogSystem::Instance()->Empty()) co_await dialogPollInterval;
    DialogSystem::Instance()->EnqueuePage(DialogPageIdentifier::sprite_drop_dialog,
                                          Value::Of(SpriteDropDialog::Prize{sprite}));
}

Routine PrizeReveal::ShowCharacterDialog(float delay, CharacterDefines::Type character) {
    Routine wait = PageTime::Wait(delay);
    co_await wait;
    while (!DialogSystem::Instance()->Empty()) co_await dialogPollInterval;
    DialogConfirmedPurchase::DisplayProperties dialog;
    dialog.m_characterSpriteLabelID = CharacterDefines::GetLocalisedName(character);
    dialog.m_character = character;
    DialogConfirmedPurchaseHelper::GetCharacterAbilityStrings(character, dialog);
    DialogConfirmedPurchaseHelper::OpenDialogConfirmedPurchase(dialog);
}

Routine PrizeReveal::ShowVipDialog(float delay, int32_t hours, bool extension) {
    Routine wait = PageTime::Wait(delay);
    co_await wait;
    while (!DialogSystem::Instance()->Empty()) co_await dialogPollInterval;
    DialogSystem::Instance()->EnqueuePage(DialogPageIdentifier::won_VIP, {}, [=](GuiPage& page) {
        if (auto* dialog = page.Owner().GetInSubtree<WonVipDialog>(Object::Include::Inactive)) {
            dialog->VipHours = hours;
            dialog->VipExtension = extension;
        }
    });
}

} // namespace Zephrun
