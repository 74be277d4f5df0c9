#include "profile/SpriteInventory.h"

#include "content/sprites/DurableSpriteInstance.h"
#include "core/events/PQEventDispatch.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"

namespace Zephrun {

DESCRIBE(SpriteInventory, MonoSingleton<SpriteInventory>, m_numInitialUnlockedSlots,
         m_ConsumeableSpriteRankProbabilities, m_ConsumeableSpriteProbability, m_DurableSpriteProbability,
         m_DurableSpriteLevelProbabilities, Event_PlayerStateCreated, Event_PlayerStateLoadComplete,
         Event_ResetRunning, Event_StartRunning)

void SpriteInventory::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateCreated, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
    PQEventDispatch::RegisterInterest(EventNames::ResetRunning, this);
    // The other handlers still see the consumable sprites in their slots.
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this, PQEventDispatch::Priority::Lowest);
}

// --- The profile ---

void SpriteInventory::Event_PlayerStateCreated(PlayerStateWriter& writer) {
    writer.PlayerState.SetNumUnlockedSpriteInventorySlots(m_numInitialUnlockedSlots);
    ClearInventory(writer);
}

// If a damaged save has one sprite in several slots, it stays in the first of them.
void SpriteInventory::Event_PlayerStateLoadComplete(const PlayerState& state) {
    m_sprites.clear();
    m_unknownSprites.clear();
    const std::vector<PackedSpriteState>& stored = state.SpriteInventoryState;
    std::vector<int32_t> newIndices(stored.size(), NoIndex);
    for (std::size_t i = 0; i < stored.size(); ++i) {
        NewSprite instance = CreateSpriteInstance(stored[i].Sprite, stored[i].PackedData);
        if (!instance) continue;
        newIndices[i] = GetNumSprites();
        Append(std::move(instance));
    }
    for (std::size_t i = 0; i < stored.size(); ++i) {
        if (newIndices[i] != NoIndex || !stored[i].Sprite.IsValid()) continue;
        newIndices[i] = GetNumSprites() + static_cast<int32_t>(m_unknownSprites.size());
        m_unknownSprites.push_back(stored[i]);
    }
    Slots slots = SlotsOf(state);
    for (int32_t& index : slots) {
        const bool isStored = index >= 0 && index < std::ssize(newIndices);
        index = isStored ? std::exchange(newIndices[index], NoIndex) : NoIndex;
    }
    if (slots != SlotsOf(state))
        NonCriticalPlayerStateWriter().PlayerState.SetSpriteInventory(m_sprites, slots, m_unknownSprites);
}

SpriteInventory::Slots SpriteInventory::SlotsOf(const PlayerState& state) {
    Slots slots;
    for (int32_t slot = 0; slot < std::ssize(slots); ++slot)
        slots[slot] = state.GetSpriteInventoryIndexInSlot(slot);
    return slots;
}

// --- Changes ---

bool SpriteInventory::Add(std::shared_ptr<SpriteInstance> instance, PlayerStateWriter& writer) {
    if (!instance || IsNull()) return false;
    // A grant with several sprite items repeats its first sprite. Two places must not share one level.
    if (FindSprite(instance.get()) != NoIndex)
        instance = CreateSpriteInstance(instance->Parent().Definition(), instance->PackData());
    Slots slots = SlotsOf(*PlayerState::Instance());
    for (int32_t& index : slots) index += index >= GetNumSprites(); // the unknown sprites move up
    Instance()->Append(std::move(instance));
    Instance()->SetSpriteSlots(slots, writer);
    return true;
}

void SpriteInventory::Append(std::shared_ptr<SpriteInstance> instance) {
    instance->OnChangedFunc = OnSpriteInstanceChanged;
    m_sprites.push_back(std::move(instance));
}

void SpriteInventory::OnSpriteInstanceChanged(PlayerStateWriter& writer) {
    Instance()->SetSpriteSlots(SlotsOf(*PlayerState::Instance()), writer);
}

void SpriteInventory::Remove(int32_t index, PlayerStateWriter& writer) {
    SpriteInstance* sprite = GetSprite(index);
    if (!sprite) return;
    Slots slots = SlotsOf(*PlayerState::Instance());
    for (int32_t& equipped : slots) {
        if (equipped == index)
            equipped = NoIndex;
        else if (equipped > index)
            --equipped;
    }
    sprite->OnChangedFunc = nullptr;
    m_sprites.erase(m_sprites.begin() + index);
    SetSpriteSlots(slots, writer);
}

