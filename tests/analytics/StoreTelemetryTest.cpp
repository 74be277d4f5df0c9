/*
 * Buys, grants and opens things in the store and compares the telemetry events this leaves with
 * literal key lists and values. The tests read the events through one shared SentTelemetry: each
 * Take hands over what came since the last one, so a test calls it just before the step under test
 * to drop what starting and preparing wrote. Asking for one type uses up the other events too. Get
 * joins values in the order of the requested keys with a bar after each, while Keys shows the
 * order in the event itself. The last test calls the telemetry functions directly, in a scene
 * without the game's managers.
 */
#include "analytics/Telemetry.h"
#include "content/sprites/SpriteInstance.h"
#include "platform/objects/Time.h"
#include "profile/SpriteInventory.h"
#include "profile/inbox/InboxManager.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "publisher/adverts/MarovoADRewardLogic.h"
#include "publisher/payments/MarovoSDKPay.h"
#include "server/ServerDispatch.h"
#include "server/records/TransactionAttachments.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "store/catalogue/VendorProduct.h"
#include "tests/analytics/SentTelemetry.h"
#include "tests/store/VendorTest.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {
namespace {

// Keys() puts a space after each key and the order counts, so this list has to end in a space to
// be joined with others.
constexpr std::string_view commonKeys =
    "XP PlaysTotal MissionsCompletedTotal RunDistanceTotal RunDurationTotal CurrentLeague ";

class StoreTelemetry : public VendorTest {
protected:
    // Adds to the balance and does not set it. A negative amount takes rings away, which the
    // purchase test relies on to get back to fixed balances.
    static void GiveRings(int32_t gold, int32_t korrin) {
        PlayerStateWriter writer("Test");
        writer.PlayerState.AddRings(gold);
        writer.PlayerState.AddFreeKorrinRings(korrin);
    }
    // The benefits that were granted since the last call, one per line.
    std::string TakeGrants() {
        // Stays empty if nothing was granted, which is how a test shows that a reward gave
        // nothing.
        std::string all;
        for (const SentEvent& event : m_telemetry.Take("BenefitGranted")) {
            all +=
                event.Get({"BenefitType", "BenefitID", "BenefitGrantedLevel", "QuantityGranted",
                           "QuantityTotal", "Source", "Currency", "CurrencyISO", "Price", "CurrencyLeft"}) +
                "\n";
        }
        return all;
    }

