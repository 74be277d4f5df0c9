#pragma once

#include "content/placeables/PlaceablePool.h"
#include "core/objects/Visitable.h"

namespace Zephrun {

// A pick-up that grants the runner a temporary ability or a bundle of rings.
class PowerUp : public Component, public Visitable {
    REFLECTED
public:
    enum class Type {
        Grapplex = 0,
        Magnet = 1,
        SmashMode = 2,
        Shield = 3,
        RingsSmall = 4,
        RingsLarge = 5,
        RandomPowerUp = 6,
        RandomKRRorRingBundles = 7,
        OrbMagnet = 8,
        ScoreDoubler = 9,
        KorrinRing = 10
    };

    // Returns null when no power-up appears at this position; see PowerUpManager. In a scene without that
    // manager, fixed types always appear and random ones never do.
    static PowerUp* Spawn(const PowerUp& source, vxPrefabPool& pools, Object& parent, bool isMainTrack);
    // Hides the pick-up for good.
    void Collect();

    Type PowerUpType() const { return m_powerUpType; }
    // Which types a `RandomPowerUp` placement may become.
    bool RandomIncludesGrapplex() const { return m_randomIncludesGrapplex; }
    bool RandomIncludesMagnet() const { return m_randomIncludesMagnet; }
    bool RandomIncludesShield() const { return m_randomIncludesShield; }
    bool RandomIncludesScoreDoubler() const { return m_randomIncludesScoreDoubler; }

    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

    Type m_powerUpType = Type::Grapplex;

private:
    std::optional<Type> ChooseType(bool isMainTrack) const;
    Object* CurrentModel() const;
    void ShowModel();
    void StartSpriteEffect() const;

    static inline PlaceablePool s_powerUpPool{"PowerUp"};

    Ref<Object> m_magnetModel;
    Ref<Object> m_smashModeModel;
    Ref<Object> m_shieldModel;
    Ref<Object> m_ringsSmallModel;
    Ref<Object> m_ringsLargeModel;
    Ref<Object> m_krrModel;
    Ref<Object> m_grapplexModel;
    Ref<Object> m_orbMagnetModel;
    Ref<Object> m_scoreDoublerModel;
    bool m_randomIncludesGrapplex = true;
    bool m_randomIncludesMagnet = true;
    bool m_randomIncludesShield = true;
    bool m_randomIncludesScoreDoubler = true;
    bool m_alwaysSpawnSuringFTUEIfNotRandom = false; // a fixed type skips the roll during the tutorial
    std::string m_collectEffect;                     // the pool of a ContactEffect; may be empty
};

} // namespace Zephrun
