/*
 * Builds the sprite catalogue once, in OnCreate, and answers static queries from it. Indexing
 * gives each sprite its definition, which the lookups then compare, so a query made before
 * OnCreate has run finds no sprites. The queries go through DurableSprites and ConsumableSprites,
 * where a missing database becomes an empty span, and search linearly in list order.
 */
#include "content/sprites/SpriteDatabase.h"

#include "content/sprites/SpriteData.h"

namespace Zephrun {
namespace {

// Inactive objects are included, so a sprite need not be active in the scene to be in the
// catalogue. The key is the type plus the object's name: renaming the object changes the key, and
// a saved definition with the old name no longer matches.
template <class T>
std::vector<Ref<T>> IndexSprites(const Object& root, SpriteDefines::SpriteType type) {
    std::vector<Ref<T>> sprites;
    for (T* sprite : root.GetAllInSubtree<T>(Object::Include::Inactive)) {
        sprite->Initialise(SpriteDefinition::Create(type, sprite->Owner().Name()));
        sprites.emplace_back(sprite);
    }
    return sprites;
}

// Returns the first match, so among duplicates the earlier one in the list wins. The getter can be
// a member of Sprite, since std::invoke also accepts objects of a derived class.
template <class T, class Getter, class Wanted>
T* FindSpriteWith(std::span<const Ref<T>> sprites, Getter getter, const Wanted& wanted) {
    for (const Ref<T>& sprite : sprites) {
        if (std::invoke(getter, *sprite) == wanted) return sprite.Get();
    }
    return nullptr;
}

template <class T>
SpriteDefinition FindTutorialSprite(std::span<const Ref<T>> sprites) {
    const Sprite* sprite = FindSpriteWith(sprites, &Sprite::GetIsFTUESprite, true);
    return sprite ? sprite->Definition() : SpriteDefinition::CreateEmpty();
}

const SpriteSellPrices* DefaultSellPrices() {
    const SpriteDatabase* database = SpriteDatabase::Instance();
    return database ? database->Get<SpriteSellPrices>() : nullptr;
}

} // namespace

DESCRIBE(SpriteDatabase, MonoSingleton<SpriteDatabase>)

void SpriteDatabase::OnCreate() {
    // The singleton's own set-up runs first, and m_isLoaded is set last, when both lists are
    // complete.
    MonoSingleton::OnCreate();
    m_durableSprites = IndexSprites<DurableSprite>(Owner(), SpriteDefines::SpriteType::Durable);
    m_consumableSprites = IndexSprites<ConsumableSprite>(Owner(), SpriteDefines::SpriteType::Consumable);
    m_isLoaded = true;
}

// The span points into the instance's vector, so it must not be kept longer than the database
// lives.
std::span<const Ref<DurableSprite>> SpriteDatabase::DurableSprites() {
    if (IsNull()) return {};
    return Instance()->m_durableSprites;
}

std::span<const Ref<ConsumableSprite>> SpriteDatabase::ConsumableSprites() {
    if (IsNull()) return {};
    return Instance()->m_consumableSprites;
}

// --- Single sprites ---

Sprite* SpriteDatabase::GetSprite(const SpriteDefinition& definition) {
    // The definition includes the type, so at most one of the two lookups can match. An empty
    // definition matches neither, as indexed sprites have the type Durable or Consumable.
    if (Sprite* sprite = GetDurableSprite(definition)) return sprite;
    return GetConsumableSprite(definition);
}

DurableSprite* SpriteDatabase::GetDurableSprite(const SpriteDefinition& definition) {
    return FindSpriteWith(DurableSprites(), &Sprite::Definition, definition);
}

ConsumableSprite* SpriteDatabase::GetConsumableSprite(const SpriteDefinition& definition) {
    return FindSpriteWith(ConsumableSprites(), &Sprite::Definition, definition);
}

// An id carries no type, so if a durable and a consumable sprite share one, the durable sprite is
// returned.
Sprite* SpriteDatabase::GetSpriteByUniqueId(int32_t id) {
    if (Sprite* sprite = FindSpriteWith(DurableSprites(), &Sprite::UniqueId, id)) return sprite;
    return FindSpriteWith(ConsumableSprites(), &Sprite::UniqueId, id);
}

bool SpriteDatabase::IsSpriteEnabledInGame(const SpriteDefinition& definition) {
    const Sprite* sprite = GetSprite(definition);
    return sprite && sprite->GetIsEnabledInGame();
}

bool SpriteDatabase::IsFTUESprite(const SpriteDefinition& definition) {
    const Sprite* sprite = GetSprite(definition);
    return sprite && sprite->GetIsFTUESprite();
}

SpriteDefinition SpriteDatabase::GetDurableFTUESprite() { return FindTutorialSprite(DurableSprites()); }
SpriteDefinition SpriteDatabase::GetCosumeableFTUESprite() { return FindTutorialSprite(ConsumableSprites()); }

// --- The enabled sprites ---

SpriteDatabase::Definitions SpriteDatabase::GetAllEnabledSprites() {
    Definitions enabled = GetAllEnabledDurableSprites();
    std::ranges::move(GetEnabledConsumeableSpritesInDatabase(AnyRank), std::back_inserter(enabled));
    return enabled;
}

SpriteDatabase::Definitions SpriteDatabase::GetAllEnabledDurableSprites() {
    Definitions enabled;
    for (const Ref<DurableSprite>& sprite : DurableSprites()) {
        if (sprite->GetIsEnabledInGame()) enabled.push_back(sprite->Definition());
    }
    return enabled;
}

SpriteDatabase::Definitions SpriteDatabase::GetEnabledConsumeableSpritesInDatabase(int32_t rankFilter) {
    Definitions enabled;
    for (const Ref<ConsumableSprite>& sprite : ConsumableSprites()) {
        // Rank 0 is a real rank, so the test for "no filter" is below zero: a filter of 0 keeps
        // rank 0 alone, while AnyRank skips the comparison.
        if (sprite->GetIsEnabledInGame() && (rankFilter < 0 || sprite->Rank() == rankFilter))
            enabled.push_back(sprite->Definition());
    }
    return enabled;
}

// --- Sell prices ---

int32_t SpriteDatabase::GetDefaultDurableSpritePrice(DurableSprite::Level level) {
    // Null both without a database and when its object has no SpriteSellPrices; either way the
    // price is 0.
    const SpriteSellPrices* prices = DefaultSellPrices();
    return prices ? prices->GetDurableSellPrice(level) : 0;
}

int32_t SpriteDatabase::GetDefaultConsumeableSpritePrice(int32_t rank) {
    const SpriteSellPrices* prices = DefaultSellPrices();
    return prices ? prices->GetConsumableSellPrice(rank) : 0;
}

} // namespace Zephrun
