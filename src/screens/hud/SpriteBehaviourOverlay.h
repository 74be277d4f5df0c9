#pragma once

#include "platform/drawing/Color.h"
#include "ui/pages/OverlayPage.h"

namespace platform {
class Picture;
}

namespace Zephrun {

// The overlay "sprite_ingame_feedback", which tells the player that a companion sprite has just helped.
// PENDING: SpriteBehaviourOverlay. Placeholder: the page has no layout, and these operations show nothing.
class SpriteBehaviourOverlay : public OverlayPage {
    REFLECTED
public:
    void SetUpFreeReviveOverlay(std::shared_ptr<platform::Picture> /*spriteImage*/,
                                const platform::Color& /*backgroundColour*/, int32_t /*revivesUsed*/,
                                int32_t /*initialNumRevives*/) {}
    void SetUpRingsBankedOverlay(std::shared_ptr<platform::Picture> /*spriteImage*/,
                                 const platform::Color& /*backgroundColour*/, int32_t /*numRingsBanked*/) {}
};

} // namespace Zephrun
