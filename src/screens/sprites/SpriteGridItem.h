#pragma once

#include "core/Platform.h"
#include "platform/objects/EventList.h"

namespace Zephrun {

// One cell of the companion inventory. Its object is the child of the cell's root, and the root is the child
// of the grid.
class SpriteGridItem : public Component {
    REFLECTED
public:
    enum class Type : int32_t { None = 0, Empty = 1, Consumable = 2, Durable = 3, AddSlot = 4 };

    Type ItemType() const { return m_itemType; }
    void SetItemType(Type type) { m_itemType = type; }
    // Whether the cell's sprite is equipped.
    bool IsInRoster() const { return m_isInRoster; }
    void SetIsInRoster(bool isInRoster) { m_isInRoster = isInRoster; }
    // A locked cell ignores presses.
    bool Locked() const { return m_locked; }
    void SetLocked(bool locked) { m_locked = locked; }
    // Counted from 1; 0 for a cell without a durable sprite.
    int32_t ItemLevel() const { return m_itemLevel; }
    void SetItemLevel(int32_t level) { m_itemLevel = level; }
    bool HasLevel() const { return m_itemLevel > 0; }
    // The cell's position in the grid.
    int32_t GridIndex() const;

    // --- The cell's buttons ---

    void OnInteract() { DoInteract(); }
    void OnEquip();
    void OnAddSlot();
    // Returns false if the page ignored the press.
    bool DoInteract();

    Ref<Object> AddRowButtonChild; // the button that buys another row, if it lies on this cell

private:
    Type m_itemType = Type::None;
    bool m_isInRoster = false;
    bool m_locked = false;
    int32_t m_itemLevel = 0;
};

// What happens to a cell, for the layout to react to.
class SpriteGridItemEvents : public Component {
    REFLECTED
public:
    enum class Event : int32_t {
        None = 0,
        OnRemoved = 1,
        OnEnabled = 2,
        OnDisabledSlotsFull = 3,          // beyond the places that the player owns
        OnDisabledDuplicateBehaviour = 4, // another slot already has this ability
        OnDeselect = 5,
        OnSelect = 6,
        OnEmpty = 7,
        OnEquipped = 8,
        OnIsDurable = 9,
        OnIsConsumable = 10,
        OnAddSlot = 11,
        OnNewlyCreatedSlot = 12,
        OnRecipeFilterOn = 13, // the grid shows only what fits into an evolution
        OnRecipeFilterOff = 14
    };

    void TriggerEvent(Event event);

private:
    EventList m_onRemoved;
    EventList m_onEnabled;
    EventList m_onDisabledSlotsFull;
    EventList m_onDisabledDuplicateBehaviour;
    EventList m_onDeselect;
    EventList m_onSelect;
    EventList m_onEmpty;
    EventList m_onEquipped;
    EventList m_onIsDurable;
    EventList m_onIsConsumable;
    EventList m_onAddSlot;
    EventList m_onNewlyCreatedSlot;
    EventList m_onRecipeFilterOn;
    EventList m_onRecipeFilterOff;
};

} // namespace Zephrun
