#pragma once

#include "publisher/payments/MarovoSDKPay.h"

namespace Corvane {

enum class ProductStateCode : int32_t {
    None = 0,
    Fetching = 1,
    Done = 2,
    Error = 3,
    ErrorNA = 4,
    Refreshing = 5
};

// The bridge between the game's store and the payment service.
class Store {
public:
    // The price text of a product whose price is not known yet.
    static constexpr std::string_view UnknownResponseString = "??";

    struct ProductState {
        std::string m_productId;
        ProductStateCode m_state = ProductStateCode::Fetching;
    };

    static void Initalise() {}
    static void Start() {}
    // Called every frame. A product that was asked for becomes known in the next one.
    static void Update();

    // Asking for a product's state registers it with the payment service.
    static ProductStateCode GetProductState(std::string_view appStoreId);
    static std::vector<ProductState>& RequestedProducts();
    // The price texts are "??" until the payment service has reported the price.
    static std::string GetProductCost(std::string_view appStoreId);
    static std::string GetProductCostClean(std::string_view appStoreId);
    static std::string GetProductCurrencyCode(std::string_view /*appStoreId*/) { return "USD"; }
    static std::string GetProductName(std::string_view /*appStoreId*/) { return {}; }
    static std::string GetProductDesc(std::string_view /*appStoreId*/) { return {}; }
    // Asks for the products' information again.
    static void ResetProductInfo();
    static void SetUserProperty(std::string_view /*key*/, std::string_view /*value*/) {}

    // Starts a payment of `realCurrencyAmount` fen. `callbackData` is returned with its result. Returns
    // false, and starts none, if its order cannot be saved.
    static bool GamePayment(const std::string& appStoreId, int32_t quantity, int32_t realCurrencyAmount,
                            const std::string& name, const std::string& callbackData);
    static void SetPayFinshResult(Zephrun::MarovoSDKPay::PayResultAction callback);
    // The `callbackData` of the last payment that was started.
    static const std::string& LastCallbackData();
    // Raises "ProvideContent" for a successful payment, with the `callbackData` of the last one.
    static void ReportPayment(const std::string& appStoreId, int32_t quantity,
                              const std::string& transactionId);

    // Restores nothing in this edition, but answers with one of the two restore events.
    static void RestorePurchases();

    // --- Payments without the publisher's SDK, for the editor ---
    static void RequestPayment(const std::string& appStoreId, int32_t quantity,
                               const std::string& callbackData);
    // The next Update reports the last payment as successful.
    static void GamePaySucess();
    static void DirectPurchaseRequestedResult(const std::string& appStoreId, bool isApproved);
};

} // namespace Corvane
