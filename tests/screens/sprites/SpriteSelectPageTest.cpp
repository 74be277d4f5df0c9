#include "screens/sprites/SpriteSelectPage.h"

#include "content/sprites/DurableSpriteInstance.h"
#include "platform/objects/Random.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "screens/sprites/SpriteImageSelector.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

#include <set>

namespace {

using namespace Zephrun;

class SpritePage : public GameTest {
protected:
    static constexpr auto Durable = SpriteType::Durable;
    static constexpr auto Consumable = SpriteType::Consumable;

    SpritePage() {
        SetSetting("gameServer.host", "none"); // an upload would take the transactions from the list
        Start();
    }

    static SpriteSelectPage& Page() { return *SpriteSelectPage::Instance(); }
    static const PlayerState& Profile() { return *PlayerState::Instance(); }

    void OpenPage() {
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::sprite_select);
        WaitForPages();
    }
    void LeavePage() {
        Back();
        WaitForPages();
    }

    template <class Change>
    static void ChangeProfile(Change change) {
        PlayerStateWriter writer("The test's change");
        change(writer);
        writer.Dispose();
    }
    static void Give(std::string_view name, SpriteType type = Durable, int level = 0) {
        const auto sprite =
            SpriteInventory::CreateSpriteInstance(SpriteDefinition::Create(type, name), level);
        ASSERT_TRUE(sprite) << name;
        ChangeProfile([&](PlayerStateWriter& writer) { SpriteInventory::Add(sprite, writer); });
    }
    static void GiveRings(int gold, int korrin) {
        ChangeProfile([&](PlayerStateWriter& writer) {
            writer.PlayerState.AddRings(gold);
            writer.PlayerState.AddFreeKorrinRings(korrin);
        });
    }
    static void UnlockSlots() {
        ChangeProfile([](PlayerStateWriter& writer) {
            for (const int slot : {0, 2}) writer.PlayerState.SetSpriteSlotUnlocked(slot, true);
        });
    }

    static Object& Cell(int index) { return *Scenes::FindObject("grid")->Children()[index]; }
    static int CellCount() { return static_cast<int>(Scenes::FindObject("grid")->Children().size()); }
    static const SpriteGridItem& Item(int index) {
        return *Cell(index).GetInSubtree<SpriteGridItem>(Object::Include::Inactive);
    }
    // The sprites in the order of their cells. A locked cell is in brackets, and an equipped sprite has a
    // star.
    static std::string Grid() {
        std::string all;
        for (int i = 0; i < CellCount(); ++i) {
            const SpriteGridItem& item = Item(i);
            const auto& sprite = item.Get<SpriteImageSelector>()->GetSprite();
            std::string text = sprite ? sprite->Parent().Name() : "-";
            if (item.HasLevel()) text += ToText(item.ItemLevel());
            if (item.IsInRoster()) text += "*";
            all += (item.Locked() ? "[" + text + "]" : text) + " ";
        }
        return all;
    }
    // The names of the sprites in the profile's slots.
    static std::string Slots() {
        std::string all;
        for (int slot = 0; slot < 3; ++slot) {
            const SpriteInstance* sprite = SpriteInventory::GetSpriteInSlot(slot);
            all += (sprite ? sprite->Parent().Name() : "-") + " ";
        }
        return all;
    }
    static int LevelOf(std::string_view name) {
        const int index = SpriteInventory::FindFirstIndexOf(SpriteDefinition::Create(Durable, name));
        return index < 0 ? -1 : SpriteInventory::GetSprite(index)->GetAbstractLevel();
    }

    void TapCell(int index) {
        const std::string name = "cell " + ToText(index);
        Item(index).Owner().SetName(name);
        Tap(name);
    }
    void Equip(int index) {
        TapCell(index);
        Tap("equip");
    }
    // The descriptions of the transactions since the last call.
    std::string TakeTransactions() {
        const auto transactions = PlayerStateManager::Instance()->PlayerStateDataTransactions();
        std::string all;
        for (; m_seenTransactions < transactions.size(); ++m_seenTransactions)
            all += transactions[m_seenTransactions].m_transactionName + "|";
        return all;
    }

private:
    std::size_t m_seenTransactions = 0;
};

