/*
 * Lays out an evolution recipe over a fixed row of places. Refresh switches the places and the
 * plus signs between them on or off to suit the length of the recipe. For each place in use,
 * RefreshEntry asks the sprite page for the chosen sprite and shows either that or the
 * requirement.
 */
#include "screens/sprites/SpriteEvolveRequirements.h"

#include "content/sprites/DurableSpriteInstance.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "platform/objects/Object.h"
#include "screens/sprites/SpriteSelectPage.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

namespace Zephrun {

DESCRIBE(SpriteEvolveRequirements, Component, m_evolveIngredients, m_evolvePluses, m_evolveText,
         m_evolveImages, m_durableAnyString, m_consumableAnyString, m_durableLevelString)

namespace {

// Gives null for an index past the end, so a layout may supply fewer entries than there are
// places. The index is unsigned, so a caller's -1 becomes a huge number and gives null as well.
template <class T>
T* EntryOf(const std::vector<Ref<T>>& list, std::size_t index) {
    return index < list.size() ? list[index].Get() : nullptr;
}

} // namespace

SpriteEvolveRequirements::SpriteEvolveRequirements()
    : m_durableAnyString(LanguageStringIdentifier::SPRITE_EVOLVE_REQ_DURABLE_ANY),
      m_consumableAnyString(LanguageStringIdentifier::SPRITE_EVOLVE_REQ_CONSUMABLE_ANY),
      m_durableLevelString(LanguageStringIdentifier::SPRITE_EVOLVE_REQ_DURABLE_LEVEL) {}

void SpriteEvolveRequirements::Refresh(const SpriteInstance& sprite) {
    const auto* durable = dynamic_cast<const DurableSpriteInstance*>(&sprite);
    // A sprite that is not durable, or has no recipe, counts as zero ingredients, which hides
    // every place.
    const DurableSprite::Recipe* recipe = durable ? durable->GetEvolveRecipe() : nullptr;
    const int32_t count = recipe ? static_cast<int32_t>(recipe->size()) : 0;
    for (int32_t i = 0; i < std::ssize(m_evolveIngredients); ++i) {
        if (Object* place = EntryOf(m_evolveIngredients, i)) place->SetActive(i < count);
        // Plus i - 1 stands before place i, and the first place has none. With three places and a
        // recipe of two, plus 0 is shown and plus 1 is hidden.
        if (Object* plus = EntryOf(m_evolvePluses, i - 1)) plus->SetActive(i < count);
        if (i < count) RefreshEntry(i, (*recipe)[i]);
    }
}

void SpriteEvolveRequirements::RefreshEntry(int32_t index, const SpriteEvolveIngredient& required) {
    const SpriteSelectPage* page = SpriteSelectPage::Instance();
    const SpriteInstance* chosen = page ? page->GetEvolveIngredient(index) : nullptr;
    if (Image* requirement = EntryOf(m_evolveImages, index)) requirement->Owner().SetActive(!chosen);
    // The choices follow the requirements in the same list: with three places, the choice for
    // place 1 is entry 4.
    if (Image* choice = EntryOf(m_evolveImages, index + m_evolveIngredients.size())) {
        choice->Owner().SetActive(chosen);
        if (chosen) choice->sprite = chosen->DisplayImage();
    }
    if (Text* text = EntryOf(m_evolveText, index)) {
        text->Owner().SetActive(!chosen);
        text->text = Describe(required);
    }
}

std::string SpriteEvolveRequirements::Describe(const SpriteEvolveIngredient& required) const {
    // The type is tested first, so a level required of a consumable sprite does not appear in the
    // text.
    if (required.RequiredType() != SpriteDefines::SpriteType::Durable)
        return PQLanguage::GetText(m_consumableAnyString);
    if (required.RequiredLevel() <= 0) return PQLanguage::GetText(m_durableAnyString);
    // Levels are stored from 0 but shown from 1, so a required level of 2 reads as 3. A stored 0
    // is met by any level and was handled above.
    return Format(PQLanguage::GetText(m_durableLevelString), required.RequiredLevel() + 1);
}

} // namespace Zephrun