    SentTelemetry m_telemetry{DataFolder()};
};

TEST_F(StoreTelemetry, AGrantReportsEachOfItsItems) {
    // The bundle has a price of 500, but Reward gives it away, so its grants are expected as Free
    // with a price of 0.
    StartWith({{R"(m_id="Bundle" m_productCategory="InGameProduct")",
                Items({{"GoldRings", 100}, {"Kite", 1}, {"KorrinRings", 2}, {"Tickets", 3}}) +
                    R"(<m_cost><item m_cost="500"/></m_cost>)"},
               {R"(m_id="DurableSprite" m_productCategory="Sprite")", Items({{"Sprite", 1}})}});
    // The 50 rings make the total differ from the granted quantity: 50 + 2 * 100 = 250, of which
    // 200 are new.
    GiveRings(50, 0);
    // The profile may begin with tickets, so the expected total is counted from here: 2 bundles of
    // 3 add 6.
    const int32_t tickets = Profile().Tickets;
    m_telemetry.Take();
    Reward("Bundle", 2);
    // Both bundles are summed up in one line per item: 100 becomes 200 and 2 becomes 4. The kite
    // has no line of its own.
    EXPECT_EQ(TakeGrants(), Format("Currency|Gold Rings|0|200|250|Test|Free||0|0|\n"
                                   "Currency|Korrin Rings|0|4|4|Test|Free||0|0|\n"
                                   "Tickets|Event Tickets|0|6|{0}|Test|Free||0|0|\n",
                                   tickets + 6));
    // A quantity of zero leaves no event for the bundle, unlike for the sprite below.
    Reward("Bundle", 0);
    EXPECT_EQ(TakeGrants(), "");

    // The quantity of a sprite is its level.
    Reward("DurableSprite", 0);
    // The product asks for a sprite without naming one, so the inventory has to tell which one was
    // given.
    const std::string& name = SpriteInventory::GetSprite(0)->Parent().Name();
    const std::vector<SentEvent> events = m_telemetry.Take();
    // An assertion and not an expectation, because the lines below would index past the end of a
    // shorter list.
    ASSERT_EQ(events.size(), 2u);
    EXPECT_EQ(events[0].Type, "SpriteGranted");
    EXPECT_EQ(events[0].Keys(), "SpriteType SpriteName SpriteLevel " + std::string(commonKeys) +
                                    "Location SpriteInventoryState Source ");
    // Level 0 is reported as 1. The inventory state is "0|8" and has a bar of its own, so five
    // keys give six values.
    EXPECT_EQ(events[0].Get({"SpriteType", "SpriteName", "SpriteLevel", "SpriteInventoryState", "Source"}),
              "Durable|" + name + "|1|0|8|Test|");
    EXPECT_EQ(events[1].Keys(), "BenefitType BenefitID BenefitGrantedLevel QuantityGranted QuantityTotal "
                                "Source Currency CurrencyISO Price CurrencyLeft Location " +
                                    std::string(commonKeys));
    // The quantity is 1 although the reward asked for 0, because that number was the level and one
    // sprite was given.
    EXPECT_EQ(events[1].Get({"BenefitType", "BenefitID", "QuantityGranted", "QuantityTotal"}),
              "Durable Sprite|" + name + "|1|1|");
}

TEST_F(StoreTelemetry, APurchaseReportsItsPriceAndWhatIsLeft) {
    Start();
    // Each row starts with 1000 gold and 100 Korrin rings, and Expected ends with the currency,
    // the price and the rest. Three tickets cost 6 Korrin rings and leave 94; a sprite upgrade
    // costs 200 gold rings and leaves 800. PriceIndex chooses among the prices of the product.
    const struct {
        std::string_view Product;
        int32_t Quantity, PriceIndex;
        std::string Expected; // what was given, and what was paid
    } cases[] = {
        {"Ticket", 3, 0, "Tickets|Event Tickets|0|3|Korrin Rings|6|94|"},
        {"Revive", 1, 1, "Revive|Revive|0|1|Korrin Rings|4|96|"},
        {"SpriteInventoryRow", 1, 2, "Slot|Inventory Sprite Slot|0|1|Korrin Rings|10|90|"},
        {"SpriteRosterSlot", 1, 0, "Slot|Run Sprite Slot|0|1|Korrin Rings|40|60|"},
        {"SkipMission2", 1, 2,
         "Mission Skip|" + MissionManager::Instance()->GetCurrentMission(true)->Name() +
             "|0|1|Korrin Rings|15|85|"},
        {"CharacterFenlo", 1, 0, "Character|CharacterFenlo|0|1|Korrin Rings|30|70|"},
        {"CharacterUpgrade", 1, 1, "Character Upgrade|-|0|1|Gold Rings|250|750|"},
        {"SpriteUpgrade", 1, 0, "Durable Sprite Upgrade|-|0|1|Gold Rings|200|800|"},
    };
    // The SkipMission2 row expects the name of this mission as the benefit, so the telemetry has
    // to be told of it before the loop reaches that row.
    Telemetry::SetSkippingMission(*MissionManager::Instance()->GetCurrentMission(true));
    for (const auto& row : cases) {
        // Brings the balances back to 1000 and 100 whatever the row before has spent. After the
        // tickets 94 Korrin rings are left, so 100 - 94 = 6 are added.
        GiveRings(1000 - Profile().Rings, 100 - Profile().KorrinRings());
        // Has to follow GiveRings, so that nothing the refill reports is counted for the purchase.
        m_telemetry.Take();
        Vendor::PurchaseContext purchase(row.Product);
        purchase.Quantity = row.Quantity;
        purchase.PurchaseIndex = row.PriceIndex;
        Vendor::AttemptPurchase(purchase, {});
        const std::vector<SentEvent> events = m_telemetry.Take("BenefitUsed");
        // Ends the whole test at the first row that fails, hence the product's name in the
        // message.
        ASSERT_EQ(events.size(), 1u) << row.Product;
        EXPECT_EQ(events[0].Get({"BenefitGivenType", "BenefitGivenID", "BenefitGivenLevel", "QuantityGiven",
                                 "BenefitUsedID", "QuantityUsed", "QuantityLeft"}),
                  row.Expected);
        // The full key list is compared for the tickets alone; the other rows check their values.
        if (row.Product != "Ticket") continue;
        EXPECT_EQ(events[0].Keys(), "BenefitGivenType BenefitGivenID BenefitGivenLevel QuantityGiven "
                                    "QuantityTotal Source BenefitUsedType BenefitUsedID BenefitUsedLevel "
                                    "QuantityUsed QuantityLeft " +
                                        std::string(commonKeys));
    }
}

TEST_F(StoreTelemetry, APaymentReportsItsTransaction) {
    // The test plays the payment service itself and delivers the result through OnPayFinshResult
    // below.
    SetSetting("publisher.payment", "silent");
    Start();
    Vendor::AttemptPurchase("KorrinRingPack1", 0, true, {});
    // Lets the purchase get under way before its result arrives. The Take after it drops these
    // events, so the two that are checked come from the result.
    RunFor(0.5);
    m_telemetry.Take();
    // The payment has its own product name, and the event's ProductID is expected to be this one
    // and not "KorrinRingPack1".
    MarovoSDKPay::Instance().OnPayFinshResult(ZNADPayEnum::Success, "zephrun.korrin_rings_1", "an order");
    const std::vector<SentEvent> events = m_telemetry.Take();
    ASSERT_EQ(events.size(), 2u);
    const VendorProduct& pack = *Vendor::GetProduct("KorrinRingPack1");
    // Currency and price are read from the product, so the test does not depend on the catalogue's
    // price. The total equals the 30 granted rings because the player had none.
    EXPECT_EQ(
        events[0].Get({"BenefitID", "QuantityGranted", "QuantityTotal", "Source", "Currency", "CurrencyISO",
                       "Price", "CurrencyLeft"}),
        Format("Korrin Rings|30|30|IAP|Real Money|{0}|{1}|0|", pack.GetCurrencyCode(), pack.GetCleanCost(0)));
    EXPECT_EQ(events[1].Type, "IAPCompletedClient");
    EXPECT_EQ(events[1].Keys(),
              "ProductID TransactionID CurrencyISO Price AutoIAP IAPTotal " + std::string(commonKeys));
    // IAPTotal already includes this payment. The transaction's ID is checked as a key but not by
    // its value.
    EXPECT_EQ(events[1].Get({"ProductID", "AutoIAP", "IAPTotal"}), "zephrun.korrin_rings_1|0|1|");
}

TEST_F(StoreTelemetry, AnAdvertReportsItsRewardAsFree) {
    StartWith({{R"(m_id="Rings" m_productCategory="GoldRing")",
                Items({{"GoldRings", 40}}) + R"(<m_cost><item m_cost="500"/></m_cost>)"}});
    // The purchase is to be paid with an advert, so one has to be ready first.
    RunUntil([] { return MarovoADRewardLogic::Instance().IsADReady(); });
    Vendor::PurchaseContext purchase("Rings");
    // This flag makes the advert the payment in place of the 500 rings that the product costs.
    purchase.PayWithIncentivisedAd = true;
    Vendor::AttemptPurchase(purchase, {});
    // The advert begins in this frame. Taking the events now leaves those of the reward, which
    // come during the four seconds that follow.
    RunFrame();
    m_telemetry.Take();
    RunFor(4);
    std::vector<SentEvent> events = m_telemetry.Take();
    std::erase_if(events, [](const SentEvent& event) {
        return event.Type == "AdShown" || event.Type == "SessionInfo"; // the advert suspends the game
    });
    ASSERT_EQ(events.size(), 2u);
    EXPECT_EQ(events[0].Type, "IncentivisedAdRewarded");
    EXPECT_EQ(events[0].Keys(), "AdProvider RewardCurrency RewardValue ");
    // The advert's event counts the product, one "Rings", while the grant after it counts the 40
    // gold rings inside.
    EXPECT_EQ(events[0].Get({"RewardCurrency", "RewardValue"}), "Rings|1|");
    EXPECT_EQ(events[1].Get({"Source", "QuantityGranted", "Currency", "Price"}), "IncentivisedAd|40|Free|0|");
}

TEST_F(StoreTelemetry, AnOpenedBoxListsItsPrizes) {
    // The box has three fixed prizes, so the lists can be compared literally. The scene is
    // replaced before Start, so that the game starts with it.
    ReplaceData("scenes/s_prizes.xml", R"(
        <scene>
          <object name="Prizes"><PrizeManager/><PrizeBoxManagerLoader/></object>
          <object name="PrizeBoxes">
            <PrizeBoxManager/>
            <object>
              <PrizeBox m_productId="GoldBox" m_stringID="LABEL_GOLD_PRIZE" m_BoxSprite="prizes/gold_box"/>
              <object>
                <PrizeBoxContents/>
                <Reward m_productId="XP" m_integer="5"/>
                <Reward m_productId="GoldRing" m_integer="250"/>
                <Reward m_productId="CharacterUmbrik" m_integer="1"/>
              </object>
            </object>
          </object>
        </scene>)");
    Start();
    m_telemetry.Take();
    InboxManager::AddItem(LanguageStringIdentifier::INBOX_DEFAULT_TITLE,
                          LanguageStringIdentifier::INBOX_DEFAULT_MESSAGE, "GoldBox", 1);
    // Putting the box into the inbox is already reported as a grant of the box itself. Its prizes
    // follow when it is claimed.
    EXPECT_EQ(TakeGrants(), "Mystery Box|GoldBox|0|1|0|Inbox|Free||0|0|\n");

    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::inbox);
    WaitForPages();
    Tap("claim");
    const std::vector<SentEvent> events = m_telemetry.Take("MysteryBoxOpened");
    ASSERT_EQ(events.size(), 1u);
    // Written out in full because this event has no CurrentLeague, so commonKeys does not fit.
    EXPECT_EQ(events[0].Keys(), "BoxName ItemTypes ItemIds ItemLevels ItemQuantities Source CurrencyUsed "
                                "QuantityUsed XP PlaysTotal MissionsCompletedTotal RunDistanceTotal "
                                "RunDurationTotal ");
    // The lists leave the place of the XP empty.
    EXPECT_EQ(events[0].Get({"BoxName", "ItemTypes", "ItemIds", "ItemLevels", "ItemQuantities",
                             "CurrencyUsed", "QuantityUsed"}),
              "GoldBox||Currency|Character||Gold Rings|CharacterUmbrik||0|0||250|1|Free|0|");
}

