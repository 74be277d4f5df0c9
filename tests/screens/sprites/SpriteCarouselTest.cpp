#include "ui/carousel/SpriteCarousel.h"

#include "content/sprites/SpriteDatabase.h"
#include "platform/interface/Image.h"
#include "platform/objects/Scene.h"
#include "screens/sprites/SpriteSelectionButton.h"
#include "tests/GameTest.h"
#include "ui/stacks/OverlaySystem.h"

namespace {

using namespace Zephrun;

TEST_F(GameTest, TheCompanionCarouselMakesATileForEachSpriteOfItsFilter) {
    ReplaceData("scenes/pages/s_overlay_banner.xml", R"(<page kind='Overlay' id='banner'><group rect="fill">
        <SpriteCarousel SpriteButtonTemplate="tile"/>
        <image name="tile" rect="center 0 0 100 100" active="false"><SpriteSelectionButton/>
          <ClipPlayer/><clip name="select"><keys of="this.scale" value="0 1 1 1"/></clip>
          <image name="picture"/>
        </image></group></page>)");
    Start();
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::banner);
    WaitForPages();
    auto& carousel = *Scenes::FindFirst<SpriteCarousel>();
    const auto sprites = [&] {
        SpriteDatabase::Definitions shown;
        for (const Ref<Object>& tile : carousel.CarouselElements) {
            EXPECT_TRUE(tile->IsActiveInHierarchy());
            EXPECT_TRUE(tile->FindDescendant("picture")->Get<Image>()->sprite);
            shown.push_back(tile->Get<SpriteSelectionButton>()->m_sprite);
        }
        return shown;
    };
    const auto consumables = SpriteDatabase::GetEnabledConsumeableSpritesInDatabase(SpriteDatabase::AnyRank);
    EXPECT_EQ(sprites(), SpriteDatabase::GetAllEnabledDurableSprites());
    carousel.FillCarouselWithAllSprites();
    EXPECT_EQ(sprites(), SpriteDatabase::GetAllEnabledSprites());
    carousel.FillCarouselWithConsumeableSprites();
    EXPECT_EQ(sprites(), consumables);
    RunFrame();
    EXPECT_EQ(carousel.Owner().Children().size(), consumables.size() + 1) << "the old tiles are gone";

    carousel.OnSpriteSlotChanged(consumables[2]);
    RunFor(0.5);
    EXPECT_EQ(carousel.GetElement(2)->LocalPosition().x, 0);
}

} // namespace
