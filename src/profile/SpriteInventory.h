#pragma once

#include "content/sprites/SpriteBehaviours.h"
#include "core/systems/MonoSingleton.h"
#include "profile/PlayerState.h"

namespace Zephrun {

class DurableSpriteInstance;
struct DurableSpriteData;
class PlayerStateWriter;

// The companion sprites that the player owns, the three that are equipped, and those that came along on the
// run. Every change is mirrored into the profile. The screens enforce the number of places and the rules for
// equipping. A missing inventory reads as an empty one.
class SpriteInventory : public MonoSingleton<SpriteInventory> {
    REFLECTED
public:
    static constexpr int32_t NoIndex = -1;

    // --- Changes ---

    // Returns false for null.
    static bool Add(std::shared_ptr<SpriteInstance> instance, PlayerStateWriter& writer);
    // Also unequips the sprite. An index outside the inventory changes nothing.
    void Remove(int32_t index, PlayerStateWriter& writer);
    void ClearInventory(PlayerStateWriter& writer);
    // Each slot holds an inventory index or NoIndex.
    void SetSpriteSlots(std::span<const int32_t> slots, PlayerStateWriter& writer) const;

    // The places of the inventory, not the three equip slots.
    static void UnlockSlots(int32_t count, PlayerStateWriter& writer);
    static int32_t NumUnlockedSlots();
    int32_t NumInitialUnlockedSlots() const { return m_numInitialUnlockedSlots; }

    // --- The owned sprites. These return null or NoIndex if there is no match. ---

    static int32_t GetNumSprites() { return static_cast<int32_t>(Sprites().size()); }
    static SpriteInstance* GetSprite(int32_t index);
    static DurableSpriteInstance* GetSpriteAsDurable(int32_t index);
    static ConsumableSpriteInstance* GetSpriteAsConsumable(int32_t index);
    static SpriteInstance* GetSpriteInSlot(int32_t slot);
    static int32_t FindSprite(const SpriteInstance* instance);
    static int32_t FindFirstIndexOf(const SpriteDefinition& definition);
    static bool Contains(const SpriteDefinition& definition) {
        return FindFirstIndexOf(definition) != NoIndex;
    }

    // --- Creation. These return null if the database has no match, and add nothing to the inventory. ---

    using NewSprite = std::shared_ptr<SpriteInstance>;
    // A consumable sprite ignores the packed state. For a durable one it is the level.
    static NewSprite CreateSpriteInstance(const SpriteDefinition& definition, int32_t packedState = 0);
    // Only for durable sprites.
    static NewSprite CreateSpriteInstance(const SpriteDefinition& definition, const DurableSpriteData& data);
    static NewSprite CreateRandomSpriteInstance();
    static NewSprite CreateRandomDurableSpriteInstance();
    static NewSprite CreateRandomDurableSpriteInstance(DurableSprite::Level level);
    static NewSprite CreateRandomConsumableSpriteInstance();
    // A negative rank means any rank.
    static NewSprite CreateRandomConsumableSpriteInstance(int32_t rank);
    // Draws by drop rate. An empty list gives the empty definition.
    static SpriteDefinition SelectRandomSpriteFromList(std::span<const SpriteDefinition> sprites);

    // --- The odds of CreateRandomSpriteInstance() ---

    struct Chance {
        SpriteDefinition Sprite;
        float Share; // of all draws, from 0 to 1
    };
    // Grouped by type and rank.
    static std::vector<Chance> GetRandomSpriteChances();
    // The share of each level among the durable sprites.
    static std::vector<float> GetRandomDurableLevelChances();

    // --- The sprites of the run, from "ResetRunning" until that of the next run ---

    // Also returns a sprite that has been used up since the start.
    static SpriteInstance* GetRunningSpriteInSlot(int32_t slot);

    // Returns the behaviour of the run's first sprite that has exactly this class, and sets `instance` to
    // that sprite. Both are null if there is no such sprite.
    template <class Behaviour>
    static Behaviour* GetEquippedBehaviour(SpriteInstance*& instance) {
        instance = FindRunningSprite(Behaviour::s_class);
        return instance ? static_cast<Behaviour*>(instance->Behaviour()) : nullptr;
    }

    // Returns the equipped sprite's factor at its current level, or `neutral` without such a sprite:
    //     GetEquippedFactor(&ComboWindowBehaviour::GetExtraDuration, 0.0f)
    template <class Behaviour, class T>
    static T GetEquippedFactor(T (Behaviour::*factor)(const SpriteInstance*, bool) const, T neutral) {
        SpriteInstance* instance;
        const Behaviour* behaviour = GetEquippedBehaviour<Behaviour>(instance);
        return behaviour ? (behaviour->*factor)(instance, false) : neutral;
    }

    // Switches the effect of the equipped sprite that has this behaviour, if there is one.
    template <class Behaviour>
    static void SetEffectActive(bool active) {
        if (SpriteInstance* instance = FindRunningSprite(Behaviour::s_class))
            instance->SetEffectActive(active);
    }

protected:
    void OnStart() override;

private:
    using Slots = std::array<int32_t, SpriteDefines::MaxLoadedSprites>;

    void Event_PlayerStateCreated(PlayerStateWriter& writer);
    void Event_PlayerStateLoadComplete(const PlayerState& state);
    void Event_ResetRunning();
    void Event_StartRunning();
    void ListRunningSprites();

    static std::span<const std::shared_ptr<SpriteInstance>> Sprites();
    static SpriteInstance* FindRunningSprite(const ClassInfo& behaviour);
    static Slots SlotsOf(const PlayerState& state);
    static void OnSpriteInstanceChanged(PlayerStateWriter& writer);
    void Append(std::shared_ptr<SpriteInstance> instance);

    int32_t m_numInitialUnlockedSlots = 8;
    // The weights of random draws. The lists are indexed by rank and by level.
    std::vector<float> m_ConsumeableSpriteRankProbabilities{70, 25, 5};
    float m_ConsumeableSpriteProbability = 60;
    float m_DurableSpriteProbability = 40;
    std::vector<float> m_DurableSpriteLevelProbabilities =
        std::vector<float>(static_cast<std::size_t>(DurableSprite::Level::LevelMax));

    std::vector<std::shared_ptr<SpriteInstance>> m_sprites;
    // Those that the catalogue does not have, because a newer version of the game has stored them. The
    // profile lists them after the others, and so do the indices of its slots.
    std::vector<PackedSpriteState> m_unknownSprites;
    std::array<std::shared_ptr<SpriteInstance>, SpriteDefines::MaxLoadedSprites> m_runningSprites; // by slot
};

} // namespace Zephrun
