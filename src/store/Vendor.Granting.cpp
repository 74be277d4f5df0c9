#include "store/Vendor.h"

#include "analytics/Telemetry.h"
#include "analytics/TrackingEvent.h"
#include "content/sprites/SpriteDatabase.h"
#include "core/log/PQOutput.h"
#include "platform/objects/Random.h"
#include "platform/text/Unicode.h"
#include "profile/PlayerStateRanges.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "profile/characters/CharacterUnLocks.h"
#include "profile/prizes/PrizeBoxManager.h"
#include "store/catalogue/VendorProduct.h"
#include "store/offers/TargettedOfferManager.h"
#include "store/vip/VipManager.h"

namespace Zephrun {
namespace {

// One grant of a product, carried out item by item.
struct ProductGrant {
    using Items = Vendor::ProductItems;
    using Names = Vendor::ProductNames;

    // As the quantity of a sprite product, this asks for a random level or rank.
    static constexpr int32_t AnyLevel = -1;
    static constexpr int32_t RandomLevelCount = 14;

    void Provide(const VendorProduct::ProductItem& item) const;
    void UnlockCharacter(std::string_view name) const;
    std::shared_ptr<SpriteInstance> MakeSpecificSprite() const;
    std::shared_ptr<SpriteInstance> MakeSprite() const;
    void AddSprite(const std::shared_ptr<SpriteInstance>& sprite) const;

    const VendorProduct& Product;
    int32_t Quantity;
    Vendor::VendorContext* Context; // null for a payment that no purchase is waiting for
    PlayerStateWriter& Writer;
    ProvideContentSource Source;
    std::string_view BenefitSource;
};

void ProductGrant::Provide(const VendorProduct::ProductItem& item) const {
    const std::string& id = item.InventoryId();
    PlayerState::EditablePlayerState& profile = Writer.PlayerState;
    const PlayerState& owned = profile.Instance();
    // A grant never takes anything away, and stops where the balance would leave its range.
    const auto amountFor = [&](int32_t balance) {
        const int32_t room =
            PlayerStateRanges::MaxCount - std::clamp(balance, 0, PlayerStateRanges::MaxCount);
        return static_cast<int32_t>(std::clamp<int64_t>(int64_t{Quantity} * item.Quantity(), 0, room));
    };

    if (Product.Category() == VendorProduct::ProductCategory::Character)
        UnlockCharacter(id);
    else if (id == Items::KorrinRingsItemName && Source == ProvideContentSource::Purchase)
        profile.AddPurchasedKorrinRings(amountFor(owned.KorrinRings()));
    else if (id == Items::KorrinRingsItemName)
        profile.AddFreeKorrinRings(amountFor(owned.KorrinRings()));
    else if (id == Items::GoldRingsItemName)
        profile.AddRings(amountFor(owned.Rings));
    else if (id == Items::SpecificSpriteItemName)
        AddSprite(MakeSpecificSprite());
    else if (id == Items::SpriteItemName)
        AddSprite(MakeSprite());
    else if (id == Items::VIPModeItemName)
        VipManager::PurchaseVipMode(amountFor(0), Writer);
    else if (id == Items::TicketsItemName)
        profile.AddTickets(amountFor(owned.Tickets));
    else if (id == Items::PrizeBoxItemName)
        PrizeBoxManager::AwardPrizeBox(Product.ProductID(), Writer, Quantity, false);
    else if (id == Items::XPItemName)
        profile.AddXP(amountFor(owned.XP));
    else
        profile.AddToInventory(id, amountFor(owned.GetInventoryCount(id)));
}

void ProductGrant::UnlockCharacter(std::string_view name) const {
    const CharacterDefines::Type character = CharacterDefines::GetCharacterTypeFromString(name);
    if (Context) Context->Metadata = character;
    CharacterUnLocks::UnLock(character, Writer);
}

std::shared_ptr<SpriteInstance> ProductGrant::MakeSpecificSprite() const {
    const Sprite* sprite = SpriteDatabase::GetSpriteByUniqueId(Quantity);
    return sprite ? SpriteInventory::CreateSpriteInstance(sprite->Definition()) : nullptr;
}

std::shared_ptr<SpriteInstance> ProductGrant::MakeSprite() const {
    const auto* prepared =
        Context ? std::get_if<std::shared_ptr<SpriteInstance>>(&Context->Metadata) : nullptr;
    if (prepared && *prepared) return *prepared;
    if (Product.ProductID() == Names::DurableSpriteProductName) {
        const int32_t level = Quantity == AnyLevel ? Random::Range(0, RandomLevelCount) : Quantity;
        return SpriteInventory::CreateRandomDurableSpriteInstance(DurableSprite::ClampLevel(level));
    }
    if (Product.ProductID() == Names::ConsumeableProductName) {
        return Quantity == AnyLevel ? SpriteInventory::CreateRandomConsumableSpriteInstance()
                                    : SpriteInventory::CreateRandomConsumableSpriteInstance(Quantity);
    }
    return SpriteInventory::CreateRandomSpriteInstance();
}

void ProductGrant::AddSprite(const std::shared_ptr<SpriteInstance>& sprite) const {
    if (!sprite) return;
    Telemetry::A19_SpriteGranted(*sprite, BenefitSource);
    VendorProduct::ProductCost price{VendorProduct::ProductCost::Type::KorrinRings, 0};
    if (const auto* purchase = dynamic_cast<const Vendor::PurchaseContext*>(Context))
        price = Product.CalculateCost(*purchase);
    TrackingEvent::Send("zr_gacha", {{"af_content_type", ToLower(EnumName(sprite->Type()))},
                                     {"af_content_id", ToLower(sprite->Parent().Name())},
                                     {"af_price", ToText(price.m_cost)},
                                     {"af_currency", ToLower(EnumName(price.m_type))}});
    if (Context) Context->Metadata = sprite;
    SpriteInventory::Add(sprite, Writer);
}

} // namespace

bool Vendor::ProvideContent(const VendorProduct& product, int32_t quantity, VendorContext* context,
                            PlayerStateWriter& writer, ProvideContentSource source,
                            const OnPurchaseComplete& callback, std::string_view benefitSource) {
    const ProductGrant grant{product, quantity, context, writer, source, benefitSource};
    for (const VendorProduct::ProductItem& item : product.InventoryItems()) grant.Provide(item);
    // Recorded here, because a payment may end after the offer's dialog has been forgotten.
    if (source == ProvideContentSource::Purchase)
        TargettedOfferManager::RecordPurchase(product.ProductID(), writer);

    // A prize box reports each of its prizes instead.
    if (product.Category() != VendorProduct::ProductCategory::PrizeBox)
        Telemetry::A2_BenefitGranted(product, quantity, context, source, benefitSource);
    if (product.ProductID() == ProductNames::TurboCharge) {
        TrackingEvent::Send("zr_spin", {{"af_content_type", ToLower(EnumName(product.Category()))},
                                        {"af_content_id", ToLower(product.ProductID())}});
    }
    return !callback || callback(true, &writer, context);
}

bool Vendor::RewardContent(RewardContext& context, PlayerStateWriter& writer,
                           const OnPurchaseComplete& callback, std::string_view benefitSource) {
    if (const VendorProduct* product = GetProduct(context.ProductID)) {
        return ProvideContent(*product, context.Quantity, &context, writer, ProvideContentSource::Reward,
                              callback, benefitSource);
    }
    if (NotNull() && Instance()->IsLoaded())
        PQOutput::LogError(
            Format("Cannot grant \"{0}\": the catalogue has no such product", context.ProductID));
    return false;
}

} // namespace Zephrun
