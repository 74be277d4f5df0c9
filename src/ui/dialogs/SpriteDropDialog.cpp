#include "ui/dialogs/SpriteDropDialog.h"

#include "content/sprites/DurableSpriteInstance.h"
#include "platform/drawing/pictures/Picture.h"
#include "profile/prizes/PrizeBoxManager.h"
#include "screens/sprites/SpriteSelectPage.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(SpriteDropDialog, DialogPage, OnDoneButton, IsFromTutorial, m_onConsumableAwarded,
         m_onDurableAwarded, m_title, m_level, m_ability, m_image)

void SpriteDropDialog::Show(const Value& parameters) {
    const auto* const prize = parameters.As<Prize>();
    m_prize = prize ? *prize : Prize();
    DialogPage::Show(parameters);
    const std::shared_ptr<SpriteInstance>& won = SpriteWon();
    if (!won) return;
    const Sprite& sprite = won->Parent();
    const auto* durable = dynamic_cast<const DurableSpriteInstance*>(won.get());
    m_title.Set(Format(PQLanguage::GetText(LanguageStringIdentifier::LABEL_SPRITE_WON),
                       PQLanguage::GetText(sprite.NameStringIdentifier)));
    m_ability.Set(Format(PQLanguage::GetText(sprite.AbilityStringIdentifier), won->EffectString()));
    m_image.Set(won->DisplayImage());
    if (durable) m_level.Set(ToText(won->GetAbstractLevel() + 1));
    (durable ? m_onDurableAwarded : m_onConsumableAwarded).Raise();
}

void SpriteDropDialog::HideComplete() {
    PrizeBoxManager::AwardNextPrizeInBox();
    DialogPage::HideComplete();
}

void SpriteDropDialog::OnDoneButton() {
    Close();
    MenuSystem& menus = *MenuSystem::Instance();
    if (menus.Empty()) return menus.MoveToPage(MenuPageIdentifier::landing);
    PageId nextPage = menus.CurrentPageID();
    if (nextPage == MenuPageIdentifier::sprite_drop) {
        nextPage = menus.CanMoveBack() ? menus.NextPageID() : MenuPageIdentifier::landing;
        menus.LeaveCurrentPage(MenuPageIdentifier::landing);
    }
    SpriteSelectPage* inventory = SpriteSelectPage::Instance();
    if (inventory && nextPage == MenuPageIdentifier::sprite_select) inventory->AutoSelectSprite(SpriteWon());
}

} // namespace Zephrun
