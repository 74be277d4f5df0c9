#include "presentation/world/CharacterShadow.h"

#include "platform/objects/Time.h"
#include "platform/world/Camera.h"
#include "platform/world/MeshRenderer.h"
#include "runner/character/Character.h"

namespace Zephrun {
namespace {

constexpr float FadeSeconds = 0.08f;

} // namespace

DESCRIBE(CharacterShadow, Component, m_shadowBias, m_character)

void CharacterShadow::OnStart() {
    for (MeshRenderer* renderer : Owner().GetAllInSubtree<MeshRenderer>(Object::Include::Inactive)) {
        m_renderers.push_back(renderer);
    }
}

void CharacterShadow::EnableRenderer(bool value) {
    if (std::exchange(m_renderShadow, value) == value) return;
    for (const Ref<MeshRenderer>& renderer : m_renderers) renderer->SetEnabled(value);
}

void CharacterShadow::OnLate() {
    const TrackRunner* runner = m_character ? m_character->TrackRunner() : nullptr;
    if (!runner) return;
    if (!m_camera) m_camera = Camera::Main();
    if (!m_camera) return;
    const TrackPiece* piece = runner->GetCurrentPiece();
    const MainTrackMovementController& movement = m_character->MainTrackMovementController();
    // During a revive, the runner already waits behind the gap, and the character is still on the way.
    const bool isLeavingGap =
        movement.IsResurrecting() &&
        movement.CauseOfDeathValue() == MainTrackMovementController::CauseOfDeath::DeathFall;
    // A rail is too narrow for a shadow. During the jump to the rails, the runner is already up there and the
    // character is not yet above them.
    const bool hasGround = !runner->isOverGap() && !isLeavingGap && !(piece && piece->IsRail()) &&
                           !movement.IsSpringJumpingToRails();
    const float step = Time::Delta() / FadeSeconds;
    m_strength =
        m_character->Hibernate() ? 0 : std::clamp(m_strength + (hasGround ? step : -step), 0.0f, 1.0f);
    EnableRenderer(m_strength > 0);
    for (const Ref<MeshRenderer>& renderer : m_renderers) renderer->tint.A = m_strength;

    const Object* model = m_character->RenderableObject();
    glm::vec3 ground = model ? model->Position() : m_character->CurrentPosition();
    // The model is interpolated and lags behind the runner, so on a slope the track's height differs there.
    const glm::vec3 up = runner->Up();
    if (up.y > 0) ground.y -= glm::dot(ground - runner->Position(), up) / up.y;

    const glm::vec3 toCamera = m_camera->Owner().Position() - ground;
    if (toCamera != glm::vec3(0)) ground += glm::normalize(toCamera) * m_shadowBias;
    Owner().SetPose(ground, runner->Orientation());
}

} // namespace Zephrun
