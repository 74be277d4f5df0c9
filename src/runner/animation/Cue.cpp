#include "runner/animation/Cue.h"

#include "platform/animation/Animator.h"
#include "platform/data/SceneReader.h"
#include "platform/objects/Time.h"

namespace Zephrun {
namespace {

[[maybe_unused]] const bool isCueKindRegistered =
    SceneReader::AddKind({"cue", {&Cue::s_class}, {}, [](Object& object) { object.SetActive(false); }});

} // namespace

DESCRIBE(Cue, Component, m_triggers, m_debounce, m_states, m_parameter, m_above, m_onlyAlive, Fire)

bool FromText(std::string_view text, Cue::Parameter& parameter) {
    parameter.Hash = Animator::Hash(text);
    return !text.empty();
}

void Cue::Fire() {
    if (std::exchange(m_debounceLeft, m_debounce) <= 0) m_isFired = true;
}

void Cue::OnParameterSet(int32_t hash, float value) {
    if (hash == m_parameter.Hash) m_value = value;
    if (value != 0 && std::ranges::find(m_triggers, hash, &Parameter::Hash) != m_triggers.end()) Fire();
}

void Cue::Update(const MainTrackMovementController& movement) {
    if (IsLasting()) return Owner().SetActive(ConditionsHold(movement));
    m_debounceLeft -= Time::Delta();
    // The watchers must see the object inactive between two firings, so a new one waits for a frame.
    if (Owner().IsActive()) return Owner().SetActive(false);
    if (std::exchange(m_isFired, false)) Owner().SetActive(ConditionsHold(movement));
}

void Cue::TurnOff() {
    CancelFiring();
    Owner().SetActive(false);
}

bool Cue::ConditionsHold(const MainTrackMovementController& movement) const {
    return (m_states.empty() || std::ranges::find(m_states, movement.CurrentState()) != m_states.end()) &&
           (m_parameter.Hash == 0 || m_value > m_above) && !(m_onlyAlive && movement.IsDeadState());
}

} // namespace Zephrun