TEST_F(SpritePage, SortsTheOwnedPlacesAndLocksWhatLiesBeyond) {
    OpenPage();
    EXPECT_EQ(Grid(), "- - - - - - - - [-] [-] [-] [-] ");
    LeavePage();

    struct Owned {
        const char* Name;
        SpriteType Type;
        int Level;
    };
    for (const Owned& sprite : {Owned{"penny", Durable, 2},
                                {"nova", Durable, 0},
                                {"penny", Consumable, 0},
                                {"penny", Durable, 9},
                                {"spark", Durable, 1},
                                {"echo", Durable, 4},
                                {"tug", Durable, 0},
                                {"tug", Durable, 1},
                                {"ember", Durable, 0}})
        Give(sprite.Name, sprite.Type, sprite.Level);
    OpenPage();
    EXPECT_EQ(Grid(), "penny tug2 tug1 spark2 echo5 nova1 penny10 penny3 [ember1] [-] [-] [-] ");
    EXPECT_TRUE(Item(11).AddRowButtonChild);
    RunFor(6); // after its second attempt to log in, the game waits for 30 s
    EXPECT_EQ(CountAllocations(1), 0);
    EXPECT_FALSE(Page().OnInteractionButton(8));

    // The page scrolls to a sprite that another page names, but not to a locked one.
    Page().AutoSelectSprite(SpriteInventory::GetSprite(0)->shared_from_this());
    RunFrame();
    EXPECT_EQ(Page().CurrentSpriteLevel(), "3");
    Page().AutoSelectSprite(SpriteInventory::GetSprite(8)->shared_from_this());
    RunFrame();
    EXPECT_EQ(Page().CurrentSpriteLevel(), "3");
}

TEST_F(SpritePage, EquippedSpritesFlyAlongOnTheNextRun) {
    UnlockSlots();
    for (const char* name : {"penny", "nova", "echo"}) Give(name);
    Give("tug", Consumable);
    Tap("start");
    WaitForPages();
    TakeTransactions();
    Tap("sprites");
    WaitForPages();
    ASSERT_EQ(Grid(), "tug echo1 nova1 penny1 - - - - [-] [-] [-] [-] ");

    Equip(1);
    Tap("choose0");
    Equip(0);
    Tap("choose2");
    Equip(2);
    Equip(3); // takes the place of the last one
    EXPECT_EQ(Grid(), "tug* echo1* nova1 penny1* - - - - [-] [-] [-] [-] ");
    Tap("choose1");
    Tap("choose1"); // the second tap removes the sprite
    EXPECT_EQ(Grid(), "tug* echo1 nova1 penny1* - - - - [-] [-] [-] [-] ");
    EXPECT_EQ(Slots(), "- - - ");
    LeavePage();
    EXPECT_EQ(Slots(), "tug - penny ");
    EXPECT_EQ(TakeTransactions(), "SpriteSelectPage.Hide|");

    OpenPage();
    EXPECT_EQ(Grid(), "tug* echo1 nova1 penny1* - - - - [-] [-] [-] [-] ");
    Tap("choose2");
    Tap("choose2");
    Page().DialogGeneralInformationConfirm(); // discards the change and goes back
    WaitForPages();
    EXPECT_NE(MenuSystem::Instance()->CurrentPage(), &Page());
    EXPECT_EQ(Slots(), "tug - penny ");
    EXPECT_EQ(TakeTransactions(), "");

    // A change also survives if the game is quit on the page.
    OpenPage();
    Tap("choose1");
    Equip(1);
    Restart();
    EXPECT_EQ(Slots(), "tug echo penny ");
    StartRun();
    for (const auto& [slot, name] : {std::pair(0, "tug"), {1, "echo"}, {2, "penny"}})
        EXPECT_EQ(SpriteInventory::GetRunningSpriteInSlot(slot)->Parent().Name(), name);
}

TEST_F(SpritePage, AnAbilityCanFlyAlongOnlyOnce) {
    UnlockSlots();
    for (const int level : {2, 5}) Give("penny", Durable, level);
    Give("nova");
    Give("penny", Consumable);
    OpenPage();
    Equip(2);
    EXPECT_EQ(Grid(), "penny nova1 penny6* penny3 - - - - [-] [-] [-] [-] "); // the slot can take another
    Tap("choose0");
    EXPECT_EQ(Grid(), "[penny] nova1 penny6* [penny3] - - - - [-] [-] [-] [-] ");
    TapCell(0);
    EXPECT_FALSE(IsVisible("spriteName"));
    TapCell(2); // can be looked at, but stays where it is
    Page().OnEquipButton();
    EXPECT_FALSE(Page().IsSlotEmpty(1));
    EXPECT_TRUE(Page().IsSlotEmpty(0));
}

