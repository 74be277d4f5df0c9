/*
 * Builds the events for upgraded, used and granted sprites and for upgraded characters. The
 * operations gather their own values, then pass one event through helpers that append the sprite,
 * the price paid or the sprites spent, and the player's progress, before
 * SendTelemetryEventInternal queues or sends it. Levels, totals and inventory are read at the
 * moment of the call, so the caller's timing decides whether they show the state before or after a
 * change.
 */
#include "analytics/Telemetry.h"

#include "content/sprites/DurableSpriteInstance.h"
#include "profile/PlayerState.h"
#include "profile/SpriteInventory.h"
#include "profile/characters/CharacterAbilityLevels.h"
#include "server/ServerDispatchEvents.h"
#include "shell/flow/GameFlow.h"
#include "store/catalogue/VendorProduct.h"
#include "store/events/Event.h"

// What happens to the player's sprites and characters.
namespace Zephrun {
namespace {

// The name of a sprite's type in the events.
std::string_view SpriteKind(const SpriteInstance& sprite) {
    switch (sprite.Type()) {
    case SpriteDefines::SpriteType::Consumable:
        return "Consumable";
    case SpriteDefines::SpriteType::Durable:
        return "Durable";
    default:
        return "";
    }
}

void AddSprite(TelemetryEvent& event, const SpriteInstance& sprite) {
    event.AddParameter("SpriteType", SpriteKind(sprite));
    event.AddParameter("SpriteName", sprite.Parent().Name());
    // Abstract levels count from 0 and the events from 1, so a sprite at abstract level 0 is
    // reported as level 1.
    event.AddParameter("SpriteLevel", sprite.GetAbstractLevel() + 1);
}

// A character whose level is above one of these has been through that evolution.
struct EvolveLevels {
    // No int32_t is greater than this, so without CharacterAbilityLevels the tests for an
    // evolution fail instead of counting one too early.
    static constexpr int32_t Unreachable = std::numeric_limits<int32_t>::max();

    EvolveLevels() {
        if (const CharacterAbilityLevels* levels = CharacterAbilityLevels::Instance()) {
            First = levels->firstAbilityLockedLevel;
            Second = levels->secondAbilityLockedLevel;
        }
    }

