#include "content/sprites/DurableSprite.h"

#include "platform/drawing/pictures/Picture.h"

namespace Zephrun {

DESCRIBE_RECORD(SpriteEvolveIngredient, m_type, m_level)
DESCRIBE(DurableSprite, Sprite, m_displayImageChild, m_displayImageTeen, m_displayImageAdult,
         m_buttonImageChild, m_buttonImageTeen, m_buttonImageAdult, m_firstEvolveAwardedXP,
         m_secondEvolveAwardedXP, m_maxLevelAwardedXP, m_teenEvolveRecipe, m_adultEvolveRecipe)

const std::shared_ptr<Picture>& DurableSprite::DisplayImage(Level level) const {
    if (level < TeenLevelStart) return m_displayImageChild;
    return level < AdultLevelStart ? m_displayImageTeen : m_displayImageAdult;
}

const std::shared_ptr<Picture>& DurableSprite::ButtonImage(Level level) const {
    if (level < TeenLevelStart) return m_buttonImageChild;
    return level < AdultLevelStart ? m_buttonImageTeen : m_buttonImageAdult;
}

} // namespace Zephrun
