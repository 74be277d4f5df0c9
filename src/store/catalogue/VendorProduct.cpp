/*
 * Answers questions about one product: what it contains, what it costs, how its price reads and
 * whether its data is usable. In-game products take prices from m_cost, selected by an index,
 * while app store products get their price texts from the store. A ring purchase first calls
 * CalculateCost for the price of one piece, with any multiplier applied, and then Total for the
 * whole quantity. FindDataError is run while the catalogue is filled and returns the first problem
 * it meets.
 */
#include "store/catalogue/VendorProduct.h"

#include "core/log/PQOutput.h"
#include "core/values/Saturating.h"
#include "platform/Errors.h"
#include "store/Store.h"

DESCRIBE_ENUM(Zephrun::VendorProduct::ProductType, InGame, InAppPurchase)
DESCRIBE_ENUM(Zephrun::VendorProduct::ProductCategory, XP, GoldRing, KorrinRing, Sprite, PrizeBox, VIP,
              Character, InGameProduct)
DESCRIBE_ENUM(Zephrun::VendorProduct::ProductCost::Type, GoldRings, KorrinRings)

namespace Zephrun {

DESCRIBE_RECORD(VendorProduct::ProductItem, m_inventoryId, m_quantity)
DESCRIBE_RECORD(VendorProduct::ProductCost, m_type, m_cost)
DESCRIBE(VendorProduct, Component, m_id, m_productType, m_productCategory, m_appStoreId, m_items, m_cost,
         m_considerWhenShortOfFunds, m_storeImage, m_storeDescription, m_ProductPrice)

namespace {

constexpr int32_t fenPerYuan = 100;

// The products that the game's pages sell for rings. Without a price they would be free.
constexpr std::array productsSoldForRings{Vendor::ProductNames::TicketProductName,
                                          Vendor::ProductNames::ReviveProductName,
                                          Vendor::ProductNames::SkipMission,
                                          Vendor::ProductNames::CharacterUpgradeName,
                                          Vendor::ProductNames::SpriteUpgradeProductName,
                                          Vendor::ProductNames::SpriteDropProductName,
                                          Vendor::ProductNames::SpriteInventorySlotProductName,
                                          Vendor::ProductNames::SpriteInventoryRowProductName};

bool NamesCharacter(const VendorProduct::ProductItem& item) {
    return CharacterDefines::GetCharacterTypeFromString(item.InventoryId()) != CharacterDefines::Type::None;
}

} // namespace

// --- Items ---

bool VendorProduct::ContainsItems(std::string_view inventoryId, int32_t quantity) const {
    // Entries are not added up: two entries of 100 do not satisfy a request for 150.
    return std::ranges::any_of(m_items, [&](const ProductItem& item) {
        return item.InventoryId() == inventoryId && item.Quantity() >= quantity;
    });
}

int32_t VendorProduct::GetQuantityOfItem(std::string_view inventoryId) const {
    // Takes the first entry with the id; later ones with the same id are not counted.
    const auto item = std::ranges::find(m_items, inventoryId, &ProductItem::m_inventoryId);
    return item == m_items.end() ? 0 : item->Quantity();
}

// --- Prices ---

std::optional<int32_t> VendorProduct::ProductCost::Total(int32_t quantity) const {
    // Widened first, so the multiplication cannot overflow: 50000 times 50000 is 2500000000, which
    // is above the 32-bit limit and gives no total. The signs are tested separately, because -5
    // times -3 would pass as 15.
    const int64_t total = int64_t{m_cost} * quantity;
    if (m_cost < 0 || quantity < 0 || total > std::numeric_limits<int32_t>::max()) return std::nullopt;
    return static_cast<int32_t>(total);
}

VendorProduct::ProductCost VendorProduct::CalculateCost(int32_t priceIndex) const {
    if (m_cost.empty()) {
        PQOutput::LogError(Format("Error: No costs for product {0}", m_id));
        return {};
    }
    // A wrong index is logged and falls back to the first price, unlike GetRawCostValue, which
    // throws, and InGameCostText, which returns an empty text.
    if (HasPrice(priceIndex)) return m_cost[priceIndex];
    PQOutput::LogError(
        Format("Error: purchase index {0} out of range. is {1} - max {2}", m_id, priceIndex, m_cost.size()));
    return m_cost.front();
}

VendorProduct::ProductCost VendorProduct::CalculateCost(const Vendor::PurchaseContext& context) const {
    ProductCost price = CalculateCost(context.PurchaseIndex);
    // A discount must not round the end mark up to a price of 0.
    if (context.PriceMultiplier != 1 && price.m_cost > 0) {
        // Rounds up, so 99 at a multiplier of 0.5 gives 49.5 and costs 50. A price of -1 would
        // become 0 here; it skips this step and stays negative, so Total refuses it and the
        // purchase fails.
        const float scaled = context.PriceMultiplier * static_cast<float>(price.m_cost);
        price.m_cost = SaturatingCast<int32_t>(std::ceil(scaled));
    }
    return price;
}

int32_t VendorProduct::GetRawCostValue(int32_t index) const {
    if (!HasPrice(index)) throw OutOfRangeError(Format("The product \"{0}\" has no price {1}", m_id, index));
    return m_cost[index].m_cost;
}

std::string VendorProduct::InGameCostText(int32_t index, std::string_view format) const {
    return HasPrice(index) ? ToText(m_cost[index].m_cost, format) : std::string();
}

std::string VendorProduct::GetFormattedCost(int32_t index) const {
    // The index matters for in-game products only; an app store product has a single price, held
    // by the store.
    return IsAppStoreProduct() ? Corvane::Store::GetProductCost(m_appStoreId) : InGameCostText(index, ",");
}

std::string VendorProduct::GetCleanCost(int32_t index) const {
    return IsAppStoreProduct() ? Corvane::Store::GetProductCostClean(m_appStoreId) : InGameCostText(index);
}

std::string VendorProduct::GetCurrencyCode() const {
    return IsAppStoreProduct() ? Corvane::Store::GetProductCurrencyCode(m_appStoreId) : std::string();
}

// The division drops the remainder: 120000 fen reads as 1,200元, but 1250 fen would read as 12元.
// FindDataError reports such uneven prices.
std::string VendorProduct::GetProductPrice() const { return Format("{0:,}元", m_ProductPrice / fenPerYuan); }

// --- Authoring ---

void VendorProduct::CopyFromProduct(const VendorProduct& other) {
    // The copy takes over the id as well. If both products end up in the catalogue, AddProduct
    // keeps the first and reports the other.
    m_id = other.m_id;
    m_productType = other.m_productType;
    m_appStoreId = other.m_appStoreId;
    m_considerWhenShortOfFunds = other.m_considerWhenShortOfFunds;
    m_cost = other.m_cost;
    m_items = other.m_items;
}

std::string_view VendorProduct::FindDataError() const {
    const bool isCharacter = m_productCategory == ProductCategory::Character;
    if (m_id.empty()) return "has no id";
    // The empty list needs its own test, because all_of is true for an empty range.
    if (isCharacter && (m_items.empty() || !std::ranges::all_of(m_items, NamesCharacter)))
        return "needs items that name characters";
    // App store products return from this branch, so they are never asked for an entry in m_cost.
    if (IsAppStoreProduct()) {
        if (m_appStoreId.empty()) return "has no app store id";
        // The price text drops the fen.
        if (m_ProductPrice <= 0 || m_ProductPrice % fenPerYuan != 0) return "needs a price in whole yuan";
        return {};
    }
    // Other in-game products may lack a price, for example those that are only given as rewards. A
    // pack offered for a shortfall needs one, since the player is asked to buy it.
    const bool isSold =
        isCharacter || m_considerWhenShortOfFunds || std::ranges::count(productsSoldForRings, m_id) > 0;
    // An empty text means that no problem was found.
    return isSold && m_cost.empty() ? "is sold but has no price" : "";
}

} // namespace Zephrun
