/*
 * Fills one feedback panel for two kinds of help, a free revive and banked rings. Each public
 * method formats its own localized sentence and hands it to SetUp, which writes the text, the
 * picture and the tint. OnCreate must have run before, because SetUp needs the background color
 * saved there.
 */
#include "screens/hud/SpriteBehaviourOverlay.h"

#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "platform/text/Format.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

namespace Zephrun {

DESCRIBE(SpriteBehaviourOverlay, OverlayPage, m_behaviourText, m_spriteImage, m_backgroundImage)

void SpriteBehaviourOverlay::OnCreate() {
    OverlayPage::OnCreate();
    m_initialBackgroundColour = m_backgroundImage->color;
}

void SpriteBehaviourOverlay::SetUpFreeReviveOverlay(std::shared_ptr<Picture> spriteImage,
                                                    const Color& backgroundColour, int32_t revivesUsed,
                                                    int32_t initialNumRevives) {
    const std::string format = PQLanguage::GetText(LanguageStringIdentifier::LABEL_SPRITE_REVIVE_FEEDBACK);
    // The localized text receives the revives used first and the initial number second.
    SetUp(std::move(spriteImage), backgroundColour, Format(format, revivesUsed, initialNumRevives));
}

void SpriteBehaviourOverlay::SetUpRingsBankedOverlay(std::shared_ptr<Picture> spriteImage,
                                                     const Color& backgroundColour, int32_t numRingsBanked) {
    const std::string format =
        PQLanguage::GetText(LanguageStringIdentifier::LABEL_SPRITE_RINGS_BANKED_FEEDBACK);
    SetUp(std::move(spriteImage), backgroundColour, Format(format, numRingsBanked));
}

void SpriteBehaviourOverlay::SetUp(std::shared_ptr<Picture> spriteImage, const Color& backgroundColour,
                                   std::string text) {
    m_spriteImage->sprite = std::move(spriteImage);
    // Starts from the saved color, so tints do not pile up: a channel of 0.8 tinted by 0.5 gives
    // 0.4 each time.
    m_backgroundImage->color = m_initialBackgroundColour * backgroundColour;
    m_behaviourText->text = std::move(text);
}

} // namespace Zephrun
