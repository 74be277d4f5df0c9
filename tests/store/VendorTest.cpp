#include "store/Vendor.h"

#include "profile/PlayerStateRanges.h"
#include "profile/PlayerStateWriter.h"
#include "profile/characters/CharacterUnLocks.h"
#include "publisher/legal/ZephrunLegalPlugin.h"
#include "store/Store.h"
#include "store/catalogue/VendorProduct.h"
#include "tests/store/VendorTest.h"

namespace Zephrun {
namespace {

using Lines = std::vector<std::string>;
using Currency = VendorProduct::ProductCost::Type;
constexpr int32_t maxAmount = std::numeric_limits<int32_t>::max();

// --- The catalogue ---

TEST_F(VendorTest, TheCatalogueFillsOnceLegalAccessIsGranted) {
    Launch();
    RunUntil([] { return Vendor::NotNull() && ZephrunLegalPlugin::NotNull(); });
    RunFrame();
    ASSERT_FALSE(ZephrunLegalPlugin::Instance()->AccessGranted());
    EXPECT_FALSE(Vendor::Instance()->IsLoaded());
    EXPECT_FALSE(Vendor::GetProduct("GoldRing"));

    RunUntil([] { return ZephrunLegalPlugin::Instance()->AccessGranted(); });
    RunFrame();
    EXPECT_TRUE(Vendor::Instance()->IsLoaded());
    EXPECT_TRUE(Vendor::GetProduct("GoldRing"));
}

TEST_F(VendorTest, TheGamesCatalogueHasEveryProductThatTheCodeNames) {
    Start();
    using Names = Vendor::ProductNames;
    for (const std::string_view id : {Names::GoldRingProductName,
                                      Names::KorrinRingProductName,
                                      Names::SpriteProductName,
                                      Names::SpecificSpriteProductName,
                                      Names::SpriteDropProductName,
                                      Names::VIPModePaidProductName,
                                      Names::VIPModePaid30ProductName,
                                      Names::VIPModePaidFirstTimeProductName,
                                      Names::SpriteUpgradeProductName,
                                      Names::SpriteInventorySlotProductName,
                                      Names::SpriteInventoryRowProductName,
                                      Names::TicketProductName,
                                      Names::XPProductName,
                                      Names::DurableSpriteProductName,
                                      Names::ConsumeableProductName,
                                      Names::CharacterUpgradeName,
                                      Names::ReviveProductName,
                                      Names::SkipMission,
                                      Names::TurboCharge,
                                      Names::DoubleRings}) {
        EXPECT_TRUE(Vendor::GetProduct(id)) << id;
    }
    for (const Enumeration::Member& character :
         EnumerationOf<CharacterDefines::Type>().Members().subspan(1)) {
        const auto type = static_cast<CharacterDefines::Type>(character.Value);
        const VendorProduct* product = Vendor::GetProduct(CharacterDefines::GetProductName(type));
        EXPECT_TRUE(product && product->ContainsItems(character.Name, 1)) << character.Name;
    }
    EXPECT_TRUE(Vendor::FindProductForShortfall("GoldRings", 18000)) << "the dearest upgrade";
    EXPECT_TRUE(Vendor::FindProductForShortfall("KorrinRings", 200)) << "the dearest character";
}

TEST_F(VendorTest, LoadingReportsEachFaultyProductAndKeepsTheFirstOfTwoEqualIds) {
    const std::string forMoney = R"( m_productType="InAppPurchase" )";
    StartWith({{R"(m_id="Twice")", Items({{"XP", 1}})},
               {R"(m_id="Twice")", Items({{"XP", 2}})},
               {R"(m_id="Revive")", ""},
               {R"(m_id="Nobody" m_productCategory="Character")", Items({{"Vleko", 1}})},
               {R"(m_id="NoStoreId" m_ProductPrice="600")" + forMoney, ""},
               {R"(m_id="Fen" m_appStoreId="a" m_ProductPrice="650")" + forMoney, ""},
               {R"(m_id="Copy" m_appStoreId="a" m_ProductPrice="600")" + forMoney, ""}},
              R"(<object active="false"><VendorProduct m_id="Inactive"/></object>)");
    EXPECT_EQ(TakeErrors(), (Lines{R"(The product "Twice" is in the catalogue twice; the first one is used)",
                                   R"(The product "Revive" is sold but has no price)",
                                   R"(The product "Nobody" needs items that name characters)",
                                   R"(The product "NoStoreId" has no app store id)",
                                   R"(The product "Fen" needs a price in whole yuan)",
                                   R"(The product "Copy" has the app store id of another product)"}));
    EXPECT_EQ(Vendor::GetProduct("Twice")->GetQuantityOfItem("XP"), 1);
    EXPECT_FALSE(Vendor::GetProduct("Inactive"));
    EXPECT_EQ(Vendor::GetProductFromAppStoreID("a"), Vendor::GetProduct("Fen"));
    EXPECT_FALSE(Vendor::GetProductFromAppStoreID(""));
    EXPECT_EQ(Vendor::GetProduct("Fen")->GetProductPrice(), "6元");
}

TEST_F(VendorTest, AShortfallIsMetByTheSmallestPackOnOfferThatCoversIt) {
    const auto pack = [](std::string id, int32_t rings, bool isOnOffer) {
        return std::pair(
            Format(R"(m_id="{0}" m_considerWhenShortOfFunds="{1}")", id, isOnOffer ? "true" : "false"),
            Items({{"GoldRings", rings}}) + R"(<m_cost><item m_cost="1"/></m_cost>)");
    };
    StartWith({pack("large", 5000, true), pack("hidden", 600, false), pack("medium", 1000, true),
               pack("small", 200, true)});
    for (const auto& [shortfall, id] :
         {std::pair{1, "small"}, {500, "medium"}, {1000, "medium"}, {1001, "large"}, {6000, "none"}}) {
        EXPECT_EQ(Vendor::FindProductForShortfall("GoldRings", shortfall), Vendor::GetProduct(id))
            << shortfall;
    }
    EXPECT_FALSE(Vendor::FindProductForShortfall("KorrinRings", 1));
}

// --- Prices ---

TEST_F(VendorTest, APriceIsChosenByItsIndexAndRoundedUpAfterTheMultiplier) {
    StartWith({{R"(m_id="Steps")", R"(<m_cost><item m_cost="16777217"/><item m_type="KorrinRings" m_cost="3"/>
                                              <item m_cost="-1"/></m_cost>)"},
               {R"(m_id="Free")", ""}});
    const VendorProduct& product = *Vendor::GetProduct("Steps");
    for (const auto& [index, multiplier, cost] :
         {std::tuple{0, 1.0f, 16777217}, {1, 1.5f, 5}, {0, 1000.0f, maxAmount}, {2, 0.5f, -1}}) {
        Vendor::PurchaseContext context("Steps");
        context.PurchaseIndex = index;
        context.PriceMultiplier = multiplier;
        EXPECT_EQ(product.CalculateCost(context).m_cost, cost) << index << " x " << multiplier;
    }
    EXPECT_EQ(product.CalculateCost(1).m_type, Currency::KorrinRings);
    EXPECT_EQ(product.GetFormattedCost(1), "3");
    EXPECT_EQ(product.GetFormattedCost(-1), "");

    EXPECT_EQ(product.CalculateCost(3).m_cost, 16777217);
    EXPECT_EQ(Vendor::GetProduct("Free")->CalculateCost(0).m_cost, 0);
    EXPECT_EQ(TakeErrors(), (Lines{"Error: purchase index Steps out of range. is 3 - max 3",
                                   "Error: No costs for product Free"}));
}

TEST_F(VendorTest, ThePaymentServiceKnowsAPriceOneFrameAfterTheFirstRequest) {
    Start();
    const std::size_t products = Corvane::Store::RequestedProducts().size();
    for (int i = 0; i < 2; ++i) EXPECT_EQ(Corvane::Store::GetProductCost("abc"), "??");
    RunFrame();
    EXPECT_EQ(Corvane::Store::GetProductCost("abc"), "$87.17");
    EXPECT_EQ(Corvane::Store::RequestedProducts().size(), products + 1);
}

TEST(ProductCost, ATotalThatWouldPayThePlayerIsRejected) {
    using Total = std::optional<int32_t>;
    for (const auto& [cost, quantity, total] : {std::tuple<int32_t, int32_t, Total>{25, 4, 100},
                                                {maxAmount, 1, maxAmount},
                                                {65536, 32768, std::nullopt},
                                                {65536, 65536, std::nullopt},
                                                {-1, 1, std::nullopt},
                                                {5, -1, std::nullopt}}) {
        const VendorProduct::ProductCost price{Currency::GoldRings, cost};
        EXPECT_EQ(price.Total(quantity), total) << cost << " x " << quantity;
    }
}

// --- Granting ---

TEST_F(VendorTest, EachItemReachesItsBalanceAndOnlyAPurchaseCountsAsPurchased) {
    StartWith({{R"(m_id="Bundle")", Items({{"GoldRings", 500},
                                           {"KorrinRings", 5},
                                           {"Sprite", 1},
                                           {"Tickets", 3},
                                           {"XP", 7},
                                           {"Kite", 4}})}});
    EXPECT_TRUE(Reward("Bundle", 2));
    EXPECT_EQ(Profile().Rings, 1000);
    EXPECT_EQ(Profile().KorrinRingsFree, 10);
    EXPECT_EQ(Profile().Tickets, 6);
    EXPECT_EQ(Profile().XP, 14);
    EXPECT_EQ(Profile().Inventory, (TextMap<int32_t>{{"Kite", 8}}));

    PlayerStateWriter writer("Purchase");
    for (const ProvideContentSource source : {ProvideContentSource::Purchase, ProvideContentSource::Restored})
        Vendor::ProvideContent(*Vendor::GetProduct("Bundle"), 1, nullptr, writer, source, nullptr, "Test");
    EXPECT_EQ(Profile().KorrinRingsPurchased, 5);
    EXPECT_EQ(Profile().KorrinRingsFree, 15);
}

TEST_F(VendorTest, AGrantNeitherOverflowsABalanceNorTakesAnythingAway) {
    StartWith(
        {{R"(m_id="Bundle")", Items({{"GoldRings", 4}, {"KorrinRings", 4}, {"Tickets", 4}, {"Kite", 4}})},
         {R"(m_id="Membership")", Items({{"VIPMode", 168}})}});
    constexpr int32_t most = PlayerStateRanges::MaxCount;
    for (const auto& [quantity, balance] : {std::pair{1, 4}, {-1, 4}, {1 << 30, most}, {1, most}}) {
        Reward("Bundle", quantity);
        EXPECT_EQ((std::array{Profile().Rings, Profile().KorrinRings(), Profile().Tickets,
                              Profile().GetInventoryCount("Kite")}),
                  (std::array{balance, balance, balance, balance}))
            << quantity;
    }
    Reward("Membership", maxAmount);
    EXPECT_EQ(Profile().VipDurationHours, PlayerStateRanges::MaxVipDurationHours);
    PlayerStateWriter("Test").PlayerState.SetVipSubscriptionDate(DateTime()); // it ended long ago
    Reward("Membership", 1);
    EXPECT_EQ(Profile().VipDurationHours, 168);
}

TEST_F(VendorTest, TheCallbackSeesTheGrantedCharacterAndCannotTakeItBack) {
    Start();
    ASSERT_TRUE(Vendor::AreAllItemsRewardable("CharacterPella"));
    int calls = 0;
    EXPECT_FALSE(Reward("CharacterPella", 1, [&](bool success, PlayerStateWriter* writer, auto* context) {
        ++calls;
        EXPECT_TRUE(success && writer);
        EXPECT_EQ(std::get<CharacterDefines::Type>(context->Metadata), CharacterDefines::Type::Pella);
        EXPECT_TRUE(CharacterUnLocks::GetIsUnlocked(CharacterDefines::Type::Pella));
        return false;
    }));
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(Vendor::AreAllItemsRewardable("CharacterPella"));

    // A payment that arrives late has no context.
    PlayerStateWriter writer("Late payment");
    Vendor::ProvideContent(*Vendor::GetProduct("CharacterFenlo"), 1, nullptr, writer,
                           ProvideContentSource::Purchase, nullptr, "IAP");
    EXPECT_TRUE(CharacterUnLocks::GetIsUnlocked(CharacterDefines::Type::Fenlo));
}

TEST_F(VendorTest, AnUnknownProductIsAnErrorAndDoesNotCallBack) {
    Start();
    EXPECT_FALSE(Vendor::AreAllItemsRewardable("Moon"));
    EXPECT_FALSE(Reward("Moon", 1, [](auto...) -> bool { throw std::logic_error("called back"); }));
    EXPECT_EQ(TakeErrors(), Lines{R"(Cannot grant "Moon": the catalogue has no such product)"});
}

} // namespace
} // namespace Zephrun
