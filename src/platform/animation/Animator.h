#pragma once

#include "platform/animation/AnimatorGraph.h"
#include "platform/animation/ClipHolder.h"

namespace platform {

// An animation state machine: plays the clip of the current state of its graph. Without a graph, every clip
// is a state that is entered by the trigger of the same name. Unknown states and parameters are ignored.
class Animator : public ClipHolder {
    REFLECTED
public:
    // Read once, when the animator first needs it.
    std::shared_ptr<const AnimatorGraph> graph;

    // Returns the id of a parameter. Callers cache it.
    static constexpr int32_t Hash(std::string_view name) {
        uint32_t hash = 2166136261;
        for (const char c : name) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619;
        return static_cast<int32_t>(hash);
    }

    void SetBool(int32_t parameter, bool value) { SetFloat(parameter, value ? 1.0f : 0.0f); }
    void SetInteger(int32_t parameter, int32_t value) { SetFloat(parameter, static_cast<float>(value)); }
    void SetFloat(int32_t parameter, float value);
    // Sets the parameter for the next animation update only, whether or not a transition fires.
    void SetTrigger(int32_t parameter);
    void Trigger(const std::string& parameter) { SetTrigger(Hash(parameter)); }

    // Enters the state immediately. The normalised time is 0 at the start of its clip and 1 at the end.
    void Play(const std::string& state) { Play(state, 0); }
    void Play(const std::string& state, float normalisedTime);
    // Empty until the first state is entered.
    std::string_view CurrentState() const;

protected:
    // Resets the state and the parameters, so that the animator restarts when it is enabled again.
    void OnDisable() override;
    void OnPrepare() override;
    void Animate(float delta) override;

private:
    const AnimatorGraph& Graph();
    void Enter(int state, float blend, float normalisedTime);
    void NotifyBehaviours(int state, bool isEntering);
    void TakeReadyTransition();
    const AnimatorGraph::Transition*
    FindReadyTransition(const std::vector<AnimatorGraph::Transition>& transitions) const;
    bool IsMet(const AnimatorGraph::Condition& condition) const;
    float SpeedIn(const AnimatorGraph::State& state) const;
    float DrivenTime(const AnimatorGraph::State& state, float delta) const;

    std::shared_ptr<const AnimatorGraph> m_activeGraph; // the authored graph, or one built from the clips
    std::vector<float> m_values;                        // one per parameter
    std::vector<int> m_triggers;                        // the parameters to reset after the next update
    int m_state = AnimatorGraph::None;
    float m_timeInState = 0;
    float m_blend = 0;
    bool m_areUnkeyedRestored = false; // members that this state's clip does not animate
};

} // namespace platform
