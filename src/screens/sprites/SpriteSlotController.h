#pragma once

#include "core/Platform.h"
#include "platform/objects/EventList.h"

namespace Zephrun {

// What happens to one of the three slots on the companion page, for the layout to react to.
class SpriteSlotController : public Component {
    REFLECTED
public:
    enum class Event : int32_t {
        OnSelectedNoSprite = 0,
        OnSelectedConsumableSprite = 1,
        OnSelectedDurableSprite = 2,
        OnDeselectedNoSprite = 3,
        OnDeselectedConsumableSprite = 4,
        OnDeselectedDurableSprite = 5,
        OnEvolveStarted = 6,
        OnEvolveEnded = 7
    };

    // Raises m_onSelected or m_onDeselected first, if the event is of that kind.
    void TriggerEvent(Event event);

private:
    EventList m_onSelected;
    EventList m_onDeselected;
    EventList m_onSelectedNoSprite;
    EventList m_onSelectedConsumableSprite;
    EventList m_onSelectedDurableSprite;
    EventList m_onDeselectedNoSprite;
    EventList m_onDeselectedConsumableSprite;
    EventList m_onDeselectedDurableSprite;
    EventList m_onEvolveStarted;
    EventList m_onEvolveEnded;
};

// Shows a button for each slot that the player has, and a purchase button for each of the others.
class SpriteSlotLock : public Component {
    REFLECTED
public:
    void ReassessSlotButtons();

protected:
    void OnEnable() override { ReassessSlotButtons(); }

private:
    // By slot; entries may be null.
    std::vector<Ref<Object>> m_spriteSlotButtons;
    std::vector<Ref<Object>> m_spriteSlotPurchaseButtons;
};

// For buttons that open the companion page with a given slot selected.
class SpriteSlotChooser : public Component {
    REFLECTED
public:
    void SetSelectedSpriteSlot(int32_t index);
};

} // namespace Zephrun