TEST_F(SpritePage, ALockedSlotIsOfferedForSale) {
    GiveRings(0, 40);
    Page().SetDesiredSlot(2);
    OpenPage();
    EXPECT_EQ(DialogSystem::Instance()->CurrentPageID(), DialogPageIdentifier::sprite_slot);
    EXPECT_EQ(Page().SelectedSlot(), 1);
    TapAndWait("buy");
    EXPECT_EQ(Profile().KorrinRings(), 0);
    EXPECT_EQ(Page().SelectedSlot(), 2); // the next sprite goes there
    Tap("choose2");
    EXPECT_EQ(Page().SelectedSlot(), 2);
    Page().SlotChanged(0);
    EXPECT_EQ(Page().SelectedSlot(), 2);
    LeavePage();
    Page().SetDesiredSlot(1);
    OpenPage();
    EXPECT_EQ(Page().SelectedSlot(), 1);
}

// Where the player taps for gold, the button of the evolution appears, and then its panel.
TEST_F(SpritePage, TapsForAnUpgradeNeverPayForTheEvolution) {
    GiveRings(5000, 100);
    Give("nova", Durable, 3);
    OpenPage();
    TapCell(0);
    for (int tap = 0; tap < 6; ++tap) {
        RunFor(0.7);
        TapAt({545, 645});
    }
    EXPECT_EQ(LevelOf("nova"), 4);
    EXPECT_TRUE(IsVisible("payEvolve"));
    EXPECT_EQ(Profile().KorrinRings(), 100);
}

TEST_F(SpritePage, UpgradesAreChargedOnceAndEndAtTheEvolution) {
    GiveRings(5000, 0);
    Give("nova");
    OpenPage();
    TapCell(0);
    RunFor(0.5); // until the player has seen the price
    const glm::vec2 button(545, 645);
    TapAt(button);
    TapAt(button); // the next level is a new offer, so a double tap buys only one
    EXPECT_EQ(LevelOf("nova"), 1);
    EXPECT_EQ(Profile().Rings, 4800);
    EXPECT_EQ(Item(0).ItemLevel(), 2);
    for (int level = 1; level < 4; ++level) {
        RunFor(0.7);
        Tap("upgrade");
    }
    EXPECT_EQ(LevelOf("nova"), 4);
    EXPECT_EQ(Profile().Rings, 5000 - 200 - 350 - 550 - 800);
    RunFor(0.7);
    EXPECT_FALSE(IsVisible("upgrade"));
    EXPECT_TRUE(IsVisible("evolve"));
    Restart();
    EXPECT_EQ(LevelOf("nova"), 4);
}

TEST_F(SpritePage, OffersTheNextLevelOfEveryDurableSprite) {
    struct Case {
        int Level;
        const char* Button;
        int SalePrice;
    };
    const Case cases[] = {{14, "maxLevel", 39570}, {4, "evolve", 2050}, {3, "upgrade", 1250}};
    for (const Case& sprite : cases) Give("dart", Durable, sprite.Level); // its ability does not grow
    OpenPage();
    ASSERT_EQ(Grid().substr(0, 19), "dart15 dart5 dart4 ");
    for (int cell = 0; cell < 3; ++cell) {
        TapCell(cell);
        RunFor(0.5);
        for (const Case& sprite : cases)
            EXPECT_EQ(IsVisible(sprite.Button), &sprite == &cases[cell]) << cell << " " << sprite.Button;
        EXPECT_EQ(Shows("下一级：能力不变"), cell > 0) << "the player must know before paying";
        EXPECT_EQ(Page().CurrentSpriteSalePrice(), cases[cell].SalePrice)
            << "returns the rings of the upgrades";
    }
}

