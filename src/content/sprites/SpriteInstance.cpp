/*
 * Links an owned sprite to its object in a run and works out what a consumable sells for. Load and
 * unload set and clear the run's references, while SetEffectActive keeps a flag that outlives a
 * missing object.
 */
#include "content/sprites/SpriteInstance.h"

#include "content/sprites/SpriteBehaviours.h"
#include "content/sprites/SpriteData.h"
#include "content/sprites/SpriteDatabase.h"
#include "platform/particles/ParticleSystem.h"

namespace Zephrun {

SpriteInstance::SpriteInstance(Sprite& parent, SpriteBehaviour* behaviour)
    : m_parent(&parent), m_parentBehaviour(behaviour) {}

SpriteBehaviour* SpriteInstance::Behaviour() const { return m_parentBehaviour.Get(); }

// Compares the exact class, so asking for a base class such as FloatSpriteBehaviour does not find
// its subclasses.
bool SpriteInstance::HasBehaviour(const ClassInfo& behaviour) const {
    return m_parentBehaviour && &m_parentBehaviour->Class() == &behaviour;
}

void SpriteInstance::OnSpriteInstanceLoad(Object* inGameInstance, ParticleSystem* inGameActiveEffect) {
    m_inGameInstance = inGameInstance;
    m_inGameActiveEffect = inGameActiveEffect;
    // The start of the road, which is laid before, may have a power-up that the sprite made more likely.
    if (m_inGameActiveEffect) m_inGameActiveEffect->Owner().SetActive(m_behaviourActive);
}

void SpriteInstance::OnSpriteInstanceUnload() {
    m_inGameInstance = nullptr;
    m_inGameActiveEffect = nullptr;
    // Cleared so that the next load does not show an effect left over from this run.
    m_behaviourActive = false;
}

void SpriteInstance::SetEffectActive(bool active) {
    // The flag is stored even when no object is loaded, and OnSpriteInstanceLoad applies it later.
    // Repeating the same value ends here.
    if (std::exchange(m_behaviourActive, active) == active) return;
    if (m_inGameInstance && m_inGameActiveEffect) m_inGameActiveEffect->Owner().SetActive(active);
}

int32_t ConsumableSpriteInstance::RingBreakdownValue() const {
    const int32_t rank = Parent().Rank();
    const auto* prices = Parent().Get<SpriteSellPrices>();
    // The sprite's own prices replace the defaults as a whole: an own list that is empty gives 0,
    // not the default.
    return prices ? prices->GetConsumableSellPrice(rank)
                  : SpriteDatabase::GetDefaultConsumeableSpritePrice(rank);
}

std::string ConsumableSpriteInstance::EffectString() const {
    const auto* data = Parent().Get<SpriteUIData>();
    return data ? data->GetConsumableEffectString() : std::string();
}

} // namespace Zephrun
