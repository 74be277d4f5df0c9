#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Corvane {

// PENDING: Store. The states are only declared.
enum class ProductStateCode : int32_t;

// The bridge between the game's store and the payment service.
// PENDING: Store. Placeholder: it handles no payments.
class Store {
public:
    static void Initalise() {}
    static void Start() {}
    // Called every frame.
    static void Update() {}

    // Asking for a product's state registers it with the payment service.
    static ProductStateCode GetProductState(std::string_view /*appStoreId*/) { return {}; }
    // The price texts are "??" until the payment service has reported the price.
    static std::string GetProductCost(std::string_view /*appStoreId*/) { return "??"; }
    static std::string GetProductCostClean(std::string_view /*appStoreId*/) { return "??"; }
    static std::string GetProductCurrencyCode(std::string_view /*appStoreId*/) { return {}; }
};

} // namespace Corvane
