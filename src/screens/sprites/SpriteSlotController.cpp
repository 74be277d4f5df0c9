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
    static constexpr EventList SpriteSlotController::*events[] = {
        &SpriteSlotController::m_onSelectedNoSprite,
        &SpriteSlotController::m_onSelectedConsumableSprite,
        &SpriteSlotController::m_onSelectedDurableSprite,
        &SpriteSlotController::m_onDeselectedNoSprite,
        &SpriteSlotController::m_onDeselectedConsumableSprite,
        &SpriteSlotController::m_onDeselectedDurableSprite,
        &SpriteSlotController::m_onEvolveStarted,
        &SpriteSlotController::m_onEvolveEnded,
    };
    if (event <= Event::OnSelectedDurableSprite)
        m_onSelected.Raise();
    else if (event <= Event::OnDeselectedDurableSprite)
        m_onDeselected.Raise();
    (this->*events[static_cast<std::size_t>(event)]).Raise();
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
