#pragma once

#include "platform/drawing/Color.h"
#include "ui/pages/OverlayPage.h"

namespace platform {
class Image;
class Picture;
class Text;
} // namespace platform

namespace Zephrun {

// The overlay "sprite_ingame_feedback", which tells the player that a companion sprite has just helped.
class SpriteBehaviourOverlay : public OverlayPage {
    REFLECTED
public:
    // `backgroundColour` tints the color that the layout gives the background.
    void SetUpFreeReviveOverlay(std::shared_ptr<Picture> spriteImage, const Color& backgroundColour,
                                int32_t revivesUsed, int32_t initialNumRevives);
    void SetUpRingsBankedOverlay(std::shared_ptr<Picture> spriteImage, const Color& backgroundColour,
                                 int32_t numRingsBanked);

protected:
    void OnCreate() override;

private:
    void SetUp(std::shared_ptr<Picture> spriteImage, const Color& backgroundColour, std::string text);

    Ref<Text> m_behaviourText;
    Ref<Image> m_spriteImage;
    Ref<Image> m_backgroundImage;
    Color m_initialBackgroundColour;
};

} // namespace Zephrun