void SpriteInventory::ClearInventory(PlayerStateWriter& writer) {
    m_sprites.clear();
    m_unknownSprites.clear();
    SetSpriteSlots(Slots{NoIndex, NoIndex, NoIndex}, writer);
}

void SpriteInventory::SetSpriteSlots(std::span<const int32_t> slots, PlayerStateWriter& writer) const {
    writer.PlayerState.SetSpriteInventory(m_sprites, slots, m_unknownSprites);
}

void SpriteInventory::UnlockSlots(int32_t count, PlayerStateWriter& writer) {
    writer.PlayerState.UnlockSpriteInventorySlots(count);
}

int32_t SpriteInventory::NumUnlockedSlots() {
    const PlayerState* profile = PlayerState::Instance();
    return profile ? profile->NumUnlockedSpriteInventorySlots : 0;
}

// --- The owned sprites ---

std::span<const std::shared_ptr<SpriteInstance>> SpriteInventory::Sprites() {
    if (IsNull()) return {};
    return Instance()->m_sprites;
}

SpriteInstance* SpriteInventory::GetSprite(int32_t index) {
    return index >= 0 && index < GetNumSprites() ? Sprites()[index].get() : nullptr;
}

DurableSpriteInstance* SpriteInventory::GetSpriteAsDurable(int32_t index) {
    return dynamic_cast<DurableSpriteInstance*>(GetSprite(index));
}

ConsumableSpriteInstance* SpriteInventory::GetSpriteAsConsumable(int32_t index) {
    return dynamic_cast<ConsumableSpriteInstance*>(GetSprite(index));
}

SpriteInstance* SpriteInventory::GetSpriteInSlot(int32_t slot) {
    const PlayerState* profile = PlayerState::Instance();
    if (!profile || slot >= SpriteDefines::MaxLoadedSprites) return nullptr;
    return GetSprite(profile->GetSpriteInventoryIndexInSlot(slot));
}

int32_t SpriteInventory::FindSprite(const SpriteInstance* instance) {
    for (int32_t index = 0; index < GetNumSprites(); ++index) {
        if (GetSprite(index) == instance) return index;
    }
    return NoIndex;
}

int32_t SpriteInventory::FindFirstIndexOf(const SpriteDefinition& definition) {
    for (int32_t index = 0; index < GetNumSprites(); ++index) {
        if (GetSprite(index)->Parent().Definition() == definition) return index;
    }
    return NoIndex;
}

// --- The sprites of the run ---

void SpriteInventory::ListRunningSprites() {
    for (int32_t slot = 0; slot < SpriteDefines::MaxLoadedSprites; ++slot) {
        SpriteInstance* sprite = GetSpriteInSlot(slot);
        m_runningSprites[slot] = sprite ? sprite->shared_from_this() : nullptr;
    }
}

// The road is laid next, and its power-ups already depend on the run's sprites.
void SpriteInventory::Event_ResetRunning() { ListRunningSprites(); }

void SpriteInventory::Event_StartRunning() {
    using enum FTUEManager::Phase;
    ListRunningSprites(); // again, because a profile downloaded in the meantime has replaced them all
    PlayerStateWriter writer("Removing Consumable Sprites");
    if (FTUEManager::IsPhaseActive(FTUE_Run_With_Sprite))
        FTUEManager::CompletePhaseImmediately(FTUE_Run_With_Sprite, writer);
    for (const std::shared_ptr<SpriteInstance>& sprite : m_runningSprites) {
        if (!sprite || sprite->Type() != SpriteDefines::SpriteType::Consumable) continue;
        Remove(FindSprite(sprite.get()), writer);
        FTUEManager::ActivatePhase(writer, FTUE_Sprite_Get_Second_Drop);
    }
    writer.Dispose();
}

SpriteInstance* SpriteInventory::GetRunningSpriteInSlot(int32_t slot) {
    if (IsNull() || slot < 0 || slot >= SpriteDefines::MaxLoadedSprites) return nullptr;
    return Instance()->m_runningSprites[slot].get();
}

SpriteInstance* SpriteInventory::FindRunningSprite(const ClassInfo& behaviour) {
    if (IsNull()) return nullptr;
    for (const std::shared_ptr<SpriteInstance>& sprite : Instance()->m_runningSprites) {
        if (sprite && sprite->HasBehaviour(behaviour)) return sprite.get();
    }
    return nullptr;
}

} // namespace Zephrun
