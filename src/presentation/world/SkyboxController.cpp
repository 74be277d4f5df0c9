#include "presentation/world/SkyboxController.h"

#include "core/events/PQEventDispatch.h"
#include "core/geometry/LightweightTransform.h"
#include "platform/maths/Rotations.h"
#include "platform/objects/Time.h"
#include "platform/world/MeshRenderer.h"
#include "platform/world/World.h"
#include "presentation/camera/CameraController.h"
#include "presentation/world/GlobalBendShader.h"
#include "runner/character/Team.h"

namespace Zephrun {
namespace {

constexpr float DriftSpeed = 0.0004f; // cloud drift in revolutions per second

} // namespace

DESCRIBE(SkyboxController, Component, m_lowSkyboxMaterial, m_verticalRotator, m_model,
         m_horizontalRotationSpeed, m_verticalRotationStrength, m_heightBasedRotationStrength,
         Event_ResetToOrigin)

void SkyboxController::OnCreate() { PQEventDispatch::RegisterInterest(EventNames::ResetToOrigin, this); }

void SkyboxController::OnDestroy() { PQEventDispatch::UnregisterAllInterests(this); }

void SkyboxController::Event_ResetToOrigin(const glm::mat4& resetTransform) {
    LightweightTransform(resetTransform * Owner().ToWorld()).ApplyTo(Owner());
}

void SkyboxController::OnLate() {
    const Character* character = Team::RunningCharacter();
    if (character && !m_sky) m_sky = m_lowSkyboxMaterial->MakeMaterial();
    if (character && !m_camera) m_camera = CameraController::FindMainCamera();
    const GlobalBendShader* bend = GlobalBendShader::Instance();
    if (character && m_camera && bend)
        Follow(m_camera->Owner(), *bend, character->MainTrackMovementController().SpeedMultiplier());
    ShowSky();
}

void SkyboxController::Follow(const Object& camera, const GlobalBendShader& bend, float runnerSpeed) {
    const glm::vec3 position = camera.Position();
    m_verticalRotator->SetPosition({position.x, m_verticalRotator->Position().y, position.z});
    const float yaw = ToEuler(m_model->LocalRotation()).y -
                      m_horizontalRotationSpeed * runnerSpeed * Time::Delta() * bend.HorizontalOffset;
    m_model->SetLocalRotation(FromEuler({0, yaw, 0}));
    constexpr float levelBend = 10; // the sky is level when the track bends down by this much
    const float pitch = m_verticalRotationStrength * (bend.VerticalOffset + levelBend) +
                        position.y * m_heightBasedRotationStrength;
    m_verticalRotator->SetRotation(FromEuler({pitch, 0, 0}));
}

// The colour gradient, the sun and the clouds rotate together with the mountains.
void SkyboxController::ShowSky() {
    static const ShaderName sun("_SunDirection"), heights("_SkyHeights"), clouds("_Clouds"),
        skyTint("_SkyTint");
    m_drift = std::fmod(m_drift + DriftSpeed * Time::Delta(), 1.0f);
    if (!m_sky) return;
    const SkySettings& settings = *m_lowSkyboxMaterial;
    const float lowered = std::sin(glm::radians(ToEuler(m_verticalRotator->Rotation()).x));
    const float turned = ToEuler(m_model->LocalRotation()).y / 360;
    m_sky->Values.Set(sun, glm::vec4(m_model->Rotation() * settings.sunDirection, 0));
    m_sky->Values.Set(heights, glm::vec4(settings.heights - lowered, 0));
    m_sky->Values.Set(clouds, glm::vec4(m_drift - turned, static_cast<float>(settings.cloudCopies),
                                        settings.cloudFoot - lowered, settings.cloudHeight));
    // The sky's shader reads the tint itself.
    const glm::vec4* tint = World::Globals().Find(skyTint);
    MeshRenderer* mountains = m_model->Get<MeshRenderer>();
    if (tint && mountains) mountains->tint = {tint->r, tint->g, tint->b};
    World::DrawOnce({.Material = &*m_sky, .Layer = Owner().Layer()});
}

} // namespace Zephrun
