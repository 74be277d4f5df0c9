/*
 * Tests the sale of companion slots on the landing page, from the tap on a lock through the dialog
 * to the rings that remain. Slots turns the three slots into one string, so each comparison also
 * covers the slots that should not have changed. The fixture taps past the splash first, because
 * that string is read from the loaded landing page.
 */
#include "content/sprites/SpriteInstance.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "screens/sprites/SpriteImageSelector.h"
#include "tests/GameTest.h"
#include "tests/SoundLog.h"
#include "ui/loading/GuiPageRegistry.h"
#include "ui/stacks/DialogSystem.h"

namespace {

using namespace Zephrun;

class CompanionSlots : public GameTest {
protected:
    CompanionSlots() {
        Start();
        TapAndWait("start");
    }
    static int32_t KorrinRings() { return PlayerState::Instance()->KorrinRings(); }

    // What the landing page shows in its three slots: "+", a lock or the sprite's name.
    static std::string Slots() {
        std::string slots;
        // The result is dereferenced without a check, so the landing page must be loaded, also
        // after a Restart.
        const GuiPage* page = GuiPageRegistry::Instance()->GetGuiPageIfLoaded(MenuPageIdentifier::landing);
        for (const auto* slot : page->Owner().GetAllInSubtree<SpriteSlotImageSelector>()) {
            const auto shows = [&](const char* name) {
                return slot->Owner().FindDescendant(name)->IsActiveInHierarchy();
            };
            // Each slot adds its own word and a space: "locked + locked " is a free slot between
            // two locked ones.
            slots += shows("locked") ? "locked " : "";
            slots += shows("free") ? "+ " : "";
            slots += shows("lantern") ? slot->GetSprite()->Parent().Name() + " " : "";
        }
        return slots;
    }
};

TEST_F(CompanionSlots, ALockedSlotIsBoughtByTouchAndStaysOpen) {
    SetPremiumRings(170);
    EXPECT_EQ(Slots(), "locked + locked ");
    TapAndWait("companion0");
    EXPECT_TRUE(ScreenText().ends_with("|解锁第二个灯灵位|多带一盏灯灵，多一份力量！|取消|40|"))
        << ScreenText();
    TapAndWait("cancel");
    EXPECT_EQ(Slots(), "locked + locked ");

    TapAndWait("companion0");
    SoundLog sounds;
    Tap("buy");
    Tap("buy"); // a second tap on the closing dialog
    WaitForPages();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    EXPECT_EQ(Slots(), "+ + locked ");
    // 170 - 40 = 130: the second tap on "buy" has cost nothing.
    EXPECT_EQ(KorrinRings(), 130);
    RunFor(0.5);
    // The log was started just before the purchase, and a single sound shows that the slot was
    // unlocked once.
    EXPECT_EQ(std::ranges::count(sounds.Take(), "sounds/interface/place_unlocked"), 1);

    // The price depends on how many slots have been bought, not on which one is tapped. This slot
    // costs 120 as the second purchase, but 40 in the tests that buy it first.
    TapAndWait("companion2");
    EXPECT_TRUE(ScreenText().ends_with("|解锁第三个灯灵位|多带一盏灯灵，多一份力量！|取消|120|"))
        << ScreenText();
    TapAndWait("buy");
    EXPECT_EQ(PlayerStats::GetStat(PlayerStats::Stat::SpritesUnlocked_TotalProfile), 2);

    Restart();
    TapAndWait("start");
    EXPECT_EQ(Slots(), "+ + + ");
    // 170 - 40 - 120 = 10, read after the restart, so slots and payment were saved together.
    EXPECT_EQ(KorrinRings(), 10);
}

TEST_F(CompanionSlots, WithoutEnoughRingsTheSlotStaysLockedAndRingsAreOffered) {
    // One ring less than the first slot costs.
    SetPremiumRings(39);
    TapAndWait("companion2");
    TapAndWait("buy");
    EXPECT_FALSE(DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::sprite_slot));
    EXPECT_TRUE(DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::currency_shortfall));
    EXPECT_EQ(Slots(), "locked + locked ");
    EXPECT_EQ(KorrinRings(), 39);
}

TEST_F(CompanionSlots, APurchaseMayEndAfterItsDialogHasBeenUnloaded) {
    SetPremiumRings(40);
    TapAndWait("companion2");
    // While this writer is open the purchase cannot finish, so the dialog is gone before the slot
    // is unlocked. Dispose lets the purchase go on without it.
    PlayerStateWriter writer("Another transaction, for which the purchase waits");
    TapAndWait("buy");
    EXPECT_EQ(Slots(), "locked + locked ");
    writer.Dispose();
    RunFor(0.1);
    EXPECT_EQ(Slots(), "locked + + ");
    EXPECT_EQ(KorrinRings(), 0);
}

TEST_F(CompanionSlots, TwoOffersForOneSlotSellItOnce) {
    SetPremiumRings(500);
    auto& slot = *Scenes::FindObject("companion0")->Get<SpriteSlotImageSelector>();
    // Asks for two dialogs for the same slot before either is answered. With 500 rings, a lack of
    // money cannot be what stops the second sale: 500 - 40 leaves 460.
    slot.BuySlot();
    slot.BuySlot();
    WaitForPages();
    TapAndWait("buy");
    TapAndWait("buy");
    EXPECT_EQ(Slots(), "+ + locked ");
    EXPECT_EQ(KorrinRings(), 460);
}

TEST_F(CompanionSlots, TheLandingPageShowsTheEquippedCompanions) {
    // Leaves the landing page so that it is opened anew with the sprites already equipped.
    TapAndWait("back");
    EquipSprite("penny");
    EquipSprite("loop", SpriteType::Consumable);
    TapAndWait("start");
    EXPECT_EQ(Slots(), "penny loop locked ");
}

} // namespace
