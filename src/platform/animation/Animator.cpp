/*
 * Runs a state machine that decides which clip plays. Animate takes at most one transition,
 * advances the clip, writes its members with the blend weight and then fires its timed calls.
 * Setters just store parameter values for the next Animate, whereas Play enters a state at once.
 * Graph fills the active graph and the values together, so code that uses either needs an earlier
 * call to it.
 */
#include "platform/animation/Animator.h"

#include "platform/animation/StateBehaviour.h"
#include "platform/objects/Guarded.h"

#include <algorithm>
#include <cmath>

namespace platform {

DESCRIBE(Animator, ClipHolder, graph, Trigger, (Play, const std::string&), (Play, const std::string&, float))

// Initialised lazily, because parameters may be set before the first hook runs.
const AnimatorGraph& Animator::Graph() {
    if (!m_activeGraph) {
        m_activeGraph = graph ? graph : AnimatorGraph::FromClips(ClipNames());
        for (const AnimatorGraph::Parameter& parameter : m_activeGraph->Parameters)
            m_values.push_back(parameter.Initial);
        m_triggers.reserve(m_values.size());
    }
    return *m_activeGraph;
}

void Animator::OnPrepare() {
    ClipHolder::OnPrepare();
    Graph();
}

void Animator::SetFloat(int32_t hash, float value) {
    const int parameter = Graph().FindParameter(hash);
    if (parameter != AnimatorGraph::None) m_values[parameter] = value;
}

void Animator::SetTrigger(int32_t hash) {
    const int parameter = Graph().FindParameter(hash);
    // A value that is already non-zero becomes 1 but is not listed, so a parameter held on by
    // SetFloat is not reset by the next update.
    if (parameter == AnimatorGraph::None || std::exchange(m_values[parameter], 1.0f) != 0) return;
    m_triggers.push_back(parameter);
}

std::string_view Animator::CurrentState() const {
    return m_state == AnimatorGraph::None ? std::string_view() : m_activeGraph->States[m_state].Name;
}

void Animator::Play(const std::string& name, float normalisedTime) {
    const int state = Graph().FindState(name);
    if (state != AnimatorGraph::None) Enter(state, 0, normalisedTime);
}

void Animator::OnDisable() {
    ClipHolder::OnDisable();
    m_state = AnimatorGraph::None;
    Begin(nullptr);
    m_triggers.clear();
    for (std::size_t i = 0; i < m_values.size(); ++i) m_values[i] = m_activeGraph->Parameters[i].Initial;
}

// --- States ---

void Animator::Enter(int state, float blend, float normalisedTime) {
    // An exit hook may enter another state, so the old state is cleared before the hooks run.
    NotifyBehaviours(std::exchange(m_state, AnimatorGraph::None), false);
    // A hook that entered another state has set m_state, and its choice wins over this call.
    if (m_state != AnimatorGraph::None) return;
    m_state = state;
    m_timeInState = 0;
    m_blend = blend;
    m_areUnkeyedRestored = false;
    const std::shared_ptr<BoundClip> clip = Bind(m_activeGraph->States[state].Clip);
    // Bound clips are reused, so the time is set on every entry; 0.5 in a clip of length 0.6
    // starts at 0.3.
    if (clip) clip->Time = normalisedTime * clip->Source->Length;
    Begin(clip);
    NotifyBehaviours(state, true);
}

void Animator::NotifyBehaviours(int state, bool isEntering) {
    if (state == AnimatorGraph::None) return;
    // The list is read anew on each pass, because a hook may add or remove components.
    for (std::size_t i = 0; i < Owner().Components().size(); ++i) {
        Component& component = *Owner().Components()[i];
        if (!component.Class().IsA(StateBehaviour::s_class)) continue;
        auto& behaviour = static_cast<StateBehaviour&>(component);
        if (behaviour.state != m_activeGraph->States[state].Name) continue;
        RunGuarded(behaviour, "state hook",
                   [&] { isEntering ? behaviour.OnStateEnter() : behaviour.OnStateExit(); });
    }
}

void Animator::TakeReadyTransition() {
    const AnimatorGraph& active = Graph();
    if (m_state == AnimatorGraph::None && graph) Enter(0, 0, 0);
    const AnimatorGraph::Transition* transition = FindReadyTransition(active.GlobalTransitions);
    if (!transition && m_state != AnimatorGraph::None)
        transition = FindReadyTransition(active.States[m_state].Transitions);
    // Triggers are cleared after the search that reads them but before Enter, so one set by a
    // state hook lasts until the next update.
    for (const int trigger : m_triggers) m_values[trigger] = 0;
    m_triggers.clear();
    if (transition) Enter(transition->To, transition->Blend, 0);
}

const AnimatorGraph::Transition*
Animator::FindReadyTransition(const std::vector<AnimatorGraph::Transition>& transitions) const {
    for (const AnimatorGraph::Transition& transition : transitions) {
        // Only a trigger can restart the current state. A lasting condition would restart it every frame.
        const auto isTrigger = [this](const AnimatorGraph::Condition& condition) {
            return std::ranges::find(m_triggers, condition.Parameter) != m_triggers.end();
        };
        if (transition.To == m_state && std::ranges::none_of(transition.Conditions, isTrigger)) continue;
        if (std::ranges::find(transition.Except, m_state) != transition.Except.end()) continue;
        if (std::ranges::all_of(transition.Conditions,
                                [this](const auto& condition) { return IsMet(condition); }))
            return &transition;
    }
    return nullptr;
}

bool Animator::IsMet(const AnimatorGraph::Condition& condition) const {
    using enum AnimatorGraph::Condition::Test;
    switch (condition.Kind) {
    case On:
        return m_values[condition.Parameter] != 0;
    case Off:
        return m_values[condition.Parameter] == 0;
    case Above:
        return m_values[condition.Parameter] > condition.Threshold;
    case Below:
        return m_values[condition.Parameter] < condition.Threshold;
    case ClipEnd:
        // Advance stops a non-looping clip exactly at its length, so the comparison succeeds. A
        // state without a clip counts as ended.
        return !m_playing || (!m_playing->Source->Loops && m_playing->Time >= m_playing->Source->Length);
    }
    return false;
}

// --- Time ---

float Animator::SpeedIn(const AnimatorGraph::State& state) const {
    if (state.Speed == AnimatorGraph::None) return 1;
    const float value = m_values[state.Speed];
    return std::max(state.Tempo.IsEmpty() ? value : state.Tempo.At(value), 0.0f);
}

float Animator::DrivenTime(const AnimatorGraph::State& state, float delta) const {
    const float fraction =
        (m_values[state.Time] - state.TimeRange.x) / (state.TimeRange.y - state.TimeRange.x);
    // With range 0 to 2, value 0.5 and length 0.6, the fraction is 0.25 and the target 0.15.
    const float target = std::clamp(fraction, 0.0f, 1.0f) * m_playing->Source->Length;
    if (m_playing->IsNew || state.Damping <= 0) return target;
    // The share of the gap that remains falls exponentially: for a fixed target about 37% is left
    // after Damping seconds, whatever the frame rate.
    return std::lerp(target, m_playing->Time, std::exp(-delta / state.Damping));
}

void Animator::Animate(float delta) {
    TakeReadyTransition();
    if (!m_playing) return;
    // A timed call may replace m_playing, so this copy keeps the clip alive until the end.
    const std::shared_ptr<BoundClip> clip = m_playing;
    const AnimatorGraph::State& state = m_activeGraph->States[m_state];
    clip->Speed = SpeedIn(state);
    if (!clip->IsNew) m_timeInState += delta;
    // Computed before Advance, which moves the clip's time and clears IsNew.
    const float drivenTime = state.Time == AnimatorGraph::None ? 0 : DrivenTime(state, delta);
    const Interval interval = Advance(delta);
    if (state.Time != AnimatorGraph::None) clip->Time = drivenTime;
    // A blend of 0 goes straight to 1; 0.025 seconds into a blend of 0.1 the weight is 0.25.
    const float weight = m_timeInState < m_blend ? m_timeInState / m_blend : 1;
    m_members.Apply(*clip, weight);
    if (!m_areUnkeyedRestored) m_members.RestoreUnkeyed(*clip, weight);
    // Restoring includes the first frame at full weight and then stops, which leaves unkeyed
    // members free for other code to set.
    m_areUnkeyedRestored = weight == 1;
    if (state.Time == AnimatorGraph::None) FireCalls(clip, interval);
}

} // namespace platform
