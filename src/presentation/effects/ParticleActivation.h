#pragma once

#include "core/Platform.h"
#include "platform/particles/ParticleSystem.h"

#include <optional>

namespace Zephrun {

// Plays the particle system of its object while a trigger object is active, and deactivates its object some
// time after the effect has ended. The object must start active, so that the component registers with
// ParticleManager.
class ParticleActivation : public Component {
    REFLECTED
public:
    // Sent to all components of the object when the effect starts.
    static constexpr std::string_view PlayingEffectName = "PlayingEffect";

    Object* TriggerObject() const { return m_triggerObject.Get(); }
    // Called by ParticleManager in every frame.
    void Evaluate();
    void PlayingEffect() { m_particleSystemPlaying = false; }

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    Routine RegisterWhenManagerExists();
    void StartEffect();
    void StopEffect();
    void WindDown();

    Ref<Object> m_triggerObject;
    bool m_clearOnDisable = false;        // stopping also removes the particles and deactivates the object
    bool m_playNonLoopedPFXToEnd = false; // an effect that does not loop is never stopped early
    float m_maxParticles = -1;            // if negative, the system keeps its own cap

    Ref<platform::ParticleSystem> m_particleSystem;
    // Unset until the first start or stop, so that the first evaluation adopts the system's own state.
    std::optional<bool> m_particleSystemPlaying;
    float m_deactivateTimer = 0; // seconds
};

} // namespace Zephrun
