#pragma once

#include "platform/animation/AnimatorGraph.h"
#include "platform/animation/ClipHolder.h"

namespace platform {

// Plays the clip of the state that its graph is in. Without a graph every clip is a state, entered by the
// trigger of its name. States and parameters that it does not know are ignored.
class Animator : public ClipHolder {
    REFLECTED
public:
    // What parameters go by; callers keep it.
    static constexpr int32_t Hash(std::string_view name) {
        uint32_t hash = 2166136261;
        for (const char c : name) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619;
        return static_cast<int32_t>(hash);
    }

    void SetBool(int32_t parameter, bool value) { SetFloat(parameter, value ? 1.0f : 0.0f); }
    void SetInteger(int32_t parameter, int32_t value) { SetFloat(parameter, static_cast<float>(value)); }
    void SetFloat(int32_t parameter, float value);
    // On for the next animation step alone, whether that leads anywhere or not.
    void SetTrigger(int32_t parameter);
    void Trigger(const std::string& parameter) { SetTrigger(Hash(parameter)); }

    // At once, from a part of the state's clip: 0 is its beginning, 1 its end.
    void Play(const std::string& state) { Play(state, 0); }
    void Play(const std::string& state, float normalisedTime);
    // Empty before the first one.
    std::string_view CurrentState() const;

protected:
    // While it is off an animator forgets where it was; it begins anew with its first state.
    void OnDisable() override;
    void Animate(float delta) override;

private:
    const AnimatorGraph& Graph();
    void Enter(int state, float blend, float normalisedTime);
    void NotifyBehaviours(int state, bool isEntering);
    void TakeReadyTransition();
    const AnimatorGraph::Transition*
    FindReadyTransition(const std::vector<AnimatorGraph::Transition>& transitions) const;
    bool IsMet(const AnimatorGraph::Condition& condition) const;

    std::shared_ptr<const AnimatorGraph> m_graph;

    std::shared_ptr<const AnimatorGraph> m_activeGraph; // the same, or that of the clips
    std::vector<float> m_values;                        // of the parameters
    std::vector<int> m_triggers;                        // the parameters that are on for one step
    int m_state = AnimatorGraph::None;
    float m_timeInState = 0;
    float m_blend = 0;
    bool m_areUnkeyedRestored = false; // what this state's clip does not key is back in its place
};

} // namespace platform
