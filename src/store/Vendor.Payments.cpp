#include "store/Vendor.h"

#include "analytics/Telemetry.h"
#include "analytics/TrackingEvent.h"
#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "platform/device/Device.h"
#include "platform/objects/Random.h"
#include "platform/text/Format.h"
#include "platform/text/Unicode.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "publisher/adverts/KavumAdSettings.h"
#include "publisher/events/MarovoSDKEvent.h"
#include "publisher/plugin/Utils.h"
#include "server/ServerDispatch.h"
#include "shell/VersionIdentifiers.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/PaymentErrorCode.h"
#include "store/Store.h"
#include "store/catalogue/VendorProduct.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/OverlaySystem.h"
#include "ui/store/UIPurchasePopupHelper.h"

DESCRIBE_ENUM(Zephrun::PaymentErrorCode, Unknown, ClientInvalid, PaymentCancelled, PaymentInvalid,
              PaymentNotAllowed, InvalidReceipt, UnverifiedReceipt, HaveReachedSpendingLimit)
DESCRIBE_ENUM(Zephrun::ProvideContentSource, Purchase, Restored, Reward, Refunded)

// Purchases with real money. The pages are blocked until the payment's result arrives as a bus event.
namespace Zephrun {
namespace {

using TextId = LanguageStringIdentifier;

// A payment may take this many seconds, counted while the game runs.
constexpr float paymentSeconds = 4;
// The rest of that time once another payment has ended.
constexpr float lastSeconds = 2;
constexpr float timerTolerance = 0.1f;

std::pair<TextId, TextId> MessageFor(PaymentErrorCode error) {
    switch (error) {
    case PaymentErrorCode::Unknown:
        return {TextId::IAP_ERROR_UNKNOWN_TITLE, TextId::IAP_ERROR_UNKNOWN_INFO};
    case PaymentErrorCode::ClientInvalid:
    case PaymentErrorCode::PaymentCancelled:
    case PaymentErrorCode::PaymentInvalid:
    case PaymentErrorCode::PaymentNotAllowed:
    case PaymentErrorCode::InvalidReceipt:
    case PaymentErrorCode::UnverifiedReceipt:
        return {TextId::IAP_ERROR_PAYMENT_TITLE, TextId::IAP_ERROR_PAYMENT_INFO};
    case PaymentErrorCode::HaveReachedSpendingLimit:
        return {TextId::IAP_ERROR_REACHED_SPENDING_LIMIT_TITLE,
                TextId::IAP_ERROR_REACHED_SPENDING_LIMIT_INFO};
    }
    return {};
}

} // namespace

bool Vendor::HasRealMoneyPurchaseBeenMadeThisSession() {
    return NotNull() && Instance()->m_hasPaidThisSession;
}

int32_t Vendor::PayMoney() { return NotNull() ? Instance()->m_PayMoney : 0; }

bool Vendor::ConnectionAvailableForIAP() { return Device::Reachability() != Device::Network::None; }

void Vendor::RestorePurchases() { Corvane::Store::RestorePurchases(); }

// --- Paying ---

void Vendor::PayWithMoney(const VendorProduct& product, const SharedContext& context,
                          const OnPurchaseComplete& callback) {
    if (!ConnectionAvailableForIAP()) {
        return ShowPaymentError(TextId::IAP_ERROR_NO_INTERNET_TITLE, TextId::IAP_ERROR_NO_INTERNET_INFO,
                                context, callback);
    }
    if (product.GetFormattedCost(0) == Corvane::Store::UnknownResponseString) {
        return ShowPaymentError(TextId::IAP_ERROR_UNKNOWN_TITLE, TextId::IAP_ERROR_UNKNOWN_INFO, context,
                                callback);
    }
    StartPayment(product, context, callback);
}

// Replaces a purchase that is still waiting for its payment. The callback of that one is never called.
void Vendor::StartPayment(const VendorProduct& product, const SharedContext& context,
                          const OnPurchaseComplete& callback) {
    // Shown first, because the result may arrive before GamePayment() returns.
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::purchase_blocker);
    using Limits = std::numeric_limits<int32_t>;
    const std::string identifier = ToText(Random::Range(Limits::min(), Limits::max()));
    m_currentIAPPurchase = {context, callback, identifier, m_maxTimeToHonourChainPurchasesAndBlock};
    Telemetry::SetRequestNotChangeSessionOnPause(true);
    if (Corvane::Store::GamePayment(product.AppStoreID(), context->Quantity, product.ProductPrice(),
                                    PQLanguage::GetText(product.StoreDescription()), identifier))
        return;
    Telemetry::SetRequestNotChangeSessionOnPause(false);
    ClearCurrentIAPPurchase();
    ShowPaymentError(TextId::IAP_ERROR_PAYMENT_TITLE, TextId::IAP_ERROR_NOT_SAVED_INFO, context, callback);
}