TEST_F(StoreTelemetry, AnOfferNamesThePlayerAndThePage) {
    Start();
    // Two different amounts, so that balances written to the wrong keys would be noticed.
    GiveRings(70, 8);
    m_telemetry.Take();
    Telemetry::A28_TargettedOfferAction("Offer Shown", "GoldRingPack1", true);
    const std::vector<SentEvent> events = m_telemetry.Take();
    ASSERT_EQ(events.size(), 1u);
    EXPECT_EQ(events[0].Keys(), "PlayerID PlayerLevel CohortID RunID HighScore GRBalance KRRBalance " +
                                    std::string(commonKeys) +
                                    "Outcome OfferID OfferContext IsBlankOffer OfferType TransactionID ");
    const int64_t player = ServerDispatch::SafeLocalPlayerID();
    // The offer's ID is the player's ID followed directly by the time in milliseconds: player 7 at
    // 1000 would give "71000". The game's clock must not move on between the call and this
    // comparison.
    EXPECT_EQ(events[0].Get({"PlayerID", "RunID", "GRBalance", "KRRBalance", "Outcome", "OfferID",
                             "OfferContext", "IsBlankOffer", "OfferType", "TransactionID"}),
              Format("{0}|0|70|8|Offer Shown|{0}{1}|{2}|1|GoldRingPack1|GoldRingPack1|", player,
                     Time::UtcNow().ToUnixMilliseconds(), MenuSystem::Instance()->CurrentPage()->Name()));
}

