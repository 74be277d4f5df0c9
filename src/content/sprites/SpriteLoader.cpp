/*
 * Puts an object into the scene for each equipped sprite that has an effect template, and takes it
 * out again. Loading and unloading are coroutines that work through the slots in order and wait
 * for one slot to finish before they begin the next. The records in m_currentSprites tie the parts
 * together: LoadSprite fills one, UnloadSprite empties it, and the start of a run reads them to
 * report what was used. The event handlers switch the effects of equipped behaviours on and off.
 */
#include "content/sprites/SpriteLoader.h"

#include "analytics/Telemetry.h"
#include "content/scoring/Dashing.h"
#include "content/sprites/DurableSpriteInstance.h"
#include "content/sprites/SpriteColourModifier.h"
#include "content/sprites/SpriteEffects.h"
#include "content/sprites/SpriteFollow.h"
#include "core/events/PQEventDispatch.h"
#include "platform/particles/ParticleSystem.h"
#include "profile/PlayerStats.h"
#include "profile/SpriteInventory.h"

namespace Zephrun {
namespace {

// The index is the slot: 0 goes to the right, 1 to the left and 2 to the centre. `at` throws for a
// slot past the end, so a larger MaxLoadedSprites needs more entries here.
constexpr std::array attachPointOfSlot{SpriteFollow::Target::Right, SpriteFollow::Target::Left,
                                       SpriteFollow::Target::Center};

// Shows the idle effect that fits the sprite, and returns the active effect that goes with it.
ParticleSystem* SelectSpriteEffects(SpriteEffects& effects, const SpriteInstance& sprite) {
    const auto* durable = dynamic_cast<const DurableSpriteInstance*>(&sprite);
    // Everything goes off first, so that the idle effect chosen below is the only one switched on
    // here.
    effects.DisableAllEffects();
    ParticleSystem* idle =
        durable ? effects.GetDurableEffect(durable->GetLevel()) : effects.GetConsumableEffect();
    if (idle) idle->Owner().SetActive(true);
    return durable ? effects.GetDurableActiveEffect(durable->GetLevel())
                   : effects.GetConsumableActiveEffect();
}

void TintSpriteObject(const Object& object, const Sprite& sprite) {
    // Inactive objects must be included, because LoadSprite tints the copy before it activates it.
    for (auto* modifier : object.GetAllInSubtree<SpriteColourModifier>(Object::Include::Inactive))
        modifier->SetColours(sprite.PrimaryColour(), sprite.SecondaryColour());
}

void ReportSpriteUsed(const SpriteInstance& sprite) {
    using enum PlayerStats::GenericStat;
    const auto* durable = dynamic_cast<const DurableSpriteInstance*>(&sprite);
    Telemetry::A10_SpriteUsed(sprite, Telemetry::A10_SpriteUsedType::Run, nullptr);
    PlayerStats::IncreaseStatBy(UsedSprite, 1);
    // An evolved durable sprite raises three counters in all: used, durable and evolved. A
    // consumable one raises two.
    PlayerStats::IncreaseStatBy(durable ? UsedDurableSprite : UsedConsumableSprite, 1);
    if (durable && durable->HasEvolved()) PlayerStats::IncreaseStatBy(UsedEvolvedSprite, 1);
}

} // namespace

DESCRIBE(SpriteLoader, MonoSingleton<SpriteLoader>, Event_StartRunning, Event_CutsceneFinished,
         Event_OnDashEnded)

void SpriteLoader::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::CutsceneFinished, this);
    PQEventDispatch::RegisterInterest(EventNames::OnDashEnded, this);
}

// --- Loading and unloading ---

Routine SpriteLoader::PerformSpriteLoading() {
    // The loader can be destroyed while a slot is being waited for, so NotNull is tested again
    // before each slot.
    for (int32_t slot = 0; slot < SpriteDefines::MaxLoadedSprites && NotNull(); ++slot) {
        SpriteInstance* sprite = SpriteInventory::GetSpriteInSlot(slot);
        if (!sprite) continue;
        // The shared pointer keeps the sprite alive during the wait, even if the inventory drops
        // it.
        Routine loading = Instance()->LoadSprite(slot, sprite->shared_from_this());
        co_await loading;
    }
}

Routine SpriteLoader::PerformSpriteUnloading() {
    for (int32_t slot = 0; slot < SpriteDefines::MaxLoadedSprites && NotNull(); ++slot) {
        Routine unloading = Instance()->UnloadSprite(slot);
        co_await unloading;
    }
}

// The object is activated last, so that it never emits in the wrong look, colour or place.
Routine SpriteLoader::LoadSprite(int32_t slot, std::shared_ptr<SpriteInstance> spriteInstance) {
    if (!spriteInstance || !spriteInstance->Parent().EffectTemplate()) co_return;
    const Ref<Object> object = &spriteInstance->Parent().EffectTemplate()->Copy(&Owner());
    object->PrepareSubtree();
    // After this wait the loader itself may be gone, so none of its members may be touched before
    // the check below.
    co_await NextFrame();
    if (!object) co_return; // it was destroyed together with the loader

    // This replaces the record without destroying the object in it, so a filled slot must go
    // through UnloadSprite first.
    m_currentSprites.at(slot) = {spriteInstance, object};
    ParticleSystem* activeEffect = SelectSpriteEffects(*object->Get<SpriteEffects>(), *spriteInstance);
    spriteInstance->OnSpriteInstanceLoad(object.Get(), activeEffect);
    TintSpriteObject(*object, spriteInstance->Parent());
    if (auto* follow = object->Get<SpriteFollow>()) follow->SetTarget(attachPointOfSlot.at(slot));
    object->SetActive(true);
}

Routine SpriteLoader::UnloadSprite(int32_t slot) {
    LoadedSpriteData& record = m_currentSprites.at(slot);
    // The sprite is told while its object still exists. Empty slots come through here too, hence
    // the test.
    if (record.m_spriteInstance) record.m_spriteInstance->OnSpriteInstanceUnload();
    Object::Destroy(record.m_gameObject.Get());
    // Cleared before the wait, as the reference into the loader must not be used once the loader
    // may be gone.
    record = {};
    co_await NextFrame();
}

// --- The start of a run ---

void SpriteLoader::Event_StartRunning() {
    SpriteInventory::SetEffectActive<RingMultiplierBehaviour>(true);
    SpriteInventory::SetEffectActive<FreeReviveBehaviour>(true);
    // Goes by what was loaded, not by what is equipped: a sprite without an effect template has no
    // record and is not counted.
    for (const LoadedSpriteData& record : m_currentSprites) {
        if (record.m_spriteInstance) ReportSpriteUsed(*record.m_spriteInstance);
    }
}

void SpriteLoader::Event_CutsceneFinished() {
    SpriteInstance* sprite;
    // The call fills `sprite`, which has no value before that and is read only after the call has
    // returned true.
    if (!SpriteInventory::GetEquippedBehaviour<HeadStartBehaviour>(sprite) || Dashing::IsNull()) return;
    Dashing::Instance()->RequestHeadStart();
    sprite->SetEffectActive(true);
}

void SpriteLoader::Event_OnDashEnded() { SpriteInventory::SetEffectActive<HeadStartBehaviour>(false); }

} // namespace Zephrun