TEST_F(SpritePage, AnEvolutionTakesTheChosenSprites) {
    Give("penny", Durable, 4);
    Give("tug", Durable, 2);
    Give("echo", Durable, 3);
    Give("tug", Consumable);
    Give("loop", Durable, 0);
    Give("nova", Consumable);
    OpenPage();
    ASSERT_EQ(Grid(), "tug nova loop1 tug3 echo4 penny5 - - [-] [-] [-] [-] ");
    Equip(4);
    TapCell(5);
    RunFor(0.3);
    Tap("evolve");
    RunFor(0.3);
    const auto visibleCells = [] {
        std::string all;
        for (int i = 0; i < CellCount(); ++i) {
            if (Cell(i).IsActive()) all += ToText(i) + " ";
        }
        return all;
    };
    EXPECT_EQ(visibleCells(), "0 1 ");
    TapCell(0);
    EXPECT_EQ(visibleCells(), "1 ");
    Tap("confirmEvolve"); // disabled
    EXPECT_EQ(LevelOf("penny"), 4);
    Tap("ingredient1");
    EXPECT_EQ(visibleCells(), "3 "); // an equipped sprite, and one of too low a level, are left out
    TapCell(3);
    EXPECT_TRUE(Page().IsFilterEmpty());
    TakeTransactions();
    Tap("confirmEvolve");
    RunFrame();
    EXPECT_EQ(Grid(), "nova loop1 echo4* penny6 - - - - [-] [-] [-] [-] ");
    EXPECT_EQ(Slots(), "- echo - ");
    EXPECT_EQ(TakeTransactions(), "EvolveWithSpritesConfirmed|Achievement progress|");
    EXPECT_FALSE(Page().EvolvePanelActive());
    EXPECT_EQ(Page().CurrentSpriteLevel(), "6");
}

TEST_F(SpritePage, APaidEvolutionAlsoTakesTheChosenSprites) {
    UnlockSlots();
    Give("penny", Durable, 4);
    Give("tug", Consumable);
    Give("tug");
    OpenPage();
    Equip(1);
    Tap("choose0");
    ASSERT_EQ(Grid(), "[tug] tug1* penny5 - - - - - [-] [-] [-] [-] ");
    TapCell(2);
    RunFor(0.3);
    Tap("evolve");
    RunFor(0.3);
    TapCell(0);
    Back(); // only leaves the evolution
    EXPECT_FALSE(Page().EvolvePanelActive());
    EXPECT_EQ(MenuSystem::Instance()->CurrentPage(), &Page());
    RunFor(0.3);
    EXPECT_TRUE(IsVisible("smallNeed0"));
    Tap("evolve");
    RunFor(0.3);
    TapAndWait("payEvolve"); // offers the missing rings
    ASSERT_FALSE(DialogSystem::Instance()->Empty());
    Back();
    WaitForPages();
    TapCell(0);
    GiveRings(0, 20);
    Tap("payEvolve");
    RunFrame();
    EXPECT_EQ(Grid(), "tug1* penny6 - - - - - - [-] [-] [-] [-] ");
    EXPECT_EQ(Profile().KorrinRings(), 5);
}

TEST_F(SpritePage, ASaleEmptiesTheSlotInTheSameTransaction) {
    UnlockSlots();
    for (const char* name : {"penny", "nova", "echo"}) Give(name);
    OpenPage();
    Equip(1);
    Tap("choose0");
    Equip(2);
    Tap("choose1");
    TakeTransactions();
    TapAndWait("sell");
    TapAndWait("sell"); // the dialog's button has the same name
    EXPECT_EQ(TakeTransactions(), "OnSellSpriteConfirmed|");
    EXPECT_EQ(Slots(), "penny - - ");
    EXPECT_EQ(Profile().Rings, 150);
    EXPECT_EQ(Grid(), "echo1 penny1* - - - - - - [-] [-] [-] [-] ");
    Restart();
    EXPECT_EQ(Slots(), "penny - - ");
}

TEST_F(SpritePage, ARowIsBoughtOnce) {
    GiveRings(0, 100);
    OpenPage();
    Drag("item", {0, 400});
    RunFor(1);
    TapAndWait("lock");
    BackAndWait();
    TapAndWait("buyRow");
    TapAndWait("buyRow"); // the dialog's button has the same name
    EXPECT_EQ(SpriteInventory::NumUnlockedSlots(), 12);
    EXPECT_EQ(CellCount(), 16);
    EXPECT_EQ(Profile().KorrinRings(), 90);
    // Two payments for one row, as after two offers of the missing rings.
    Vendor::PurchaseContext third(Vendor::ProductNames::SpriteInventoryRowProductName);
    third.PurchaseIndex = 3;
    ChangeProfile([&](PlayerStateWriter& writer) {
        EXPECT_TRUE(Page().OnAddRowPaymentConfirmed(true, &writer, &third));
        EXPECT_FALSE(Page().OnAddRowPaymentConfirmed(true, &writer, &third));
    });
    EXPECT_EQ(SpriteInventory::NumUnlockedSlots(), 16);
}

