/*
 * Reports what the player receives, buys and spends, along with mystery boxes, ad rewards, offers
 * and a few buttons. A product is first turned into BenefitData: the quantity is corrected, the
 * benefit is identified from category, ID or inventory item, and the payment is added last. The
 * granted and used events walk through a product's benefits this way, and the mystery box event
 * does the same for the entries of the prize log. An empty optional on this path means that the
 * benefit is not reported.
 */
#include "analytics/Telemetry.h"

#include "content/abilities/TurboCharger.h"
#include "content/sprites/DurableSpriteInstance.h"
#include "platform/objects/Time.h"
#include "profile/PlayerState.h"
#include "profile/SpriteInventory.h"
#include "profile/characters/CharacterAbilityLevels.h"
#include "profile/missions/Mission.h"
#include "profile/prizes/PrizeManager.h"
#include "screens/sprites/SpriteSelectPage.h"
#include "server/ServerDispatch.h"
#include "server/records/TransactionAttachments.h"
#include "shell/text/PQLanguage.h"
#include "store/catalogue/VendorProduct.h"
#include "ui/stacks/MenuSystem.h"

// What the player gets and pays outside the runs.
namespace Zephrun {
namespace {

// The skip product does not say which mission it skips. SetSkippingMission has to store it here
// before the benefit is described, or the event goes out without a mission name.
struct MissionSkip {
    Ref<const Mission> SkippingMission;
};

// One thing that a product gives, and how the product was paid for.
struct BenefitData {
    // A view, like Currency below. Both must point to literals, because the struct outlives the
    // functions that fill it.
    std::string_view BenefitType;
    // Empty if the benefit is known but not what it applies to, such as an upgrade whose sprite
    // cannot be found. The benefit is still reported.
    std::optional<std::string> BenefitID;
    // Stays 0 except for sprite and character upgrades.
    int32_t BenefitGrantedLevel = 0;
    int64_t QuantityGranted = 0;
    int64_t QuantityTotal = 0; // what the player owns now, or the granted quantity again
    // From here on the defaults describe something free. DescribeItem and DescribeBenefit rely on
    // them, and DescribePayment replaces them if there is a price.
    std::string_view Currency = "Free";
    std::string CurrencyISO = {};
    int64_t CurrencyLeft = 0;
    std::string Price = "0";
};

int32_t RingBalance(VendorProduct::ProductCost::Type type) {
    const PlayerState* profile = PlayerState::Instance();
    if (!profile) return 0;
    // Any type other than GoldRings is treated as Korrin Rings, the same rule that DescribePayment
    // uses for the currency's name.
    return type == VendorProduct::ProductCost::Type::GoldRings ? profile->Rings : profile->KorrinRings();
}

// A service has no items, but still is one benefit.
int32_t NumBenefitsInProduct(const VendorProduct& product) {
    // Three items give 3 and an empty list gives 1. Without the minimum, the loops over the
    // benefits would never run for a service, and it would not be reported.
    return std::max(static_cast<int32_t>(product.InventoryItems().size()), 1);
}

std::optional<BenefitData> DescribeItem(const VendorProduct::ProductItem& item, int32_t quantity,
                                        const Vendor::VendorContext* context) {
    using Items = Vendor::ProductItems;
    using enum VendorProduct::ProductCost::Type;
    const std::string& id = item.InventoryId();
    // Widened before the multiplication, so that a large pack in a large quantity does not
    // overflow 32 bits. A pack of 5000 bought 3 times gives 15000.
    const int64_t granted = int64_t{item.Quantity()} * quantity;
    // The total is the balance at the time of the call, not one worked out from the granted
    // amount. It includes the new rings only if they have been credited before.
    if (id == Items::GoldRingsItemName)
        return BenefitData{"Currency", "Gold Rings", 0, granted, RingBalance(GoldRings)};
    if (id == Items::KorrinRingsItemName)
        return BenefitData{"Currency", "Korrin Rings", 0, granted, RingBalance(KorrinRings)};
    if (id == Items::VIPModeItemName) return BenefitData{"VIP Mode", "VIP Mode", 0, granted, 0};
    if (id == Items::TicketsItemName) {
        const PlayerState* profile = PlayerState::Instance();
        return BenefitData{"Tickets", "Event Tickets", 0, granted, profile ? profile->Tickets : 0};
    }
    if (id == Items::SpriteItemName && context) {
        // The item only says that it is a sprite; which one is in the context. The metadata can
        // hold another type, or a null pointer, and both are ruled out before the sprite is used.
        const auto* sprite = std::get_if<std::shared_ptr<SpriteInstance>>(&context->Metadata);
        if (!sprite || !*sprite) return std::nullopt;
        const bool isConsumable = (*sprite)->Type() == SpriteDefines::SpriteType::Consumable;
        return BenefitData{isConsumable ? "Consumable Sprite" : "Durable Sprite", (*sprite)->Parent().Name(),
                           0, granted, SpriteInventory::GetNumSprites()};
    }
    return std::nullopt;
}

std::optional<BenefitData> DescribeBenefit(const VendorProduct& product, int32_t quantity,
                                           const Vendor::VendorContext* context, int32_t benefitIndex) {
    using Category = VendorProduct::ProductCategory;
    using Names = Vendor::ProductNames;
    const std::string& id = product.ProductID();
    // Whole categories are settled first by the product ID. Their inventory items are not looked
    // at, so the contents of a box are left to A11_MysteryBoxOpened.
    if (product.Category() == Category::PrizeBox) return BenefitData{"Mystery Box", id, 0, quantity, 0};
    if (product.Category() == Category::Character) return BenefitData{"Character", id, 0, quantity, quantity};

    // These products are services, which the page that sells them carries out.
    if (id == Names::SpriteUpgradeProductName) {
        // The product does not name the sprite, so it is taken from the page. If the page or its
        // sprite is gone, the upgrade is reported without ID and with level 0.
        const SpriteSelectPage* page = SpriteSelectPage::Instance();
        const DurableSpriteInstance* sprite = page ? page->CurrentUpgradingSprite() : nullptr;
        BenefitData upgrade{"Durable Sprite Upgrade", std::nullopt, 0, quantity, quantity};
        if (sprite) {
            // A paid upgrade is also reported after the sprite has its new level. The price index is still
            // the old one.
            const auto* purchase = dynamic_cast<const Vendor::PurchaseContext*>(context);
            // Without a purchase context there is no price index, and the sprite's current level
            // is taken as the old one.
            const int32_t oldLevel = purchase ? purchase->PurchaseIndex : sprite->GetAbstractLevel();
            upgrade.BenefitID = sprite->Parent().Name();
            // One step for the upgrade and one for the display: from abstract level 2 the sprite
            // goes to 3, which players see as 4.
            upgrade.BenefitGrantedLevel = oldLevel + 2; // players see one more
        }
        return upgrade;
    }
    if (id == Names::CharacterUpgradeName) {
        const auto* character = context ? std::get_if<CharacterDefines::Type>(&context->Metadata) : nullptr;
        BenefitData upgrade{"Character Upgrade", std::nullopt, 0, quantity, quantity};
        // Both the character and the ability levels are needed for the details. Without either of
        // them the upgrade is still reported, with no ID and level 0.
        if (const auto* levels = CharacterAbilityLevels::Instance(); character && levels) {
            upgrade.BenefitID = PQLanguage::GetText(CharacterDefines::GetLocalisedName(*character));
            upgrade.BenefitGrantedLevel = levels->GetUpgradableLevel(*character);
        }
        return upgrade;
    }
    if (id.starts_with("SkipMission")) { // there is one for each price range
        const Mission* mission = Engine::State<MissionSkip>().SkippingMission.Get();
        BenefitData skip{"Mission Skip", std::nullopt, 0, quantity, quantity};
        if (mission) skip.BenefitID = mission->Name();
        return skip;
    }
    if (id == Names::SpriteInventorySlotProductName)
        return BenefitData{"Slot", "Run Sprite Slot", 0, quantity, quantity};
    if (id == Names::SpriteInventoryRowProductName)
        return BenefitData{"Slot", "Inventory Sprite Slot", 0, quantity, quantity};
    if (id == Names::ReviveProductName) return BenefitData{"Revive", "Revive", 0, quantity, quantity};

    const std::vector<VendorProduct::ProductItem>& items = product.InventoryItems();
    // An unknown product without items ends here too: it is asked for benefit 0 of an empty list,
    // and 0 >= 0 returns nothing. std::ssize is signed, so the comparison with the index does not
    // mix signs.
    if (benefitIndex >= std::ssize(items)) return std::nullopt;
    return DescribeItem(items[benefitIndex], quantity, context);
}

void DescribePayment(BenefitData& benefit, const VendorProduct& product, int32_t quantity,
                     const Vendor::VendorContext* context, bool isReward) {
    // Real money has no balance in the game, so CurrencyLeft stays 0. The price is a text from the
    // product, because it is not an amount of rings.
    if (product.IsAppStoreProduct()) {
        benefit.Currency = "Real Money";
        benefit.CurrencyISO = product.GetCurrencyCode();
        benefit.Price = product.GetCleanCost(0);
        return;
    }
    const auto* purchase = dynamic_cast<const Vendor::PurchaseContext*>(context);
    // Rewards, products without a cost and calls without a purchase context keep the defaults
    // "Free" and "0". The cast gives null for a null context as well, and the check has to come
    // before CalculateCost, which needs the purchase.
    if (isReward || !purchase || product.GetCostIndexCount() == 0) return;
    const VendorProduct::ProductCost cost = product.CalculateCost(*purchase);
    const bool isGold = cost.m_type == VendorProduct::ProductCost::Type::GoldRings;
    benefit.Currency = isGold ? "Gold Rings" : "Korrin Rings";
    benefit.CurrencyLeft = RingBalance(cost.m_type);
    // Only tickets are sold in quantities.
    const bool isTicket = product.ProductID() == Vendor::ProductNames::TicketProductName;
    // At a cost of 10, a quantity of 3 gives "30" for tickets and "10" for anything else.
    benefit.Price = ToText(int64_t{cost.m_cost} * (isTicket ? quantity : 1));
}

// Returns nothing if the product has no such benefit, or one that is not reported.
std::optional<BenefitData> ProductToBenefitData(const VendorProduct& product, int32_t quantity,
                                                const Vendor::VendorContext* context, int32_t benefitIndex,
                                                bool isReward) {
    // The quantity of a sprite product is a level or a rank. It always gives one sprite.
    if (product.Category() == VendorProduct::ProductCategory::Sprite) quantity = 1;
    // Comes after the correction for sprites, so a sprite with quantity 0 is still reported as one
    // sprite.
    if (quantity == 0) return std::nullopt;
    std::optional<BenefitData> benefit = DescribeBenefit(product, quantity, context, benefitIndex);
    if (benefit) DescribePayment(*benefit, product, quantity, context, isReward);
    return benefit;
}

// The log's own quantity is for the player: of a membership, it is the hours.
std::optional<BenefitData> DescribePrize(const PrizeManager::PrizeLogItem& prize) {
    const VendorProduct* product = Vendor::GetProduct(prize.ProductId);
    // Both are needed: the product says what the prize is, and the context holds the quantity to
    // report.
    if (!product || !prize.Context) return std::nullopt;
    // Describes the product's first benefit, at index 0, and marks it as a reward so that no ring
    // price is worked out.
    return ProductToBenefitData(*product, prize.Context->Quantity, prize.Context.get(), 0, true);
}

} // namespace

void Telemetry::SetSkippingMission(const Mission& mission) {
    Engine::State<MissionSkip>().SkippingMission = &mission;
}

// --- Products ---

void Telemetry::A2_BenefitGranted(const VendorProduct& product, int32_t quantity,
                                  const Vendor::VendorContext* context, ProvideContentSource source,
                                  std::string_view benefitSource) {
    // The enum decides how the payment is described, while benefitSource is simply sent along as
    // text.
    const bool isReward = source == ProvideContentSource::Reward;
    // Sends one event for each benefit that can be described. The price in it is that of the whole
    // product, so a bundle of three items for 100 rings sends three events with a price of 100,
    // and adding them up would count it three times.
    for (int32_t index = 0; index < NumBenefitsInProduct(product); ++index) {
        const auto benefit = ProductToBenefitData(product, quantity, context, index, isReward);
        if (!benefit) continue;
        TelemetryEvent event("BenefitGranted");
        event.AddParameter("BenefitType", benefit->BenefitType);
        event.AddParameter("BenefitID", benefit->BenefitID);
        event.AddParameter("BenefitGrantedLevel", benefit->BenefitGrantedLevel);
        event.AddParameter("QuantityGranted", benefit->QuantityGranted);
        event.AddParameter("QuantityTotal", benefit->QuantityTotal);
        event.AddParameter("Source", benefitSource);
        event.AddParameter("Currency", benefit->Currency);
        event.AddParameter("CurrencyISO", benefit->CurrencyISO);
        event.AddParameter("Price", benefit->Price);
        event.AddParameter("CurrencyLeft", benefit->CurrencyLeft);
        event.AddParameter("Location", GetSceneLocationForMetrics());
        AddCommonTelemetryData(event);
        SendTelemetryEventInternal(std::move(event));
    }
}

void Telemetry::A3_BenefitUsed(const VendorProduct& product, int32_t quantity,
                               const Vendor::VendorContext& context, std::string_view source) {
    for (int32_t index = 0; index < NumBenefitsInProduct(product); ++index) {
        // Never marked as a reward, because this event reports what was given up for the benefit
        // and so needs the price.
        const auto benefit = ProductToBenefitData(product, quantity, &context, index, false);
        if (!benefit) continue;
        TelemetryEvent event("BenefitUsed");
        event.AddParameter("BenefitGivenType", benefit->BenefitType);
        event.AddParameter("BenefitGivenID", benefit->BenefitID);
        event.AddParameter("BenefitGivenLevel", benefit->BenefitGrantedLevel);
        event.AddParameter("QuantityGiven", benefit->QuantityGranted);
        event.AddParameter("QuantityTotal", benefit->QuantityTotal);
        event.AddParameter("Source", source);
        // The currency counts as used only in a purchase. For another kind of context the cast
        // gives null and these five keys are left out.
        if (dynamic_cast<const Vendor::PurchaseContext*>(&context)) {
            event.AddParameter("BenefitUsedType", "Currency");
            event.AddParameter("BenefitUsedID", benefit->Currency);
            event.AddParameter("BenefitUsedLevel", 0);
            event.AddParameter("QuantityUsed", benefit->Price);
            event.AddParameter("QuantityLeft", benefit->CurrencyLeft);
        }
        AddCommonTelemetryData(event);
        SendTelemetryEventInternal(std::move(event));
    }
}

void Telemetry::A5_InAppPurchaseCompleted(const IAPTransactionInfo& iapData, bool isAutoSuggestedPurchase) {
    using enum PlayerStats::Stat;
    TelemetryEvent event("IAPCompletedClient");
    event.AddParameter("ProductID", iapData.m_productId);
    event.AddParameter("TransactionID", iapData.m_transactionId);
    event.AddParameter("CurrencyISO", iapData.m_iapCurrency);
    event.AddParameter("Price", iapData.m_iapPrice);
    // Sent as the number 1 or 0, like "IsBlankOffer" in A28_TargettedOfferAction.
    event.AddParameter("AutoIAP", isAutoSuggestedPurchase ? 1 : 0);
    event.AddParameter("IAPTotal", PlayerStats::GetStat(RealMoneyPurchases_TotalProfile));
    AddCommonTelemetryData(event);
    SendTelemetryEventInternal(std::move(event));
}

void Telemetry::A12_IncentivisedAdRewarded(const VendorProduct& product, int32_t quantity,
                                           std::string_view provider) {
    TelemetryEvent event("IncentivisedAdRewarded");
    event.AddParameter("AdProvider", provider);
    event.AddParameter("RewardCurrency", product.ProductID());
    event.AddParameter("RewardValue", quantity);
    SendTelemetryEventInternal(std::move(event));
}

void Telemetry::A11_MysteryBoxOpened() {
    if (PrizeManager::IsNull()) return;
    const std::vector<PrizeManager::PrizeLogItem>& log = PrizeManager::Instance()->PrizeLog();
    // The first entry of the log is the box itself and the rest are its prizes. If the log is
    // empty or the box cannot be described, no event is sent.
    const std::optional<BenefitData> box = log.empty() ? std::nullopt : DescribePrize(log.front());
    if (!box) return;

    // A prize that is not reported, such as XP, leaves its place in the lists empty.
    std::string types, ids, levels, quantities;
    // Starts at 1 to pass over the box. The four texts must grow together, since place n in each
    // of them belongs to the same prize.
    for (std::size_t i = 1; i < log.size(); ++i) {
        // The separator is added before the prize is examined, so one that is passed over still
        // takes up its place: three prizes with the middle one not reported give "a||c". The first
        // prize gets no separator in front.
        if (i > 1) {
            for (std::string* list : {&types, &ids, &levels, &quantities}) *list += '|';
        }
        const std::optional<BenefitData> prize = DescribePrize(log[i]);
        if (!prize) continue;
        types += prize->BenefitType;
        // A prize without an ID adds an empty text, while its type, level and quantity are still
        // listed.
        ids += prize->BenefitID.value_or("");
        levels += ToText(prize->BenefitGrantedLevel);
        quantities += ToText(prize->QuantityGranted);
    }

    TelemetryEvent event("MysteryBoxOpened");
    event.AddParameter("BoxName", box->BenefitID);
    event.AddParameter("ItemTypes", types);
    event.AddParameter("ItemIds", ids);
    event.AddParameter("ItemLevels", levels);
    event.AddParameter("ItemQuantities", quantities);
    event.AddParameter("Source", "MysteryBoxOpened");
    event.AddParameter("CurrencyUsed", box->Currency);
    event.AddParameter("QuantityUsed", box->Price);
    AddProgress(event, DurationUnit::Seconds);
    SendTelemetryEventInternal(std::move(event));
}

// --- Offers and buttons ---

void Telemetry::A28_TargettedOfferAction(std::string_view actionType, std::string_view productId,
                                         bool isBlank) {
    using enum VendorProduct::ProductCost::Type;
    const PlayerState* profile = PlayerState::Instance();
    const int64_t playerId = ServerDispatch::SafeLocalPlayerID();
    const GuiPage* page = MenuSystem::Instance()->CurrentPage();
    TelemetryEvent event("TargettedOfferAction");
    event.AddParameter("PlayerID", playerId);
    // Without a profile the level, the high score and both balances are sent as 0, so the event
    // keeps the same set of keys.
    event.AddParameter("PlayerLevel", profile ? profile->GetXPLevel() : 0);
    event.AddParameter("CohortID", ServerDispatch::CohortID());
    event.AddParameter("RunID", 0);
    event.AddParameter("HighScore", profile ? profile->BestScore : 0);
    event.AddParameter("GRBalance", RingBalance(GoldRings));
    event.AddParameter("KRRBalance", RingBalance(KorrinRings));
    AddCommonTelemetryData(event);
    event.AddParameter("Outcome", actionType);
    // Made from the player and the moment of the call, with nothing in between: player 42 at 1000
    // milliseconds gives "421000". Two actions on the same offer therefore get different IDs.
    event.AddParameter("OfferID", Format("{0}{1}", playerId, Time::UtcNow().ToUnixMilliseconds()));
    // The name of the page that is open now, or an empty text if there is none.
    event.AddParameter("OfferContext", page ? page->Name() : "");
    event.AddParameter("IsBlankOffer", isBlank ? 1 : 0);
    event.AddParameter("OfferType", productId);
    event.AddParameter("TransactionID", productId);
    SendTelemetryEventInternal(std::move(event));
}

void Telemetry::TurboChargerClosed(int32_t videosWatched) {
    TelemetryEvent event("TurboChargerClosed");
    AddCommonTelemetryData(event);
    event.AddParameter("VideosWatched", videosWatched);
    // Read at the time of the call, so the multiplier must still have its final value when the
    // closing is reported.
    event.AddParameter("FinalAdditon", TurboCharger::GetCurrentTurboChargeAdditionalMultiplier());
    SendTelemetryEventInternal(std::move(event));
}

void Telemetry::MerchandiseButtonPressed() {
    TelemetryEvent event("MerchandiseButtonPressed");
    event.AddParameter("Location", GetSceneLocationForMetrics());
    SendTelemetryEventInternal(std::move(event));
}

} // namespace Zephrun
