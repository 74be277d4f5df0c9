#pragma once

#include "ui/pages/DialogPage.h"

#include <functional>

namespace Zephrun {

// How a purchase is paid for.
enum class purchaseType : int32_t { Rings = 0, KorrinRings = 1, Money = 2, IgnorePayment = 3 };

// Asks the player to confirm a purchase. PurchaseHelper opens it.
class PurchaseDialog : public DialogPage {
    REFLECTED
public:
    using PurchaseDelegate = std::function<void(bool confirmed)>;

    void SetPurchase(PurchaseDelegate callback) { m_callback = std::move(callback); }
    // These close the dialog and then report the answer. They also work while the dialog is not shown.
    void ConfirmPurchase() { Answer(true); }
    void CancelPurchase() { Answer(false); }

private:
    void Answer(bool confirmed);

    PurchaseDelegate m_callback;
};

} // namespace Zephrun
