#pragma once

#include "content/sprites/DurableSprite.h"

namespace Zephrun {

// The gold rings that a sprite sells for. The database's object has the default prices, and a sprite's object
// may have its own. A level or rank without an entry gets the first price, and an empty list gives 0.
class SpriteSellPrices : public Component {
    REFLECTED
public:
    int32_t GetDurableSellPrice(DurableSprite::Level level) const;
    int32_t GetConsumableSellPrice(int32_t rank) const;

private:
    std::vector<int32_t> m_durableSellPrices;
    std::vector<int32_t> m_consumableSellPrices;
};

// The strength of a sprite's effect as text, for the {0} in its ability text.
class SpriteUIData : public Component {
    REFLECTED
public:
    // Empty for a level without an entry.
    std::string GetDurableEffectString(DurableSprite::Level level) const {
        return DurableSprite::EntryAt(m_durableEffectStrings, level);
    }
    const std::string& GetConsumableEffectString() const { return m_consumableEffectString; }

private:
    std::vector<std::string> m_durableEffectStrings;
    std::string m_consumableEffectString;
};

} // namespace Zephrun