TEST_F(SpritePage, ALockSaysWhyIfNoRowIsForSale) {
    ChangeProfile([](PlayerStateWriter& writer) { SpriteInventory::UnlockSlots(32, writer); });
    for (int i = 0; i < 41; ++i) Give("penny");
    OpenPage();
    Drag("item", {0, 2000});
    RunFor(1);
    TapAndWait("lock");
    EXPECT_TRUE(Shows("灯灵架放满了")) << ScreenText();
}

// A purchase waits while another transaction is open, as it does while a dialog sells the missing rings.
TEST_F(SpritePage, ALatePaymentIsChargedOnlyIfItsSpriteCanStillBeUpgraded) {
    GiveRings(10000, 100);
    Give("nova", Durable, 1);
    Give("penny", Durable, 4);
    OpenPage();
    struct Case {
        const char* What;
        int Cell;
        std::function<void(PlayerStateWriter&)> Meanwhile;
        bool IsCharged;
    };
    const Case cases[] = {
        {"another sprite was selected", 0, [](auto&) { Page().OnInteractionButton(1); }, true},
        {"the sprite was upgraded", 0,
         [](PlayerStateWriter& writer) {
             SpriteInventory::GetSpriteAsDurable(0)->CompleteUpgrade(true, &writer, nullptr);
         },
         false},
        {"the evolving sprite is no longer selected", 1, [](auto&) { Page().OnInteractionButton(0); }, false},
        {"the page was closed", 0, [](auto&) { MenuSystem::Instance()->CloseAllPages(); }, true},
        {"the sprite was sold", 0,
         [](PlayerStateWriter& writer) { SpriteInventory::Instance()->Remove(0, writer); }, false},
    };
    for (const Case& test : cases) {
        const int value = Profile().Rings + Profile().KorrinRings();
        PlayerStateWriter writer("Another transaction");
        Page().OnInteractionButton(test.Cell);
        if (test.Cell == 1)
            Page().OnConfirmPayForEvolveClicked();
        else
            Page().OnUpgradeClicked();
        test.Meanwhile(writer);
        RunFrame();
        writer.Dispose();
        RunFor(0.5);
        EXPECT_EQ(Profile().Rings + Profile().KorrinRings() < value, test.IsCharged) << test.What;
        if (MenuSystem::Instance()->CurrentPage() != &Page()) OpenPage();
    }
    EXPECT_EQ(LevelOf("penny"), 4);
}

TEST_F(SpritePage, FollowsADownloadThatReplacesTheSprites) {
    Give("penny");
    Give("nova");
    PlayerStateDictionary earlier = PlayerStateDictionary::FromPlayerState(Profile());
    Give("echo");
    UnlockSlots();
    OpenPage();
    Tap("choose2");
    Equip(0);
    TapAndWait("sell");
    PlayerState::Submit(earlier);
    RunFrame();
    EXPECT_EQ(Grid(), "nova1 penny1 - - - - - - [-] [-] [-] [-] ");
    EXPECT_TRUE(IsVisible("buy2"));
    EXPECT_EQ(Page().SelectedSlot(), 1);
    Give("echo"); // by a payment that ends late
    RunFrame();
    EXPECT_EQ(Grid(), "echo1 nova1 penny1 - - - - - [-] [-] [-] [-] ");
    TapAndWait("sell"); // the sprite in question is gone
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 3);
    TapAndWait("cancel");
    Equip(1);
    LeavePage();
    EXPECT_EQ(Slots(), "- nova - ");
}

// The page does not show them, so the player has not removed them.
TEST_F(SpritePage, KeepsSpritesOfANewerGameEquipped) {
    UnlockSlots();
    for (const char* name : {"echo", "nova", "penny"}) Give(name);
    ChangeProfile([](PlayerStateWriter& writer) {
        SpriteInventory::Instance()->SetSpriteSlots(std::array{2, -1, 0}, writer);
    });
    PlayerState downloaded = Profile();
    downloaded.SpriteInventoryState[0].Sprite.Name = "dragon";
    PlayerState::Submit(PlayerStateDictionary::FromPlayerState(downloaded));
    const auto equipped = [](int slot) {
        const int32_t index = Profile().GetSpriteInventoryIndexInSlot(slot);
        return index < 0 ? "-" : Profile().SpriteInventoryState.at(index).Sprite.Name;
    };
    OpenPage();
    Equip(0);
    LeavePage();
    EXPECT_EQ(Slots(), "penny nova - ");
    EXPECT_EQ(equipped(2), "dragon");
    OpenPage();
    TapAndWait("sell");
    TapAndWait("sell"); // the dialog's button has the same name
    EXPECT_EQ(Slots(), "penny - - ");
    EXPECT_EQ(equipped(2), "dragon");
}

