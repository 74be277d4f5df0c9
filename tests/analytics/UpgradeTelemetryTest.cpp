/*
 * Upgrades, evolves, sells and uses up sprites and characters, and checks what the telemetry says
 * about levels, totals and costs. The fixture starts the game and fills the purse, the tests then
 * work mostly through the real pages, and the events are read with Take, which drops those of the
 * preparation. The events report a sprite's stored level plus one, but a character's level as it
 * is stored.
 */
#include "analytics/Telemetry.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "screens/sprites/SpriteGridItem.h"
#include "screens/team/CharacterSelectPage.h"
#include "tests/analytics/SentTelemetry.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {
namespace {

class UpgradeTelemetry : public GameTest {
protected:
    // Start comes first because the writer needs the state of a running game. The rings have to
    // last for all the upgrades of a test, such as 200 + 350 for the two of nova.
    UpgradeTelemetry() {
        Start();
        PlayerStateWriter writer("Test");
        writer.PlayerState.AddRings(5000);
        writer.PlayerState.AddFreeKorrinRings(100);
    }

    // The level counts from 0, so a sprite given with level 0 is reported as level 2 after one
    // upgrade. A failed ASSERT_TRUE leaves this helper but not the test that called it.
    static void Give(std::string_view name, SpriteType type, int32_t level = 0) {
        PlayerStateWriter writer("Test");
        const auto definition = SpriteDefinition::Create(type, name);
        ASSERT_TRUE(SpriteInventory::Add(SpriteInventory::CreateSpriteInstance(definition, level), writer));
    }
    void OpenSprites() {
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::sprite_select);
        WaitForPages();
    }
    void TapCell(int32_t index) {
        // Tap finds its target by name, so the cell gets a name of its own first. The index is the
        // cell's place in the grid at this moment, which need not be the order in which the
        // sprites were given.
        Object& cell = Scenes::FindObject("grid")->Children()[index]->GetInSubtree<SpriteGridItem>()->Owner();
        cell.SetName("cell " + ToText(index));
        Tap(cell.Name());
        RunFor(0.7);
    }

    SentTelemetry m_telemetry{DataFolder()};
};

// Ends in a space so that further keys can follow, as SpriteInventoryState does for a sale.
constexpr std::string_view progressKeys =
    "XP PlaysTotal MissionsCompletedTotal RunDistanceTotal RunDurationTotal CurrentLeague Location ";

TEST_F(UpgradeTelemetry, ASpriteReportsEachUpgradeAndItsSale) {
    Give("nova", SpriteType::Durable);
    // Its seven levels count towards the totals below: after nova's first upgrade
    // SpriteUpgradesTotal is 7 + 1 = 8, and after the second 9.
    Give("echo", SpriteType::Durable, 7);
    OpenSprites();
    TapCell(1); // the lower level comes last
    m_telemetry.Take();
    Tap("upgrade");
    RunFor(0.7);
    Tap("upgrade");
    std::vector<SentEvent> events = m_telemetry.Take();
    // The grant and the payment name the same things with different keys. Joined in the order of
    // the events, they show that both report the new level for each upgrade.
    std::string benefits;
    for (const SentEvent& event : events) {
        if (event.Type == "BenefitGranted") benefits += event.Get({"BenefitID", "BenefitGrantedLevel"});
        if (event.Type == "BenefitUsed") benefits += event.Get({"BenefitGivenID", "BenefitGivenLevel"});
    }
    EXPECT_EQ(benefits, "nova|2|nova|2|nova|3|nova|3|");
    // The list is kept and thinned out, since asking Take for one type would have lost the
    // benefits read above.
    std::erase_if(events, [](const SentEvent& event) { return event.Type != "ItemUpgrade"; });
    ASSERT_EQ(events.size(), 2u);
    EXPECT_EQ(events[0].Keys(), "ActionType ItemType ItemID UpgradeLevel SpriteUpgradesTotal "
                                "SpriteEvolvesTotal CurrencyUsed QuantityUsed " +
                                    std::string(progressKeys));
    const auto upgrade = [&](std::size_t index) {
        return events.at(index).Get({"ActionType", "ItemID", "UpgradeLevel", "SpriteUpgradesTotal",
                                     "SpriteEvolvesTotal", "CurrencyUsed", "QuantityUsed"});
    };
    EXPECT_EQ(upgrade(0), "Upgrade|nova|2|8|1|GoldRings|200|");
    EXPECT_EQ(upgrade(1), "Upgrade|nova|3|9|1|GoldRings|350|");

    // Gives the second upgrade time to finish before the sale.
    RunFor(0.7);
    TapAndWait("sell");
    TapAndWait("sell"); // the dialog's button has the same name
    events = m_telemetry.Take("SpriteUsed");
    ASSERT_EQ(events.size(), 1u);
    EXPECT_EQ(events[0].Keys(), "SpriteType SpriteName SpriteLevel QuantityUsed SpriteConsumed TargetType "
                                "TargetItem " +
                                    std::string(progressKeys) + "SpriteInventoryState ");
    // A sale does not count as consuming the sprite, hence the 0. The inventory state "2|8" has a
    // bar of its own and fills the last two places.
    EXPECT_EQ(events[0].Get({"SpriteType", "SpriteName", "SpriteLevel", "SpriteConsumed", "TargetType",
                             "TargetItem", "SpriteInventoryState"}),
              "Durable|nova|3|0|Currency|GoldRing|2|8|");
}

