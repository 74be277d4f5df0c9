/*
 * Passes the presses on an inventory cell to the sprite page and turns cell events into the
 * layout's event lists. A cell stores no index of its own: it works out its position from the
 * object tree at each press, and the page identifies it by that number. TriggerEvent picks the
 * event list from a table by the value of the enum.
 */
#include "screens/sprites/SpriteGridItem.h"

#include "analytics/Telemetry.h"
#include "platform/objects/Object.h"
#include "screens/sprites/SpriteSelectPage.h"

DESCRIBE_ENUM(Zephrun::SpriteGridItem::Type, None, Empty, Consumable, Durable, AddSlot)

namespace Zephrun {

DESCRIBE(SpriteGridItem, Component, ItemLevel, HasLevel, IsInRoster, Locked, OnInteract, OnEquip, OnAddSlot)
DESCRIBE(SpriteGridItemEvents, Component, m_onRemoved, m_onEnabled, m_onDisabledSlotsFull,
         m_onDisabledDuplicateBehaviour, m_onDeselect, m_onSelect, m_onEmpty, m_onEquipped, m_onIsDurable,
         m_onIsConsumable, m_onAddSlot, m_onNewlyCreatedSlot, m_onRecipeFilterOn, m_onRecipeFilterOff)

int32_t SpriteGridItem::GridIndex() const {
    // Climbs from the cell's object to its root and on to the grid, then counts the root's place
    // among the grid's children. The result is -1 if either parent is missing.
    const Object* root = Owner().Parent();
    const Object* grid = root ? root->Parent() : nullptr;
    if (!grid) return -1;
    // The projection turns each child into a plain pointer, so that the search compares identity.
    const auto cell = std::ranges::find(grid->Children(), root, [](const auto& child) { return &*child; });
    return static_cast<int32_t>(cell - grid->Children().begin());
}

bool SpriteGridItem::DoInteract() {
    SpriteSelectPage* page = SpriteSelectPage::Instance();
    return page && page->OnInteractionButton(GridIndex());
}

void SpriteGridItem::OnEquip() {
    // OnEquipButton takes no index, so the page must first accept the press on this cell. Success
    // also proves that the page exists, which is why it is used below without a check.
    if (!DoInteract()) return;
    if (m_itemType == Type::Durable) Telemetry::A1_LogDurableSpriteEquippedFTUEEvent();
    SpriteSelectPage::Instance()->OnEquipButton();
}

void SpriteGridItem::OnAddSlot() {
    if (SpriteSelectPage* page = SpriteSelectPage::Instance()) page->OnAddSlotButton();
}

void SpriteGridItemEvents::TriggerEvent(Event event) {
    // The order must match the enum, as its value is the index: OnSelect is 6 and finds
    // m_onSelect. A new event needs an entry at the same position.
    static constexpr EventList SpriteGridItemEvents::*events[] = {
        nullptr,
        &SpriteGridItemEvents::m_onRemoved,
        &SpriteGridItemEvents::m_onEnabled,
        &SpriteGridItemEvents::m_onDisabledSlotsFull,
        &SpriteGridItemEvents::m_onDisabledDuplicateBehaviour,
        &SpriteGridItemEvents::m_onDeselect,
        &SpriteGridItemEvents::m_onSelect,
        &SpriteGridItemEvents::m_onEmpty,
        &SpriteGridItemEvents::m_onEquipped,
        &SpriteGridItemEvents::m_onIsDurable,
        &SpriteGridItemEvents::m_onIsConsumable,
        &SpriteGridItemEvents::m_onAddSlot,
        &SpriteGridItemEvents::m_onNewlyCreatedSlot,
        &SpriteGridItemEvents::m_onRecipeFilterOn,
        &SpriteGridItemEvents::m_onRecipeFilterOff,
    };
    // A negative value becomes a huge one here and fails the upper bound. None is 0 and must be
    // kept out, since its entry is null.
    const auto index = static_cast<std::size_t>(event);
    if (index > 0 && index < std::size(events)) (this->*events[index]).Raise();
}

} // namespace Zephrun
