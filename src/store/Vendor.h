#pragma once

#include "core/systems/MonoSingleton.h"
#include "shell/CharacterDefines.h"
#include "shell/text/LanguageStringIdentifierFwd.h"
#include "store/ProvideContentSource.h"

#include <functional>
#include <span>
#include <variant>

namespace Zephrun {

class PlayerStateWriter;
class PQPropertyList;
class SpriteInstance;
class VendorProduct;
struct IAPTransactionInfo;
enum class PaymentAnswer : int32_t;
enum class PaymentErrorCode : int32_t;
enum class ZNADPayEnum : int32_t;

// Sells and grants the products of the catalogue, which are the VendorProduct components below its object.
// The static methods treat a missing vendor like an empty catalogue.
//
//     Vendor::RewardContent(Vendor::RewardContext(Vendor::ProductNames::GoldRingProductName, rings), writer,
//                           nullptr, "EndOfRun");
class Vendor : public MonoSingleton<Vendor> {
    REFLECTED
public:
    // The ids of the products that the code names.
    struct ProductNames {
        static constexpr std::string_view GoldRingProductName = "GoldRing";
        static constexpr std::string_view KorrinRingProductName = "KorrinRing";
        static constexpr std::string_view SpriteProductName = "Sprite";
        static constexpr std::string_view SpecificSpriteProductName = "SpecificSprite";
        static constexpr std::string_view SpriteDropProductName = "SpriteDrop";
        static constexpr std::string_view VIPModePaidProductName = "VIPModePaid";
        static constexpr std::string_view VIPModePaid30ProductName = "VIPModePaid30";
        static constexpr std::string_view VIPModePaidFirstTimeProductName = "VIPModePaidFirstTime";
        static constexpr std::string_view SpriteUpgradeProductName = "SpriteUpgrade";
        static constexpr std::string_view SpriteInventorySlotProductName = "SpriteRosterSlot";
        static constexpr std::string_view SpriteInventoryRowProductName = "SpriteInventoryRow";
        static constexpr std::string_view TicketProductName = "Ticket";
        static constexpr std::string_view XPProductName = "XP";
        static constexpr std::string_view DurableSpriteProductName = "DurableSprite";
        static constexpr std::string_view ConsumeableProductName = "ConsumeableSprite";
        static constexpr std::string_view CharacterUpgradeName = "CharacterUpgrade";
        static constexpr std::string_view ReviveProductName = "Revive";
        static constexpr std::string_view ReviveUsedFreeReviveProductName = "Revive_UsedFreeRevive";
        static constexpr std::string_view SkipMission = "SkipMission1";
        static constexpr std::string_view TurboCharge = "TurboCharge";
        static constexpr std::string_view DoubleRings = "DoubleRings";
    };

    // The item ids that have their own receiver. Any other id is an entry of the profile's inventory.
    struct ProductItems {
        static constexpr std::string_view GoldRingsItemName = "GoldRings";
        static constexpr std::string_view KorrinRingsItemName = "KorrinRings";
        static constexpr std::string_view SpriteItemName = "Sprite";
        static constexpr std::string_view SpecificSpriteItemName = "SpecificSprite";
        static constexpr std::string_view VIPModeItemName = "VIPMode";
        static constexpr std::string_view TicketsItemName = "Tickets";
        static constexpr std::string_view PrizeBoxItemName = "PrizeBox";
        static constexpr std::string_view XPItemName = "XP";
    };

    // A request for a product.
    struct VendorContext {
        virtual ~VendorContext() = default;
        virtual ProvideContentSource Source() const = 0;

        std::string ProductID;
        // For the sprite products this is not a count, but a level, a rank or a unique id.
        int32_t Quantity;
        // The character or sprite that the grant created. A caller may also put a sprite here to be granted.
        std::variant<std::monostate, CharacterDefines::Type, std::shared_ptr<SpriteInstance>> Metadata;

