#include "runner/character/Character.h"

#include "core/events/PQEventDispatch.h"
#include "core/geometry/LightweightTransform.h"
#include "runner/character/Team.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {

DESCRIBE(Character, Component, Event_StartRunning, Event_EndRunning, Event_ResetToOrigin)

void Character::OnCreate() {
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this, PQEventDispatch::Priority::Highest);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this, PQEventDispatch::Priority::Lowest);
    PQEventDispatch::RegisterInterest(EventNames::ResetToOrigin, this);
    // PENDING: Character. The controllers' set-up and the run's other bus events are missing.
}

// PENDING: GrapplexController. Must step the tether ride while it is enabled.
void Character::OnStep() {
    if (!m_hibernate) m_movement.Update(*this);
}

// PENDING: Character, AnimationController, Invincibility. Must update the mode timers and controllers.
// PENDING: CharacterAbilityLevels. The frame's ability-level step is missing.
void Character::OnFrame() { m_previousPosition = CurrentPosition(); }

void Character::Event_StartRunning() {
    Owner().SetPose(glm::vec3(0), {1, 0, 0, 0});
    m_movement.Reset(*this, TrackResourcesManager::Instance()->GetSpeedDescriptor());
    m_characterInputEnabled = true;
    // PENDING: Character, BonusReviveController. Must reset the modes, controllers and bonus revives.
    m_hibernate = Team::Instance()->getStartLane(*this) != TrackPiece::Lane::Middle;
}

// PENDING: Character. Only stops the movement; the rest of the end of a run is missing.
void Character::Event_EndRunning(PlayerStateWriter&, const std::string&) { m_movement.SetEnabled(false); }

void Character::Event_ResetToOrigin(const glm::mat4& resetTransform) {
    LightweightTransform(resetTransform * Owner().ToWorld()).ApplyTo(Owner());
    m_movement.ResetToOrigin(*this);
}

std::optional<TrackPiece::Lane> Character::CurrentLane() const {
    return Runner() ? std::optional(Runner()->GetCurrentLane()) : std::nullopt;
}

CharacterParameters Character::Parameters() {
    // PENDING: CharacterParametersOverride. A character's own parameters must take precedence.
    const CharacterDefaultParameters* defaults = CharacterDefaultParameters::Instance();
    return defaults ? defaults->m_characterParameters : CharacterParameters();
}

GrapplexControllerParameters Character::GrapplexParameters() {
    // PENDING: GrapplexController. Must return the parameters that the tether's controller uses.
    const CharacterDefaultParameters* defaults = CharacterDefaultParameters::Instance();
    return defaults ? defaults->m_grapplexControllerParameters : GrapplexControllerParameters();
}

} // namespace Zephrun
