#pragma once

#include "content/sprites/SpriteBehaviour.h"

namespace Zephrun {

// --- Behaviours with factors ---

// Multiplies the rings of each pick-up.
class RingMultiplierBehaviour : public FloatSpriteBehaviour {
    REFLECTED
public:
    float GetMultiplier(const SpriteInstance* instance, bool nextLevel) const {
        return m_behaviourValues.GetFactor(instance, nextLevel, 1);
    }
};

// Adds to the global score multiplier.
class GlobalMultiplierBehaviour : public FloatSpriteBehaviour {
    REFLECTED
public:
    float GetExtraMultiplier(const SpriteInstance* instance, bool nextLevel) const {
        return m_behaviourValues.GetFactor(instance, nextLevel);
    }
};

// Adds seconds to the combo window.
class ComboWindowBehaviour : public FloatSpriteBehaviour {
    REFLECTED
public:
    float GetExtraDuration(const SpriteInstance* instance, bool nextLevel) const {
        return m_behaviourValues.GetFactor(instance, nextLevel);
    }
};

// Multiplies every gain of dash charge.
class DashBarFillBehaviour : public FloatSpriteBehaviour {
    REFLECTED
public:
    float GetFillMultiplier(const SpriteInstance* instance, bool nextLevel) const {
        return m_behaviourValues.GetFactor(instance, nextLevel, 1);
    }
};

// Adds seconds to a dash.
class DashDurationBehaviour : public FloatSpriteBehaviour {
    REFLECTED
public:
    float GetExtraDuration(const SpriteInstance* instance, bool nextLevel) const {
        return m_behaviourValues.GetFactor(instance, nextLevel);
    }
};

// Adds percentage points to the chance of a magnet.
class RingMagnetChanceBehaviour : public FloatSpriteBehaviour {
    REFLECTED
public:
    float GetExtraChance(const SpriteInstance* instance, bool nextLevel) const {
        return m_behaviourValues.GetFactor(instance, nextLevel);
    }
};

// Adds percentage points to the chance of a shield.
class ShieldChanceBehaviour : public FloatSpriteBehaviour {
    REFLECTED
public:
    float GetExtraChance(const SpriteInstance* instance, bool nextLevel) const {
        return m_behaviourValues.GetFactor(instance, nextLevel);
    }
};

// Adds percentage points to the chance of a tether.
class GrapplexChanceBehaviour : public IntSpriteBehaviour {
    REFLECTED
public:
    float GetExtraChance(const SpriteInstance* instance, bool nextLevel) const {
        return static_cast<float>(m_behaviourValues.GetFactor(instance, nextLevel));
    }
};

// Adds percentage points to the chance of a score doubler.
class TwoTimesMultiplierChanceBehaviour : public FloatSpriteBehaviour {
    REFLECTED
public:
    float GetFrequencyFactor(const SpriteInstance* instance, bool nextLevel) const {
        return m_behaviourValues.GetFactor(instance, nextLevel);
    }
};

// Adds seconds to the magnet.
class RingMagnetDurationBehaviour : public FloatSpriteBehaviour {
    REFLECTED
public:
    float GetExtraDuration(const SpriteInstance* instance, bool nextLevel) const {
        return m_behaviourValues.GetFactor(instance, nextLevel);
    }
};

// Adds seconds to the shield.
class ShieldDurationBehaviour : public FloatSpriteBehaviour {
    REFLECTED
public:
    float GetExtraDuration(const SpriteInstance* instance, bool nextLevel) const {
        return m_behaviourValues.GetFactor(instance, nextLevel);
    }
};

// Adds seconds to the score doubler.
class TwoTimesMultiplierDurationBehaviour : public FloatSpriteBehaviour {
    REFLECTED
public:
    float GetDurationFactor(const SpriteInstance* instance, bool nextLevel) const {
        return m_behaviourValues.GetFactor(instance, nextLevel);
    }
};

// Adds segments to a tether ride.
class GrapplexDurationBehaviour : public IntSpriteBehaviour {
    REFLECTED
public:
    int32_t GetExtraDuration(const SpriteInstance* instance, bool nextLevel) const {
        return m_behaviourValues.GetFactor(instance, nextLevel);
    }
};

// The share of the held rings that a hit banks instead of losing them.
class BankDroppedRingsBehaviour : public FloatSpriteBehaviour {
    REFLECTED
public:
    float GetMultiplier(const SpriteInstance* instance, bool nextLevel) const {
        return m_behaviourValues.GetFactor(instance, nextLevel);
    }
};

// The hits that a returned mine counts for. Durable sprites also use the consumable factor, at every level.
class BossDamageMultiplier : public FloatSpriteBehaviour {
    REFLECTED
public:
    int32_t GetMultiplier(const SpriteInstance* instance, bool /*nextLevel*/) const {
        return instance ? static_cast<int32_t>(m_behaviourValues.GetConsumableFactor()) : 0;
    }
};

// --- Behaviours that count. All instances of a sprite share the count. ---

// Revives the runner a number of times in each run.
class FreeReviveBehaviour : public SpriteBehaviour {
    REFLECTED
public:
    bool HasFreeRevive() const { return m_revivesRemaining > 0; }
    void UseFreeRevive() { --m_revivesRemaining; }
    int32_t RevivesRemaining() const { return m_revivesRemaining; }
    int32_t InitialNumRevives() const { return m_numRevives; }

protected:
    void OnCreate() override;

private:
    void Event_StartRunning() { m_revivesRemaining = m_numRevives; }

    int32_t m_numRevives = 0;
    int32_t m_revivesRemaining = 0;
};

// Counts rescues from falls. The count is never restored, and nothing in the game asks for a rescue.
class RescueFromFallsBehaviour : public SpriteBehaviour {
    REFLECTED
public:
    bool CanRescue() const;
    void UseRescue() { --m_numRescues; }

private:
    int32_t m_numRescues = 0;
};

// --- Behaviours that act by their presence ---

// The run begins with a dash.
class HeadStartBehaviour : public SpriteBehaviour {
    REFLECTED
};

// Makes every power-up as likely as possible.
class IncreasePowerupChancesMax : public SpriteBehaviour {
    REFLECTED
};

// --- Behaviours that nothing in the game reads ---

class BonusRingsBehaviour : public SpriteBehaviour {
    REFLECTED
};
class ComboMultiplierBehaviour : public SpriteBehaviour {
    REFLECTED
};
class EnemiesToRingsBehaviour : public SpriteBehaviour {
    REFLECTED
};
class FinalDashBehaviour : public SpriteBehaviour {
    REFLECTED
};
class OrbMagnetChanceBehaviour : public SpriteBehaviour {
    REFLECTED
};
class OrbMagnetDurationBehaviour : public SpriteBehaviour {
    REFLECTED
};
class OrbScoreMultiplierBehaviour : public SpriteBehaviour {
    REFLECTED
};
class SmashChanceBehaviour : public SpriteBehaviour {
    REFLECTED
};
class SmashDurationBehaviour : public SpriteBehaviour {
    REFLECTED
};

} // namespace Zephrun
