/*
 * Runs a purchase from the request to its payment, and carries out payment with rings itself.
 * AttemptPurchase moves the request into a shared context and starts the Attempt routine, which
 * waits for the catalogue, looks the product up and picks advert, real money or rings. The ring
 * path checks the balance, waits until no profile writer is active, checks again, then grants and
 * charges through one writer. When rings are short, OfferCurrency can offer a pack, and buying it
 * starts a new attempt with the same context.
 */
#include "store/Vendor.h"

#include "analytics/Telemetry.h"
#include "analytics/TrackingEvent.h"
#include "platform/text/Format.h"
#include "platform/text/Unicode.h"
#include "profile/PlayerStateWriter.h"
#include "store/catalogue/VendorProduct.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/store/CurrencyShortfallDialog.h"
#include "ui/store/UIPurchasePopupHelper.h"

namespace Zephrun {
namespace {

using RingType = VendorProduct::ProductCost::Type;

// Without a profile the balance is 0, so a positive price counts as short of funds.
int32_t BalanceOf(RingType type) {
    const PlayerState* profile = PlayerState::Instance();
    if (!profile) return 0;
    return type == RingType::GoldRings ? profile->Rings : profile->KorrinRings();
}

} // namespace

void Vendor::AttemptPurchase(std::string_view productId, int32_t priceIndex, bool showFundsPrompt,
                             const OnPurchaseComplete& callback) {
    PurchaseContext context(productId);
    context.PurchaseIndex = priceIndex;
    context.PromptWhenShortOfFunds = showFundsPrompt;
    AttemptPurchase(std::move(context), callback);
}

void Vendor::AttemptPurchase(PurchaseContext context, const OnPurchaseComplete& callback) {
    // The callback gets a pointer to this function's own parameter here, so it must not keep it. A
    // started attempt shares ownership of the context instead.
    if (IsNull()) return Fail(context, callback);
    Instance()->StartAttempt(std::make_shared<PurchaseContext>(std::move(context)), callback);
}

void Vendor::Fail(PurchaseContext& context, const OnPurchaseComplete& callback) {
    if (callback) callback(false, nullptr, &context);
}

void Vendor::StartAttempt(const SharedContext& context, const OnPurchaseComplete& callback) {
    StartRoutine(Attempt(context, callback));
}

// Both parameters are values, because the routine can sleep for many frames and references to the
// caller's arguments could dangle by then.
Routine Vendor::Attempt(SharedContext context, OnPurchaseComplete callback) {
    while (!m_loaded) co_await NextFrame();
    VendorProduct* product = GetProduct(context->ProductID);
    if (!product) co_return;
    // Tested first, so the advert flag also wins over the store payment of an app store product.
    if (context->PayWithIncentivisedAd) {
        PayWithAdvert(*product, context, callback);
    } else if (product->IsAppStoreProduct()) {
        PayWithMoney(*product, context, callback);
    } else {
        Routine payment = PayWithRings(product, context, callback);
        co_await payment;
    }
}

// --- Rings ---

Routine Vendor::PayWithRings(Ref<VendorProduct> product, SharedContext context, OnPurchaseComplete callback) {
    const VendorProduct::ProductCost price = product->CalculateCost(*context);
    // There is no total for a negative price or quantity, or beyond 32 bits. A negative total
    // would add rings when it is subtracted below.
    const std::optional<int32_t> total = price.Total(context->Quantity);
    if (!total) {
        Fail(*context, callback);
        co_return;
    }
    const bool isGold = price.m_type == RingType::GoldRings;
    // At 250 rings each, a quantity of 2 costs 500, so a balance of 320 leaves 180 missing.
    if (const int32_t balance = BalanceOf(price.m_type); balance < *total) {
        if (context->PromptWhenShortOfFunds)
            OfferCurrency(isGold ? ProductItems::GoldRingsItemName : ProductItems::KorrinRingsItemName,
                          *total - balance, context, callback);
        co_return;
    }
    while (PlayerStateWriter::TransationActive()) co_await NextFrame();
    // During the wait, another purchase may have spent the rings or bought the same character.
    if (BalanceOf(price.m_type) < *total || !AreAllItemsRewardable(product->ProductID())) {
        Fail(*context, callback);
        co_return;
    }

    PlayerStateWriter writer((isGold ? "GoldRingVendorPurchase: " : "KRRVendorPurchase: ") +
                             product->ProductID());
    // The items go in before the price is taken, because the callback's answer decides whether to
    // charge. On false, nothing is charged or reported here.
    if (ProvideContent(*product, context->Quantity, context.get(), writer, ProvideContentSource::Purchase,
                       callback, "ShopPurchase")) {
        if (isGold)
            writer.PlayerState.AddRings(-*total);
        else
            writer.PlayerState.SpendKorrinRings(*total);
        TrackingEvent::Send("af_spent_credits", {{"af_price", ToText(*total)},
                                                 {"af_currency", isGold ? "rings" : "korrinrings"},
                                                 {"af_content_type", ToLower(EnumName(product->Category()))},
                                                 {"af_content_id", ToLower(product->ProductID())}});
        Telemetry::A3_BenefitUsed(*product, context->Quantity, *context, "ShopPurchase");
    }
    // Disposed before the end of the scope, so that the dialog opens after the writer is finished.
    writer.Dispose();
    if (context->ShowConfirmDialogForNonIAP) UIPurchasePopupHelper::OpenDialog(*product);
}

void Vendor::OfferCurrency(std::string_view inventoryId, int32_t missing, const SharedContext& context,
                           const OnPurchaseComplete& callback) {
    VendorProduct* pack = FindProductForShortfall(inventoryId, missing);
    if (!pack) return Fail(*context, callback);
    DialogSystem::Instance()->EnqueuePageAfterCurrent(
        DialogPageIdentifier::currency_shortfall, {},
        [offer = Ref<VendorProduct>(pack), context, callback](GuiPage& page) {
            static_cast<CurrencyShortfallDialog&>(page).SetPurchase(
                offer.Get(), [context, callback](bool wasBought) {
                    // The vendor may be gone when the dialog answers, so the instance is looked up
                    // again instead of capturing this. The new attempt reads the balance afresh.
                    if (wasBought && NotNull())
                        Instance()->StartAttempt(context, callback);
                    else
                        Fail(*context, callback);
                });
        });
}

} // namespace Zephrun