void Vendor::OnFrame() {
    if (!m_currentIAPPurchase) return;
    float& timer = m_currentIAPPurchase->Timer;
    if (timer > paymentSeconds + timerTolerance) timer = paymentSeconds;
    // The timer must also run while the game is paused.
    constexpr float shortestDelta = 0.0001f;
    constexpr float pausedDelta = 0.01f;
    timer -= Time::Delta() > shortestDelta ? Time::Delta() : pausedDelta;
    if (timer > 0) return;
    // Cleared first, because the callback may start the next purchase.
    const IAPRecord purchase = *m_currentIAPPurchase;
    ClearCurrentIAPPurchase();
    Fail(*purchase.Context, purchase.Callback);
}

void Vendor::ClearCurrentIAPPurchase() {
    // This also cancels a request that waits until the page has faded out.
    OverlaySystem::Instance()->HidePage(OverlayPageIdentifier::purchase_blocker);
    m_currentIAPPurchase.reset();
}

void Vendor::ResetPurChaseTime() {
    if (m_currentIAPPurchase && m_currentIAPPurchase->Timer > lastSeconds + timerTolerance)
        m_currentIAPPurchase->Timer = lastSeconds;
}

// --- Results ---

PaymentAnswer Vendor::PayFinshResult(ZNADPayEnum result, const std::string& appStoreId,
                                     const std::string& orderId) {
    switch (result) {
    case ZNADPayEnum::Success:
        Corvane::Store::ReportPayment(appStoreId, 1, orderId);
        return PlayerState::Instance()->Payments.contains(orderId) ? PaymentAnswer::Granted
                                                                   : PaymentAnswer::NotYet;
    case ZNADPayEnum::Cancel:
        PQEventDispatch::GenerateEvent(EventNames::PaymentFailed, "", PaymentErrorCode::PaymentCancelled);
        break;
    case ZNADPayEnum::Fail:
        PQEventDispatch::GenerateEvent(EventNames::PaymentFailed, appStoreId,
                                       PaymentErrorCode::PaymentNotAllowed);
        break;
    case ZNADPayEnum::None:
    case ZNADPayEnum::Paying:
        break;
    }
    return PaymentAnswer::NotYet;
}

void Vendor::Event_ProvideContent(const std::string& appStoreId, int32_t quantity,
                                  ProvideContentSource source, const std::string& identifier,
                                  const std::string& transactionId, const std::string& receiptData,
                                  const std::string& price, const std::string& currency, int64_t timeStamp,
                                  const std::string& signature) {
    VendorProduct* product = GetProductFromAppStoreID(appStoreId);
    if (!product) {
        return PQOutput::LogError(Format("The payment {0} waits until the catalogue has the product \"{1}\"",
                                         transactionId, appStoreId));
    }
    if (source != ProvideContentSource::Purchase && source != ProvideContentSource::Restored) return;

    IAPTransactionInfo payment;
    payment.m_iapPrice = price;
    payment.m_iapCurrency = currency;
    payment.m_deviceId = Utils::GetDeviceIdBackup();
    payment.m_device = Device::Model();
    payment.m_purchaseTimestamp = timeStamp;
    payment.m_platform = ServerDispatch::GetPlatform();
    payment.m_transactionId = transactionId;
    payment.m_signature = signature;
    payment.m_productId = appStoreId;
    payment.m_receipt = receiptData;
    payment.m_clientVersion = VersionIdentifiers::Version;
    payment.m_osVersion = Utils::GetDeviceOS();
    payment.m_locale = Utils::GetDeviceLocale();
    StartRoutine(CompletePayment(product, quantity, source, std::move(payment), identifier));
}

