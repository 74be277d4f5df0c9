#pragma once

#include <cstdint>

namespace Zephrun {

// Why the payment service rejected a payment.
enum class PaymentErrorCode : int32_t {
    Unknown = 0,
    ClientInvalid = 1,
    PaymentCancelled = 2,
    PaymentInvalid = 3,
    PaymentNotAllowed = 4,
    InvalidReceipt = 5,
    UnverifiedReceipt = 6,
    HaveReachedSpendingLimit = 7
};

} // namespace Zephrun
