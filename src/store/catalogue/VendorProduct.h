#pragma once

#include "platform/drawing/pictures/Picture.h"
#include "shell/text/LanguageStringIdentifierFwd.h"
#include "store/Vendor.h"

namespace Zephrun {

// One product of the catalogue: the items that it grants and what it costs.
class VendorProduct : public Component {
    REFLECTED
public:
    enum class ProductType : int32_t { InGame = 0, InAppPurchase = 1 };
    enum class ProductCategory : int32_t {
        XP = 0,
        GoldRing = 1,
        KorrinRing = 2,
        Sprite = 3,
        PrizeBox = 4,
        VIP = 5,
        Character = 6,
        InGameProduct = 7
    };

    struct ProductItem {
        REFLECTED_RECORD
        const std::string& InventoryId() const { return m_inventoryId; }
        int32_t Quantity() const { return m_quantity; }

        std::string m_inventoryId;
        int32_t m_quantity = 0;
    };

    // A price in one of the game's currencies. A cost of -1 marks the end of a list of upgrade prices.
    struct ProductCost {
        enum class Type : int32_t { GoldRings = 0, KorrinRings = 1 };

        REFLECTED_RECORD
        // Returns the price of `quantity` products, or nothing if that is negative or does not fit into 32
        // bits. The caller must treat such a price as unaffordable.
        std::optional<int32_t> Total(int32_t quantity) const;

        Type m_type = Type::GoldRings;
        int32_t m_cost = 0;
    };

    const std::string& ProductID() const { return m_id; }
    const std::string& AppStoreID() const { return m_appStoreId; }
    ProductType PurchaseType() const { return m_productType; }
    bool IsAppStoreProduct() const { return m_productType == ProductType::InAppPurchase; }
    ProductCategory Category() const { return m_productCategory; }
    bool ConsiderWhenShortOfFunds() const { return m_considerWhenShortOfFunds; }
    const std::shared_ptr<Picture>& StoreImage() const { return m_storeImage; }
    LanguageStringIdentifier StoreDescription() const { return m_storeDescription; }

    // --- Items ---
    const std::vector<ProductItem>& InventoryItems() const { return m_items; }
    // Returns true if one item alone gives at least `quantity`.
    bool ContainsItems(std::string_view inventoryId, int32_t quantity) const;
    // Returns the quantity of the first such item, or 0.
    int32_t GetQuantityOfItem(std::string_view inventoryId) const;

    // --- Prices in the game's currencies; a price that rises step by step has one index for each step ---
    // An invalid index logs an error and gives the first price, or 0 gold rings if there is none.
    ProductCost CalculateCost(int32_t priceIndex) const;
    // Applies the context's price multiplier and rounds up, but does not apply its quantity.
    ProductCost CalculateCost(const Vendor::PurchaseContext& context) const;
    bool GetSupportsProductCostIndex(int32_t index) const { return index < GetCostIndexCount(); }
    int32_t GetCostIndexCount() const { return static_cast<int32_t>(m_cost.size()); }
    // Throws OutOfRangeError if the index is invalid.
    int32_t GetRawCostValue(int32_t index) const;

    // --- Price texts; those of a real-money product come from the payment bridge ---
    std::string GetFormattedCost(int32_t index) const;
    // Leaves out the currency sign.
    std::string GetCleanCost(int32_t index) const;
    std::string GetCurrencyCode() const;

    // The real-money price in fen.
    int32_t ProductPrice() const { return m_ProductPrice; }
    // The real-money price as text, in whole yuan.
    std::string GetProductPrice() const;

    // Does not copy the category, the picture, the description or the real-money price.
    void CopyFromProduct(const VendorProduct& other);

    // Returns what is wrong with the product's data, or an empty string.
    std::string_view FindDataError() const;

private:
    bool HasPrice(int32_t index) const { return index >= 0 && index < GetCostIndexCount(); }
    std::string InGameCostText(int32_t index, std::string_view format = {}) const;

    std::string m_id;
    ProductType m_productType = ProductType::InGame;
    ProductCategory m_productCategory = ProductCategory::GoldRing;
    std::string m_appStoreId;
    std::vector<ProductItem> m_items;
    std::vector<ProductCost> m_cost;
    bool m_considerWhenShortOfFunds = false;
    std::shared_ptr<Picture> m_storeImage;
    LanguageStringIdentifier m_storeDescription{};
    int32_t m_ProductPrice = 0;
};

} // namespace Zephrun