Routine Vendor::CompletePayment(Ref<VendorProduct> product, int32_t quantity, ProvideContentSource source,
                                IAPTransactionInfo payment, std::string identifier) {
    while (PlayerStateWriter::TransationActive()) co_await NextFrame();
    // A late result carries the identifier of the payment that was started last, so the product must match
    // too.
    IAPRecord purchase;
    if (m_currentIAPPurchase && m_currentIAPPurchase->Identifier == identifier &&
        m_currentIAPPurchase->Context->ProductID == product->ProductID())
        purchase = *m_currentIAPPurchase;
    PlayerStateWriter writer("IAPPurchase: " + product->ProductID());
    if (!ProvidePaidContent(*product, quantity, purchase.Context.get(), writer, payment, purchase.Callback))
        co_return;
    if (!std::exchange(m_hasPaidThisSession, true) && !KavumAdSettings::HasUserPaid())
        PQEventDispatch::GenerateEvent(EventNames::OnRemoveAdsUpdated);
    const bool isRestored = source == ProvideContentSource::Restored;
    UIPurchasePopupHelper::OpenDialog(*product, Value::Of(isRestored));

    if (!isRestored) {
        // In lower case and without its signature, the receipt cannot be used as a proof of payment.
        TrackingEvent::Send("af_purchase", {{"af_revenue", ToLower(payment.m_iapPrice)},
                                            {"af_content_type", ToLower(EnumName(product->Category()))},
                                            {"af_content_id", ToLower(product->ProductID())},
                                            {"af_price", ToLower(payment.m_iapPrice)},
                                            {"af_currency", ToLower(payment.m_iapCurrency)},
                                            {"af_validated", "false"},
                                            {"af_receipt_id", ToLower(payment.m_receipt)}});
        const int64_t total = int64_t{m_PayMoney} + product->ProductPrice();
        m_PayMoney = static_cast<int32_t>(std::min<int64_t>(total, std::numeric_limits<int32_t>::max()));
        if (std::exchange(m_FirstPay, false)) ReportFirstPayment(*product);
    }
    Telemetry::A5_InAppPurchaseCompleted(payment,
                                         purchase.Context && purchase.Context->IsAutoSuggestedPurchase);
    ResetPurChaseTime();
    writer.Dispose();
}

bool Vendor::ProvidePaidContent(const VendorProduct& product, int32_t quantity, PurchaseContext* context,
                                PlayerStateWriter& writer, const IAPTransactionInfo& payment,
                                const OnPurchaseComplete& callback) {
    if (!writer.PlayerState.RecordPayment(payment.m_transactionId, payment.m_productId)) return false;
    // A payment from another device has no receipt here, because that device has sent it to the server.
    if (!payment.m_receipt.empty()) writer.AttachIAPData(payment);
    if (context) ClearCurrentIAPPurchase(); // before the callback, which may start the next purchase
    // Only the first membership has the price of a trial. It also counts if no page waits for the payment.
    if (product.Category() == VendorProduct::ProductCategory::VIP) writer.PlayerState.IncrementVipPurchases();
    ProvideContent(product, quantity, context, writer, ProvideContentSource::Purchase, callback, "IAP");
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::RealMoneyPurchases, 1);
    return true;
}

bool Vendor::GrantLostPayment(const IAPTransactionInfo& payment) {
    const VendorProduct* product = GetProductFromAppStoreID(payment.m_productId);
    if (!product) return false;
    PlayerStateWriter writer("IAPPurchase: " + product->ProductID());
    Instance()->ProvidePaidContent(*product, 1, nullptr, writer, payment, nullptr);
    writer.Dispose();
    return true;
}

void Vendor::ReportFirstPayment(const VendorProduct& product) {
    PlayerState::UpdataMarovoSDKEventData();
    const MarovoSDKEvent& events = MarovoSDKEvent::Instance();
    events.SendEventData(MarovoFirstPayEventData::EventId,
                         MarovoFirstPayEventData(product.ProductID(), product.ProductPrice(),
                                                 PQLanguage::GetText(product.StoreDescription()),
                                                 events.GetMarovoEventData()));
}

void Vendor::Event_PaymentFailed(const std::string& appStoreId, PaymentErrorCode errorCode) {
    if (!m_currentIAPPurchase) return;
    const IAPRecord purchase = *m_currentIAPPurchase;
    const VendorProduct* product = GetProduct(purchase.Context->ProductID);
    if (!product || product->AppStoreID() != appStoreId) return ResetPurChaseTime();
    ClearCurrentIAPPurchase();
    const auto [title, information] = MessageFor(errorCode);
    ShowPaymentError(title, information, purchase.Context, purchase.Callback);
}

void Vendor::ShowPaymentError(TextId title, TextId information, const SharedContext& context,
                              const OnPurchaseComplete& callback) {
    DialogGeneralInformation::DisplayProperties message;
    message.m_titleID = title;
    message.m_informationLabelID = information;
    message.m_positiveButtonLabelID = TextId::ACTION_OK;
    message.m_negativeButtonEnabled = false;
    message.m_closeButtonEnabled = false;
    message.m_confirmationCallback = [context, callback] { Fail(*context, callback); };
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(message, /*enqueue*/ false);
}

} // namespace Zephrun