// Single classes are tested without the rest of the game.
TEST_F(StoreTelemetry, WithoutManagersTheValuesAreEmptyOrZero) {
    // The scene has one product and nothing else, since two of the calls below need a product to
    // report.
    ReplaceData("scenes/s_empty.xml",
                "<scene><object><VendorProduct m_id='SpriteUpgrade'/></object></scene>");
    Launch("s_empty");
    // The scene has to be loaded before FindFirst can find the product in it.
    RunFrame();
    const VendorProduct& product = *Scenes::FindFirst<VendorProduct>();
    const Vendor::PurchaseContext purchase("SpriteUpgrade");
    Telemetry::A2_BenefitGranted(product, 1, nullptr, ProvideContentSource::Reward, "Test");
    Telemetry::A3_BenefitUsed(product, 1, purchase, "Test");
    Telemetry::A5_InAppPurchaseCompleted({}, true);
    Telemetry::A9_CharacterUpgrade(purchase);
    Telemetry::A11_MysteryBoxOpened();
    Telemetry::A28_TargettedOfferAction("Offer Shown", "Pack", false);
    Telemetry::TurboChargerClosed(2);
    Telemetry::MerchandiseButtonPressed();
    std::string all;
    for (const SentEvent& event : m_telemetry.Take())
        all += event.Type + " " + event.Get({"CurrentLeague", "Location"}) + "\n";
    // The lines follow the order of the calls. A "-" means that the event lacks the key, and
    // nothing between the bars means that the key is there with an empty value: BenefitUsed has a
    // league but no location, and MerchandiseButtonPressed the reverse.
    EXPECT_EQ(all, "BenefitGranted ||\nBenefitUsed |-|\nIAPCompletedClient |-|\nItemUpgrade ||\n"
                   "TargettedOfferAction |-|\nTurboChargerClosed |-|\nMerchandiseButtonPressed -||\n");
}

} // namespace
} // namespace Zephrun
