#pragma once

#include "ui/pages/DialogPage.h"

namespace Zephrun {

class SpriteInstance;

// Reveals a companion sprite that the player has won. Set the two values before opening it.
// PENDING: SpriteDropDialog. Placeholder: it has no page.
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

private:
    struct Prize {
        std::shared_ptr<SpriteInstance> Sprite;
        bool IsFTUESprite = false;
    };
};

} // namespace Zephrun
