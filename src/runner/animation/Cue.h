#pragma once

#include "core/Platform.h"
#include "runner/motion/MainTrackMovementController.h"

namespace Zephrun {

// Activates its object while, or when, something happens to a character. The object is the trigger object of
// effects and sounds (ParticleActivation, AudioActivation). In data it is the kind "cue":
//
//     <cue name="slamming" m_states="Slamming"/>
//     <cue name="dashing" m_parameter="Enable_Dashing"/>
//     <cue name="rolled" m_triggers="On_Roll_PFX" m_states="Rolling"/>
//     <cue name="footstep"/>
//
// A lasting cue has conditions and no triggers, and is active while all its conditions hold. Any other cue is
// active for one frame after it is fired, if its conditions hold then.
class Cue : public Component {
    REFLECTED
public:
    using State = MainTrackMovementController::State;

    // The name of an animator parameter, kept as its hash.
    struct Parameter {
        int32_t Hash = 0;
        bool operator==(const Parameter&) const = default;
    };

    // Clips call it.
    void Fire();
    // Tells the cue that an animator parameter was written. A trigger's value is 1.
    void OnParameterSet(int32_t hash, float value);
    // Forgets a firing that has not been shown yet.
    void CancelFiring() { m_isFired = false; }
    // Activates or deactivates the object. Call it once per frame.
    void Update(const MainTrackMovementController& movement);
    void TurnOff();

private:
    bool IsLasting() const { return m_triggers.empty() && (m_parameter.Hash != 0 || !m_states.empty()); }
    bool ConditionsHold(const MainTrackMovementController& movement) const;

    std::vector<Parameter> m_triggers; // setting one of these triggers or bools fires the cue
    float m_debounce = 0;              // a firing within these seconds of the previous one is ignored
    std::vector<State> m_states;       // condition: the character is in one of these movement states
    Parameter m_parameter;             // condition: this parameter is greater than m_above
    float m_above = 0;
    bool m_onlyAlive = false; // condition: the character is not dying

    float m_value = 0;
    float m_debounceLeft = 0;
    bool m_isFired = false;
};

bool FromText(std::string_view text, Cue::Parameter& parameter);

} // namespace Zephrun
