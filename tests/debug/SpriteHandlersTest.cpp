/*
 * Drives the sprites tab of the debug menu by pressing its buttons, then compares the page's text
 * and visible buttons with the player state behind them. The fixture opens the tab in its
 * constructor, and its two helpers condense buttons and slots into strings, so that one comparison
 * covers a whole state. Tests that need rings or a certain sprite put them into the profile
 * through a PlayerStateWriter first. The last test uses a bare engine instead and calls the page's
 * handlers directly.
 */
#include "content/sprites/SpriteDatabase.h"
#include "debug/menu/profile/SpriteDebugHandler.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "profile/prizes/SpriteDropManager.h"
#include "tests/debug/DebugMenuTest.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

class SpriteHandlers : public DebugMenuTest {
protected:
    SpriteHandlers() {
        StartInDebugMenu();
        OpenTab("sprites");
    }

    // The buttons for the selected sprite that are visible.
    static std::string Actions() {
        // The result follows the order of this list, with a space after every name, so a lone
        // purchase button gives "purchase ".
        std::string actions;
        for (const char* name : {"purchase", "equip", "unequip", "remove", "upgrade", "reset"}) {
            if (IsVisible(std::string(name) + "Sprite")) actions.append(name).append(" ");
        }
        return actions;
    }
    // An empty slot reads -1.
    static std::string Slots() {
        const SlotArray& slots = PlayerState::Instance()->SpriteSlots;
        return Format("{0} {1} {2}", slots[0], slots[1], slots[2]);
    }
};

TEST_F(SpriteHandlers, GiveEquipUpgradeAndRemoveADurableSprite) {
    PlayerStateWriter writer("The test's rings");
    writer.PlayerState.AddRings(1000000);
    writer.Dispose();
    EXPECT_EQ(Actions(), "purchase ");
    EXPECT_TRUE(Shows("|Type: Durable|"));
    Photograph("build/debug_sprites.png");
    Press("purchaseSprite");
    EXPECT_EQ(Actions(), "equip remove upgrade reset ");
    EXPECT_TRUE(Shows("|Level1|"));

    Press("equipSprite");
    EXPECT_EQ(Actions(), "unequip remove upgrade reset ");
    EXPECT_EQ(Slots(), "-1 0 -1"); // the only slot of a new player
    Press("upgradeSprite");
    RunFor(0.5);
    EXPECT_TRUE(Shows("|Level2|"));
    // The stored value is one less than the level on the page: 1 for Level2.
    EXPECT_EQ(PlayerState::Instance()->SpriteInventoryState.front().PackedData, 1);
    Photograph("build/debug_sprites_owned.png");
    Press("resetSprite");
    EXPECT_TRUE(Shows("|Level1|"));
    Press("unequipSprite");
    EXPECT_EQ(Slots(), "-1 -1 -1");
    Press("removeSprite");
    EXPECT_EQ(Actions(), "purchase ");
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 0);
}

TEST_F(SpriteHandlers, TheLastLevelCannotBeBoughtAgain) {
    SetPremiumRings(1000);
    const SpriteDefinition first = SpriteDatabase::GetAllEnabledSprites().front();
    PlayerStateWriter writer("The test's sprite");
    // A sprite made with 14 is at its last level. The million rings rule out a lack of money as
    // the reason why the balance stays the same.
    SpriteInventory::Add(SpriteInventory::CreateSpriteInstance(first, 14), writer);
    writer.PlayerState.AddRings(1000000);
    writer.Dispose();
    RunFrame();
    const int32_t rings = PlayerState::Instance()->Rings;
    Press("upgradeSprite");
    RunFor(0.5);
    EXPECT_EQ(PlayerState::Instance()->Rings, rings);
}

TEST_F(SpriteHandlers, SelectionGoesThroughTheCatalogueAndStartsAgain) {
    const SpriteDatabase::Definitions sprites = SpriteDatabase::GetAllEnabledSprites();
    // One press per sprite makes as many steps as there are sprites, so the last press has to wrap
    // round to the first.
    for (const SpriteDefinition& sprite : sprites) {
        EXPECT_TRUE(Shows("|" + sprite.Name + "|"));
        Press("selectSprite");
    }
    EXPECT_TRUE(Shows("|" + sprites.front().Name + "|"));
}

TEST_F(SpriteHandlers, FullSlotsReplaceTheSecond) {
    Press("unlockSprites");
    const auto count = static_cast<int32_t>(SpriteDatabase::GetAllEnabledSprites().size());
    EXPECT_EQ(SpriteInventory::GetNumSprites(), count);
    EXPECT_TRUE(PlayerState::Instance()->GetSpriteSlotUnlocked(2));
    // Each pass equips the selected sprite and selects the next. Three passes fill the slots from
    // the left; the fourth finds none empty and turns "0 1 2" into "0 3 2".
    for (const char* slots : {"0 -1 -1", "0 1 -1", "0 1 2", "0 3 2"}) {
        Press("equipSprite");
        EXPECT_EQ(Slots(), slots);
        Press("selectSprite");
    }
    Press("clearInventory");
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 0);
    EXPECT_EQ(Slots(), "-1 -1 -1");
    EXPECT_EQ(Actions(), "purchase ");
}

TEST_F(SpriteHandlers, TheNextDropComesOneHourSooner) {
    const SpriteDropManager& drops = *SpriteDropManager::Instance();
    SpriteDropManager::RestartSpriteDropTimer(PQTime::GetCurrentTime());
    RunFrame();
    const TimeSpan left = drops.GetTimeUntilNextSpriteDrop();
    // The page rounds up to whole minutes, so 59 minutes and 1 second would read 60.
    EXPECT_TRUE(Shows(Format("|{0}|", std::chrono::ceil<std::chrono::minutes>(left).count())));
    Photograph("build/debug_sprites_drop.png");
    Press("decreaseDropTime");
    // Not an exact comparison, because time may pass between the two readings.
    EXPECT_LE(drops.GetTimeUntilNextSpriteDrop(), left - std::chrono::hours(1));
    EXPECT_TRUE(drops.IsSpriteDropReady());
}

TEST_F(EngineTest, SpritePageWorksWithAnEmptyCatalogue) {
    SpriteDebugHandler& page = Object::Make("page").Add<SpriteDebugHandler>();
    // With no sprite to act on, the handlers must neither crash nor log an error, which the
    // destructor of EngineTest would report.
    page.OnSelectSpriteClicked();
    page.OnPurchaseSpriteClicked();
    page.OnEquipSpriteClicked();
    RunFrames(2);
    EXPECT_FALSE(page.HasSprite());
}

} // namespace
