#pragma once

#include "publisher/payments/MarovoPayData.h"
#include "publisher/session/MarovoMoveBehaviourSingleton.h"

#include <functional>

namespace Zephrun {

enum class ZNADPayEnum : int32_t { None = 0, Success = 1, Paying = 2, Fail = 3, Cancel = 4 };

// The store's answer to a successful payment.
enum class PaymentAnswer : int32_t { NotYet, Granted };

// Real-money payments. Every payment is an order, which is part of the game's save while it is pending. It
// stays pending until its payment has failed or the store has granted it, and the store grants none twice. So
// an order is granted exactly once, whenever the game is killed.
class MarovoSDKPay : public MarovoMoveBehaviourSingleton<MarovoSDKPay> {
    REFLECTED
public:
    // Receives the result of a payment, the app store id of its product and the order's id. Only the answer
    // to a success counts.
    using PayResultAction = std::function<PaymentAnswer(ZNADPayEnum, const std::string&, const std::string&)>;
    using SaveOrderAction = std::function<void(const std::string&)>;

    void Init() override;
    void InitData() override;

    void SetPayFinshResult(PayResultAction callback) { OnPayFinshResult = std::move(callback); }
    // Starts a payment. The amount is in fen. Returns false, and starts none, if its order cannot be saved.
    bool OnPay(const std::string& iapId, int32_t realCurrencyAmount, const std::string& iapName);
    // Call this once products can be granted. Payments that succeeded earlier are then reported, one per
    // second. Those whose product the catalogue no longer has stay in a file until a later start, when it has
    // the product again.
    void StartFillOrder(float time);

    // Drops all pending orders. `save` receives the list of them whenever it changes.
    void InitMarovoOrder(SaveOrderAction save);
    // Restores the pending orders from the save. Ignored before InitMarovoOrder.
    void LoadOrderLocal(const std::string& content);

    // The SDK's results.
    void OnPaySuccess(const std::string& message);
    void OnPayFail(const std::string& message);
    void OnPayCancel(const std::string& message);
    void OnPayPaying(const std::string& message);

    // Deletes the file with the successes that cannot be granted yet, together with the account.
    void ClearData() const;

    // --- Operations that the game does not use ---
    void OnPayTimeOut(const std::string& id) const { Report(ZNADPayEnum::Cancel, id); }
    // Loads a MarovoPayAssetConfig. From then on, orders carry the payment service's own product ids.
    void SetLocalPathAsset(std::string_view path);

    PayResultAction OnPayFinshResult;
    SaveOrderAction OnSaveMarovoOrder;

private:
    std::string NextOrderId();
    void RemoveOrder(const std::string& orderId);
    // Whether this result belongs to a pending order.
    bool IsPending(const MarovoPayData& result) const;
    void ReadResult(const std::string& message);
    // Offers the paid order of the last result to the store. Returns false if it has to wait.
    bool Settle();
    PaymentAnswer Report(ZNADPayEnum result, const std::string& productId) const {
        return OnPayFinshResult ? OnPayFinshResult(result, productId, m_result.Order_id)
                                : PaymentAnswer::NotYet;
    }
    void OnSaveMarovoOrderid() const;
    void OnSaveFillMarovoOrderid();
    Routine StartFill();

    MarovoOrders MarovoOrderid;   // the pending orders, as MarovoPayData
    MarovoOrders MarovoPaying;    // the first report that a payment has begun
    MarovoOrders MarovoFillOrder; // successes that cannot be granted yet
    MarovoOrders MarovoPayLocal;  // the payment service's product ids, by those of the game
    MarovoPayData m_result;       // the last result; a message without a key keeps its value
    int64_t m_lastOrderTime = 0;  // Unix time
    bool FillOrder = true;        // successes must wait
    bool InitOnces = true;
    std::string FileFillName;
};

} // namespace Zephrun
