/*
 * Sets the vendor up, fills its catalogue and answers lookups in it. OnCreate registers for events
 * and starts Load, which waits for legal access, adds the VendorProduct components in hierarchy
 * order and then raises m_loaded, the flag that purchase attempts wait for. The static lookups
 * scan that list through Products(), and AddProduct uses them to find clashes with products added
 * earlier. If the publisher login has succeeded, the vendor also connects to its payments and
 * keeps their state in the save.
 */
#include "store/Vendor.h"

#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "core/save/PQPropertyList.h"
#include "profile/characters/CharacterUnLocks.h"
#include "publisher/legal/ZephrunLegalPlugin.h"
#include "publisher/payments/MarovoSDKPay.h"
#include "publisher/plugin/PQPluginController.h"
#include "publisher/session/MarovoPlugin.h"
#include "store/Store.h"
#include "store/catalogue/VendorProduct.h"

namespace Zephrun {

DESCRIBE(Vendor, MonoSingleton<Vendor>, Event_ProvideContent, Event_PaymentFailed, Event_OnPropertyStoreSave,
         Event_OnPropertyStoreLoad, m_maxTimeToHonourChainPurchasesAndBlock)

void Vendor::OnCreate() {
    MonoSingleton::OnCreate();
    // A second vendor stops here, so it registers for nothing and loads no products.
    if (Instance() != this) return;
    PQPluginController::OnGameApplicationQuit() += {this, &Vendor::ApplicationQuit};
    PQEventDispatch::RegisterInterest(EventNames::ProvideContent, this);
    PQEventDispatch::RegisterInterest(EventNames::PaymentFailed, this);
    StartRoutine(Load());
    // Everything above works without the publisher login. Everything below needs it, including the
    // save handlers, so without a login the payment fields are neither written nor read.
    if (!MarovoPlugin::Instance().IsLoginSucess()) return;

    // The callbacks outlive this function, so they copy this Ref and test it on every call. A
    // result that finds no vendor is answered with NotYet.
    const Ref<Vendor> self = this;
    Corvane::Store::SetPayFinshResult(
        [self](ZNADPayEnum result, const std::string& appStoreId, const std::string& orderId) {
            return self ? self->PayFinshResult(result, appStoreId, orderId) : PaymentAnswer::NotYet;
        });
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this);
    MarovoSDKPay::Instance().InitMarovoOrder([self](const std::string& orders) {
        if (self) self->SavePayOrder(orders);
    });
}

void Vendor::ApplicationQuit() {
    PQPluginController::OnGameApplicationQuit() -= {this, &Vendor::ApplicationQuit};
    PQEventDispatch::UnregisterAllInterests(this);
}

void Vendor::Event_OnPropertyStoreSave(PQPropertyList& properties) {
    properties.AddProperty("ZNSDKPayOrder", m_PayContent);
    properties.AddProperty("ZNSDKFirstPay", m_FirstPay);
    properties.AddProperty("ZNSDKPayMoney", m_PayMoney);
}

void Vendor::Event_OnPropertyStoreLoad(PQPropertyList& properties) {
    // The current value doubles as the default, so a save without the key changes nothing.
    m_FirstPay = properties.AsBool("ZNSDKFirstPay", m_FirstPay);
    m_PayMoney = properties.AsInt("ZNSDKPayMoney", m_PayMoney);
    // Without a stored list, m_PayContent stays as it is and the publisher is not handed any
    // orders.
    if (!properties.PropertyValid("ZNSDKPayOrder")) return;
    m_PayContent = properties.AsString("ZNSDKPayOrder");
    MarovoSDKPay::Instance().LoadOrderLocal(m_PayContent);
}

// --- Filling the catalogue ---

Routine Vendor::Load() {
    while (ZephrunLegalPlugin::IsNull() || !ZephrunLegalPlugin::Instance()->AccessGranted())
        co_await NextFrame();
    // Nothing suspends from here to the end of the routine, so other routines see the catalogue
    // either empty or filled.
    for (VendorProduct* product : Owner().GetAllInSubtree<VendorProduct>()) AddProduct(*product);
    if (MarovoPlugin::Instance().IsLoginSucess()) MarovoSDKPay::Instance().StartFillOrder(1);
    m_loaded = true;
}

void Vendor::AddProduct(VendorProduct& product) {
    const auto report = [&](std::string_view problem) {
        PQOutput::LogError(Format("The product \"{0}\" {1}", product.ProductID(), problem));
    };
    // The checks run before the product joins the list, otherwise it would find itself. Only a
    // repeated id keeps it out; the problems reported below are logged and the product is still
    // added.
    if (GetProduct(product.ProductID())) return report("is in the catalogue twice; the first one is used");
    if (const std::string_view error = product.FindDataError(); !error.empty()) report(error);
    if (GetProductFromAppStoreID(product.AppStoreID())) report("has the app store id of another product");

    if (product.IsAppStoreProduct()) Corvane::Store::GetProductState(product.AppStoreID());
    m_products.push_back(&product);
}

// --- Lookups ---

std::span<const Ref<VendorProduct>> Vendor::Products() {
    if (IsNull()) return {};
    // The span views the vector itself, so it must not be held while AddProduct can still make the
    // vector grow.
    return Instance()->m_products;
}

VendorProduct* Vendor::GetProduct(std::string_view productId) {
    for (const Ref<VendorProduct>& product : Products()) {
        if (product->ProductID() == productId) return product.Get();
    }
    return nullptr;
}

VendorProduct* Vendor::GetProductFromAppStoreID(std::string_view appStoreId) {
    // In-game products have an empty id, and a payment result without an id must not grant one of them.
    if (appStoreId.empty()) return nullptr;
    for (const Ref<VendorProduct>& product : Products()) {
        if (product->AppStoreID() == appStoreId) return product.Get();
    }
    return nullptr;
}

VendorProduct* Vendor::FindProductForShortfall(std::string_view inventoryId, int32_t shortfall) {
    VendorProduct* smallest = nullptr;
    for (const Ref<VendorProduct>& product : Products()) {
        // One pack has to cover the whole gap. For a shortfall of 180 and packs of 100, 500 and
        // 1000, the 100 is skipped and the 500 wins. Of two equal packs, the earlier one stays.
        if (!product->ConsiderWhenShortOfFunds() || !product->ContainsItems(inventoryId, shortfall)) continue;
        if (!smallest || product->GetQuantityOfItem(inventoryId) < smallest->GetQuantityOfItem(inventoryId))
            smallest = product.Get();
    }
    return smallest;
}

bool Vendor::AreAllItemsRewardable(std::string_view productId) {
    const VendorProduct* product = GetProduct(productId);
    if (!product) return false;
    if (product->Category() != VendorProduct::ProductCategory::Character) return true;
    const std::vector<VendorProduct::ProductItem>& items = product->InventoryItems();
    // The test for an empty list guards front(), because AddProduct keeps a character product
    // without items after logging the error.
    return !items.empty() && !CharacterUnLocks::GetIsUnlocked(
                                 CharacterDefines::GetCharacterTypeFromString(items.front().InventoryId()));
}

} // namespace Zephrun
