/*
 * Turns a placement on the track into a pick-up, or into nothing. ChooseType settles the type
 * first, with PowerUpManager making the rolls, and only then does Spawn take an instance from the
 * pool. The instance stores the settled type, which decides the model it shows, the companion
 * effect it marks as active and the look of the effect that Collect plays.
 */
#include "content/placeables/PowerUp.h"

#include "content/placeables/ContactEffect.h"
#include "content/placeables/PowerUpManager.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/SpriteInventory.h"
#include "track/builder/TracksManager.h"
#include "track/segments/TrackObject.h"

DESCRIBE_ENUM(Zephrun::PowerUp::Type, Grapplex, Magnet, SmashMode, Shield, RingsSmall, RingsLarge,
              RandomPowerUp, RandomKRRorRingBundles, OrbMagnet, ScoreDoubler, KorrinRing)

namespace Zephrun {

DESCRIBE(PowerUp, Component, m_magnetModel, m_smashModeModel, m_shieldModel, m_ringsSmallModel,
         m_ringsLargeModel, m_krrModel, m_grapplexModel, m_orbMagnetModel, m_scoreDoublerModel, m_powerUpType,
         m_randomIncludesGrapplex, m_randomIncludesMagnet, m_randomIncludesShield,
         m_randomIncludesScoreDoubler, m_alwaysSpawnSuringFTUEIfNotRandom, m_collectEffect)

PowerUp* PowerUp::Spawn(const PowerUp& source, vxPrefabPool& pools, Object& parent, bool isMainTrack) {
    // The placement's settings make the choice, not those of the pooled instance. A placement that
    // loses its roll takes nothing from the pool.
    const std::optional<Type> type = source.ChooseType(isMainTrack);
    // Grapplex is tested again because a fixed type can be accepted without a roll, which skips
    // the manager's own test. This needs an existing TracksManager.
    if (!type || (type == Type::Grapplex && !TracksManager::Instance()->CanSpawnGrapplex())) return nullptr;
    PowerUp* powerUp = s_powerUpPool.Spawn<PowerUp>(pools, parent);
    if (!powerUp) return nullptr;
    powerUp->m_powerUpType = *type;
    // Counted only once an instance exists, so a failed spawn uses up none of the caps.
    if (type == Type::KorrinRing) PowerUpManager::KRRSpawned();
    powerUp->ShowModel();
    powerUp->StartSpriteEffect();
    return powerUp;
}

std::optional<PowerUp::Type> PowerUp::ChooseType(bool isMainTrack) const {
    PowerUpManager* manager = PowerUpManager::Instance();
    if (m_powerUpType == Type::RandomPowerUp)
        return manager ? manager->PickRandomPowerUp(isMainTrack, *this) : std::nullopt;
    // The tutorial's flag does not apply here either: an unresolved placeholder has no model and no effect.
    if (m_powerUpType == Type::RandomKRRorRingBundles)
        return manager ? manager->PickKRROrBundles() : std::nullopt;
    // This is true whenever the manager is null, which keeps the call in the next condition from
    // dereferencing it.
    const bool skipsRoll = !manager || (m_alwaysSpawnSuringFTUEIfNotRandom && FTUEManager::IsFTUEActive());
    if (skipsRoll || manager->CanSpawnNoRandomPowerUp(m_powerUpType, isMainTrack, *this))
        return m_powerUpType;
    return std::nullopt;
}

// A type without a case gives null. ShowModel then hides all the models, and Collect plays no
// effect.
Object* PowerUp::CurrentModel() const {
    switch (m_powerUpType) {
    case Type::Grapplex:
        return m_grapplexModel.Get();
    case Type::Magnet:
        return m_magnetModel.Get();
    case Type::Shield:
        return m_shieldModel.Get();
    case Type::RingsSmall:
        return m_ringsSmallModel.Get();
    case Type::RingsLarge:
        return m_ringsLargeModel.Get();
    case Type::ScoreDoubler:
        return m_scoreDoublerModel.Get();
    case Type::KorrinRing:
        return m_krrModel.Get();
    default:
        return nullptr;
    }
}

// The instance may still show the model of its previous type, so the models that don't match are
// switched off as well.
void PowerUp::ShowModel() {
    const Object* shown = CurrentModel();
    for (const Ref<Object>& model :
         {m_magnetModel, m_smashModeModel, m_shieldModel, m_ringsSmallModel, m_ringsLargeModel, m_krrModel,
          m_grapplexModel, m_orbMagnetModel, m_scoreDoublerModel}) {
        if (model) model->SetActive(model.Get() == shown);
    }
}

// The companion that makes this type more likely shows that its effect is in force.
void PowerUp::StartSpriteEffect() const {
    if (m_powerUpType == Type::Grapplex) SpriteInventory::SetEffectActive<GrapplexChanceBehaviour>(true);
    if (m_powerUpType == Type::Magnet) SpriteInventory::SetEffectActive<RingMagnetChanceBehaviour>(true);
    if (m_powerUpType == Type::Shield) SpriteInventory::SetEffectActive<ShieldChanceBehaviour>(true);
    if (m_powerUpType == Type::ScoreDoubler)
        SpriteInventory::SetEffectActive<TwoTimesMultiplierChanceBehaviour>(true);
}

// The effect copies the model's look, so it is started before the pick-up is banished. Without a
// model or an effect the pick-up is still banished. The object must have a TrackObject.
void PowerUp::Collect() {
    const Object* model = CurrentModel();
    if (ContactEffect* effect = model ? ContactEffect::Play(m_collectEffect, Owner()) : nullptr)
        effect->CopyLook(*model);
    Get<TrackObject>()->Banish();
}

} // namespace Zephrun
