#pragma once

#include "content/sprites/SpriteInstance.h"

namespace Zephrun {

// What a companion sprite does in a run. The code that owns an effect asks SpriteInventory for the equipped
// sprite with that behaviour.
// PENDING: SpriteBehaviour. The behaviours are not components and have no value tables: all are neutral.
class SpriteBehaviour {};

// Multiplies the rings of each pick-up.
class RingMultiplierBehaviour : public SpriteBehaviour {
public:
    float GetMultiplier(const SpriteInstance* /*instance*/, bool /*nextLevel*/) const { return 1; }
};

// Adds to the global score multiplier.
class GlobalMultiplierBehaviour : public SpriteBehaviour {
public:
    float GetExtraMultiplier(const SpriteInstance* /*instance*/, bool /*nextLevel*/) const { return 0; }
};

// Adds seconds to the combo window.
class ComboWindowBehaviour : public SpriteBehaviour {
public:
    float GetExtraDuration(const SpriteInstance* /*instance*/, bool /*nextLevel*/) const { return 0; }
};

// Multiplies every gain of dash charge.
class DashBarFillBehaviour : public SpriteBehaviour {
public:
    float GetFillMultiplier(const SpriteInstance* /*instance*/, bool /*nextLevel*/) const { return 1; }
};

// Adds seconds to a dash.
class DashDurationBehaviour : public SpriteBehaviour {
public:
    float GetExtraDuration(const SpriteInstance* /*instance*/, bool /*nextLevel*/) const { return 0; }
};

// These add percentage points to the chance of a power-up.
class RingMagnetChanceBehaviour : public SpriteBehaviour {
public:
    float GetExtraChance(const SpriteInstance* /*instance*/, bool /*nextLevel*/) const { return 0; }
};
class ShieldChanceBehaviour : public SpriteBehaviour {
public:
    float GetExtraChance(const SpriteInstance* /*instance*/, bool /*nextLevel*/) const { return 0; }
};
class GrapplexChanceBehaviour : public SpriteBehaviour {
public:
    float GetExtraChance(const SpriteInstance* /*instance*/, bool /*nextLevel*/) const { return 0; }
};
class TwoTimesMultiplierChanceBehaviour : public SpriteBehaviour {
public:
    float GetFrequencyFactor(const SpriteInstance* /*instance*/, bool /*nextLevel*/) const { return 0; }
};

// These add seconds to a power-up.
class RingMagnetDurationBehaviour : public SpriteBehaviour {
public:
    float GetExtraDuration(const SpriteInstance* /*instance*/, bool /*nextLevel*/) const { return 0; }
};
class ShieldDurationBehaviour : public SpriteBehaviour {
public:
    float GetExtraDuration(const SpriteInstance* /*instance*/, bool /*nextLevel*/) const { return 0; }
};
class TwoTimesMultiplierDurationBehaviour : public SpriteBehaviour {
public:
    float GetDurationFactor(const SpriteInstance* /*instance*/, bool /*nextLevel*/) const { return 0; }
};

// The share of the held rings that a hit banks instead of losing them.
class BankDroppedRingsBehaviour : public SpriteBehaviour {
public:
    float GetMultiplier(const SpriteInstance* /*instance*/, bool /*nextLevel*/) const { return 0; }
};

// The hits that a returned mine counts for.
class BossDamageMultiplier : public SpriteBehaviour {
public:
    int32_t GetMultiplier(const SpriteInstance* /*instance*/, bool /*nextLevel*/) const { return 0; }
};

// Revives the runner a number of times in each run.
class FreeReviveBehaviour : public SpriteBehaviour {
public:
    bool HasFreeRevive() const { return m_revivesRemaining > 0; }
    void UseFreeRevive() { --m_revivesRemaining; }
    int32_t RevivesRemaining() const { return m_revivesRemaining; }
    int32_t InitialNumRevives() const { return m_numRevives; }

private:
    int32_t m_numRevives = 0;
    int32_t m_revivesRemaining = 0;
};

// Makes a random power-up as likely as possible.
class IncreasePowerupChancesMax : public SpriteBehaviour {};

} // namespace Zephrun
