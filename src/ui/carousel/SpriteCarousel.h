#pragma once

#include "content/sprites/SpriteDefinition.h"
#include "ui/carousel/Carousel.h"

namespace Zephrun {

// A carousel of companion sprites. It makes a tile for every sprite that its filter admits.
class SpriteCarousel : public Carousel {
    REFLECTED
public:
    enum class SpriteCarouselFilter : int32_t { AllSprites = 0, DurableSprites = 1, ConsumeableSprites = 2 };

    void FillCarouselWithAllSprites() { Fill(SpriteCarouselFilter::AllSprites); }
    void FillCarouselWithDurableSprites() { Fill(SpriteCarouselFilter::DurableSprites); }
    void FillCarouselWithConsumeableSprites() { Fill(SpriteCarouselFilter::ConsumeableSprites); }
    void RefreshSpriteCarousel();

    // Selects the tile of the sprite.
    void OnSpriteSlotChanged(const SpriteDefinition& sprite);
    void UpdatePurchaseStatus() override {} // sprites are not sold here

protected:
    void OnEnable() override { RefreshSpriteCarousel(); }

private:
    void Fill(SpriteCarouselFilter filter);

    // An inactive tile with a SpriteSelectionButton. An image called "picture" below it shows the sprite.
    Ref<Object> SpriteButtonTemplate;
    SpriteCarouselFilter m_currentFilter = SpriteCarouselFilter::DurableSprites;
};

} // namespace Zephrun
