#include "content/sprites/Sprite.h"

#include "content/sprites/SpriteEffects.h"
#include "platform/drawing/pictures/Picture.h"

namespace Zephrun {

DESCRIBE(Sprite, Component, DropRate, NameStringIdentifier, AbilityStringIdentifier, m_isEnabledInGame,
         m_uniqueId, m_IsFTUESprite, m_cost, m_costKorrinRings, m_sortWeighting, m_effectTemplate,
         m_primaryColour, m_secondaryColour)
DESCRIBE(ConsumableSprite, Sprite, m_displayImage, m_buttonImage, m_SpriteRank)

const Object* Sprite::EffectTemplate() const {
    return m_effectTemplate ? &m_effectTemplate->Owner() : nullptr;
}

} // namespace Zephrun