    int32_t First = Unreachable;
    int32_t Second = Unreachable;
};

// A grant is priced like the first upgrade.
void AddUpgradePrice(TelemetryEvent& event, const Vendor::VendorContext* context) {
    // Keeps its default values when there is no context, no product or no cost entry. Both keys
    // are written all the same.
    VendorProduct::ProductCost price;
    const VendorProduct* product = context ? Vendor::GetProduct(context->ProductID) : nullptr;
    if (product && product->GetCostIndexCount() > 0) {
        // The cast yields null for a context that is not a purchase, and cost index 0 is used
        // then. The count test above ensures that there is at least one entry.
        const auto* purchase = dynamic_cast<const Vendor::PurchaseContext*>(context);
        price = purchase ? product->CalculateCost(*purchase) : product->CalculateCost(0);
    }
    event.AddParameter("CurrencyUsed", price.m_type);
    event.AddParameter("QuantityUsed", price.m_cost);
}

void AddUsedSprites(TelemetryEvent& event, std::span<const std::shared_ptr<SpriteInstance>> sprites) {
    std::string names, levels;
    for (const std::shared_ptr<SpriteInstance>& sprite : sprites) {
        if (!sprite) continue;
        // Chosen once, before either list grows, so that names and levels stay in step: sprites A
        // and B at abstract levels 2 and 0 give "A|B" and "3|1".
        const std::string_view separator = names.empty() ? "" : "|";
        names.append(separator).append(sprite->Parent().Name());
        levels.append(separator).append(ToText(sprite->GetAbstractLevel() + 1));
    }
    event.AddParameter("CurrencyUsed", "Sprites");
    event.AddParameter("QuantityUsed", sprites.size());
    event.AddParameter("SpritesUsed", names);
    event.AddParameter("SpritesLevelUsed", levels);
}

} // namespace

// Writes its keys even when a manager is missing, unlike AddProgress, which leaves them out. The
// numbers go through ToText because both branches of a conditional need a common type, and the
// other branch is text.
void Telemetry::AddProgressAndLocation(TelemetryEvent& event) {
    using enum PlayerStats::Stat;
    constexpr std::pair<std::string_view, PlayerStats::Stat> totals[] = {
        {"PlaysTotal", NumberOfRuns_TotalProfile},
        {"MissionsCompletedTotal", MissionsCompleted_TotalProfile},
        {"RunDistanceTotal", DistanceRun_TotalProfile},
        {"RunDurationTotal", TimeRun_TotalProfile},
    };
    const PlayerState* profile = PlayerState::Instance();
    event.AddParameter("XP", profile ? ToText(profile->XP) : "");
    for (const auto& [key, total] : totals)
        event.AddParameter(key, PlayerStats::NotNull() ? ToText(PlayerStats::GetStat(total)) : "");
    event.AddParameter("CurrentLeague",
                       ServerDispatchEvents::NotNull() ? ToText(ServerDispatchEvents::PlayerRank()) : "");
    event.AddParameter("Location", GetSceneLocationForMetrics());
}

// --- Upgrades ---

void Telemetry::A9_SpriteUpgrade(const DurableSpriteInstance& sprite,
                                 const Vendor::VendorContext* vendorContext,
                                 std::span<const std::shared_ptr<SpriteInstance>> spritesUsed) {
    // The totals cover the durable sprites of the whole inventory, not just the upgraded one.
    // Abstract levels start at 0, so their sum serves as the number of upgrades: sprites at 3 and
    // 0 add up to 3.
    int32_t upgrades = 0;
    int32_t evolutions = 0;
    for (int32_t index = 0; index < SpriteInventory::GetNumSprites(); ++index) {
        const DurableSpriteInstance* owned = SpriteInventory::GetSpriteAsDurable(index);
        if (!owned) continue;
        upgrades += owned->GetAbstractLevel();
        // The adult test comes first so that the higher stage wins: an adult adds 2, a sprite that
        // has evolved but is not adult adds 1.
        evolutions += owned->IsAdult(false) ? 2 : owned->HasEvolved() ? 1 : 0;
    }

    TelemetryEvent event("ItemUpgrade");
    event.AddParameter("ActionType", sprite.EvolvedLastLevel() ? "Evolve" : "Upgrade");
    event.AddParameter("ItemType", "Durable Sprite");
    event.AddParameter("ItemID", sprite.Parent().Name());
    event.AddParameter("UpgradeLevel", sprite.GetAbstractLevel() + 1);
    event.AddParameter("SpriteUpgradesTotal", upgrades);
    event.AddParameter("SpriteEvolvesTotal", evolutions);
    // Both helpers write CurrencyUsed and QuantityUsed, so just one of them may run. Spent sprites
    // take precedence, and vendorContext is then ignored.
    if (spritesUsed.empty())
        AddUpgradePrice(event, vendorContext);
    else
        AddUsedSprites(event, spritesUsed);
    AddProgressAndLocation(event);
    SendTelemetryEventInternal(std::move(event));
}

void Telemetry::A9_CharacterUpgrade(const Vendor::VendorContext& vendorContext) {
    // Null when the metadata holds something other than a character, in which case None is
    // reported as the item.
    const auto* metadata = std::get_if<Character>(&vendorContext.Metadata);
    const Character character = metadata ? *metadata : Character::None;
    const EvolveLevels evolve;
    const PlayerState* profile = PlayerState::Instance();
    int32_t level = 0;
    int32_t upgrades = 0;
    int32_t evolutions = 0;
    // Without a profile the loop does not run, and level and upgrades stay 0. With one, it sums
    // the levels of the characters and picks out that of the upgraded one on the way.
    for (std::size_t type = 0; profile && type < CharacterDefines::TypeCount; ++type) {
        const int32_t reached = profile->GetCharacterState(static_cast<Character>(type));
        if (static_cast<Character>(type) == character) level = reached;
        upgrades += reached;
        evolutions += reached > evolve.Second ? 2 : 0;
    }
    // True just at the first level above a threshold, so later upgrades are not reported as the
    // same evolution again. With First at 10 and Second at 20, level 11 gives "Evolve" and level
    // 12 "Upgrade". The profile must already hold the new level when this runs.
    const bool hasEvolved = level - 1 == evolve.First || level - 1 == evolve.Second;

    TelemetryEvent event("ItemUpgrade");
    event.AddParameter("ActionType", hasEvolved ? "Evolve" : "Upgrade");
    event.AddParameter("ItemType", "Character");
    event.AddParameter("ItemID", character);
    event.AddParameter("UpgradeLevel", level);
    event.AddParameter("CharacterUpgradesTotal", upgrades);
    event.AddParameter("CharacturEvolvesTotal", evolutions); // the established spelling
    AddUpgradePrice(event, &vendorContext);
    AddProgressAndLocation(event);
    SendTelemetryEventInternal(std::move(event));
}

// --- Sprites ---

void Telemetry::A10_SpriteUsed(const SpriteInstance& sprite, A10_SpriteUsedType type,
                               const Vendor::VendorContext* context) {
    std::string_view targetType;
    std::string targetItem;
    // Set in the Evolve case alone. The other two cases pass on an empty optional.
    std::optional<int32_t> targetLevel;
    switch (type) {
    case A10_SpriteUsedType::Run:
        targetType = "Run";
        // An event run is named by its event's title, other runs by their type. The target stays
        // empty if GetRunEvent gives null.
        if (GetRunType() != RunType::Event)
            targetItem = EnumName(GetRunType());
        else if (const Event* event = GetRunEvent())
            targetItem = event->Title();
        break;
    // The braces are required: the jump to a later case label may not pass initialised variables
    // of the same scope.
    case A10_SpriteUsedType::Evolve: {
        const EvolveLevels evolve;
        const int32_t level = sprite.GetAbstractLevel();
        targetType = "Sprite Evolve";
        targetItem = sprite.Parent().Name();
        targetLevel = level > evolve.Second ? 2 : level > evolve.First ? 1 : 0;
        break;
    }
    case A10_SpriteUsedType::Currency:
        targetType = "Currency";
        if (context) targetItem = context->ProductID;
        break;
    }

    TelemetryEvent event("SpriteUsed");
    AddSprite(event, sprite);
    event.AddParameter("QuantityUsed", 1);
    event.AddParameter("SpriteConsumed", sprite.Type() == SpriteDefines::SpriteType::Consumable ? 1 : 0);
    event.AddParameter("TargetType", targetType);
    event.AddParameter("TargetItem", targetItem);
    event.AddParameter("TargetLevel", targetLevel);
    AddProgressAndLocation(event);
    // Read as the inventory stands now, so whether the used sprite still counts depends on whether
    // it has been removed yet.
    event.AddParameter("SpriteInventoryState", SpriteInventoryState());
    SendTelemetryEventInternal(std::move(event));
}

// SpriteInventoryState includes the new sprite only if the inventory already holds it when this
// runs.
void Telemetry::A19_SpriteGranted(const SpriteInstance& sprite, std::string_view benefitSource) {
    TelemetryEvent event("SpriteGranted");
    AddSprite(event, sprite);
    AddProgressAndLocation(event);
    event.AddParameter("SpriteInventoryState", SpriteInventoryState());
    event.AddParameter("Source", benefitSource);
    SendTelemetryEventInternal(std::move(event));
}

} // namespace Zephrun