// Touches everything for at least a minute, and confirms the questions that the page asks.
TEST_F(SpritePage, RandomTapsLeaveTheProfileConsistent) {
    SetFrameRate(30);
    UnlockSlots();
    GiveRings(20000, 300);
    ChangeProfile([](PlayerStateWriter& writer) {
        SpriteInventory::UnlockSlots(12, writer);
        for (int i = 0; i < 12; ++i) {
            SpriteInventory::Add(SpriteInventory::CreateRandomConsumableSpriteInstance(), writer);
            const auto level = DurableSprite::ClampLevel(i % 2 == 0 ? 4 : 3 + i / 2);
            SpriteInventory::Add(SpriteInventory::CreateRandomDurableSpriteInstance(level), writer);
        }
    });
    OpenPage();
    TakeTransactions();
    const std::vector<const char*> actions{"upgrade", "evolve", "equip", "sell", "buyRow", "item", "choose0"};
    const std::vector<const char*> recipe{"ingredient0", "ingredient1", "ingredient2",
                                          "item",        "item",        "confirmEvolve"};
    const std::vector<const char*> answers{"sell", "buyRow", "buy", "close", "cancel"};
    std::string transactions;
    const auto wasComplete = [&] {
        transactions += TakeTransactions();
        return std::ranges::all_of(
            std::array{": SpriteUpgrade", "EvolveWithSpritesConfirmed", "OnSellSpriteConfirmed"},
            [&](const char* name) { return transactions.find(name) != transactions.npos; });
    };
    // Rare combinations of taps can take longer than a minute. No tap hits the buttons at the top and the
    // bottom, which leave the page.
    const double start = Time::Real();
    while (Time::Real() < start + 60 || (!wasComplete() && Time::Real() < start + 600)) {
        std::vector<const char*> buttons = !DialogSystem::Instance()->Empty() ? answers
                                           : Page().EvolvePanelActive()       ? recipe
                                                                              : actions;
        std::erase_if(buttons, [](const char* button) { return !IsVisible(button); });
        const int choice = Random::Range(0, 20);
        if (choice < 16 && !buttons.empty())
            Tap(buttons[Random::Range(0, static_cast<int>(buttons.size()))]);
        else if (choice < 18 && IsVisible("item"))
            Drag("item", {0, choice == 16 ? 300 : -300});
        else
            TapAt({Random::Range(0, 720), Random::Range(120, 1160)});
        if (Random::Range(0, 50) == 0) Back();
        if (MenuSystem::Instance()->CurrentPage() != &Page()) {
            WaitForPages();
            OpenPage();
        }

        ASSERT_GE(std::min(Profile().Rings, Profile().KorrinRings()), 0);
        ASSERT_EQ(std::ssize(Profile().SpriteInventoryState), SpriteInventory::GetNumSprites());
        std::set<int> equipped;
        for (int slot = 0; slot < 3; ++slot) {
            const int index = Profile().GetSpriteInventoryIndexInSlot(slot);
            ASSERT_LT(index, SpriteInventory::GetNumSprites());
            ASSERT_TRUE(index < 0 || equipped.insert(index).second) << "one sprite in two slots";
        }
    }
    EXPECT_TRUE(wasComplete()) << transactions;

    while (MenuSystem::Instance()->CurrentPage() == &Page()) LeavePage();
    const auto summary = [] {
        std::string all = Slots() + ToText(Profile().Rings) + " " + ToText(Profile().KorrinRings());
        for (int i = 0; i < SpriteInventory::GetNumSprites(); ++i) {
            const SpriteInstance& sprite = *SpriteInventory::GetSprite(i);
            all += " " + sprite.Parent().Name() + ToText(sprite.PackData());
        }
        return all;
    };
    const std::string before = summary();
    Restart();
    EXPECT_EQ(summary(), before);
}

} // namespace