    protected:
        VendorContext(std::string_view productId, int32_t quantity)
            : ProductID(productId), Quantity(quantity) {}
    };

    struct PurchaseContext : VendorContext {
        explicit PurchaseContext(std::string_view productId) : VendorContext(productId, 1) {}
        ProvideContentSource Source() const override { return ProvideContentSource::Purchase; }

        bool PromptWhenShortOfFunds = true;
        int32_t PurchaseIndex = 0; // selects one of the product's prices
        float PriceMultiplier = 1;
        bool IsAutoSuggestedPurchase = false;
        bool PayWithIncentivisedAd = false;
        bool ShowConfirmDialogForNonIAP = false;
    };

    struct RewardContext : VendorContext {
        explicit RewardContext(std::string_view productId, int32_t quantity = 1)
            : VendorContext(productId, quantity) {}
        ProvideContentSource Source() const override { return ProvideContentSource::Reward; }
    };

    // On success, this runs inside the open transaction after the items were added, and returns whether the
    // price is to be charged. On failure the writer is null. The context is null if the grant has none.
    using OnPurchaseComplete =
        std::function<bool(bool success, PlayerStateWriter* writer, VendorContext* context)>;

    // --- Catalogue ---
    // The catalogue is empty until legal access is granted.
    bool IsLoaded() const { return m_loaded; }
    // These return null if there is no such product.
    static VendorProduct* GetProduct(std::string_view productId);
    static VendorProduct* GetProductFromAppStoreID(std::string_view appStoreId);
    // Returns the smallest pack on offer that covers the shortfall.
    static VendorProduct* FindProductForShortfall(std::string_view inventoryId, int32_t shortfall);
    // Returns false for an unknown product and for a character that the player already owns.
    static bool AreAllItemsRewardable(std::string_view productId);

    // --- Granting ---
    // Adds the product's items through the caller's open writer. Returns the callback's result, or true
    // without a callback. `benefitSource` tells telemetry where the grant came from.
    static bool ProvideContent(const VendorProduct& product, int32_t quantity, VendorContext* context,
                               PlayerStateWriter& writer, ProvideContentSource source,
                               const OnPurchaseComplete& callback, std::string_view benefitSource);
    // Grants the context's product free of charge. Returns false if the catalogue does not have it,
    // which is an error once the catalogue is loaded.
    static bool RewardContent(RewardContext& context, PlayerStateWriter& writer,
                              const OnPurchaseComplete& callback, std::string_view benefitSource);
    static bool RewardContent(RewardContext&& context, PlayerStateWriter& writer,
                              const OnPurchaseComplete& callback, std::string_view benefitSource) {
        return RewardContent(context, writer, callback, benefitSource);
    }

    // --- Purchases ---
    static void AttemptPurchase(std::string_view productId, int32_t priceIndex, bool showFundsPrompt,
                                const OnPurchaseComplete& callback);
    // Unless it has to wait for an open writer or for the catalogue, a purchase with rings ends before this
    // returns.
    static void AttemptPurchase(PurchaseContext context, const OnPurchaseComplete& callback);
    static bool CanPurchaseWithIncentivisedVideoAd();

    // --- Payments with real money ---
    static bool HasRealMoneyPurchaseBeenMadeThisSession();
    // The total that the player has paid, in fen.
    static int32_t PayMoney();
    // Whether the device has a network, without which nothing can be bought with real money.
    static bool ConnectionAvailableForIAP();
    // Stops waiting for the current payment, and lets the player touch the pages again.
    void ClearCurrentIAPPurchase();
    // Leaves at most 2 s to the current payment.
    void ResetPurChaseTime();
    static void RestorePurchases();
    // Grants a payment again unless the profile has it. Returns false if the catalogue does not have its
    // product.
    static bool GrantLostPayment(const IAPTransactionInfo& payment);
    // Keeps the publisher's list of open orders, which is part of the save.
    void SavePayOrder(const std::string& content) { m_PayContent = content; }
    // Receives the result of a payment from the publisher. `appStoreId` names the product.
    PaymentAnswer PayFinshResult(ZNADPayEnum result, const std::string& appStoreId,
                                 const std::string& orderId);