TEST_F(UpgradeTelemetry, AnEvolutionListsTheSpritesThatItTook) {
    Give("penny", SpriteType::Durable, 4);
    Give("tug", SpriteType::Durable, 2);
    Give("nova", SpriteType::Consumable);
    OpenSprites();
    // The event below names penny as the evolved sprite, so penny is the third cell although it
    // was given first.
    TapCell(2);
    Tap("evolve");
    RunFor(0.7);
    TapCell(0);
    // Selects the second place for an ingredient, so that the next cell does not replace the first
    // choice.
    Tap("ingredient1");
    TapCell(1);
    m_telemetry.Take();
    Tap("confirmEvolve");
    std::string used;
    std::vector<SentEvent> events = m_telemetry.Take();
    for (const SentEvent& event : events) {
        if (event.Type == "SpriteUsed")
            used += event.Get({"SpriteName", "SpriteConsumed", "TargetType", "TargetItem", "TargetLevel"});
    }
    EXPECT_EQ(used, "nova|1|Sprite Evolve|nova|0|tug|0|Sprite Evolve|tug|0|");
    std::erase_if(events, [](const SentEvent& event) { return event.Type != "ItemUpgrade"; });
    ASSERT_EQ(events.size(), 1u);
    // Penny goes from stored level 4 to 5, which is reported as 6. The total of 5 is penny's new
    // level alone, as tug's two levels are gone with tug. The price is 2 sprites, and their names
    // and levels are lists with bars of their own.
    EXPECT_EQ(
        events[0].Get({"ActionType", "ItemID", "UpgradeLevel", "SpriteUpgradesTotal", "SpriteEvolvesTotal",
                       "CurrencyUsed", "QuantityUsed", "SpritesUsed", "SpritesLevelUsed"}),
        "Evolve|penny|6|5|1|Sprites|2|nova|tug|2|3|");
}

TEST_F(UpgradeTelemetry, ACharacterReportsWhatTheUpgradeCost) {
    using enum Courier;
    SetTeam(None, Velko, None);
    TapAndWait("start");
    TapAndWait("centre");
    // Expected is the beginning of the values. The rows that evolve stop before the currency and
    // so leave the price open. Going from level 4 to 5 or from 9 to 10 is an evolution, the other
    // two steps are upgrades.
    const struct {
        int32_t LevelBefore;
        std::string_view Expected;
    } cases[] = {
        {0, "Upgrade|Velko|1|1|0|GoldRings|100|"},
        {1, "Upgrade|Velko|2|2|0|GoldRings|250|"},
        {4, "Evolve|Velko|5|5|0|"},
        {9, "Evolve|Velko|10|10|2|"},
    };
    for (const auto& row : cases) {
        {
            // The block closes the writer before the upgrade spends the rings that it has added.
            PlayerStateWriter writer("Test");
            writer.PlayerState.SetCharacterState(Velko, {.UpgradableLevel = row.LevelBefore});
            writer.PlayerState.AddRings(50000);
            writer.PlayerState.AddFreeKorrinRings(1000);
        }
        m_telemetry.Take();
        CharacterSelectPage::Instance()->UpgradeAbilityLevel();
        const std::vector<SentEvent> events = m_telemetry.Take("ItemUpgrade");
        ASSERT_EQ(events.size(), 1u);
        EXPECT_TRUE(events[0]
                        .Get({"ActionType", "ItemID", "UpgradeLevel", "CharacterUpgradesTotal",
                              "CharacturEvolvesTotal", "CurrencyUsed", "QuantityUsed"})
                        .starts_with(row.Expected))
            << row.LevelBefore;
    }

    // The payment has to name the courier that was passed in and not the one on the page. The
    // payments of the rows above are already used up by Take("ItemUpgrade"), so exactly one is
    // left.
    CharacterSelectPage::Upgrade(Fenlo); // Velko is still in the current slot
    const std::vector<SentEvent> payments = m_telemetry.Take("BenefitUsed");
    ASSERT_EQ(payments.size(), 1u);
    EXPECT_EQ(payments[0].Get({"BenefitGivenID", "BenefitGivenLevel"}), "芬洛|1|");
}

TEST_F(UpgradeTelemetry, ARunUsesUpAConsumableSprite) {
    const auto sprite = EquipSprite("tug", SpriteType::Consumable);
    m_telemetry.Take();
    // Reports the use directly, without playing a run. There is no target, so the event has no
    // TargetLevel and Get shows "-" for it.
    Telemetry::A10_SpriteUsed(*sprite, Telemetry::A10_SpriteUsedType::Run, nullptr);
    const std::vector<SentEvent> events = m_telemetry.Take("SpriteUsed");
    ASSERT_EQ(events.size(), 1u);
    EXPECT_EQ(events[0].Get({"SpriteType", "SpriteConsumed", "TargetType", "TargetItem", "TargetLevel"}),
              "Consumable|1|Run|FreeRun|-|");
}

} // namespace
} // namespace Zephrun
