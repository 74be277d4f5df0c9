#include "store/Store.h"

#include "core/text/PQCRC32.h"
#include "platform/text/Format.h"

namespace Corvane {

using namespace Zephrun;

namespace {

struct StoreState {
    std::vector<Store::ProductState> RequestedProducts; // in the order of the requests
    std::string LastCallbackData;
};

} // namespace

// --- Products ---

std::vector<Store::ProductState>& Store::RequestedProducts() {
    return Engine::State<StoreState>().RequestedProducts;
}

ProductStateCode Store::GetProductState(std::string_view appStoreId) {
    std::vector<ProductState>& products = RequestedProducts();
    const auto known = std::ranges::find(products, appStoreId, &ProductState::m_productId);
    if (known != products.end()) return known->m_state;
    return products.emplace_back(std::string(appStoreId)).m_state;
}

std::string Store::GetProductCost(std::string_view appStoreId) {
    const std::string price = GetProductCostClean(appStoreId);
    return price == UnknownResponseString ? price : "$" + price;
}

// No platform store supplies prices in this edition, so the text is made from the product's id. Pages show
// the price from the catalogue instead.
std::string Store::GetProductCostClean(std::string_view appStoreId) {
    if (GetProductState(appStoreId) != ProductStateCode::Done) return std::string(UnknownResponseString);
    const uint32_t cents = PQCRC32::Generate(appStoreId, PQCRC32::Case::AsIs) % 10000;
    return ToText(static_cast<float>(cents) * 0.01f, "F2");
}

// --- Payments ---

void Store::GamePayment(const std::string& appStoreId, int32_t /*quantity*/, int32_t realCurrencyAmount,
                        const std::string& name, const std::string& callbackData) {
    Engine::State<StoreState>().LastCallbackData = callbackData;
    MarovoSDKPay::Instance().OnPay(appStoreId, realCurrencyAmount, name);
}

void Store::SetPayFinshResult(MarovoSDKPay::PayResultAction callback) {
    MarovoSDKPay::Instance().SetPayFinshResult(std::move(callback));
}

const std::string& Store::LastCallbackData() { return Engine::State<StoreState>().LastCallbackData; }

} // namespace Corvane
