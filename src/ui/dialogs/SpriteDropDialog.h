#pragma once

#include "ui/binding/PropertyReference.h"
#include "ui/pages/DialogPage.h"

namespace Zephrun {

class SpriteInstance;

// Reveals a companion sprite that the player has won. Queue it with DialogSystem::EnqueuePage or
// EnqueuePageAfterCurrent: ShowPage ignores a second prize while the first is still on the stack.
class SpriteDropDialog : public DialogPage {
    REFLECTED
public:
    // The dialog's data.
    struct Prize {
        std::shared_ptr<SpriteInstance> SpriteWon;
        bool AwardingFTUESprite = false;
    };

    void Show(const Value& parameters) override;
    void HideComplete() override;
    // Closes the dialog. It also leaves the page of the sprite drop, and selects the sprite in the inventory
    // if that is the next page.
    void OnDoneButton();
    const std::shared_ptr<SpriteInstance>& SpriteWon() const { return m_prize.SpriteWon; }
    // For bindings.
    bool IsFromTutorial() const { return m_prize.AwardingFTUESprite; }

private:
    Prize m_prize;
    EventList m_onConsumableAwarded;
    EventList m_onDurableAwarded;
    PropertyReference m_title;
    PropertyReference m_level; // counted from 1; only for a durable sprite
    PropertyReference m_ability;
    PropertyReference m_image;
};

} // namespace Zephrun