    // --- Purchases by watching an advert ---
    // Receives the result of the advert. `provider` is the advert's position.
    void AdFinsh(bool isRewardEarned, const std::string& provider);
    void OnReceivedReward(const std::string& provider, bool isSuccess);

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    using SharedContext = std::shared_ptr<PurchaseContext>;

    // A purchase with real money that waits for its payment.
    struct IAPRecord {
        SharedContext Context;
        OnPurchaseComplete Callback;
        std::string Identifier; // returned with the payment's result
        float Timer;            // seconds
    };
    struct AdvertPurchase {
        Ref<VendorProduct> Product;
        SharedContext Context;
        OnPurchaseComplete Callback;
    };

    void Event_ProvideContent(const std::string& appStoreId, int32_t quantity, ProvideContentSource source,
                              const std::string& identifier, const std::string& transactionId,
                              const std::string& receiptData, const std::string& price,
                              const std::string& currency, int64_t timeStamp, const std::string& signature);
    void Event_PaymentFailed(const std::string& appStoreId, PaymentErrorCode errorCode);
    void Event_OnPropertyStoreSave(PQPropertyList& properties);
    void Event_OnPropertyStoreLoad(PQPropertyList& properties);
    void ApplicationQuit();

    Routine Load();
    void AddProduct(VendorProduct& product);
    static std::span<const Ref<VendorProduct>> Products();

    static void Fail(PurchaseContext& context, const OnPurchaseComplete& callback);
    void StartAttempt(const SharedContext& context, const OnPurchaseComplete& callback);
    Routine Attempt(SharedContext context, OnPurchaseComplete callback);

    Routine PayWithRings(Ref<VendorProduct> product, SharedContext context, OnPurchaseComplete callback);
    void OfferCurrency(std::string_view inventoryId, int32_t missing, const SharedContext& context,
                       const OnPurchaseComplete& callback);

    void PayWithAdvert(VendorProduct& product, const SharedContext& context,
                       const OnPurchaseComplete& callback);
    Routine CompleteAdvertPurchase(AdvertPurchase purchase, std::string provider);

    void PayWithMoney(const VendorProduct& product, const SharedContext& context,
                      const OnPurchaseComplete& callback);
    void StartPayment(const VendorProduct& product, const SharedContext& context,
                      const OnPurchaseComplete& callback);
    Routine CompletePayment(Ref<VendorProduct> product, int32_t quantity, ProvideContentSource source,
                            IAPTransactionInfo payment, std::string identifier);
    // Grants what was paid for, and ends the wait of the purchase that has the context. Returns false, and
    // grants nothing, if the profile lists the payment already.
    bool ProvidePaidContent(const VendorProduct& product, int32_t quantity, PurchaseContext* context,
                            PlayerStateWriter& writer, const IAPTransactionInfo& payment,
                            const OnPurchaseComplete& callback);
    void ReportFirstPayment(const VendorProduct& product);
    static void ShowPaymentError(LanguageStringIdentifier title, LanguageStringIdentifier information,
                                 const SharedContext& context, const OnPurchaseComplete& callback);

    bool m_loaded = false;
    // In hierarchy order, which decides between products with the same app store id.
    std::vector<Ref<VendorProduct>> m_products;

    std::optional<AdvertPurchase> m_cachedAdvertPurchase;

    std::optional<IAPRecord> m_currentIAPPurchase;
    float m_maxTimeToHonourChainPurchasesAndBlock = 10; // seconds
    bool m_hasPaidThisSession = false;

    // The save contains these only if the publisher's payments were available when the vendor was created.
    std::string m_PayContent; // the publisher's list of open orders
    int32_t m_PayMoney = 0;   // the total, in fen
    bool m_FirstPay = true;   // no payment has been completed yet
};

} // namespace Zephrun
