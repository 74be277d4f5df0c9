#pragma once

#include "content/sprites/SpriteDefinition.h"
#include "core/Platform.h"
#include "platform/drawing/Color.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

namespace platform {
class Picture;
}

namespace Zephrun {

class SpriteEffects;

// A companion sprite in the catalogue. Its object also has a SpriteBehaviour, and may have a SpriteUIData and
// its own SpriteSellPrices. What the player owns is a SpriteInstance of it.
class Sprite : public Component {
    REFLECTED
public:
    // The database calls this when it indexes the sprite.
    void Initialise(SpriteDefinition definition) { m_definition = std::move(definition); }

    const SpriteDefinition& Definition() const { return m_definition; }
    SpriteDefines::SpriteType Type() const { return m_definition.Type; }
    const std::string& Name() const { return m_definition.Name; }
    int32_t UniqueId() const { return m_uniqueId; }
    bool GetIsEnabledInGame() const { return m_isEnabledInGame; }
    bool GetIsFTUESprite() const { return m_IsFTUESprite; }
    int32_t CostRings() const { return m_costKorrinRings ? 0 : m_cost; }
    int32_t CostKorrinRings() const { return m_costKorrinRings ? m_cost : 0; }
    int32_t SortWeighting() const { return m_sortWeighting; }
    // The object that is copied for a run, or null.
    const Object* EffectTemplate() const;
    Color PrimaryColour() const { return m_primaryColour; }
    Color SecondaryColour() const { return m_secondaryColour; }

    float DropRate = 1; // the weight in a random draw
    LanguageStringIdentifier NameStringIdentifier{};
    LanguageStringIdentifier AbilityStringIdentifier{}; // its {0} takes the text from SpriteUIData

private:
    SpriteDefinition m_definition;
    bool m_isEnabledInGame = true; // a disabled sprite is never drawn at random, but can still be owned
    int32_t m_uniqueId = -1;       // names the sprite in team snapshots and in the store's grants
    bool m_IsFTUESprite = false;   // the tutorial hands it out
    int32_t m_cost = 0;
    bool m_costKorrinRings = false;
    int32_t m_sortWeighting = 0;
    Ref<SpriteEffects> m_effectTemplate;
    Color m_primaryColour;
    Color m_secondaryColour;
};

// A sprite that one run uses up.
class ConsumableSprite : public Sprite {
    REFLECTED
public:
    const std::shared_ptr<Picture>& DisplayImage() const { return m_displayImage; }
    const std::shared_ptr<Picture>& ButtonImage() const { return m_buttonImage; }
    // Higher ranks are rarer and sell for more.
    int32_t Rank() const { return m_SpriteRank; }

private:
    std::shared_ptr<Picture> m_displayImage;
    std::shared_ptr<Picture> m_buttonImage;
    int32_t m_SpriteRank = 0;
};

} // namespace Zephrun
