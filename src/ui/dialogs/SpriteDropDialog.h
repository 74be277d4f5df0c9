#pragma once

#include "ui/binding/PropertyReference.h"
#include "ui/pages/DialogPage.h"

namespace Zephrun {

class SpriteInstance;

// Reveals a companion sprite that the player has won. Set the two values before opening it.
class SpriteDropDialog : public DialogPage {
    REFLECTED
public:
    static std::shared_ptr<SpriteInstance> SpriteWon() { return Engine::State<Prize>().Sprite; }
    static void SetSpriteWon(std::shared_ptr<SpriteInstance> sprite) {
        Engine::State<Prize>().Sprite = std::move(sprite);
    }
    static bool AwardingFTUESprite() { return Engine::State<Prize>().IsFTUESprite; }
    static void SetAwardingFTUESprite(bool isFTUESprite) {
        Engine::State<Prize>().IsFTUESprite = isFTUESprite;
    }

    void Show(const Value& parameters) override;
    void HideComplete() override;
    // Closes the dialog. It also leaves the page of the sprite drop, and selects the sprite in the inventory
    // if that is the next page.
    void OnDoneButton();
    // For bindings.
    bool IsFromTutorial() const { return AwardingFTUESprite(); }

private:
    struct Prize {
        std::shared_ptr<SpriteInstance> Sprite;
        bool IsFTUESprite = false;
    };

    EventList m_onConsumableAwarded;
    EventList m_onDurableAwarded;
    PropertyReference m_title;
    PropertyReference m_level; // counted from 1; only for a durable sprite
    PropertyReference m_ability;
    PropertyReference m_image;
};

} // namespace Zephrun
