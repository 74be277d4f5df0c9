#include "content/sprites/SpriteInstance.h"
#include "platform/interface/Image.h"
#include "profile/PlayerStateWriter.h"
#include "screens/sprites/SpriteGridItem.h"
#include "screens/sprites/SpriteImageSelector.h"
#include "screens/sprites/SpriteSlotController.h"
#include "tests/GameTest.h"
#include "ui/loading/GuiPageRegistry.h"
#include "ui/stacks/OverlaySystem.h"

namespace {

using namespace Zephrun;

class SpriteWidgets : public GameTest {
protected:
    // Opens an overlay with this content.
    void Show(const std::string& content) {
        ReplaceData("scenes/pages/s_overlay_banner.xml",
                    "<page kind='Overlay' id='banner'><group>" + content + "</group></page>");
        Start();
        OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::banner);
        WaitForPages();
        m_page = &GuiPageRegistry::Instance()->GetGuiPageIfLoaded(OverlayPageIdentifier::banner)->Owner();
    }
    template <class T>
    T& Find(std::string_view name) const {
        return *m_page->FindDescendant(name)->Get<T>();
    }
    // The names of the object's active children. Deactivates them.
    std::string TakeActive(std::string_view name) const {
        std::string names;
        for (const auto& child : m_page->FindDescendant(name)->Children()) {
            if (child->IsActive()) names += child->Name() + " ";
            child->SetActive(false);
        }
        return names;
    }

    Ref<Object> m_page;
};

TEST_F(SpriteWidgets, AnImageShowsOnePictureOfItsSpriteOrTheStateOfItsSlot) {
    const auto selector = [](std::string name, std::string picture) {
        return "<group name='" + name + "'><SpriteImageSelector m_spriteImage='" + picture +
               "' m_noneContent='none' m_spriteContent='sprite' m_lockedContent='lock'/>"
               "<object name='none'/><image name='sprite'/><object name='lock'/></group>";
    };
    Show(selector("now", "DisplayImage") + selector("next", "DisplayImageEvolved") +
         selector("button", "ButtonImage"));
    EXPECT_EQ(TakeActive("now"), "none ");
    const auto penny = EquipSprite("penny");
    auto& image = Find<SpriteImageSelector>("now");
    image.SetSprite(penny, true);
    EXPECT_EQ(TakeActive("now"), "sprite ");
    image.SetSprite(penny, false);
    EXPECT_EQ(TakeActive("now"), "lock ");
    image.Reset(true);
    EXPECT_EQ(TakeActive("now"), "none ");

    for (const auto& [name, picture] : {std::pair("now", penny->DisplayImage()),
                                        {"next", penny->DisplayImageEvolved()},
                                        {"button", penny->ButtonImage()}}) {
        Find<SpriteImageSelector>(name).SetSprite(penny, true);
        EXPECT_EQ(m_page->FindDescendant(name)->FindDescendant("sprite")->Get<Image>()->sprite, picture);
    }
}

TEST_F(SpriteWidgets, OnlyTheMiddleSlotIsOpenForANewPlayer) {
    EXPECT_TRUE(SpriteSlotImageSelector::IsThisSlotUnlocked(1)) << "even without a profile";
    EXPECT_FALSE(SpriteSlotImageSelector::IsThisSlotUnlocked(0));
    Show("<group name='all'><SpriteSlotLock m_spriteSlotButtons='a0, a1, a2' "
         "m_spriteSlotPurchaseButtons='b0, , b2'/>"
         "<object name='a0'/><object name='a1'/><object name='a2'/><object name='b0'/><object "
         "name='b2'/></group>");
    EXPECT_EQ(TakeActive("all"), "a1 b0 b2 ");

    PlayerStateWriter writer("Unlocking the test's slot");
    writer.PlayerState.SetSpriteSlotUnlocked(0, true);
    writer.Dispose();
    Find<SpriteSlotLock>("all").ReassessSlotButtons();
    EXPECT_EQ(TakeActive("all"), "a0 a1 b2 ");
}

TEST_F(SpriteWidgets, EventsRaiseTheirOwnHooks) {
    // In the order of the events' values.
    const std::vector<std::string> slotEvents{"SelectedNoSprite",
                                              "SelectedConsumableSprite",
                                              "SelectedDurableSprite",
                                              "DeselectedNoSprite",
                                              "DeselectedConsumableSprite",
                                              "DeselectedDurableSprite",
                                              "EvolveStarted",
                                              "EvolveEnded"};
    const std::vector<std::string> cellEvents{"Removed",
                                              "Enabled",
                                              "DisabledSlotsFull",
                                              "DisabledDuplicateBehaviour",
                                              "Deselect",
                                              "Select",
                                              "Empty",
                                              "Equipped",
                                              "IsDurable",
                                              "IsConsumable",
                                              "AddSlot",
                                              "NewlyCreatedSlot",
                                              "RecipeFilterOn",
                                              "RecipeFilterOff"};
    const auto hooks = [](const std::string& component, const std::vector<std::string>& names) {
        std::string attributes, objects;
        for (const std::string& name : names) {
            attributes += " m_on" + name + "='" + name + ".SetActive(true)'";
            objects += "<object name='" + name + "' active='false'/>";
        }
        return "<" + component + attributes + "/>" + objects;
    };
    std::vector<std::string> slotHooks = slotEvents;
    slotHooks.insert(slotHooks.end(), {"Selected", "Deselected"});
    Show("<group name='slot'>" + hooks("SpriteSlotController", slotHooks) + "</group><group name='cell'>" +
         hooks("SpriteGridItemEvents", cellEvents) + "</group>");

    for (std::size_t i = 0; i < slotEvents.size(); ++i) {
        Find<SpriteSlotController>("slot").TriggerEvent(static_cast<SpriteSlotController::Event>(i));
        EXPECT_EQ(TakeActive("slot"), slotEvents[i] + (i < 3 ? " Selected " : i < 6 ? " Deselected " : " "));
    }
    auto& cell = Find<SpriteGridItemEvents>("cell");
    cell.TriggerEvent(SpriteGridItemEvents::Event::None);
    EXPECT_EQ(TakeActive("cell"), "");
    for (std::size_t i = 0; i < cellEvents.size(); ++i) {
        cell.TriggerEvent(static_cast<SpriteGridItemEvents::Event>(i + 1));
        EXPECT_EQ(TakeActive("cell"), cellEvents[i] + " ");
    }
}

} // namespace
