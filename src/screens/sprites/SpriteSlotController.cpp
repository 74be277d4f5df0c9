#include "screens/sprites/SpriteSlotController.h"

#include "platform/objects/Object.h"
#include "screens/sprites/SpriteImageSelector.h"
#include "screens/sprites/SpriteSelectPage.h"

namespace Zephrun {

DESCRIBE(SpriteSlotController, Component, m_onSelected, m_onDeselected, m_onSelectedNoSprite,
         m_onSelectedConsumableSprite, m_onSelectedDurableSprite, m_onDeselectedNoSprite,
         m_onDeselectedConsumableSprite, m_onDeselectedDurableSprite, m_onEvolveStarted, m_onEvolveEnded)
DESCRIBE(SpriteSlotLock, Component, ReassessSlotButtons, m_spriteSlotButtons, m_spriteSlotPurchaseButtons)
DESCRIBE(SpriteSlotChooser, Component, SetSelectedSpriteSlot)

void SpriteSlotController::TriggerEvent(Event event) {
    switch (event) {
    case Event::OnSelectedNoSprite:
        m_onSelected.Raise();
        return m_onSelectedNoSprite.Raise();
    case Event::OnSelectedConsumableSprite:
        m_onSelected.Raise();
        return m_onSelectedConsumableSprite.Raise();
    case Event::OnSelectedDurableSprite:
        m_onSelected.Raise();
        return m_onSelectedDurableSprite.Raise();
    case Event::OnDeselectedNoSprite:
        m_onDeselected.Raise();
        return m_onDeselectedNoSprite.Raise();
    case Event::OnDeselectedConsumableSprite:
        m_onDeselected.Raise();
        return m_onDeselectedConsumableSprite.Raise();
    case Event::OnDeselectedDurableSprite:
        m_onDeselected.Raise();
        return m_onDeselectedDurableSprite.Raise();
    case Event::OnEvolveStarted:
        return m_onEvolveStarted.Raise();
    case Event::OnEvolveEnded:
        return m_onEvolveEnded.Raise();
    }
}

void SpriteSlotLock::ReassessSlotButtons() {
    const auto show = [](const std::vector<Ref<Object>>& buttons, bool forUnlocked) {
        for (std::size_t slot = 0; slot < buttons.size(); ++slot) {
            const bool isUnlocked = SpriteSlotImageSelector::IsThisSlotUnlocked(static_cast<int32_t>(slot));
            if (buttons[slot]) buttons[slot]->SetActive(isUnlocked == forUnlocked);
        }
    };
    show(m_spriteSlotButtons, true);
    show(m_spriteSlotPurchaseButtons, false);
}

void SpriteSlotChooser::SetSelectedSpriteSlot(int32_t index) {
    if (SpriteSelectPage* page = SpriteSelectPage::Instance()) page->SetDesiredSlot(index);
}

} // namespace Zephrun
