#pragma once

#include "content/sprites/DurableSprite.h"
#include "core/Platform.h"

namespace platform {
class Image;
class Text;
} // namespace platform

namespace Zephrun {

class SpriteInstance;

// Shows which sprites an evolution needs, and those that the player has chosen for it.
class SpriteEvolveRequirements : public Component {
    REFLECTED
public:
    SpriteEvolveRequirements();

    // Shows the recipe of this sprite's next evolution.
    void Refresh(const SpriteInstance& sprite);

private:
    void RefreshEntry(int32_t index, const SpriteEvolveIngredient& required);
    std::string Describe(const SpriteEvolveIngredient& required) const;

    // The entries of these lists belong to the places of the recipe.
    std::vector<Ref<Object>> m_evolveIngredients;
    std::vector<Ref<Object>> m_evolvePluses; // between two places
    std::vector<Ref<Text>> m_evolveText;
    std::vector<Ref<Image>> m_evolveImages; // what is required, followed by what the player has chosen
    LanguageStringIdentifier m_durableAnyString;
    LanguageStringIdentifier m_consumableAnyString;
    LanguageStringIdentifier m_durableLevelString;
};

} // namespace Zephrun
