/*
 * Rebuilds the carousel's tiles from the sprite database, making one copy of SpriteButtonTemplate
 * for each sprite that the current filter admits. The Fill methods store a filter and refresh, and
 * enabling the component refreshes with the stored one. Layout, motion and selection are left to
 * Carousel, which Rearrange tells to start over.
 */
#include "ui/carousel/SpriteCarousel.h"

#include "content/sprites/SpriteDatabase.h"
#include "platform/interface/Image.h"
#include "screens/sprites/SpriteSelectionButton.h"

DESCRIBE_ENUM(Zephrun::SpriteCarousel::SpriteCarouselFilter, AllSprites, DurableSprites, ConsumeableSprites)

namespace Zephrun {

DESCRIBE(SpriteCarousel, Carousel, FillCarouselWithAllSprites, FillCarouselWithDurableSprites,
         FillCarouselWithConsumeableSprites, RefreshSpriteCarousel, OnSpriteSlotChanged, SpriteButtonTemplate,
         m_currentFilter)

namespace {

std::shared_ptr<Picture> ButtonImageOf(const SpriteDefinition& sprite) {
    // A sprite is looked up as durable first and then as consumable. One that is neither has no
    // picture, and its tile gets a null image.
    if (const DurableSprite* durable = SpriteDatabase::GetDurableSprite(sprite))
        return durable->ButtonImageChild();
    const ConsumableSprite* consumable = SpriteDatabase::GetConsumableSprite(sprite);
    return consumable ? consumable->ButtonImage() : nullptr;
}

} // namespace

void SpriteCarousel::Fill(SpriteCarouselFilter filter) {
    m_currentFilter = filter;
    RefreshSpriteCarousel();
}

void SpriteCarousel::RefreshSpriteCarousel() {
    // Without a template, the existing tiles stay, because nothing could replace them.
    if (!SpriteButtonTemplate) return;
    for (const Ref<Object>& tile : CarouselElements) Object::Destroy(tile.Get());
    CarouselElements.clear();
    Rearrange();

    using enum SpriteCarouselFilter;
    const SpriteDatabase::Definitions sprites =
        m_currentFilter == AllSprites ? SpriteDatabase::GetAllEnabledSprites()
        : m_currentFilter == DurableSprites
            ? SpriteDatabase::GetAllEnabledDurableSprites()
            : SpriteDatabase::GetEnabledConsumeableSpritesInDatabase(SpriteDatabase::AnyRank);
    for (const SpriteDefinition& sprite : sprites) {
        Object& tile = SpriteButtonTemplate->Copy(&Owner());
        // The copy is still inactive like its template, so the search has to include inactive
        // objects.
        if (auto* button = tile.GetInSubtree<SpriteSelectionButton>(Object::Include::Inactive))
            button->m_sprite = sprite;
        const Object* picture = tile.FindDescendant("picture");
        if (auto* image = picture ? picture->Get<Image>() : nullptr) image->sprite = ButtonImageOf(sprite);
        // The tile becomes active only after its sprite and picture are set, so it does not appear
        // with the template's content.
        tile.SetActive(true);
        CarouselElements.push_back(&tile);
    }
}

void SpriteCarousel::OnSpriteSlotChanged(const SpriteDefinition& sprite) {
    for (const Ref<Object>& tile : CarouselElements) {
        const auto* button = tile ? tile->GetInSubtree<SpriteSelectionButton>() : nullptr;
        // A sprite without a tile leaves the current selection alone, for example when the filter
        // excludes it.
        if (button && button->m_sprite == sprite) SetCarouselElementSelected(*tile);
    }
}

} // namespace Zephrun
