#pragma once

#include "publisher/session/MarovoMoveBehaviourSingleton.h"

#include <functional>

namespace Zephrun {

enum class ZNADPayEnum : int32_t { None = 0, Success = 1, Paying = 2, Fail = 3, Cancel = 4 };

// Real-money payments. It passes purchases to the publisher and keeps track of the orders.
// PENDING: MarovoSDKPay. Placeholder: nothing can be bought with money.
class MarovoSDKPay : public MarovoMoveBehaviourSingleton<MarovoSDKPay> {
    REFLECTED
public:
    // Receives the result of a payment and the app store id of its product.
    using PayResultAction = std::function<void(ZNADPayEnum, const std::string&)>;
    using SaveOrderAction = std::function<void(const std::string&)>;

    void SetPayFinshResult(PayResultAction callback) { OnPayFinshResult = std::move(callback); }
    // Starts a payment. The amount is in fen.
    // PENDING: MarovoSDKPay. Starts nothing, and no result arrives.
    void OnPay(const std::string& /*iapId*/, int32_t /*realCurrencyAmount*/, const std::string& /*iapName*/) {
    }
    // Replays the payment results that arrived before the catalogue was ready.
    void StartFillOrder(float /*time*/) {}

    // `save` receives the list of open orders whenever it changes.
    void InitMarovoOrder(SaveOrderAction save) { OnSaveMarovoOrder = std::move(save); }
    // Restores the list of open orders from the save.
    // PENDING: MarovoSDKPay. Restores nothing. A damaged list must give an empty one and must not throw,
    // because that would end the loading of the save.
    void LoadOrderLocal(const std::string& /*content*/) {}

    PayResultAction OnPayFinshResult;
    SaveOrderAction OnSaveMarovoOrder;
};

} // namespace Zephrun
