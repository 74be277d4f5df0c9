#pragma once

#include "ui/pages/MenuPage.h"

namespace Zephrun {

class SpriteInstance;

// The menu page of the companion sprites.
// PENDING: SpriteSelectPage. Placeholder: it has no layout and does nothing.
class SpriteSelectPage : public MenuPage {
    REFLECTED
public:
    // The page stays loaded, so this is null only before the interface has been set up.
    static SpriteSelectPage* Instance() { return Engine::State<Ref<SpriteSelectPage>>().Get(); }

    // The slot that the page selects when it opens next.
    void SetDesiredSlot(int32_t /*slot*/) {}
    // Selects the sprite in the page's next frame.
    void AutoSelectSprite(std::shared_ptr<SpriteInstance> /*instance*/) {}

    // --- Called by the cells ---

    // Returns false if the press was ignored.
    bool OnInteractionButton(int32_t /*gridIndex*/) { return false; }
    void OnEquipButton() {}
    void OnAddSlotButton() {}
};

} // namespace Zephrun
