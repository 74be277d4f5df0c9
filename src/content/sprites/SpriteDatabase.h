#pragma once

#include "content/sprites/DurableSprite.h"
#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// The catalogue of companion sprites, gathered from the objects below it. Lists are in scene order, with the
// durable sprites first. A missing database is treated like an empty one.
class SpriteDatabase : public MonoSingleton<SpriteDatabase> {
    REFLECTED
public:
    using Definitions = std::vector<SpriteDefinition>;
    static constexpr int32_t AnyRank = -1;

    bool IsLoaded() const { return m_isLoaded; }

    // --- Single sprites. These also find disabled sprites, and return null or false for unknown ones. ---

    static Sprite* GetSprite(const SpriteDefinition& definition);
    static DurableSprite* GetDurableSprite(const SpriteDefinition& definition);
    static ConsumableSprite* GetConsumableSprite(const SpriteDefinition& definition);
    static Sprite* GetSpriteByUniqueId(int32_t id);
    static bool IsSpriteEnabledInGame(const SpriteDefinition& definition);
    static bool IsFTUESprite(const SpriteDefinition& definition);
    // These return the empty definition if no sprite of the type is marked for the tutorial.
    static SpriteDefinition GetDurableFTUESprite();
    static SpriteDefinition GetCosumeableFTUESprite();

    // --- The enabled sprites ---

    static Definitions GetAllEnabledSprites();
    static Definitions GetAllEnabledDurableSprites();
    static Definitions GetEnabledDurableSpritesInDatabase() { return GetAllEnabledDurableSprites(); }
    // A negative filter matches every rank.
    static Definitions GetEnabledConsumeableSpritesInDatabase(int32_t rankFilter);

    // --- The sell prices of sprites that have none of their own ---

    static int32_t GetDefaultDurableSpritePrice(DurableSprite::Level level);
    static int32_t GetDefaultConsumeableSpritePrice(int32_t rank);

protected:
    void OnCreate() override;

private:
    static std::span<const Ref<DurableSprite>> DurableSprites();
    static std::span<const Ref<ConsumableSprite>> ConsumableSprites();

    bool m_isLoaded = false;
    std::vector<Ref<DurableSprite>> m_durableSprites;
    std::vector<Ref<ConsumableSprite>> m_consumableSprites;
};

} // namespace Zephrun
