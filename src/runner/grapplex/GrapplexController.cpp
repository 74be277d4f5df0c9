#include "runner/grapplex/GrapplexController.h"

#include "content/abilities/Magnetizer.h"
#include "content/rings/LightWeightRingStreak.h"
#include "core/geometry/Vector3Extensions.h"
#include "platform/animation/ClipPlayer.h"
#include "platform/maths/Rotations.h"
#include "platform/maths/Smoothing.h"
#include "platform/physics/Body.h"
#include "platform/world/MeshRenderer.h"
#include "profile/SpriteInventory.h"
#include "runner/character/Character.h"
#include "runner/character/CharacterDefaultParameters.h"
#include "runner/input/SimpleGestureMonitor.h"
#include "track/builder/TracksManager.h"

namespace Zephrun {

DESCRIBE_RECORD(GrapplexControllerParameters, m_grapplexSpeedMultiplier, m_grapplexHangingDistance,
                m_grapplexHangingBehindDistance, m_grapplexMinLength, m_grapplexLaunchTime,
                m_grapplexLaunchPull, m_grapplexLaunchWhipLengthDragFactor, m_grapplexTiltSensitivity,
                m_grapplexMaxAngle, m_grapplexUserPull, m_grapplexCharacterRotationFactor,
                m_grapplexCharacterRotationSmoothing, m_grapplexMagnetRange, m_grapplexMagnetAttractionTime,
                m_grapplexAirResistance, m_grapplexWhipModel)
DESCRIBE(GrapplexControllerParametersOverride, Component, m_grapplexParameters)

// --- Life cycle ---

void GrapplexController::Initialise(Character& character, SpeedDescriptor* speedDescriptor) {
    m_parameters = CharacterDefaultParameters::Select(
        character.Owner(), &GrapplexControllerParametersOverride::m_grapplexParameters,
        &CharacterDefaultParameters::m_grapplexControllerParameters);
    m_character = &character;
    m_movementSpeedDescriptor = speedDescriptor;
    if (!m_whipModel && m_parameters.m_grapplexWhipModel) CreateWhipModel();
    Reset();
}

void GrapplexController::CreateWhipModel() {
    Object& whip = m_parameters.m_grapplexWhipModel->Copy(m_character->HandBone());
    m_whipModel = &whip;
    if (!whip.Parent()) return;
    whip.SetLocalPosition(glm::vec3(0));
    whip.SetLocalRotation({1, 0, 0, 0});
    whip.SetLocalScale(glm::vec3(1));
    const Object* mesh = whip.FindDescendant("grapplex_mesh");
    if (MeshRenderer* renderer = mesh ? mesh->Get<MeshRenderer>() : nullptr)
        renderer->tint = m_character->GrapplexWhipColour();
    whip.PrepareSubtree();
}

void GrapplexController::Reset() {
    SetEnabled(false);
    if (m_whipModel) m_whipModel->SetActive(false);
    m_beamTracker.reset();
    const TracksManager* tracks = TracksManager::Instance();
    m_parentTrack = tracks ? tracks->GetTrack(Track::Type::Grapplex) : nullptr;
}

void GrapplexController::Shutdown() {
    if (m_whipModel) Object::Destroy(m_whipModel.Get());
}

void GrapplexController::SetEnabled(bool enabled) {
    if (std::exchange(m_enabled, enabled) == enabled) return;
    SpriteInventory::SetEffectActive<GrapplexDurationBehaviour>(enabled);
    if (!m_whipModel) return;
    if (enabled) m_whipModel->SetActive(true);
    if (auto* animation = m_whipModel->Get<ClipPlayer>()) animation->Play(enabled ? "shoot" : "retract");
}

int32_t GrapplexController::CalcGrapplexTrackLength() const {
    return m_parameters.m_grapplexMinLength +
           SpriteInventory::GetEquippedFactor(&GrapplexDurationBehaviour::GetExtraDuration, 0);
}

// --- Boarding ---

bool GrapplexController::SetUpHanger(Track* parentTrack) {
    m_parentTrack = parentTrack;
    m_beamTracker.reset();
    const glm::vec3 position = m_character->CharacterRigidBody()->Position();
    TrackSegment* segment = parentTrack ? parentTrack->FindNearestSegment(position) : nullptr;
    if (!segment) return false;

    m_beamTracker.emplace(position, *segment);
    RecalculatePosition(*parentTrack, position);
    m_currentHangingAngle = m_currentHangingAngleVelocity = 0;
    m_characterRotation = m_characterRotationVelocity = 0;
    m_launchOffset = position - HangingPlace();
    m_launchOffsetVelocity = glm::vec3(0);
    return m_beamTracker->Valid();
}

void GrapplexController::RecalculatePosition(Track& parentTrack, const glm::vec3& position) {
    m_parentTrack = &parentTrack;
    if (!m_beamTracker) return;
    float minDistance = std::numeric_limits<float>::max();
    for (const Ref<TrackSegment>& segment : parentTrack.Segments()) {
        BaseSpline* beam = BeamRunner::BeamOf(segment.Get());
        if (!beam) continue;
        const BaseSpline::SplinePosition place = beam->FindNearestPointOnSpline(position);
        const float distance = glm::distance(place.m_position, position);
        if (distance >= minDistance) continue;
        minDistance = distance;
        m_beamTracker->SetSegment(segment.Get());
        m_beamTracker->SetPosition(place);
    }
}

// --- The ride ---

void GrapplexController::Step(float timeDelta) {
    if (timeDelta <= 0 || !m_enabled || !m_beamTracker) return;
    m_beamTracker->Advance(*m_parentTrack, BeamSpeed());
    if (m_beamTracker->Valid()) return UpdateCharacterPosition(timeDelta);
    // The fall takes its forward speed from this step, so the body must not stand still in it.
    Body& body = *m_character->CharacterRigidBody();
    body.MovePosition(body.Position() + body.Displacement());
    m_character->AnimationController().LeaveGrapplex();
    m_character->GrapplexFinished();
}

float GrapplexController::BeamSpeed() const {
    const float runSpeed = m_movementSpeedDescriptor ? m_movementSpeedDescriptor->GetSpeed() : 0;
    const float drag = glm::length(m_launchOffset) * m_parameters.m_grapplexLaunchWhipLengthDragFactor;
    return std::max(runSpeed - drag, 0.0f) * m_parameters.m_grapplexSpeedMultiplier;
}

void GrapplexController::UpdateCharacterPosition(float timeDelta) {
    UpdateSwing(timeDelta);
    m_launchOffset = Vector3Extensions::SmoothDampIndependentAxis(
        m_launchOffset, glm::vec3(0), m_launchOffsetVelocity, glm::vec3(m_parameters.m_grapplexLaunchPull));
    const float yaw = m_currentHangingAngleVelocity * m_parameters.m_grapplexCharacterRotationFactor;
    m_characterRotation = SmoothDamp(m_characterRotation, yaw, m_characterRotationVelocity,
                                     m_parameters.m_grapplexCharacterRotationSmoothing, timeDelta);

    Body& body = *m_character->CharacterRigidBody();
    body.MovePosition(HangingPlace() + m_launchOffset);
    body.MoveRotation(FromAngleAxis(m_characterRotation, {0, 1, 0}) * SwingRotation());
    LightWeightRingStreak::MagnetizeRingsAtDistanceFromCharacter(
        body.Position(), m_parameters.m_grapplexMagnetRange, m_parameters.m_grapplexMagnetAttractionTime,
        MagneticObject::All);
}

void GrapplexController::UpdateSwing(float timeDelta) {
    const float tilt = SimpleGestureMonitor::Instance().Tilt().x * m_parameters.m_grapplexTiltSensitivity;
    const float targetAngle = std::clamp(tilt, -1.0f, 1.0f) * m_parameters.m_grapplexMaxAngle;
    const float acceleration = (targetAngle - m_currentHangingAngle) * m_parameters.m_grapplexUserPull -
                               m_currentHangingAngleVelocity * m_parameters.m_grapplexAirResistance;
    m_currentHangingAngleVelocity += acceleration * timeDelta;
    m_currentHangingAngle += m_currentHangingAngleVelocity * timeDelta;
}

glm::quat GrapplexController::SwingRotation() const {
    return FromAngleAxis(m_currentHangingAngle, {0, 0, 1});
}

glm::vec3 GrapplexController::HangingPlace() const {
    const glm::vec3 hanging(0, -m_parameters.m_grapplexHangingDistance,
                            -m_parameters.m_grapplexHangingBehindDistance);
    return m_beamTracker->Position() + SwingRotation() * hanging;
}

void GrapplexController::UpdateWhipModel() {
    constexpr float modelLength = 2;
    if (!m_whipModel || !m_whipModel->IsActive() || !m_whipModel->Parent() || !m_beamTracker) return;
    // The character is drawn between two physics steps. The end of the whip must lag as much, or it jitters.
    const float lag = m_character->CharacterRigidBody()->Position().z - m_character->CurrentPosition().z;
    const glm::vec3 toBeam = m_beamTracker->Position() - glm::vec3(0, 0, lag) - m_whipModel->Position();
    m_whipModel->SetRotation(LookRotation(toBeam));
    glm::vec3 scale = m_whipModel->LocalScale();
    scale.z = glm::length(toBeam) / modelLength;
    m_whipModel->SetLocalScale(scale);
}

LightweightTransform GrapplexController::BeamTransform() const {
    if (!m_beamTracker) return {glm::vec3(0), glm::quat(1, 0, 0, 0)};
    return {m_beamTracker->Position(), m_beamTracker->Orientation()};
}

} // namespace Zephrun
