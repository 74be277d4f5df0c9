#include "store/Store.h"

#include "core/events/PQEventDispatch.h"
#include "core/text/PQCRC32.h"
#include "platform/Errors.h"
#include "platform/objects/Random.h"
#include "platform/text/Format.h"
#include "publisher/plugin/PluginMarovoAndroid.h"
#include "store/ProvideContentSource.h"
#include "store/catalogue/VendorProduct.h"

namespace Corvane {

using namespace Zephrun;

namespace {

struct StoreState {
    std::vector<Store::ProductState> RequestedProducts; // in the order of the requests
    // The payment that was started last.
    std::string LastProductId;
    int32_t LastQuantity = 0;
    std::string LastCallbackData;
    bool IsPaymentPending = false; // the next Update reports it as successful
};

StoreState& State() { return Engine::State<StoreState>(); }

// The payment service reports no details, so those of the transaction are always the same.
void ProvideContent(const std::string& appStoreId, int32_t quantity, const std::string& callbackData,
                    const std::string& transactionId) {
    PQEventDispatch::GenerateEvent(EventNames::ProvideContent, appStoreId, quantity,
                                   ProvideContentSource::Purchase, callbackData, transactionId,
                                   "editor_receipt", "price", "USD", Time::UtcNow().ToPacked(), "sig");
}

} // namespace

void Store::Update() {
    StoreState& state = State();
    if (std::exchange(state.IsPaymentPending, false)) {
        ReportPayment(state.LastProductId, state.LastQuantity,
                      "editor_trans_" + ToText(Random::Range(0, 1000000)));
    }
    // A handler may ask for further products.
    for (std::size_t i = 0; i < state.RequestedProducts.size(); ++i) {
        ProductStateCode& code = state.RequestedProducts[i].m_state;
        if (code != ProductStateCode::Fetching && code != ProductStateCode::Refreshing) continue;
        code = ProductStateCode::Done;
        PQEventDispatch::GenerateEvent(EventNames::ProductStateChanged,
                                       std::string(state.RequestedProducts[i].m_productId));
    }
}

// --- Products ---

std::vector<Store::ProductState>& Store::RequestedProducts() { return State().RequestedProducts; }

void Store::ResetProductInfo() {
    for (ProductState& product : RequestedProducts()) product.m_state = ProductStateCode::Refreshing;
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

bool Store::GamePayment(const std::string& appStoreId, int32_t quantity, int32_t realCurrencyAmount,
                        const std::string& name, const std::string& callbackData) {
    StoreState& state = State();
    state.LastProductId = appStoreId;
    state.LastQuantity = quantity;
    state.LastCallbackData = callbackData;
    return MarovoSDKPay::Instance().OnPay(appStoreId, realCurrencyAmount, name);
}

void Store::SetPayFinshResult(MarovoSDKPay::PayResultAction callback) {
    MarovoSDKPay::Instance().SetPayFinshResult(std::move(callback));
}

const std::string& Store::LastCallbackData() { return State().LastCallbackData; }

void Store::ReportPayment(const std::string& appStoreId, int32_t quantity, const std::string& transactionId) {
    ProvideContent(appStoreId, quantity, LastCallbackData(), transactionId);
}

void Store::RestorePurchases() {
    constexpr float failureRate = 0.3f;
    if (Random::Fraction() <= failureRate)
        PQEventDispatch::GenerateEvent(EventNames::RestorePurchasesFailed);
    else
        PQEventDispatch::GenerateEvent(EventNames::RestorePurchasesComplete, Random::Range(0, 3));
}

// --- Payments without the publisher's SDK ---

void Store::RequestPayment(const std::string& appStoreId, int32_t quantity, const std::string& callbackData) {
    const VendorProduct* const product = Vendor::GetProductFromAppStoreID(appStoreId);
    if (!product)
        throw KeyNotFoundError("The catalogue has no product with the app store id \"" + appStoreId + "\"");
    const PluginMarovoAndroid* const plugin = PluginMarovoAndroid::Instance();
    State().IsPaymentPending = plugin && plugin->OnZNIapBuy(product->ProductPrice());
    State().LastProductId = appStoreId;
    State().LastQuantity = quantity;
    State().LastCallbackData = callbackData;
}

void Store::GamePaySucess() { State().IsPaymentPending = true; }

void Store::DirectPurchaseRequestedResult(const std::string& appStoreId, bool isApproved) {
    if (!isApproved) return;
    PQEventDispatch::GenerateEvent(EventNames::PurchaseStarted, appStoreId);
    ProvideContent(appStoreId, 1, {}, "editor_trans_id");
}

} // namespace Corvane
